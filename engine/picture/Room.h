#pragma once
#include "engine/core/SceneObject.h"
#include "engine/picture/LightProbes.h"
#include "engine/picture/Mirror.h"

/// A part of a level that is seen, lit and mirrored as one: upright boxes around its object. What moves belongs to the room it is in
class Room final : public Component
{
public:
	struct Box
	{
		FIELD(Vec3, m_Center);
		FIELD(Vec3, m_Size);
	};

	FIELD(Vec3, m_Center);													///< Of its main box, from where it is mirrored
	FIELD(Vec3, m_Size, 10, 4, 10);
	FIELD(std::vector<Box>, m_MoreBoxes);									///< For rooms that lead round corners
	FIELD(Color, m_Fog, 0.05f, 0.09f, 0.11f, 1);
	FIELD(float, m_FogDensity, -1);											///< Below 0: it has the scene's fog

	std::vector<Box>	GetBoxes() const;									///< The main one first
	Bounds				GetBounds() const;									///< Around all boxes, in the world
	bool				Contains(const Vec3 &inPoint) const;
	bool				Overlaps(const Bounds &inBounds) const;
	static Color		GetFogAt(const Vec3 &inPoint);						///< With the density in alpha. Near doorways that of both rooms is mixed
	static Room *		At(const Vec3 &inPoint);							///< The smallest one around a point; null outside of all
	static const std::vector<Room *> &GetAll();								///< All enabled ones
	static LightProbe	GetLightAt(const Vec3 &inPoint, bool &outIsBaked);	///< For what moves; the ambient light where nothing is baked
	static Mirror *		GetMirrorAt(const Vec3 &inPoint, float &outClearness);	///< For what moves; null where there is none. Between two rooms one blurs, from 1 to 0, before the other comes

	// ---- Filled by the bake of light; empty where there is none
	Res<LightProbes>	m_Probes;
	Res<Mirror>			m_Mirror;

private:
	void				OnEnabled() override;
	void				OnDisabled() override;
};

/// An opening between two rooms: an upright rectangle that its object looks through. What lies behind a closed one isn't drawn
class Doorway final : public Component
{
public:
	FIELD(Vec2, m_Size, 2, 2.4f);											///< Its middle is at the object
	FIELD(bool, m_IsOpen, false);											///< Whoever opens the door writes it

	Room *				GetRoom(float inSide) const;						///< Behind it for -1, ahead of it for 1; null where there is none
	Room *				GetRoomBeyond(const Room &inRoom) const;			///< Null when it doesn't lead out of this room into another
	static const std::vector<Doorway *> &GetAll();							///< All enabled ones

private:
	void				OnEnabled() override;
	void				OnDisabled() override;
};
