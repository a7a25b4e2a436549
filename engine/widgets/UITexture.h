#pragma once
#include "engine/picture/Texture.h"
#include "engine/widgets/UIWidget.h"

/// Shows a texture, or a part of it
class UITexture : public UIWidget
{
public:
	FIELD(Res<Texture>, m_Texture);
	FIELD(Vec2, m_Corner);													///< Lower left corner of the visible part of the texture, from 0 to 1
	FIELD(Vec2, m_Part, 1, 1);												///< Width and height of the visible part of the texture, from 0 to 1

	Vec2				GetNaturalSize() const override;

private:
	void				Draw(UIGeometry &ioGeometry) const override;
	Texture *			GetTexture() const override							{ return m_Texture.Get(); }
	bool				HasChanged() override								{ return m_Seen.Differs(m_Texture, m_Corner, m_Part); }

	UIMemory<Res<Texture>, Vec2, Vec2> m_Seen;
};
