#pragma once
#include "engine/core/Math.h"
#include "engine/core/Resource.h"

class Material;
class Texture;

/// The window and all that concerns the whole picture. Without a display everything here still answers
namespace Picture
{
	bool			Open(int inWidth, int inHeight, const char *inTitle, bool inIsHidden = false);	///< False, and one line in the log, when there is no display. A hidden one draws only what is saved
	void			Close();
	bool			IsOpen();
	void			SetSkipsFrames(bool inSkips);							///< Frames aren't drawn meanwhile, as in a hidden window. For runs that draw now and then
	int				GetWidth();												///< Of the window in pixels; 1280 x 720 without one
	int				GetHeight();
	void			SetSize(int inWidth, int inHeight);						///< Without a window: what the two above answer
	void			Capture(Texture &outPicture);							///< The last picture drawn. Only while it is open
	bool			Save(const std::string &inFile);						///< The last picture drawn, as JPEG or PNG
	int				CountDrawCalls();										///< That all cameras would need as they stand now. Nothing is drawn
	bool			IsSoftware();											///< No graphics card: effects start at their lowest

	void			SetQuality(int inLevel);								///< 0 lowest
	void			SetMaxQuality(int inLevel);								///< Limits the one that is chosen by itself
	int				GetQuality();
	void			SetShadows(bool inAreOn);								///< Below figures
	bool			HasShadows();
	void			SetMaxShaderLevel(int inLevel);							///< 200, 400, 600 or 1000
	int				GetMaxShaderLevel();
	void			SetAmbient(const Color &inColor);
	Color			GetAmbient();
	void			SetFog(const Color &inColor, float inDensity);			///< 0: clear air; at 0.05 things fade out within 30 m
	Color			GetFog();
	float			GetFogDensity();

	struct LightMap { Res<Texture> m_Color, m_Direction; };
	std::vector<LightMap> &GetLightMaps();									///< Renderers name them by place
}
