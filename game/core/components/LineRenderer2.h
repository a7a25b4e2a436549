#pragma once
#include "engine/core/Component.h"
#include "engine/picture/Mesh.h"

struct CustomLineVertex
{
	FIELD(Vec3, position);
	FIELD(Color, color);
	FIELD(float, width, 1);
};

/// Keeps the points of a ribbon and sizes a mesh for it, but never fills the mesh. To show a line, use the engine's LineRenderer
class LineRenderer2 : public Component
{
public:
	FIELD(std::vector<CustomLineVertex>, m_Points);

	void				SetVertexCount(int inCount);						///< inCount is clamped to the range from 0 to 32767
	void				SetPosition(int inIndex, const Vec3 &inPosition)	{ if (HasPoint(inIndex)) m_Points[inIndex].position = inPosition; }
	void				SetWidth(int inIndex, float inWidth)				{ if (HasPoint(inIndex)) m_Points[inIndex].width = inWidth; }
	void				SetColor(int inIndex, const Color &inColor)			{ if (HasPoint(inIndex)) m_Points[inIndex].color = inColor; }
	void				SetWidth(float inStartWidth, float inEndWidth);		///< The width changes evenly from the first point to the last
	void				SetColor(const Color &inStartColor, const Color &inEndColor);

	Res<Mesh>			m_Mesh;
	std::vector<int>	m_Indices;
	std::vector<Vec2>	m_UVs;

private:
	void				OnCreated() override;
	bool				HasPoint(int inIndex) const							{ return inIndex >= 0 && size_t(inIndex) < m_Points.size(); }
	float				GetPart(size_t inIndex) const						{ return m_Points.size() > 1? float(inIndex) / float(m_Points.size() - 1) : 0; }
};
