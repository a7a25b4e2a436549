#pragma once
#include "engine/core/Math.h"
#include "engine/picture/Material.h"

/// Immediate GUI, for use inside OnGui: it draws over the finished picture, in pixels from the upper left, and does nothing without a display
namespace Gui
{
	void			Rectangle(const Vec2 &inAt, const Vec2 &inSize, const Color &inColor);
	void			Picture(const Vec2 &inAt, const Vec2 &inSize, const Res<Texture> &inTexture, const Color &inColor = { });
	void			Label(const Vec2 &inAt, std::string_view inText, const Color &inColor = { }, float inHeight = 18);
	float			GetWidth(std::string_view inLine, float inHeight);	///< Width of a label's line in pixels

	/// What widgets are drawn with: letters, and this picture if there is any
	Res<Material>	MakeMaterial(const Res<Texture> &inTexture);

	// ---- Called by Picture only
	void			MakePrograms();										///< Those that widgets may need to be drawn into the present target
	void			Draw();
	void			Clear();
}
