#include "game/menus/framework/ButtonBack.h"
#include "engine/core/World.h"
#include "game/core/Checking.h"
#include "game/core/settings/GameSettings.h"

COMPONENT(ButtonBack, .m_Operations = { OPERATION(ButtonBack, OnClick) });
COMPONENT(PanelScript);

void ButtonBack::OnCreated() { Checking::NullCheck(m_GoTo, "GOTO object", this); }

void ButtonBack::ButtonAction()
{
	SceneObject *const leaving = m_MoveWith? m_MoveWith.Get() : GetObject().GetParent();
	if (!m_GoTo || leaving == nullptr || MenuEffects::IsLeaving(*leaving)) return;
	if (m_SavePlayerPrefs) GameSettings::SaveSettings();
	if (m_ReloadPlayerPrefs) GameSettings::ReloadConfiguration();
	MenuEffects::MoveMenuOnScreen(*leaving, m_SlideSide);
	MenuEffects::MoveMenuOnScreen(*m_GoTo, MenuPlace::MENU_CENTER);
	if (!m_SendMessageToGoTo.empty()) World::Send(*m_GoTo, m_SendMessageToGoTo, EReach::Object, EReceiver::Required);
}
