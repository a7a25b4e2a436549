#pragma once
#include "engine/core/World.h"
#include "game/core/levels/LevelLoaderData.h"

/// Takes the player from level to level. While a warp runs, further ones are ignored. A level that can't be loaded leads to the main menu,
/// and that to the first arena
class LevelLoader : public Component
{
public:
	using Levels = LevelLoaderData::Levels;

	static void			Warp(Levels inLevel);								///< Through the warp gate
	static void			WarpInstant(Levels inLevel, bool inClearResources = false);	///< For menus. The flag has no effect: unused resources are always dropped
	static void			WarpThruShopMenu(Levels inLevel);
	static void			LeaveMenu(Component &ioMenu, Levels inLevel);		///< As WarpInstant, but first lets the load end that has led here
	void				WarpByName(std::string inLevel)						{ Warp(LevelLoaderData::GetFromString(inLevel)); }	///< For scripts
	void				WarpInstantByName(std::string inLevel)				{ WarpInstant(LevelLoaderData::GetFromString(inLevel)); }
	static bool			IsWarping()											{ return m_IsWarping; }
	static bool			IsLoading()											{ return m_IsLoading; }	///< Between a normal warp's start and the load of its level
	static void			CreateLevelLoader();

	static bool			LoadLevel(Levels inLevel, bool inAdditive = false);	///< Loads in the next frame. Returns false when there is no such scene
	static World::LoadHandle LoadLevelAsync(Levels inLevel, bool inAdditive = false);

	// ---- The end of a mission
	static void			FinishLevelAndShowStats(Levels inNextLevel);
	/// Saves what a run has brought: statistics, loot, weapons, money, augmentations, achievements. It does so after a lost arena, too, so
	/// its parameter changes nothing. A mission that the player leaves or restarts never gets here: he keeps only its gold bars, and the weapons
	/// and upgrades that enemies have dropped
	static void			HandleMissionFinished(bool inSuccess);

private:
	void				OnCreated() override;
	Task				WarpTo(Levels inLevel);
	Task				WarpInstantTo(Levels inLevel);
	Task				FadeOut();
	Task				WaitForGate();
	Task				Enter(Levels inLevel);
	Task				ShowStats();
	void				SettleMission();									///< Pays for the mission and shows the summary

	bool				m_IsMissionFinished = false;						///< Until the next level is loaded
	bool				m_IsPayDue = false;									///< The mission has ended, but is paid only once the screen is black
	STATIC_FIELD(bool, m_IsWarping, false);
	STATIC_FIELD(bool, m_IsLoading, false);
	STATIC_FIELD(Ref<LevelLoader>, m_THIS);
};
