#include "engine/widgets/UI.h"
#include "engine/widgets/UIButton.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UITapGuard.h"
#include "game/menus/framework/MenuBtnScript_BASE.h"
#include "game/menus/options/GameplayOptionsMenuScript.h"
#include "game/player/PlayerStatus.h"

namespace
{
	struct CharacterInfo
	{
		FIELD(PlayerStatus::PlayerCharacter, m_Character);
		FIELD(std::string, m_Name);
		FIELD(std::string, m_Info);
		FIELD(std::string, m_Rank);
		FIELD(std::string, m_PrimaryWeapon);
		FIELD(std::string, m_SecondaryWeapon);
		FIELD(std::string, m_Skill);
	};

	/// The choice of a character for a new game. Picking an item slides in a sheet about that character
	class CharacterMenuScript : public TitledMenu
	{
	public:
		static constexpr int cNobody = -1;

		FIELD(std::vector<CharacterInfo>, m_Characters);					///< The items have labels "CharacterID" with indices into this list

		void			OnItemClicked(SceneObject &ioItem);
		void			HideInfo() const;
		SceneObject *	GetPickedItem() const	{ return _pickedCharacterObj.Get(); }
		const CharacterInfo *GetPicked() const	{ return _pickedCharacter != cNobody? &m_Characters[size_t(_pickedCharacter)] : nullptr; }

	private:
		void			PrepareMenu() override								{ SetPickedCharacter(cNobody); }
		void			OnLaidOut() override;
		void			StartBkgActions() override;
		void			StopBkgActions() override;
		void			SetPickedCharacter(int inNumber);
		void			Enlarge(SceneObject *ioItem);
		float			GetInfoPlace() const;
		void			ShowInfo();
		Task			ChangeCharacterInfo();
		SceneObject &	GetInfo() const										{ return NeedPart<SceneObject>(GetObject(), "./CharacterInfo"); }

		int				_pickedCharacter = cNobody;
		Ref<SceneObject> _pickedCharacterObj;
		TaskID			m_InfoChange;
	};

	class CharacterMenuBtnScript : public MenuBtnScript_BASE
	{
		void			OnButton(const std::string &inName) override;
	};
}
COMPONENT(CharacterMenuScript);
COMPONENT(CharacterMenuBtnScript, .m_Operations = { OPERATION(CharacterMenuBtnScript, OnClick) });

static constexpr float cInfoSeconds = 0.1f;
static constexpr float cLayoutWidth = 932;									// Width that the cards and the sheet beside them need, before the panel is scaled

void CharacterMenuScript::OnLaidOut() { MenuEffects::PutAt(GetInfo(), GetPicked() != nullptr? GetInfoPlace() : _screenSize.x); }

void CharacterMenuScript::StartBkgActions()
{
	TitledMenu::StartBkgActions();
	GetInfo().SetActive(true);
}

void CharacterMenuScript::StopBkgActions()
{
	TitledMenu::StopBkgActions();
	GetInfo().SetActive(false);
	MenuEffects::PutAt(GetInfo(), _screenSize.x);
	_pickedCharacter = cNobody;
	Enlarge(nullptr);
}

// ---- Picking

void CharacterMenuScript::SetPickedCharacter(int inNumber)
{
	m_InfoChange.Stop();
	_pickedCharacter = inNumber;
	OfferButton(NeedPart<UIButton>(GetObject(), "./ContinueBtn"), inNumber != cNobody);
}

void CharacterMenuScript::Enlarge(SceneObject *ioItem)
{
	auto show = [this](SceneObject &ioShown, bool inIsPicked)
	{
		ShowPicked(ioShown, inIsPicked);
		NeedPart<SceneObject>(ioShown, "./Chosen").SetActive(inIsPicked);
	};
	if (_pickedCharacterObj) show(*_pickedCharacterObj, false);
	_pickedCharacterObj = ioItem;
	if (ioItem != nullptr) show(*ioItem, true);
}

void CharacterMenuScript::OnItemClicked(SceneObject &ioItem)
{
	int32_t number = cNobody;
	FromText(NeedPart<UILabel>(ioItem, "./CharacterID").m_Text, number);
	if (number == _pickedCharacter && UITapGuard::IsDoubleTap()) return;
	if (number == _pickedCharacter || size_t(number) >= m_Characters.size())
	{
		SetPickedCharacter(cNobody);
		Enlarge(nullptr);
		return HideInfo();
	}

	const bool wasOtherPicked = _pickedCharacter != cNobody;
	SetPickedCharacter(number);
	Enlarge(&ioItem);
	SuggestContinue();
	if (wasOtherPicked) m_InfoChange.Start(this, ChangeCharacterInfo());
	else ShowInfo();
}

// ---- The sheet

void CharacterMenuScript::HideInfo() const { MenuBtnScript_BASE::MoveGOOnScreen(GetInfo(), MenuPlace::MENU_RIGHT, cInfoSeconds); }

float CharacterMenuScript::GetInfoPlace() const
{
	const float halfWidth = UI::GetBounds(GetObject(), GetInfo()).GetExtents().x;
	const float spareWidth = std::max(_screenSize.x - cLayoutWidth * _menuScaleRatio, 0.0f);
	const float margin = std::min(spareWidth / 2, _screenSize.x * _backBtnOffset);
	return std::trunc(_screenSize.x / 2 - halfWidth - margin);
}

void CharacterMenuScript::ShowInfo()
{
	const CharacterInfo &picked = *GetPicked();
	auto set = [this](std::string_view inLabel, const std::string &inText) { NeedPart<UILabel>(GetInfo(), inLabel).m_Text = inText; };
	set("./NameLbl", picked.m_Name);
	set("./InfoLbl", picked.m_Info);
	set("./RankLbl", picked.m_Rank);
	set("./PrimaryWeaponLbl", picked.m_PrimaryWeapon);
	set("./SecondaryWeaponLbl", picked.m_SecondaryWeapon);
	set("./SkillLbl", picked.m_Skill);
	MenuBtnScript_BASE::MoveGOOnScreenPreciously(GetInfo(), GetInfoPlace(), cInfoSeconds);
}

Task CharacterMenuScript::ChangeCharacterInfo()
{
	HideInfo();
	co_await Seconds(cInfoSeconds);
	ShowInfo();
}

// ---- Buttons

void CharacterMenuBtnScript::OnButton(const std::string &inName)
{
	CharacterMenuScript &menu = GetPanel().Need<CharacterMenuScript>();
	if (inName.find("CharacterItem") != inName.npos)	menu.OnItemClicked(GetObject());
	else if (inName == "BackBtn")						GoBack("NewGameMenu");
	else if (inName == "InfoCloseBtn")					menu.HideInfo();
	else if (inName == "ContinueBtn" && menu.GetPicked() != nullptr)
	{
		PlayerStatus::CurrentCharacter = menu.GetPicked()->m_Character;		// The choice is read now, since the panel's slide clears it
		FindPanel("GameplayOptionsMenu").Need<GameplayOptionsMenuScript>().SetPanelBeforeNewGame(true);
		GoDeeper("GameplayOptionsMenu");
		MenuEffects::RememberButton(menu.GetObject(), menu.GetPickedItem());
	}
}
