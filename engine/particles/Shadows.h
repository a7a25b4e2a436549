#pragma once
#include "engine/core/SceneObject.h"
#include "engine/particles/EffectBatch.h"

/// Darkens the ground below a thing that can be moved, as a figure's limbs do by themselves
class BlobShadow final : public Component
{
public:
	FIELD(Vec3, m_Size);													///< Metres, of what stands on its object's place; 0 0 0: all that it draws
	FIELD(bool, m_IsRound);													///< As long as its object stands upright

	void				Paint(EffectBatch &ioBatch);

	static const std::vector<BlobShadow *> &GetAll();						///< All enabled ones

private:
	void				OnEnabled() override;
	void				OnDisabled() override;
	void				Measure();
	void				Update();

	Bounds				m_Bounds;											///< In its object's space
	bool				m_IsMade = false;

	// ---- Where it was painted last, for as long as its object rests
	Pose				m_Pose;
	Vec3				m_Middle, m_Along, m_Across;
	float				m_Darkness = 0;
	bool				m_HasGround = false;
	bool				m_IsUpright = false;
};

/// Figures and things darken the ground below them, thrown from where most of the light comes. For EffectBatch
void					PaintShadows();
