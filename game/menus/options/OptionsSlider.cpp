#include "game/menus/options/OptionsSlider.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UISlider.h"
#include "game/core/Checking.h"
#include "game/menus/framework/NamedParts.h"

COMPONENT(OptionsSlider, .m_Priority = -10, .m_Operations = { OPERATION(OptionsSlider, OnSliderChange),
	OPERATION(OptionsSlider, OnLeftSliderButtonPressed), OPERATION(OptionsSlider, OnRightSliderButtonPressed) });
COMPONENT(SliderPiece);

static std::string Replace(std::string inText, char inOld, char inNew)
{
	std::ranges::replace(inText, inOld, inNew);
	return inText;
}

void OptionsSlider::OnCreated()
{
	Checking::NullCheck(GetObject().GetBelow<UISlider>(EInactive::Include), "Slider", this);
	Checking::NullCheck(!m_SliderValues.empty(), "m_SliderValues", this);
	GetSlider().m_NumSteps = int(m_SliderValues.size());
}

UISlider &OptionsSlider::GetSlider() const { return GetObject().NeedBelow<UISlider>(EInactive::Include); }

float OptionsSlider::GetPosition(size_t inIndex) const { return m_SliderValues.size() > 1? float(inIndex) / float(m_SliderValues.size() - 1) : 0; }

void OptionsSlider::SetValue(std::string inValue, bool inForceUpdate)
{
	const auto found = std::ranges::find(m_SliderValues, Replace(std::move(inValue), '_', '-'));
	if (found == m_SliderValues.end()) return;
	GetSlider().SetValue(GetPosition(size_t(found - m_SliderValues.begin())));
	if (inForceUpdate) GetSlider().Report();
}

const std::string &OptionsSlider::FindNearestEnum(float inValue) const
{
	size_t nearest = 0;
	for (size_t i = 1; i < m_SliderValues.size(); ++i)
		if (std::abs(GetPosition(i) - inValue) < std::abs(GetPosition(nearest) - inValue)) nearest = i;
	return m_SliderValues.at(nearest);
}

void OptionsSlider::OnSliderChange()
{
	const std::string &text = FindNearestEnum(GetSlider().GetValue());
	if (UILabel *const label = GetObject().GetBelow<UILabel>(EInactive::Include)) label->m_Text = text;
	OnValueChanged.Raise(Replace(text, '-', '_'));
}

void OptionsSlider::Step(float inSteps) { GetSlider().SetValue(GetSlider().GetValue() + inSteps * GetPosition(1)); }

void SliderPiece::SetPieceActive(bool inIsFull)
{
	NeedPart<SceneObject>(GetObject(), "./PieceFull").SetActive(inIsFull);
	NeedPart<SceneObject>(GetObject(), "./PieceEmpty").SetActive(!inIsFull);
}
