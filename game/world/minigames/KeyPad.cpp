#include "game/world/minigames/KeyPad.h"
#include "engine/core/Log.h"
#include "engine/widgets/UI.h"
#include "game/world/minigames/MiniGameButton.h"

COMPONENT(KeyPad, .m_Operations = { OPERATION(KeyPad, ButtonPressed), OPERATION(KeyPad, ButtonClearPressed), OPERATION(KeyPad, ButtonClosePressed) });

static constexpr size_t cMaxDigits = 6;

static bool IsTrue(std::string_view inText)
{
	return std::ranges::equal(Trim(inText), std::string_view("true"), { }, [](uint8_t inLetter) { return std::tolower(inLetter); });
}

void KeyPad::SetParameter(const std::string &inParameter)
{
	if (std::ranges::count(inParameter, '|') != 1) return Log::Error("Invalid prameter: ", inParameter);
	std::string_view rest = inParameter;
	m_TheNumber = TakePart(rest, '|');
	m_Hacked = IsTrue(rest);
}

void KeyPad::StartMiniGame()
{
	ResetDial();
	m_HackedNumber->m_Text = "Hacked\nNumber:\n[FF0000]" + m_TheNumber;
	m_HackedNumber->SetEnabled(m_Hacked);
	m_UnknownNumber->SetEnabled(!m_Hacked);
}

void KeyPad::ResetDial()
{
	m_CurrentValue.clear();
	m_Dial->m_Text.clear();
	m_Blocking = false;
}

void KeyPad::Type(int inDigit)
{
	if (m_CurrentValue.size() >= cMaxDigits) return;
	m_CurrentValue += Text(inDigit);
	m_Dial->m_Text = m_CurrentValue;
	if (m_CurrentValue != m_TheNumber) return;

	PlaySound(m_SuccesSound);
	m_Dial->m_Text = "[00FF00]" + m_CurrentValue;
	m_Blocking = true;
	ReportLater(Result::Success, m_SuccesSound? m_SuccesSound->GetLength() : 0);
}

void KeyPad::ButtonPressed(SceneObject *inSender)
{
	if (m_Blocking) return;
	MiniGameButton::Flash(inSender, MiniGameButton::cGreen);
	if (const MiniGameButton *const key = inSender->Get<MiniGameButton>()) Type(key->m_Value);
	const bool isTyped = UI::GetFocused() != nullptr && UI::GetFocused() != inSender;
	// When the player types on a keyboard, Enter must clear a wrong code instead of adding a digit
	if (isTyped) UI::SetFocused(m_ClearButton.Get());
	PlaySound(m_ButtonSound);
}

void KeyPad::ButtonClearPressed(SceneObject *inSender)
{
	if (m_Blocking) return;
	MiniGameButton::Flash(inSender, MiniGameButton::cGreen);
	ResetDial();
	PlaySound(m_ButtonSound);
}

void KeyPad::ButtonClosePressed(SceneObject *inSender)
{
	if (m_Blocking) return;
	ButtonClearPressed(inSender);
	m_Blocking = true;
	ReportLater(Result::Failure, 0.5f);
}
