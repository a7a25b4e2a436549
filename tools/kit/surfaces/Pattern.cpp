#include "tools/kit/surfaces/Pattern.h"
#include "engine/core/Text.h"
#include <stdexcept>

namespace Painting
{

static std::map<std::string_view, NewPattern> &GetKinds() { static std::map<std::string_view, NewPattern> kinds; return kinds; }
bool AddPattern(const char *inName, NewPattern inNew) { return GetKinds().emplace(inName, inNew).second; }

std::unique_ptr<Pattern> ReadPattern(const FieldReader &inReader)
{
	const auto kind = GetKinds().find(inReader.m_Node.name());
	if (kind == GetKinds().end())
	{
		std::string names;
		for (const auto &[name, make] : GetKinds()) names += Text(names.empty()? "" : ", ", name);
		throw std::runtime_error(Text("there is no such pattern; there are: ", names));
	}
	return kind->second(inReader);
}

}
