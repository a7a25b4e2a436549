#include "game/services/local/LocalListScreen.h"
#include "engine/core/World.h"
#include "engine/picture/Camera.h"
#include "engine/widgets/UI.h"
#include "engine/widgets/UIDraggablePanel.h"
#include "engine/widgets/UIGrid.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UISprite.h"
#include "game/core/Common.h"
#include "game/menus/framework/MenuConfig.h"
#include "game/menus/framework/NamedParts.h"

COMPONENT(LocalListScreen, .m_Operations = { OPERATION(LocalListScreen, Close) });

static constexpr Vec3 cAboveNote{ 0, 13, 0 };
static constexpr float cDimmed = 0.3f;										// Factor on the alpha of the star beside an achievement that isn't earned

LocalListScreen &LocalListScreen::Open()
{
	if (LocalListScreen *const open = World::FindFirst<LocalListScreen>()) open->Close();
	const auto &cameras = UICamera::GetAll();
	if (cameras.empty()) throw std::runtime_error("there is no interface to show a list in");
	const UICamera *const foremost = std::ranges::max(cameras, { }, [](const UICamera *inCamera) { return inCamera->GetCamera().m_Order; });
	SceneObject &anchor = NeedPart<SceneObject>(foremost->GetObject(), "./Anchor");
	return World::Copy(*Resources::Load<Template>("Menus/Services/List"), &anchor).Need<LocalListScreen>();
}

void LocalListScreen::Close()
{
	GetObject().SetActive(false);
	World::Destroy(GetObject());
}

void LocalListScreen::ListAchievements(const LocalRecords &inRecords)
{
	std::vector<Row> rows;
	int numEarned = 0, points = 0;
	for (const EnumNames::Row &value : NamesOf(AchievementDefs::ID()).m_Rows)
	{
		const auto id = AchievementDefs::ID(value.m_Value);
		const MenuConfig::AchievementInfo info = MenuConfig::GetAchievementInfoFromID(id);
		if (id == AchievementDefs::ID::Error || info.m_Name.empty()) continue;
		const auto how = std::ranges::find(m_HowToEarn, id, &HowTo::m_ID);
		rows.push_back({ std::string(info.m_Name), how != m_HowToEarn.end()? how->m_Text : "", Text(info.m_Points), inRecords.IsEarned(id) });
		if (!rows.back().m_IsEarned) continue;
		++numEarned;
		points += info.m_Points;
	}
	Fill("ACHIEVEMENTS", Text(numEarned, " OF ", rows.size(), "  //  ", Common::Count(points, "POINT")), rows);
}

void LocalListScreen::ListScores(const LocalRecords &inRecords)
{
	std::vector<Row> rows;
	for (const Board &board : m_Boards)
	{
		const auto best = std::ranges::find(inRecords.m_Scores, board.m_ID, &LocalRecords::Best::m_Board);
		const bool hasScore = best != inRecords.m_Scores.end();
		const std::string level = board.m_Level != LevelLoaderData::Levels::NONE? MenuConfig::GetMapNameFromID(board.m_Level) : "";
		rows.push_back({ board.m_Name + level, "", hasScore? Text(best->m_Score) : "-", hasScore });
	}
	Fill("LEADERBOARDS", "YOUR BEST SCORES", rows);
}

void LocalListScreen::Fill(const char *inTitle, const std::string &inNote, std::vector<Row> inRows)
{
	NeedPart<UILabel>(GetObject(), "./TitleObject/Name/Label").m_Text = inTitle;
	NeedPart<UILabel>(GetObject(), "./TitleObject/LeftComponentLock/Note").m_Text = inNote;
	std::ranges::stable_partition(inRows, &Row::m_IsEarned);
	for (const Row &row : inRows)
	{
		SceneObject &object = World::Copy(*m_Row, m_Grid.Get());
		UILabel &name = NeedPart<UILabel>(object, "./Name"), &value = NeedPart<UILabel>(object, "./Value");
		name.m_Text = row.m_Name;
		if (!row.m_Note.empty())
		{
			NeedPart<UILabel>(object, "./Note").m_Text = row.m_Note;
			name.GetObject().SetLocalPosition(name.GetObject().GetLocalPosition() + cAboveNote);
		}
		value.m_Text = row.m_Value;
		if (row.m_IsEarned) continue;
		name.m_Color = value.m_Color = m_OpenColor;
		NeedPart<UISprite>(object, "./Star").m_Color = m_OpenColor;
		NeedPart<UISprite>(object, "./Star").m_Color.a *= cDimmed;
	}
	m_Grid->Need<UIGrid>().Reposition();
	m_Grid->NeedAbove<UIDraggablePanel>().ResetPosition();
	if (!inRows.empty()) UI::SuggestFocus(m_Grid->GetChildren().front());
}
