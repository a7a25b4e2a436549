#include "engine/harness/Rehearsal.h"
#include "engine/picture/Picture.h"
#include "engine/widgets/UI.h"
#include "engine/widgets/UICollider.h"
#include "engine/widgets/UIHit.h"
#include "engine/widgets/UIPress.h"
#include "engine/widgets/UITree.h"
#include "game/core/saves/DatabaseWrapper.h"
#include "game/progression/wallet/DailyBonus.h"
#include "tests/support/ScreenText.h"
#include "tests/support/WorldTest.h"

/// Each button, box and slider of the menus does the same as when somebody last looked at it
struct EveryButtonTest : WorldTest
{
	struct Control { std::string m_Name, m_Place; };

	/// Goes there by buttons whose names are parted by spaces. He has finished some missions, and has credits
	void				Open(const char *inScene, std::string_view inButtons)
	{
		const auto save = []()
		{
			DataManager::Initialize();
			DataManager::ResetData(PlayerStatus::PlayerCharacter::DezoVuvo);
			for (int i = 0; i < 5; ++i) DatabaseWrapper::SetMissionFinished(DataManager::GetFirstLockedMission(), true);
			DataManager::m_MoneyAmount = 5000;
			DailyBonus::m_ShowPanelAfterLoad = false;
		};
		m_Page.reset();
		m_Page.emplace(inScene, Rehearsal::Settings{ .m_BeforeLoad = save });
		m_Page->Run(0.5);
		while (!inButtons.empty()) EXPECT_EQ(m_Page->Play(Text("click ", TakePart(inButtons, ' '), " in 1 \n wait 0.6")), "");
	}

	/// Where a finger touches each, in parts of the screen. Sliders are taken beside their middle
	static std::vector<Control> FindControls()
	{
		std::vector<Control> controls;
		for (const auto &entry : UITree::Get().m_Colliders)
		{
			Vec2 center;
			const UICollider &part = *entry.m_Element;
			if (part.GetObject().GetName() == "ExitBtn") continue;			// Quits the game
			if (!part.IsLive() || !UIPress::CanClick(part.GetObject()) || !UIHit::FindCenter(part, center)) continue;
			const Bounds place = UI::GetPlace(part);
			const float x = center.x + (place.m_Max.x - place.m_Min.x) * 0.3f;
			controls.push_back({ part.GetObject().GetName(), Text(x / float(Picture::GetWidth()), " ", center.y / float(Picture::GetHeight())) });
		}
		return controls;
	}

	void				ExpectAsEver(const char *inScene, std::initializer_list<const char *> inPages, ScreenText::ENumbers inNumbers)
	{
		ScreenText screens(ScreenText::EOther::First, inNumbers);
		for (const char *page : inPages)
		{
			Open(inScene, page);
			screens.Begin(*page != 0? page : inScene);
			for (const Control &control : FindControls())
			{
				Open(inScene, page);
				EXPECT_EQ(m_Page->Play(Text("touch ", control.m_Place, " for 0.04 \n wait 0.8")), "") << control.m_Name;
				screens.Add(control.m_Name);
			}
		}
		EXPECT_EQ(screens.Compare(Text("EveryButtonOf", inScene)), "");
	}

	std::optional<Rehearsal> m_Page;
};

TEST_F(EveryButtonTest, OfTheFrontEnd)
{
	ExpectAsEver("MainMenu", { "", "PlayBtn", "PlayBtn MissionsBtn", "PlayBtn SurvivalBtn", "PlayBtn BiohazardBtn", "PlayBtn PlayBtn", "OptionsBtn",
		"OptionsBtn BasicOptionsBtn", "OptionsBtn GameplayOptionsBtn", "OptionsBtn AdvancedOptionsBtn", "OptionsBtn GamePadBtn", "ExtrasBtn" }, ScreenText::ENumbers::Fixed);
}

TEST_F(EveryButtonTest, OfTheArmory)
{
	ExpectAsEver("ShopMenu", { "OKBtn WeaponsMenuFolderTitleBtn", "OKBtn UpgradesMenuFolderTitleBtn", "OKBtn EquipmentsMenuFolderTitleBtn",
		"OKBtn PurchaseBonusMenuFolderTitleBtn" }, ScreenText::ENumbers::Tuned);
}
