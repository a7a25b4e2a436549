#include <gtest/gtest.h>

int main(int inNum, char **inTexts)
{
	testing::InitGoogleTest(&inNum, inTexts);
	return RUN_ALL_TESTS();
}
