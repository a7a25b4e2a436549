#include "tools/pilot/Monkey.h"
#include "engine/input/Input.h"
#include "engine/widgets/UI.h"
#include "engine/widgets/UICollider.h"
#include "engine/widgets/UIHit.h"
#include "game/menus/ingame/InGameMenu.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"

using View = InGameMenu::View;

namespace
{
	struct KeyHabit
	{
		const char *	m_Name;
		double			m_PressesPerSecond, m_LongestHold;
	};
}

static constexpr KeyHabit cHabits[] =
{
	{ "W", 2, 4 }, { "S", 0.15, 1.5 }, { "A", 0.4, 1.5 }, { "D", 0.4, 1.5 }, { "C", 0.1, 2 },
	{ "Fire", 0.6, 1.2 }, { "Aim", 0.2, 2 }, { "Reload", 0.2, 0.2 }, { "SwitchWeapon", 0.5, 0.1 }, { "Explosion", 0.08, 1 }, { "Panic", 0.1, 0.2 },
	{ "SpecialAbility", 0.1, 0.2 }, { "Turn180Left", 0.04, 0.1 }, { "Turn180Right", 0.04, 0.1 }, { "ObjectiveHelper", 0.1, 0.5 },
	{ "Use", 1.5, 0.2 }, { "Interaction", 1.5, 0.1 }, { "Cancel", 0.1, 0.1 }, { "Escape", 0.08, 0.1 }, { "Digit4", 0.3, 0.1 },
	{ "Up", 0.1, 0.3 }, { "Down", 0.1, 0.3 }, { "Left", 0.1, 0.3 }, { "Right", 0.1, 0.3 },
	{ "Pad A", 0.4, 0.2 }, { "Pad B", 0.05, 0.2 }, { "Pad X", 0.05, 0.2 }, { "Pad Y", 0.1, 0.2 },
	{ "Pad Start", 0.02, 0.1 }, { "Pad Back", 0.01, 0.1 }, { "Pad Left Shoulder", 0.05, 0.5 }, { "Pad Right Shoulder", 0.1, 0.2 },
	{ "Pad Left Trigger", 0.04, 1 }, { "Pad Right Trigger", 0.3, 1.2 },
	{ "Pad Up", 0.1, 0.2 }, { "Pad Down", 0.1, 0.2 }, { "Pad Left", 0.04, 0.2 }, { "Pad Right", 0.04, 0.2 },
};
static constexpr const char *cSticks[] = { "Pad Left Stick X", "Pad Left Stick Y", "Pad Right Stick X", "Pad Right Stick Y" };

Monkey::Monkey(Rehearsal &ioStage) : m_Stage(ioStage), m_Chance(ioStage.GetSettings().m_Seed), m_KeyReleaseTimes(std::size(cHabits)) { }

double Monkey::Roll(double inMin, double inMax) { return inMin + (inMax - inMin) * std::ldexp(double(m_Chance()), -64); }
bool Monkey::IsDue(double inTimesPerSecond) { return Roll(0, 1) < inTimesPerSecond * m_Stage.GetSettings().m_Step; }

void Monkey::WorkKeys()
{
	for (size_t i = 0; i < std::size(cHabits); ++i)
	{
		const KeyHabit &habit = cHabits[i];
		double &releaseTime = m_KeyReleaseTimes[i];
		const bool changes = releaseTime == 0? IsDue(habit.m_PressesPerSecond) : Senses::Now() >= releaseTime;
		const bool isOutOfReach = !m_HasPad && std::string_view(habit.m_Name).starts_with("Pad ");
		if (!changes || (isOutOfReach && releaseTime == 0)) continue;
		releaseTime = releaseTime == 0? Senses::Now() + Roll(0, habit.m_LongestHold) : 0;
		Input::Play::Hold(habit.m_Name, releaseTime == 0? 0 : 1);
	}
}

void Monkey::WorkMouse()
{
	if (IsDue(1.5)) m_TurnSpeed = { };
	if (IsDue(0.7)) m_TurnSpeed = { float(Roll(-3000, 3000)), float(Roll(-600, 600)) };
	Input::Play::MoveMouse(m_TurnSpeed * float(m_Stage.GetSettings().m_Step));
}

/// Moves a gamepad's sticks at random, and sometimes disconnects it, even while buttons are held
void Monkey::WorkPad()
{
	if (IsDue(1.0 / 40))
	{
		m_HasPad = !m_HasPad;
		Input::Play::ConnectPad("Gamepad", m_HasPad);
	}
	if (!m_HasPad) return;
	for (const char *stick : cSticks)
	{
		if (IsDue(1.5)) Input::Play::Hold(stick, 0);
		if (IsDue(0.4)) Input::Play::Hold(stick, float(Roll(-1, 1)));
	}
}

/// Returns a random point during play, or one of the buttons on a screen. Restarting and leaving are rare, or the monkey would see little of the level
std::optional<Vec2> Monkey::PickTouch()
{
	const Rehearsal::Settings &settings = m_Stage.GetSettings();
	if (InGameMenu::GetView() == View::None) return Vec2{ float(Roll(0, settings.m_Width)), float(Roll(0, settings.m_Height)) };

	Vec2 pixels;
	if (InGameMenu::GetView() == View::Pause && UI::GetScreenCenter("OptionsBtn", pixels))
	{
		const double roll = Roll(0, 1);
		const char *const button = roll < 0.01? "ExitGameBtn" : roll < 0.025? "RestartGameBtn" : roll < 0.3? "OptionsBtn" : "ContinueGameBtn";
		return UI::GetScreenCenter(button, pixels)? std::optional(pixels) : std::nullopt;
	}

	std::vector<std::pair<const SceneObject *, Vec2>> buttons;
	for (const UICollider *collider : World::FindAll<UICollider>())
		if (UIHit::FindCenter(*collider, pixels)) buttons.emplace_back(&collider->GetObject(), pixels);
	if (buttons.empty()) return { };
	const auto &[button, center] = buttons[m_Chance() % buttons.size()];
	m_Stage.Print("The monkey presses " + button->GetName());
	return center;
}

void Monkey::WorkFinger()
{
	const bool isPlaying = InGameMenu::GetView() == View::None;
	if (!m_Finger)
	{
		if (IsDue(isPlaying? 0.15 : 4)) m_Finger = PickTouch();
		if (m_Finger) Input::Play::SetTouch(1, *m_Finger, true);
		return;
	}
	if (isPlaying) *m_Finger = *m_Finger + Vec2{ float(Roll(-12, 12)), float(Roll(-12, 12)) };
	else if (IsDue(3)) *m_Finger = *m_Finger + Vec2{ float(Roll(-200, 200)), float(Roll(-100, 100)) };	// Drags sliders, and rearranges the touch controls
	const bool lifts = IsDue(isPlaying? 2 : 12);
	Input::Play::SetTouch(1, *m_Finger, !lifts);
	if (lifts) m_Finger.reset();
}

double Monkey::Play(double inSeconds)
{
	const Ref<fp_FPSPlayer> player = PlayerStatus::m_Player;
	const double start = Senses::Now();
	while (player && Senses::Now() < start + inSeconds)
	{
		WorkKeys();
		WorkMouse();
		WorkPad();
		WorkFinger();
		if (IsDue(0.02)) Rehearsal::Leave(0);
		m_Stage.Frame();
	}
	Input::Play::LetGo();
	std::ranges::fill(m_KeyReleaseTimes, 0);
	m_Finger.reset();
	return Senses::Now() - start;
}
