#pragma once
#include "engine/core/SceneObject.h"
#include <chrono>

class UILabel;
class UIWidget;

/// Pays more for survival runs on consecutive days. The component is the panel that tells which day of the streak today is
class DailyBonus : public Component
{
public:
	using Time = std::chrono::local_seconds;

	static constexpr const char *KEY_TIMESTAMP_LAST_PLAYED = "KEY_TIMESTAMP_LAST_PLAYED", *KEY_BONUS_COUNT = "KEY_BONUS_COUNT";
	static constexpr int BONUS_COUNT = 5;
	static constexpr float BONUS_ADD_MULTIPLIERS[BONUS_COUNT] = { 0.2f, 0.3f, 0.4f, 0.5f, 1 };

	STATIC_FIELD(bool, m_ShowPanelAfterLoad, true);							///< Once after each choice of a slot

	static int32_t		GetBonus(Time inNow = Now());						///< Today's day of the streak, from 1; 0 when today's bonus is paid
	static float		GetBonusModifier(Time inNow = Now());				///< The share of the run's credits that comes on top
	static void			WriteDailyBonus(Time inNow = Now());				///< After a successful survival run
	static int32_t		GetLastBonus();
	static Time			GetTimeStampLastPlayed();							///< The year 1 when there is none
	static Time			Now();												///< On the device's clock, in its time zone

	FIELD(std::vector<Ref<UIWidget>>, m_DailySprites);						///< Only today's is shown
	FIELD(std::vector<Ref<UILabel>>, m_DailyDayTexts);
	FIELD(Ref<SceneObject>, m_NextFocus);									///< The likeliest button of the screen behind it

	void				OnContinueButtonPressed();

private:
	void				OnFirstRun() override;
	void				SelectDay(int32_t inDay);
};
