#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Math.h"

ENUM(ETouch, Began, Moved, Stationary, Ended, Cancelled)

ENUM(EDevice, Keys, Gamepad, Fingers)								///< Keys go with the mouse

struct Touch
{
	int				m_Finger = 0;
	Vec2			m_Position, m_Delta;								///< Pixels from the lower left; since the last frame
	Vec2			m_Start;											///< Where it began
	ETouch			m_Phase = ETouch::Began;
	int				m_NumTaps = 1;
};

/// The state of all devices in this frame. Axes are told by content/Settings/Input.xml; a name that nobody knows reads 0
namespace Input
{
	class Axis														///< Looked up once: static const Input::Axis cUse("Use");
	{
	public:
		explicit	Axis(std::string_view inName);
		int			m_Index;
	};
	float			Get(Axis inAxis);									///< Smoothed
	float			GetRaw(Axis inAxis);
	void			ResetAxes();										///< All read 0 until they are pushed anew

	class Key														///< Looked up once: static const Input::Key cCrouch("C");
	{
	public:
		explicit	Key(std::string_view inName);						///< "C", "Space", "Left Shift", "Mouse 1", "Pad A"
		int			m_Index;
	};
	bool			IsHeld(Key inKey);
	bool			IsPressed(Key inKey);								///< Went down in this frame
	bool			IsReleased(Key inKey);
	bool			IsAnyHeld();										///< Key, button or touch
	bool			IsAnyPressed();
	std::vector<std::string> GetBusyKeys();								///< Names of those that are held or were let go in this frame, always in the same order

	const std::vector<Touch> &GetTouches();								///< In the order in which they began. While the cursor is free the mouse is one
	bool			HasTouchScreen();
	EDevice			GetDeviceInUse();									///< The one that was used last
	const std::vector<std::string> &GetPads();							///< Names of connected gamepads
	Vec2			GetMouseDelta();									///< While the cursor is locked
	bool			GetCursor(Vec2 &outPixels);							///< From the lower left; false while it is locked or points elsewhere
	float			GetWheel();
	void			LockCursor(bool inLock);
	bool			IsCursorLocked();

	/// For scripts and tests: the same as if a device had done it, from the next frame on. What is held stays until it is let go.
	/// From the first call on, until the world restarts, the real devices don't count
	namespace Play
	{
		bool		Hold(std::string_view inAxisOrKey, float inValue);	///< An axis by the first key or stick that moves it. 0 lets go. False, and an error in the log, when nothing has this name
		void		SetTouch(int inFinger, const Vec2 &inPosition, bool inIsDown);
		void		MoveMouse(const Vec2 &inBy);						///< In pixels, up is positive. Nothing while the cursor is free
		void		PointMouse(const Vec2 &inPixels);					///< While the cursor is free; without pressing
		void		ConnectPad(std::string_view inName, bool inIsConnected = true);
		void		LetGo();											///< Of everything
	}
}
