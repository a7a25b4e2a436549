#include "engine/picture/Texture.h"
#include "tests/support/WorldTest.h"
#include "tools/kit/Workshop.h"

using IconTest = WorldTest;

TEST_F(IconTest, ShowsTheNearestFacesOfTheWholeModel)
{
	Write("Gun.model", "<model bevel='0'><box size='0.1 0.1 1'/><node name='Grip' at='0 -0.2 -0.4'><box size='0.1 0.4 0.1'/></node></model>");
	Write("Icons/Gun.icon", "<icon model='Gun' size='64 32' margin='0'/>");
	EXPECT_EQ(Workshop(m_Folder, m_Folder + "/made").Run().m_NumBad, 0);
	Texture icon;
	icon.Decode(Resources::ReadFile(m_Folder + "/made/Icons/Gun.png"));
	auto isFull = [&](int inX, int inY) { return icon.m_Pixels[size_t(inY * 64 + inX)] >> 24 == 255; };
	EXPECT_EQ(icon.GetWidth(), 64);
	EXPECT_EQ(icon.GetHeight(), 32);
	EXPECT_TRUE(isFull(32, 3)) << "the barrel isn't at the top";
	EXPECT_TRUE(isFull(6, 25)) << "the grip isn't below the barrel's left end";
	EXPECT_FALSE(isFull(50, 25)) << "something is below the barrel's right end";
}
