#pragma once
#include "engine/core/SceneObject.h"
#include "tests/support/WatchedValue.h"
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

class Animation;
class AudioClip;

/// "Sounds/Steps/Metal.3" is one of several that are picked by chance, and so is "mo_normal-idle_a". "Z 2" is one of a row
std::string WithoutVariant(const std::string &inName);

/// Writes down what happens in a fight: which switches change, which clips, sounds and objects come, and that numbers, colours and places change.
/// Not when, how often or how much, so that balance values may change
class EventRecorder
{
public:
	using Events = std::set<std::string>;

	/// Device: also what he reads meanwhile, whether his view jumps, and which switches had come back and yet aren't as they were at first
	enum class EOf { Fight, Device };

	explicit			EventRecorder(EOf inOf = EOf::Fight);
						~EventRecorder();
						EventRecorder(const EventRecorder &) = delete;
	void				Look();												///< After each frame
	void				End();
	const Events &		GetEvents() const									{ return m_Events; }

private:
	struct WatchedObject
	{
		Ref<SceneObject> m_Object;
		bool			m_IsActive = false;
		int				m_Layer = 0;
		bool			m_WasActive = false;								///< At first
		std::vector<WatchedValue> m_Pose = { };
	};
	struct WatchedPart
	{
		Ref<Component>	m_Part;
		std::vector<int> m_Switches, m_FirstSwitches;						///< The latter are empty for what came later
		Pose			m_Pose;												///< Of cameras only
		std::set<std::string> m_Clips;										///< That play
		std::vector<WatchedValue> m_Values;
	};

	void				LookAt(SceneObject &inObject, bool inHasNewParent);
	void				LookAt(Component &inPart);
	void				LookAtPose(const SceneObject &inObject, WatchedObject &ioWatched);
	void				LookAtValues(Component &inPart, WatchedPart &ioWatched);
	bool				IsBone(const SceneObject &inObject) const;
	void				ReadLabels();
	void				LookAtClips(Animation &inAnimation, WatchedPart &ioWatched);
	void				CompareWithFirst(const SceneObject &inObject, const WatchedObject &inWatched);
	void				CompareWithFirst(Component &inPart, const WatchedPart &inWatched);
	void				TellLast(const std::string &inLast, const std::string &inBack);

	std::map<const SceneObject *, WatchedObject> m_Objects;
	std::map<const Component *, WatchedPart> m_Parts;
	std::map<const SceneObject *, Ref<SceneObject>> m_Bones;				///< Clips tell enough of them
	Events				m_Events;
	EOf					m_Of;
	bool				m_HasBegun = false;
	std::function<void (const AudioClip &)> m_Before;
};
