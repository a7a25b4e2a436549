#pragma once
#include "engine/core/Template.h"
#include "engine/decals/DecalSet.h"
#include "engine/physics/PhysicsWorld.h"
#include <array>
#include <optional>

/// Blood and other marks on what was hit. There are so many of each kind, then the oldest one goes; they have the light of what they lie on
class DecalManager
{
public:
	CLASS_ENUM(DecalType, Blood, Other)

	/// One kind of decals, as the level's DecalItem tells
	struct DecalHolder
	{
		Ref<DecalSet>	m_Decals;
		float			m_DecalProjectorOffset;
		Vec3			m_DecalProjectorScale;
		float			m_CullingAngle;
		float			m_MinimalDistance2;									///< Squared
		int				m_MaxDecals;
		int				m_UVRectangleIndex = 0;								///< The picture that comes next
	};

	static void			RegisterDecal(DecalType inDecalType, const Res<Template> &inDecalTemplate, float inDecalProjectorOffset, const Vec3 &inDecalProjectorScale, float inCullingAngle, float inDecalMinimalDistance, int inMaxDecals);
	static void			UnregisterDecal(DecalType inDecalType);				///< Its decals stay
	static bool			CreateDecal(DecalType inType, const RayHit &inRaycastHit, const Vec3 &inDirection, float inScale);	///< Seen against the direction, unless that is too flat. False when another one is too near, or nothing can be seen there
	static void			ApplyLightMapping(DecalHolder &ioDecalHolder, const RayHit &inRaycastHit);	///< Gives all its decals the light map of what was hit

	/// Turns 27 spherical-harmonics coefficients, three colours for each of nine functions, into the constants that shade a normal
	struct SHConstants { Vec4 SHAr, SHAg, SHAb, SHBr, SHBg, SHBb, SHC; };
	static SHConstants	ComputeSHx(const std::array<float, 27> &inCoeff);

	static std::array<std::optional<DecalHolder>, 2> m_DecalList;					///< By their types
};
