#include "engine/core/ComponentClass.h"
#include "game/core/components/OneShotBehaviour.h"
#include "game/world/objectives/ObjectiveManager.h"

/// Sets the state of an objective when this component is fired
template <class T> class ObjectiveUpdaterBase : public OneShotBehaviour
{
public:
	FIELD(T, m_ObjectiveToUpdate);
	FIELD(ObjectiveManager::ObjectiveState, m_State);
	FIELD(bool, m_ActivateFirstHelper);

	void DoOneShot() override
	{
		ObjectiveManager::SetObjectiveState(int(m_ObjectiveToUpdate), m_State);
		if (m_ActivateFirstHelper) ObjectiveManager::ActiveFirstHelper(int(m_ObjectiveToUpdate));
	}
};

class ObjectiveUpdaterAW00 final : public ObjectiveUpdaterBase<ObjectiveDefs::ObjectiveAW00> { };
COMPONENT(ObjectiveUpdaterAW00, .m_Operations = { OPERATION(ObjectiveUpdaterAW00, DoOneShot) });

class ObjectiveUpdaterSYS00 final : public ObjectiveUpdaterBase<ObjectiveDefs::ObjectiveSYS00> { };
COMPONENT(ObjectiveUpdaterSYS00, .m_Operations = { OPERATION(ObjectiveUpdaterSYS00, DoOneShot) });
