#pragma once
#include "engine/core/Math.h"

/// The position of the main camera, and its direction: yaw and pitch in degrees, as in scenes. Smaller values are further left and further up
const Vec3 &GetEyes();
Vec2		GetView();
Vec2		GetViewOf(const Vec3 &inPoint);									///< The yaw and pitch that would look at this point

/// Turns the view with the mouse, as a player would. Each game decides how far a movement of the mouse turns the view, so this class measures it
class Steering
{
public:
	/// Moves the mouse so that the view turns to this yaw and pitch. Run a frame after each call
	void		PushTo(const Vec2 &inView);

private:
	struct Axis
	{
		float		GetPush(float inFrom, float inTo);

		float		m_DegreesPerPixel = 0.1f;
		float		m_LastView = 0, m_LastPush = 0;
		/// Least squares over all pushes: sums of angle times push, and of push squared. Their ratio is the angle that one pixel turns the view
		float		m_Response = 0, m_Effort = 0;
	};

	Axis		m_Yaw, m_Pitch;
	double		m_LastTime = -1;
};
