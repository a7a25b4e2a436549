#pragma once
#include "engine/core/Template.h"
#include "engine/particles/LineRenderer.h"
#include "engine/particles/ParticleSystem.h"

/// Lightning from its object to a target: a line with a glow around it, shaped anew every moment. It is only seen and hurts nobody
class ElectricArc : public Component
{
public:
	/// Its shape
	struct ArcParameters
	{
		FIELD(int, m_FragmentsPerMeter, 20);
		FIELD(float, m_GlowVertexMultiplier, 0.125f);						///< Times the line's own points
		FIELD(Vec2, m_Thickness, 0.01f, 0.03f);								///< The glow is ten times as wide
		FIELD(float, m_StartEndAreaSize);									///< 0 to 1: how far its ends wobble, too
		FIELD(float, m_LightningAmplitude, 0.3f);							///< These three: 0 to 5
		FIELD(float, m_LightningFuzziness, 0.14f);
		FIELD(float, m_LightningAgility, 0.43f);							///< Metres a second
	};

	/// Its look
	struct RendererInfo
	{
		FIELD(Res<Material>, m_Material);
		FIELD(Res<Material>, m_MaterialGlow);
		FIELD(Res<Template>, m_Particle);									///< Flies at its end; may be none
	};

	/// Where it ends
	struct TargetInfo
	{
		FIELD(Ref<SceneObject>, m_Target);									///< None: the position counts
		FIELD(Vec3, m_TargetPosition);
		FIELD(float, m_MoveOffset, 1);										///< How fast the end drifts
		FIELD(Vec3, m_PlaneNormal, 0, 0, 1);								///< Of the surface there: it bulges that way, and drifts along the surface
		FIELD(bool, m_PlaneInWorldSpace, true);
	};

	FIELD(float, m_Duration, 5);											///< Seconds; 0 or less: until it is removed
	FIELD(Vec2, m_Recreate, 0.2f, 0.3f);									///< Seconds between two shapes
	FIELD(float, m_MaxDistance, -1);										///< It ends when its target is farther away; -1: never
	FIELD(TargetInfo, m_TargetInfo);
	FIELD(RendererInfo, m_RendererInfo);
	FIELD(ArcParameters, m_ArcParameters);

private:
	/// A point of the line. Its place is in the arc's own frame: z is the part of the way, x and y are metres aside
	struct VertexInfo
	{
		Vec3			m_Position;
		float			m_Sine, m_Cosine;									///< Of z times pi
		float			m_AgilityMaxX, m_AgilityActualPosX;					///< It drifts this way until the second one has passed 1, or -1
		float			m_AgilityMaxY, m_AgilityActualPosY;
	};

	void				OnFirstRun() override;								///< Whoever adds it has set its fields by then
	void				OnLate() override;
	void				OnDestroyed() override;

	LineRenderer &		CreateObjectForLineRenderer(std::string_view inName, Res<Material> inMaterial, const char *inUsual, int inLayer);
	void				CreateParticles(int inLayer);
	void				Reshape();
	void				Bulge(const Vec3 &inDirection);
	void				Wobble(float inSeconds);
	void				ShowLines(const Vec3 &inWay);
	Vec3				GetTarget() const;
	float				GetBulgePhase(const Vec3 &inDirection) const;		///< Below 0: it may bulge anywhere

	Ref<LineRenderer>	m_LineRenderer, m_LineRendererGlow;
	Ref<ParticleSystem>	m_ParticleSystem;
	std::vector<VertexInfo> m_Vertices;
	double				m_ResetTime = 0;									///< When it gets its next shape
	float				m_SinusYOffset = 0, m_SinusXOffset = 0, m_SinusSpeed = 0;	///< Of its wobble
	Vec3				m_MoveDirection, m_ActualMoveOffset;				///< Of its end
};
