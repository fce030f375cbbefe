#include "engine/ui/button.h"
#include "game/city/city_overview_service.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/widgets/button_tabs.h"
#include "tests/family/capo_test.h"

// Opens cases as a player does, by their buttons.
class CasesTest : public NewPlayerTest
{
protected:
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static bool IsOpen(PanelID id) { return Panels().PanelIsActive(id); }
    static void Press(PanelID panel, const std::string& path)
    {
        SceneObject* button =
            path.empty() ? &Panels().GetPanel(panel).GetObject() : Panels().GetPanel(panel).GetObject().FindChild(path);
        ASSERT_TRUE(button) << path;
        EXPECT_TRUE(button->IsActiveInTree()) << path;
        button->Need<Button>().Click();
    }
    static void PressTwice(PanelID panel, const std::string& path)
    {
        Ref<Button> button(&Panels().GetPanel(panel).GetObject().FindChild(path)->Need<Button>());
        button->Click();
        button->Click();
    }
    static void Give(EBriefcaseType type)
    {
        Service::Get<InventoryService>().AddBriefcase({RewardService::GetShootoutReward_BriefCase(type)});
    }
    void GoToCity(int index)
    {
        Service::Get<CityOverviewService>().SetCity(index);
        RunUntil([&] { return IsInCity(); });
        Save().hudEnabled = true;
    }
    static bool AreCardsDealt(PanelID panel)
    {
        return Panels().GetPanel(panel).GetObject().FindChild("Stage/Claim")->IsActive();
    }
    // Whoever is new introduces himself before.
    void WaitForCards(PanelID panel)
    {
        RunUntil(
            [&]
            {
                if (IsOpen(UIPanelIds::Mansion_NewCapo))
                    Panels().Hide(UIPanelIds::Mansion_NewCapo);
                return AreCardsDealt(panel);
            });
    }
};

TEST_F(CasesTest, InTheFirstCityACaseOpensByItselfAndNobodyTapsItAway)
{
    Give(EBriefcaseType::Silver);
    RunUntil([] { return IsOpen(UIPanelIds::ItemOpening); });
    EXPECT_TRUE(Save().briefcases.empty());
    EXPECT_GT(Save().characterShards.size(), 0u) << "all of it is his before he sees anything";
    Run(0.5);
    Press(UIPanelIds::ItemOpening, "");
    Run(0.3);
    EXPECT_FALSE(AreCardsDealt(UIPanelIds::ItemOpening)) << "too early";
    Run(0.5);
    Press(UIPanelIds::ItemOpening, ""); // shows all cards
    Run(0.1);
    EXPECT_TRUE(IsOpen(UIPanelIds::ItemOpening));
    WaitForCards(UIPanelIds::ItemOpening);
    Give(EBriefcaseType::Silver);
    PressTwice(UIPanelIds::ItemOpening, "Stage/Claim");
    EXPECT_FALSE(IsOpen(UIPanelIds::ItemOpening));
    RunUntil([] { return IsOpen(UIPanelIds::ItemOpening); });
    EXPECT_TRUE(Save().briefcases.empty()) << "and so does the next one";
    EXPECT_EQ(log.Count(Severity::Error), 0);
}

TEST_F(CasesTest, InTheSecondCityCasesWaitInTheStoreAndGoldBuysMore)
{
    GoToCity(1);
    Give(EBriefcaseType::Silver);
    Run(3);
    EXPECT_FALSE(IsOpen(UIPanelIds::ItemOpening));
    Panels().Show(UIPanelIds::Store);
    Run(0.5);
    Press(UIPanelIds::Store, "Window/Content/Counter/Row/Silver");
    Run(0.5);
    PressTwice(UIPanelIds::ItemDetails, "Window/Content/Buttons/Claim");
    WaitForCards(UIPanelIds::ItemOpening);
    EXPECT_TRUE(Save().briefcases.empty());
    Press(UIPanelIds::ItemOpening, "Stage/Claim");
    Run(0.5);

    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Hard, 900);
    Press(UIPanelIds::Store, "Window/Content/Counter/Row/Gold");
    Run(0.5);
    PressTwice(UIPanelIds::ItemDetails, "Window/Content/Buttons/Buy10");
    EXPECT_EQ(CurrencyService::HardCurrency(), 180);
    EXPECT_EQ(Save().TotalCasesOpened[EBriefcaseTypes::Gold], 1);
    EXPECT_EQ(Save().EquipmentCaseOpenedItems[EBriefcaseTypes::Gold], 10);
    EXPECT_EQ(log.Count(Severity::Error), 0);
}

TEST_F(CasesTest, GunsAreSoldFromTheThirdCityOnAndTheFirstTenAreFree)
{
    GoToCity(2);
    Panels().Show(UIPanelIds::Store);
    Panels().GetPanel(UIPanelIds::Store).GetObject().Need<ButtonTabs>().ButtonEvent_SetButtonAsActive(1);
    Run(1);
    EXPECT_EQ(Save().EquipmentCasesSeenUnlocked, EBriefcaseTypes::Weapon);
    PressTwice(UIPanelIds::Store, "Window/Content/Equipment/Weapon/Open/Large");
    WaitForCards(UIPanelIds::ItemOpening_Equipment);
    EXPECT_EQ(Save().EquipmentCaseOpenedItems[EBriefcaseTypes::Weapon], 10);
    Press(UIPanelIds::ItemOpening_Equipment, "Stage/Claim");
    EXPECT_TRUE(IsOpen(UIPanelIds::EquipmentLevelUp)) << "ten guns are a level";
    RunUntil([] { return IsOpen(UIPanelIds::EquipmentLevelInfo); });
    EXPECT_EQ(log.Count(Severity::Error), 0);
}

TEST_F(CasesTest, TheNextCityGreetsWithWhatIsHisAlready)
{
    Service::Get<CityOverviewService>().PurchaseNextCity();
    ASSERT_EQ(Save().briefcases.size(), 1u);
    SaveGameService::SaveGame();
    Run(0.5);
    KillAtEachFrame([&] { EXPECT_EQ(Save().briefcases.size(), size_t(CityOverviewService::CityIndex())); });
}
