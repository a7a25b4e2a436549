#include "engine/picture/Renderer.h"
#include "game/world/InteractiveObject.h"
#include "game/world/pickups/Finds.h"

/// A data tablet, one of a mission's collectibles
class InteractivePAD : public InteractiveUsableObject
{
	void				OnCreated() override;
	bool				OnUse() override;
	Task				Hide();

	bool				m_Used = false;
};
COMPONENT(InteractivePAD);

static constexpr float cHideDelay = 0.4f;									// Seconds in which the use button shows the press

void InteractivePAD::OnCreated()
{
	InteractiveUsableObject::OnCreated();
	++GetMissionStatistic().m_Other.TabletsTotal;
}

bool InteractivePAD::OnUse()
{
	if (m_Used) return false;
	m_Used = true;
	StartTask(this, Hide());
	StatisticData::Other &found = GetMissionStatistic().m_Other;
	++found.TabletsCollected;
	ShowPickUpMessage(Text("Tablet ", found.TabletsCollected, "/", found.TabletsTotal, " found!"));
	return InteractiveUsableObject::OnUse();
}

Task InteractivePAD::Hide()
{
	for (Renderer *renderer : GetObject().GetAllBelow<Renderer>()) renderer->SetEnabled(false);
	co_await Seconds(cHideDelay);
	RekeaseButton();
	co_await NextFrame();
	GetObject().SetActive(false);
}
