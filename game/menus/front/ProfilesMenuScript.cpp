#include "game/menus/framework/MenuBtnScript_BASE.h"
#include "game/menus/framework/TitledMenu.h"

namespace
{
	/// A panel for profiles. The main menu doesn't use it: its button for profiles leads to the scene SlotSelection
	class ProfilesMenuScript : public TitledMenu { };

	class ProfilesMenuBtnScript : public MenuBtnScript_BASE
	{
		void			OnButton(const std::string &inName) override		{ if (inName == "BackBtn") GoBack("MainMenu"); }
	};
}
COMPONENT(ProfilesMenuScript);
COMPONENT(ProfilesMenuBtnScript, .m_Operations = { OPERATION(ProfilesMenuBtnScript, OnClick) });
