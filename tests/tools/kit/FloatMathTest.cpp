#include <cmath>
#include <gtest/gtest.h>

TEST(FloatMathTest, TheLastDigitIsTheSameOnEverySystem)
{
	for (float x = 0.001f; x < 1; x += 0.001f)
	{
		EXPECT_EQ(std::acos(x), float(std::acos(double(x)))) << x;
		EXPECT_EQ(std::asin(x), float(std::asin(double(x)))) << x;
		EXPECT_EQ(std::atan2(x, 0.7f), float(std::atan2(double(x), double(0.7f)))) << x;
		EXPECT_EQ(std::tan(x), float(std::tan(double(x)))) << x;
	}
}
