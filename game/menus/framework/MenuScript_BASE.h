#pragma once
#include "game/menus/framework/MenuEffects.h"
#include "game/menus/framework/NamedParts.h"

class UIButton;

/// Base of all panels of a menu. It scales its children by the screen's height, puts those with the names of corner controls ("TitleObject",
/// "BackBtn", "ContinueBtn", ...) into their corners, and runs its background actions while it is in view.
/// A panel that is authored at x other than 0 waits beside the screen, on that side
class MenuScript_BASE : public Component
{
public:
	static constexpr float _backBtnOffset = 0.05f;							///< Margin of the corner controls, as a part of the screen
	static constexpr float menuSelectScale = 1.1f;							///< Of a picked item
	static constexpr float cPickSeconds = 0.2f;
	static constexpr Color _menuTextColorGray{ 75 / 255.0f, 75 / 255.0f, 75 / 255.0f, 1 };

	FIELD(float, _initialHeight, 375);										///< Of the screen that the children are laid out for
	FIELD(Ref<SceneObject>, m_FirstFocus);									///< The likeliest button

	virtual void		PrepareMenu()										{ }	///< Before a button slides it, or it is moved at once
	virtual void		StartBkgActions()									{ }
	virtual void		ReverseBkgActions()									{ }
	virtual void		StopBkgActions()									{ }
	virtual SceneObject *GetFirstFocus() const								{ return m_FirstFocus.Get(); }

	void				OnMenuTweenPositionEnded();
	void				MoveGOOnScreenInstant(SceneObject &ioPanel, MenuPlace inPlace) const;
	float				GetScaleRatio() const								{ return _menuScaleRatio; }

protected:
	void				OnCreated() override;
	void				OnFrame() override;									///< Follows the size of the window
	virtual void		OnLaidOut()											{ }	///< At its creation, and whenever the window has another size

	void				SuggestContinue() const;							///< The focus goes to "ContinueBtn"
	static void			OfferButton(UIButton &ioButton, bool inIsOffered);	///< Enabled with a red "Label", or disabled with a grey one
	void				ShowPicked(SceneObject &ioItem, bool inIsPicked) const;	///< Lets it grow, or shrink back
	void				Park(std::string_view inPath);						///< Puts a button that isn't offered behind the camera

	Vec2				_screenSize;
	float				_menuScaleRatio = 1;

private:
	void				LayOut();
	void				PlaceCornerControls();
};
