#pragma once

class Texture;

/// The system's window around the picture
namespace SystemWindow
{
	inline constexpr int cMinWidth = 640, cMinHeight = 400;					///< The player can't draw it smaller

	unsigned long		Open(int inWidth, int inHeight, const char *inTitle, bool inIsHidden);	///< Gives the system's handle; throws where there is no display
	void				Close();
	void				SetIcon(const Texture &inIcon);						///< Its pixels must be decoded
	void				GetSize(int &outWidth, int &outHeight);				///< The present size, as the player has set it
	void				GetWindowedSize(int &outWidth, int &outHeight);		///< The size outside of full screen, to which the window will return
	bool				IsFullScreen();
	void				SetFullScreen(bool inIsFullScreen);
}
