#include "game/weapons/ParalyzerShooter.h"
#include "engine/core/World.h"

static const bool sIsAdded = AddFacility(EMoment::Restart, []() { ParalyzerShooter::m_AvailableIn.reset(); });
