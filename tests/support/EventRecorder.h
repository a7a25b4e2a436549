#pragma once
#include "engine/core/SceneObject.h"
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

class Animation;
class AudioClip;

/// "Sounds/Steps/Metal.3" is one of several that are picked by chance, and so is "mo_normal-idle_a". "Z 2" is one of a row
std::string WithoutVariant(const std::string &inName);

/// Writes down what happens in a fight: which switches change, and which clips, sounds and objects come. Not when, how often or how much,
/// so that balance values may change
class EventRecorder
{
public:
	using Events = std::set<std::string>;

						EventRecorder();
						~EventRecorder();
						EventRecorder(const EventRecorder &) = delete;
	void				Look();												///< After each frame
	const Events &		GetEvents() const									{ return m_Events; }

private:
	struct WatchedObject
	{
		Ref<SceneObject> m_Object;
		bool			m_IsActive;
		int				m_Layer;
	};
	struct WatchedPart
	{
		Ref<Component>	m_Part;
		std::vector<int> m_Switches;
		std::set<std::string> m_Clips;										///< That play
	};

	void				LookAt(SceneObject &inObject, bool inHasNewParent);
	void				LookAt(Component &inPart);
	void				LookAtClips(Animation &inAnimation, WatchedPart &ioWatched);

	std::map<const SceneObject *, WatchedObject> m_Objects;
	std::map<const Component *, WatchedPart> m_Parts;
	Events				m_Events;
	bool				m_HasBegun = false;
	std::function<void (const AudioClip &)> m_Before;
};
