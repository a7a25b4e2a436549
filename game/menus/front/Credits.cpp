#include "engine/picture/Picture.h"
#include "engine/sound/AudioSource.h"
#include "engine/tween/Tween.h"
#include "engine/widgets/UIPanel.h"
#include "engine/widgets/UIScrollBar.h"
#include "game/core/levels/LevelLoader.h"
#include "game/menus/front/SkipInput.h"

static constexpr double cPause = 1.5;										// Seconds

namespace
{
	/// Fades the title in and out on its own panel, scrolls the credits, and returns to the main menu
	class Credits : public Component
	{
	public:
		FIELD(Ref<UIDraggablePanel>, m_ScrollablePanel);
		/// The end of the text. It is moved down by the height of the screen, so that all lines leave the view
		FIELD(Ref<SceneObject>, m_LastWidget);
		FIELD(float, m_CreditsDuration, 20);								///< Seconds of scrolling
		FIELD(Ref<AudioSource>, m_Audio);
		FIELD(Ref<SceneObject>, m_SkipHint);								///< Shown once the credits scroll, since the player can't skip the title

	private:
		void			OnCreated() override								{ GetObject().Need<UIPanel>().m_Alpha = 0; }
		void			OnFirstRun() override								{ StartTask(this, Play()); }
		Task			Play();
		Task			Finish();
		void			Stop()												{ if (!std::exchange(m_IsStopping, true)) StartTask(this, Finish()); }

		SkipInput		m_Skip;
		bool			m_IsStopping = false;
	};
}
COMPONENT(Credits);

Task Credits::Play()
{
	const float screenHeight = float(Picture::GetHeight()) / GetObject().GetScale().y;
	m_LastWidget->SetLocalPosition(m_LastWidget->GetLocalPosition() - Vec3{ 0, screenHeight, 0 });

	UIPanel &title = GetObject().Need<UIPanel>();
	co_await Seconds(1);
	FieldTo(title, "m_Alpha", 1.0f, 2);
	co_await Seconds(4);
	co_await FieldTo(title, "m_Alpha", 0.0f, 2);

	if (m_SkipHint) m_SkipHint->SetActive(true);
	UIScrollBar &bar = GetObject().NeedBelow<UIScrollBar>();
	const double start = Clock::Now();
	while (bar.GetValue() < 1)
	{
		bar.SetValue(float(Clock::Now() - start) / m_CreditsDuration);
		if (m_Skip.InputEvent()) Stop();
		co_await NextFrame();
	}
	Stop();
}

Task Credits::Finish()
{
	FieldTo(*m_Audio, "m_Volume", 0.0f, 1);
	FieldTo(m_ScrollablePanel->GetPanel(), "m_Alpha", 0.0f, 1);
	co_await Seconds(cPause);
	LevelLoader::LeaveMenu(*this, LevelLoader::Levels::MainMenu);
}
