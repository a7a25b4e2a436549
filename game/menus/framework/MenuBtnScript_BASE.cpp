#include "game/menus/framework/MenuBtnScript_BASE.h"
#include "engine/core/World.h"
#include "engine/picture/Picture.h"
#include "game/menus/framework/MenuScript_BASE.h"

void MenuBtnScript_BASE::OnClick()
{
	// While the panel slides away, a second button would bring another panel to the centre
	if (!MenuEffects::IsLeaving(GetPanel())) OnButton(GetObject().GetName());
}

SceneObject &MenuBtnScript_BASE::GetPanel() const
{
	const MenuScript_BASE *const menu = GetObject().GetAbove<MenuScript_BASE>();
	if (menu != nullptr) return menu->GetObject();
	SceneObject *const parent = GetObject().GetParent();
	return parent != nullptr? *parent : GetObject();
}

SceneObject &MenuBtnScript_BASE::FindPanel(std::string_view inName)
{
	SceneObject *const panel = World::Find(inName);
	if (panel == nullptr) throw std::runtime_error(Text("There is no panel \"", inName, "\""));
	return *panel;
}

void MenuBtnScript_BASE::MoveGOOnScreen(SceneObject &ioTarget, MenuPlace inPlace, float inMoveTime)
{
	MoveGOOnScreenPreciously(ioTarget, float(2 * int(inPlace) * Picture::GetWidth()), inMoveTime);
}

void MenuBtnScript_BASE::MoveGOOnScreenPreciously(SceneObject &ioTarget, float inX, float inMoveTime)
{
	if (MenuScript_BASE *const menu = ioTarget.Get<MenuScript_BASE>()) menu->PrepareMenu();
	MenuEffects::SlideTo(ioTarget, inX, inMoveTime);
}

void MenuBtnScript_BASE::GoDeeper(std::string_view inPanel) const
{
	SceneObject &next = FindPanel(inPanel);
	MoveGOOnScreen(GetPanel(), MenuPlace::MENU_LEFT);
	MenuEffects::RememberButton(GetPanel(), &GetObject());
	MoveGOOnScreen(next, MenuPlace::MENU_CENTER);
}

void MenuBtnScript_BASE::GoBack(std::string_view inPanel) const
{
	SceneObject &next = FindPanel(inPanel);
	MoveGOOnScreen(GetPanel(), MenuPlace::MENU_RIGHT);
	MoveGOOnScreen(next, MenuPlace::MENU_CENTER);
}
