#include "engine/picture/Shape.h"
#include "engine/picture/Mesh.h"

/// Appends the faces of a shape to a mesh's last part
class ShapeBuilder
{
public:
						ShapeBuilder(Mesh &ioMesh, const Shape &inShape);
						~ShapeBuilder();
	void				AddBox();
	void				AddRamp();
	void				AddCylinder();
	void				AddSphere();
	void				AddQuad()	{ AddFace({ { -0.5f, -0.5f, 0 }, { -0.5f, 0.5f, 0 }, { 0.5f, 0.5f, 0 }, { 0.5f, -0.5f, 0 } }, { 1, 1 }); }

private:
	uint32_t			AddVertex(const Vec3 &inPoint, const Vec3 &inNormal, const Vec2 &inUV);	///< inPoint is a point of the same shape with size 1
	void				AddTriangle(uint32_t inA, uint32_t inB, uint32_t inC);
	/// inCorners run clockwise from the lower left. inTiles: how often the texture repeats along the face's width and height
	void				AddFace(const std::vector<Vec3> &inCorners, const Vec2 &inTiles);
	void				AddSide(const Vec3 &inOut, const Vec3 &inUp);

	Mesh &				m_Mesh;
	const Shape &		m_Shape;
	uint32_t			m_Color;
};

ShapeBuilder::ShapeBuilder(Mesh &ioMesh, const Shape &inShape) : m_Mesh(ioMesh), m_Shape(inShape), m_Color(inShape.color.Pack())
{
	const size_t count = ioMesh.m_Positions.size();								// Fills the streams that the mesh had no values for so far
	ioMesh.m_Normals.resize(count);
	ioMesh.m_UVs.resize(count);
	ioMesh.m_Colors.resize(count, ~0u);
	if (ioMesh.m_Parts.empty()) ioMesh.m_Parts.emplace_back();
}

ShapeBuilder::~ShapeBuilder() { m_Mesh.m_Parts.back().m_NumIndices = uint32_t(m_Mesh.m_Indices.size()) - m_Mesh.m_Parts.back().m_FirstIndex; }

uint32_t ShapeBuilder::AddVertex(const Vec3 &inPoint, const Vec3 &inNormal, const Vec2 &inUV)
{
	const Pose place{ m_Shape.at, m_Shape.turn, m_Shape.size };
	m_Mesh.m_Positions.push_back(place * inPoint);
	m_Mesh.m_Normals.push_back(TurnNormal(place, inNormal));
	m_Mesh.m_UVs.push_back(inUV);
	m_Mesh.m_Colors.push_back(m_Color);
	return uint32_t(m_Mesh.m_Positions.size() - 1);
}

void ShapeBuilder::AddTriangle(uint32_t inA, uint32_t inB, uint32_t inC) { m_Mesh.m_Indices.insert(m_Mesh.m_Indices.end(), { inA, inB, inC }); }

void ShapeBuilder::AddFace(const std::vector<Vec3> &inCorners, const Vec2 &inTiles)
{
	static constexpr Vec2 cUVs[] = { { 0, 1 }, { 0, 0 }, { 1, 0 }, { 1, 1 } };
	const Vec3 normal = (inCorners[1] - inCorners[0]).Cross(inCorners[2] - inCorners[0]).GetNormalized();
	const uint32_t first = uint32_t(m_Mesh.m_Positions.size());
	for (size_t i = 0; i < inCorners.size(); ++i) AddVertex(inCorners[i], normal, cUVs[i] * inTiles);
	for (uint32_t i = 2; i < inCorners.size(); ++i) AddTriangle(first, first + i - 1, first + i);
}

void ShapeBuilder::AddSide(const Vec3 &inOut, const Vec3 &inUp)
{
	const Vec3 right = inOut.Cross(inUp);											// The right side when looking at the face from outside
	const Vec3 middle = inOut * 0.5f, r = right * 0.5f, u = inUp * 0.5f;
	AddFace({ middle - r - u, middle - r + u, middle + r + u, middle + r - u }, { std::abs(right.Dot(m_Shape.size)), std::abs(inUp.Dot(m_Shape.size)) });
}

void ShapeBuilder::AddBox()
{
	for (const Vec3 &out : { cRight, -cRight, cForward, -cForward }) AddSide(out, cUp);
	AddSide(cUp, cForward);
	AddSide(-cUp, cForward);
}

void ShapeBuilder::AddRamp()
{
	const Vec3 &size = m_Shape.size;
	const float l = -0.5f, h = 0.5f;
	AddSide(cForward, cUp);
	AddSide(-cUp, cForward);
	AddFace({ { l, l, l }, { l, h, h }, { h, h, h }, { h, l, l } }, { size.x, std::hypot(size.y, size.z) });
	AddFace({ { l, l, h }, { l, h, h }, { l, l, l } }, { size.z, size.y });
	AddFace({ { h, l, l }, { h, h, h }, { h, l, h } }, { size.z, size.y });
}

void ShapeBuilder::AddCylinder()
{
	const int sides = std::max(3, m_Shape.sides);
	auto round = [sides](int inSide) { const float angle = 2 * cPi * float(inSide) / float(sides); return Vec3{ std::sin(angle), 0, std::cos(angle) }; };
	const float around = cPi * m_Shape.size.x;
	for (int i = 0; i < sides; ++i)
	{
		const Vec3 a = round(i), b = round(i + 1), up = cUp * 0.5f;
		const float left = around * float(i) / float(sides), right = around * float(i + 1) / float(sides), high = m_Shape.size.y;
		const uint32_t first = AddVertex(a * 0.5f - up, a, { -left, high });
		AddVertex(a * 0.5f + up, a, { -left, 0 });
		AddVertex(b * 0.5f + up, b, { -right, 0 });
		AddVertex(b * 0.5f - up, b, { -right, high });
		AddTriangle(first, first + 2, first + 1);
		AddTriangle(first, first + 3, first + 2);
	}
	for (const Vec3 &out : { cUp, -cUp })
	{
		const uint32_t first = uint32_t(m_Mesh.m_Positions.size());
		for (int i = 0; i < sides; ++i)
		{
			const Vec3 at = round(i) * 0.5f;
			AddVertex(at + out * 0.5f, out, Vec2{ at.x * m_Shape.size.x, -at.z * m_Shape.size.z });
		}
		for (int i = 2; i < sides; ++i) AddTriangle(first, first + (out.y > 0? i - 1 : i), first + (out.y > 0? i : i - 1));
	}
}

void ShapeBuilder::AddSphere()
{
	const int sides = std::max(4, m_Shape.sides), rings = sides / 2;
	const uint32_t first = uint32_t(m_Mesh.m_Positions.size()), row = sides + 1;
	for (int ring = 0; ring <= rings; ++ring)
		for (int i = 0; i <= sides; ++i)
		{
			const Vec2 part{ float(i) / float(sides), float(ring) / float(rings) };
			const Vec3 out = Quat::FromEuler({ 0, part.x * 360, 0 }) * Vec3{ 0, std::cos(part.y * cPi), std::sin(part.y * cPi) };
			AddVertex(out * 0.5f, out, { -part.x, part.y });
		}
	for (int ring = 0; ring < rings; ++ring)
		for (int i = 0; i < sides; ++i)
		{
			const uint32_t at = first + ring * row + i;
			if (ring > 0) AddTriangle(at, at + row + 1, at + 1);
			if (ring + 1 < rings) AddTriangle(at, at + row, at + row + 1);
		}
}

void Mesh::Add(const Shape &inShape)
{
	ShapeBuilder builder(*this, inShape);
	switch (inShape.m_Kind)
	{
	case EShape::Box:		return builder.AddBox();
	case EShape::Ramp:		return builder.AddRamp();
	case EShape::Cylinder:	return builder.AddCylinder();
	case EShape::Sphere:	return builder.AddSphere();
	case EShape::Quad:		return builder.AddQuad();
	}
}

void Mesh::AddBox(const Vec3 &inCenter, const Vec3 &inSize, const Color &inColor)
{
	Shape box;
	box.at = inCenter;
	box.size = inSize;
	box.color = inColor;
	Add(box);
}
