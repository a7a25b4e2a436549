#pragma once
#include "engine/tween/Tween.h"
#include "engine/widgets/UISprite.h"

/// A key of a minigame screen: it flashes when pressed
class MiniGameButton : public Component
{
public:
	static constexpr Color cGreen{ 0, 1, 0, 1 }, cYellow{ 1, 1, 0, 1 }, cRed{ 1, 0, 0, 1 };

	FIELD(Ref<UISprite>, m_Sprite);											///< Its sign, which takes the colour of a flash
	FIELD(int, m_Value);													///< What it types on a keypad

	static void			Flash(SceneObject *inButton, const Color &inColor);	///< Nothing for an object that is no such key
	void				Pulse(float inDelay);								///< A small wink; skipped while it still moves

private:
	void				OnCreated() override;
	void				Rest();

	Vec3				m_OriginalScale;
	Color				m_OriginalColor;
	Tween				m_Motion;
};
