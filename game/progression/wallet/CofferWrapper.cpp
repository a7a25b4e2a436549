#include "game/progression/wallet/CofferWrapper.h"
#include "engine/core/World.h"
#include "game/core/saves/PlayerPrefsDefs.h"
#include "game/core/saves/SlotManager.h"
#include "game/progression/wallet/GoldWrapper.h"

COMPONENT(CofferWrapper);

void CofferWrapper::OnCreated() { GoldWrapper::Initialize(); }

int32_t CofferWrapper::GetCurrencyBalance(std::string_view) { return SlotManager::GetIntFromCloudGlobal(PlayerPrefsDefs::KEY_GOLD, 0); }

static void SetBalance(int64_t inBalance) { GoldWrapper::SaveGoldToCloud(int32_t(std::clamp<int64_t>(inBalance, INT32_MIN, INT32_MAX))); }

void CofferWrapper::CreditBalance(std::string_view inID, int32_t inAmount) { SetBalance(int64_t(GetCurrencyBalance(inID)) + inAmount); }

bool CofferWrapper::DebitBalance(std::string_view inID, int32_t inAmount)
{
	const int32_t balance = GetCurrencyBalance(inID);
	if (balance < inAmount) return false;
	SetBalance(int64_t(balance) - inAmount);
	return true;
}
