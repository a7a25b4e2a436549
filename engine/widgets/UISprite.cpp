#include "engine/widgets/UISprite.h"

COMPONENT(UISprite);
COMPONENT(UISlicedSprite);

Vec2 UISprite::GetNaturalSize() const
{
	const UIAtlas::Sprite *const sprite = GetSprite();
	return sprite != nullptr? sprite->m_Size : Vec2();
}

void UISprite::Draw(UIGeometry &ioGeometry) const
{
	const UIAtlas::Sprite *const sprite = GetSprite();
	if (sprite == nullptr || m_Fill <= 0) return;
	if (m_Fill < 1 && m_FillTo >= EFill::Clockwise) DrawRound(ioGeometry, *sprite);
	else AddFilled(ioGeometry, { }, { 1, 1 }, sprite->m_Min, sprite->m_Max);
}

void UISprite::AddFilled(UIGeometry &ioGeometry, const Vec2 &inMin, const Vec2 &inMax, const Vec2 &inPictureMin, const Vec2 &inPictureMax) const
{
	const float fill = Clamp01(m_Fill);
	const Vec2 from{ m_FillTo == EFill::Left? 1 - fill : 0, m_FillTo == EFill::Up? 1 - fill : 0 },
		to{ m_FillTo == EFill::Right? fill : 1, m_FillTo == EFill::Down? fill : 1 };
	const Vec2 min{ std::max(inMin.x, from.x), std::max(inMin.y, from.y) }, max{ std::min(inMax.x, to.x), std::min(inMax.y, to.y) };
	if (min.x >= max.x || min.y >= max.y) return;
	auto at = [&](const Vec2 &inPlace)
	{
		const Vec2 part = inPlace - inMin, size = inMax - inMin;
		return inPictureMin + (inPictureMax - inPictureMin) * Vec2{ part.x / size.x, part.y / size.y };
	};
	ioGeometry.AddPicture(min, max, at(min), at(max));
}

void UISprite::DrawRound(UIGeometry &ioGeometry, const UIAtlas::Sprite &inSprite) const
{
	// Points on the border of a unit square, clockwise from the middle of its top, one for each eighth of a turn
	static constexpr Vec2 cBorder[9] = { { 0.5f, 0 }, { 1, 0 }, { 1, 0.5f }, { 1, 1 }, { 0.5f, 1 }, { 0, 1 }, { 0, 0.5f }, { 0, 0 }, { 0.5f, 0 } };
	static constexpr Vec2 cMiddle{ 0.5f, 0.5f };
	auto along = [](float inEighths)
	{
		const int whole = std::min(int(inEighths), 7);
		const float slope = std::tan((inEighths - float(whole)) * cPi / 4), rest = std::tan((1 - (inEighths - float(whole))) * cPi / 4);
		return cBorder[whole] + (cBorder[whole + 1] - cBorder[whole]) * (whole % 2 == 0? slope : 1 - rest);
	};
	const float end = m_Fill * 8;
	for (float from = 0; from < end; from += 2)
	{
		const Vec2 corners[4] = { cMiddle, along(from), along(std::min(from + 1, end)), along(std::min(from + 2, end)) };
		Vec2 places[4], pictures[4];
		for (int i = 0; i < 4; ++i)
		{
			places[i] = m_FillTo == EFill::Clockwise? corners[i] : Vec2{ 1 - corners[i].x, corners[i].y };
			pictures[i] = inSprite.m_Min + (inSprite.m_Max - inSprite.m_Min) * places[i];
		}
		ioGeometry.AddQuad(places, pictures);
	}
}

void UISlicedSprite::Draw(UIGeometry &ioGeometry) const
{
	const UIAtlas::Sprite *const sprite = GetSprite();
	const Vec3 scale = GetObject().GetLocalScale();
	if (sprite == nullptr || scale.x == 0 || scale.y == 0) return;
	float xs[4] = { 0, sprite->m_BorderMin.x * m_BorderScale / std::abs(scale.x), 1 - sprite->m_BorderMax.x * m_BorderScale / std::abs(scale.x), 1 };
	float ys[4] = { 0, sprite->m_BorderMin.y * m_BorderScale / std::abs(scale.y), 1 - sprite->m_BorderMax.y * m_BorderScale / std::abs(scale.y), 1 };
	for (float *cuts : { xs, ys })
		if (cuts[1] > cuts[2]) cuts[1] = cuts[2] = cuts[1] / (cuts[1] + 1 - cuts[2]);			// The sprite is too small for both borders
	const Vec2 perPixel = { (sprite->m_Max.x - sprite->m_Min.x) / sprite->m_Size.x, (sprite->m_Max.y - sprite->m_Min.y) / sprite->m_Size.y };
	const float us[4] = { sprite->m_Min.x, sprite->m_Min.x + sprite->m_BorderMin.x * perPixel.x, sprite->m_Max.x - sprite->m_BorderMax.x * perPixel.x,
		sprite->m_Max.x };
	const float vs[4] = { sprite->m_Min.y, sprite->m_Min.y + sprite->m_BorderMin.y * perPixel.y, sprite->m_Max.y - sprite->m_BorderMax.y * perPixel.y,
		sprite->m_Max.y };
	for (int y = 0; y < 3; ++y)
		for (int x = 0; x < 3; ++x) AddFilled(ioGeometry, { xs[x], ys[y] }, { xs[x + 1], ys[y + 1] }, { us[x], vs[y] }, { us[x + 1], vs[y + 1] });
}
