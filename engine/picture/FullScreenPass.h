#pragma once
#include "engine/picture/Device.h"

/// Draws a material over a whole texture, or over the window
struct FullScreenPass
{
	void				Draw(const PixelBox *inClip = nullptr) const;			///< If inClip is given, only this part of the target changes

	Res<Material>		m_Material;
	Res<RenderTexture>	m_Target;											///< Null: the window

	static FullScreenPass MakeCopy(const Res<RenderTexture> &inFrom, const Res<RenderTexture> &inTo);
	/// "_Pixels": the main texture once more. It is read without filtering, unless SetWorldPart makes it smaller
	static const MaterialValue cPixels;
};
