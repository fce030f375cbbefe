#include "engine/scene/animator.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include "game/city/city_events.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/hud/hud_navigation.h"
#include "game/mansion/house/actor_brain_mansion.h"
#include "game/mansion/house/mansion_capo_actor_manager.h"
#include "game/mansion/house/mansion_room_art.h"
#include "game/mansion/house/mansion_scene.h"
#include "game/mansion/house/ws_mansion_room_currency.h"
#include "tests/mansion/mansion_test.h"

#include <set>

// The house that the player can walk his eyes through.
class HouseTest : public MansionTest
{
protected:
    HouseTest() { Save().hudEnabled = true; }

    void Enter()
    {
        EventManager::Fire(LoadMansionEvent{}, std::string("test"));
        RunUntil([&] { return StatePath() == "Mansion.Mansion" && !IsCurtainDown(); });
    }
    void Leave()
    {
        EventManager::Fire(LoadCityEvent{}, std::string("test"));
        RunUntil([&] { return IsInCity() && !IsCurtainDown(); });
    }
    static bool IsCurtainDown() { return Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Loading); }
    static MansionScene& House() { return *World::Current().Find<MansionScene>(); }
    static MansionCapoActorManager& Family() { return *World::Current().Find<MansionCapoActorManager>(); }
    static std::vector<Ref<WS_MansionRoomCurrency>> Bubbles()
    {
        std::vector<Ref<WS_MansionRoomCurrency>> all;
        for (WS_MansionRoomCurrency* bubble : World::Current().FindAll<WS_MansionRoomCurrency>())
            all.emplace_back(bubble);
        return all;
    }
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
    RunUntil([&] { return IsInCity() && !IsCurtainDown(); });
    EXPECT_FALSE(IMansionScene::Active);
    EXPECT_FALSE(IMansionCapoActorManager::Active);
}

TEST_F(HouseTest, WhoeverCannotGetInIsBackInTheCity)
{
    bool isClosed = true;
    GameScene::OnSceneInit.Add(
        [&]
        {
            if (std::exchange(isClosed, false))
                throw InvalidOperationError("The key is gone");
        });
    EventManager::Fire(LoadMansionEvent{}, std::string("test"));
    RunUntil([&] { return !isClosed && IsInCity() && !IsCurtainDown(); });
    GameScene::OnSceneInit.Clear();
    EXPECT_TRUE(log.Has(Severity::Error, "The mansion can't be shown"));
}

TEST_F(HouseTest, ATapOpensARoomAndEmptiesIt)
{
    Enter();
    const size_t count = Bubbles().size();
    EXPECT_EQ(count, 6u) << "Office, Garden, Armory, Library, Garage and Dining room make something";
    for (int visit = 0; visit < 2; ++visit)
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
                EXPECT_GT(Balance(room.currencyType), before) << room.name;
        }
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

    int walkers = 0;
    for (int second = 0; second < 180; ++second)
    {
        Run(1);
        std::set<const MansionIdleActivity*> places;
        for (const auto& actor : Family().Actors())
        {
            auto& brain = dynamic_cast<ActorBrain_Mansion&>(actor->Brain());
            ASSERT_TRUE(brain.CurrentActivity());
            EXPECT_TRUE(places.insert(brain.CurrentActivity()).second) << "two at one place";
            walkers += !brain.IsIdling();
        }
    }
    EXPECT_GT(walkers, 180) << "the house is alive";
    EXPECT_LT(walkers, 180 * 15) << "most have something to do";
}
