#include "game/menus/framework/PopupWindowScript.h"
#include "engine/animation/Animation.h"
#include "engine/picture/Picture.h"
#include "engine/widgets/UI.h"
#include "engine/widgets/UILabel.h"
#include "game/menus/framework/NamedParts.h"

using enum PopupType;
using enum PopupAnswerType;

namespace
{
	class PopupWindowBtnScript : public Component
	{
	public:
		void			OnClick();
	};
}
COMPONENT(PopupWindowScript);
COMPONENT(PopupWindowBtnScript, .m_Operations = { OPERATION(PopupWindowBtnScript, OnClick) });

static constexpr const char *cOpening = "PopupWindow";

void PopupWindowBtnScript::OnClick()
{
	struct Row { std::string_view m_Button; PopupAnswerType m_Answer; };
	static constexpr Row cAnswers[] = { { "CloseBtn", POPUP_CLOSE }, { "OKBtn", POPUP_OK }, { "YesBtn", POPUP_YES }, { "NoBtn", POPUP_NO } };
	for (const Row &row : cAnswers)
		if (row.m_Button == GetObject().GetName()) return GetObject().NeedAbove<PopupWindowScript>().HidePopupWithAnswer(row.m_Answer);
}

SceneObject &PopupWindowScript::GetView() const { return NeedPart<SceneObject>(GetObject(), "./View"); }
bool PopupWindowScript::IsShown() const { return GetView().IsSwitchedOn(); }

void PopupWindowScript::Fit()
{
	const float scale = float(Picture::GetHeight()) / m_ScreenHeight;
	if (scale == m_Scale || scale <= 0) return;
	const float factor = scale / std::exchange(m_Scale, scale);
	for (SceneObject *child : GetObject().GetChildren())
	{
		child->SetLocalScale(child->GetLocalScale() * factor);
		child->SetLocalPosition(child->GetLocalPosition() * factor);
	}
}

void PopupWindowScript::OnCreated()
{
	GetObject().Need<Animation>().m_Time = ETime::Real;
	Fit();
}

// ---- Content

void PopupWindowScript::SetLabel(std::string_view inPath, std::string inText) { NeedPart<UILabel>(GetView(), Text("./", inPath)).m_Text = std::move(inText); }

void PopupWindowScript::ShowOnly(std::string_view inShown, std::initializer_list<std::string_view> inOf)
{
	for (std::string_view name : inOf) NeedPart<SceneObject>(GetView(), Text("./", name)).SetActive(name == inShown);
}

static const char *GetContentPanel(PopupType inType)
{
	switch (inType)
	{
	case POPUP_LONG_INFO:			return "LongInfoPanel";
	case POPUP_UPGRADE_INFO:
	case POPUP_UPGRADE_INFO_SUCC:	return "UpgradeInfoPanel";
	case POPUP_WEAPON_INFO:			return "WeaponInfoPanel";
	case POPUP_MISSION_INFO:		return "MissionInfoPanel";
	default:						return "InfoPanel";
	}
}

/// Returns null for types whose title the caller sets
static const char *GetTitle(PopupType inType)
{
	switch (inType)
	{
	case POPUP_WARNING:				return "WARNING";
	case POPUP_ERROR:				return "ERROR";
	case POPUP_INFO:				return "INFO";
	case POPUP_UPGRADE_INFO:		return "BUY UPGRADE?";
	case POPUP_UPGRADE_INFO_SUCC:	return "UPGRADE SUCCESS";
	case POPUP_UPGRADE_WELCOME:		return "Welcome to the Dazorade Armory!";
	default:						return nullptr;
	}
}

void PopupWindowScript::SetType(PopupType inType)
{
	ShowOnly(GetContentPanel(inType), { "InfoPanel", "LongInfoPanel", "UpgradeInfoPanel", "WeaponInfoPanel", "MissionInfoPanel" });
	if (const char *const title = GetTitle(inType)) SetTitleText(title);
}

void PopupWindowScript::SetAnswerType(PopupAnswerType inType)
{
	auto show = [this](std::string_view inRow, const char *inLikeliest)
	{
		ShowOnly(inRow, { "CloseBtnPanel", "OKBtnPanel", "YesNoBtnPanel" });
		m_LikeliestButton = inLikeliest;
	};
	if (inType == POPUP_CLOSE) show("CloseBtnPanel", "./CloseBtnPanel/CloseBtn");
	else if (inType == POPUP_OK) show("OKBtnPanel", "./OKBtnPanel/OKBtn");
	else show("YesNoBtnPanel", "./YesNoBtnPanel/YesBtn");
}

void PopupWindowScript::SetPopupMissionContent(std::string inInfo, std::string inDuration, std::string inReward)
{
	NeedPart<SceneObject>(GetView(), "./MissionInfoPanel/DurationValueLbl").SetActive(!inDuration.empty());
	SetLabel("MissionInfoPanel/InfoLbl", std::move(inInfo));
	SetLabel("MissionInfoPanel/DurationValueLbl", std::move(inDuration));
	SetLabel("MissionInfoPanel/RewardValueLbl", std::move(inReward));
}

void PopupWindowScript::SetPopupWeaponContent(std::string inStatus, std::string inDamage, std::optional<std::string> inMagazine, std::string inPiercing,
	std::string inReload, std::string inAccuracy)
{
	SetLabel("WeaponInfoPanel/StatusValueLbl", std::move(inStatus));
	SetLabel("WeaponInfoPanel/DamageValueLbl", std::move(inDamage));
	SetLabel("WeaponInfoPanel/MagazineLbl", inMagazine? "Magazine" : "Piercing");
	SetLabel("WeaponInfoPanel/MagazineValueLbl", inMagazine.value_or(inPiercing));
	SetLabel("WeaponInfoPanel/ReloadValueLbl", std::move(inReload));
	SetLabel("WeaponInfoPanel/AccuracyValueLbl", std::move(inAccuracy));
}

// ---- Showing and hiding

void PopupWindowScript::ShowPopup(bool inShow)
{
	ShowPopupImmediately(inShow);
	if (!inShow) return;
	Animation &animation = GetObject().Need<Animation>();
	animation.Stop();
	animation.Play(cOpening);
}

void PopupWindowScript::ShowPopupImmediately(bool inShow)
{
	if (!inShow) return HidePopupWithAnswer(POPUP_NONE);
	GetView().SetActive(true);
	UI::SuggestFocus(GetView().Find(m_LikeliestButton));
}

void PopupWindowScript::HidePopupWithAnswer(PopupAnswerType inAnswer)
{
	GetView().SetActive(false);
	OnPopupAnswered.Raise(inAnswer, m_QuestionID);
}
