#include "engine/widgets/UIBinding.h"
#include "engine/core/World.h"

void UIBinding::CallWith(const std::type_info *inType, const void *inValue) const
{
	if (m_Target && m_Target->IsActive()) World::SendArgument(*m_Target, m_Operation, { inType, inValue }, EReach::Object, EReceiver::Required);
}

/// Reads a binding such as "../Page.OnSoundChanged"
struct BindingType final : FieldType
{
	bool Read(void *outValue, std::string_view inText, FieldReader *inReader) const override
	{
		UIBinding &binding = *static_cast<UIBinding *>(outValue);
		binding = { };
		const size_t point = inText.rfind('.');
		if (inText.empty()) return true;
		if (point == inText.npos || inText.find('/', point) != inText.npos) return false;
		binding.m_Operation = inText.substr(point + 1);
		return !binding.m_Operation.empty() && TypeOf<Ref<SceneObject>>().Read(&binding.m_Target, point > 0? inText.substr(0, point) : ".", inReader);
	}
	std::string Write(const void *inValue) const override
	{
		const UIBinding &binding = *static_cast<const UIBinding *>(inValue);
		return binding.m_Operation.empty()? "" : TypeOf<Ref<SceneObject>>().Write(&binding.m_Target) + "." + binding.m_Operation;
	}
	void Copy(void *outTo, const void *inFrom) const override
	{
		UIBinding &to = *static_cast<UIBinding *>(outTo);
		const UIBinding &from = *static_cast<const UIBinding *>(inFrom);
		TypeOf<Ref<SceneObject>>().Copy(&to.m_Target, &from.m_Target);
		to.m_Operation = from.m_Operation;
	}
	std::string GetExpected() const override						{ return "the path of an object, a point and an operation"; }
	bool MayRefer() const override									{ return true; }
};
template <> const FieldType &TypeOf<UIBinding>()					{ static const BindingType type; return type; }
