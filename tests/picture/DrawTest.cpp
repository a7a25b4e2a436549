#include "engine/core/Text.h"
#include "engine/picture/Batch.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Light.h"
#include "engine/picture/Picture.h"
#include "engine/picture/Renderer.h"
#include "tests/WorldTest.h"
#include <cstdlib>
#include <filesystem>

/// Draws real pictures and looks at their pixels; skipped only where there is no display. PICTURES=folder keeps them
struct DrawTest : WorldTest
{
	static constexpr int cWidth = 320, cHeight = 180;

	static void SetUpTestSuite()		{ if (std::getenv("DISPLAY") != nullptr) Picture::Open(cWidth, cHeight, "Test", true); }
	static void TearDownTestSuite()		{ Picture::Close(); }

	void SetUp() override
	{
		WorldTest::SetUp();
		if (std::getenv("DISPLAY") == nullptr) GTEST_SKIP() << "no display";
		ASSERT_TRUE(Picture::IsOpen());
	}

	/// The picture as it is now, after one more frame
	Texture &Draw()
	{
		World::Frame(0);
		const std::string name = testing::UnitTest::GetInstance()->current_test_info()->name(), file = Text(m_Folder, "/", name, ".png");
		EXPECT_TRUE(Picture::Save(file));
		m_Picture.Load(file);
		if (const char *folder = std::getenv("PICTURES")) std::filesystem::copy_file(file, Text(folder, "/", name, ++m_NumPictures, ".png"), std::filesystem::copy_options::overwrite_existing);
		return m_Picture;
	}

	/// In parts of the picture from the upper left: "red", "black", or the numbers when it is no plain colour
	std::string At(float inX, float inY) const
	{
		static const std::pair<uint32_t, const char *> cNames[] = { { 0x0000FF, "red" }, { 0x00FF00, "green" }, { 0xFF0000, "blue" }, { 0x000000, "black" }, { 0xFFFFFF, "white" }, { 0x00FFFF, "yellow" }, { 0xFF00FF, "magenta" } };
		const uint32_t pixel = m_Picture.m_Pixels[size_t(inY * cHeight) * cWidth + size_t(inX * cWidth)];
		for (const auto &[color, name] : cNames)
		{
			bool isNear = true;
			for (int shift = 0; shift < 24; shift += 8) isNear = isNear && std::abs(int(pixel >> shift & 255) - int(color >> shift & 255)) < 12;
			if (isNear) return name;
		}
		return Text(pixel & 255, " ", pixel >> 8 & 255, " ", pixel >> 16 & 255);
	}

	Texture m_Picture;
	int m_NumPictures = 0;
};

/// Colours as they are, whatever the light
static Res<Material> Plain(const Color &inColor, EBlend inBlend = EBlend::Solid)
{
	const Res<Material> material = new Material;
	material->SetShader(Resources::Load<Shader>("Shaders/Unlit"));
	material->SetColor(Material::cColor, inColor);
	material->m_Blend = inBlend;
	return material;
}

static Renderer &AddShape(const char *inShape, const Vec3 &inAt, const Res<Material> &inMaterial, int inLayer = 0)
{
	SceneObject &object = World::Create(inShape);
	object.SetPosition(inAt);
	object.SetLayer(inLayer);
	MeshRenderer &renderer = object.Add<MeshRenderer>();
	renderer.SetMesh(Resources::Load<Mesh>(std::string("Shapes/") + inShape));
	renderer.SetMaterial(inMaterial);
	return renderer;
}

static const Color cWhite;
static const std::string cCamera = "<object name='Camera' tag='MainCamera'><Camera m_Sky='0 0 0 1' m_FieldOfView='90'/></object>\n";

/// Four colours in a picture stand where a reader expects them, on a quad, on the front of a box, and in a texture drawn by a camera
TEST_F(DrawTest, SignsCanBeRead)
{
	Scene(cCamera);
	const Res<Texture> sign = new Texture;
	sign->SetSize(2, 2);
	sign->m_HasMips = false;
	sign->m_Wrap = EWrap::Clamp;
	sign->m_Pixels = { 0xFF0000FF, 0xFF00FF00, 0xFFFF0000, 0xFFFFFFFF };				// Red, green; blue, white
	const Res<Material> material = Plain(cWhite);
	material->SetTexture(Material::cMainTexture, sign);
	auto read = [this](float inX) { return At(inX - 0.04f, 0.42f) + " " + At(inX + 0.04f, 0.42f) + " " + At(inX - 0.04f, 0.58f) + " " + At(inX + 0.04f, 0.58f); };

	AddShape("Quad", { 0, 0, 2 }, material);
	AddShape("Box", { 2, 0, 2.5f }, material);
	Draw();
	EXPECT_EQ(read(0.5f), "red green blue white");
	EXPECT_EQ(read(0.5f + 2 / 4.0f * 9 / 16), "red green blue white");
}

TEST_F(DrawTest, LightAndShapes)
{
	Scene(cCamera + "<object at='0 0 4' turn='30 30 0'><MeshRenderer m_Mesh='Shapes/Box' m_Materials='Materials/Default'/></object>"
		"<object at='2 0 4' turn='30 30 0'><MeshRenderer m_Mesh='Shapes/Cylinder'/></object>"
		"<object at='-2 0 4' turn='30 60 0'><MeshRenderer m_Mesh='Shapes/Ramp'/></object>"
		"<object at='0 1.5 4' turn='30 60 0'><MeshRenderer m_Mesh='Shapes/Sphere'/></object>"
		"<object at='2 2 1'><Light/></object>");
	Draw();
	EXPECT_NE(At(0.5f, 0.5f), "black");
}
