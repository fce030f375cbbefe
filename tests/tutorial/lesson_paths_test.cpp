/*
 * Plays the game's own lessons by tapping wherever their arrow points, and checks how many taps
 * they take and what they achieve. A test first brings the family, its rooms and its purse into a
 * certain state through the services, then lets Follow install a single lesson, start it and tap
 * until it ends. Zero taps means that it ended without showing an arrow. GoHome clears away what
 * has opened in between, so that the next lesson isn't held up. What was bought or equipped stays
 * for the rest of a test, so the order of its steps matters.
 */
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/screen.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/panels/ui_city_overview_income_generator.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/people/capo_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/belongings.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/hud/pnl_hud.h"
#include "game/mansion/house/ws_mansion_room_currency.h"
#include "game/mansion/mansion_service.h"
#include "game/mansion/operation_service.h"
#include "game/missions/mission_service.h"
#include "game/shootout/shootout_service.h"
#include "game/state/currency_service.h"
#include "game/state/time_service.h"
#include "game/tutorial/ui_darkenator_pointer.h"
#include "game/ui/panels/doorman.h"
#include "tests/tutorial/lesson_test.h"

#include <algorithm>

// Somebody who taps the arrows of the game's own lessons, and nothing else.
class LessonPathsTest : public LessonTest
{
protected:
    // He needs this one and no other, whatever it would wait for, and also again. Returns its guid.
    std::string Need(const std::string& lesson)
    {
        // Read anew, so the cleared requirements touch this copy only and a later ReadAll has them
        // again.
        std::vector<FTUE_Data> all = FTUE_Data::ReadAll();
        std::erase_if(all, [&](const FTUE_Data& other) { return other.name != lesson; });
        // at() throws if no lesson has this name, so a renamed lesson is noticed here.
        all.at(0).StartRequirements.clear();
        // Copied before the list is moved away below.
        const std::string guid = all[0].guid;
        Lessons().SetLessons(std::move(all));
        Save().CompletedFtueGuids.clear();
        return guid;
    }
    // Gives it to him at once. Returns how many arrows he has tapped until it was over.
    int Follow(const std::string& lesson)
    {
        // Lessons are started by guid but named by the tests, hence the way through Need. Where a
        // test calls Need alone, the lesson is left to start by itself when nothing is in its way.
        Lessons().TryRunFTUE(Need(lesson));
        return GoOn(lesson);
    }
    // Carries on with a lesson that already runs, and counts only the taps from here on. The bound
    // of 1200 rounds of 0.1 seconds is two minutes of game time or a little more, since a tap
    // takes time of its own.
    int GoOn(const std::string& lesson)
    {
        int taps = 0;
        for (int frame = 0; frame < 1200 && Lessons().FTUERunning(); ++frame)
        {
            Run(0.1);
            if (!IsArrowShown())
                continue;
            EXPECT_EQ(CoveredByArrow(), "") << lesson << " after " << taps << " taps";
            TapArrow();
            ++taps;
        }
        EXPECT_FALSE(Lessons().FTUERunning()) << lesson << " hasn't ended after " << taps << " taps";
        // Lets what the last tap has set off come to rest before the caller looks at it.
        Run(0.5);
        return taps;
    }
    // A line of the screen that it points at, or another button there, which it would seem to mean
    static std::string CoveredByArrow()
    {
        // Needs an arrow on the screen and at least one target, so it is called only after
        // IsArrowShown.
        const Area arrow = World::Current().Find<UI_DarkenatorPointer>()->GetObject().Need<Rect>().ScreenArea();
        const SceneObject& target = PNL_Darkenator::DarkenatorTargets().at(0)->GetObject();
        const auto* screen = target.FindInParents<UIPanel>();
        if (!screen) // a house
            return "";
        // A button that contains the target is left out, as pressing it is what the arrow means.
        // For the others the middle of the arrow decides: its edge may reach over a neighbour.
        for (const Button* button : screen->GetObject().FindAll<Button>(false))
            if (const SceneObject& object = button->GetObject();
                !target.IsDescendantOf(object) && object.Need<Rect>().ScreenArea().Contains(arrow.Middle()))
                return object.Path();
        for (const Label* label : screen->GetObject().FindAll<Label>(false))
            for (const TextLine& line : label->Info().lines)
            {
                // The box of the letters, from the baseline up by half the font size. With size 40
                // and a baseline at 100 it reaches from 100 to 120. The label's own rectangle
                // would be too strict, since it may be far larger than its text.
                const glm::vec2 low(line.left, line.baseline), size(line.width, label->Info().fontSize / 2);
                const Rect& rect = label->GetRect();
                if (line.width > 0 && arrow.Touches({*rect.LocalToScreen(low), *rect.LocalToScreen(low + size)}))
                    return label->Text();
            }
        return "";
    }
    void TapArrow()
    {
        Run(0.5); // a second press on the same place would be a double click
        // The finger goes to the middle of the target, not to the arrow's picture, which stands
        // beside it.
        const auto area = PNL_Darkenator::DarkenatorTargets().at(0)->ScreenArea();
        Input::TouchDown(0, area->Middle());
        Run(0.03);
        Input::TouchUp(0);
        Run(0.1);
    }

    void GoHome() // past all that is open or has something to tell, until nobody comes any more
    {
        // Something may open a moment after the last panel has closed, so one quiet look isn't
        // enough. Ten in a row are needed, about two seconds, and anything open starts the count
        // again. After 200 rounds it gives up and the check below fails.
        for (int calm = 0, i = 0; calm < 10 && i < 200; ++i)
        {
            GoPastGreeting();
            for (PanelID reveal : {UIPanelIds::ItemOpening, UIPanelIds::ItemOpening_Equipment})
                if (IsOpen(reveal))
                    Panels().GetPanel(reveal).GetObject().Need<Button>().Click();
            Panels().GoBackFromAll();
            Run(0.2);
            calm = Doorman::IsAnythingOpen() ? 0 : calm + 1;
        }
        EXPECT_FALSE(Doorman::IsAnythingOpen());
    }
    void ClaimMissions()
    {
        auto& missions = Service::Get<MissionService>();
        for (const MissionRef& mission : missions.GetActiveMissions())
            missions.ClaimMission(*mission);
        // What the missions bring may open reveals, which have to be passed before a lesson can
        // begin.
        GoHome();
    }
    void GoToCity(int index)
    {
        // The scene is loaded over several frames. References from Building belong to the city
        // before and must be fetched again afterwards.
        Service::Get<CityOverviewService>().SetCity(index);
        RunUntil([&] { return IsInCity(); });
        GoHome();
    }
    void EnterMansionWith(MansionRoomType room)
    {
        GoToCity(3);
        // Unlocked before he goes in. He enters by the arrow of the house lesson, which then is
        // the only one installed, so callers have to name their own with Need.
        Service::Get<MansionService>().UnlockRoom(*Service::Get<MansionService>().FindRoomById(room));
        Follow("4_02_house");
        RunUntil([&] { return StatePath() == "Mansion.Mansion"; });
        GoHome();
    }
    void Buy(size_t index)
    {
        Service::Get<CityOverviewService>().PurchaseBuilding(Building(index));
        GoHome();
    }

    static CityBuilding_Block& Building(size_t index)
    {
        // Needs a loaded city, and at() throws for an index beyond its houses. The index is the
        // place in the list of houses for sale, counted from 0.
        return *CityOverviewService::CityScene()->PurchasableBuildings().at(index);
    }
    static Capo& Tino() { return *Service::Get<CapoService>().GetCapoOfCharacter("CapoData_001"); }
    static double Coins() { return CurrencyService::GetCurrency(CurrencyTypes::Mansion); }
};

TEST_F(LessonPathsTest, ANewcomerFindsAllOfTheFirstCity)
{
    // One collection from one house must be reported once.
    int collected = 0;
    EventManager::Listen("OnIncomeCollected", [&] { ++collected; });
    EXPECT_EQ(Follow("1_07_gun"), 0) << "he works nowhere, and the tabs are locked";
    EXPECT_EQ(Follow("1_01_cafe"), 2);
    EXPECT_TRUE(Building(0).IsOwned());
    GoHome();
    EXPECT_EQ(Follow("1_06_red"), 0) << "he can't pay for the next house";

    // Income needs time to gather, or there would be nothing to collect.
    Run(5);
    CityOverviewService::CityScene()->CollectBuildingIncome_All();
    EXPECT_EQ(collected, 1);
    EXPECT_EQ(Follow("1_04_counter"), 3);
    // The three taps have put somebody behind the counter who is good enough for the house.
    EXPECT_TRUE(Building(0).IsCapoLevelRequirementMet());

    ClaimMissions(); // 12 roses
    EXPECT_EQ(Follow("1_05_roses"), 3);
    EXPECT_EQ(Tino().Level, 2);
    GoHome();
    ClaimMissions(); // a gun
    EXPECT_EQ(Follow("1_07_gun"), 4);
    EXPECT_FALSE(Tino().HasDefaultWeapon());
    GoHome();
    Service::Get<InventoryService>().Craft<PerkData>(PerkId::Perk_Common_Regenerate, 0);
    GoHome();
    EXPECT_EQ(Follow("1_09_perk"), 4);
    EXPECT_TRUE(Tino().HasPerkEquipped());
    GoHome();

    // The lesson of the red house ended without an arrow above. Now that the houses before it are
    // bought, one tap leads to the window before the fight.
    for (size_t house : {1, 2})
        Buy(house);
    EXPECT_EQ(Follow("1_06_red"), 1);
    EXPECT_TRUE(IsOpen(UIPanelIds::CityOverview_PreShootout));
}

TEST_F(LessonPathsTest, WhoeverLooksAtAnotherHouseFirstFindsTheArrowAgain)
{
    // Two seconds give the camera time to arrive and the arrow time to go or to come back.
    auto lookAt = [&](size_t index)
    {
        CityOverviewService::CityScene()->SelectBuilding(Building(index));
        Run(2);
    };
    // A house that has paid once but has nobody working in it is where the counter lesson belongs.
    Buy(0);
    Run(5);
    CityOverviewService::CityScene()->CollectBuildingIncome_All();
    Lessons().TryRunFTUE(Need("1_04_counter"));
    RunUntil([] { return IsArrowShown(); });
    // In the first round he looks away after one second, so the line must return with the arrow,
    // as the start of the second round checks. In the second he has had five seconds to read it,
    // and then the arrow returns alone.
    for (const bool hasReadLine : {false, true})
    {
        EXPECT_TRUE(IsOpen(UIPanelIds::Narrative));
        Run(hasReadLine ? 5 : 1);
        lookAt(1);
        EXPECT_FALSE(IsArrowShown() || IsOpen(UIPanelIds::Narrative));
        // He turns away from the other house, which is enough to bring the arrow back.
        Service::Get<CityOverviewService>().ClearCameraFocus();
        Run(2);
        EXPECT_TRUE(IsArrowShown());
    }
    EXPECT_FALSE(IsOpen(UIPanelIds::Narrative)) << "he has read it";
    // Three, as for somebody who was never distracted: looking away neither skips a step nor
    // repeats one.
    EXPECT_EQ(GoOn("1_04_counter"), 3);

    Service::Get<InventoryService>().Craft<WeaponData>("dooropener", 0);
    GoHome();
    Lessons().TryRunFTUE(Need("1_07_gun"));
    RunUntil([] { return IsArrowShown(); });
    for (int times = 0; times < 2; ++times)
    {
        lookAt(1);
        EXPECT_FALSE(IsArrowShown()) << "he doesn't work there";
        lookAt(0);
        EXPECT_TRUE(IsArrowShown());
    }
    // One fewer than the four taps from the start, because looking at house 0 has already done
    // what the first tap is for.
    EXPECT_EQ(GoOn("1_07_gun"), 3);
    EXPECT_FALSE(Tino().HasDefaultWeapon());
}

TEST_F(LessonPathsTest, WhoeverReadsWhatSomebodyIsGoodAtFindsTheArrowAgain)
{
    Buy(0);
    Run(5);
    CityOverviewService::CityScene()->CollectBuildingIncome_All();
    Follow("1_04_counter");
    // Set by hand instead of claiming missions for them. The lesson of the roses needs enough to
    // raise his level.
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Capo, 12);
    Service::Get<InventoryService>().Craft<WeaponData>("dooropener", 0);
    Service::Get<InventoryService>().Craft<PerkData>(PerkId::Perk_Common_Regenerate, 0);
    GoHome();
    // The number is what remains after the two taps below: the lessons take 3, 4 and 4 taps in
    // all, which leaves 1, 2 and 2. A lesson that started over after the interruption would need
    // more.
    for (const auto& [lesson, tapsLeft] : {std::pair("1_05_roses", 1), {"1_07_gun", 2}, {"1_09_perk", 2}})
    {
        SCOPED_TRACE(lesson);
        Lessons().TryRunFTUE(Need(lesson));
        for (int tap = 0; tap < 2; ++tap)
        {
            RunUntil([] { return IsArrowShown(); });
            TapArrow();
        }
        RunUntil([] { return IsArrowShown(); });
        for (int times = 0; times < 2; ++times)
        {
            // Looked up again in each round through the present target, so the tap goes to the
            // dossier that is open now.
            const auto* dossier = PNL_Darkenator::DarkenatorTargets().at(0)->GetObject().FindInParents<UIPanel>();
            TapControl(*dossier->GetObject().FindChild("Window/Content/Figures/Skills/Skill1"));
            Run(2);
            EXPECT_FALSE(IsArrowShown());
            EXPECT_TRUE(IsOpen(UIPanelIds::CapoSkill));
            Panels().Hide(UIPanelIds::CapoSkill);
            Run(1);
            EXPECT_TRUE(IsArrowShown());
        }
        EXPECT_EQ(GoOn(lesson), tapsLeft);
        GoHome();
    }
}

// Seen from near, there isn't room for both.
TEST_F(LessonPathsTest, AnArrowThatComesBackLeavesWhatHeLooksAtInThePicture)
{
    for (size_t house = 0; house < 3; ++house)
        Buy(house);
    Save().shootoutWinsTotal = 1; // no house is shown to him for the first time
    // Brings the camera as near as the wheel allows it to come with this turn, so that two houses
    // don't fit into the picture together.
    Input::Wheel(Screen::Size() / 2.0f, 20);
    Run(1);
    Lessons().TryRunFTUE(Need("1_04_counter"));
    RunUntil([] { return IsArrowShown(); });
    auto isInPicture = [](size_t house)
    {
        const Camera& camera = CityOverviewService::CityScene()->CityCamera().GameCamera();
        // There is no pixel if the point can't be projected, which counts as out of the picture.
        // Only the middle of the house is tested, not its whole outline.
        const auto pixel = camera.WorldToScreen(Building(house).GetObject().Position());
        return pixel && Area{glm::vec2(0), Screen::Size()}.Contains(*pixel);
    };
    Run(2);
    EXPECT_TRUE(isInPicture(0)) << "there is the first free place";
    for (size_t house : {1, 2})
    {
        CityOverviewService::CityScene()->SelectBuilding(Building(house));
        Run(2);
        // With the selection gone the arrow may return. It points at the first house, but the
        // camera mustn't swing back there and take away the one he was looking at.
        CityOverviewService::CityScene()->ClearSelection();
        Run(3);
        EXPECT_TRUE(isInPicture(house)) << house;
    }
}

TEST_F(LessonPathsTest, InANewCityTinoIsFoundAtHome)
{
    auto isTaughtOf = [](std::string_view thing)
    {
        // Asks the lessons with their real requirements, unlike Need, which clears them.
        const std::vector<FTUE_Data> all = FTUE_Data::ReadAll();
        return std::ranges::find(all, thing, &FTUE_Data::name)->CanStart();
    };
    GoToCity(1);
    EXPECT_FALSE(isTaughtOf("1_07_gun") || isTaughtOf("1_09_perk")) << "he has trained nobody, and has none";
    Service::Get<InventoryService>().Craft<WeaponData>("dooropener", 0);
    Service::Get<InventoryService>().Craft<PerkData>(PerkId::Perk_Common_Regenerate, 0);
    // Having the things is enough. Nobody has been put to work in this city, so a lesson that
    // insisted on that would never come here.
    EXPECT_TRUE(isTaughtOf("1_07_gun") && isTaughtOf("1_09_perk"));
    GoHome();
    // As many taps as in the first city.
    EXPECT_EQ(Follow("1_07_gun"), 4);
    EXPECT_FALSE(Tino().HasDefaultWeapon());
}

// Tino has all that the other one lacks. Hers is the first card.
TEST_F(LessonPathsTest, TheFamilyKnowsWhoIsMeant)
{
    const auto poppy = Service::Get<CapoService>().GenerateCapoFromId("CapoData_003", true, true);
    const auto tino = Service::Get<CapoService>().GetCapoOfCharacter("CapoData_001");
    // With level, weapon and perk he is ruled out for four of the questions. Only ftue_worker
    // means him, and as his card isn't the first, taking the first card wouldn't do as an answer.
    tino->Level = 5;
    auto& inventory = Service::Get<InventoryService>();
    inventory.Craft<WeaponData>("dooropener", 0);
    inventory.Craft<PerkData>(PerkId::Perk_Common_Regenerate, 0);
    Belongings::Equip(*tino, *WeaponService::TryGet("dooropener"));
    Belongings::Equip(*tino, *PerkService::TryGet(PerkId::Perk_Common_Regenerate));
    GoHome();
    Panels().Show(UIPanelIds::Inventory);
    Run(0.5);
    for (const auto& [question, meant] : {std::pair("ftue_worker", tino),
                                          {"Darkenator_SelectCapos", poppy},
                                          {"Darkenator_SelectCaposNoWeapon", poppy},
                                          {"Darkenator_SelectCaposNoPerk", poppy},
                                          {"Darkenator_SelectCaposLevelOne", poppy}})
    {
        // Emptied first, so that the answer to the question before can't pass for this one. If
        // nobody answers, the size stays 0 and the test stops.
        PNL_Darkenator::SetDarkenatorTargets({});
        EventManager::Fire(question, "a test");
        ASSERT_EQ(PNL_Darkenator::DarkenatorTargets().size(), 1u) << question;
        const SceneObject& card = PNL_Darkenator::DarkenatorTargets()[0]->GetObject();
        EXPECT_EQ(card.FindInChildren<UI_InventoryItem>()->GetCapo()->Name(), meant->Name()) << question;
    }
}

TEST_F(LessonPathsTest, TheStoreShowsWhatWaitsAndWhatIsFree)
{
    GoToCity(1);
    // Ends without a tap when no case waits, and takes two once one has been added.
    EXPECT_EQ(Follow("2_01_case"), 0) << "there is none";
    Service::Get<InventoryService>().AddBriefcase({RewardService::GetShootoutReward_BriefCase(EBriefcaseType::Gold)});
    EXPECT_EQ(Follow("2_01_case"), 2);
    EXPECT_TRUE(CaseReveal::Waiting().empty());
    GoHome();

    struct Pack
    {
        int city;
        const char* lesson;
        EBriefcaseTypes type;
    };
    // He has walked past the guns. They wait until he has taken what is new.
    for (const Pack& pack :
         {Pack{4, "5_02_perks", EBriefcaseTypes::Perk}, Pack{4, "3_01_guns", EBriefcaseTypes::Weapon},
          Pack{5, "6_01_gear", EBriefcaseTypes::Gear}, Pack{7, "8_01_gifts", EBriefcaseTypes::Gift}})
    {
        // The first two packs share city 4, and the perks come before the guns there, though the
        // guns' lesson belongs to an earlier city.
        GoToCity(pack.city);
        EXPECT_EQ(Follow(pack.lesson), 3) << pack.lesson;
        EXPECT_FALSE(BriefcaseService::IsFirstPurchase(pack.type)) << pack.lesson;
        GoHome();
    }
}

// Each is right above something that it points at.
TEST_F(LessonPathsTest, NoArrowCoversACounterTheCitysPlateOrACard)
{
    Begin(R"({ "points": "Test/Menu" })");
    Rect& thing = Part(UIPanelIds::HUD, "Menu").Need<Rect>();
    for (const char* part : {"Place", "Currencies/Soft", "Currencies/Capo", "Currencies/Hard", "Missions/City"})
    {
        const Area kept = Part(UIPanelIds::HUD, part).Need<Rect>().ScreenArea();
        // Moves the thing by the way from its present middle to the wanted one, 35 to the right of
        // the part and 60 below it. If the part ends at x 300 and begins at y 800, the middle goes
        // to (335, 740). An arrow above it would then run into the part.
        thing.SetOffset(thing.Offset() + glm::vec2(kept.high.x + 35, kept.low.y - 60) - thing.ScreenArea().Middle());
        Run(0.2);
        EXPECT_TRUE(IsArrowShown()) << part;
        const Rect& arrow = World::Current().Find<UI_DarkenatorPointer>()->GetObject().Need<Rect>();
        EXPECT_FALSE(arrow.ScreenArea().Touches(kept)) << part;
        // The arrow has to make room sideways or upwards. Going below the thing would be an easy
        // way out, but would hide what stands there.
        EXPECT_GT(arrow.ScreenArea().Middle().y, thing.ScreenArea().low.y) << "it covers what stands below: " << part;
    }
}

// He is told of a tab as soon as he arrives, and may rather buy his first house.
TEST_F(LessonPathsTest, ALineOverTheCityLeavesTheFirstHouseInSight)
{
    GoToCity(2);
    Lessons().TryRunFTUE(Need("3_01_guns"));
    // Long enough for the line to be open together with the arrow. Before that there would be no
    // speech to measure.
    Run(4);
    ASSERT_TRUE(IsArrowShown());
    const Area line = Part(UIPanelIds::Narrative, "Narrator/Room/Speech").Need<Rect>().ScreenArea();
    // There is a sign for more than one house. The one of the first is found by the address of its
    // building, not by a name.
    for (const UICityOverviewIncomeGenerator* sign : World::Current().FindAll<UICityOverviewIncomeGenerator>(false))
        if (&sign->Building() == &Building(0))
        {
            EXPECT_FALSE(sign->GetObject().Need<Rect>().ScreenArea().Touches(line));
        }
}

TEST_F(LessonPathsTest, TheMansionShowsItsFirstCoinsFurnitureAndErrand)
{
    auto& mansion = Service::Get<MansionService>();
    GoToCity(3);
    EXPECT_EQ(Follow("4_02_house"), 1);
    RunUntil([&] { return StatePath() == "Mansion.Mansion"; });
    Run(1);
    // Taken after he has come in, so the gain measured is that of the tin alone.
    const double coins = Coins();
    EXPECT_EQ(Follow("4_03_tin"), 1);
    EXPECT_GT(Coins(), coins);
    EXPECT_EQ(Follow("4_03_tin"), 0) << "it is empty";

    EXPECT_EQ(Follow("4_04_furniture"), 0) << "the room is closed";
    // Ending without an arrow isn't the same as having been taught: while the room is closed the
    // lesson must stay open, so that it can come later.
    EXPECT_FALSE(Lessons().HasCompletedFTUE("4_04_furniture")) << "he hasn't had it";
    // The Armory is for the furniture, the WarRoom for the errand at the end.
    for (MansionRoomType room : {MansionRoomType::Armory, MansionRoomType::WarRoom})
        mansion.UnlockRoom(*mansion.FindRoomById(room));
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Mansion, 100);
    Run(3);
    Save().HasSeenDebtCollector = true;
    Panels().Show(UIPanelIds::Mansion_DebtCollectors); // as after a fight for a debt
    Run(1);
    // Installed but not started by hand. It has to hold back while the ladder is open and then
    // come by itself, which the check after GoHome shows.
    Need("4_04_furniture");
    Run(5);
    EXPECT_FALSE(IsArrowShown() || Lessons().HasCompletedFTUE("4_04_furniture")) << "the ladder lies over it";
    GoHome();
    Run(4);
    EXPECT_TRUE(IsArrowShown()) << "he needn't come in once more";
    EXPECT_EQ(Follow("4_04_furniture"), 3) << "the first tap brings what lies there, and opens the window";
    EXPECT_EQ(mansion.GetRoomLevel(*mansion.FindRoomById(MansionRoomType::Armory)), 2);
    EXPECT_EQ(Follow("4_04_furniture"), 0) << "it has some";
    // Unlike with the closed room, here it counts as had. Follow has cleared the list just before,
    // so this comes from the last run, which found the furniture already there.
    EXPECT_TRUE(Lessons().HasCompletedFTUE("4_04_furniture"));

    EXPECT_EQ(Follow("4_05_errand"), 7);
    // Sending somebody has moved the errand on to its second number.
    EXPECT_EQ(Service::Get<OperationService>().GetQuestNumber(0), 2);
    GoHome();
    EXPECT_EQ(Follow("4_05_errand"), 0) << "somebody was sent";
}

TEST_F(LessonPathsTest, WhoeverWaitsInTheFoyerIsPointedAtOnceHeCanBePaid)
{
    EnterMansionWith(MansionRoomType::Garden);
    auto& capos = Service::Get<CapoService>();
    // Whoever has turned up by himself is sent away, since the first check needs an empty foyer
    // and the later ones a single known candidate.
    while (!CapoService::UnhiredCapos().empty())
        capos.DespawnUnhiredCapo(0);
    const auto set = [](double gold) { Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Hard, gold); };
    set(1000);
    EXPECT_EQ(Follow("4_07_candidate"), 0) << "nobody is there";
    capos.SpawnUnhiredCapo();
    const auto candidate = CapoService::UnhiredCapos().at(0);
    set(capos.GetHireCost(*candidate) - 1);
    // One gold short of the price shows nothing, the exact price shows the arrow. With a price of
    // 50 that is 49 against 50.
    EXPECT_EQ(Follow("4_07_candidate"), 0) << "he can't pay";
    EXPECT_FALSE(Lessons().HasCompletedFTUE("4_07_candidate")) << "he hasn't had it";
    set(capos.GetHireCost(*candidate));
    EXPECT_EQ(Follow("4_07_candidate"), 1);
    EXPECT_TRUE(Lessons().HasCompletedFTUE("4_07_candidate"));
    // The tap has really hired him, as the window that says so opens after it.
    RunUntil([] { return IsOpen(UIPanelIds::Mansion_CapoHired); });
}

// Only in the Armory the first skip costs nothing.
TEST_F(LessonPathsTest, TheArrowOfTheFirstFurnitureStaysInTheArmory)
{
    GoToCity(4);
    auto& mansion = Service::Get<MansionService>();
    for (MansionRoomType room : {MansionRoomType::Armory, MansionRoomType::Library})
        mansion.UnlockRoom(*mansion.FindRoomById(room));
    // Enough coins that money is no reason for the arrow to stay away in either room.
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Mansion, 1000);
    Follow("4_02_house");
    RunUntil([&] { return StatePath() == "Mansion.Mansion"; });
    GoHome();
    Lessons().TryRunFTUE(Need("4_04_furniture"));
    RunUntil([] { return IsArrowShown(); });
    // The rooms are entered more than once, so the arrow has to go and come back again. The Armory
    // is last because the lesson is finished from there.
    for (const auto& [room, isMeant] : {std::pair(MansionRoomType::Office, false),
                                        {MansionRoomType::Library, false},
                                        {MansionRoomType::Armory, true},
                                        {MansionRoomType::Library, false},
                                        {MansionRoomType::Armory, true}})
    {
        IMansionScene::Active->SelectRoom(room);
        Run(2);
        EXPECT_EQ(IsArrowShown(), isMeant) << ToText(room);
    }
    const double gold = CurrencyService::GetCurrency(CurrencyTypes::Hard);
    EXPECT_EQ(GoOn("4_04_furniture"), 2);
    EXPECT_EQ(mansion.GetRoomLevel(*mansion.FindRoomById(MansionRoomType::Armory)), 2);
    // The taps include the skip, and it mustn't have cost any gold.
    EXPECT_EQ(CurrencyService::GetCurrency(CurrencyTypes::Hard), gold);
}

TEST_F(LessonPathsTest, TheArrowOfTheFirstErrandStandsStillBesideFaces)
{
    // Eight more people, from 002 to 009, so that there are several cards to choose from.
    for (int i = 2; i <= 9; ++i)
        Service::Get<CapoService>().GenerateCapoFromId(Format("CapoData_00{0}", i), true, true);
    EnterMansionWith(MansionRoomType::WarRoom);
    Lessons().TryRunFTUE(Need("4_05_errand"));
    // Looks the cards up afresh at each call. A list kept from before would hide that they had
    // been built again.
    auto cards = [] {
        return Part(UIPanelIds::Mansion_Operations, "Window/Content/Cards/View/Content")
            .FindAll<UI_InventoryItem>(false);
    };
    // Taps on until the window of the errands is open, however many taps that takes.
    while (!IsOpen(UIPanelIds::Mansion_Operations))
    {
        RunUntil([] { return IsArrowShown(); });
        TapArrow();
    }
    Run(1);
    PNL_Darkenator::DarkenatorTargets().at(0)->GetObject().Need<Button>().Click(); // no finger hides the arrow
                                                                                   // meanwhile
    ASSERT_GE(cards().size(), 2u);
    Run(0.5);
    // Remembered by address. The same card must stay the target, and the same object the first
    // card, from one frame to the next.
    const SceneObject& first = cards().front()->GetObject();
    for (int frame = 0; frame < 9; ++frame)
    {
        // A single frame at a time, as a card that is rebuilt or loses its face for one frame
        // would flicker unnoticed in a longer run.
        Step();
        EXPECT_EQ(&PNL_Darkenator::DarkenatorTargets().at(0)->GetObject(), &first);
        EXPECT_EQ(&cards().front()->GetObject(), &first) << "they are built again";
        for (const UI_InventoryItem* card : cards())
        {
            const auto pictures = card->GetObject().FindAll<Image>(false);
            EXPECT_TRUE(std::ranges::any_of(pictures, [](const Image* picture)
                                            { return picture->PictureName().starts_with("S_Icn_Capo_"); }));
        }
    }
}

TEST_F(LessonPathsTest, OfDebtsTinoSpeaksWhenThePagesHaveClosed)
{
    EnterMansionWith(MansionRoomType::Garden);
    // Installed before the pages open, so it has the chance to come too early.
    Need("4_06_debts");
    // Ten hours, so that the garden has something to collect.
    Service::Get<TimeService>().SkipTime(TimeSpan::FromMinutes(600), false);
    Run(0.5);
    for (WS_MansionRoomCurrency* bubble : World::Current().FindAll<WS_MansionRoomCurrency>())
        if (bubble->GetObject().name == "Garden")
            bubble->UI_BtnClicked(); // the first roses
    Run(2);
    // The pages are turned with Next twice and closed with Confirm. At each of them he must still
    // be silent, as his words would lie over what is to be read.
    for (const char* button : {"Next", "Next", "Confirm"})
    {
        EXPECT_TRUE(IsOpen(UIPanelIds::Mansion_DebtCollectors_FTUE));
        EXPECT_FALSE(IsOpen(UIPanelIds::Narrative));
        Tap(UIPanelIds::Mansion_DebtCollectors_FTUE, Format("Window/Content/{0}", button));
        Run(0.5);
    }
    EXPECT_FALSE(IsOpen(UIPanelIds::Mansion_DebtCollectors_FTUE));
    EXPECT_TRUE(IsOpen(UIPanelIds::Narrative));
}

TEST_F(LessonPathsTest, TheSwitchesOfFightsAreShownOneAfterTheOther)
{
    GoToCity(4);
    // Shows the header of a fight while he is in the city, so the switches can be pointed at
    // without fighting.
    Panels().GetPanel<PNL_HUD>().SetHeaderObjectEnabled(HUDElements::Shootout);
    Run(0.5);
    // Each lesson takes one tap, and that tap really turns its switch, as the speed and the use of
    // perks show afterwards.
    for (const char* lesson : {"4_01_speed", "5_01_auto"})
        EXPECT_EQ(Follow(lesson), 1) << lesson;
    EXPECT_NE(Time::Scale(), 1);
    EXPECT_TRUE(Service::Get<ShootoutService>().UsePerksAutomatically);
    // The speed is global and would outlast this test, and the following ones count in game time.
    Time::SetScale(1);
}
