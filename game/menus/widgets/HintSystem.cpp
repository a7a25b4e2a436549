#include "engine/core/Random.h"
#include "engine/widgets/UILabel.h"

namespace
{
	/// Shows a random one of its hints. "\n" in its text starts a new line
	class HintSystem : public Component
	{
	public:
		FIELD(std::vector<std::string>, m_Hints);
		FIELD(Ref<UILabel>, m_HintLabel);

	private:
		void			OnCreated() override;
	};
}
COMPONENT(HintSystem);

void HintSystem::OnCreated()
{
	if (m_Hints.empty()) return;
	std::string hint = Random::Pick(m_Hints);
	for (size_t at = hint.find("\\n"); at != hint.npos; at = hint.find("\\n", at)) hint.replace(at, 2, "\n");
	m_HintLabel->m_Text = std::move(hint);
}
