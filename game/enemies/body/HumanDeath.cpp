#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/core/Common.h"
#include "game/core/Physics.h"
#include "game/enemies/body/Human.h"

static constexpr float cSteepestThrow = 0.2f;								// Limits how far up a hit throws the body
static constexpr float cAnkleHeight = 0.1f;									// Metres

// ---- Collecting a frame's damage

void Human::ListenToParts()
{
	m_RootDestruction->OnDestructionEvent.Add(this, &Human::OnRootDestruction);
	m_RootDestruction->OnDamageReceivedEvent.Add(this, &Human::OnRootDamage);

	for (Destruction *part : GetObject().GetAllBelow<Destruction>())
	{
		if (m_RootDestruction == part) continue;
		std::string tag = part->GetObject().GetTag();
		std::ranges::transform(tag, tag.begin(), [](unsigned char inLetter) { return char(std::tolower(inLetter)); });
		auto tagHas = [&tag](std::string_view inText) { return tag.find(inText) != std::string::npos; };

		if (tag == "body_arm_left") part->OnDestructionEvent.Add(this, &Human::OnLeftArmDestruction);
		else if (tag == "body_arm_right") part->OnDestructionEvent.Add(this, &Human::OnRightArmDestruction);
		else if (tagHas("body_head")) part->OnDestructionEvent.Add(this, &Human::OnHeadDestruction);
		else part->OnDestructionEvent.Add(this, [](Destruction &, float, DamageType) { return false; });

		if (!tagHas("body_leg_left") && !tagHas("body_leg_right")) part->OnDamageReceivedEvent.Add(this, &Human::OnPartDamage);
	}
}

bool Human::IsDirectHit(const Destruction::Damage &inDamage) { return inDamage.m_Source != nullptr && !inDamage.m_IsResent && inDamage.m_Source->m_Source; }

bool Human::OnPartDamage(const Destruction::Damage &inDamage)
{
	if (!IsDirectHit(inDamage)) return true;
	m_DamageReceivedInFrame += inDamage.m_Damage;
	m_DamageDirectionReceivedInFrame = GetObject().GetPosition() - inDamage.m_Source->m_Source->GetPosition();
	return true;
}

bool Human::OnRootDamage(const Destruction::Damage &inDamage)
{
	if (!IsDirectHit(inDamage)) return true;
	m_DamageReceivedInFrame += inDamage.m_Damage;
	m_DamageDirectionReceivedInFrame = inDamage.m_Source->m_Direction;
	return true;
}

bool Human::OnRootDestruction(Destruction &, float, DamageType inType)
{
	m_DamageReceivedInFrame += 1;											// OnLate handles a death only in a frame with damage
	m_CurrentSubState.m_Paralyzer |= inType == DamageType::Electric || inType == DamageType::ElectricExplosion;
	m_AIController->IsDead = true;
	if (!IsEnabled()) m_AIController->DoDeath();		// A disabled body has no OnLate, so its death is reported here. Otherwise the battle would never end
	return false;
}

// ---- Dying

void Human::OnLate()
{
	if (m_DamageReceivedInFrame <= 0) return;
	if (m_AIController->IsDead && m_AIController->IsActive() && !m_IsDeath)
	{
		Die(ThrowByHit());
		m_CurrentSubState.m_HitDirection = HumanDefs::SubState::HitDirection::None;
	}
	m_DamageReceivedInFrame = 0;
}

/// Throws the body if it can be thrown, and the hit was heavy, not electric, and came from the front or a side. Returns whether the body was thrown
bool Human::ThrowByHit()
{
	using HitDirection = HumanDefs::SubState::HitDirection;
	if (m_DamageReceivedInFrame <= m_DamageToThrow || m_CurrentSubState.m_Paralyzer || !CanApplyImpulse()) return false;

	Vec3 direction = m_DamageDirectionReceivedInFrame;
	direction.y = std::min(direction.y, cSteepestThrow);
	direction = direction.GetNormalized();
	float angle = Common::GetAngle(GetObject().GetForward(), -direction);
	if (angle > cPi) angle -= 2 * cPi;

	if (Common::IsNear(angle, 0, cPi / 4)) m_CurrentSubState.m_HitDirection = HitDirection::FrontFast;
	else if (Common::IsNear(angle, cPi / 2, cPi / 4)) m_CurrentSubState.m_HitDirection = HitDirection::LeftFast;
	else if (Common::IsNear(angle, -cPi / 2, cPi / 4)) m_CurrentSubState.m_HitDirection = HitDirection::RightFast;
	else return false;

	StartTask(this, Slide(direction));
	return true;
}

Task Human::Slide(Vec3 inDirection)
{
	static constexpr float cStartSpeed = 5, cBraking = 5, cGravityShare = 0.2f;
	inDirection.y = std::max(inDirection.y + 0.5f, 0.0f);
	float speed = cStartSpeed;
	while (m_AIController->HasCollision() && (speed > 0 || !m_AIController->IsGrounded()))
	{
		m_AIController->ApplyImpulse((inDirection * speed + PhysicsWorld::sGravity * cGravityShare) * Clock::Delta());
		speed = std::max(speed - cBraking * Clock::Delta(), 0.0f);
		co_await NextFrame();
	}
}

bool Human::IsDown() const
{
	static constexpr float cStands = 0.65f;									// Lowest height of a standing body's hips in metres, for a figure of common size
	const SceneObject &hips = m_RootDestruction->GetObject();
	return m_CurrentState == HumanState::Normal && &hips != &GetObject() && hips.GetLocalPosition().y < cStands;
}

float Human::FindFall(const AnimationClip &inClip) const
{
	const SceneObject &hips = m_RootDestruction->GetObject();
	for (const AnimationClip::NodeTrack &track : inClip.m_Nodes)
	{
		const std::vector<Vec3> &places = track.m_Positions.m_Values;
		if (places.size() < 2 || !track.m_Node.ends_with(hips.GetName())) continue;
		const auto isAsLow = [&hips](const Vec3 &inPlace) { return inPlace.y <= hips.GetLocalPosition().y; };
		const auto found = std::ranges::find_if(places, isAsLow);
		return found == places.end()? 0 : track.m_Positions.m_Times[size_t(found - places.begin())];
	}
	return 0;
}

/// Returns true if a dying body that sits, squats or kneels falls on its back, and false if it falls on its face. It falls on its back if its feet are ahead of
/// its hips, as when it sits, or if it is thrown and isn't on all fours
static bool FallsBackFromKnees(SceneObject &inHips, bool inIsThrown)
{
	static constexpr float cOnAllFours = -0.7f;
	if (inIsThrown && inHips.GetForward().y > cOnAllFours) return true;
	const Vec3 ahead{ inHips.GetForward().x, 0, inHips.GetForward().z };
	float feetAhead = 0;
	for (const char *name : { "FootLeft", "FootRight" })
		if (const SceneObject *const foot = inHips.FindBelow(name)) feetAhead += (foot->GetPosition() - inHips.GetPosition()).Dot(ahead);
	return feetAhead > 0;
}

std::optional<Human::HumanState> Human::ChooseDeathState(bool inIsThrown) const
{
	const bool canFallForward = CanTransitTo(HumanState::DeadFront), canFallBack = CanTransitTo(HumanState::DeadBack);
	if (!canFallForward && !canFallBack) return std::nullopt;
	if (!canFallBack) return HumanState::DeadFront;
	if (!canFallForward) return HumanState::DeadBack;
	if (IsDown()) return FallsBackFromKnees(m_RootDestruction->GetObject(), inIsThrown)? HumanState::DeadBack : HumanState::DeadFront;
	if (inIsThrown) return HumanState::DeadBack;
	if (Random::Float() < 0.5f) return HumanState::DeadFront;

	RayHit hit;
	const SceneObject &self = GetObject();
	const bool isBlockedBehind = PhysicsWorld::Ray(self.GetPosition() + cUp * cAnkleHeight, -self.GetForward(), 1, Physics::LayerMask::OnlyObjectCollisions,
		hit);
	return isBlockedBehind? HumanState::DeadFront : HumanState::DeadBack;
}

void Human::Die(bool inIsThrown)
{
	m_IsDeath = true;
	OnDeath.Raise();

	const HumanState before = m_CurrentState;
	float duration = 0;
	if (const std::optional<HumanState> state = ChooseDeathState(inIsThrown)) duration = SetStateTo(*state, ETransition::Play);
	else Log::Error("No valid Transition!");
	m_AIController->DoDeath();												// Reports the death even if there is no death clip, or the battle would never end

	StartTask(this, SettleDead());
	OnDeathAnimationPlayed.Raise(duration, before);
	StartTask(this, DisableAtEndOfFrame());
}

Task Human::DisableAtEndOfFrame()
{
	co_await EndOfFrame();
	SetEnabled(false);
}
