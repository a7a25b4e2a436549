#include "engine/core/Random.h"
#include "engine/physics/Pieces.h"
#include <gtest/gtest.h>

/// Compares each measured distance with the smallest distance between many points on both axes
TEST(PiecesTest, CapsulesAndSpheresAreMeasuredExactlyInAnyPose)
{
	const btCapsuleShape longOne(0.3f, 1.2f), shortOne(0.1f, 0.4f);
	const btSphereShape ball(0.2f);
	Random::Seed(1);
	for (int i = 0; i < 200; ++i)
	{
		const bool isBall = i % 4 == 0, isParallel = i % 4 == 1;
		const Pose a{ Random::InSphere(), Random::Rotation() }, b{ Random::InSphere() * 2, isParallel? a.m_Rotation : Random::Rotation() };
		const float halfOfB = isBall? 0 : 0.2f;
		float nearest = INFINITY;
		for (int onA = -60; onA <= 60; ++onA)
			for (int onB = -20; onB <= 20; ++onB)
				nearest = std::min(nearest, GetDistance(a * (cUp * float(onA) * 0.01f), b * (cUp * (halfOfB * float(onB) / 20))));

		const btConvexShape &other = isBall? static_cast<const btConvexShape &>(ball) : shortOne;
		EXPECT_NEAR(GetDistance(longOne, ToBullet(a), other, ToBullet(b)), nearest - 0.3f - (isBall? 0.2f : 0.1f), 0.005f) << "case " << i;
	}
}
