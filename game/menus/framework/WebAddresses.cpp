#include "game/menus/framework/WebAddresses.h"
#include "engine/app/App.h"

WebAddresses WebAddresses::Load() { return Serialization::Load<WebAddresses>("GameSettings/WebAddresses").value_or(WebAddresses()); }

void WebAddresses::Open(const std::string &inAddress)
{
	if (!inAddress.empty()) App::OpenAddress(inAddress);
}
