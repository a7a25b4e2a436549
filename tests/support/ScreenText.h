#pragma once
#include <functional>
#include <set>
#include <string>

class AudioClip;

/// Screens told in words: each widget with its place, size and colour, the clips that play, and what was heard.
/// tests/screens/NAME.txt holds how they were when somebody last looked at them
class ScreenText
{
public:
	enum class EOther { Last, First };

	/// Tuned: the numbers in its texts are balance values, such as prices
	enum class ENumbers { Fixed, Tuned };

						/// What a screen has in common with this other one is only counted
	explicit			ScreenText(EOther inOther, ENumbers inNumbers = ENumbers::Fixed);
						~ScreenText();
						ScreenText(const ScreenText &) = delete;

	void				Listen()											{ m_Heard.clear(); }	///< The next screen tells only what is heard from now on
	void				Add(const std::string &inTitle);					///< The screen as it is now
	void				Begin(const std::string &inTitle);					///< The same, but it is the first one for those that follow
	/// Returns an empty text when all is as in the file, but for small differences of numbers.
	/// With APPROVE=1 in the environment it writes the file anew instead
	std::string			Compare(const std::string &inName) const;

private:
	EOther				m_Other;
	ENumbers			m_Numbers;
	std::string			m_Text;
	std::multiset<std::string> m_OtherLines;
	std::set<std::string> m_Heard;											///< Since the last screen
	std::function<void (const AudioClip &)> m_Before;
};
