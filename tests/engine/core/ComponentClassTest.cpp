#include "engine/core/ComponentClass.h"
#include "tests/engine/core/Probe.h"
#include <stdexcept>

namespace
{
	class Namesake : public Component { };
}

TEST(ComponentClassTest, RefusesASecondClassOfOneName)
{
	EXPECT_THROW(RegisterClass(DescribeClass<Namesake>("Probe", { })), std::logic_error);
	EXPECT_EQ(FindClass("Probe"), &ClassOf<Probe>());
}
