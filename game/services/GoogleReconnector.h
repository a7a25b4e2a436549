#pragma once
#include "engine/core/Field.h"

/// Signs in again when the player comes back to the game
class GoogleReconnector
{
public:
	STATIC_FIELD(bool, m_WasSignedIn, false);								///< Only then
};
