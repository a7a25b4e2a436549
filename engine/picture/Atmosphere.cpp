#include "engine/picture/Atmosphere.h"
#include "engine/picture/Picture.h"

COMPONENT(Atmosphere);

void Atmosphere::OnEnabled()
{
	Picture::SetAmbient(m_Ambient);
	Picture::SetFog(m_Fog, m_FogDensity);
}
