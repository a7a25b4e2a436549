#include "engine/core/Enum.h"
#include <cstdlib>
#include <cstring>
#include <stdexcept>

EnumNames::EnumNames(const char *inEnum, const char *inText) : m_Enum(inEnum)
{
	int32_t value = 0;
	for (const char *at = inText; *at != 0; ++value)
	{
		at += strspn(at, " ,\t\n");
		const size_t length = strcspn(at, " =,\t\n");
		std::string name(at, length);
		at += length;
		at += strspn(at, " \t\n");
		if (*at == '=')
		{
			char *end;
			value = int32_t(strtoll(at + 1, &end, 0));
			const char *const rest = end + strspn(end, " \t\n");
			if (end == at + 1 || (*rest != ',' && *rest != 0))
				throw std::logic_error(std::string(inEnum) + "::" + name + ": an enumeration with names takes plain numbers only");
			at = rest;
		}
		if (!name.empty()) m_Rows.push_back({ std::move(name), value });
		at += strcspn(at, ",");
	}
}

const std::string &EnumNames::ToName(int32_t inValue) const
{
	static const std::string none;
	for (const Row &row : m_Rows)
		if (row.m_Value == inValue) return row.m_Name;
	return none;
}

bool EnumNames::FromName(std::string_view inName, int32_t &outValue) const
{
	for (const Row &row : m_Rows)
		if (row.m_Name == inName) { outValue = row.m_Value; return true; }
	return false;
}

std::string EnumNames::GetAll() const
{
	std::string all;
	for (const Row &row : m_Rows) all.append(all.empty()? "" : ", ").append(row.m_Name);
	return all;
}
