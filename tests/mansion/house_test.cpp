/*
 * Tests the house by playing in it: a test enters, lets frames pass, taps, clicks or turns the
 * wheel, and then looks at the panels, the chosen room, the camera and the actors. What is saved,
 * set or unlocked before Enter decides how the house is found, so the order of these calls
 * matters. Travel, panels and walking take time, so Run or RunUntil mostly stands between a deed
 * and the look at its outcome. The signs, the art and the actors belong to the visit and are
 * looked up in the current world after Enter.
 */
#include "engine/draw/camera.h"
#include "engine/scene/navigation.h"
#include "engine/ui/canvas.h"
#include "engine/ui/input.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_events.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/hud/hud_navigation.h"
#include "game/hud/ui_navigation_notification.h"
#include "game/mansion/house/actor_brain_mansion.h"
#include "game/mansion/house/mansion_art.h"
#include "game/mansion/house/mansion_capo_actor_manager.h"
#include "game/mansion/house/mansion_room_art.h"
#include "game/mansion/house/mansion_scene.h"
#include "game/mansion/house/ui_mansion_candidate.h"
#include "game/mansion/house/ws_mansion_room_currency.h"
#include "game/mansion/house/ws_mansion_room_operation.h"
#include "game/records/shootout_result.h"
#include "game/shootout/actors/actor_appearance.h"
#include "game/shootout/actors/actor_movement.h"
#include "game/tutorial/ftue_step.h"
#include "tests/mansion/mansion_test.h"
#include "tests/program/refusals.h"

#include <malloc.h>
#include <map>
#include <set>

#ifdef __SANITIZE_ADDRESS__
// Declared by hand. AddressSanitizer brings its own allocator, so the figures of mallinfo2 would
// not show what was asked for.
extern "C" size_t __sanitizer_get_current_allocated_bytes();
#endif

// The house that the player can walk his eyes through.
class HouseTest : public MansionTest
{
protected:
    HouseTest() { Save().hudEnabled = true; }

    void Leave()
    {
        EventManager::Fire(LoadCityEvent{}, std::string("test"));
        RunUntil([&] { return IsInCity() && !IsCurtainDown(); });
    }
    static MansionCapoActorManager& Family() { return *World::Current().Find<MansionCapoActorManager>(); }
    static std::vector<Ref<WS_MansionRoomCurrency>> Bubbles()
    {
        std::vector<Ref<WS_MansionRoomCurrency>> all;
        for (WS_MansionRoomCurrency* bubble : World::Current().FindAll<WS_MansionRoomCurrency>())
            all.emplace_back(bubble);
        return all;
    }
    // Fills up to count and does not add count: with 2 hired, Hire(5) makes 3 more, of the
    // rarities 2, 3 and 0. The rarities go round, so a big family has some of each value from 0 to
    // 3.
    void Hire(int count)
    {
        auto& capos = Service::Get<CapoService>();
        while (CapoService::NumHiredCapos() < count)
            capos.HireCapo(capos.MakeCapo(Rarity(CapoService::NumHiredCapos() % 4)));
    }
};

TEST_F(HouseTest, TheTabLeadsThereAndBackAgain)
{
    auto tabs = World::Current().Find<HUD_Navigation>(true);
    ASSERT_TRUE(tabs);
    tabs->SetHUDLocked(false);
    tabs->GetObject().FindChild("Mansion")->Need<Button>().Click();
    RunUntil([&] { return StatePath() == "Mansion.Mansion" && !IsCurtainDown(); });
    Run(0.2);
    tabs->GetObject().FindChild("City")->Need<Button>().Click();
    // The expectation stands in the condition, so it is checked whenever RunUntil asks, along the
    // whole way and not just on arrival.
    RunUntil(
        [&]
        {
            const SceneObject* widgets = World::Current().FindObject("Widgets");
            EXPECT_FALSE(widgets && widgets->Need<Canvas>().EffectiveMode() == CanvasMode::Screen)
                << "what floats over the city lies over the curtain";
            return IsInCity() && !IsCurtainDown();
        });
    EXPECT_TRUE(Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Vignette))
        << "it belongs to every place";
    // Both are static and would outlive the scene if leaving it didn't clear them.
    EXPECT_FALSE(IMansionScene::Active);
    EXPECT_FALSE(IMansionCapoActorManager::Active);
}

TEST_F(HouseTest, MessagesOfTheCityStayThere)
{
    const SceneObject& hud = Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::HUD).GetObject();
    auto isTold = [&]
    {
        return std::ranges::any_of(hud.FindAll<UI_NavigationNotification>(), [](const auto* banner)
                                   { return banner->IsTelling(LocStruct("Navigation_Locked_HZZ1Gt", {"7"})); });
    };
    for (const bool byKey : {false, true})
    {
        EventManager::Fire(TextNotificationData{"Navigation_Locked_HZZ1Gt", "7", 60}, std::string("test"));
        Run(0.5);
        EXPECT_TRUE(isTold());
        if (byKey)
        {
            Input::KeyDown("Escape");
            Input::KeyUp("Escape");
        }
        else
            hud.FindChild("Navigation/Mansion")->Need<Button>().Click();
        RunUntil([&] { return StatePath() == "Mansion.Mansion" && !IsCurtainDown(); });
        EXPECT_FALSE(isTold()) << (byKey ? "by Escape" : "by the tab");
        Leave();
    }
}

TEST_F(HouseTest, WhoeverCannotGetInIsBackInTheCity)
{
    bool isClosed = true;
    // Throws at the first scene and not at later ones, so that the way back isn't barred too. The
    // flag also tells that the handler was reached: without it RunUntil could end at once, as he
    // starts in the city.
    GameScene::OnSceneInit.Add(
        [&]
        {
            if (std::exchange(isClosed, false))
                throw InvalidOperationError("The key is gone");
        });
    EventManager::Fire(LoadMansionEvent{}, std::string("test"));
    RunUntil([&] { return !isClosed && IsInCity() && !IsCurtainDown(); });
    // The handler refers to a local of this test and must not stay behind in the static event.
    GameScene::OnSceneInit.Clear();
    EXPECT_TRUE(log.Has(Severity::Error, "The mansion can't be shown"));
}

TEST_F(HouseTest, ATapOpensARoomEmptiesItAndShowsItsWindow)
{
    // Otherwise the tap on the garden would choose the room, to show the debts, instead of just
    // fetching its roses.
    Save().HasSeenDebtCollector = true;
    Enter();
    Run(0.5);
    const size_t count = Bubbles().size();
    EXPECT_EQ(count, 6u) << "Office, Garden, Armory, Library, Garage and Dining room make something";
    for (int visit = 0; visit < 2; ++visit)
    {
        // Gives the rooms time to fill. On the first visit a tap on a locked room's sign opens it;
        // a room that was open already, as they all are on the second visit, must yield something.
        Wait(600);
        if (visit > 0)
            Record(MansionRoomType::Armory).level = 2; // until then components lead to its furniture
        for (const Ref<WS_MansionRoomCurrency>& bubble : Bubbles())
        {
            const MansionRoomSettings& room = bubble->Room().Settings();
            const double before = Balance(room.currencyType);
            const bool wasOpen = Mansion().GetRoomUnlockedState(room) == MansionRoomState::Unlocked;
            Pointer::Tap(bubble->GetObject());
            Run(0.1);
            EXPECT_EQ(Mansion().GetRoomUnlockedState(room), MansionRoomState::Unlocked) << room.name;
            EXPECT_FALSE(House().SelectedRoom()) << "a bubble's tap chooses nothing behind it";
            if (wasOpen)
            {
                EXPECT_GT(Balance(room.currencyType), before) << room.name;
            }
        }
    }
    Run(1);
    Pointer::Tap(Bubbles().back()->GetObject());
    Run(0.1);
    EXPECT_EQ(House().SelectedRoom(), &Bubbles().back()->Room()) << "there is nothing more to fetch";
}

TEST_F(HouseTest, ALockedRoomShakesItsSignWhereverItIsTapped)
{
    for (MansionRoomSettings& room : SettingsAssets::Get<MansionSettings>()->roomSettings)
        if (room.type == MansionRoomType::Library)
            room.cityLevelRequired = 5;
    Enter();
    Run(0.5);
    // Kept in a local, as sign points into it and a second call would return another list.
    const auto bubbles = Bubbles();
    const auto sign = std::ranges::find_if(bubbles, [](const auto& bubble)
                                           { return bubble->Room().Type() == MansionRoomType::Library; });
    ASSERT_NE(sign, bubbles.end());
    const Refusals refusals;
    Pointer::Tap((*sign)->GetObject());
    Run(0.1);
    (*sign)->Room().OnSelect();
    // One refusal comes from the tap on the sign and one from choosing the room itself; the same
    // sign shows both.
    EXPECT_EQ(refusals.By(), std::vector(2, &(*sign)->GetObject()));
    EXPECT_FALSE(House().SelectedRoom());
}

TEST_F(HouseTest, LessonsCanShowHimEachRoom)
{
    Enter();
    auto& camera = *World::Current().Find<CameraController>();
    for (const char* point : {"Mansion_Intro", "Mansion_Garden", "Mansion_Office", "Mansion_WarRoom", "Mansion_Armory"})
    {
        FTUE_Step_Base step{.Type = FTUE_Step_Type::CameraFocus};
        step.CameraFocusPoint = point;
        // Held in a local, since a task that nobody holds is stopped.
        const Task<bool> shown = step.Show(0);
        Run(0.1);
        EXPECT_TRUE(shown.IsDone() && camera.HasFocus()) << point;
        camera.ClearFocus();
    }
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(HouseTest, FromAsFarAsHeMayGoHeSeesAllSignsInAnyWindow)
{
    Enter();
    Run(0.5);
    const Camera& eye = World::Current().Find<CameraController>()->GameCamera();
    auto expectWhole = [](const char* when)
    {
        for (const Ref<WS_MansionRoomCurrency>& bubble : Bubbles())
        {
            const Area place = bubble->GetObject().Need<Rect>().ScreenArea();
            EXPECT_TRUE(Area({0, 0}, Screen::Size()).Contains(place.Middle()))
                << bubble->GetObject().name << ", " << when << ", " << Screen::Size().x;
        }
    };
    for (const glm::vec2 window : {glm::vec2(1920, 1080), glm::vec2(1080, 2400), glm::vec2(2560, 1080)})
    {
        Screen::SetSize(window);
        Run(0.1);
        expectWhole("at once");
        // The size that shows the whole house depends on the window, so the wheel is measured
        // against this and not against a fixed number.
        const float whole = eye.size;
        Input::Wheel(window * 0.5f, 1);
        Run(1.5);
        EXPECT_GT(eye.size, whole * 0.7f) << "a notch is a part of the way";
        Input::Wheel(window * 0.5f, 4);
        Run(1.5);
        EXPECT_NEAR(eye.size, 5, 0.1f);
        // One notch and four more led in to 5; twice two lead out again, with a Run after each
        // pair. They are turned away from the window's middle, and still he must end with the
        // signs in sight.
        for (int turn = 0; turn < 2; ++turn, Run(1.5))
            Input::Wheel(window * 0.4f, -2);
        EXPECT_NEAR(eye.size, whole, 0.1f);
        expectWhole("after he has come back");
    }
}

// However many debts he has settled, and so however soon the next rose is there.
TEST_F(HouseTest, ATapOnTheGardenFindsTheWayToTheDebts)
{
    const MansionRoomSettings& garden = Room(MansionRoomType::Garden);
    Mansion().UnlockRoom(garden);
    Enter();
    Run(0.5);
    auto tap = [&]
    {
        for (const auto& bubble : Bubbles())
            if (bubble->Room().Type() == MansionRoomType::Garden)
                Pointer::Tap(bubble->GetObject());
        Run(0.5);
        // Asked before the panels are hidden, since closing them leaves the garden. They are
        // hidden so that the next tap finds the house as this one did.
        const bool leadsToDebts = House().SelectedRoom() != nullptr;
        for (PanelID panel : {UIPanelIds::Mansion_DebtCollectors_FTUE, UIPanelIds::Mansion_DebtCollectors})
            Service::Get<DunmarrowUIPanelService>().Hide(panel);
        Run(1);
        return leadsToDebts;
    };
    Wait(600);
    const double roses = Balance(CurrencyTypes::Capo);
    EXPECT_TRUE(tap()) << "he has never seen them";
    EXPECT_GT(Balance(CurrencyTypes::Capo), roses);
    Save().HasSeenDebtCollector = true;
    Wait(600);
    EXPECT_FALSE(tap()) << "he wants his roses";
    EXPECT_LT(Mansion().GetRoomCurrentCurrency(garden), 1);
    // With 32 capos a single Wait(1) brings at least one rose, where the taps above had 600. If
    // one rose were enough to be worth fetching, he would hardly get past the sign to the debts.
    Save().DebtCollectorIndex = 40;
    HireCapos(32); // it holds a minute for each
    Wait(1);
    EXPECT_GE(Mansion().GetRoomCurrentCurrency(garden), 1);
    EXPECT_TRUE(tap()) << "and not a handful of them";
}

TEST_F(HouseTest, EverybodyIsAtHomeOnceAndHasSomethingToDo)
{
    Hire(30);
    Enter();
    std::set<const Capo*> seen;
    for (const auto& actor : Family().Actors())
        EXPECT_TRUE(seen.insert(&actor->CapoData()).second) << "twice at home";
    for (const auto& capo : CapoService::HiredCapos())
        EXPECT_TRUE(seen.contains(capo.get())) << capo->Name() << " is missing";

    // Walkers are counted once a second, so 30 people or more over 180 seconds give at least 5400
    // samples. Fewer than 180 * 15 = 2700 of them walking means that on average less than half are
    // on their way.
    int walkers = 0, idlers = 0, besideTheirPlace = 0, longestStand = 0;
    std::map<const Actor_Base*, std::pair<glm::vec3, int>> stoodSince;
    std::map<const Actor_Base*, const MansionIdleActivity*> idledBefore;
    std::map<const Actor_Base*, bool> wasBeside;
    std::set<std::string> posesOfWatchers;
    for (int second = 0; second < 180; ++second)
    {
        Run(1);
        // Made anew each second: two may use a place one after the other, but not at once.
        std::set<const MansionIdleActivity*> places;
        for (const auto& actor : Family().Actors())
        {
            auto& brain = dynamic_cast<ActorBrain_Mansion&>(actor->Brain());
            ASSERT_TRUE(brain.CurrentActivity());
            EXPECT_TRUE(places.insert(brain.CurrentActivity()).second) << "two at one place";
            walkers += !brain.IsIdling();
            // Whoever meets somebody in a door goes elsewhere before long.
            const glm::vec3 where = actor->GetObject().Position();
            // Where he stood when the count began, and in which second. Idling or a distance of
            // more than 0.5 starts it again: whoever stopped at second 40 and is still there at 47
            // has stood for 7.
            auto& [stood, since] = stoodSince[actor.Get()];
            if (brain.IsIdling() || glm::distance(where, stood) > 0.5f)
                std::tie(stood, since) = std::pair(where, second);
            longestStand = std::max(longestStand, second - since);
            const MansionIdleActivity* place = brain.IsIdling() ? brain.CurrentActivity() : nullptr;
            // Stores his place and compares it with that of a second ago, so he is looked at from
            // the second check at the same place on.
            if (std::exchange(idledBefore[actor.Get()], place) != place || !place)
                continue; // his figure may still slide onto the chair
            ++idlers;
            if (place->parameterName == "Watches")
                posesOfWatchers.insert(actor->Appearance().Anim()->CurrentState(6).state->name);
            // Nobody who passes pushes him away; his figure may take a moment longer to the chair.
            const bool isBeside = glm::distance(actor->Appearance().Anim()->GetObject().Position(),
                                                place->GetObject().Position()) > 0.02f;
            // Counts him if he is beside his place at two checks running. The exchange has to come
            // first: were isBeside asked before it, a false one would skip the exchange and leave
            // an old true behind.
            besideTheirPlace += std::exchange(wasBeside[actor.Get()], isBeside) && isBeside;
        }
    }
    EXPECT_EQ(besideTheirPlace, 0) << "of " << idlers << ": they sit in the air";
    EXPECT_LT(longestStand, 10) << "seconds on the way";
    EXPECT_EQ(posesOfWatchers, (std::set<std::string>{"Watches", "WatchesHandsBehindBack", "WatchesHandsOnHips"}));
    EXPECT_GT(walkers, 30) << "the house is alive";
    EXPECT_LT(walkers, 180 * 15) << "most have something to do";
}

TEST_F(HouseTest, WhoJoinsMeanwhileIntroducesHimselfHere)
{
    Enter();
    Run(1);
    const auto capo = Service::Get<CapoService>().GenerateCapoFromId("CapoData_005", true, true);
    // Queued while he is already in the house: the dossier must open here, without a way to
    // another place.
    Save().CapoRevealQueue = {capo->characterDataId};
    Run(3);
    EXPECT_TRUE(Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Mansion_Dossier));
    EXPECT_EQ(StatePath(), "Mansion.Mansion");
}

// Whoever is hired while the player looks on comes out of the foyer.
TEST_F(HouseTest, CandidatesWaitInTheFoyerUntilTheyAreHired)
{
    auto& capos = Service::Get<CapoService>();
    capos.SpawnUnhiredCapo();
    Enter();
    const Ref<UI_MansionCandidate> sign = World::Current().Find<UI_MansionCandidate>();
    ASSERT_TRUE(sign);
    const CapoService::CapoRef candidate = CapoService::UnhiredCapos().front();
    // Searches by the capo on each call, and needs the candidate to have an actor in the house,
    // before he is hired and after.
    auto brain = [&]() -> ActorBrain_Mansion&
    {
        const auto& actors = Family().Actors();
        const auto found = std::ranges::find_if(actors, [&](auto& a) { return &a->CapoData() == candidate.get(); });
        return dynamic_cast<ActorBrain_Mansion&>((*found)->Brain());
    };
    EXPECT_FALSE(brain().CurrentActivity()->isHiredActivity);
    sign->UI_OnSelected(); // his dossier covers everything
    Run(1);
    EXPECT_TRUE(Doorman::IsAnythingOpen());
    capos.HireCapo(candidate);
    // Longer than the 4.5 seconds after which the sign is gone below. It is still there when the
    // dossier closes, so its time doesn't run while it is covered.
    Run(6);
    EXPECT_TRUE(brain().CurrentActivity()->isHiredActivity);
    Service::Get<DunmarrowUIPanelService>().GoBackFromAll();
    Run(3.5);
    ASSERT_TRUE(sign) << "his face";
    EXPECT_TRUE(sign->GetObject().FindChild("Added")->IsActiveInTree());
    Run(1);
    // Nobody has assigned to sign; a Ref turns false when its object is gone.
    EXPECT_FALSE(sign);
}

TEST_F(HouseTest, NewFurnitureIsSeen)
{
    Mansion().UnlockRoom(Room(MansionRoomType::Armory));
    Mansion().UnlockRoom(Room(MansionRoomType::Garden));
    Enter();
    auto look = []
    {
        std::string names;
        for (const Ref<SceneObject>& part :
             World::Current().Find<MansionArt>()->Room(MansionRoomType::Armory).GetObject().Children())
            names += part->name + " ";
        return names;
    };
    EXPECT_EQ(look(), "Bubble Stage_01_Armory ");
    // Three upgrades without a frame between them lead from level 1 to 4. After 2.5 seconds one
    // stage must stand there, and the old one must be gone from the children.
    for (int level = 2; level <= 4; ++level)
        Mansion().CompleteUpgrade(Room(MansionRoomType::Armory));
    Run(2.5);
    EXPECT_EQ(look(), "Bubble Stage_02_Armory ");
}

// The arrows pass by rooms without a window, and each room closes what it has opened.
TEST_F(HouseTest, ArrowsLeadThroughTheRoomsThatAreOpen)
{
    for (auto room :
         {MansionRoomType::Garden, MansionRoomType::Armory, MansionRoomType::WarRoom, MansionRoomType::Library})
        Mansion().UnlockRoom(Room(room));
    Enter();
    auto select = [&](MansionRoomType type)
    {
        for (const auto& bubble : Bubbles())
            if (bubble->Room().Type() == type)
                bubble->Room().OnSelect();
        Run(0.5);
    };
    select(MansionRoomType::Office);
    std::string way;
    // The room is noted before each step, so four turns give the start and three steps, the last
    // of which comes round to the office. The garden and the war room are open and still not on
    // the way.
    for (int i = 0; i < 4; ++i)
    {
        way += ToText(House().SelectedRoom()->Type()) + " ";
        // Asked for before the selection is cleared, as it counts from the selected room.
        MansionRoomArt* next = House().GetNextAvailableRoomFromCurrent(1);
        House().ClearSelection();
        next->OnSelect();
        Run(0.5);
    }
    EXPECT_EQ(way, "Office Armory Library Office ");
    House().ClearSelection();
    Run(0.5);
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    for (PanelID panel : {UIPanelIds::Mansion_Room, UIPanelIds::Mansion_RoomCurrency})
        EXPECT_FALSE(panels.PanelIsActive(panel));
}

TEST_F(HouseTest, TheWarRoomsSignClosesTheRoomThatWasOpen)
{
    for (auto room : {MansionRoomType::Armory, MansionRoomType::WarRoom})
        Mansion().UnlockRoom(Room(room));
    Enter();
    // Puts both panels into one text, so that a comparison with "room " also says that the errands
    // are closed.
    auto opened = [&]
    {
        Run(0.5);
        auto& panels = Service::Get<DunmarrowUIPanelService>();
        return std::string(panels.PanelIsActive(UIPanelIds::Mansion_RoomCurrency) ? "room " : "") +
               (panels.PanelIsActive(UIPanelIds::Mansion_OperationsList) ? "errands" : "");
    };
    House().SelectRoom(MansionRoomType::Armory);
    EXPECT_EQ(opened(), "room ");
    World::Current().Find<WS_MansionRoomOperation>()->UI_BtnClicked();
    EXPECT_EQ(opened(), "errands");
    House().ClearSelection();
    EXPECT_EQ(opened(), "");
    House().SelectRoom(MansionRoomType::Armory);
    EXPECT_EQ(opened(), "room ");
}

// Of what was asked for and not given back; the process keeps more.
static double MegabytesInUse()
{
#ifdef __SANITIZE_ADDRESS__
    return double(__sanitizer_get_current_allocated_bytes()) / 1e6;
#else
    // glibc counts big blocks, which it maps one by one, in hblkhd and not in uordblks; without
    // them a big block left behind would go unseen.
    return double(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6;
#endif
}

TEST_F(HouseTest, TwentyVisitsLeaveNothingBehind)
{
    Hire(30);
    double before = 0;
    for (int visit = 0; visit < 20; ++visit)
    {
        Enter();
        Run(1);
        Leave();
        // Measured after the tenth visit. The ten that follow may add 2 megabytes together, so a
        // loss of more than 0.2 a visit fails.
        if (visit == 9) // by now everything has been there once
            before = MegabytesInUse();
    }
    EXPECT_LT(MegabytesInUse(), before + 2);
}

TEST_F(HouseTest, EachPlaceCanBeReached)
{
    Hire(1);
    auto settings = SettingsAssets::Get<MansionSettings>();
    for (size_t count : {33, 43}) // 3 of them for candidates
    {
        // Has to come before Enter. The first pass asks level 7 for these rooms, the second level
        // 1, and by then the other rooms have been unlocked too, which makes ten places more.
        for (MansionRoomSettings& room : settings->roomSettings)
            if (room.visualUnlockOnly)
                room.cityLevelRequired = count > 33 ? 1 : 7;
        Enter();
        NavigationAgent& walker = Family().Actors().front()->Movement().PathAgent();
        const auto places = World::Current().Find<MansionArt>()->GetRoomIdleActivities();
        EXPECT_EQ(places.size(), count);
        // No frame passes in this loop, so the walker stays where he is and each way is searched
        // from the same spot.
        for (const Ref<MansionIdleActivity>& place : places)
            EXPECT_TRUE(walker.SetDestination(place->GetObject().Position())) << place->GetObject().Path();
        Leave();
        for (const MansionRoomSettings& room : Mansion().Settings().roomSettings)
            Mansion().UnlockRoom(room);
    }
}

TEST_F(HouseTest, WhoeverComesMeanwhileComesThroughTheGate)
{
    Enter();
    Run(1);
    Service::Get<CapoService>().SpawnUnhiredCapo();
    const Actor_Mansion& guest = *Family().Actors().back();
    auto depth = [&] { return guest.GetObject().Position().z; };
    const auto& brain = dynamic_cast<ActorBrain_Mansion&>(guest.Brain());
    // No frame has passed since he was made, so this is where he begins. From here z grows to more
    // than -10.5 in the foyer, and he has 15 seconds for the way.
    EXPECT_LT(depth(), -18);
    Run(1);
    EXPECT_FALSE(brain.IsIdling());
    EXPECT_TRUE(guest.Input().CanFidget) << "on his way";
    Run(14);
    EXPECT_GT(depth(), -10.5f) << "he is in the foyer";
    EXPECT_TRUE(brain.IsIdling());
    RunUntil([&] { return guest.Appearance().Anim()->CurrentState(8).Is("Fidget"); });
}

// The room, "Furnish", and a bit of gold: nine times.
TEST_F(HouseTest, TheArmoryIsFurnishedFromItsWindow)
{
    Mansion().UnlockRoom(Room(MansionRoomType::Armory));
    Give(CurrencyTypes::Mansion, 10000);
    Give(CurrencyTypes::Hard, 10000);
    Enter();
    Run(0.5);
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    auto window = [&]() -> SceneObject& { return panels.GetPanel(UIPanelIds::Mansion_RoomCurrency).GetObject(); };
    const MansionRoomArt& armory = World::Current().Find<MansionArt>()->Room(MansionRoomType::Armory);
    for (int level = 2; level <= 10; ++level)
    {
        // Worked out anew for each level, as the camera need not stand where it stood before.
        Pointer::Tap(*Camera::Main()->WorldToScreen(armory.GetObject().Position() + glm::vec3(1.5f, 0, -2)));
        // The click has to wait until the window has come to rest, not just until it is active.
        RunUntil([&] { return panels.PanelIsActive(UIPanelIds::Mansion_RoomCurrency) && !panels.PanelsAnimating(); });
        window().FindChild("Window/Furnish")->Need<Button>().Click();
        Run(0.2);
        EXPECT_TRUE(Record(MansionRoomType::Armory).IsUpgrading());
        window().FindChild("Window/Skip")->Need<Button>().Click();
        // Leaves time for the upgrade to be shown and the room to be let go. The next turn relies
        // on that, as it opens the window again by a tap.
        Run(2.5);
        EXPECT_EQ(Record(MansionRoomType::Armory).level, level);
        EXPECT_FALSE(House().SelectedRoom());
    }
}

// Whoever comes home from a debt finds the next one: won or lost.
TEST_F(HouseTest, TheWayBackFromADebtLeadsToTheGarden)
{
    Mansion().UnlockRoom(Room(MansionRoomType::Garden));
    // Goes straight to the state with a lost fight as its argument. Nobody taps anything
    // afterwards, so the room selected below comes from this result alone.
    GameFSM::FSM().ChangeState("Mansion", ShootoutResult{.Result = false});
    RunUntil([&] { return StatePath() == "Mansion.Mansion"; });
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    ASSERT_TRUE(House().SelectedRoom());
    EXPECT_TRUE(panels.PanelIsActive(UIPanelIds::Mansion_DebtCollectors));
    Run(1);
    panels.Hide(UIPanelIds::Mansion_DebtCollectors);
    Run(1);
    EXPECT_FALSE(House().SelectedRoom()) << "who closes the ladder leaves the garden";
}
