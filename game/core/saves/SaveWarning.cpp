#include "game/core/saves/SaveWarning.h"
#include "engine/core/Clock.h"
#include "engine/picture/Gui.h"
#include "engine/picture/Picture.h"
#include "engine/store/Store.h"
#include "game/core/saves/SaveKeeper.h"

COMPONENT(SaveWarning);

static constexpr float cLineHeight = 0.03f;									// As a part of the screen's height
static constexpr Color cBackground{ 0.45f, 0.06f, 0.04f, 0.9f };

static uint64_t sToldElsewhere = 0;											// The last frame in which something else has told it

void SaveWarning::LeaveToOther() { sToldElsewhere = Clock::Frame(); }

void SaveWarning::OnFrame()
{
	if (SaveKeeper::IsSafe()) m_Since = 0;
	else if (m_Since == 0) m_Since = Clock::SinceStart();
}

std::string SaveWarning::GetLine() const
{
	const double seconds = Clock::SinceStart() - m_Since;
	const bool isShown = m_Since > 0 && sToldElsewhere != Clock::Frame() && seconds >= cPatience && seconds < cPatience + cDuration;
	return isShown? "Your progress is not being saved: " + Store::GetProblem() : "";
}

void SaveWarning::OnGui()
{
	const std::string line = GetLine();
	if (line.empty()) return;
	const float width = float(Picture::GetWidth()), height = std::round(float(Picture::GetHeight()) * cLineHeight);
	Gui::Rectangle({ }, { width, height * 2 }, cBackground);
	Gui::Label({ (width - Gui::GetWidth(line, height)) / 2, height / 2 }, line, { }, height);
}
