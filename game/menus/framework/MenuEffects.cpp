#include "game/menus/framework/MenuEffects.h"
#include "engine/picture/Picture.h"
#include "engine/widgets/UI.h"
#include "engine/widgets/UITween.h"
#include "game/menus/framework/MenuScript_BASE.h"

namespace
{
	/// Holds a panel's sliding motion. The component is added to the panel's object
	class MenuSlide : public Component
	{
	public:
		Tween			m_Tween;
		bool			m_LeadsOut = false;
		Ref<SceneObject> m_LeftBy;											///< The button that led the player from this panel to the next one, if any
	};
}
COMPONENT(MenuSlide);

static void GiveFocus(SceneObject &inPanel, const MenuSlide &inSlide)
{
	if (inSlide.m_LeftBy) UI::SuggestFocus(inSlide.m_LeftBy.Get());
	else if (const MenuScript_BASE *const menu = inPanel.Get<MenuScript_BASE>()) UI::SuggestFocus(menu->GetFirstFocus());
}

void MenuEffects::SlideTo(SceneObject &ioPanel, float inX, float inSeconds)
{
	MenuSlide &slide = ioPanel.GetOrAdd<MenuSlide>();
	slide.m_Tween = UITween::Move(ioPanel, inSeconds, { inX, 0, 0 }, "OnMenuTweenPositionEnded");
	slide.m_LeadsOut = std::abs(inX) >= float(Picture::GetWidth());
	if (inX == 0) GiveFocus(ioPanel, slide);
	slide.m_LeftBy = nullptr;
}

void MenuEffects::RememberButton(SceneObject &ioPanel, SceneObject *inButton) { ioPanel.GetOrAdd<MenuSlide>().m_LeftBy = inButton; }

void MenuEffects::PutAt(SceneObject &ioPanel, float inX)
{
	if (MenuSlide *const slide = ioPanel.Get<MenuSlide>()) slide->m_Tween.Stop();
	ioPanel.SetLocalPosition({ inX, 0, 0 });
}

void MenuEffects::MoveMenuOnScreen(SceneObject &inGO, MenuPlace inMenuPlace, float inMoveTime)
{
	SlideTo(inGO, float(int(inMenuPlace) * Picture::GetWidth()), inMoveTime);
}

bool MenuEffects::IsLeaving(const SceneObject &inPanel)
{
	const MenuSlide *const slide = inPanel.Get<MenuSlide>();
	return slide != nullptr && slide->m_LeadsOut && slide->m_Tween.IsRunning();
}
