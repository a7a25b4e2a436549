#include "game/menus/hud/GUIManager.h"
#include "engine/widgets/UIAnchor.h"
#include "engine/widgets/UIWidget.h"

COMPONENT(GUIManager);

GUIManager::AnchorHolder *GUIManager::Find(AnchorType inType)
{
	if (m_THIS)
		for (AnchorHolder &holder : m_THIS->m_Anchors)
			if (holder.m_Type == inType) return &holder;
	return nullptr;
}

void GUIManager::SetVisibleGUIPart(AnchorType inType, bool inIsVisible)
{
	const AnchorHolder *const part = Find(inType);
	if (part == nullptr) return;
	for (const Ref<UIAnchor> &anchor : part->m_Anchors)
		if (anchor) anchor->GetObject().SetActive(inIsVisible);
	for (const Ref<UIWidget> &sprite : part->m_Sprites)
		if (sprite) sprite->SetEnabled(inIsVisible);
	for (const Ref<Component> &script : part->m_Script)
		if (script) script->SetEnabled(inIsVisible);
}

bool GUIManager::GetVisibleGUIPart(AnchorType inType)
{
	const AnchorHolder *const part = Find(inType);
	if (part == nullptr) return false;
	if (!part->m_Anchors.empty()) return part->m_Anchors.front() && part->m_Anchors.front()->GetObject().IsActive();
	if (!part->m_Sprites.empty()) return part->m_Sprites.front() && part->m_Sprites.front()->IsEnabled();
	return !part->m_Script.empty() && part->m_Script.front() && part->m_Script.front()->IsEnabled();
}
