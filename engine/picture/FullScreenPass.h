#pragma once
#include "engine/picture/Device.h"

/// Draws a material over a whole texture, or over the window
struct FullScreenPass
{
	void				Draw(const PixelBox *inClip = nullptr) const;			///< With a clip, only that part of the target changes

	Res<Material>		m_Material;
	Res<RenderTexture>	m_Target;											///< Null: the window

	static FullScreenPass MakeCopy(const Res<RenderTexture> &inFrom, const Res<RenderTexture> &inTo);
	static const MaterialValue cPixels;										///< "_Pixels": the main texture once more, but unfiltered
};
