#include "game/core/saves/CloudDataWrapper.h"
#include "game/core/saves/SlotManager.h"
#include "game/services/GoogleCloudPlayerPrefsHelper.h"

using Helper = GoogleCloudPlayerPrefsHelper;

void CloudDataWrapper::SetString(std::string_view inKey, std::string_view inValue)			{ Helper::SetString(GetAndroidCloudSlot(inKey), inKey, inValue); }
void CloudDataWrapper::SetInt(std::string_view inKey, int32_t inValue)						{ Helper::SetInt(GetAndroidCloudSlot(inKey), inKey, inValue); }
void CloudDataWrapper::SetFloat(std::string_view inKey, float inValue)						{ Helper::SetFloat(GetAndroidCloudSlot(inKey), inKey, inValue); }
std::string CloudDataWrapper::GetString(std::string_view inKey, std::string_view inDefault)
{
	return Helper::GetString(GetAndroidCloudSlot(inKey), inKey, inDefault);
}
int32_t CloudDataWrapper::GetInt(std::string_view inKey, int32_t inDefault)	{ return Helper::GetInt(GetAndroidCloudSlot(inKey), inKey, inDefault); }
float CloudDataWrapper::GetFloat(std::string_view inKey, float inDefault)	{ return Helper::GetFloat(GetAndroidCloudSlot(inKey), inKey, inDefault); }
bool CloudDataWrapper::HasKey(std::string_view inKey)										{ return Helper::HasKey(GetAndroidCloudSlot(inKey), inKey); }
void CloudDataWrapper::DeleteKey(std::string_view inKey)									{ Helper::DeleteKey(GetAndroidCloudSlot(inKey), inKey); }
bool CloudDataWrapper::Save()																{ return Helper::SaveAllSlots(true); }
void CloudDataWrapper::BeginSave(std::function<void (bool)> inThen)							{ Helper::BeginSaveAllSlots(std::move(inThen)); }

int CloudDataWrapper::GetAndroidCloudSlot(std::string_view inKey)
{
	std::string begin(inKey.substr(0, std::string_view("SLOT_ID1").size()));
	for (char &c : begin)
		if (c >= 'a' && c <= 'z') c += 'A' - 'a';
	SlotManager::SlotID slot;
	return FromName(begin, slot)? int(slot) : 0;
}
