#include "game/weapons/effects/SoundParticleTable.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include <optional>

using CItem = SoundParticleTable::CItem;
using SoundID = SoundParticleTable::SoundID;

static constexpr int cNumIDs = int(SoundID::MAX);
static std::optional<CItem> sTable[cNumIDs][cNumIDs];						// The smaller ID is the first index

static const bool sForgets = AddFacility(EMoment::Restart, []()
{
	for (auto &row : sTable)
		for (std::optional<CItem> &item : row) item.reset();
});

static std::optional<CItem> *FindCell(SoundID inID1, SoundID inID2)
{
	const auto [first, second] = std::minmax({ int(inID1), int(inID2) });
	return first >= 0 && second < cNumIDs? &sTable[first][second] : nullptr;
}

void SoundParticleTable::RegisterParticleAndSound(SoundID inID1, SoundID inID2, CItem inItem)
{
	if (std::optional<CItem> *const cell = FindCell(inID1, inID2)) *cell = std::move(inItem);
}
void SoundParticleTable::UnregisterParticleAndSound(SoundID inID1, SoundID inID2)
{
	if (std::optional<CItem> *const cell = FindCell(inID1, inID2)) cell->reset();
}

const CItem *SoundParticleTable::Find(SoundID inID1, SoundID inID2)
{
	const std::optional<CItem> *const cell = FindCell(inID1, inID2);
	return cell != nullptr && *cell? &**cell : nullptr;
}

static Res<AudioClip> PickClip(const CItem *inItem, std::vector<Res<AudioClip>> CItem::*inList)
{
	return inItem == nullptr || (inItem->*inList).empty()? Res<AudioClip>() : Random::Pick(inItem->*inList);
}

Res<AudioClip> SoundParticleTable::GetAudioClipImpact(SoundID inID1, SoundID inID2) { return PickClip(Find(inID1, inID2), &CItem::m_Impacts); }
Res<AudioClip> SoundParticleTable::GetAudioClipMoving(SoundID inID1, SoundID inID2) { return PickClip(Find(inID1, inID2), &CItem::m_Movings); }
ParticleSystem *SoundParticleTable::GetRandomParticle(const std::vector<Ref<ParticleSystem>> &inList)
{
	return inList.empty()? nullptr : Random::Pick(inList).Get();
}
