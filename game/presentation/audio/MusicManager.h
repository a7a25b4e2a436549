#pragma once
#include "game/presentation/audio/AudioManager.h"

class IBrain;

/// Chooses the music: battle music while enough enemies fight, else what the level has asked for
class MusicManager : public Component
{
public:
	using MusicType = AudioManager::MusicType;

	FIELD(int, m_BigBattleCountMin, 4);				///< In place of a negative range of the audio manager
	FIELD(int, m_BigBattleCountMax, 6);

	static constexpr int MINIMAL_COUNT = 3;			///< Enemies for low battle music

	static void			PlayAmbientMusic(MusicType inCategoryID)			{ m_AmbientCategoryID = inCategoryID; }
	static void			StopAmbientMusic()									{ m_AmbientCategoryID = MusicType::None; }
	static bool			IsPlayingAmbientMusic()								{ return m_AmbientCategoryID == m_ActuallyPlaying; }

	STATIC_FIELD(MusicType, m_AmbientCategoryID, MusicType::Ambient);
	STATIC_FIELD(MusicType, m_BattleCategoryID);
	STATIC_FIELD(MusicType, m_BossCategoryID);		///< Goes before all other music while a BossMusic is enabled
	STATIC_FIELD(MusicType, m_ActuallyPlaying);		///< What the audio manager was given last

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnDisabled() override;
	void				OnBattleUpdate(int inNumCombatants);
	int					CountActiveEnemies();
	bool				DrawBigBattle(int inNumEnemies) const;
	Task				StopBattleMusicLater();
	static MusicType	GetWantedMusic();
	Task				HandOverMusic();

	int					m_CombatantsInBattle = 0;	///< The most that this battle has had
	std::vector<IBrain *> m_Brains;					///< Kept only for its memory
	TaskID				m_StopBattleMusicTaskID, m_MusicTaskID;
};
