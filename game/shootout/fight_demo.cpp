/*
 * Sends the game into a fight made of the described players and rooms whenever it finds the state
 * machine in the city overview. It asks on each update, so the next fight starts as soon as the
 * last one has led back there.
 */
#include "game/shootout/fight_demo.h"

#include "engine/core/value_types.h"
#include "engine/scene/world.h"
#include "game/framework/start/game_framework_bootstrapper.h"

DESCRIBE(FightDemo)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    c.Field("players", &FightDemo::players);
    c.Field("rooms", &FightDemo::rooms);
}

void FightDemo::OnCreate()
{
    // The fight loads another scene, and this object has to outlive that to start the next one.
    World::Current().MakePersistent(GetObject());
}

void FightDemo::OnUpdate()
{
    if (GameFSM::Exists() && GameFSM::FSM().CurrentStatePath() == "CityOverview.Overview")
        GameFSM::FSM().ChangeState("ShootOut", Fight());
}

ShootoutInfo FightDemo::Fight() const
{
    ShootoutInfo fight;
    fight.ShootoutRooms = rooms;
    fight.RivalCapos = ShootoutRivalData(ShootoutData{.rooms = rooms});
    fight.BuildingGUID = 0; // no block is fought for
    for (const PreGeneratedCapoData& player : players)
        fight.PlayerCapos.push_back(player.MakeCapo());
    return fight;
}
