#include "game/core/levels/LevelLoader.h"
#include "game/progression/armory/ExtrasMenuPanelScript.h"
#include "game/progression/armory/ExtrasMenuScript.h"

/// The handler of most buttons of the armory. The button's name tells it what to do
class ExtrasMenuBtnScript : public Component
{
public:
	FIELD(Ref<ExtrasMenuPanelScript>, m_ParentMenu);						///< For a tab's title button: the tab that it opens

	void				OnClick();
};

COMPONENT(ExtrasMenuBtnScript, .m_Operations = { OPERATION(ExtrasMenuBtnScript, OnClick) });

void ExtrasMenuBtnScript::OnClick()
{
	ExtrasMenuScript &hub = GetObject().NeedAbove<ExtrasMenuScript>();
	const std::string &name = GetObject().GetName();
	if (m_ParentMenu)						hub.OpenTab(*m_ParentMenu);
	else if (name == "ContinueGameBtn")		hub.ShowNextMissionQuestion();
	else if (name == "InfoBtn")				hub.ShowSelectedWeaponInfo();
	else if (name == "ExitBtn")				LevelLoader::LeaveMenu(*this, LevelLoaderData::Levels::MainMenu);
	else if (ExtrasMenuPanelScript *const tab = GetObject().GetAbove<ExtrasMenuPanelScript>()) tab->OnClickedBtn(name);
}
