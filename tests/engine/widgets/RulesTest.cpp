#include "engine/harness/Rehearsal.h"
#include "tests/engine/widgets/WidgetsTest.h"

// What the game relies on, played with fingers, keys and frames on a screen of 1280 x 720.
// A touch at 0.5 0.5 is the middle; 0.1 is 128 pixels sideways and 72 upwards

struct WidgetRule
{
	const char *		m_Name;
	const char *		m_Objects;
	const char *		m_Script;
};

static const WidgetRule cRules[] =
{
	{ "a click goes to every component of the pressed object, which is selected by then", R"(
		<object name="A"><UICollider m_Size="200 100"/><UIButton m_OnClick="../Page.OnSent"/><WidgetEar/><WidgetEar/></object>
		<object name="Page"><WidgetEar/></object>)", R"(
		touch 0.52 0.48
		expect WidgetEar.sHeard = "press, press, release, release, sent by A, click on A, click on A")" },

	{ "a release goes to the widget that was pressed, and is no click outside of it", R"(
		<object name="A"><UICollider m_Size="200 100"/><WidgetEar/></object>
		<object name="B" at="256 0 0"><UICollider m_Size="200 100"/><WidgetClickEar/></object>)", R"(
		drag 0.5 0.5 to 0.7 0.5 in 0.02
		expect WidgetEar.sHeard = "press, drag 256 0, release"
		expect B WidgetClickEar.m_NumClicks = 0)" },

	{ "a finger may slip on a button", R"(
		<object name="A"><UICollider m_Size="400 100"/><WidgetClickEar/></object>)", R"(
		drag 0.4 0.5 to 0.6 0.5
		expect A WidgetClickEar.m_NumClicks = 1)" },

	{ "a touch between two small buttons presses the nearer, whichever is drawn first", R"(
		<object name="A" at="-20 0 0"><UICollider m_Size="30 30"/><UIButton/><WidgetClickEar/></object>
		<object name="B" at="20 0 0"><UICollider m_Size="30 30"/><UIButton/><WidgetClickEar/></object>)", R"(
		touch 0.498 0.5
		expect A WidgetClickEar.m_NumClicks = 1
		touch 0.502 0.5
		expect B WidgetClickEar.m_NumClicks = 1
		expect A WidgetClickEar.m_NumClicks = 1)" },

	{ "a disabled button gets no click", R"(
		<object name="A"><UICollider m_Size="200 100"/><UIButton enabled="false"/><WidgetClickEar/></object>)", R"(
		touch 0.5 0.5
		expect A WidgetClickEar.m_NumClicks = 0)" },

	{ "a check box reports changes by a finger, not by code; a disabled one leaves clicks to other components", R"(
		<object name="A"><UICollider m_Size="200 100"/><UICheckBox m_Mark="./Mark" m_OnChange="../Page.OnTick"/><WidgetClickEar/><object name="Mark"><UISprite/></object></object>
		<object name="B" at="0 200 0"><UICollider m_Size="200 100"/><UICheckBox enabled="false" m_OnChange="../Page.OnTick"/><WidgetClickEar/></object>
		<object name="Page"><WidgetEar/></object>)", R"(
		set A UICheckBox.m_IsChecked = true
		wait 0.02
		click A
		click A
		click B
		expect WidgetEar.sHeard = "unticked, ticked"
		expect A WidgetClickEar.m_NumClicks = 2
		expect B WidgetClickEar.m_NumClicks = 1
		expect B UICheckBox.m_IsChecked = false)" },

	{ "a slider reports inside its setter, and only what has changed", R"(
		<object name="S"><UICollider m_Size="200 20"/><UISlider m_Value="0.5" m_OnChange="../Page.OnValue"/></object>
		<object name="Page"><WidgetEar/></object>)", R"(
		expect WidgetEar.sHeard = "value 0.5"
		call Page WidgetEar.Forget
		call S UISlider.SetValue 0.25
		expect WidgetEar.sHeard = "value 0.25"
		call S UISlider.SetValue 0.25
		call S UISlider.SetValue 7
		call S UISlider.Report
		expect WidgetEar.sHeard = "value 0.25, value 1, value 1")" },

	{ "a slider with steps follows the finger; its release is reported", R"(
		<object name="S"><UICollider m_Size="256 40"/><UISlider m_NumSteps="3" m_Thumb="./Thumb"/><WidgetEar/><object name="Thumb"/></object>)", R"(
		drag 0.4 0.5 to 0.52 0.5 in 0.1
		expect S UISlider.m_Value = 0.5
		expect Thumb at.x = 0
		drag 0.5 0.5 to 0.9 0.5 in 0.1
		expect S UISlider.m_Value = 1
		expect Thumb at.x = 128
		call S WidgetEar.Forget
		touch 0.4 0.5
		expect S UISlider.m_Value = 0
		expect WidgetEar.sHeard = "press, release, click on S")" },

	{ "keys push a slider from step to step", R"(
		<object name="S"><UICollider m_Size="256 40"/><UISlider m_NumSteps="3"/></object>)", R"(
		press Right
		press Right
		expect S UISlider.m_Value = 0.5
		press Right
		press Right
		expect S UISlider.m_Value = 1
		press Left
		expect S UISlider.m_Value = 0.5)" },

	{ "a touch between two large keys presses the nearer one", R"(
		<object name="A" at="-52 0 0"><UICollider m_Size="88 88"/><UIButton/><WidgetClickEar/></object>
		<object name="B" at="52 0 0"><UICollider m_Size="88 88"/><UIButton/><WidgetClickEar/></object>)", R"(
		touch 0.4977 0.5
		expect A WidgetClickEar.m_NumClicks = 1
		expect B WidgetClickEar.m_NumClicks = 0)" },

	{ "a thumb that is taken beside its middle stays under the finger", R"(
		<object name="S"><UICollider m_Size="256 40"/><UISlider m_Value="0.5" m_Thumb="./Thumb"/><object name="Thumb"><UICollider m_Size="40 40"/></object></object>)", R"(
		drag 0.51 0.5 to 0.56 0.5 in 0.1
		expect S UISlider.m_Value = 0.75
		drag 0.54 0.5 to 0.44 0.5 in 0.1
		expect S UISlider.m_Value = 0.25)" },

	{ "a drag in a list is no click; the list and its clip rectangle move in opposite directions", R"(
		<object name="List" at="30 0 0"><UIPanel m_IsClipped="true" m_ClipCenter="-30 0" m_ClipSize="256 100"/><UIDraggablePanel m_Momentum="0"/>
			<object name="A"><UICollider m_Size="200 100"/><WidgetClickEar/><object scale="200 100 1"><UISprite/></object></object>
			<object name="B" at="256 0 0"><UICollider m_Size="200 100"/><WidgetClickEar/><object scale="200 100 1"><UISprite/></object></object>
		</object>)", R"(
		drag 0.5 0.5 to 0.4 0.5 in 0.2
		expect A WidgetClickEar.m_NumClicks = 0
		expect List at.x < -80
		wait 1
		set List at = 0 0 0
		wait 0.02
		expect List UIPanel.m_ClipCenter = 0 0
		touch 0.7 0.5
		expect B WidgetClickEar.m_NumClicks = 0
		expect A WidgetClickEar.m_NumClicks = 0
		touch 0.5 0.5
		expect A WidgetClickEar.m_NumClicks = 1)" },

	{ "a finger that trembles on an entry of a list presses it; a finger that moves on scrolls", R"(
		<object name="List"><UIPanel m_IsClipped="true" m_ClipSize="200 100"/><UIDraggablePanel m_Momentum="0"/>
			<object name="A" at="100 0 0"><UICollider m_Size="400 100"/><WidgetClickEar/><object scale="400 100 1"><UISprite/></object></object>
		</object>)", R"(
		drag 0.5 0.5 to 0.506 0.506 in 0.1
		expect A WidgetClickEar.m_NumClicks = 1
		expect List at.x = 0
		drag 0.5 0.5 to 0.48 0.5 in 0.1
		expect A WidgetClickEar.m_NumClicks = 1
		expect List at.x < -10)" },

	{ "a flung list glides on and comes to rest; a finger stops it at once", R"(
		<object name="List"><UIPanel m_IsClipped="true" m_ClipSize="200 100"/><UIDraggablePanel/>
			<object at="5000 0 0" scale="10200 100 1"><UISprite/></object>
		</object>)", R"(
		drag 0.5 0.5 to 0.45 0.5 in 0.06
		wait 3
		expect List at.x < -200
		expect List at.x > -1000
		set List at = 0 0 0
		wait 0.02
		drag 0.5 0.5 to 0.45 0.5 in 0.06
		touch 0.5 0.5
		wait 3
		expect List at.x > -200
		expect List at.x < -50)" },

	{ "a list springs back into its bounds and ends exactly there", R"(
		<object name="List"><UIPanel m_IsClipped="true" m_ClipSize="200 100"/><UIDraggablePanel/>
			<object name="Item" at="100 0 0" scale="400 100 1"><UISprite/></object>
		</object>)", R"(
		drag 0.5 0.5 to 0.8 0.5 in 0.2
		expect List at.x > 0
		expect List at.x = 0 in 2
		expect List UIPanel.m_ClipCenter = 0 0)" },

	{ "a scroll bar's value reads back as it was written", R"(
		<object name="List"><UIPanel m_IsClipped="true" m_ClipSize="300 100"/><UIDraggablePanel m_Ways="0 1"/>
			<object name="Item" scale="300 733 1"><UISprite/></object>
		</object>
		<object name="Bar" at="200 0 0"><UICollider m_Size="20 100"/><UIScrollBar m_IsUpright="true" m_Panel="../List"/></object>)", R"(
		call Bar UIScrollBar.SetValue 0.3
		wait 0.1
		expect Bar UIScrollBar.m_Value = 0.3
		call Bar UIScrollBar.SetValue 1.5
		wait 0.1
		expect Bar UIScrollBar.m_Value >= 1
		expect List at.y = 316.5
		set List at = 0 0 0
		wait 0.02
		expect Bar UIScrollBar.m_Value = 0.5)" },

	{ "the thumb of a scroll bar is as long as the part of the list that shows", R"(
		<object name="List"><UIPanel m_IsClipped="true" m_ClipSize="300 100"/><UIDraggablePanel m_Ways="0 1"/>
			<object scale="300 100 1"><UISprite/></object>
			<object name="More" at="0 -100 0" scale="300 100 1"><UISprite/></object>
			<object name="Most" at="0 -250 0" scale="300 200 1"><UISprite/></object>
		</object>
		<object name="Bar" at="200 0 0"><UICollider m_Size="20 100"/><UIScrollBar m_IsUpright="true" m_Panel="../List" m_Length="./Thumb"/><object name="Thumb"/></object>)", R"(
		expect Thumb scale.y = 25
		set Most active = false
		wait 0.02
		expect Thumb scale.y = 50
		set More active = false
		wait 0.02
		expect Thumb scale.y = 100)" },

	{ "a slide takes real time, ends exactly on its target, and reports that in the same frame", R"(
		<object name="Page" at="300 0 0"><WidgetEar/></object>)", R"(
		call Page WidgetEar.SetSpeed 0.001
		call Page WidgetEar.SlideTo 1000
		wait 0.2
		expect Page at.x > 500
		call Page WidgetEar.SlideTo 0
		wait 0.2
		expect Page at.x > 0
		expect WidgetEar.sHeard = ""
		expect "" WidgetEar.sHeard = "arrived at 0" in 0.25
		expect Page at.x = 0)" },

	{ "a blocker without a picture makes a popup modal", R"(
		<object name="A" at="128 0 0"><UICollider m_Size="200 100"/><UIButton/><WidgetClickEar/></object>
		<object name="Popup"><UIPanel m_Order="1"/><UICollider m_Size="9999 9999"/>
			<object name="Yes" at="0 72 0"><UICollider m_Size="100 40"/><UIButton/><WidgetClickEar/></object>
		</object>
		<object name="B" at="-128 0 0"><UICollider m_Size="100 100"/><UIButton/><WidgetClickEar/></object>)", R"(
		touch 0.6 0.5
		touch 0.4 0.5
		expect A WidgetClickEar.m_NumClicks = 0
		expect B WidgetClickEar.m_NumClicks = 0
		click Yes
		press Right
		press Return
		expect Yes WidgetClickEar.m_NumClicks = 2
		set Popup active = false
		click A
		expect A WidgetClickEar.m_NumClicks = 1)" },

	{ "a widget that isn't drawn can't be touched", R"(
		<object name="A" at="0 0 -30"><UICollider m_Size="200 100"/><WidgetClickEar/></object>
		<object name="Off" at="0 100 0"><UIPanel enabled="false"/><object name="B"><UICollider m_Size="200 50"/><WidgetClickEar/></object></object>)", R"(
		touch 0.5 0.5
		touch 0.5 0.64
		expect A WidgetClickEar.m_NumClicks = 0
		expect B WidgetClickEar.m_NumClicks = 0)" },

	{ "keys and gamepads move the focus to the nearest widget in the pushed direction, press it, and push sliders", R"(
		<object name="A" at="-200 100 0"><UICollider m_Size="100 50"/><UIButton/><WidgetClickEar/></object>
		<object name="B" at="200 100 0"><UICollider m_Size="100 50"/><UIButton/><WidgetClickEar/></object>
		<object name="S" at="-150 0 0"><UICollider m_Size="200 20"/><UISlider m_Value="0.5"/><WidgetEar/></object>
		<object name="Back" at="0 -100 0"><UICollider m_Size="100 50"/><UIButton m_Axis="MenuBack"/><WidgetClickEar/></object>)", R"(
		press Right
		press Right
		press Return
		expect B WidgetClickEar.m_NumClicks = 1
		press "Pad Left"
		press "Pad A"
		expect A WidgetClickEar.m_NumClicks = 1
		press "Pad Down"
		press "Pad Right"
		expect S UISlider.m_Value = 0.6
		expect WidgetEar.sHeard = "press, release"
		press Down
		press Return
		press "Pad B"
		expect Back WidgetClickEar.m_NumClicks = 2)" },

	{ "a key that is held moves the focus by one, and after a while by many", R"(
		<object name="A" at="-400 0 0"><UICollider m_Size="100 50"/><UIButton/><WidgetClickEar/></object>
		<object name="B" at="-200 0 0"><UICollider m_Size="100 50"/><UIButton/><WidgetClickEar/></object>
		<object name="C"><UICollider m_Size="100 50"/><UIButton/><WidgetClickEar/></object>
		<object name="D" at="200 0 0"><UICollider m_Size="100 50"/><UIButton/><WidgetClickEar/></object>)", R"(
		press Right
		hold Right for 0.35
		press Return
		expect B WidgetClickEar.m_NumClicks = 1
		hold Left for 0.7
		hold Right for 0.7
		press Return
		expect D WidgetClickEar.m_NumClicks = 1)" },

	{ "the focus goes through a list and scrolls it", R"(
		<object name="List"><UIPanel m_IsClipped="true" m_ClipSize="200 100"/><UIDraggablePanel/>
			<object name="A"><UICollider m_Size="180 100"/><WidgetClickEar/><object scale="180 100 1"><UISprite/></object></object>
			<object name="B" at="200 0 0"><UICollider m_Size="180 100"/><WidgetClickEar/><object scale="180 100 1"><UISprite/></object></object>
			<object name="C" at="400 0 0"><UICollider m_Size="180 100"/><WidgetClickEar/><object scale="180 100 1"><UISprite/></object></object>
		</object>)", R"(
		press Right
		press Right
		press Right
		wait 1
		press Return
		expect C WidgetClickEar.m_NumClicks = 1
		expect List at.x < -350)" },

	{ "a push to the right doesn't leave a wide row for what stands above its right half", R"(
		<object name="S" at="100 70 0"><UICollider m_Size="200 50"/><UISlider m_Value="0.5"/></object>
		<object name="Row"><UICollider m_Size="400 50"/><UICheckBox/></object>)", R"(
		press Down
		press Down
		press Right
		press Right
		press Return
		expect S UISlider.m_Value = 0.5
		expect Row UICheckBox.m_IsChecked)" },

	{ "quick presses of the Back key don't reach a button that needs a pause before", R"(
		<object name="Quit"><UICollider m_Size="100 50"/><UIButton m_Axis="MenuBack" m_AxisRest="0.7"/><WidgetClickEar/></object>
		<object name="Page" at="0 0 -1"><UICollider m_Size="200 100"/><UIButton m_Axis="MenuBack"/><WidgetClickEar/></object>)", R"(
		press Escape
		set Page active = false
		wait 0.3
		press Escape
		wait 0.3
		press Escape
		expect Quit WidgetClickEar.m_NumClicks = 0
		wait 0.8
		press Escape
		expect Quit WidgetClickEar.m_NumClicks = 1)" },

	{ "a finger that rested here, or came from elsewhere, doesn't tap what has just appeared", R"(
		<object name="B"><UICollider m_Size="900 100"/><UIButton/><WidgetClickEar/></object>
		<object name="Page" at="0 0 -1"><UICollider m_Size="1000 200"/></object>)", R"(
		finger 1 0.3 0.5
		wait 0.5
		finger 1 0.5 0.5
		wait 0.1
		finger 1 up 0.5 0.5
		set Page active = false
		wait 0.05
		touch 0.5 0.5
		expect B WidgetClickEar.m_NumClicks = 0
		wait 0.5
		touch 0.5 0.5
		expect B WidgetClickEar.m_NumClicks = 1)" },

	{ "while the cursor is locked, keys press no widgets", R"(
		<object name="A"><UICollider m_Size="100 50"/><UIButton m_Axis="MenuBack"/><WidgetClickEar/></object>)", R"(
		call A WidgetClickEar.LockCursor
		press Right
		press Return
		press Escape
		expect A WidgetClickEar.m_NumClicks = 0)" },
};

struct RulesTest : WidgetsTest, testing::WithParamInterface<WidgetRule> { };

TEST_P(RulesTest, Holds)
{
	Write("Scenes/Rule.xml", "<scene>" + Wrap(GetParam().m_Objects) + "</scene>");
	Rehearsal stage("Rule");
	EXPECT_EQ(stage.Play(GetParam().m_Script), "") << GetParam().m_Name;
}

INSTANTIATE_TEST_SUITE_P(Widgets, RulesTest, testing::ValuesIn(cRules));
