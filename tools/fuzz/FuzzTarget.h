#pragma once
#include <string>
#include <string_view>
#include <vector>

/// A kind of input that the game reads from outside. For a faulty input, the game may log errors, but m_Run must not throw
struct FuzzTarget
{
	const char *		m_Name;
	std::vector<std::string> (*m_GetSeeds)();								///< Returns valid inputs, from which the fuzzer starts
	void				(*m_Run)(std::string_view inBytes);					///< Tries an input, in a world that has just been restarted
};

namespace Fuzz
{
	bool				AddTargets(std::initializer_list<FuzzTarget> inTargets);	///< Called as: static const bool sIsAdded = Fuzz::AddTargets({ ... });
	/// Returns a folder that is emptied before each input. The game looks for files there first
	const std::string &	GetFolder();
	std::string			Write(std::string_view inFile, std::string_view inBytes);	///< Writes a file into GetFolder(), and returns its path
	void				RunScene(const std::string &inScene, int inNumFrames);
}
