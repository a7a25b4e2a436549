#include "game/weapons/effects/ElectricEffect.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/core/Physics.h"
#include "game/perception/IBrain.h"

COMPONENT(ElectricEffectArea);
COMPONENT(ElectricEffectTarget);

static constexpr int cGroundArcs = 3;
static constexpr float cMinArcLength = 0.5f;
// Cosine of an angle. Arcs that leave the figure at a smaller angle to its front or back are turned to the side
static constexpr float cAlong = 0.8f;
static constexpr float cFarTarget = 200;
static constexpr float cStretch = 1.5f;										// An arc ends when it has become longer than this multiple of m_MaxArcLength
static constexpr float cFlattest = -0.2f, cSteepest = -0.8f;				// Lowest y of an arc's direction: at the figure's root, and 1 m or more above

static float AnySign() { return Random::Range(0, 2) == 0? -1.0f : 1.0f; }

void ElectricEffect::OnFirstRun() { StartTask(this, Crackle()); }

Task ElectricEffect::Crackle()
{
	const double end = Clock::Now() + Random::Range(m_EffectDuration.x, m_EffectDuration.y);
	Begin();
	while (Clock::Now() < end && IsEnabled())
	{
		std::erase_if(m_LightningBolts, [](const Ref<ElectricArc> &inArc) { return !inArc; });
		if (int(m_LightningBolts.size()) < m_MaxArcCount) AddNext();
		co_await Seconds(m_CreateNewAfter);
	}
}

void ElectricEffect::AddArc(const ElectricArc::TargetInfo &inTarget, float inMaxDistance)
{
	ElectricArc &arc = GetObject().Add<ElectricArc>();
	arc.m_TargetInfo = inTarget;
	arc.m_RendererInfo = m_RenderInfo;
	arc.m_ArcParameters = m_AcrParameters;
	arc.m_Duration = Random::Range(m_OneArcDuration.x, m_OneArcDuration.y);
	arc.m_MaxDistance = inMaxDistance;
	m_LightningBolts.push_back(&arc);
}

// ---- Arcs to surfaces around

/// Returns the whole figure that was struck. That isn't always the topmost object, since figures can be children of a room
const SceneObject &ElectricEffectArea::GetStruck() const
{
	const IBrain *const brain = GetObject().GetAbove<IBrain>();
	const SceneObject *const root = brain != nullptr? brain->GetRootTransform() : nullptr;
	return root != nullptr? *root : GetObject();
}

void ElectricEffectArea::AddArcTo(const Vec3 &inPoint, const Vec3 &inNormal)
{
	AddArc({ .m_TargetPosition = inPoint, .m_PlaneNormal = inNormal }, cStretch * m_MaxArcLength);
}

void ElectricEffectArea::Begin()
{
	for (int i = 0; i < cGroundArcs; ++i)
	{
		const float aside = AnySign() * Random::Range(0.5f, 1.0f), ahead = AnySign() * Random::Range(0.5f, 1.0f);
		AddArcTo(GetStruck().GetPosition() + Vec3{ aside, 0, ahead }, cUp);
	}
}

void ElectricEffectArea::AddNext()
{
	RayHit hit;
	if (PhysicsWorld::Ray(GetObject().GetPosition(), Limit(Random::OnSphere()), m_MaxArcLength, Physics::LayerMask::SeenWalls, hit)
		&& hit.m_Distance > cMinArcLength)
		AddArcTo(hit.m_Point, hit.m_Normal);
}

/// Limits the direction of an arc: not too steeply down, and rather to the sides than to the front and back
Vec3 ElectricEffectArea::Limit(const Vec3 &inDirection) const
{
	const SceneObject &root = GetStruck();
	const float lowest = Lerp(cFlattest, cSteepest, (GetObject().GetPosition() - root.GetPosition()).GetLengthSquared());
	if (inDirection.y < lowest) return { inDirection.x, -inDirection.y, inDirection.z };
	if (std::abs(inDirection.Dot(root.GetForward())) > cAlong) return { inDirection.z, inDirection.y, inDirection.x };
	return inDirection;
}

// ---- Arcs to one target

void ElectricEffectTarget::Begin()
{
	if (m_Target) m_TargetPosition = m_Target->GetPosition();
}

void ElectricEffectTarget::AddNext()
{
	AddArc({ .m_Target = m_Target, .m_TargetPosition = m_TargetPosition, .m_PlaneNormal = (GetObject().GetPosition() - m_TargetPosition).GetNormalized() },
		cFarTarget);
}
