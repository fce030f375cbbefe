#pragma once

#include "engine/scene/component.h"
#include "game/shootout/fight_events.h"
#include "game/shootout/shootout_data.h"

// For developers: as soon as the game is in the city, it goes to a fight whose people content names, and again when
// that is over.
//     ./play --scene tests/scenes/fight.json
class FightBench : public Component
{
public:
    static void Describe(Class<FightBench>& c);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    std::vector<PreGeneratedCapoData> players;
    std::vector<ShootoutRoomInfo> rooms;
};

// A list of buttons over a fight: each perk and each skill goes off at a click, and somebody falls.
//     ./play --scene tests/scenes/duel.json
class SkillList : public Component
{
public:
    static void Describe(Class<SkillList>& c);

protected:
    void OnUpdate() override;

private:
    void MakeButtons();
    void FirePerk(const std::string& id);
    void FireSkill(const std::string& id);
    void Fell(ShootoutTeam team); // the last of them who stands

    Ref<SceneObject> perks; // where the buttons go
    Ref<SceneObject> skills;
};
