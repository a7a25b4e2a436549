#pragma once
#include "tools/kit/models/XmlElement.h"
#include "tools/kit/plans/PlanGrid.h"
#include "tools/kit/plans/SourceLine.h"

XmlElement				Put(const XmlElement &ioElement, const Stance &inStance);		///< Sets at and turn

/// A <use> of a part or a template, which knows the parameters that these declare
class Usage
{
public:
	static Usage		OfPart(const XmlElement &ioIn, const Options::Value &inName);	///< In content/Deck; "none" adds nothing
	static Usage		OfTemplate(const XmlElement &ioIn, const Options::Value &inPath);
	static bool			TemplateTakes(const Options::Value &inPath, const std::string &inParameter);

	/// Hands a value over if there is such a parameter
	template <class T> const Usage &Offer(const std::string &inName, const T &inValue) const
	{
		if (m_Parameters.contains(inName)) m_Element.Set(inName, inValue);
		return *this;
	}
	const Usage &		Offer(const Options &inValues) const;
	const Usage &		Give(const Options &inValues) const;						///< Fails where there is no such parameter

	XmlElement			m_Element;

private:
	std::string			m_Name;
	std::set<std::string> m_Parameters;
};
