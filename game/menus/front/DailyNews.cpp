#include "engine/core/World.h"
#include "engine/net/Download.h"
#include "engine/picture/Picture.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UIScrollBar.h"
#include "game/menus/framework/WebAddresses.h"

namespace
{
	/// Scrolls the news of the game's web site through a strip. Lengths in the strip are fractions of the screen's width
	class DailyNews : public Component
	{
	public:
		FIELD(Ref<UILabel>, m_TextLabel);
		FIELD(Ref<UILabel>, m_LastLabel);									///< An empty label a screen's width after the text, so that the text scrolls out
		FIELD(Ref<UIScrollBar>, m_ScrollBar);

	private:
		void			OnCreated() override								{ OnFrame(); }
		void			OnFirstRun() override								{ StartTask(this, Fetch()); }
		void			OnFrame() override;
		Task			Fetch();
		Task			Scroll();
	};
}
COMPONENT(DailyNews);

static constexpr const char *cFile = "/news_android.txt";
static constexpr int64_t cMaxBytes = 4096;
static constexpr double cMaxSeconds = 15;
// Seconds of scrolling for each unit of the text's width. A unit is the height of a line
static constexpr float cSecondsPerWidth = 0.8f;

static std::string ToOneLine(std::string inText)
{
	std::ranges::replace_if(inText, [](char inLetter) { return uint8_t(inLetter) < ' '; }, ' ');
	return std::string(Trim(inText));
}

void DailyNews::OnFrame()
{
	const float width = float(Picture::GetWidth());
	GetObject().SetLocalScale({ width, width, 1 });
}

Task DailyNews::Fetch()
{
	const std::string host = WebAddresses::Load().m_NewsHost;
	if (host.empty()) co_return;
	const Download download({ .m_Address = host + cFile, .m_MaxBytes = cMaxBytes, .m_MaxSeconds = cMaxSeconds });
	while (download.GetState() == Download::EState::Running) co_await NextFrame();
	const std::string news = ToOneLine(download.GetText());
	if (news.empty()) co_return;

	m_TextLabel->m_Text = news;
	const SceneObject &text = m_TextLabel->GetObject();
	const Vec3 start = text.GetLocalPosition();
	m_LastLabel->GetObject().SetLocalPosition({ 2 * start.x + m_TextLabel->GetRelativeSize().x * text.GetLocalScale().x, start.y, start.z });
	StartTask(this, Scroll());
}

Task DailyNews::Scroll()
{
	const double duration = std::max(m_TextLabel->GetRelativeSize().x, 1.0f) * cSecondsPerWidth;
	double start = Clock::Now();
	while (IsEnabled())
	{
		m_ScrollBar->SetValue(float((Clock::Now() - start) / duration));
		if (m_ScrollBar->GetValue() >= 1) start = Clock::Now();
		co_await NextFrame();
	}
}
