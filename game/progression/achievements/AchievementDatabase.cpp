#include "game/progression/achievements/AchievementDatabase.h"
#include "engine/core/ComponentClass.h"
#include "engine/core/Log.h"
#include "game/services/GameData.h"

COMPONENT(AchievementDatabase);

using ID = AchievementDefs::ID;
using Type = AchievementDefs::Type;

void AchievementDatabase::OnCreated()
{
	m_THIS = this;
	IsMissionFinished = false;
	for (const EnumNames::Row &row : NamesOf(ID()).m_Rows)
	{
		const ID id = ID(row.m_Value);
		const Type type = row.m_Name.starts_with("GEN")? Type::Global : Type::Mission;
		if (id != ID::Error) m_AllAchievements.push_back({ id, type, GameData::IsAchievementFinished(id) });
	}

	m_GlobalAchievementWatchers = AchievementGuardBaseGlobal::CreateAll();
	for (AchievementGuardBaseGlobal &watcher : m_GlobalAchievementWatchers) RegisterGlobalAchievementWatcher(watcher);
}

void AchievementDatabase::OnDestroyed()
{
	if (m_THIS != this) return;
	IsMissionFinished = false;
	m_THIS = nullptr;
}

AchievementDatabase::Holder *AchievementDatabase::FindHolder(ID inID)
{
	const auto holder = std::ranges::find(m_AllAchievements, inID, &Holder::m_ID);
	return holder != m_AllAchievements.end()? &*holder : nullptr;
}

// ---- Watchers

bool AchievementDatabase::RegisterAchievementWatcher(IAchievementGame &inWatcher)
{
	if (!m_THIS)
	{
		Log::Error("RegisterAchievementWatcher() m_THIS is NULL");
		return false;
	}
	if (m_THIS->FindHolder(inWatcher.GetID()) == nullptr)
	{
		Log::Error("Invalid Achievement ID (error): ", int(inWatcher.GetID()));
		return false;
	}
	std::vector<IAchievementGame *> &watchers = m_THIS->m_AchievementWatchers;
	if (std::ranges::find(watchers, &inWatcher) != watchers.end()) return false;
	watchers.insert(inWatcher.GetAchievementType() == Type::Mission? watchers.begin() : watchers.end(), &inWatcher);
	return true;
}

bool AchievementDatabase::UnregisterAchievementWatcher(IAchievementGame &inWatcher)
{
	return m_THIS && std::erase(m_THIS->m_AchievementWatchers, &inWatcher) > 0;
}

bool AchievementDatabase::RegisterGlobalAchievementWatcher(IGlobalAchievement &inWatcher)
{
	if (!RegisterAchievementWatcher(inWatcher)) return false;
	inWatcher.Init();
	return true;
}

bool AchievementDatabase::UnregisterGlobalAchievementWatcher(IGlobalAchievement &inWatcher)
{
	if (!UnregisterAchievementWatcher(inWatcher)) return false;
	inWatcher.Destroy();
	return true;
}

/// Asks the global watchers last, since some of them count the achievements that are earned
void AchievementDatabase::MissionFinished()
{
	IsMissionFinished = true;
	if (!m_THIS) return;
	for (const IAchievementGame *watcher : m_THIS->m_AchievementWatchers)
	{
		Holder *const holder = m_THIS->FindHolder(watcher->GetID());
		if (holder != nullptr && watcher->IsFulfiled()) holder->m_IsFulFiled = true;
	}
}

// ---- Questions

std::vector<AchievementDatabase::Holder> AchievementDatabase::GetNewFulfiledPlusGlobalAchievements()
{
	std::vector<Holder> fulfilled;
	if (!m_THIS) return fulfilled;
	for (const IAchievementGame *watcher : m_THIS->m_AchievementWatchers)
	{
		const Holder *const holder = m_THIS->FindHolder(watcher->GetID());
		if (holder != nullptr && holder->m_IsFulFiled) fulfilled.push_back(*holder);
	}
	std::ranges::stable_partition(fulfilled, [](const Holder &inHolder) { return inHolder.m_Type == Type::Mission; });
	return fulfilled;
}

bool AchievementDatabase::HasMissionAchievements()
{
	return m_THIS && std::ranges::any_of(m_THIS->m_AchievementWatchers, [](const IAchievementGame *inWatcher)
	{
		const Holder *const holder = m_THIS->FindHolder(inWatcher->GetID());
		return holder != nullptr && holder->m_Type == Type::Mission;
	});
}

int AchievementDatabase::GetActualFulfiledWatchersCount()
{
	if (!m_THIS) return 0;
	auto counts = [](const IAchievementGame *inWatcher) { return inWatcher->GetAchievementType() == Type::Mission && inWatcher->IsFulfiled(); };
	return int(std::ranges::count_if(m_THIS->m_AchievementWatchers, counts));
}

bool AchievementDatabase::IsAchievementFulfiled(ID inID)
{
	const Holder *const holder = m_THIS? m_THIS->FindHolder(inID) : nullptr;
	return holder != nullptr && holder->m_IsFulFiled;
}

float AchievementDatabase::GetFulfiledRelative()
{
	if (!m_THIS) return 0;
	return float(std::ranges::count_if(m_THIS->m_AllAchievements, &Holder::m_IsFulFiled)) / float(m_THIS->m_AllAchievements.size());
}
