#include "game/world/objectives/ObjectiveHelper.h"
#include "game/world/objectives/ObjectiveManager.h"

COMPONENT(ObjectiveHelper, .m_Operations = { OPERATION(ObjectiveHelper, DoOneShot) });

void ObjectiveHelper::OnCreated()
{
	SetEnabled(false);
	ShowArrow(false);
}

void ObjectiveHelper::DoOneShot()
{
	ObjectiveManager::UpdateToNextHelper(this);
}

SceneObject &ObjectiveHelper::GetMarkerRoot() const
{
	SceneObject *const parent = GetObject().GetParent();
	return parent != nullptr? *parent : GetObject();
}

void ObjectiveHelper::ShowArrow(bool inIsShown)
{
	if (m_ArrowObject) m_ArrowObject->SetActive(inIsShown);
}
