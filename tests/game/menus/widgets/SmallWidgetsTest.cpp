#include "engine/input/Input.h"
#include "engine/picture/Material.h"
#include "engine/picture/Renderer.h"
#include "game/menus/widgets/DisplayAllButtonState.h"
#include "tests/game/menus/FrontEnd.h"

struct SmallWidgetsTest : FrontEnd { };

TEST_F(SmallWidgetsTest, AnAnimatedSpritePlaysItsCellsRowByRowAndRepeats)
{
	Scene(R"(<object><MeshRenderer m_Mesh="Shapes/Quad" m_Materials="Materials/Default"/><AnimatedSprite colCount="2" totalCells="3"/></object>)");
	Run(0.04);
	for (const Vec2 &offset : { Vec2{ 0, 0.75f }, { 0.5f, 0.75f }, { 0, 0.5f }, { 0, 0.75f } })
	{
		EXPECT_EQ(World::FindFirst<Renderer>()->GetOwnMaterial().GetColor(Material::cMainTexturePlace), (Color{ 0.5f, 0.25f, offset.x, offset.y }));
		Run(0.1);
	}
}

TEST_F(SmallWidgetsTest, LabelsGetTheirHintOrOverride)
{
	Scene(R"(<object name="Hint"><UILabel/><HintSystem m_Hints="One.\nTwo." m_HintLabel="."/></object>
		<object name="Other"><UILabel m_Text="Click"/><AndroidLabelOverride m_TextToChange="Tap"/></object>)");
	EXPECT_EQ(GetText("Hint"), "One.\nTwo.");
	EXPECT_EQ(GetText("Other"), "Tap");
}

TEST_F(SmallWidgetsTest, TheInputListShowsPushedKeysAndSticks)
{
	Scene("");
	Input::Play::Hold("Q", 1);
	Run(0.02);
	EXPECT_EQ(DisplayAllButtonState::GetLines(), (std::vector<std::string>{ "anyKey: True|anyKeyDown: True|", "Q: True|True|False|" }));
	Input::Play::Hold("JA3+", 1);
	Run(0.02);
	EXPECT_EQ(DisplayAllButtonState::GetLines().back(), "JA3: 1 | -1");
}
