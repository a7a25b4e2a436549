#pragma once
#include "engine/core/SceneObject.h"
#include "game/menus/framework/PopupWindowScript.h"

/// Nobody quits by accident while progress isn't on the disk: it asks whether to try again, to leave without it, or to go on.
/// As soon as the progress is safe, the game closes as the player wanted
class QuitQuestion : public Component
{
private:
	static constexpr double cPatienceAtEnd = 5;								///< Seconds to wait for a store that another program holds: no later save follows

	void				OnCreated() override;
	void				OnFrame() override;
	bool				MayQuit();
	void				SaveLast() const;
	bool				EndWhenSafe() const;								///< Returns true when the game ends
	void				Open();
	void				Close();
	void				OnAnswered(PopupAnswerType inAnswer, int32_t);

	Ref<SceneObject>	m_Screen;											///< The question, while it is shown
	bool				m_IsAsked = false;
	bool				m_LeavesWithout = false;							///< The player knows what is lost
	bool				m_HadMenu = false, m_HadCursorLocked = false;		///< Before the question
};
