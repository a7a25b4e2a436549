#include "game/menus/framework/MenuBtnScript_BASE.h"
#include "game/menus/framework/TitledMenu.h"

namespace
{
	/// The choice between the story and the other modes
	class PlayMenuScript : public TitledMenu { };

	class PlayBtnScript : public MenuBtnScript_BASE
	{
		void			OnButton(const std::string &inName) override;
	};
}
COMPONENT(PlayMenuScript);
COMPONENT(PlayBtnScript, .m_Operations = { OPERATION(PlayBtnScript, OnClick) });

void PlayBtnScript::OnButton(const std::string &inName)
{
	if (inName == "PlayBtn")				GoDeeper("NewGameMenu");
	else if (inName == "MissionsBtn")		GoDeeper("MissionsMenu");
	else if (inName == "SurvivalBtn")		GoDeeper("SurvivalMenu");
	else if (inName == "BiohazardBtn")		GoDeeper("BiohazardMenu");
	else if (inName == "DailyMissionsBtn")	GoDeeper("DailyMissionsMenu");
	else if (inName == "BackBtn")			GoBack("MainMenu");
}
