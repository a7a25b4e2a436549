#include "engine/core/Random.h"
#include "engine/widgets/UILabel.h"
#include "game/progression/achievements/AchievementDatabase.h"

namespace
{
	/// Shows a random one of its hints. "\n" in its text starts a new line
	class HintSystem : public Component
	{
	public:
		FIELD(std::vector<std::string>, m_Hints);
		FIELD(std::vector<std::string>, m_LaterHints);						///< Shown, too, once he has finished the mission that teaches him to slow time
		FIELD(Ref<UILabel>, m_HintLabel);

	private:
		void			OnCreated() override;
	};
}
COMPONENT(HintSystem);

void HintSystem::OnCreated()
{
	std::vector<std::string> hints = m_Hints;
	if (!m_LaterHints.empty() && AchievementDatabase::IsAchievementFulfiled(AchievementDefs::ID::AW03_01_MF_B))
		hints.insert(hints.end(), m_LaterHints.begin(), m_LaterHints.end());
	if (hints.empty()) return;
	std::string hint = Random::Pick(hints);
	for (size_t at = hint.find("\\n"); at != hint.npos; at = hint.find("\\n", at)) hint.replace(at, 2, "\n");
	m_HintLabel->m_Text = std::move(hint);
}
