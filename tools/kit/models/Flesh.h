#pragma once
#include "tools/kit/models/Sculpture.h"
#include <array>

/// An organic shape as a signed distance field: blobs that melt into each other, applied in order.
/// A coarse mesh is made of it; a figure's picture and relief keep the detail that the mesh loses
class Flesh
{
public:
	enum class EForm { Ball, Slab, Cord };
	enum class EAction
	{
		Add,
		Carve,																///< The cut gets the blob's surface
		Patch,																///< What lies inside gets the blob's surface and is raised by m_Height
		Crease,																///< All that is there gets folds, m_Height deep and m_Size apart
	};

	struct Blob
	{
		EForm			m_Form = EForm::Ball;
		EAction			m_Action = EAction::Add;
		Vec3			m_Size;												///< Half of it, along each axis
		std::vector<Vec3> m_Path;											///< Of a cord
		std::vector<float> m_Radii;											///< Of a cord, at each point; of a slab, at its edges
		float			m_Blend = 0.02f;									///< Metres over which it melts into the rest
		float			m_Ragged = 0;										///< Metres by which its border wanders
		float			m_Height = 0;

		// Set by Add
		Frame			m_ToLocal;
		float			m_Scale = 1;
		int				m_Surface = 0;
		Color			m_Color;
	};

	static constexpr size_t cMaxSurfaces = 8;
	struct Coat
	{
		std::array<float, cMaxSurfaces> m_Shares{ };						///< Of each of m_Surfaces
		Color			m_Color;
	};

	void				Add(Blob inBlob, const Brush &inBrush);
	float				GetDistance(const Vec3 &inPoint, Coat *outCoat = nullptr) const;	///< Below 0 inside
	Vec3				GetNormal(const Vec3 &inPoint) const;
	Flesh				GetNear(const Vec3 &inPoint, float inRadius) const;	///< The same surface within that ball, from fewer blobs
	const Bounds &		GetBounds() const									{ return m_Bounds; }

	std::vector<std::string> m_Surfaces;

private:
	std::vector<Blob>	m_Blobs;
	Bounds				m_Bounds;
};
