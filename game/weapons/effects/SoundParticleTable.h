#pragma once
#include "engine/particles/ParticleSystem.h"
#include "engine/sound/AudioClip.h"

/// What is heard and seen when two things meet: a bullet and a wall, a crate and the floor. Filled by the SPTableItems of a level
class SoundParticleTable
{
public:
	CLASS_ENUM(SoundID, Default, Metal, Wood, BulletSmall, BulletMedium, BulletBig, Laser, Wind, Blood, Melee, ForceField, MAX)

	struct CItem
	{
		std::vector<Res<AudioClip>> m_Impacts, m_Movings;
		std::vector<Ref<ParticleSystem>> m_ParticleSystemsImpact, m_ParticleSystemsMoving;
		float			m_VelocityMultiplier = 1;
	};

	// ---- The order of the two doesn't matter
	static void			RegisterParticleAndSound(SoundID inID1, SoundID inID2, CItem inItem);	///< In place of an earlier one
	static void			UnregisterParticleAndSound(SoundID inID1, SoundID inID2);
	static const CItem *Find(SoundID inID1, SoundID inID2);					///< None for a pair that nobody has told
	static Res<AudioClip> GetAudioClipImpact(SoundID inID1, SoundID inID2);	///< One of them by chance; none when there is none
	static Res<AudioClip> GetAudioClipMoving(SoundID inID1, SoundID inID2);
	static ParticleSystem *GetRandomParticle(const std::vector<Ref<ParticleSystem>> &inList);
};
