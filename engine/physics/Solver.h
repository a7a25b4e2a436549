#pragma once
#include "engine/core/Life.h"
#include "engine/physics/ColliderShapes.h"
#include "engine/physics/ContactTracker.h"
#include "engine/physics/PhysicsWorld.h"
#include <utility>

class CharacterController;
struct BodyState;
struct Ray;

/// The solver's side of a collider
struct ColliderState
{
	enum class EPlace : uint8_t
	{
		Out,					///< Switched off
		Still,					///< A wall: costs the solver nothing
		Moved,					///< By scripts or clips: it carries and pushes what it touches
		Controller,				///< A character's capsule. The solver sees it at rest, so that its jumps don't shoot crates away
		Part,					///< Of a body that the solver moves
		Volume					///< Not solid; in a tree of its own
	};

	struct Above
	{
		BodyState *		m_Body = nullptr;									///< The nearest one, kinematic or not
		const SceneObject *	m_Unit = nullptr;								///< Colliders of one character, or of one body, never report each other
		bool			m_IsCharacter = false;								///< A controller, or below one
		bool			operator == (const Above &) const = default;
	};

	explicit			ColliderState(Collider &inCollider)					: m_Collider(inCollider) { }
	static ColliderState * Of(const Collider &inCollider)					{ return inCollider.m_State; }	///< None before its created step
	btTransform			GetPose() const;									///< Where it is now
	btDbvtVolume		GetBox() const										{ return ::GetBox(*m_Shape, GetPose()); }
	bool				IsIn() const										{ return m_Place != EPlace::Out; }
	bool				IsSolid() const										{ return m_Place != EPlace::Out && m_Place != EPlace::Volume; }
	bool				CanMove() const										{ return m_Above.m_Body != nullptr || m_Above.m_IsCharacter; }
	bool				ShouldBeIn() const									{ return m_IsWanted && m_Collider.IsEnabled() && m_Collider.GetObject().IsActive(); }

	Collider &			m_Collider;
	uint32_t			m_ID = 0;											///< A new one whenever it is switched off: who comes back is somebody new
	EPlace				m_Place = EPlace::Out;
	bool				m_IsWanted = true;									///< Created or enabled since it was last disabled
	bool				m_IsStale = false;									///< To be placed anew
	bool				m_IsMover = false;									///< Something has moved it while it was in

	// ---- While it is in
	ShapePtr			m_Shape;
	std::unique_ptr<btCollisionObject> m_Object;							///< None for parts and volumes
	btDbvtNode *		m_Leaf = nullptr;									///< Of a volume
	Above				m_Above;
	Pose				m_Node;												///< Its object's, when last seen
	btTransform			m_Pose;												///< Of a part: in its body's space
	int					m_Layer = 0;

	// ---- While something moves it: speeds for those that it carries or hits
	enum class EPace : uint8_t { Frame, PhysicsStep };
	bool				m_IsInMotion = false, m_HasMoved = false;
	EPace				m_Pace = EPace::Frame;
	float				m_Time = 0;											///< Since it was at m_From
	btTransform			m_From;
	btVector3			m_Velocity{ 0, 0, 0 }, m_Spin{ 0, 0, 0 };
};

/// The solver's side of a rigid body
struct BodyState
{
	explicit			BodyState(RigidBody &inBody)						: m_Body(inBody) { }
	bool				ShouldMove() const									{ return m_IsWanted && !m_Body.m_IsKinematic; }
	float				GetMass() const										{ return std::max(m_Body.m_Mass, 0.001f); }

	RigidBody &			m_Body;
	bool				m_IsWanted = false;									///< Enabled, with its object
	bool				m_IsStale = false;									///< To be built anew
	std::vector<ColliderState *> m_Below;									///< All colliders whose nearest body it is
	std::vector<ColliderState *> m_Parts;									///< Those that make its shape, if the solver moves it
	std::unique_ptr<btRigidBody> m_Object;									///< None while kinematic or switched off
	std::unique_ptr<btCompoundShape> m_Compound;							///< For more than one part
	btTransform			m_ToMiddle, m_FromMiddle;							///< From its object to the middle of its mass, and back
	btTransform			m_Pose;												///< Its object's: ahead of the solver by the rest of a slice
	Pose				m_Written;											///< What the object reads after the solver's last word; anything else was set by somebody
	btVector3			m_Velocity{ 0, 0, 0 }, m_Spin{ 0, 0, 0 };			///< Before the solver ran. Without an object: those to start with
};

inline btTransform ColliderState::GetPose() const { return m_Place == EPlace::Part? m_Above.m_Body->m_Pose * m_Pose : m_Pose; }

/// The colliders that one of Bullet's objects stands for. A body has itself as user pointer, all others have their collider
inline constexpr int cIsBody = 1;
template <class F> void ForEachPart(const btCollisionObject &inObject, F &&inFunction)
{
	if (inObject.getUserIndex() == cIsBody)
		for (ColliderState *part : static_cast<BodyState *>(inObject.getUserPointer())->m_Parts) inFunction(*part);
	else inFunction(*static_cast<ColliderState *>(inObject.getUserPointer()));
}

/// Bullet's world, kept in line with the scene objects. Made when first needed
class Solver final : btOverlapFilterCallback
{
public:
	static Solver &		Get();
	static Solver *		Find()												{ return sSolver.get(); }	///< None while there was nothing to solve
	static void			Forget();											///< Unless something is still in it

						Solver();
						~Solver() override;

	// ---- Told by the components
	void				Add(Collider &inCollider);
	void				Switch(Collider &inCollider, bool inIsOn);
	void				Refresh(Collider &inCollider);
	void				Remove(Collider &inCollider);
	void				FollowShape(CharacterController &inCharacter);		///< Its capsule has another height
	void				Add(RigidBody &inBody);
	void				Switch(RigidBody &inBody, bool inIsOn);
	void				Refresh(RigidBody &inBody);
	void				Remove(RigidBody &inBody);
	void				Stop(BodyState &ioState);
	btRigidBody *		GetMoving(const RigidBody &inBody);					///< None while it is kinematic or switched off

	// ---- Where things are
	static ShapePtr		MakeShape(Collider &inCollider, bool inMustBeConvex);
	static btTransform	GetPlace(Collider &inCollider);						///< By where its object is
	void				Follow();											///< Before any question: colliders go where their objects are now
	bool				KnowsTree() const									{ return m_NumHung == Life::sNumHung; }	///< Nothing got another parent since the last Follow
	ColliderState *		Cast(Ray &ioRay, uint32_t inLayers, ETriggers inTriggers);	///< What it hits first, or none
	template <class F> void ForEachNear(const btDbvtVolume &inBox, uint32_t inLayers, F &&inFunction);	///< Solid ones whose boxes touch this one

	// ---- The frame's moments
	void				StartFrame();
	void				Solve();
	void				TellContacts();
	float				GetFrameDelta() const								{ return m_FrameDelta; }	///< Of the whole frame, also inside a physics step

private:
	friend class ContactTracker;
	using EPlace = ColliderState::EPlace;
	using EPace = ColliderState::EPace;

	// ---- Colliders
	static ColliderState::Above FindAbove(const Collider &inCollider);
	void				MarkStale(ColliderState &ioState);
	void				WatchNewcomers();
	void				Place(ColliderState &ioState);
	void				MakeObject(ColliderState &ioState);
	void				TakeOut(ColliderState &ioState);
	void				FollowNode(ColliderState &ioState, bool inIsTreeNew);
	void				Move(ColliderState &ioState, const btTransform &inTo);

	// ---- Bodies
	void				MarkStale(BodyState &ioState);
	void				Build(BodyState &ioState);
	void				TakeOut(BodyState &ioState);
	void				FollowNode(BodyState &ioState);
	void				SetPose(BodyState &ioState, const Pose &inNode);

	// ---- Bullet's objects
	void				Insert(btCollisionObject &inObject, uint32_t inLayers, uint32_t inMet);
	void				TakeOut(btCollisionObject &inObject);
	void				Wake(btDbvtVolume inNear);							///< What lies on something that goes away must fall
	bool				needBroadphaseCollision(btBroadphaseProxy *inA, btBroadphaseProxy *inB) const override;

	// ---- Time (Slices.cpp)
	void				StartMotion(ColliderState &ioState, const btTransform &inFrom);
	void				EndMotion(ColliderState &ioState);
	void				MeasureMotion(EPace inPace, float inSeconds);
	void				RunSlice(float inSeconds);
	void				BeforeSlice();
	void				WriteNodes();

	static inline std::unique_ptr<Solver> sSolver;

	btDefaultCollisionConfiguration m_Configuration;
	btCollisionDispatcher m_Dispatcher;
	btDbvtBroadphase	m_Broadphase;
	btSequentialImpulseConstraintSolver m_Impulses;
	btDiscreteDynamicsWorld m_World;
	btDbvt				m_Volumes;
	int					m_NumVolumes[32] = { };								///< Per layer

	int					m_NumStates = 0;
	uint32_t			m_NewestID = 0;
	uint32_t			m_NumHung = 0;
	std::vector<SceneObject *> m_MovedNodes;
	std::vector<ColliderState *> m_Newcomers;								///< Created, but not enabled yet
	std::vector<ColliderState *> m_Stale;
	std::vector<BodyState *> m_StaleBodies;
	std::vector<BodyState *> m_Bodies;										///< Those that the solver moves
	std::vector<ColliderState *> m_InMotion;								///< By others than the solver
	std::vector<ColliderState *> m_CanMove;									///< Solid ones that volumes notice
	std::vector<ColliderState *> m_MovingVolumes;							///< These notice walls, too

	double				m_Debt = 0;											///< Game time that the solver hasn't had yet
	double				m_Solved = 0;										///< In this physics step
	float				m_FrameDelta = 0;
	Vec3				m_Gravity;
	ContactTracker			m_ContactTracker;
};

template <class F> void Solver::ForEachNear(const btDbvtVolume &inBox, uint32_t inLayers, F &&inFunction)
{
	struct Visitor : btDbvt::ICollide
	{
		Visitor(const btDbvtVolume &inBox, uint32_t inLayers, F &inFunction) : m_Box(inBox), m_Layers(inLayers), m_Function(inFunction) { }
		void Process(const btDbvtNode *inLeaf) override
		{
			const btBroadphaseProxy &proxy = *static_cast<const btDbvtProxy *>(inLeaf->data);
			if ((uint32_t(proxy.m_collisionFilterGroup) & m_Layers) == 0) return;
			ForEachPart(*static_cast<const btCollisionObject *>(proxy.m_clientObject), [this](ColliderState &inPart) { if (m_Layers >> inPart.m_Layer & 1) m_Function(inPart); });
		}
		const btDbvtVolume &m_Box;
		uint32_t		m_Layers;
		F &				m_Function;
	} visitor(inBox, inLayers, inFunction);
	for (const btDbvt &set : m_Broadphase.m_sets) set.collideTV(set.m_root, inBox, visitor);
}
