#include "tests/support/EventRecorder.h"
#include "engine/animation/Animation.h"
#include "engine/core/ComponentClass.h"
#include "engine/core/World.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/SoundDevice.h"

std::string WithoutVariant(const std::string &inName)
{
	const size_t end = inName.find_last_of("._ ");
	return end != inName.npos && end + 3 > inName.size()? inName.substr(0, end) : inName;
}

/// The fields of a class that are switches: bools and enumerations
static const std::vector<const Field *> &GetSwitches(const ComponentClass &inClass)
{
	static std::map<const ComponentClass *, std::vector<const Field *>> sFound;
	const auto [found, isNew] = sFound.try_emplace(&inClass);
	if (isNew)
		for (const Field &field : inClass.GetFields().m_Fields)
			if (field.m_Type == &TypeOf<bool>() || dynamic_cast<const EnumType *>(field.m_Type) != nullptr) found->second.push_back(&field);
	return found->second;
}

static void ReadSwitches(Component &inPart, std::vector<int> &outValues)
{
	const ParticleSystem *const particles = As<ParticleSystem>(&inPart);
	const AudioSource *const sound = As<AudioSource>(&inPart);
	outValues.assign({ inPart.IsEnabled(), (particles != nullptr && particles->IsPlaying()) || (sound != nullptr && sound->m_IsLooped && sound->IsPlaying()) });
	for (const Field *field : GetSwitches(inPart.GetClass()))
		outValues.push_back(field->m_Size == sizeof(bool)? *static_cast<bool *>(field->In(&inPart)) : *static_cast<int32_t *>(field->In(&inPart)));
}

static std::string Describe(const Component &inPart, size_t inSwitch, int inFrom, int inTo)
{
	static constexpr size_t cNumOwn = 2;
	const auto write = [](int inValue) { return inValue != 0? "on" : "off"; };
	const std::string owner = Text(WithoutVariant(inPart.GetObject().GetName()), " ", inPart.GetClass().m_Name);
	if (inSwitch == 0) return Text(owner, " is ", write(inTo));
	if (inSwitch == 1) return Text(owner, inTo != 0? " begins" : " ends");
	const Field &field = *GetSwitches(inPart.GetClass())[inSwitch - cNumOwn];
	const auto writeField = [&field](int inValue) { return field.m_Type->Write(&inValue); };
	return Text(owner, ".", field.m_Name, " from ", writeField(inFrom), " to ", writeField(inTo));
}

EventRecorder::EventRecorder() : m_Before(SoundDevice::sOnBegun)
{
	SoundDevice::sOnBegun = [this](const AudioClip &inClip)
	{
		m_Events.insert("sound " + WithoutVariant(inClip.GetPath()));
		if (m_Before) m_Before(inClip);
	};
	Look();
	m_Events.clear();
	m_HasBegun = true;
}

EventRecorder::~EventRecorder() { SoundDevice::sOnBegun = m_Before; }

void EventRecorder::Look()
{
	for (const SceneObject *root : World::GetRoots())
		for (SceneObject *object : root->GetChildren())
			if (object->GetName() != "Level" && object->GetName() != "!GameHUD") LookAt(*object, !m_HasBegun);
}

void EventRecorder::LookAt(SceneObject &inObject, bool inHasNewParent)
{
	WatchedObject &watched = m_Objects[&inObject];
	const SceneObject *const parent = inObject.GetParent();
	const WatchedObject now{ &inObject, inObject.IsActive(), inObject.GetLayer() }, before = std::exchange(watched, now);
	const bool isNew = !before.m_Object, isSound = inObject.GetName().starts_with("_") || inObject.GetName().starts_with("!");
	if (isNew)
	{
		if (!inHasNewParent && !isSound) m_Events.insert("new " + WithoutVariant(inObject.GetName()));
	}
	else if (before.m_IsActive != now.m_IsActive && (parent == nullptr || parent->IsActive()))
		m_Events.insert(Text(inObject.GetName(), now.m_IsActive? " appears" : " vanishes"));
	else if (before.m_Layer != now.m_Layer) m_Events.insert(Text(inObject.GetName(), " changes its layer"));
	if (!now.m_IsActive) return;
	for (Component *part : inObject.GetComponents()) LookAt(*part);
	for (SceneObject *child : inObject.GetChildren()) LookAt(*child, isNew || !before.m_IsActive);
}

void EventRecorder::LookAt(Component &inPart)
{
	static std::vector<int> sNow;
	WatchedPart &watched = m_Parts[&inPart];
	ReadSwitches(inPart, sNow);
	if (Animation *const animation = As<Animation>(&inPart)) LookAtClips(*animation, watched);
	if (watched.m_Part)
		for (size_t i = 0; i < sNow.size(); ++i)
			if (sNow[i] != watched.m_Switches[i]) m_Events.insert(Describe(inPart, i, watched.m_Switches[i], sNow[i]));
	watched.m_Part = &inPart;
	watched.m_Switches = sNow;
}

void EventRecorder::LookAtClips(Animation &inAnimation, WatchedPart &ioWatched)
{
	for (const auto &clip : inAnimation.GetStates())
	{
		if (!clip->m_IsEnabled || clip->m_Weight < 0.5f) ioWatched.m_Clips.erase(clip->m_Name);
		else if (ioWatched.m_Clips.insert(clip->m_Name).second)
			m_Events.insert(Text(inAnimation.GetObject().GetName(), " plays ", WithoutVariant(clip->m_Name)));
	}
}
