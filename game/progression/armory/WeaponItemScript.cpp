#include "game/progression/armory/WeaponItemScript.h"
#include "engine/core/Clock.h"
#include "engine/widgets/UICollider.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UISprite.h"
#include "engine/widgets/UITween.h"
#include "game/menus/framework/MenuConfig.h"
#include "game/menus/framework/NamedParts.h"
#include "game/progression/armory/DragPanelScript.h"
#include "game/progression/armory/PriceLabel.h"

COMPONENT(WeaponItemScript, .m_Operations = { OPERATION(WeaponItemScript, OnClick) });

void WeaponItemScript::SetName(std::string inName)				{ NeedPart<UILabel>(GetObject(), "./ItemNameLbl").m_Text = std::move(inName); }
void WeaponItemScript::SetWeaponSprite(std::string inSprite)	{ NeedPart<UISprite>(GetObject(), "./MainSprite").m_Sprite = std::move(inSprite); }
void WeaponItemScript::SetStatus(std::string inText)			{ NeedPart<UILabel>(GetObject(), "./ItemStatusLbl").m_Text = std::move(inText); }
void WeaponItemScript::SetPrice(float inCredits)				{ PriceLabel::ShowCredits(NeedPart<UILabel>(GetObject(), "./ItemPriceLbl"), inCredits); }
void WeaponItemScript::SetPriceGold(float inBars)				{ PriceLabel::ShowGold(NeedPart<UILabel>(GetObject(), "./ItemPriceLbl"), inBars); }

void WeaponItemScript::SetActive(bool inIsActive)
{
	static constexpr float cSeconds = 0.2f, cDrawnIn = 0.8f;
	if (std::exchange(m_IsActive, inIsActive) == inIsActive) return;
	m_Light->SetEnabled(inIsActive);
	NeedPart<UILabel>(GetObject(), "./ItemNameLbl").m_Color = inIsActive? MenuConfig::m_MediumBlueColor : Color();

	const Vec2 half = GetObject().Need<UICollider>().m_Size * (0.5f * (inIsActive? 1 : cDrawnIn));
	Color color = MenuConfig::m_MediumBlueColor;
	color.a = inIsActive? 1 : 0;
	for (const Ref<UIWidget> &corner : m_Corners)
	{
		SceneObject &piece = corner->GetObject();
		const Vec3 side = piece.GetLocalPosition();
		UITween::Move(piece, cSeconds, { std::copysign(half.x, side.x), std::copysign(half.y, side.y), 0 });
		UITween::Tint(piece, cSeconds, color);
	}
}

void WeaponItemScript::OnFrame()
{
	static constexpr double cRadiansPerSecond = 2.4;
	if (m_IsActive) m_Light->m_Color.a = 0.75f + 0.25f * float(std::sin(Clock::SinceStart() * cRadiansPerSecond));
}

void WeaponItemScript::OnClick() { GetObject().GetAbove<DragPanelScript>()->Select(*this); }
