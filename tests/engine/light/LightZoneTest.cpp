#include "engine/core/Text.h"
#include "engine/light/LightZone.h"
#include "tests/support/WorldTest.h"
#include <algorithm>

struct LightZoneTest : WorldTest
{
	/// "AB C D": rooms that share their light stand together
	static std::string GetZones()
	{
		int numSheets = 0;
		std::string all;
		const std::vector<LightZone> zones = LightZone::Find(Room::GetAll(), numSheets);
		std::vector<std::string> names;
		for (const LightZone &zone : zones)
		{
			std::string &name = names.emplace_back();
			for (const LightZone::Sheet &sheet : zone.m_Sheets) name += sheet.m_Room->GetObject().GetName();
			std::ranges::sort(name);
		}
		std::ranges::sort(names);
		for (const std::string &name : names) all += (all.empty()? "" : " ") + name;
		return all;
	}
};

/// Four rooms in a row. Their doorways may stand in the level in any order, and look either way
TEST_F(LightZoneTest, LightPassesOpenDoorwaysAndNoClosedOnes)
{
	std::string doorways = "ABC";											// Each behind the room of its name
	do
		for (int open = 0; open < 8; ++open)
		{
			std::string level, expected;
			for (int room = 0; room < 4; ++room)
			{
				level += Text("<object name='", char('A' + room), "' at='0 1.5 ", room * 6 + 3, "'><Room m_Size='4 3 6'/></object>");
				expected += char('A' + room);
				if (room < 3 && (open >> room & 1) == 0) expected += ' ';
			}
			for (const char doorway : doorways)
			{
				const int room = doorway - 'A';
				level += Text("<object at='0 1.2 ", room * 6 + 6, "' turn='0 ", room == 1? 180 : 0, " 0'><Doorway m_IsOpen='",
					(open >> room & 1) != 0? "true" : "false", "'/></object>");
			}
			Scene(level);
			EXPECT_EQ(GetZones(), expected) << "with the doorways in the order " << doorways;
		}
	while (std::ranges::next_permutation(doorways).found);
}
