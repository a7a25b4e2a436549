#include "game/menus/framework/WebAddresses.h"
#include "engine/app/App.h"

void WebAddresses::Open(const std::string &inAddress)
{
	if (!inAddress.empty()) App::OpenAddress(inAddress);
}
