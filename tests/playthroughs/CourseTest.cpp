#include "engine/harness/Rehearsal.h"
#include "tests/support/WorldTest.h"

struct CourseTest : WorldTest { };

TEST_F(CourseTest, ThePlayerCanCompleteTheWholeCourse)
{
	Write("Scenes/Gym.xml", R"(<scene>
		<use template="Kit/Level"/>
		<use template="Player/Player" at="0 0 -7" turn="0 180 0"><fp_FPSController MotorAcceleration="0.072"/></use>
		<use template="Range/Course" at="0 0 -11.5"/>
	</scene>)");
	for (double frame : { 0.02, 0.005 })
	{
		SCOPED_TRACE(frame);
		Rehearsal gym("Gym", { .m_Step = frame });
		EXPECT_EQ(gym.Play("allow \"setup weapons\"\n play Course"), "");
	}
}
