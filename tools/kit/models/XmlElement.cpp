#include "tools/kit/models/XmlElement.h"
#include "engine/core/Text.h"
#include <stdexcept>

/// Rounds to 4 decimals, and writes "0" instead of "-0"
static std::string Round(float inValue) { return ToText(std::round(inValue * 1e4f) / 1e4f + 0.0f); }

XmlElement XmlElement::Set(const std::string &inName, const std::string &inValue) const
{
	m_Node.remove_attribute(inName.c_str());
	m_Node.append_attribute(inName.c_str()).set_value(inValue.c_str());
	return *this;
}

XmlElement XmlElement::Set(const std::string &inName, float inValue) const			{ return Set(inName, Round(inValue)); }

static std::string Round(const Vec2 &inValue) { return Text(Round(inValue.x), " ", Round(inValue.y)); }
XmlElement XmlElement::Set(const std::string &inName, const Vec2 &inValue) const	{ return Set(inName, Round(inValue)); }

static std::string Round(const Vec3 &inValue) { return Text(Round(inValue.x), " ", Round(inValue.y), " ", Round(inValue.z)); }
XmlElement XmlElement::Set(const std::string &inName, const Vec3 &inValue) const	{ return Set(inName, Round(inValue)); }

template <class T> static std::string RoundAll(std::span<const T> inValues)
{
	std::string list;
	for (const T &value : inValues) list += (list.empty()? "" : ", ") + Round(value);
	return list;
}
XmlElement XmlElement::Set(const std::string &inName, std::span<const Vec2> inValues) const	{ return Set(inName, RoundAll(inValues)); }
XmlElement XmlElement::Set(const std::string &inName, std::span<const Vec3> inValues) const	{ return Set(inName, RoundAll(inValues)); }

void XmlElement::SaveDocument(const std::string &inFile) const
{
	pugi::xml_document document;
	document.append_copy(m_Node.root().first_child());
	if (!document.save_file(inFile.c_str(), "\t", pugi::format_indent | pugi::format_no_declaration)) throw std::runtime_error(inFile + ": can't be written");
}
