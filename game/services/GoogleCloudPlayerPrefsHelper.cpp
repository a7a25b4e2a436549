#include "game/services/GoogleCloudPlayerPrefsHelper.h"
#include "engine/core/World.h"
#include "game/services/GoogleCloudSave.h"
#include "game/services/GoogleGamesBinding.h"
#include "game/services/JSONObject.h"
#include <nlohmann/json.hpp>
#include <set>

using nlohmann::json;

struct CloudSlot
{
	json				m_Dictionary;										///< Null when the slot has no values
	std::set<std::string, std::less<>> m_Deleted;							///< Deleted keys that the file may still contain
	bool				m_IsCleared = false;								///< All keys in the file are deleted
	bool				m_HasChanged = false;
	bool				m_IsLoaded = false;
};

static std::array<CloudSlot, GoogleCloudSave::cNumSlots> sSlots;
static const bool sIsAdded = AddFacility(EMoment::Restart, []() { sSlots = { }; });

static CloudSlot *GetSlot(int inSlot) { return GoogleCloudSave::SlotIndexIsValid(inSlot)? &sSlots[inSlot] : nullptr; }

// ---- The text of a slot: plain ASCII

static std::string Encode(const json &inDictionary)
{
	auto write = [](const json &inValue) { return inValue.dump(-1, ' ', true, json::error_handler_t::replace); };
	std::string text = "{";
	for (const auto &[key, value] : inDictionary.items()) text.append(text.size() > 1? ", " : "").append(write(key)).append(":").append(write(value));
	return text + "}";
}

/// Returns null when the text isn't a JSON object
static json Decode(std::string inText)
{
	for (char &c : inText)
		if (uint8_t(c) > 127) c = '?';
	return JSONObject::Parse(inText);
}

// ---- Values

template <class T> static bool SetValue(int inSlot, std::string_view inKey, const T &inValue)
{
	if (CloudSlot *const slot = GetSlot(inSlot))
	{
		slot->m_HasChanged = true;
		slot->m_Dictionary[std::string(inKey)] = inValue;
	}
	return true;
}

bool GoogleCloudPlayerPrefsHelper::SetString(int inSlot, std::string_view inKey, std::string_view inValue)	{ return SetValue(inSlot, inKey, inValue); }
bool GoogleCloudPlayerPrefsHelper::SetInt(int inSlot, std::string_view inKey, int32_t inValue)				{ return SetValue(inSlot, inKey, inValue); }
bool GoogleCloudPlayerPrefsHelper::SetFloat(int inSlot, std::string_view inKey, float inValue)				{ return SetValue(inSlot, inKey, inValue); }

const json &GoogleCloudPlayerPrefsHelper::GetDictionary(int inSlot)
{
	static const json cNone;
	const CloudSlot *const slot = GetSlot(inSlot);
	return slot != nullptr? slot->m_Dictionary : cNone;
}

void GoogleCloudPlayerPrefsHelper::SetDictionary(int inSlot, const json &inDictionary)
{
	if (CloudSlot *const slot = GetSlot(inSlot)) slot->m_Dictionary = inDictionary.is_object()? inDictionary : json();
}

bool GoogleCloudPlayerPrefsHelper::HasKey(int inSlot, std::string_view inKey) { return GetDictionary(inSlot).contains(inKey); }

std::string GoogleCloudPlayerPrefsHelper::GetString(int inSlot, std::string_view inKey, std::string_view inDefault)
{
	return JSONObject::GetValueFromDict(GetDictionary(inSlot), inKey, std::string(inDefault));
}

float GoogleCloudPlayerPrefsHelper::GetFloat(int inSlot, std::string_view inKey, float inDefault)
{
	return JSONObject::GetFloatValueFromDict(GetDictionary(inSlot), inKey, inDefault);
}

int32_t GoogleCloudPlayerPrefsHelper::GetInt(int inSlot, std::string_view inKey, int32_t inDefault)
{
	return JSONObject::GetIntValueFromDict(GetDictionary(inSlot), inKey, inDefault);
}

bool GoogleCloudPlayerPrefsHelper::DeleteKey(int inSlot, std::string_view inKey)
{
	CloudSlot *const slot = GetSlot(inSlot);
	if (slot == nullptr) return false;
	slot->m_HasChanged = true;
	slot->m_Deleted.emplace(inKey);
	return !slot->m_Dictionary.is_null() && slot->m_Dictionary.erase(std::string(inKey)) > 0;
}

void GoogleCloudPlayerPrefsHelper::DeleteAll(int inSlot)
{
	CloudSlot *const slot = GetSlot(inSlot);
	if (slot == nullptr) return;
	slot->m_HasChanged = slot->m_IsCleared = true;
	slot->m_Dictionary = json();
	GoogleCloudSave::SetCloudSaveSlot(inSlot, { });
}

// ---- Whole slots

/// Returns the slot's file without deleted values and with changed ones. Null when nothing is left
static json Merge(const json &inStored, const CloudSlot &inChanges)
{
	json all = inChanges.m_IsCleared? json() : inStored;
	if (!all.is_null())
		for (const std::string &key : inChanges.m_Deleted) all.erase(key);
	if (!inChanges.m_Dictionary.is_null()) all.update(inChanges.m_Dictionary);
	return all;
}

bool GoogleCloudPlayerPrefsHelper::Save(int inSlot, bool inImmediate)
{
	CloudSlot *const slot = GetSlot(inSlot);
	if (slot == nullptr) return true;
	const std::optional<std::string> file = GoogleCloudSave::TryLoadCloudSaveSlotFromDisk(inSlot);
	if (!file) return false;												// A file that can't be read mustn't be overwritten

	const json stored = Decode(*file);
	const bool isDamaged = !file->empty() && stored.is_null();
	if (isDamaged && !GoogleCloudSave::SetDamagedSlotAside(inSlot)) return false;

	if (const json all = Merge(stored, *slot); !all.is_null()) GoogleCloudSave::SetCloudSaveSlot(inSlot, Encode(all));
	const std::string &bytes = *GoogleCloudSave::GetCloudSaveSlot(inSlot);
	const bool isSaved = inImmediate? GoogleGamesBinding::DoSaveToCloudImmediate(inSlot, bytes) : GoogleGamesBinding::DoSaveToCloud(inSlot, bytes);
	slot->m_HasChanged = !isSaved;
	if (isSaved)
	{
		slot->m_Deleted.clear();
		slot->m_IsCleared = false;
	}
	return isSaved;
}

bool GoogleCloudPlayerPrefsHelper::SaveAllSlots(bool inImmediate)
{
	bool areSaved = true;
	for (int slot = 0; slot < GoogleCloudSave::cNumSlots; ++slot)
		if (sSlots[slot].m_HasChanged) areSaved &= Save(slot, inImmediate);
	return areSaved;
}

bool GoogleCloudPlayerPrefsHelper::GetSaveSlotHasChanged(int inSlot)
{
	const CloudSlot *slot = GetSlot(inSlot);
	return slot != nullptr && slot->m_HasChanged;
}

void GoogleCloudPlayerPrefsHelper::SetSaveSlotIsChanged(int inSlot, bool inHasChanged)
{
	if (CloudSlot *slot = GetSlot(inSlot)) slot->m_HasChanged = inHasChanged;
}

bool GoogleCloudPlayerPrefsHelper::IsLoaded(int inSlot)
{
	const CloudSlot *slot = GetSlot(inSlot);
	return slot != nullptr && slot->m_IsLoaded;
}

void GoogleCloudPlayerPrefsHelper::ReloadDictionary(int inSlot)
{
	CloudSlot *const slot = GetSlot(inSlot);
	if (slot == nullptr) return;
	slot->m_Dictionary = Decode(*GoogleCloudSave::GetCloudSaveSlot(inSlot));
	slot->m_Deleted.clear();
	slot->m_IsLoaded = true;
}

bool GoogleCloudPlayerPrefsHelper::LoadFromDisk(int inSlot)
{
	if (GetSlot(inSlot) == nullptr) return false;
	const std::optional<std::string> file = GoogleCloudSave::TryLoadCloudSaveSlotFromDisk(inSlot);
	if (!file) return false;
	GoogleCloudSave::SetCloudSaveSlot(inSlot, *file);
	ReloadDictionary(inSlot);
	return file->empty() || GetDictionary(inSlot).is_object();
}

void GoogleCloudPlayerPrefsHelper::ReloadAllDictionaries() { for (int slot = 0; slot < GoogleCloudSave::cNumSlots; ++slot) ReloadDictionary(slot); }
