#include "game/core/components/ScaleToZero.h"
#include "engine/core/SceneObject.h"

COMPONENT(ScaleToZero, .m_Priority = 1000);									// Runs after everything that scales its object

static constexpr double cDelay = 0.1;										// Seconds from the component's first run until its object is hidden

void ScaleToZero::OnLate() { if (m_Enabled) GetObject().SetLocalScale({ 0, 0, 0 }); }

Task ScaleToZero::EnableSoon()
{
	co_await Seconds(cDelay);
	m_Enabled = true;
}
