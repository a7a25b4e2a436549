#pragma once
#include "engine/sound/AudioClip.h"
#include "engine/widgets/UIElement.h"

/// What keys and gamepads would press, and the frame around it (content/Interface/Focus.xml). It moves to the nearest control in the
/// pushed direction, through lists as well, which it enters at their selected item. Fingers and the mouse take it away, and while the
/// cursor is locked keys are for the game
class UIFocus : public UIElement
{
public:
	FIELD(Ref<SceneObject>, m_Frame);										///< The frame, which gets the size of the focused object
	FIELD(float, m_Margin, 6);
	FIELD(float, m_ScreenHeight, 720);										///< Height of the screen for which its lines are made: they grow with the screen
	FIELD(Res<AudioClip>, m_MoveSound);

	static void			Step();												///< Once a frame
	static SceneObject *Get();
	static void			Set(SceneObject *inObject);
	static void			Suggest(SceneObject *inObject);						///< See UI::SuggestFocus
	static void			YieldToPointer();									///< Call it when a finger or the mouse is used
	static bool			IsPointerLost();									///< True after play, until the player has seen where the arrow lies
	static void			ShowPointer();										///< Call it while the player is away. He may come back by any device
	static void			YieldToScrolling();									///< Call it when one of them scrolls. Keys then go on from what is in sight

private:
	void				OnLate() override;
};
