#include "engine/widgets/UITexture.h"

COMPONENT(UITexture);

Vec2 UITexture::GetNaturalSize() const { return m_Texture? Vec2{ float(m_Texture->GetWidth()), float(m_Texture->GetHeight()) } * m_Part : Vec2(); }

void UITexture::Draw(UIGeometry &ioGeometry) const
{
	if (m_Texture) ioGeometry.AddPicture({ }, { 1, 1 }, { m_Corner.x, 1 - m_Corner.y - m_Part.y }, { m_Corner.x + m_Part.x, 1 - m_Corner.y });
}
