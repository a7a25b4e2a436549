#pragma once
#include "engine/core/Template.h"
#include "game/core/levels/LevelLoaderData.h"
#include "game/services/local/LocalSocialPlatform.h"

/// The local platform's list of achievements or of best scores, in front of whatever screen asked for it
class LocalListScreen : public Component
{
public:
	struct Board
	{
		FIELD(ScoreDefs::ID, m_ID);
		FIELD(std::string, m_Name);
		FIELD(LevelLoaderData::Levels, m_Level);							///< Its name follows the board's
	};

	FIELD(std::vector<Board>, m_Boards);
	FIELD(Res<Template>, m_Row);
	FIELD(Ref<SceneObject>, m_Grid);
	FIELD(Color, m_OpenColor);												///< Of a row that isn't earned yet

	static LocalListScreen &Open();											///< Empty. Throws in a scene without an interface
	void				ListAchievements(const LocalRecords &inRecords);
	void				ListScores(const LocalRecords &inRecords);
	void				Close();

private:
	struct Row { std::string m_Name, m_Value; bool m_IsEarned; };

	void				Fill(const char *inTitle, const std::string &inNote, std::vector<Row> inRows);
};
