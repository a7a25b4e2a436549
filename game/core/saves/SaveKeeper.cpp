#include "game/core/saves/SaveKeeper.h"
#include "engine/core/World.h"
#include "engine/store/DiskWork.h"
#include "engine/store/Store.h"
#include "game/core/saves/CloudDataWrapper.h"
#include "game/core/saves/CloudRestore.h"

static constexpr double cFirstWait = 0.1, cLongestWait = 2;					// Real seconds

static bool sIsCopyDue = false;
static double sDelay = 0;
static double sWait = cLongestWait, sNextWait = cLongestWait;

static void Forget()
{
	DiskWork::Finish();
	sIsCopyDue = false;
	sDelay = 0;
	sWait = sNextWait = cLongestWait;
}
static const bool sIsAdded = AddFacility(EMoment::Restart, &Forget);

/// Returns true when the cloud copy must be written and the preference store is saved. A value that can't be saved here mustn't get into the copy either
static bool MayCopyFollow()
{
	if (Store::TakeMove())
	{
		CloudRestore::RenewCopy();
		sIsCopyDue = true;
	}
	return sIsCopyDue && Store::IsSaved();
}

static void FollowWithCopy()
{
	if (!MayCopyFollow()) return;
	sIsCopyDue = false;														// Becomes true again if anything is saved while the copy is written
	CloudDataWrapper::BeginSave([](bool inIsSaved) { sIsCopyDue |= !inIsSaved; });
}

void SaveKeeper::Begin()
{
	sIsCopyDue = true;
	sWait = sNextWait = cFirstWait;
	Store::BeginSave(&FollowWithCopy);
}

bool SaveKeeper::Save(double inPatience)
{
	const bool isSafe = Store::Save(inPatience);
	sIsCopyDue = true;
	if (MayCopyFollow()) sIsCopyDue = !CloudDataWrapper::Save();
	sWait = sNextWait = sIsCopyDue? cFirstWait : cLongestWait;
	return isSafe;
}

bool SaveKeeper::IsSafe() { return Store::GetProblem().empty(); }
bool SaveKeeper::IsLate() { return sDelay >= cShortDelay; }

void SaveKeeper::PassTime(double inSeconds)
{
	DiskWork::TakeResults();
	sDelay = IsSafe()? 0 : sDelay + inSeconds;
	sWait -= inSeconds;
	if (sWait > 0) return;
	Store::BeginSaveAgain(&FollowWithCopy);
	sWait = sNextWait = std::min(sNextWait * 2, cLongestWait);
}
