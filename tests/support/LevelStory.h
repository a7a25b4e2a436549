#pragma once
#include "engine/harness/Rehearsal.h"
#include <set>

class AudioClip;
class ObjectiveHelper;
class OneShotBehaviour;
class SceneObject;
class fp_FPSPlayer;

/// What happens in a level while it is played, told in words: objectives, markers, lines, and all that its steps and zones switch. It has
/// no times and no numbers, so balance values, luck and the course of a fight don't matter. tests/stories/NAME.txt is the approved one
class LevelStory
{
public:
						LevelStory();
						~LevelStory();
						LevelStory(const LevelStory &) = delete;
	void				Follow(Rehearsal::Settings &ioSettings);			///< The story must live as long as the rehearsal
	/// Returns an empty text when the same happens as in the file, in any order.
	/// With APPROVE=1 in the environment it writes the file anew instead
	std::string			Compare(const std::string &inName) const;

private:
	using Facts = std::set<std::string>;

	/// Something that is on or off. Its texts may be empty, and then aren't told
	struct Switch
	{
		std::function<bool (bool inBefore)> m_IsOn;
		std::string		m_On, m_Off;
		Facts LevelStory::*m_Kind;
		bool			m_WasOn;
	};

	/// What happens in one frame
	struct Moment
	{
		Facts			GetAll() const;
		bool			operator == (const Moment &) const = default;

		Facts			m_Causes, m_Effects;
	};

	void				OnLine(const std::string &inText);
	void				OnFrame();
	void				BeginLevel();
	void				WatchPlayer();
	void				WatchTarget(SceneObject &inTarget);
	void				WatchPart(OneShotBehaviour &inPart);
	void				WatchMarker(ObjectiveHelper &inMarker);
	template <class T> void Watch(T &inThing, bool (*inIsOn)(const T &), const std::string &inOn, const std::string &inOff, Facts LevelStory::*inKind);
	void				Listen(SceneObject &inTo);
	void				EndMoment();
	void				Add(const Moment &inMoment);
	std::string			Write() const;

	Ref<fp_FPSPlayer>	m_Player;
	std::vector<Switch>	m_Switches;
	std::set<std::string> m_Sounds;											///< Files of the clips that belong to the level's steps
	std::function<void (const AudioClip &)> m_OldOnSound;
	std::string			m_Task;												///< The objective on the HUD

	Facts				m_Causes, m_Effects;								///< Of this frame. Causes are told only beside their effects
	Facts				m_Others;											///< Of this frame, too, but with a time of their own
	std::vector<Moment>	m_Moments;											///< In the order in which they first happened
};
