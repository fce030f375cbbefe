/*
 * Checks the rooms of a shootout, the passage from one to the next, the moment at which rivals
 * duck and the numbers that a fight is built from. A test that stages a fight changes its
 * ShootoutInfo inside Begin, switches on the brains it needs, and lets time pass with Run or
 * RunUntil before it looks at the state. The tests of power, health and table rows build
 * ShootoutData directly and play nothing.
 */
#include "benchmarks/fights/random_fight.h"
#include "engine/core/content.h"
#include "engine/scene/navigation.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include "game/shootout/fight_clock.h"
#include "game/shootout/fight_reports.h"
#include "game/shootout/rooms/shootout_room.h"
#include "game/shootout/shootout_data.h"
#include "tests/shootout/fight_test.h"

#include <algorithm>
#include <map>
#include <set>

using ENodeType = AttackNode::ENodeType;

// Any fight may put any layout into any room.
TEST_F(NewPlayerTest, EachRoomTakesEachLayout)
{
    auto templatesIn = [](std::string_view folder)
    {
        std::vector<std::string> names;
        // Cuts a path to the name that Instantiate takes: of the 26 letters of
        // "templates/rooms/alley.json" the first 10 and the last 5 go, and the 11 of "rooms/alley"
        // stay. The second argument of substr is a count, hence 26 - 15.
        for (const std::string& path : Content::List(folder, ".json"))
            names.push_back(path.substr(10, path.size() - 15)); // without "templates/" and ".json"
        return names;
    };
    std::vector<std::string> rooms = templatesIn("templates/rooms");
    // Whether a template is a room shows only in the object made from it, so each is built once
    // and asked. The answer is kept before DestroyNow, as the object can't be asked afterwards.
    std::erase_if(rooms,
                  [](const std::string& name)
                  {
                      SceneObject& object = Instantiate(name);
                      const bool isRoom = object.Find<ShootoutRoom>();
                      object.DestroyNow();
                      return !isRoom;
                  });
    EXPECT_GE(rooms.size(), 6u);

    const std::map<ENodeType, size_t> needed = {
        {ENodeType::Start, 4},       {ENodeType::End, 1},       {ENodeType::AttackNode, 5}, {ENodeType::EnemyStart, 4},
        {ENodeType::EnemyAttack, 4}, {ENodeType::BossStart, 1}, {ENodeType::BossAttack, 1}};
    for (const std::string& layout : templatesIn("templates/rooms/layouts"))
        for (const std::string& name : rooms)
        {
            SCOPED_TRACE(name + " with " + layout);
            auto& room = Instantiate(name).Need<ShootoutRoom>();
            room.Init({.roomTemplate = name, .layoutTemplate = layout});
            for (const auto& [type, count] : needed)
                EXPECT_EQ(room.GetAllNodesOfType(type).size(), count) << ToText(type);
            std::set<AttackNode::ECoverType> covers;
            for (const AttackNode* place : room.GetAllNodesOfType(ENodeType::AttackNode))
                covers.insert(place->CoverType());
            EXPECT_EQ(covers.size(), 4u) << "every kind of cover";

            // The walker is warped once, to the first Start node, and no time runs in the loop, so
            // each way is asked for from there. FindAll brings the nodes of all types, not just
            // those counted as AttackNode.
            auto& walker = World::Current().NewObject("Walker").Add<NavigationAgent>();
            walker.Warp(room.GetAllNodesOfType(ENodeType::Start)[0]->GetObject().Position());
            for (const AttackNode* place : room.GetObject().FindAll<AttackNode>())
            {
                const SceneObject& object = place->GetObject();
                EXPECT_TRUE(walker.FindPointNear(object.Position(), 0.15f)) << object.name << " lies in furniture";
                EXPECT_TRUE(walker.SetDestination(object.Position())) << "no way to " << object.name;
            }
            walker.GetObject().DestroyNow();
            room.GetObject().DestroyNow();
        }
}

// Nobody shoots before all have their places, and nobody wins before all are out: so each must get there.
TEST_F(FightTest, PeopleFindTheirPlacesAndTheDoor)
{
    const std::pair<const char*, const char*> pairs[] = {{"alley", "bins"},       {"cellar", "barrels"},
                                                         {"courtyard", "bins"},   {"diner", "barrels"},
                                                         {"trattoria", "tables"}, {"warehouse", "workshop"}};
    for (const auto& [room, layout] : pairs)
    {
        SCOPED_TRACE(room);
        GameFSM::FSM().ChangeState("CityOverview");
        RunUntil([this] { return StatePath() == "CityOverview.Overview"; });
        Begin(
            [&](ShootoutInfo& info)
            {
                info.ShootoutRooms[0].roomTemplate = std::string("rooms/") + room;
                info.ShootoutRooms[0].layoutTemplate = std::string("rooms/layouts/") + layout;
            });
        for (Actor_Shootout* fighter : Everybody())
            fighter->ToggleBrainActivity(true);
        Run(3);
        EXPECT_TRUE(Fights().AreAllActorsSituated);
        for (Actor_Shootout* rival : theirs)
            Kill(*rival);
        Run(7);
        EXPECT_NE(StatePath(), "ShootOut.Gameplay_Main");
    }
}

class TwoRoomsTest : public FightTest
{
protected:
    // Being empty, it keeps FightTest::SetUp from running, so a test can add a listener before it
    // calls Begin.
    void SetUp() override {} // each test begins by itself

    void Begin()
    {
        FightTest::Begin(
            [](ShootoutInfo& info)
            {
                info.ShootoutRooms.push_back(info.ShootoutRooms[0]);
                // RivalCapos is made from the list of rooms, so it has to be built again after the
                // second room was added; otherwise it would still describe one room.
                info.RivalCapos = ShootoutRivalData(ShootoutData{.rooms = info.ShootoutRooms});
            });
        for (Actor_Shootout* player : ours)
            player->ToggleBrainActivity(true);
    }
};

TEST_F(TwoRoomsTest, EachRoomBeginsWithoutTheRivalsOfTheLast)
{
    std::vector<std::array<std::string, 4>> rivalsAtStart; // by room
    // Listening starts before Begin, so that the START of the first room is caught too: the test
    // needs exactly two.
    EventManager::Listen<ShootoutEvent>(
        [&](const ShootoutEvent& event)
        {
            if (event.ShootoutStatus == "START")
                rivalsAtStart.push_back(event.ShootoutEnemyCapoStats);
        });
    Begin();
    Kill(*ours[0]);
    Kill(*ours[1]);
    for (Actor_Shootout* rival : theirs)
        Kill(*rival);
    const ShootoutScene& scene = *Fights().ActiveShootoutScene;
    RunUntil([&scene] { return scene.CurrentRoomIndex() == 1; });
    ASSERT_EQ(rivalsAtStart.size(), 2u);
    EXPECT_EQ(rivalsAtStart[0], rivalsAtStart[1]) << "the same four wait in both rooms";

    // Whoever fell in the first one can be raised, and nobody lies in anybody else.
    for (Actor_Shootout* fallen : {ours[0], ours[1]})
    {
        EXPECT_FALSE(fallen->GetObject().IsActive());
        fallen->Revive_SecondChance(10);
        EXPECT_TRUE(fallen->GetObject().IsActive());
        EXPECT_FALSE(fallen->IsDead());
    }
    EXPECT_GT(glm::distance(ours[0]->GetObject().Position(), ours[1]->GetObject().Position()), 1);
}

// From the first room into the second, and out of that.
TEST_F(TwoRoomsTest, ATapSparesHimTheWayToTheDoor)
{
    Begin();
    for (Actor_Shootout* rival : theirs)
        rival->ToggleBrainActivity(true);
    const ShootoutScene& scene = *Fights().ActiveShootoutScene;
    for (int room = 0; room < 2; ++room)
    {
        SCOPED_TRACE(room);
        // Leaving the first room shows as a higher index. There is no third room, so leaving the
        // second shows as the state with the results.
        auto isOut = [&]
        { return scene.CurrentRoomIndex() > room || StatePath() == "ShootOut.Gameplay_PostCombatResults"; };
        RunUntil([&scene, room] { return scene.CurrentRoomIndex() == room && Fights().AreAllActorsSituated; });
        for (Actor_Shootout* rival : Fights().GetAllActorsOnTeam(ShootoutTeam::EnemyTeam_1))
            Kill(*rival);
        // A tap counts only some time after the last rival has fallen. The first comes at 0.4
        // seconds and has 0.25 to take effect, yet at 0.65 the room must still be there; the
        // second comes at 0.95 and must have ended it by 1.05.
        Run(0.4);
        Pointer::Tap(Screen::Size() * 0.3f);
        Run(0.25);
        EXPECT_FALSE(isOut()) << "it was meant for a rival";
        Run(0.3);
        Pointer::Tap(Screen::Size() * 0.3f);
        Run(0.1);
        EXPECT_TRUE(isOut());
    }
}

// A perk that was fired before the last rival fell helps against the next ones.
TEST_F(TwoRoomsTest, NothingRunsOutBetweenThem)
{
    Begin();
    for (Actor_Shootout* rival : theirs)
        Kill(*rival);
    const ShootoutScene& scene = *Fights().ActiveShootoutScene;
    // The time is read as soon as the fighting stops and compared once the clock runs again in the
    // second room. Between these moments our people walk to their places while the clock stands,
    // so a distance above 1 must go with a difference of at most 0.05.
    RunUntil([&scene] { return !scene.IsFighting(); });
    const double atTheDoor = FightClock::Now();
    RunUntil([&scene] { return scene.CurrentRoomIndex() == 1 && scene.IsFighting(); });
    const glm::vec3 start = ours[0]->GetObject().Position();
    RunUntil([] { return !FightClock::IsPaused(); });
    EXPECT_NEAR(FightClock::Now(), atTheDoor, 0.05);
    EXPECT_GT(glm::distance(start, ours[0]->GetObject().Position()), 1) << "he walks";
    for (const Actor_Shootout* fighter : Everybody())
        EXPECT_TRUE(fighter->CombatBrain().IsSituated());
    Run(1);
    EXPECT_NEAR(FightClock::Now(), atTheDoor + 1, 0.05);
}

// Four with the same gun, whom nobody shoots at.
TEST_F(FightTest, RivalsDuckEachInHisOwnTime)
{
    GameFSM::FSM().ChangeState("CityOverview");
    RunUntil([this] { return StatePath() == "CityOverview.Overview"; });
    Begin(
        [](ShootoutInfo& info)
        {
            info.ShootoutRooms[0].layoutTemplate = "rooms/layouts/crates";
            for (const std::shared_ptr<Capo>& player : info.PlayerCapos)
                player->Level = 40; // who lasts
        });
    Fights().WaitForSituated = false;
    std::map<Actor_Shootout*, double> begins;
    std::set<double> ducks; // seconds after the first chance to shoot
    SharedRandom().Seed(1);
    for (Actor_Shootout* rival : theirs)
    {
        rival->ToggleBrainActivity(true);
        // Each dive into cover is measured from the same first moment of fighting, so a second one
        // would have to fall between 7 and 10.1 seconds too. Leaving cover calls this as well and
        // is passed over.
        rival->CombatBrain().CoverToggled.Add(
            [&, rival](bool isInCover)
            {
                if (!isInCover)
                    return;
                EXPECT_GE(Time::Now() - begins[rival], 7);
                EXPECT_LE(Time::Now() - begins[rival], 10.1);
                ducks.insert(Time::Now() - begins[rival]);
            });
    }
    // Time goes in 780 small steps, because the start of Fighting is found only by looking.
    // try_emplace keeps the first moment seen; later steps don't overwrite it.
    for (int frame = 0; frame < 13 * 60; ++frame)
    {
        Run(0.01);
        for (Actor_Shootout* rival : theirs)
            if (rival->CombatBrain().State() == ActorBrain_Shootout::States::Fighting)
                begins.try_emplace(rival, Time::Now());
    }
    // The set is sorted, so its ends are the earliest and the latest dive, and they exist only if
    // it isn't empty. A single dive gives a difference of 0 and fails.
    ASSERT_FALSE(ducks.empty());
    EXPECT_GT(*ducks.rbegin() - *ducks.begin(), 0.3);
}

TEST_F(NewPlayerTest, ABossCountsTwiceInThePowerOfAFight)
{
    const PreGeneratedCapoData somebody{.characterDataId = "CapoData_001"};
    PreGeneratedCapoData boss = somebody;
    boss.IsBoss = true;
    auto powerOf = [](std::vector<std::vector<PreGeneratedCapoData>> rooms)
    {
        ShootoutData fight;
        for (const auto& rivals : rooms)
            fight.rooms.push_back({.EnemyData = rivals});
        return ShootoutRivalData(fight).GetShootoutPowerLevel();
    };
    const double one = powerOf({{somebody}});
    EXPECT_GT(one, 0);
    // With a common rival as 1, a boss is 2, and in one room both make 2 + 1 = 3. The same two in
    // rooms of their own make 2.25, so the power depends on how people are spread, too.
    EXPECT_EQ(powerOf({{boss, somebody}}), 3 * one);
    EXPECT_EQ(powerOf({{boss}, {somebody}}), 2.25 * one) << "which makes his room the strongest";
}

// What a designer mistypes costs him one value, not the city.
TEST_F(NewPlayerTest, MistakesInAFightsRowAreToldAndReplaced)
{
    // Of this row 0.5 is taken as it stands, and "lots" becomes 1. The list of amounts has three
    // entries but gives two rooms: the x gives none, and the 6 gives a room of 4.
    SetTable("Broken", "id,healthmult,attackmult,capoamount\nA,lots,0.5,[1|x|6]\n");
    ShootoutData fight = ShootoutData::Read("Broken", 0);
    EXPECT_EQ(fight.HealthMultiplier, 1);
    EXPECT_EQ(fight.DamageMultiplier, 0.5f);
    ASSERT_EQ(fight.rooms.size(), 2u);
    EXPECT_EQ(fight.rooms[1].EnemyData.size(), 4u) << "more don't fit into a room";
    EXPECT_GT(log.Count(Severity::Error), 1);
    EXPECT_EQ(ShootoutRivalData(ShootoutData::Read("Broken", 7)).GetShootoutPowerLevel(), 0) << "no such row";

    // With the right value his rivals have it.
    auto health = [&] { return ShootoutRivalData(fight).GetAllRivalDatas().front()->MaxHP(); };
    const float usual = health();
    // health builds the rivals anew from fight at each call, so the change shows without reading
    // the table again.
    fight.HealthMultiplier = 1.5f;
    EXPECT_EQ(health(), usual * 1.5f);
}

// benchmarks/fights/endless plays ten thousand.
TEST(EndlessTest, RandomFightsEndWithoutErrorsAndNobodyStandsAbout)
{
    FightLab lab;
    for (int seed = 0; seed < 30; ++seed)
        EXPECT_EQ(PlayRandomFight(lab, seed).fault, "") << "seed " << seed;
}
