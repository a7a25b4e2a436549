#pragma once
#include "engine/physics/PhysicsWorld.h"

class Solver;
class btPersistentManifold;
struct ColliderState;

/// Who touches whom and who is inside which volume: found anew after each slice, so that it can't matter how somebody came
/// or went, then told to both sides. Listeners may change whatever they like meanwhile
class ContactTracker
{
public:
	void				FindTouches(Solver &ioSolver);
	void				FindTriggerOverlaps(Solver &ioSolver);
	void				Dispatch();

private:
	struct Touch
	{
		Ref<Collider>	m_First, m_Second;
		bool			m_Begins;
		Vec3			m_Velocity;											///< Of the second, seen from the first
		int				m_NumPoints;
		ContactPoint	m_Points[4];										///< Normals lead to the first
	};

	/// Somebody in a volume
	struct TriggerOverlap
	{
		uint64_t		m_Key;												///< Both IDs, the volume's first
		Ref<Collider>	m_Volume, m_Other;
		bool			operator < (const TriggerOverlap &inOverlap) const				{ return m_Key < inOverlap.m_Key; }
	};

	bool				ReadTouch(const btPersistentManifold &inManifold, Touch &outTouch);
	void				TestOverlap(ColliderState &inVolume, ColliderState &inOther);
	static void			TellTouch(const Touch &inTouch);
	static void			TellOverlap(const TriggerOverlap &inOverlap, EStep inStep);

	std::vector<uint64_t> m_Touching, m_NowTouching;						///< Sorted keys of pairs
	std::vector<Touch>	m_Touches;
	std::vector<TriggerOverlap>	m_Before, m_Inside;									///< Sorted
};
