#include "engine/widgets/UI.h"
#include "engine/widgets/UIButton.h"
#include "engine/widgets/UILabel.h"
#include "game/core/Common.h"
#include "game/core/saves/DataManager.h"
#include "game/menus/framework/MenuBtnScript_BASE.h"
#include "game/menus/framework/TitledMenu.h"
#include "game/progression/augmentations/AugmentationMenuID.h"

using Location = AugmentationDefs::Location;

/// Lets the player raise the augmentation of one part of the body by one level. The new level is saved at the mission's end
class AugmentationMenuScript : public TitledMenu
{
public:
	void				ActivatePanelWithID(Location inLocation);			///< Selects a location, or ends its selection
	void				ActivateAugmentation();
	void				Leave();

private:
	void				OnCreated() override;
	void				InitializeMenuBtns();
	void				UpdateDataOnPanelWithID(Location inLocation);
	bool				CanApply() const;

	std::optional<Location> m_SelectedAugmentationID;
	/// False once the player has raised an augmentation: each use of the station allows only one
	bool				m_IsApplyEnabled = true;
	bool				m_IsLeaving = false;							///< True while the menu fades out. The player can't raise an augmentation any more
};

/// The handler of each button of the augmentation menu
class AugmentationMenuBtnScript : public MenuBtnScript_BASE
{
	void				OnButton(const std::string &inName) override;
};

COMPONENT(AugmentationMenuScript);
COMPONENT(AugmentationMenuBtnScript, .m_Operations = { OPERATION(AugmentationMenuBtnScript, OnClick) });

static constexpr std::pair<Location, const char *> cButtons[] =
{
	{ Location::Head, "HeadAugUpgradeBtn" }, { Location::Torso, "ArmorAugUpgradeBtn" },
	{ Location::Arm, "HandAugUpgradeBtn" }, { Location::Leg, "LegAugUpgradeBtn" }
};

static AugmentationXMLSerialization::Augmentation &GetRecord(Location inLocation)
{
	AugmentationXMLSerialization::Augmentation *const record = DataManager::GetAugmentationByID(inLocation);
	if (record == nullptr) throw std::runtime_error(Text("Data/augmentation has no ", ToName(inLocation)));
	return *record;
}

static int GetLevel(Location inLocation)	{ return GetRecord(inLocation).AugmentationLevel; }
static int GetMaxLevel(Location inLocation)	{ return int(GetRecord(inLocation).Properties.size()) - 1; }

void AugmentationMenuScript::OnCreated()
{
	DataManager::Initialize();
	TitledMenu::OnCreated();
	InitializeMenuBtns();
}

bool AugmentationMenuScript::CanApply() const
{
	return m_IsApplyEnabled && m_SelectedAugmentationID && GetLevel(*m_SelectedAugmentationID) < GetMaxLevel(*m_SelectedAugmentationID);
}

void AugmentationMenuScript::InitializeMenuBtns()
{
	static constexpr Color cSelected{ 0, 1, 0, 1 };
	int numLevels = 0, numPossible = 0;
	for (const auto &[location, name] : cButtons)
	{
		SceneObject &button = NeedPart<SceneObject>(GetObject(), Text("./", name));
		const bool isSelected = m_SelectedAugmentationID == location;
		button.Need<UIButton>().SetEnabled(m_IsApplyEnabled);
		NeedPart<UILabel>(button, "./CountLbl").m_Text = Text(GetLevel(location), "/", GetMaxLevel(location));
		NeedPart<UIWidget>(button, "./Mark").m_Color = isSelected? cSelected : Color();
		NeedPart<SceneObject>(GetObject(), Text("./Body/", ToName(location))).SetActive(isSelected);
		numLevels += GetLevel(location);
		numPossible += GetMaxLevel(location);
	}
	const int percent = RoundToEven(100.0f * float(numLevels) / float(std::max(numPossible, 1)));
	NeedPart<UILabel>(GetObject(), "./DescriptionPnl/AugmentationValueLbl").m_Text = Text(percent, " %");
	NeedPart<SceneObject>(GetObject(), "./DescriptionPnl").SetActive(!m_SelectedAugmentationID);
	NeedPart<SceneObject>(GetObject(), "./LocationPnl").SetActive(m_SelectedAugmentationID.has_value());
	NeedPart<UIButton>(GetObject(), "./ApplyBtn").SetEnabled(CanApply());
	if (m_SelectedAugmentationID) UpdateDataOnPanelWithID(*m_SelectedAugmentationID);
}

void AugmentationMenuScript::UpdateDataOnPanelWithID(Location inLocation)
{
	const auto show = [this, inLocation](std::string_view inGroup, int inLevel)
	{
		const auto &abilities = GetRecord(inLocation).Properties.at(size_t(inLevel)).Abilities;
		for (size_t i = 0; i < 2; ++i)
		{
			const std::string text = Common::FillIn(abilities.at(i).Info, std::lround(abilities.at(i).Value * 100));
			NeedPart<UILabel>(GetObject(), Text("./LocationPnl/", inGroup, "/Value", i + 1, "Lbl")).m_Text = text;
		}
	};
	show("Now", GetLevel(inLocation));
	NeedPart<SceneObject>(GetObject(), "./LocationPnl/Next").SetActive(CanApply());
	if (CanApply()) show("Next", GetLevel(inLocation) + 1);
}

void AugmentationMenuScript::ActivatePanelWithID(Location inLocation)
{
	if (m_SelectedAugmentationID == inLocation) m_SelectedAugmentationID.reset();
	else m_SelectedAugmentationID = inLocation;
	InitializeMenuBtns();
}

void AugmentationMenuScript::ActivateAugmentation()
{
	if (!CanApply() || m_IsLeaving) return;
	m_IsApplyEnabled = false;
	++GetRecord(*m_SelectedAugmentationID).AugmentationLevel;
	InitializeMenuBtns();
	UI::SuggestFocus(GetObject().Find("./ContinueAugBtn"));
}

void AugmentationMenuScript::Leave()
{
	m_IsLeaving = true;
	AugmentationMenuID &scene = GetObject().NeedAbove<AugmentationMenuID>();
	if (m_IsApplyEnabled) scene.OnAugmentationCanceled.Raise();
	else scene.OnAugmentationApplied.Raise();
}

void AugmentationMenuBtnScript::OnButton(const std::string &inName)
{
	AugmentationMenuScript &menu = GetPanel().Need<AugmentationMenuScript>();
	if (inName == "ApplyBtn") return menu.ActivateAugmentation();
	if (inName == "ContinueAugBtn") return menu.Leave();
	for (const auto &[location, name] : cButtons)
		if (inName == name) menu.ActivatePanelWithID(location);
}
