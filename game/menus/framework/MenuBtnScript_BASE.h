#pragma once
#include "game/menus/framework/MenuEffects.h"

/// Base of the handlers of a panel's buttons. Each button is a child of its panel and carries a handler; its name tells what it does
class MenuBtnScript_BASE : public Component
{
public:
	void				OnClick();											///< Ignored while the panel slides away

	static void			MoveGOOnScreen(SceneObject &ioTarget, MenuPlace inPlace, float inMoveTime = MenuEffects::cSlideSeconds);	///< By two screen widths
	static void			MoveGOOnScreenPreciously(SceneObject &ioTarget, float inX, float inMoveTime);

protected:
	virtual void		OnButton(const std::string &inName) = 0;

	SceneObject &		GetPanel() const;
	static SceneObject &FindPanel(std::string_view inName);					///< Throws when there is none
	void				GoDeeper(std::string_view inPanel) const;			///< Its own panel leaves to the left
	void				GoBack(std::string_view inPanel) const;				///< Its own panel leaves to the right
};
