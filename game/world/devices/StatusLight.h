#pragma once
#include "engine/font/Lettering.h"
#include "engine/picture/Renderer.h"

/// Shows from afar whether a device can be used: by the colour of its lamps and a word on its screen
class StatusLight : public Component
{
public:
	CLASS_ENUM(EStatus, Ready, Locked, Busy, Used)

	struct Look
	{
		FIELD(EStatus, m_Status);
		FIELD(Color, m_Color);
		FIELD(std::string, m_Text);
	};

	FIELD(std::vector<Look>, m_Looks);
	FIELD(std::vector<Ref<Renderer>>, m_Lamps);
	FIELD(Ref<Lettering>, m_Label);
	FIELD(EStatus, m_Status);

	void				Show(EStatus inStatus);

private:
	void				OnFirstRun() override								{ Show(m_Status); }
};
