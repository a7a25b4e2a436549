#pragma once
#include "engine/core/Math.h"

// Functions that several parts of the bake of light use

inline float		GetBrightness(const Vec3 &inLight)						{ return inLight.Dot({ 0.3f, 0.59f, 0.11f }); }
inline float		GetFraction(float inValue)								{ return inValue - std::floor(inValue); }
/// The first numbers of this sequence are spread evenly from 0 to 1, however many are taken
inline float		GetGolden(int inNumber)									{ return GetFraction(float(inNumber) * 0.61803399f); }
inline Vec3			UnpackColor(uint32_t inPixel)	{ return Vec3{ float(inPixel & 255), float(inPixel >> 8 & 255), float(inPixel >> 16 & 255) } / 255; }
/// Packs light as light maps and mirrors hold it: as the square root of a quarter of the light
uint32_t			PackLight(const Vec3 &inLight);
Vec3				GetOnBall(int inPoint, int inCount);			///< Returns one of inCount points that are spread evenly over a sphere of radius 1
void				Mix(uint64_t &ioMark, const void *inBytes, size_t inSize);	///< Adds bytes to a mark, which is a hash
void				GetAxes(const Vec3 &inNormal, Vec3 &outRight, Vec3 &outUp);	///< Gives two axes that are perpendicular to the normal and to each other
