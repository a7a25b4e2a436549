#include "game/menus/hud/CornerHitSprites.h"
#include "game/core/settings/GameSettings.h"
#include "game/menus/hud/GUISpriteManager.h"

COMPONENT(CornerHitSprites);
COMPONENT(BloodSprites);

static void Hide(const Ref<UISprite> &inSprite) { if (inSprite) inSprite->SetEnabled(false); }

void CornerHitSprites::OnCreated() { for (const auto &sprite : { m_Left, m_Right, m_Top, m_Bottom }) Hide(sprite); }

void CornerHitSprites::OnEnabled()
{
	auto add = [](const Ref<UISprite> &inSprite, Position inPosition) { if (inSprite) GUISpriteManager::RegisterCornerHitSprite(*inSprite, inPosition); };
	add(m_Left, Position::Left);
	add(m_Right, Position::Right);
	add(m_Top, Position::Top);
	add(m_Bottom, Position::Bottom);
}

void CornerHitSprites::OnDisabled()
{
	GUISpriteManager::UnregisterAllCornerHitSprites();
	for (const auto &sprite : { m_Left, m_Right, m_Top, m_Bottom }) Hide(sprite);
}

void BloodSprites::OnCreated()
{
	for (const BloodSpriteInfo &info : m_BloodSpriteInfo) Hide(info.m_Sprite);
}

void BloodSprites::SetGreen(bool inIsGreen)
{
	if (std::exchange(m_IsGreen, inIsGreen) == inIsGreen) return;
	for (const BloodSpriteInfo &info : m_BloodSpriteInfo)
		if (info.m_Sprite) std::swap(info.m_Sprite->m_Color.r, info.m_Sprite->m_Color.g);
}

void BloodSprites::OnEnabled()
{
	SetGreen(GameSettings::Defaults().m_GreenBlood);						// The player may have changed this option in the pause that has just ended
	for (const BloodSpriteInfo &info : m_BloodSpriteInfo)
		if (info.m_Sprite) GUISpriteManager::RegisterBloodSprite(*info.m_Sprite, info.m_Type);
}

void BloodSprites::OnDisabled()
{
	GUISpriteManager::UnregisterAllBloodSprites();
	for (const BloodSpriteInfo &info : m_BloodSpriteInfo) Hide(info.m_Sprite);
}
