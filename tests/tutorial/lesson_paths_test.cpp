#include "engine/core/value_types.h"
#include "engine/ui/pointer.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/people/capo_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/events/event_manager.h"
#include "game/mansion/mansion_service.h"
#include "game/mansion/operation_service.h"
#include "game/missions/mission_service.h"
#include "game/state/currency_service.h"
#include "game/tutorial/ui_darkenator_target.h"
#include "tests/program/game_test.h"

// Walks where lessons lead, tap by tap: a question is asked, and what a room answers is tapped, or what has a name.
class LessonPathsTest : public GameTest
{
protected:
    LessonPathsTest() { EnterCity(); }

    // Nothing has been taught so far.
    struct Lessons : ILessons
    {
        Lessons() { Active = this; }
        bool HasCompletedFTUEByTag(std::string_view) const override { return false; }
        void PointAt(std::vector<SceneObject*> next, EPointerPosition) override { answer = next.front(); }
        SceneObject* answer = nullptr;
    };
    Lessons lessons;

    SceneObject* Find(const std::string& step)
    {
        if (!step.starts_with("ftue_"))
        {
            const UITargetBase* target = UITargetBase::Find(UITargetBase::HashOf(step));
            return target ? &target->GetObject() : nullptr;
        }
        lessons.answer = nullptr;
        EventManager::Fire(step, "a test");
        return lessons.answer;
    }

    // Empty, or where the way ends
    std::string Walk(const std::vector<std::string>& steps)
    {
        for (const std::string& step : steps)
        {
            Run(0.6); // a second press on the same place would be a double click
            const Ref<SceneObject> next(Find(step));
            if (!next)
                return step + ": nobody answers";
            for (int frame = 0; frame < 120 && !Finger::CanReach(*next); ++frame)
                Run(0.01);
            if (const std::string obstacle = Finger::WhatKeepsFrom(*next); !obstacle.empty())
                return Format("{0}: {1} {2}", step, next->Path(), obstacle);
            Finger::TapAtOnce(*next);
            Run(0.1);
        }
        Run(0.5);
        return "";
    }

    void EnterCity()
    {
        RunUntil([&] { return IsInCity(); });
        Run(1);
    }
    void GoHome() // past all that is open or has something to tell, until nobody comes any more
    {
        for (int calm = 0, i = 0; calm < 10 && i < 200; ++i)
        {
            GoPastGreeting();
            for (PanelID reveal : {UIPanelIds::ItemOpening, UIPanelIds::ItemOpening_Equipment})
                if (Panels().PanelIsActive(reveal))
                    Panels().GetPanel(reveal).GetObject().Need<Button>().Click();
            Panels().GoBackFromAll();
            Run(0.2);
            calm = Panels().AnyPanelIsActive<DunmarrowUIPanel>() ? 0 : calm + 1;
        }
        EXPECT_FALSE(Panels().AnyPanelIsActive<DunmarrowUIPanel>());
    }
    void ClaimMissions()
    {
        auto& missions = Service::Get<MissionService>();
        for (const MissionRef& mission : missions.GetActiveMissions())
            missions.ClaimMission(*mission);
        Run(0.5);
        GoHome();
    }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    static CityBuilding_Block& Building(size_t index)
    {
        return *CityOverviewService::CityScene()->PurchasableBuildings().at(index);
    }
    static Capo& Tino() { return *Service::Get<CapoService>().GetCapoOfCharacter("CapoData_001"); }
    static void GiveCash(double amount) { Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, amount); }
    void Buy(size_t index)
    {
        GiveCash(1e6);
        Service::Get<CityOverviewService>().PurchaseBuilding(Building(index));
        GoHome();
    }
    void GoToCity(int index)
    {
        Service::Get<CityOverviewService>().SetCity(index);
        EnterCity();
        GoHome();
    }
};

TEST_F(LessonPathsTest, ANewcomerFindsAllOfTheFirstCity)
{
    int collected = 0;
    EventManager::Listen("OnIncomeCollected", [&](const AnyValue&) { ++collected; });
    const std::vector<std::string> toTino{"ftue_worker", "ftue_worker"};
    EXPECT_EQ(Walk({"ftue_worker"}), "ftue_worker: nobody answers") << "he has nothing to do yet";
    EXPECT_EQ(Walk({"ftue_next_building", "Building/Buy"}), "");
    EXPECT_TRUE(Building(0).IsOwned());
    EXPECT_EQ(Walk({"ftue_next_building"}), "ftue_next_building: nobody answers") << "he can't pay for it";
    GoHome();

    Run(5);
    CityOverviewService::CityScene()->CollectBuildingIncome_All();
    EXPECT_EQ(collected, 1);
    EXPECT_EQ(Walk({"ftue_free_slot", "ftue_capo_select_select", "CapoSelect/Confirm"}), "");
    EXPECT_TRUE(Building(0).IsCapoLevelRequirementMet());

    ClaimMissions(); // 12 roses
    EXPECT_EQ(Walk({"ftue_worker", "ftue_worker", "Capo/LevelUp"}), "");
    EXPECT_EQ(Tino().Level, 2);

    GoHome();
    ClaimMissions(); // a gun
    EXPECT_EQ(Walk({"ftue_worker", "ftue_worker", "Capo/Gun", "Items/Equip"}), "");
    EXPECT_FALSE(Tino().HasDefaultWeapon());

    GoHome();
    for (size_t house : {1, 2})
        Buy(house);
    EXPECT_EQ(Walk({"ftue_next_building"}), "");
    EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::CityOverview_PreShootout));
}

TEST_F(LessonPathsTest, TheStoreShowsWhatWaitsAndWhatIsFree)
{
    EXPECT_EQ(Walk({"ftue_free_pack"}), "ftue_free_pack: nobody answers") << "the tab is locked";
    GoToCity(1);
    EXPECT_EQ(Walk({"ftue_waiting_case"}), "ftue_waiting_case: nobody answers");
    Service::Get<InventoryService>().AddBriefcase({RewardService::GetShootoutReward_BriefCase(EBriefcaseType::Gold)});
    EXPECT_EQ(Walk({"ftue_waiting_case", "ftue_waiting_case"}), "");
    EXPECT_TRUE(CaseReveal::Waiting().empty());
    GoHome();

    using enum EBriefcaseTypes;
    std::vector<std::string> steps(3, "ftue_free_pack"); // the store, its second page, and the pack
    for (const auto& [city, type] : {std::pair(4, Perk), {4, Weapon}, {5, Gear}, {7, Gift}})
    {
        GoToCity(city);
        EXPECT_EQ(Walk(steps), "") << ToText(type);
        steps.resize(2); // that page is open from now on
        EXPECT_FALSE(BriefcaseService::IsFirstPurchase(type)) << ToText(type);
        GoHome();
    }
}

// In a new city he has no work yet.
TEST_F(LessonPathsTest, TinoIsFoundAtHomeWhereHeWorksNowhere)
{
    GoToCity(1);
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Capo, 100);
    EXPECT_EQ(Walk({"ftue_worker", "ftue_worker", "Capo/LevelUp"}), "");
    EXPECT_EQ(Tino().Level, 2);
}

TEST_F(LessonPathsTest, TheMansionShowsItsFirstFurnitureAndItsFirstErrand)
{
    int visits = 0;
    EventManager::Listen("FTUE_Mansion", [&](const AnyValue&) { ++visits; });
    auto& mansion = Service::Get<MansionService>();
    GoToCity(3);
    EXPECT_EQ(Walk({"HUD/Mansion"}), "");
    RunUntil([&] { return StatePath() == "Mansion.Mansion"; });
    EXPECT_EQ(visits, 1);
    Run(1);
    const double coins = CurrencyService::GetCurrency(CurrencyTypes::Mansion);
    EXPECT_EQ(Walk({"Mansion/Office"}), "");
    EXPECT_GT(CurrencyService::GetCurrency(CurrencyTypes::Mansion), coins);

    EXPECT_EQ(Walk({"ftue_first_furniture"}), "ftue_first_furniture: nobody answers") << "the room is closed";
    for (MansionRoomType room : {MansionRoomType::Armory, MansionRoomType::WarRoom})
        mansion.UnlockRoom(*mansion.FindRoomById(room));
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Mansion, 100);
    Run(3);
    // The first tap brings what lies there.
    EXPECT_EQ(Walk({"ftue_first_furniture", "ftue_first_furniture", "Mansion/Furnish", "Mansion/SkipFurniture"}), "");
    EXPECT_EQ(mansion.GetRoomLevel(*mansion.FindRoomById(MansionRoomType::Armory)), 2);
    EXPECT_EQ(Walk({"ftue_first_furniture"}), "ftue_first_furniture: nobody answers") << "it has some";

    EXPECT_EQ(Walk({"ftue_first_errand"}), "ftue_first_errand: nobody answers") << "nobody is strong enough";
    Tino().Level = 5;
    EXPECT_EQ(Walk({"ftue_first_errand", "ftue_select_operation", "Operation/Place", "ftue_operations_select_capo",
                    "Operation/Go", "ftue_skip_operation", "ftue_claim_operation"}),
              "");
    EXPECT_EQ(Service::Get<OperationService>().GetQuestNumber(0), 2);
    GoHome();
    EXPECT_EQ(Walk({"ftue_first_errand"}), "ftue_first_errand: nobody answers") << "somebody was sent";
}
