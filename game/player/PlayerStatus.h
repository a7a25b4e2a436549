#pragma once
#include "engine/core/Event.h"
#include "game/core/levels/LevelLoaderData.h"
#include <memory>

class fp_FPSPlayer;
class Inventory;
class MissionStatistic;
struct AugmentationData;

/// The way to the player for everybody else. It sits on his object
class PlayerStatus : public Component
{
public:
	CLASS_ENUM(PlayerCharacter, Unknown, ZezovaRevav, DezoVuvo)

	STATIC_FIELD(LevelLoaderData::Levels, CurrentLevel);
	STATIC_FIELD(PlayerCharacter, CurrentCharacter);
	STATIC_FIELD(int, m_DeathCounter, 0);									///< Since the level began
	STATIC_FIELD(Ref<fp_FPSPlayer>, m_Player);								///< None while there is no player, as the next three
	STATIC_FIELD(Ref<Inventory>, m_Inventory);
	STATIC_FIELD(std::shared_ptr<MissionStatistic>, m_MissionStatistic);
	STATIC_FIELD(std::shared_ptr<AugmentationData>, m_Augmentations);
	STATIC_FIELD(bool, m_IsDeath);

	static inline Event<void (float inActual, float inMaximum)> OnHPChanged;
	static inline Event<void ()> OnDeath;									///< Once, until he is revived
	static inline Event<void ()> OnRevive;
	static inline Event<void (float inImprecision)> OnWeaponImprecisionChanged;	///< Below 0: nothing to aim with

	static void			ReadSavedData();
	static void			UpdateHP(float inActual, float inMaximum);
	static void			Reive();											///< He has been revived
	static void			UpdateWeaponImprecision(float inImprecision)		{ OnWeaponImprecisionChanged.Raise(inImprecision); }
	static void			ComputeAndSetPlayerDamageMultipliers(int inDeaths, int inForcedNewGamePlus);	///< -1: as often as the slot's game has been won
	static void			ClearEventListOnDeath()								{ OnDeath.Clear(); }
	static void			ClearEventListOnRevive()							{ OnRevive.Clear(); }
	static void			ClearEventListOnHPChanged()							{ OnHPChanged.Clear(); }

private:
	void				OnCreated() override;
	void				OnDestroyed() override;
};
