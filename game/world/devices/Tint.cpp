#include "game/world/devices/Tint.h"

COMPONENT(Tinted);

void SetTint(Renderer &ioRenderer, const Color &inColor)
{
	const int numParts = std::max(int(ioRenderer.m_Materials.size()), 1);
	for (int part = 0; part < numParts; ++part) ioRenderer.GetOwnMaterial(part).SetColor(Material::cColor, inColor);
}

Tween TintTo(Renderer &ioRenderer, const Color &inColor, float inSeconds, const TweenOptions &inOptions)
{
	const auto get = [&ioRenderer]() { return ioRenderer.GetOwnMaterial().GetColor(Material::cColor); };
	const auto set = [&ioRenderer](const Color &inBetween) { SetTint(ioRenderer, inBetween); };
	return ValueTo(ioRenderer, get, set, inColor, inSeconds, inOptions);
}
