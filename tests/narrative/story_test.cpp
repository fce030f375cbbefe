/*
 * Checks when the stories of a chapter are told, and what the game holds back meanwhile. The first
 * test compares moments as plain values; the others run the whole game, bring a story about by a
 * purchase, a fight, a finished city or a direct request, and follow it through the
 * NarrativeController. A story counts as told once it was heard or left by the player, but not
 * when something else cut it short, so several tests look at that mark or start again from the
 * save.
 */
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/input.h"
#include "engine/ui/label.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/capo_service.h"
#include "game/missions/mission_service.h"
#include "game/narrative/narrative_character_controller.h"
#include "game/narrative/narrative_controller.h"
#include "game/narrative/narrative_dialogue_box.h"
#include "game/narrative/narrative_graph.h"
#include "game/shootout/shootout_data.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"
#include "game/ui/panels/doorman.h"
#include "tests/program/game_test.h"

// The moments of a chapter, and what happens in the game.
TEST(StoryMomentTest, AMomentKnowsItsFightAndItsRoom)
{
    using enum ShootoutLocation;
    // Builds both the moments that are waited for and those that happen, so the two differ only in
    // their places.
    auto fight = [](StoryPlace fight, StoryPlace room)
    { return StoryMoment{.inFight = ShootoutEvents::RoomEnter, .fight = fight, .room = room}; };
    // A number fits only while the fight isn't also the last: 2 of 3 is the second, but 2 of 2
    // isn't. For rooms, 1 of 1 still counts as the first.
    const StoryMoment second = fight({Index, 2}, {First});
    // Both places must fit. In the last fight, room 1 of 2 is too early, and only 2 of 2 will do.
    const StoryMoment last = fight({Last}, {Last});
    const struct
    {
        const char* what;
        StoryMoment now;
        bool isSecond, isLast;
    } cases[] = {
        {"second of three", fight(StoryPlace::Of(2, 3), StoryPlace::Of(1, 1)), true, false},
        {"its second room", fight(StoryPlace::Of(2, 3), StoryPlace::Of(2, 2)), false, false},
        {"second of two", fight(StoryPlace::Of(2, 2), StoryPlace::Of(1, 2)), false, false},
        {"last room of the last", fight(StoryPlace::Of(3, 3), StoryPlace::Of(2, 2)), false, true},
        {"the city", {.inCity = CityEvents::Enter}, false, false},
    };
    for (const auto& test : cases)
    {
        EXPECT_EQ(second.IsAt(test.now), test.isSecond) << test.what;
        EXPECT_EQ(last.IsAt(test.now), test.isLast) << test.what;
    }
}

class StoryTest : public GameTest
{
protected:
    StoryTest()
    {
        // Set before the city is waited for, so that stories can already come when it opens.
        hearsStories = true;
        RunUntil([&] { return IsInCity(); });
        Run(2);
    }

    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static CityOverviewScene& Scene() { return *CityOverviewService::CityScene(); }
    static bool IsSomebodySpeaking() { return NarrativeController::Instance()->HoldsPlayer(); }
    // Empty while no story is set. Otherwise the name holds the chapter's folder and the moment,
    // as in "01_little_harbour/firstBusiness".
    static std::string Story()
    {
        const Ref<NarrativeGraph>& story = NarrativeController::Instance()->CurrentDialogueScene();
        return story ? story->GraphName() : "";
    }
    static void BuyCafe() { Service::Get<CityOverviewService>().PurchaseBuilding(*Scene().GetNextBuilding()); }

    // Taps until nobody holds the player any more. The tap that closes the last line counts too,
    // so a story of three lines gives 3, and silence gives 0. A story that never ends gives 20
    // instead of hanging the test.
    int TapThrough() // how many lines it had
    {
        int lines = 0;
        Run(1); // somebody has to come first
        for (; lines < 20 && IsSomebodySpeaking(); ++lines)
        {
            Pointer::Tap(glm::vec2{960, 800});
            Run(1.2);
        }
        return lines;
    }
};

TEST_F(StoryTest, TheFirstBusinessComesWithTinoOnce)
{
    EXPECT_FALSE(IsSomebodySpeaking()) << "he may look around first";
    BuyCafe();
    RunUntil([] { return IsSomebodySpeaking(); });
    EXPECT_EQ(Story(), "01_little_harbour/firstBusiness");
    Run(1);
    EXPECT_FALSE(Panels().IsHUDActive(HUDElements::Currency));
    EXPECT_FALSE(World::Current().FindObject("Widgets")) << "nothing floats around his head";
    // Read while the story hides the HUD, to show that hiding it leaves the income as it was.
    const double cash = CityIncome::CurrencyPerMinute;
    EXPECT_EQ(TapThrough(), 3);
    Run(1);
    EXPECT_TRUE(Panels().IsHUDActive(HUDElements::Currency));
    EXPECT_TRUE(World::Current().FindObject("Widgets"));
    EXPECT_EQ(CityIncome::CurrencyPerMinute, cash);
    // Starts again from what is saved now. Three seconds would be enough for the story to come
    // back if it hadn't been marked as told.
    StartFrom(KeepSave());
    Run(3);
    EXPECT_FALSE(IsSomebodySpeaking()) << "it was saved at once";
}

TEST_F(StoryTest, WhoIsInterruptedHearsItAgainAndWhoLeavesDoesNot)
{
    BuyCafe();
    RunUntil([] { return IsSomebodySpeaking(); });
    // Leaving the city cuts the story short without marking it. On the return it comes by itself,
    // with no second purchase.
    GameFSM::FSM().ChangeState("Mansion");
    RunUntil([&] { return MansionSceneState::SceneActive; });
    EXPECT_FALSE(IsSomebodySpeaking());
    EXPECT_FALSE(NarrativeService::WasTold(0, "firstBusiness"));
    GameFSM::FSM().ChangeState("CityOverview");
    RunUntil([] { return IsSomebodySpeaking(); });
    Run(1);
    // Escape is the player's own choice, so this time the story is marked although he didn't hear
    // its end.
    Input::KeyDown("Escape");
    Input::KeyUp("Escape");
    Run(1);
    EXPECT_FALSE(IsSomebodySpeaking());
    EXPECT_TRUE(NarrativeService::WasTold(0, "firstBusiness"));
    // Checked after both ways of ending, as a wish left standing would outlive the story.
    EXPECT_FALSE(DoNotDisturb::IsWished());
}

TEST_F(StoryTest, AStoryWhosePlaceIsTakenIsToldAgain)
{
    BuyCafe();
    RunUntil([] { return IsSomebodySpeaking(); });
    const auto other = NarrativeGraph::OfLine("Tutorial_House");
    // Takes the place of the story that is being told. That one has to wait for as long as the
    // other stands, here three seconds, and returns after the single tap that ends it.
    EventManager::Fire(NarrativeEvents::RequestNarrative{other}, other);
    Run(3);
    EXPECT_EQ(Story(), other->GraphName()) << "it lets the other one end";
    Pointer::Tap(glm::vec2{960, 800});
    RunUntil([] { return Story() == "01_little_harbour/firstBusiness"; });
    EXPECT_FALSE(NarrativeService::WasTold(0, "firstBusiness"));
}

// The player's man is whoever speaks for the family. He is there once, also when the conversation goes on later.
TEST_F(StoryTest, ThePlayersManHasAFaceAndAName)
{
    // Two names for one man: "Player" and "Capo" must both lead to the same person.
    const auto story = NarrativeGraph::Read(Json::Parse(R"([{ "speaker": "Player", "text": "Story_1_FirstBusiness_1" },
                                                            { "speaker": "Capo", "text": "Story_1_FirstBusiness_2" }])"),
                                            "his");
    const SceneObject& panel = Panels().GetPanel(UIPanelIds::Narrative).GetObject();
    // The second round uses the same graph and owner after an exit, where a second figure could be
    // added to the first.
    for (int time = 0; time < 2; ++time)
    {
        EventManager::Fire(NarrativeEvents::RequestNarrative{story, story, ExitAnytimeSettings{true, false}}, story);
        Run(2);
        const auto people = panel.FindAll<NarrativeCharacterController>(false);
        // Stops the test if nobody is there, because the first of them is used right below.
        ASSERT_EQ(people.size(), 1u);
        EXPECT_NE(people[0]->GetObject().FindInChildren<Image>()->PictureName(), "");
        EXPECT_EQ(panel.FindInChildren<NarrativeCharacterNameBox>()->GetObject().FindInChildren<Label>()->Text(),
                  "Tino Marrow");
        NarrativeController::Instance()->UI_ExitNarrativeScene();
        Run(1);
    }
}

// Nobody shoots before the last word.
TEST_F(StoryTest, AFightWaitsForItsStory)
{
    auto& city = Service::Get<CityOverviewService>();
    std::vector<int> rivals;
    // Gathers the businesses that have to be fought for, in the city's order. The second of them,
    // at index 1, is what makes the story "secondFight".
    for (const BuildingMetadata& business : city.CurrentCitySettings().Buildings)
        if (business.HasShootout())
            rivals.push_back(business.Guid);
    ShootoutInfo fight = ShootoutInfo::ForBlock(city.CurrentCitySettings(), 0, rivals.at(1));
    fight.PlayerCapos = CapoService::HiredCapos();
    GameFSM::FSM().ChangeState("ShootOut", fight);
    RunUntil([] { return IsSomebodySpeaking(); });
    EXPECT_EQ(Story(), "01_little_harbour/secondFight");
    // Taken only now, when somebody speaks and the scene therefore exists.
    const ShootoutScene& scene = *Service::Get<ShootoutService>().ActiveShootoutScene;
    Run(1);
    EXPECT_FALSE(scene.IsFighting());
    EXPECT_EQ(TapThrough(), 4);
    // The fight starts by itself after the last line, with nothing more to press.
    RunUntil([&] { return scene.IsFighting(); });
}

// The end comes when the last mission that is needed has been claimed, and its paper until he has closed it.
TEST_F(StoryTest, TheLastCityEndsInHerOffice)
{
    auto& city = Service::Get<CityOverviewService>();
    const int last = int(city.AllCitySettings().size()) - 1;
    // These two moments would come first in the new city, so they are marked as told before it is
    // set.
    for (const char* moment : {"arriving", "firstBusiness"})
        SaveGameService::SaveData().viewedNarrativeHashList.push_back(NarrativeService::IdOf(last, moment));
    city.SetCity(last);
    RunUntil([&] { return CityOverviewService::CityIndex() == last && IsInCity(); });
    // Ids follow the city's number: with eight cities the first is 801, then 802 and so on. The
    // condition is asked again after each one, so no more are completed than the end needs.
    for (int id = 100 * (last + 1) + 1; !Service::Get<MissionService>().HasCompletedRequiredMissions(); ++id)
        CityOverviewService::cityData().completeMissions.insert(std::to_string(id));
    RunUntil([] { return IsSomebodySpeaking(); });
    EXPECT_EQ(Story(), "08_dunmarrow/theEnd");
    EXPECT_EQ(TapThrough(), 6);
    RunUntil([] { return Panels().PanelIsActive(UIPanelIds::GameComplete); });
    // The game is left with the paper still open, so it has to come back after the start. Only
    // once it is confirmed does it stay away.
    StartFrom(KeepSave());
    RunUntil([] { return Panels().PanelIsActive(UIPanelIds::GameComplete); });
    Panels().GetPanel(UIPanelIds::GameComplete).UI_ClosePopup_Confirm();
    Run(3);
    EXPECT_FALSE(Panels().PanelIsActive(UIPanelIds::GameComplete));
    EXPECT_FALSE(IsSomebodySpeaking());
}

// A story that is broken costs only itself.
TEST_F(StoryTest, ALineWithoutATextEndsTheStoryAndNothingElse)
{
    // The first line is whole and the second has no text, so the story begins normally and breaks
    // on the way.
    const auto story = NarrativeGraph::Read(
        Json::Parse(R"([{ "speaker": "Tino", "text": "Story_1_FirstBusiness_1" }, { "speaker": "Tino" }])"), "broken");
    EventManager::Fire(NarrativeEvents::RequestNarrative{story}, story);
    Run(1);
    EXPECT_TRUE(IsSomebodySpeaking());
    // How many taps it takes doesn't matter here, only that the player is free afterwards and the
    // panel has closed.
    TapThrough();
    EXPECT_FALSE(IsSomebodySpeaking());
    Run(1);
    EXPECT_FALSE(Panels().PanelIsActive(UIPanelIds::Narrative));
    EXPECT_TRUE(std::ranges::any_of(log.Lines(), [](const auto& line) { return line.severity == Severity::Error; }));
}
