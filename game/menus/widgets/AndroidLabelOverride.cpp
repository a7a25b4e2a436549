#include "engine/widgets/UILabel.h"

namespace
{
	/// Gives the label on its object another text
	class AndroidLabelOverride : public Component
	{
	public:
		FIELD(std::string, m_TextToChange);

	private:
		void			OnCreated() override;
	};
}
COMPONENT(AndroidLabelOverride);

void AndroidLabelOverride::OnCreated()
{
	if (UILabel *const label = GetObject().Get<UILabel>()) label->m_Text = m_TextToChange;
}
