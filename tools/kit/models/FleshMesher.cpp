#include "tools/kit/models/FleshMesher.h"
#include <meshoptimizer.h>

namespace
{
	/// Makes a mesh by surface nets: a vertex in each cell of a grid through which the surface passes, and a quad around each edge that it crosses
	class SurfaceNet
	{
	public:
		SurfaceNet(const Flesh &inFlesh, float inNumCells)
		{
			static constexpr float cMargin = 0.03f;							// Metres around the blobs, since blending makes them larger
			m_Origin = inFlesh.GetBounds().m_Min - Vec3{ cMargin, cMargin, cMargin };
			Vec3 size = inFlesh.GetBounds().m_Max + Vec3{ cMargin, cMargin, cMargin } - m_Origin;
			m_Cell = std::cbrt(size.x * size.y * size.z / inNumCells);
			// The outermost cells get no faces. Without these, what bulges farthest would have a hole there
			const Vec3 outermost{ m_Cell, m_Cell, m_Cell };
			m_Origin -= outermost;
			size += outermost * 2;
			auto count = [this](float inLength) { return (int(inLength / m_Cell) / cBlock + 1) * cBlock; };
			m_Count = { count(size.x), count(size.y), count(size.z) };
			m_Distances.resize(size_t(m_Count[0] * m_Count[1] * m_Count[2]));
			m_Vertices.resize(m_Distances.size());

			ForEach({ 0, 0, 0 }, m_Count, cBlock, [&](const Cell &inCell) { SampleBlock(inFlesh, inCell); });
			const Cell last{ m_Count[0] - 1, m_Count[1] - 1, m_Count[2] - 1 };
			ForEach({ 0, 0, 0 }, last, 1, [this](const Cell &inCell) { AddVertex(inCell); });
			ForEach({ 1, 1, 1 }, last, 1, [this](const Cell &inCell) { AddQuads(inCell); });
		}

		std::vector<Vec3> m_Points;
		std::vector<uint32_t> m_Indices;

	private:
		using Cell = std::array<int, 3>;
		static constexpr int cBlock = 6;

		template <class Visit> static void ForEach(const Cell &inFrom, const Cell &inTo, int inStep, const Visit &inVisit)
		{
			for (int z = inFrom[2]; z < inTo[2]; z += inStep)
				for (int y = inFrom[1]; y < inTo[1]; y += inStep)
					for (int x = inFrom[0]; x < inTo[0]; x += inStep) inVisit(Cell{ x, y, z });
		}
		static Cell		Step(Cell inCell, int inAxis, int inBy)				{ inCell[size_t(inAxis)] += inBy; return inCell; }
		size_t			GetIndex(const Cell &inCell) const					{ return size_t((inCell[2] * m_Count[1] + inCell[1]) * m_Count[0] + inCell[0]); }

		Vec3 GetPoint(const Cell &inCell) const
		{
			return m_Origin + Vec3{ float(inCell[0]), float(inCell[1]), float(inCell[2]) } * m_Cell;
		}

		void SampleBlock(const Flesh &inFlesh, const Cell &inFirst)
		{
			const Cell end{ inFirst[0] + cBlock, inFirst[1] + cBlock, inFirst[2] + cBlock };
			const Flesh near = inFlesh.GetNear((GetPoint(inFirst) + GetPoint(end)) / 2, m_Cell * cBlock);
			ForEach(inFirst, end, 1, [&](const Cell &inCell) { m_Distances[GetIndex(inCell)] = near.GetDistance(GetPoint(inCell)); });
		}

		/// Places the vertex in the middle of the points where the surface crosses the cell's edges
		void AddVertex(const Cell &inCell)
		{
			Vec3 sum;
			float count = 0;
			for (int axis = 0; axis < 3; ++axis)
				for (int edge = 0; edge < 4; ++edge)
				{
					const Cell from = Step(Step(inCell, (axis + 1) % 3, edge & 1), (axis + 2) % 3, edge / 2), to = Step(from, axis, 1);
					const float a = m_Distances[GetIndex(from)], b = m_Distances[GetIndex(to)];
					if ((a < 0) == (b < 0)) continue;
					sum += Lerp(GetPoint(from), GetPoint(to), a / (a - b));
					++count;
				}
			if (count == 0) return;
			m_Vertices[GetIndex(inCell)] = uint32_t(m_Points.size());
			m_Points.push_back(sum / count);
		}

		void AddQuads(const Cell &inCell)
		{
			for (int axis = 0; axis < 3; ++axis)
			{
				const bool isInside = m_Distances[GetIndex(inCell)] < 0;
				if (isInside == (m_Distances[GetIndex(Step(inCell, axis, 1))] < 0)) continue;
				auto get = [&](int inU, int inV) { return m_Vertices[GetIndex(Step(Step(inCell, (axis + 1) % 3, inU), (axis + 2) % 3, inV))]; };
				uint32_t quad[] = { get(-1, -1), get(0, -1), get(0, 0), get(-1, 0) };
				if (!isInside) std::swap(quad[1], quad[3]);
				m_Indices.insert(m_Indices.end(), { quad[0], quad[1], quad[2], quad[0], quad[2], quad[3] });
			}
		}

		Vec3			m_Origin;
		float			m_Cell;												///< Size of a cell in metres
		Cell			m_Count;
		std::vector<float> m_Distances;
		std::vector<uint32_t> m_Vertices;
	};
}

void AddFleshFaces(const std::shared_ptr<const Flesh> &inFlesh, int inNumTriangles, Sculpture &ioShape)
{
	static constexpr float cCellsPerTriangle = 170, cAnyError = 1;
	const SurfaceNet net(*inFlesh, float(inNumTriangles) * cCellsPerTriangle);
	if (net.m_Indices.empty()) throw std::runtime_error("nothing is left of this flesh");
	const std::vector<Vec3> &points = net.m_Points;
	std::vector<uint32_t> indices(net.m_Indices.size());
	indices.resize(meshopt_simplify(indices.data(), net.m_Indices.data(), net.m_Indices.size(), &points[0].x, points.size(), sizeof(Vec3),
		size_t(inNumTriangles) * 3, cAnyError, 0, nullptr));

	std::vector<Vec3> normals(points.size());
	for (size_t i = 0; i < indices.size(); i += 3)
	{
		const Vec3 out = (points[indices[i + 1]] - points[indices[i]]).Cross(points[indices[i + 2]] - points[indices[i]]);
		for (size_t k = 0; k < 3; ++k) normals[indices[i + k]] += out * 1e4f;
	}

	const size_t first = ioShape.m_Faces.size();
	const Brush brush{ .m_Surface = inFlesh->m_Surfaces[0] };
	for (size_t i = 0; i < indices.size(); i += 3)
	{
		const uint32_t a = indices[i], b = indices[i + 1], c = indices[i + 2];
		ioShape.AddFace(brush, std::array{ points[a], points[b], points[c] }, std::array{ normals[a], normals[b], normals[c] });
	}
	for (size_t i = first; i < ioShape.m_Faces.size(); ++i) ioShape.m_Faces[i].m_Flesh = inFlesh;
}
