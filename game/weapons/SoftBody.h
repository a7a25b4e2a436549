#pragma once
#include "engine/core/SceneObject.h"

/// A box or a sheet of jelly: masses on a lattice, held together by springs. It bounces off the object "PlaneSoft" and off spheres, which are
/// all objects named "SphereSoft" or tagged "Softbody"
class SoftBody : public Component
{
public:
	FIELD(bool, oneSided);
	FIELD(float, mass, 1);
	FIELD(Vec3, size, 1, 1, 1);
	FIELD(int, resolutionX, 7);
	FIELD(int, resolutionY, 7);
	FIELD(int, resolutionZ, 7);
	FIELD(bool, dTwoWay, true);												///< Springs push, too
	FIELD(float, gravity, 0.02f);
	FIELD(float, velocityCap, 5);
	FIELD(float, defaultK, 2.5f);
	FIELD(float, timeStep, 0.01f);											///< Of each frame; 0: its true length
	FIELD(float, dCaucho, 0.3f);											///< Bounce
	FIELD(float, dFriction, 0.2f);

private:
	void				OnFirstRun() override;
	void				OnFrame() override;
};
