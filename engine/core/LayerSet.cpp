#include "engine/core/LayerSet.h"
#include "engine/core/Layers.h"
#include "engine/core/Text.h"
#include <bit>

static constexpr int cNumLayers = 32;

bool LayerSet::Apply(std::string_view inName)
{
	const bool isLeftOut = inName.starts_with('-');
	const std::string_view name = Trim(inName.substr(isLeftOut));
	const int layer = Layers::Find(name);
	const uint32_t named = name == "All"? ~0u : name == "None"? 0 : layer >= 0? 1u << layer : 0;
	m_Bits = isLeftOut? m_Bits & ~named : m_Bits | named;
	return layer >= 0 || name == "All" || name == "None";
}

class LayerSetType final : public FieldType
{
	bool		Read(void *outValue, std::string_view inText, FieldReader *) const override
	{
		LayerSet mask{ 0 };
		while (!Trim(inText).empty())
			if (!mask.Apply(Trim(TakePart(inText, ',')))) return false;
		*static_cast<LayerSet *>(outValue) = mask;
		return true;
	}

	std::string	Write(const void *inValue) const override
	{
		const uint32_t bits = *static_cast<const LayerSet *>(inValue);
		const bool tellsMissing = std::popcount(bits) > cNumLayers / 2;
		std::string text = tellsMissing? "All" : bits == 0? "None" : "";
		for (int layer = 0; layer < cNumLayers; ++layer)
		{
			if ((bits >> layer & 1) == tellsMissing) continue;
			const std::string &name = Layers::GetName(layer);
			text += Text(text.empty()? "" : ", ", tellsMissing? "-" : "", name.empty()? Text(layer) : name);
		}
		return text;
	}

	void		Copy(void *outTo, const void *inFrom) const override		{ *static_cast<LayerSet *>(outTo) = *static_cast<const LayerSet *>(inFrom); }
	std::string	GetExpected() const override								{ return "names of layers, parted by commas, or \"All, -Player\""; }
	bool		IsPlain() const override									{ return true; }
};

const FieldType &TypePicker<LayerSet>::Get() { static const LayerSetType type; return type; }
