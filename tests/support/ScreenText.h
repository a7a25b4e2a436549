#pragma once
#include <set>
#include <string>

/// Screens told in words, each widget with its place, size and colour. tests/screens/NAME.txt holds how they were when somebody last looked at them
class ScreenText
{
public:
	enum class EOther { Last, First };

						/// What a screen has in common with this other one is only counted
	explicit			ScreenText(EOther inOther)							: m_Other(inOther) { }

	void				Add(const std::string &inTitle);					///< The screen as it is now
	void				Begin(const std::string &inTitle);					///< The same, but it is the first one for those that follow
	/// Returns an empty text when all is as in the file, but for small differences of numbers.
	/// With APPROVE=1 in the environment it writes the file anew instead
	std::string			Compare(const std::string &inName) const;

private:
	EOther				m_Other;
	std::string			m_Text;
	std::multiset<std::string> m_OtherLines;
};
