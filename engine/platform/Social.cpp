#include "engine/platform/Social.h"
#include "engine/core/World.h"
#include "engine/platform/Platform.h"

static std::shared_ptr<ISocialPlatform> sInstalled;
static const bool sIsAdded = AddFacility(EMoment::Restart, []() { sInstalled.reset(); });

void Social::Install(std::shared_ptr<ISocialPlatform> inPlatform) { sInstalled = std::move(inPlatform); }

ISocialPlatform *Social::GetActive()
{
	if (sInstalled != nullptr) return sInstalled.get();
	return Platform::Get() != nullptr? Platform::Get()->GetSocialPlatform() : nullptr;
}

void ILocalUser::Authenticate(Completion inDone)
{
	if (ISocialPlatform *const platform = Social::GetActive()) platform->Authenticate(this, std::move(inDone));
	else if (inDone) inDone(false);
}
