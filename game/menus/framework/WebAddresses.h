#pragma once
#include "game/core/saves/Serialization.h"

/// Addresses of the game's web pages: content/GameSettings/WebAddresses.xml. An empty address is neither opened nor fetched
struct WebAddresses
{
	XML_FIELD("@Site", std::string, m_Site);
	XML_FIELD("@Privacy", std::string, m_Privacy);
	XML_FIELD("@TermsOfUse", std::string, m_TermsOfUse);
	XML_FIELD("@NewsHost", std::string, m_NewsHost);						///< Begins with "https://" or "http://", and doesn't end with a slash

	static WebAddresses	Load();
	static void			Open(const std::string &inAddress);					///< Opens a page in the device's browser
};
