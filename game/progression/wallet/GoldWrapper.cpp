#include "game/progression/wallet/GoldWrapper.h"
#include "game/core/saves/PlayerPrefsDefs.h"
#include "game/core/saves/SlotManager.h"
#include "game/progression/wallet/CofferWrapper.h"

int32_t GoldWrapper::GetGoldAmount()		{ return CofferWrapper::GetCurrencyBalance(GOLD_ID); }
int32_t GoldWrapper::GetGoldFromCloud()		{ return SlotManager::GetIntFromCloudGlobal(PlayerPrefsDefs::KEY_GOLD, 0); }

bool GoldWrapper::DepositGold(int32_t inAmount)
{
	if (!m_IsInitialized) return false;
	CofferWrapper::CreditBalance(GOLD_ID, inAmount);
	SendGoldChange();
	return true;
}

bool GoldWrapper::TakeGold(int32_t inAmount)
{
	if (!m_IsInitialized || !CofferWrapper::DebitBalance(GOLD_ID, inAmount)) return false;
	SendGoldChange();
	return true;
}

bool GoldWrapper::Buy(int32_t inPrice, const std::function<void ()> &inDeliver)
{
	const int32_t balance = GetGoldAmount();
	if (!m_IsInitialized || balance < inPrice) return false;
	SlotManager::SetIntToCloudGlobal(PlayerPrefsDefs::KEY_GOLD, balance - inPrice);
	inDeliver();
	SlotManager::ForceSave();
	SendGoldChange();
	return true;
}

void GoldWrapper::SaveGoldToCloud(int32_t inAmount)
{
	SlotManager::SetIntToCloudGlobal(PlayerPrefsDefs::KEY_GOLD, inAmount);
	SlotManager::ForceSave();
}
