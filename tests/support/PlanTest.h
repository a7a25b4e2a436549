#pragma once
#include "tests/support/WorldTest.h"

/// For tests that make a plan of their own with the project's styles
struct PlanTest : WorldTest
{
	std::string			Make(const std::string &inPlan);					///< Gives the errors, without the folder
	void				Load(const std::string &inChanges = "");			///< A scene of the plan that was made last

	int					m_NumMade = 0;
};
