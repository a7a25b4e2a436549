#include "tests/engine/physics/PhysicsTest.h"

COMPONENT(Witness);

std::ostream &operator << (std::ostream &ioTo, const Witness::Told &inTold)
{
	return ioTo << "touched " << inTold.m_Touched << ", touching " << inTold.m_Touching << ", entered " << inTold.m_Entered << ", inside " << inTold.m_Inside
		<< ", left " << inTold.m_Left;
}

BoxCollider &PhysicsTest::NewBox(const Vec3 &inSize, const Vec3 &inAt, int inLayer, const Quat &inTurn)
{
	BoxCollider &box = New<BoxCollider>(inAt, inLayer, inTurn);
	box.m_Size = inSize;
	return box;
}

RigidBody &PhysicsTest::NewCrate(float inSize, const Vec3 &inAt, float inMass, int inLayer)
{
	RigidBody &body = NewBox({ inSize, inSize, inSize }, inAt, inLayer).GetObject().Add<RigidBody>();
	body.m_Mass = inMass;
	return body;
}

CharacterController &PhysicsTest::NewWalker(const Vec3 &inFeet, int inLayer)
{
	CharacterController &walker = New<CharacterController>(inFeet, inLayer);
	walker.m_Center = { 0, 0.9f, 0 };
	return walker;
}

Res<Mesh> PhysicsTest::MakeBoxMesh(const Vec3 &inSize, int inParts)
{
	Res<Mesh> mesh(new Mesh);
	for (const Vec3 &out : { cRight, -cRight, cUp, -cUp, cForward, -cForward })
	{
		const Vec3 a = Vec3{ out.y, out.z, out.x }, b = out.Cross(a);
		for (int i = 0; i < inParts; ++i)
			for (int k = 0; k < inParts; ++k)
			{
				const uint32_t first = uint32_t(mesh->m_Positions.size());
				for (const Vec2 &corner : { Vec2{ 0, 0 }, Vec2{ 1, 0 }, Vec2{ 1, 1 }, Vec2{ 0, 1 } })
					mesh->m_Positions.push_back((out + a * (2 * (i + corner.x) / inParts - 1) + b * (2 * (k + corner.y) / inParts - 1)) * inSize * 0.5f);
				for (const uint32_t corner : { 0, 1, 2, 0, 2, 3 }) mesh->m_Indices.push_back(first + corner);
			}
	}
	mesh->MarkChanged();
	return mesh;
}

void PhysicsTest::RunFrames(double inSeconds, const std::function<void ()> &inEach, double inFrame)
{
	Witness &witness = World::Create("Runner").Add<Witness>();
	witness.m_OnFrame = inEach;
	Run(inSeconds, inFrame);
	witness.m_OnFrame = nullptr;
	World::Destroy(witness.GetObject());
}
