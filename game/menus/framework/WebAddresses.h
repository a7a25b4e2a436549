#pragma once
#include "game/core/saves/Serialization.h"

/// Where the game's pages are on the web: content/GameSettings/WebAddresses.xml. What is empty is neither opened nor fetched
struct WebAddresses
{
	XML_FIELD("@Site", std::string, m_Site);
	XML_FIELD("@Privacy", std::string, m_Privacy);
	XML_FIELD("@TermsOfUse", std::string, m_TermsOfUse);
	XML_FIELD("@NewsHost", std::string, m_NewsHost);						///< With its scheme and without a last slash

	static WebAddresses	Load();
	static void			Open(const std::string &inAddress);					///< In the device's browser
};
