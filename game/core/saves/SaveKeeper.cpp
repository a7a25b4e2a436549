#include "game/core/saves/SaveKeeper.h"
#include "engine/core/World.h"
#include "engine/store/Store.h"
#include "game/core/saves/CloudDataWrapper.h"
#include "game/core/saves/CloudRestore.h"

static constexpr double cFirstWait = 0.1, cLongestWait = 2;					// Real seconds

static bool sIsCopyDue = false;
static double sDelay = 0;
static double sWait = cLongestWait, sNextWait = cLongestWait;

static void Forget()
{
	sIsCopyDue = false;
	sDelay = 0;
	sWait = sNextWait = cLongestWait;
}
static const bool sIsAdded = AddFacility(EMoment::Restart, &Forget);

/// When the store refuses a value, the copy must not get it either
static void FollowWithCopy(bool inIsStoreSafe)
{
	if (Store::TakeMove())
	{
		CloudRestore::RenewCopy();
		sIsCopyDue = true;
	}
	if (inIsStoreSafe && sIsCopyDue) sIsCopyDue = !CloudDataWrapper::Save();
}

bool SaveKeeper::Save(double inPatience)
{
	const bool isSafe = Store::Save(inPatience);
	sIsCopyDue = true;
	FollowWithCopy(isSafe);
	sWait = sNextWait = sIsCopyDue? cFirstWait : cLongestWait;
	return isSafe;
}

bool SaveKeeper::IsSafe() { return Store::GetProblem().empty(); }
bool SaveKeeper::IsLate() { return sDelay >= cShortDelay; }

void SaveKeeper::PassTime(double inSeconds)
{
	sDelay = IsSafe()? 0 : sDelay + inSeconds;
	sWait -= inSeconds;
	if (sWait > 0) return;
	FollowWithCopy(Store::SaveAgain());
	sWait = sNextWait = std::min(sNextWait * 2, cLongestWait);
}
