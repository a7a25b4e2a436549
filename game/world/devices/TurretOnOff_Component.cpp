#include "game/enemies/turrets/TurretTargeting.h"
#include "game/script_layer/runtime/FlowGraph.h"

/// Lets the turret on its object shoot after "MESSAGE_ON", and stops it after "MESSAGE_OFF", as far as the fields below allow these messages
class TurretOnOff_Component final : public FlowGraph
{
public:
	FIELD(float, DelayBeforeShooting, 0);									///< Seconds
	FIELD(bool, ListenONMessage, false);
	FIELD(bool, ListenOFFMessage, true);
	FIELD(float, BlockAfterOn, 0);											///< Seconds after switching on in which a request is only stored
	FIELD(float, BlockAfterOff, 0);

	FIELD(bool, IsON, false);

private:
	void				Wire() override;
	void				Request(bool inState);
	void				Evaluate();
	void				StartShooting();
	void				Settle(bool inState);

	FlowDelay			m_Shooting{ *this }, m_Settle{ *this }, m_Block{ *this };
	bool				RequestedState = false;
};
COMPONENT(TurretOnOff_Component);

static constexpr float cSettleTime = 0.01f;

void TurretOnOff_Component::Wire()
{
	Listen(Owner, &Flow_CustomEvents::OnCustomEvent, [this](const CustomEvent &inEvent)
	{
		if (inEvent.Is(MESSAGE_ON) && ListenONMessage) Request(true);
		if (inEvent.Is(MESSAGE_OFF) && ListenOFFMessage) Request(false);
	});
}

void TurretOnOff_Component::Request(bool inState)
{
	RequestedState = inState;
	Evaluate();
}

void TurretOnOff_Component::Evaluate()
{
	if (RequestedState == IsON || m_Block.IsRunning()) return;
	if (RequestedState) return m_Shooting.In(DelayBeforeShooting, [this]() { StartShooting(); });
	if (TurretTargeting *const turret = GetObject().Get<TurretTargeting>()) turret->StopShooting();
	m_Block.In(BlockAfterOff, [this]() { Settle(false); });
}

void TurretOnOff_Component::StartShooting()
{
	if (!RequestedState) return;
	if (TurretTargeting *const turret = GetObject().Get<TurretTargeting>()) turret->StartShooting();
	m_Block.In(BlockAfterOn, [this]() { Settle(true); });
}

void TurretOnOff_Component::Settle(bool inState)
{
	IsON = inState;
	m_Settle.In(cSettleTime, [this]() { Evaluate(); });
}
