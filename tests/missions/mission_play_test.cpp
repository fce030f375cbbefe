/*
 * Plays missions as a player would: it brings about what a mission asks for, lets some frames pass
 * so that the game notices, and claims by clicks and taps on cards, rows and panels. The fixture
 * starts in the city and finds the strip of three cards on the HUD. MissionCardTest builds on it
 * for the card that slides in while a screen covers the strip, with one mission whose progress it
 * can set to the level. Saved game and city data are often written directly, so a Run usually has
 * to stand between a change and what is expected of it.
 */
#include "engine/sound/sound.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_scene.h"
#include "game/family/panels/pnl_capo_details.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/missions/mission_events.h"
#include "game/missions/mission_service.h"
#include "game/missions/panels/hud_mission_controller.h"
#include "game/missions/panels/mission_view.h"
#include "game/shootout/shootout_data.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "tests/city/crew.h"
#include "tests/program/game_test.h"

#include <set>

// Does what the cards say, and claims by taps.
class MissionPlayTest : public GameTest
{
protected:
    MissionPlayTest()
    {
        RunUntil([&] { return IsInCity(); });
        Run(1);
    }
    static MissionService& Missions() { return Service::Get<MissionService>(); }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static SceneObject& Strip() { return World::Current().Find<HUD_MissionController>()->GetObject(); }
    // The names stand in the order of the service's pools, so pool 1 is the family card. The index
    // isn't checked: it must be 0, 1 or 2.
    static SceneObject& Card(int pool)
    {
        static constexpr const char* names[] = {"City", "Family", "Deeds"};
        return *Strip().FindChild(names[pool]);
    }
    // The path starts below the panel's own object and has to exist, since what FindChild returns
    // is dereferenced at once.
    static SceneObject& Part(PanelID panel, std::string_view path)
    {
        return *Panels().GetPanel(panel).GetObject().FindChild(path);
    }
    // Goes through the pointer, while a Click in these tests speaks to the button itself. The 0.6
    // seconds are part of it, so what follows sees the screen after the tap and not during it.
    void Tap(const SceneObject& object)
    {
        SaveGameService::SaveData().CapoRevealQueue.clear(); // nobody introduces himself in between
        Pointer::Tap(object);
        Run(0.6);
    }
    // Takes a business in the way that fits its owner: what a rival holds is won and its victory
    // shown, the rest is bought. The guid has to belong to the city whose scene is open, as the
    // building found is used unchecked.
    void Open(int guid)
    {
        auto& city = Service::Get<CityOverviewService>();
        CityBuilding_Block& building = *CityOverviewService::CityScene()->GetBuildingByGUID(guid);
        if (!building.IsRivalOwned())
            return city.PurchaseBuilding(building);
        city.WinBlock(guid);
        building.ShowVictory();
    }

    // Takes the shortest way to the condition, mostly by writing levels. One call needn't be
    // enough: a sum of levels grows by 20 at a time, so a goal of 60 with a single business at
    // level 1 is met by the third call (21, 41, 61). Conditions without a branch of their own send
    // the crew to the businesses that are owned.
    void DoWhatItSays(const Mission& mission)
    {
        using enum MissionCondition;
        auto& buildings = CityOverviewService::cityData().BuildingData;
        if (mission.ConditionType == Unlock_Building_X)
            Open(mission.buildingGuid);
        else if (mission.ConditionType == Upgrade_Building_X_To_Level_Y)
            buildings[mission.buildingGuid].Level = int(mission.count);
        else if (mission.ConditionType == Total_X_Level_Y_Capo)
            for (const auto& capo : CapoService::HiredCapos())
                capo->Level = std::max(capo->Level, mission.level);
        else if (mission.ConditionType == Total_Level_Of_Buildings)
            buildings.begin()->second.Level = *buildings.begin()->second.Level + 20;
        else
            for (const Ref<CityBuilding_Block>& building : CityOverviewService::CityScene()->PurchasableBuildings())
                if (building->IsOwned())
                    SendCapos(*building);
    }
};

TEST_F(MissionPlayTest, TheCardsLeadFromTheFirstCafeToTheSecondCity)
{
    // The limit of 60 rounds ends the loop if some mission can't be fulfilled. The ASSERT behind
    // it then stops the test before it looks for a way to the next city.
    for (int round = 0; round < 60 && !Missions().HasCompletedRequiredMissions(); ++round)
        for (int pool = 0; pool < 3; ++pool)
        {
            const MissionRef mission = Missions().GetActiveMissionForPool(pool);
            // A pool may have run out of missions, and an earlier pool of the same round may have
            // brought the last required one.
            if (!mission || Missions().HasCompletedRequiredMissions())
                continue;
            if (!Missions().AreRequirementsMet(*mission))
                DoWhatItSays(*mission);
            SaveGameService::SaveData().CapoRevealQueue.clear();
            Run(0.1);
            // A deed may take several rounds, so what is still unfinished is left for the next
            // one.
            if (!Missions().AreRequirementsMet(*mission))
                continue;
            ClaimCases();
            const int done = Missions().CompleteMissionCount();
            // Both clicks fall into the same frame. The second may neither claim a further
            // mission, which would make done + 2, nor open the explanation of the next one.
            Card(pool).Need<Button>().Click();
            Card(pool).Need<Button>().Click(); // too eager
            Run(0.6);
            EXPECT_EQ(Missions().CompleteMissionCount(), done + 1) << mission->Id;
            EXPECT_FALSE(Panels().PanelIsActive(UIPanelIds::MissionInfo));
        }
    ASSERT_TRUE(Missions().HasCompletedRequiredMissions());
    EXPECT_FALSE(CityOverviewService::CityScene()->GetNextBuilding()) << "nobody leaves without the last block";
    ClaimCases();
    Tap(*Strip().FindChild("All/NextCity"));
    Tap(Part(UIPanelIds::CityOverview_NextArea, "Window/Content/Confirm"));
    RunUntil([&] { return CityOverviewService::CityIndex() == 1 && IsInCity(); });
    // Ids begin with the city's number counted from 1, so the city with index 1 starts at 201.
    EXPECT_EQ(Missions().GetActiveMissionForPool(0)->Id, "201");
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(MissionPlayTest, ADoubleTapTakesOneReward)
{
    // Two houses fulfil the first two missions of the city card. Without the second there would be
    // nothing that a second click could wrongly claim, and the test would prove little.
    for (int house = 0; house < 2; ++house)
        Open(CityOverviewService::CityScene()->PurchasableBuildings()[size_t(house)]->InstanceGUID());
    Run(0.1);
    Panels().Show(UIPanelIds::Missions);
    Run(1);
    Button& claim = Part(UIPanelIds::Missions, "Window/Content/Rows/City/Ready/Claim").Need<Button>();
    for (int claimed : {1, 2})
    {
        claim.Click();
        Run(0.1);
        claim.Click(); // the next one is done already
        EXPECT_EQ(Missions().CompleteMissionCount(), claimed);
        Run(1);
    }
}

// The first tap claims, and the others land on the next mission, which isn't done. A single tap
// there would explain it, so the card has to tell a run of taps from a question.
TEST_F(MissionPlayTest, QuickTapsOnAMissionClaimAndExplainNothing)
{
    auto isExplained = [] { return Panels().PanelIsActive(UIPanelIds::MissionInfo); };
    // Taps per second: ten taps take 6.7 seconds at 1.5 and one second at 10.
    for (const double pace : {1.5, 3.0, 10.0})
    {
        SCOPED_TRACE(pace);
        const int claimed = Missions().CompleteMissionCount();
        DoWhatItSays(*Missions().GetActiveMissionForPool(0));
        Run(0.1);
        for (int tap = 0; tap < 10; ++tap)
        {
            SaveGameService::SaveData().CapoRevealQueue.clear(); // nobody introduces himself in between
            Card(0).Need<Button>().Click();
            Run(1 / pace);
            EXPECT_FALSE(isExplained()) << tap;
        }
        EXPECT_EQ(Missions().CompleteMissionCount(), claimed + 1);
        // Together with the wait after the last tap this makes a pause of 0.8 seconds at the
        // quickest pace. At the slowest, taps that are 0.67 seconds apart must still count as one
        // run, so the card's limit has to lie between the two.
        Run(0.7);
        Card(0).Need<Button>().Click();
        EXPECT_TRUE(isExplained()) << "after a pause he asks";
        Panels().Hide(UIPanelIds::MissionInfo);
        Run(1);
    }
}

TEST_F(MissionPlayTest, WhereverItIsClaimedTheReportsHearOfItAndTheNextCardBeginsAnew)
{
    // Both listeners write into one list, so comparing it checks the order of report and event as
    // well as their number.
    std::vector<std::string> claimed;
    EventManager::Listen<MissionEvent>(
        [&](const MissionEvent& event)
        {
            if (event.MissionStatus == "CLAIMED")
                claimed.push_back("report " + ToText(event.MissionNumber));
        });
    EventManager::Listen<Missions::Events::Claimed>([&](const Missions::Events::Claimed& event)
                                                    { claimed.push_back("event " + event.mission->Id); });
    Open(Missions().GetActiveMissionForPool(0)->buildingGuid);
    Run(2);
    EXPECT_FALSE(Card(0).FindChild("Progress")->IsActive()) << "it lights up instead";
    Panels().Show(UIPanelIds::Missions);
    Run(1);
    Part(UIPanelIds::Missions, "Window/Content/Rows/City/Ready/Claim").Need<Button>().Click();
    EXPECT_EQ(claimed, (std::vector<std::string>{"report 101", "event 101"}));
    Panels().Hide(UIPanelIds::Missions);
    Run(1);
    EXPECT_TRUE(Card(0).FindChild("Progress")->IsActive());
    EXPECT_FALSE(Card(0).FindChild("Ready")->IsActive());

    // It is done while he reads what it pays.
    Tap(Card(0));
    // The panel that explains the mission is open by now. It has to notice that the mission is
    // done and offer the reward without being opened anew.
    Open(Missions().GetActiveMissionForPool(0)->buildingGuid);
    Run(0.1);
    Part(UIPanelIds::MissionInfo, "Window/Content/Mission/Ready/Claim").Need<Button>().Click();
    EXPECT_EQ(claimed.back(), "event 102");
    // Two claims, each heard by two listeners, make four entries. A fifth would mean that one of
    // them was told twice.
    EXPECT_EQ(claimed.size(), 4u);
}

TEST_F(MissionPlayTest, AMissionThatGoesOnBehindAScreenSlidesIn)
{
    Open(Missions().GetActiveMissionForPool(0)->buildingGuid);
    Run(0.1);
    const MissionRef first = Missions().GetActiveMissionForPool(0);
    Missions().ClaimMission(*first);
    // The slide is no child of the strip but hangs beside it, below the same parent, so it can be
    // seen while a screen has taken the strip's place.
    SceneObject& slide = *Strip().Parent()->FindChild("MissionProgress/Slide");
    Panels().Show(UIPanelIds::Store);
    Run(1);
    // An open screen alone doesn't bring it in; there has to be progress to tell.
    EXPECT_FALSE(slide.IsActiveInTree());
    Open(Missions().GetActiveMissionForPool(0)->buildingGuid);
    Run(0.5);
    EXPECT_TRUE(slide.IsActiveInTree());
    Run(4);
    EXPECT_FALSE(slide.IsActiveInTree());

    // The strip tells it itself once it is back.
    CapoService::HiredCapos().front()->Level = 2;
    // One capo at level 2 is what mission 120 on the family card asks for, so there is something
    // new to slide in.
    Run(0.5);
    EXPECT_TRUE(slide.IsActiveInTree());
    Panels().Hide(UIPanelIds::Store);
    Run(0.1);
    // It leaves as soon as the store is gone: a tenth of a second later the strip itself shows the
    // progress, and the same news would stand there twice.
    EXPECT_FALSE(slide.IsActiveInTree());

    // At home as well, and there too one press pays.
    Missions().ClaimMission(*Missions().GetActiveMissionForPool(0));
    EventManager::Fire(LoadMansionEvent{}, &Missions());
    RunUntil([&] { return StatePath() == "Mansion.Mansion"; });
    Panels().Show(UIPanelIds::Store);
    Run(1);
    const MissionRef next = Missions().GetActiveMissionForPool(0);
    // The mansion is open instead of the city, so the business is changed through its record.
    // After 101 and 102 the next mission wants level 20, and the record gets 21.
    CityOverviewService::cityData().BuildingData[next->buildingGuid] =
        BuildingData(next->buildingGuid, int(next->count) + 1, BuildingStates::Owned);
    Run(0.5);
    ASSERT_TRUE(slide.IsActiveInTree());
    slide.FindChild("Card")->Need<Button>().Click();
    // No Run stands between the click and these lines: the claim and the slide's leaving both
    // happen within the click.
    EXPECT_FALSE(Missions().IsMissionActive(*next));
    EXPECT_FALSE(slide.IsActiveInTree());
}

// "60 levels in all businesses" goes on below the store.
class MissionCardTest : public MissionPlayTest
{
protected:
    MissionCardTest()
    {
        Open(CityOverviewService::CityScene()->PurchasableBuildings().front()->InstanceGUID());
        const MissionRef first = Missions().GetActiveMissionForPool(2);
        // An id in this set counts as done whatever its condition says, so the claim goes through
        // without anyone being sent to work. It brings the mission about 60 levels to the card.
        CityOverviewService::cityData().completedMissionUnclaimed.insert(first->Id);
        Missions().ClaimMission(*first);
        Run(1);
        ClaimCases();
        Panels().Show(UIPanelIds::Store);
        // Long enough for a slide that came in during these preparations to be gone again; the
        // tests start from a hidden one.
        Run(5);
    }
    // Writes the level of the first record. As just one business has been opened here, that level
    // is also the sum which the mission counts.
    static void SetLevels(int count) { CityOverviewService::cityData().BuildingData.begin()->second.Level = count; }
    bool IsSeen() const { return slide.IsActiveInTree(); }
    bool CanClaim() const { return slide.FindChild("Card/Ready")->IsActiveInTree(); }
    std::string Count() const { return slide.FindChild("Card/Progress/Count")->Need<Label>().Text(); }
    // The clock starts with the call, so whoever uses it first waits for the moment to count from.
    double SecondsUntil(const std::function<bool()>& happens)
    {
        const double start = Time::Unscaled();
        RunUntil(happens);
        return Time::Unscaled() - start;
    }

    // Set after the base's constructor has reached the city and before this constructor's body
    // runs, so the HUD is there to be searched.
    const SceneObject& slide = *Strip().Parent()->FindChild("MissionProgress/Slide");
};

TEST_F(MissionCardTest, ItStaysForASecondOnceTheBarStandsStillAndForTwoToClaim)
{
    ASSERT_FALSE(IsSeen());
    SetLevels(30);
    // The number counts up along with the bar, so the full 30/60 marks the moment at which the bar
    // comes to rest.
    RunUntil([&] { return Count() == "30/60"; });
    // One second of rest, and about 0.3 more until it has left, since IsSeen turns false only when
    // the slide is no longer active.
    EXPECT_NEAR(SecondsUntil([&] { return !IsSeen(); }), 1.3, 0.2);
    SetLevels(60);
    RunUntil([&] { return CanClaim(); });
    EXPECT_NEAR(SecondsUntil([&] { return !IsSeen(); }), 2.3, 0.2);
}

TEST_F(MissionCardTest, ItStaysWhileItsMissionGoesOnAndThenTheNextOneComes)
{
    const SceneObject& card = *slide.FindChild("Card");
    SetLevels(5);
    RunUntil([&] { return IsSeen(); });
    Run(0.5);
    for (int levels = 10; levels <= 55; levels += 5)
    {
        SetLevels(levels);
        // In the middle of it the family mission is fulfilled as well. The card may not change
        // over while its own mission still moves; pool 1 has to wait until pool 2 has come to
        // rest.
        if (levels == 30)
            CapoService::HiredCapos().front()->Level = 2;
        // The alpha is looked at in each of the 54 frames, so the slide may not even begin to fade
        // between two steps.
        for (int frame = 0; frame < 54; ++frame, Step())
            ASSERT_EQ(slide.Need<CanvasGroup>().alpha, 1) << levels;
        EXPECT_EQ(card.Need<MissionView>().CurrentMission(), Missions().GetActiveMissionForPool(2));
    }
    // Most of its time to rest has already gone by in the 54 frames after the last step, so little
    // is left before it fades or changes.
    EXPECT_LT(SecondsUntil([&] { return !IsSeen() || slide.Need<CanvasGroup>().alpha < 1; }), 0.4);
    RunUntil([&] { return card.Need<MissionView>().CurrentMission() == Missions().GetActiveMissionForPool(1); });
    EXPECT_TRUE(IsSeen());
}

TEST_F(MissionCardTest, WhatIsDoneAtTheLastMomentCanStillBeClaimed)
{
    // It rests for one second. After 0.9 it is still standing, after 1.1 it is on its way out and
    // has to turn back, and in both cases the full two seconds to claim begin anew.
    for (const double late : {0.9, 1.1}) // it stays, and it goes
    {
        SetLevels(30);
        RunUntil([&] { return IsSeen() && Count() == "30/60"; });
        Run(late);
        SetLevels(60);
        RunUntil([&] { return CanClaim(); });
        EXPECT_GT(SecondsUntil([&] { return !IsSeen(); }), 2) << late;
        // Makes the mission open again for the second pass. Lowering the level alone wouldn't do,
        // because a mission once marked as done stays done.
        CityOverviewService::cityData().completedMissionUnclaimed.clear();
        SetLevels(1);
        Run(1);
    }
}

TEST_F(MissionCardTest, TheNumberCountsUpWithTheBar)
{
    SetLevels(41);
    RunUntil([&] { return IsSeen(); });
    std::vector<int> seen;
    while (seen.empty() || seen.back() < 41)
    {
        int levels = 0, end = 0;
        // %n stores how many characters were read and isn't counted in the result, so 1 means that
        // the number was found. If end equals the length, nothing follows the "/60".
        ASSERT_EQ(std::sscanf(Count().c_str(), "%d/60%n", &levels, &end), 1) << Count();
        EXPECT_EQ(size_t(end), Count().size()) << Count();
        // The number may lag behind the bar but not run ahead of it: at a fill of 0.5 it may say
        // 30 at most. The 0.01 takes up the rounding of the float.
        EXPECT_LE(levels, 60 * slide.FindChild("Card/Progress/Bar/Filled")->Need<Image>().Fill() + 0.01);
        if (!seen.empty())
        {
            EXPECT_GE(levels, seen.back());
        }
        seen.push_back(levels);
        Step();
    }
    EXPECT_LE(seen.front(), 3);
    // More than ten different numbers on the way to 41 show that it counts instead of jumping.
    EXPECT_GT(std::set(seen.begin(), seen.end()).size(), 10u);
}

// The first gun comes over the very screens that were waiting for it.
TEST_F(MissionPlayTest, WhatIsClaimedOverAScreenIsSeenInIt)
{
    Open(Missions().GetActiveMissionForPool(0)->buildingGuid);
    Run(0.1);
    Missions().ClaimMission(*Missions().GetActiveMissionForPool(0));
    ClaimCases();
    const MissionRef mission = Missions().GetActiveMissionForPool(1);
    ASSERT_EQ(mission->Reward.type, MissionReward::WeaponCard);
    const std::shared_ptr<Capo> capo = CapoService::HiredCapos().front();
    const SceneObject& card = *Strip().Parent()->FindChild("MissionProgress/Slide/Card");
    Panels().Show(UIPanelIds::Inventory);
    // Two screens lie on top of each other, and both have shown their locks before the claim.
    // Neither is opened again, so they have to take the locks off by themselves.
    PNL_CapoDetails::Show(UIPanelIds::Mansion_CapoDetails, capo);
    Run(0.5);
    const SceneObject& tab = Part(UIPanelIds::Inventory, "Window/Content/Tabs/Weapons/Lock");
    const SceneObject& slot = Part(UIPanelIds::Mansion_CapoDetails, "Window/Content/Carries/Weapon/Locked");
    EXPECT_TRUE(tab.IsActive());
    EXPECT_TRUE(slot.IsActive());
    capo->Level = 2;
    Run(0.5);
    // A tap through the pointer, as a player would do it with the two screens open.
    Pointer::Tap(card);
    Run(0.1);
    ASSERT_FALSE(Missions().IsMissionActive(*mission));
    EXPECT_FALSE(tab.IsActive());
    EXPECT_FALSE(slot.IsActive());
}

TEST_F(MissionPlayTest, WhoeverStopsWorkingCountsNoMore)
{
    auto mission = [] { return Missions().GetActiveMissionForPool(2); };
    // Works through the card by marking missions as done and claiming them until the wanted kind
    // comes. The ASSERT also keeps the loop from going round forever if a claim is refused.
    while (mission()->ConditionType != MissionCondition::Assign_X_Capos_To_Buildings)
    {
        CityOverviewService::cityData().completedMissionUnclaimed.insert(mission()->Id);
        ASSERT_TRUE(Missions().ClaimMission(*mission()));
    }
    auto& capos = Service::Get<CapoService>();
    const auto one = CapoService::HiredCapos().front(), other = capos.MakeCapo(Rarity::Common, 1, "CapoData_001");
    capos.HireCapo(other);
    CityBuilding_Block& cafe = *CityOverviewService::CityScene()->PurchasableBuildings().front();
    Service::Get<CityOverviewService>().PurchaseBuilding(cafe);
    ClaimCases();
    const SceneObject& slide = *Strip().Parent()->FindChild("MissionProgress/Slide");
    const Label& count = Card(2).FindChild("Progress/Count")->Need<Label>();
    // AssignCapos takes the whole crew, not an addition to it: {one} after {one, other} sends the
    // other home.
    auto countAfter = [&](const std::vector<std::shared_ptr<Capo>>& workers)
    {
        Service::Get<CityOverviewService>().AssignCapos(cafe, workers);
        Run(1.2); // it counts up
        return count.Text();
    };
    EXPECT_EQ(countAfter({one, other}), "2/3");
    EXPECT_EQ(countAfter({one}), "1/3");
    Panels().Show(UIPanelIds::Store);
    Run(1);
    // Falls from 1 to 0 with the strip covered. The same step upwards follows, and that one has to
    // bring the slide.
    countAfter({});
    EXPECT_FALSE(slide.IsActiveInTree()) << "it comes for progress only";
    countAfter({one});
    EXPECT_TRUE(slide.IsActiveInTree());
}

TEST_F(MissionPlayTest, ARowPromisesWhatItPaysByNow)
{
    const MissionRef mission = Missions().GetActiveMissionForPool(0);
    ASSERT_EQ(mission->Reward.item, "Capo");
    std::set<std::string> promises;
    // Compares the row with what the reward would pay at this moment, and keeps the text. Equal
    // texts fall together in the set, so its size tells how often the promise has changed.
    auto readPromise = [&]
    {
        Run(0.5);
        const std::string promise =
            Part(UIPanelIds::Missions, "Window/Content/Rows/City/Reward/Text").Need<Label>().Text();
        EXPECT_TRUE(promise.ends_with(" " + UvUtils::AbbreviatedString(mission->Reward.Visual().Quantity))) << promise;
        promises.insert(promise);
    };
    // The list is closed before the index changes back and forth, so these two promises are read
    // from a list that has just been opened.
    for (int debts : {0, 30})
    {
        SaveGameService::SaveData().DebtCollectorIndex = debts;
        Panels().Hide(UIPanelIds::Missions);
        Run(0.5);
        Panels().Show(UIPanelIds::Missions);
        readPromise();
    }
    // What has changed in a screen above the open list counts, too.
    Panels().Show(UIPanelIds::Store);
    Run(0.5);
    // Changed while the store covers the list. Only the store is closed afterwards, so the list
    // has to read its rows anew when it comes to the top.
    SaveGameService::SaveData().DebtCollectorIndex = 60;
    Panels().Hide(UIPanelIds::Store);
    readPromise();
    EXPECT_EQ(promises.size(), 3u) << "each settled debt raises it";
}

// A fight ends with a fanfare of its own.
TEST_F(MissionPlayTest, AMissionIsHeardUnlessItIsDoneInAFight)
{
    Sound::Capture sounds;
    auto timesHeard = [&] { return std::ranges::count(sounds.Played(), "MISSION_MissionComplete"); };
    Open(Missions().GetActiveMissionForPool(0)->buildingGuid);
    Run(1);
    EXPECT_EQ(timesHeard(), 1);
    Missions().ClaimMission(*Missions().GetActiveMissionForPool(0));

    const std::vector<PreGeneratedCapoData> people{{.characterDataId = "CapoData_001"}};
    GameFSM::FSM().ChangeState("ShootOut",
                               ShootoutInfo::ForTrial(people, {{"rooms/bare", "rooms/bare_layout", people}}));
    RunUntil([&] { return StatePath() == "ShootOut.Gameplay_Main"; });
    const MissionRef next = Missions().GetActiveMissionForPool(0);
    // Fulfils the mission in the middle of the fight by writing the record of its business.
    CityOverviewService::cityData().BuildingData[next->buildingGuid] =
        BuildingData(next->buildingGuid, int(next->count) + 1, BuildingStates::Owned);
    Run(1);
    EXPECT_TRUE(Missions().AreRequirementsMet(*next));
    GameFSM::FSM().ChangeState("CityOverview");
    RunUntil([&] { return IsInCity(); });
    Run(1);
    // Still the one from before the fight: the sound is neither played during it nor made up for
    // back in the city.
    EXPECT_EQ(timesHeard(), 1);
}

TEST_F(MissionPlayTest, WhereACardHasNothingLeftTheNextOneMovesUp)
{
    // Taken while the card is still there, as a copy, because the third card has to stand at
    // exactly this point once the second is gone.
    const glm::vec2 second = *Card(1).Need<Rect>().LocalToScreen({});
    // The loop ends with the pool: no mission left gives a null reference.
    while (const MissionRef family = Missions().GetActiveMissionForPool(1))
    {
        CityOverviewService::cityData().completedMissionUnclaimed.insert(family->Id);
        Missions().ClaimMission(*family);
    }
    Run(0.1);
    EXPECT_FALSE(Card(1).IsActive());
    EXPECT_EQ(*Card(2).Need<Rect>().LocalToScreen({}), second);
}

TEST_F(MissionPlayTest, WhoHasDoneItAllInTheLastCityIsToldOnce)
{
    auto& city = Service::Get<CityOverviewService>();
    const int last = int(city.AllCitySettings().size()) - 1;
    city.SetCity(last);
    RunUntil([&] { return city.CityIndex() == last && IsInCity(); });
    // The city with index 7 starts at 100 * 8 + 1 = 801. Ids are added one by one until the
    // required number is reached, so some missions remain open for the part below.
    for (int id = 100 * (last + 1) + 1; !Missions().HasCompletedRequiredMissions(); ++id)
        CityOverviewService::cityData().completeMissions.insert(std::to_string(id));
    RunUntil([&] { return Panels().PanelIsActive(UIPanelIds::GameComplete); });
    Panels().Hide(UIPanelIds::GameComplete);
    Run(3);
    EXPECT_FALSE(Panels().PanelIsActive(UIPanelIds::GameComplete));
    EXPECT_FALSE(Strip().FindChild("All/NextCity")->IsActive());

    // There is no way on to count for: all that is left counts, everywhere in the same way.
    EXPECT_EQ(Part(UIPanelIds::HUD, "Missions/All/Missions/Progress/Title").Need<Label>().Text(), "Dunmarrow");
    Missions().DEBUG_ClaimAllMissions();
    Panels().HideAllExcept({UIPanelIds::HUD});
    Panels().Show(UIPanelIds::Missions);
    Run(0.5);
    EXPECT_EQ(Part(UIPanelIds::Missions, "Window/Content/All/Title").Need<Label>().Text(), "Dunmarrow");
    const std::string all = Format("{0} / {0}", Missions().TotalMissions());
    EXPECT_EQ(Part(UIPanelIds::HUD, "Missions/All/Missions/Progress/Count").Need<Label>().Text(), all);
    EXPECT_EQ(Part(UIPanelIds::Missions, "Window/Content/All/Count").Need<Label>().Text(), all);
    EXPECT_FALSE(Part(UIPanelIds::HUD, "Missions/All/Missions/Progress").IsActive()) << "nothing is left";
    EXPECT_TRUE(Part(UIPanelIds::Missions, "Window/Content/Done").Need<Label>().Text().starts_with("No jobs are left"));
}

// Magnolia Bay was the last city for a while, and had six missions fewer.
TEST_F(MissionPlayTest, WhoWasToldThatItIsOverFindsHisWayOn)
{
    // 3 is the index of the city entered below, so the game takes its last word there as spoken.
    SaveGameService::SaveData().LastContentCompletePopupShown = 3;
    SaveGameService::SaveData().mansionRooms[MansionRoomType::Garden] = {};
    Service::Get<CityOverviewService>().SetCity(3);
    // These are the 48 missions it had before. With six more there are 54, and as four may be left
    // over, the way on opens at 50.
    for (int id = 401; id <= 448; ++id)
        CityOverviewService::cityData().completeMissions.insert(std::to_string(id));
    RunUntil([&] { return CityOverviewService::CityIndex() == 3 && IsInCity(); });
    Run(1);
    EXPECT_FALSE(Strip().FindChild("All/NextCity")->IsActive());
    const MissionRef garden = Missions().GetActiveMissionForPool(2);
    ASSERT_EQ(garden->Id, "449");
    EXPECT_TRUE(Missions().ClaimMission(*garden)) << "a room that is open counts at once";
    EXPECT_FALSE(Strip().FindChild("All/NextCity")->IsActive()) << "four may be left over, and five are";
    EXPECT_EQ(Part(UIPanelIds::HUD, "Missions/All/Missions/Progress/Title").Need<Label>().Text(), "The next city");
    // Opening this room fulfils the next mission too. It is the 50th, which leaves four and lets
    // the button appear.
    SaveGameService::SaveData().mansionRooms[MansionRoomType::Armory] = {};
    Run(0.1);
    Missions().ClaimMission(*Missions().GetActiveMissionForPool(2));
    Run(0.1);
    EXPECT_TRUE(Strip().FindChild("All/NextCity")->IsActive());
}
