#pragma once
#include "engine/picture/Renderer.h"

/// A box or a sheet of jelly: masses on a lattice, held together by springs. It bounces off the object "PlaneSoft" and off spheres, which are
/// all objects named "SphereSoft" or tagged "Softbody". Its mesh takes the place of the renderer's own
class SoftBody : public Component
{
public:
	FIELD(bool, oneSided);													///< Only the faces at the far ends; a sheet has no other
	FIELD(float, mass, 1);
	FIELD(Vec3, size, 1, 1, 1);
	FIELD(int, resolutionX, 7);												///< Masses along each edge. Below 2: a sheet
	FIELD(int, resolutionY, 7);
	FIELD(int, resolutionZ, 7);
	FIELD(bool, dTwoWay, true);												///< Springs push, too
	FIELD(float, gravity, 0.02f);
	FIELD(float, velocityCap, 5);
	FIELD(float, defaultK, 2.5f);
	FIELD(float, timeStep, 0.01f);											///< Of each frame; 0: its true length
	FIELD(float, dCaucho, 0.3f);											///< Bounce
	FIELD(float, dFriction, 0.2f);

	struct cMass { Vec3 position, velocity, force; };						///< In the space of its object
	const cMass *		findMass(int inX, int inY, int inZ) const;			///< None beyond the lattice
	const Mesh &		GetMesh() const										{ return *m_Mesh; }

private:
	/// Each is kept once, with the first of its two masses
	struct cmConnect { int cm, alter; float length; };
	struct Sphere { Vec3 m_Center; float m_Radius; };

	void				OnFirstRun() override;
	void				OnFrame() override;
	void				FindColliders();
	void				MakeLattice();
	void				ConnectMass(int inX, int inY, int inZ);
	void				MakeMesh();
	void				AddFace(int inStart, int inStepU, int inNumU, int inStepV, int inNumV, bool inIsTurned);
	void				UpdateColliders();
	void				Step(float inSeconds);
	void				MoveMass(cMass &ioMass, float inSeconds) const;
	void				Collide(cMass &ioMass) const;
	void				UpdateMesh();
	int					GetIndex(int inX, int inY, int inZ) const			{ return inX + _dimX * (inY + _dimY * inZ); }
	Vec3				GetSpacing() const;

	std::vector<Ref<SceneObject>> allSpheres;
	Ref<SceneObject>	thePlaneThePlane;									///< None: it falls for ever
	int					_dimX = 0, _dimY = 0, _dimZ = 0;
	std::vector<cMass>	_lattice;											///< X goes fastest
	std::vector<cmConnect> m_Springs;										///< By their first masses
	std::vector<int>	_pP;												///< The mass of each vertex
	std::vector<Sphere>	s;													///< In the space of its object
	float				_yFix = 0, _mEach = 0;								///< Height of the floor there; 1 / mass of one
	float				m_LongestStep = 0;									///< Seconds: beyond it the springs would fly apart
	Res<Mesh>			m_Mesh;
};
