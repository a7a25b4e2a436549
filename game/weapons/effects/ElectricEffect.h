#pragma once
#include "engine/core/Task.h"
#include "game/weapons/effects/ElectricArc.h"

/// Base of what lets arcs crackle for some seconds. Disabling it ends that; arcs end by themselves
class ElectricEffect : public Component
{
public:
	FIELD(ElectricArc::RendererInfo, m_RenderInfo);
	FIELD(ElectricArc::ArcParameters, m_AcrParameters);
	FIELD(Vec2, m_EffectDuration, 4, 4);									///< Seconds, picked between the two
	FIELD(Vec2, m_OneArcDuration, 1, 3);
	FIELD(int, m_MaxArcCount, 5);
	FIELD(float, m_CreateNewAfter, 0.5f);

protected:
	void				OnFirstRun() override;
	virtual void		Begin() = 0;
	virtual void		AddNext() = 0;										///< One more arc, if there is a place for it
	void				AddArc(const ElectricArc::TargetInfo &inTarget, float inMaxDistance);

private:
	Task				Crackle();

	std::vector<Ref<ElectricArc>> m_LightningBolts;
};

/// From its object to surfaces around it: on whatever was struck
class ElectricEffectArea : public ElectricEffect
{
public:
	FIELD(float, m_MaxArcLength, 4);

private:
	void				Begin() override;
	void				AddNext() override;
	void				AddArcTo(const Vec3 &inPoint, const Vec3 &inNormal);
	const SceneObject &	GetStruck() const;
	Vec3				Limit(const Vec3 &inDirection) const;
};

/// From its object to one other, or to a point
class ElectricEffectTarget : public ElectricEffect
{
public:
	FIELD(Ref<SceneObject>, m_Target);
	FIELD(Vec3, m_TargetPosition);											///< Where the target was at first, if there is one

private:
	void				Begin() override;
	void				AddNext() override;
};
