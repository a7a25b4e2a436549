#include "engine/core/Preset.h"
#include "engine/core/SceneFile.h"
#include "engine/core/Text.h"
#include <cstring>
#include <stdexcept>

void Preset::Add(const Field &inField, const void *inValue)
{
	std::memcpy(m_Values.emplace_back(Value{ inField, { } }).m_Bytes.data(), inValue, inField.m_Size);
}

const void *Preset::FindAt(uint32_t inOffset) const
{
	for (const Value &value : m_Values)
		if (value.m_Field.m_Offset == inOffset) return value.m_Bytes.data();
	return nullptr;
}

static bool CanHold(const Field &inField) { return inField.m_Type->IsPlain() && inField.m_Size <= Preset::cLargest; }

Preset Preset::Capture(const Component &inComponent)
{
	Preset preset;
	for (const Field &field : inComponent.GetClass().GetFields().m_Fields)
		if (CanHold(field)) preset.Add(field, field.In(&inComponent));
	return preset;
}

void Preset::Apply(Component &ioTo) const
{
	for (const Value &value : m_Values) std::memcpy(value.m_Field.In(&ioTo), value.m_Bytes.data(), value.m_Field.m_Size);
}

void Preset::ApplySameFieldsAs(const Preset &inOther, Component &ioTo) const
{
	for (const Value &other : inOther.m_Values)
		if (const void *const value = FindAt(other.m_Field.m_Offset)) std::memcpy(other.m_Field.In(&ioTo), value, other.m_Field.m_Size);
}

/// Reads a preset from an element: its name becomes the preset's name, and its attributes are values for the component that has the preset
class PresetType final : public FieldType
{
	bool			Read(void *, std::string_view, FieldReader *) const override			{ return false; }
	void			Copy(void *outTo, const void *inFrom) const override	{ *static_cast<Preset *>(outTo) = *static_cast<const Preset *>(inFrom); }
	std::string		GetExpected() const override											{ return "an element with values for this component"; }
	std::string		Write(const void *inValue) const override
	{
		const Preset &preset = *static_cast<const Preset *>(inValue);
		std::string text = preset.m_Name;
		for (const Preset::Value &value : preset.m_Values) text += Text(" ", value.m_Field.m_Name, "=", value.m_Field.m_Type->Write(value.m_Bytes.data()));
		return text;
	}

	void ReadElement(void *outValue, FieldReader &ioReader) const override
	{
		Preset &preset = *static_cast<Preset *>(outValue);
		preset = { };
		preset.m_Name = ioReader.m_Node.name();
		const ComponentClass *const owner = FindClass(ioReader.m_Class);
		if (owner == nullptr) return ioReader.Error("presets belong to components");
		for (const pugi::xml_attribute attribute : ioReader.m_Node.attributes())
			try { ReadValue(preset, owner->GetFields().Find(attribute.name()), attribute, ioReader); }
			catch (const std::exception &e) { ioReader.Error(Text(attribute.name(), ": ", e.what())); }
	}

	static void ReadValue(Preset &ioPreset, const Field *inField, const pugi::xml_attribute &inAttribute, FieldReader &ioReader)
	{
		if (inField == nullptr || !CanHold(*inField)) throw std::runtime_error("a preset can't set it");
		alignas(8) char value[Preset::cLargest] = { };
		const std::string text = ioReader.m_Parameters.Expand(inAttribute.value());
		if (!inField->m_Type->Read(value, text, &ioReader))
			throw std::runtime_error(Text("it can't be \"", text, "\": it is ", inField->m_Type->GetExpected()));
		ioPreset.Add(*inField, value);
	}
};

const FieldType &TypePicker<Preset>::Get() { static const PresetType type; return type; }
