#pragma once
#include "engine/core/Math.h"

/// Where the main camera is, and which way it looks: yaw and pitch in degrees, as in scenes. Less is further left, and further up
const Vec3 &GetEyes();
Vec2		GetView();
Vec2		GetViewOf(const Vec3 &inPoint);									///< How it would look there

/// Turns the view with the mouse, as a player would. How far a push turns it is the game's affair, so that is found out on the way
class Steering
{
public:
	void		PushTo(const Vec2 &inView);									///< A frame must follow each push

private:
	struct Axis
	{
		float		GetPush(float inFrom, float inTo);

		float		m_DegreesPerPixel = 0.1f;
		float		m_LastView = 0, m_LastPush = 0;
		float		m_Response = 0, m_Effort = 0;							///< Sums over all pushes: what they turned x their size, their squares
	};

	Axis		m_Yaw, m_Pitch;
	double		m_LastTime = -1;
};
