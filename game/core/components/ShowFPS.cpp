#include "engine/core/Clock.h"
#include "engine/widgets/UILabel.h"
#include <charconv>

static std::string ToFixed(double inValue, int inDigits)
{
	char text[64];
	return { text, std::to_chars(text, text + sizeof(text), inValue, std::chars_format::fixed, inDigits).ptr };
}

/// Shows the frame rate on a label
class ShowFPS : public Component
{
	FIELD(float, m_UpdateInterval, 0.5f);										///< Real seconds
	FIELD(Ref<UILabel>, m_UILabel);

	void			OnCreated() override		{ if (!m_UILabel) SetEnabled(false); else m_LastInterval = Clock::SinceStart(); }
	void			OnEnabled() override		{ ShowLabel(true); }
	void			OnDisabled() override		{ ShowLabel(false); }
	void			ShowLabel(bool inOn)		{ if (m_UILabel) m_UILabel->GetObject().SetActive(inOn); }
	void			OnFrame() override;

	double			m_LastInterval = 0;
	int				m_Frames = 0;
};
COMPONENT(ShowFPS);

void ShowFPS::OnFrame()
{
	++m_Frames;
	const double passed = Clock::SinceStart() - m_LastInterval;
	if (passed <= m_UpdateInterval || !m_UILabel) return;
	const double rate = m_Frames / passed;
	m_UILabel->m_Text = Text(ToFixed(rate, 2), "FPS | ", ToFixed(1000 / std::max(rate, 0.00001), 1), "ms");
	m_Frames = 0;
	m_LastInterval = Clock::SinceStart();
}
