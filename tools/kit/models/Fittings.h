#pragma once
#include "engine/core/Field.h"
#include "tools/kit/models/Sculpture.h"

/// The colliders and lamps of a model. A .glb has no place for them, so they go into a template of the same name beside it
class Fittings
{
public:
	struct Collider
	{
		FIELD(Vec3, at);
		FIELD(Quat, turn);
		FIELD(Vec3, size, 1, 1, 1);
		FIELD(Vec3, from);													///< Or two opposite corners
		FIELD(Vec3, to);
		FIELD(bool, round, false);											///< An upright capsule, as wide as size.x
		FIELD(std::string, layer, "AIObstacle");
		FIELD(std::string, material, "Metal");								///< How it sounds when it is hit
	};

	/// Its light is baked
	struct Lamp
	{
		FIELD(Vec3, at);
		FIELD(Quat, turn);
		FIELD(Color, color);
		FIELD(float, intensity, 1);
		FIELD(float, range, 10);
		FIELD(float, cone, 0);												///< Degrees around its forward axis; 0: it shines all round
	};

	void				Add(const Frame &inPlace, Collider inCollider);
	void				Add(const Frame &inPlace, Lamp inLamp);
	bool				IsEmpty() const										{ return m_Colliders.empty() && m_Lamps.empty(); }
	const std::vector<Collider> &GetColliders() const						{ return m_Colliders; }
	void				SaveTemplate(const std::string &inFile, const std::string &inModel) const;	///< inModel is the template of the bare model

private:
	std::vector<Collider> m_Colliders;										///< In the model's space
	std::vector<Lamp>	m_Lamps;
};
