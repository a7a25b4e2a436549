#pragma once
#include "engine/platform/Platform.h"
#include <functional>
#include <map>

/// A native object written in C++, as a table of its members
class TableObject : public NativeObject
{
public:
	using Method = std::function<NativeValue (const NativeArguments &)>;
	using Methods = std::map<std::string, Method, std::less<>>;
	using Fields = std::map<std::string, NativeValue, std::less<>>;

	static NativeRef	Make(Methods inMethods, Fields inFields = { })		{ return std::make_shared<TableObject>(std::move(inMethods), std::move(inFields)); }
	static Method		Returns(NativeValue inValue)						{ return [inValue](const NativeArguments &) { return inValue; }; }

						TableObject(Methods inMethods, Fields inFields)		: m_Methods(std::move(inMethods)), m_Fields(std::move(inFields)) { }

	NativeValue Invoke(std::string_view inMethod, const NativeArguments &inArguments) override
	{
		const auto found = m_Methods.find(inMethod);
		if (found == m_Methods.end()) throw NativeError("no method " + std::string(inMethod));
		return found->second(inArguments);
	}

	NativeValue GetField(std::string_view inName) override
	{
		const auto found = m_Fields.find(inName);
		return found != m_Fields.end()? found->second : NativeObject::GetField(inName);
	}

private:
	Methods				m_Methods;
	Fields				m_Fields;
};
