#pragma once
#include "engine/core/Task.h"
#include "engine/sound/AudioSource.h"
#include "game/core/levels/LevelLoaderData.h"
#include "game/player/PlayerStatus.h"
#include <functional>
#include <map>

/// What is said and written in a level, by its identifiers: "WEP00_006.A". Voice lines that end in ".S" go at the player's pace
class SpeechTable : public Component
{
public:
	struct SpeechDataStorage
	{
		FIELD(std::string, m_ID);
		FIELD(std::string, m_Text);											///< "\n" is a new line; one that begins with "&" is only heard
		FIELD(Res<AudioClip>, m_AudioClip);
		FIELD(PlayerStatus::PlayerCharacter, m_Character);					///< Whom and what it was written for. The table's file decides
		FIELD(LevelLoaderData::Levels, m_Level);

		bool			operator == (const SpeechDataStorage &inRow) const	{ return m_ID == inRow.m_ID && m_Character == inRow.m_Character && m_Level == inRow.m_Level; }
	};
	using Finished = std::function<void (const std::string &inID)>;

	FIELD(std::vector<SpeechDataStorage>, m_SpeechTable);

	static float		PlaySpeech(const std::string &inID, SceneObject *inPlayFrom, Finished inFinished = { });	///< Its seconds; -1 for an unknown one, which never ends. From none: where the player is
	static std::string	GetSpeech(const std::string &inID);					///< An unknown one is an error in the log
	static void			StopActualSpeech();
	static void			LetLastLineEnd();									///< Though the world stands still from now on, and nothing will go on
	static float		DisplayObjective(const std::string &inID);			///< Until another one comes

	static bool			HasSpeech(const std::string &inID)					{ return GetSpeechHolder(inID) != nullptr; }
	static int			GetNumAwaitedLines()								{ return m_THIS? m_THIS->m_NumAwaitedLines : 0; }	///< Playing, with words and an inFinished
	void				AddMissingRows(const SpeechTable &inFrom);

	STATIC_FIELD(Ref<SpeechTable>, m_THIS);									///< The last one that was created

private:
	void				OnCreated() override;
	void				OnDestroyed() override;
	static const SpeechDataStorage *GetSpeechHolder(const std::string &inID);
	static void			PlayClip(const Res<AudioClip> &inClip, SceneObject *inFrom, bool inIsInPlayerTime);
	Task				HandleCallback(double inDuration, std::string inID, bool inIsInPlayerTime, Finished inFinished);

	STATIC_FIELD(Ref<AudioSource>, m_LastAudioSource);

	std::map<std::string, size_t> m_SpeechTableDictionary;
	int					m_NumAwaitedLines = 0;
};

/// Brings the table of the level and the character: "SpeechTable/SPEECH_TABLE_Nexus_ZezovaRevav"
class SpeechTableManager : public Component
{
public:
	FIELD(Res<Template>, m_Table);											///< Takes the place of the level's table, in scenes that are no levels
	FIELD(Res<Template>, m_CommonLines);									///< A table whose rows count where the level's has none of that name

private:
	void				OnCreated() override;
	void				OnDestroyed() override;

	Res<Template>		FindTable();

	Ref<SceneObject>	m_SpeechTable;
};
