/*
 * Puts the game into a small trial fight with known fighters and gives the tests both teams and
 * the services. SetUp calls Begin, which fills ours and theirs once the fight is running. A
 * fixture that has to prepare something first overrides SetUp and calls Begin itself.
 */
#pragma once

#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"
#include "tests/family/capo_test.h"

#include "engine/core/random.h"
#include "engine/scene/world.h"

// Four of each side stand face to face in a bare room, and nobody does anything unless the test says so.
class FightTest : public NewPlayerTest
{
protected:
    void SetUp() override { Begin(); }

    // Enforcer, hustler, negotiator, enforcer: both sides alike, with the default gun.
    void Begin(const std::function<void(ShootoutInfo&)>& change = {})
    {
        std::vector<PreGeneratedCapoData> people;
        for (const char* who : {"CapoData_001", "CapoData_003", "CapoData_006", "CapoData_002"})
            people.push_back({.characterDataId = who});
        // The same people are used for both sides, so neither has better figures to start with.
        ShootoutInfo info = ShootoutInfo::ForTrial(people, {{"rooms/bare", "rooms/bare_layout", people}});
        // Runs before the state changes, as the fight is built from this info.
        if (change)
            change(info);
        GameFSM::FSM().ChangeState("ShootOut", info);
        RunUntil([this] { return StatePath() == "ShootOut.Gameplay_Main" && !Everybody().empty(); });
        Run(0.1);
        for (Actor_Shootout* fighter : Everybody())
        {
            // Without brains and skills, figures and places change only through what a test does.
            fighter->ToggleBrainActivity(false);
            fighter->Attributes().DeregisterSkills();
        }
        ours = Fights().GetAllActorsOnTeam(ShootoutTeam::PlayersTeam);
        theirs = Fights().GetAllActorsOnTeam(ShootoutTeam::EnemyTeam_1);
    }

    static ShootoutService& Fights() { return Service::Get<ShootoutService>(); }
    static DamageService& Damage() { return Service::Get<DamageService>(); }
    static std::vector<Actor_Shootout*> Everybody()
    {
        std::vector<Actor_Shootout*> all = Fights().GetAllActorsOnTeam(ShootoutTeam::PlayersTeam);
        for (Actor_Shootout* rival : Fights().GetAllActorsOnTeam(ShootoutTeam::EnemyTeam_1))
            all.push_back(rival);
        return all;
    }
    // Direct damage far above a fighter's health, with no shot or flight to wait for.
    static void Kill(Actor_Shootout& fighter) { Damage().DoDamageDirect(1e6, fighter); }

    std::vector<Actor_Shootout*> ours, theirs;
};
