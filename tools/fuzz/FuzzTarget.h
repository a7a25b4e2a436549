#pragma once
#include <string>
#include <string_view>
#include <vector>

/// One kind of input that the game reads from outside. Logged errors and, for files of content, thrown reasons are good answers to bad input
struct FuzzTarget
{
	const char *		m_Name;
	std::vector<std::string> (*m_GetSeeds)();								///< Real inputs to start from
	void				(*m_Run)(std::string_view inBytes);					///< In a world that has just been restarted
};

namespace Fuzz
{
	bool				AddTargets(std::initializer_list<FuzzTarget> inTargets);	///< static const bool sIsAdded = Fuzz::AddTargets({ ... });
	const std::string &	GetFolder();										///< Emptied before each input, and searched before the content
	std::string			Write(std::string_view inFile, std::string_view inBytes);	///< Into that folder; returns the whole path
	void				RunScene(const std::string &inScene, int inNumFrames);
}
