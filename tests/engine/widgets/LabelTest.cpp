#include "engine/widgets/UILabel.h"
#include "tests/engine/widgets/WidgetsTest.h"

struct LabelTest : WidgetsTest
{
	/// Makes a label. Its size is known at once, before any frame and without a display
	static UILabel &	New(const std::string &inText, int inLineWidth = 0)
	{
		SceneObject &object = World::Create("Label");
		object.SetLocalScale({ 20, 20, 1 });
		UILabel &label = object.Add<UILabel>();
		label.m_Text = inText;
		label.m_LineWidth = inLineWidth;
		return label;
	}
	static float		GetWidth(const std::string &inText)						{ return New(inText).GetRelativeSize().x; }
};

TEST_F(LabelTest, MarksAreRemovedAndLongLinesAreBroken)
{
	struct { const char *m_Text; int m_LineWidth; const char *m_Shown; } const cases[] =
	{
		{ "REVIVE [FFCC00](2G)[-]!",			0,		"REVIVE (2G)!" },
		{ "[fa4646]x",							0,		"x" },
		{ "[-][-]a[-]",							0,		"a" },
		{ "[ 12345] [-12345] [0x1234]",			0,		"[ 12345] [-12345] [0x1234]" },
		{ "New\n[Damage] [12345] [1234567]",	0,		"New\n[Damage] [12345] [1234567]" },
		{ "a\n\nb",								0,		"a\n\nb" },
		{ "the quick brown fox",				100,	"the quick\nbrown fox" },
		{ "the quick brown fox",				1000,	"the quick brown fox" },
		{ "[FF0000]the quick[-] brown fox",		100,	"the quick\nbrown fox" },
		{ "supercalifragilistic",				100,	"supercalifra\ngilistic" },
		{ "",									100,	"" },
		{ "\xC3\xBC\xE2\x82\xAC",				0,		"\xC3\xBC\xE2\x82\xAC" },
		{ "a\xFF\xC3",							0,		"a\xEF\xBF\xBD\xEF\xBF\xBD" },
	};
	for (const auto &c : cases) EXPECT_EQ(New(c.m_Text, c.m_LineWidth).GetPlainText(), c.m_Shown) << c.m_Text;
}

TEST_F(LabelTest, EvenLinesLeaveNoWordAlone)
{
	UILabel &label = New("We hope you enjoyed your stay", 220);
	EXPECT_EQ(label.GetPlainText(), "We hope you enjoyed your\nstay");
	label.m_IsEven = true;
	EXPECT_EQ(label.GetPlainText(), "We hope you\nenjoyed your stay");
}

TEST_F(LabelTest, ALabelsSizeIsCountedInLines)
{
	EXPECT_EQ(New("a\nb\nc").GetRelativeSize().y, 3);
	EXPECT_FLOAT_EQ(GetWidth("ab"), GetWidth("a") + GetWidth("b"));
	EXPECT_FLOAT_EQ(GetWidth("abc\na"), GetWidth("abc")) << "the width isn't that of the longest line";
	EXPECT_NEAR(GetWidth("H"), 0.65f, 0.05f);

	UILabel &label = New("HHHH");
	label.m_Pivot = EPivot::Right;
	EXPECT_NEAR(label.GetBounds().m_Min.x, -4 * GetWidth("H"), 1e-5);
	EXPECT_EQ(label.GetBounds().m_Max.x, 0);
	label.m_Text = "H";
	EXPECT_NEAR(label.GetBounds().m_Min.x, -GetWidth("H"), 1e-5) << "the size doesn't follow the text";
}

TEST_F(LabelTest, AMissingFontShowsBoxesAndIsLoggedOnce)
{
	Scene(R"(<object name="A" scale="20 20 1"><UILabel m_Text="ab" m_Font="Interface/Fonts/Gone"/></object><object name="B"><UILabel m_Font="Interface/Fonts/Gone"/></object>)");
	EXPECT_EQ(TakeErrors(), std::vector<std::string>{ "Scenes/Test.xml:2: /A UILabel: no UIFont \"Interface/Fonts/Gone\"" });
	EXPECT_FLOAT_EQ(World::Find("A")->Get<UILabel>()->GetRelativeSize().x, 1.2f);
}

/// Returns the luminance of a colour for people who can't see red
static float GetLuminance(const Color &inColor)
{
	const auto toLight = [](float inPart) { return inPart <= 0.04045f? inPart / 12.92f : std::pow((inPart + 0.055f) / 1.055f, 2.4f); };
	const float r = toLight(inColor.r), g = toLight(inColor.g), b = toLight(inColor.b);
	return 0.2126f * (0.152f * r + 1.053f * g - 0.205f * b) + 0.7152f * (0.115f * r + 0.786f * g + 0.099f * b) + 0.0722f * (1.052f * b - 0.048f * g);
}

TEST_F(LabelTest, RedCanBeReadWithoutSeeingRed)
{
	static constexpr Color cPlate{ 11 / 255.0f, 24 / 255.0f, 30 / 255.0f, 1 };
	for (const Color &red : { Color{ 1, 0, 0, 1 }, { 1, 59 / 255.0f, 43 / 255.0f, 1 }, { 250 / 255.0f, 70 / 255.0f, 70 / 255.0f, 1 } })
		EXPECT_GE((GetLuminance(UILabel::GetReadable(red)) + 0.05f) / (GetLuminance(cPlate) + 0.05f), 4.5f) << red.g;
	static constexpr Color cAmber{ 1, 166 / 255.0f, 43 / 255.0f, 1 };
	EXPECT_EQ(UILabel::GetReadable(cAmber), cAmber);
}
