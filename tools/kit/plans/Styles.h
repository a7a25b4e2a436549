#pragma once
#include "tools/kit/plans/SourceLine.h"

/// The looks that rooms can have: content/Deck/Styles.txt. The first style names every value that there is
class Styles
{
public:
						Styles();

	/// A style with a room's own changes. All values are checked, so that a wrong one fails at its line and not inside a part
	Options				Make(const std::string &inStyle, std::span<const std::string> inChanges, const SourceLine &inLine) const;

private:
	const Options &		Find(const std::string &inStyle, const SourceLine &inLine) const;
	void				Check(const std::string &inName, const Options::Value &inValue) const;

	std::map<std::string, Options> m_Styles;
	std::string			m_First;
};
