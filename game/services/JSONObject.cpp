#include "game/services/JSONObject.h"
#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>

using nlohmann::json;

json JSONObject::Parse(const std::string &a_Text)
{
	static constexpr int cDeepest = 16;						// Limits the depth of nested text: writing and copying are recursive and could overflow the stack
	json read = json::parse(a_Text, [](int inDepth, json::parse_event_t, json &) { return inDepth < cDeepest; }, false);
	return read.is_object()? std::move(read) : json();
}

bool JSONObject::IsObject(const json &a_Value) { return a_Value.is_object(); }

const json &JSONObject::Find(const json &a_Dict, std::string_view a_Key)
{
	static const json cMissing;
	const auto found = a_Dict.find(a_Key);
	return found != a_Dict.end()? *found : cMissing;
}

std::string JSONObject::GetValueFromDict(const json &a_Dict, std::string_view a_Key, const std::string &a_DefaultValue)
{
	const json &value = Find(a_Dict, a_Key);
	return value.is_string()? value.get<std::string>() : a_DefaultValue;
}

bool JSONObject::GetBoolValueFromDict(const json &a_Dict, std::string_view a_Key, bool a_DefaultValue)
{
	const json &value = Find(a_Dict, a_Key);
	return value.is_boolean()? value.get<bool>() : a_DefaultValue;
}

float JSONObject::GetFloatValueFromDict(const json &a_Dict, std::string_view a_Key, float a_DefaultValue)
{
	const json &value = Find(a_Dict, a_Key);
	const bool fits = value.is_number() && std::abs(value.get<double>()) <= std::numeric_limits<float>::max();
	return fits? value.get<float>() : a_DefaultValue;
}

/// The type's smallest value stands for a missing value, so it gives inDefault, too
template <class T> static T ToInteger(const json &inValue, T inDefault)
{
	static constexpr double cLimit = -double(std::numeric_limits<T>::min());
	const bool fits = inValue.is_number() && std::abs(inValue.get<double>()) < cLimit;
	return fits? inValue.get<T>() : inDefault;
}

int32_t JSONObject::GetIntValueFromDict(const json &a_Dict, std::string_view a_Key, int32_t a_DefaultValue)
{
	return ToInteger(Find(a_Dict, a_Key), a_DefaultValue);
}

int64_t JSONObject::GetLongValueFromDict(const json &a_Dict, std::string_view a_Key, int64_t a_DefaultValue)
{
	return ToInteger(Find(a_Dict, a_Key), a_DefaultValue);
}

std::optional<std::vector<const json *>> JSONObject::GetObjects(const json &a_Dict, std::string_view a_Key)
{
	const json &list = Find(a_Dict, a_Key);
	if (!list.is_structured()) return { };
	std::vector<const json *> objects;
	if (list.is_object()) return objects;									// An object instead of a list counts as an empty list
	for (const json &element : list)
		if (element.is_object()) objects.push_back(&element);
	return objects;
}
