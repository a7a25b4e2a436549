#pragma once

/// The system's window around the picture
namespace SystemWindow
{
	unsigned long		Open(int inWidth, int inHeight, const char *inTitle, bool inIsHidden);	///< Gives the system's handle; throws where there is no display
	void				Close();
	void				GetSize(int &outWidth, int &outHeight);				///< As the player has drawn it
}
