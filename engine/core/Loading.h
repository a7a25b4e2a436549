#pragma once
#include <functional>

/// Keeps a window alive while a scene is loaded, which can take much longer than a frame. For the main thread only
namespace Loading
{
	/// What the player sees meanwhile
	class Screen
	{
	public:
		virtual			~Screen() = default;
		virtual void	Begin() = 0;										///< The old scene still stands
		virtual void	Show(double inSeconds, float inProgress) = 0;		///< Since the load began; 0 to 1, or below 0 while nobody knows
	};

	void				SetScreen(Screen *inScreen);						///< Null: loads show nothing
	void				Begin();
	void				End();
	bool				IsUnderWay();
	bool				HasShownScreen();									///< In the load that is under way
	void				Pulse();											///< Long work calls it often; the screen is shown when that is due

	/// Runs the work on another thread, and pulses until it is done
	void				WaitFor(const std::function<void ()> &inWork, const std::function<float ()> &inGetProgress = nullptr);
}
