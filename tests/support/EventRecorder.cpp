#include "tests/support/EventRecorder.h"
#include "engine/animation/Animation.h"
#include "engine/core/ComponentClass.h"
#include "engine/core/World.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/picture/Camera.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/SoundDevice.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UITree.h"
#include <regex>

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

EventRecorder::EventRecorder(EOf inOf) : m_Of(inOf), m_Before(SoundDevice::sOnBegun)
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
	if (m_Of == EOf::Device) ReadLabels();
}

void EventRecorder::End() { if (m_Of == EOf::Device) LookBack(); }

void EventRecorder::ReadLabels()
{
	static const std::regex cNumber("[0-9]+");
	const UITree &tree = UITree::Get();
	for (const auto &[widget, panel, layer] : tree.m_Widgets)
	{
		const UILabel *const label = As<UILabel>(widget);
		if (label == nullptr || !label->IsLive() || !tree.m_Panels[panel].m_IsOn || label->m_Color.a * tree.m_Panels[panel].m_Alpha < 0.5f) continue;
		if (std::ranges::any_of(label->m_Text, [](uint8_t inLetter) { return std::isalpha(inLetter); }))
			m_Events.insert("text " + std::regex_replace(label->m_Text, cNumber, "#"));
	}
}

static std::string Describe(const SceneObject &inObject, bool inIsActive) { return inObject.GetName() + (inIsActive? " appears" : " vanishes"); }

void EventRecorder::LookBack()
{
	Events returned;
	const auto compare = [&](const std::string &inThere, const std::string &inBack)
	{
		if (m_Events.contains(inBack)) returned.insert("at last " + inThere);
	};
	for (const auto &[pointer, watched] : m_Objects)
		if (watched.m_Object && watched.m_WasActive != watched.m_IsActive)
			compare(Describe(*watched.m_Object, watched.m_IsActive), Describe(*watched.m_Object, watched.m_WasActive));
	for (const auto &[pointer, watched] : m_Parts)
		for (size_t i = 0; watched.m_Part && i < watched.m_FirstSwitches.size(); ++i)
			if (const int first = watched.m_FirstSwitches[i], last = watched.m_Switches[i]; first != last)
				compare(Describe(*watched.m_Part, i, first, last), Describe(*watched.m_Part, i, last, first));
	m_Events.merge(returned);
}

void EventRecorder::LookAt(SceneObject &inObject, bool inHasNewParent)
{
	WatchedObject &watched = m_Objects[&inObject];
	const SceneObject *const parent = inObject.GetParent();
	const bool isActive = inObject.IsActive(), isNew = !watched.m_Object;
	const WatchedObject now{ &inObject, isActive, inObject.GetLayer(), isNew? isActive : watched.m_WasActive }, before = std::exchange(watched, now);
	const bool isSound = inObject.GetName().starts_with("_") || inObject.GetName().starts_with("!");
	if (isNew)
	{
		if (!inHasNewParent && !isSound) m_Events.insert("new " + WithoutVariant(inObject.GetName()));
	}
	else if (before.m_IsActive != now.m_IsActive && (parent == nullptr || parent->IsActive()))
		m_Events.insert(Describe(inObject, now.m_IsActive));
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
	if (!m_HasBegun) watched.m_FirstSwitches = sNow;
	if (watched.m_Part)
		for (size_t i = 0; i < sNow.size(); ++i)
			if (sNow[i] != watched.m_Switches[i]) m_Events.insert(Describe(inPart, i, watched.m_Switches[i], sNow[i]));
	if (m_Of == EOf::Device && As<Camera>(&inPart) != nullptr)
	{
		static constexpr float cJump = 0.3f, cTurn = 0.97f;					// In a frame: metres, and the cosine of an angle
		const Pose pose = inPart.GetObject().GetPose(), before = std::exchange(watched.m_Pose, pose);
		if (watched.m_Part && GetDistance(pose.m_Position, before.m_Position) > cJump) m_Events.insert(inPart.GetObject().GetName() + " jumps");
		if (watched.m_Part && (pose.m_Rotation * cForward).Dot(before.m_Rotation * cForward) < cTurn) m_Events.insert(inPart.GetObject().GetName() + " turns at once");
	}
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
