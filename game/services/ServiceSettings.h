#pragma once
#include "game/core/saves/Serialization.h"

/// The addresses and limits in content/GameSettings/Services.xml
struct ServiceSettings
{
	XML_FIELD("@LocalPlatform", bool, m_HasLocalPlatform, true);
	XML_FIELD("@Package", std::string, m_Package);
	XML_FIELD("@VersionCode", int32_t, m_VersionCode);
	XML_FIELD("@ExpansionHost", std::string, SERVER_URL);					///< The host's name, without "http://"
	XML_FIELD("@ExpansionPort", int32_t, m_Port, 80);
	XML_FIELD("@MaxSilence", int32_t, m_MaxSilence, 20);					///< Seconds until a stalled download fails

	static ServiceSettings Load()
	{
		return Serialization::Load<ServiceSettings>("GameSettings/Services").value_or(ServiceSettings());
	}
};
