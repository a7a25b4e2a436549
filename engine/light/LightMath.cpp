#include "engine/light/LightMath.h"
#include <cstring>

uint32_t PackLight(const Vec3 &inLight) { return Color{ std::sqrt(inLight.x / 4), std::sqrt(inLight.y / 4), std::sqrt(inLight.z / 4), 1 }.Pack(); }

Vec3 GetOnBall(int inPoint, int inCount)
{
	const float height = 1 - 2 * (float(inPoint) + 0.5f) / float(inCount);
	const float around = 2 * cPi * GetGolden(inPoint);
	const float radius = std::sqrt(std::max(0.0f, 1 - height * height));
	return { radius * std::cos(around), height, radius * std::sin(around) };
}

void Mix(uint64_t &ioMark, const void *inBytes, size_t inSize)
{
	const char *at = static_cast<const char *>(inBytes);
	auto mix = [&](size_t inWidth)
	{
		uint64_t word = 0;
		std::memcpy(&word, at, inWidth);
		ioMark = (ioMark ^ word) * 0x9E3779B97F4A7C15ull;
		ioMark ^= ioMark >> 29;
	};
	for (; inSize >= 8; inSize -= 8, at += 8) mix(8);
	if (inSize > 0) mix(inSize);
}

void GetAxes(const Vec3 &inNormal, Vec3 &outRight, Vec3 &outUp)
{
	outRight = inNormal.Cross(std::abs(inNormal.y) > 0.9f? cRight : cUp).GetNormalized();
	outUp = inNormal.Cross(outRight);
}
