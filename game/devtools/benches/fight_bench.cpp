/*
 * Sends the game from the city overview into a prepared fight, and lays two lists of buttons over
 * any fight with a living player. FightBench only watches the state of the game, so it starts over
 * whenever the overview comes back. SkillList makes its buttons at the first fight and afterwards
 * only shows or hides them. A click carries the name of an operation and an id, which lead back to
 * FirePerk or FireSkill.
 */
#include "game/devtools/benches/fight_bench.h"

#include "engine/core/value_types.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/skill_service.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/shootout_service.h"
#include "game/ui/texts/ui_loc_label_base.h"

DESCRIBE(FightBench)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(players, rooms);
}

void FightBench::OnCreate()
{
    World::Current().MakePersistent(GetObject());
}

void FightBench::OnUpdate()
{
    // Exists is asked first because the machine may not be there yet. The path has to match in
    // full, so other states of the city do not start a fight.
    if (GameFSM::Exists() && GameFSM::FSM().CurrentStatePath() == "CityOverview.Overview")
        GameFSM::FSM().ChangeState("ShootOut", ShootoutInfo::ForTrial(players, rooms));
}

// Perks and skills at a click

DESCRIBE(SkillList)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(perks, skills);
    // MakeButtons writes the names FirePerk and FireSkill into its buttons, so they must stay the
    // same in both places.
    c.Operation("FirePerk", &SkillList::FirePerk);
    c.Operation("FireSkill", &SkillList::FireSkill);
    c.Operation("Fell", &SkillList::Fell);
}

static std::vector<Actor_Shootout*> Standing(ShootoutTeam team)
{
    // Get expects the service to exist, so OnUpdate tries for it before it comes here.
    return Service::Get<ShootoutService>().GetLivingActorsOnTeam(team);
}

void SkillList::OnUpdate()
{
    const bool isFight = Service::TryGet<ShootoutService>() && !Standing(ShootoutTeam::PlayersTeam).empty();
    // An empty perk list stands for both lists. Without this test each frame would add all the
    // buttons again.
    if (isFight && perks->Children().empty())
        MakeButtons();
    perks->SetActive(isFight);
    skills->SetActive(isFight);
}

void SkillList::MakeButtons()
{
    auto make =
        [](SceneObject& list, const LocID& text, const char* picture, const char* operation, const std::string& id)
    {
        // The click is stored as a pair, such as FirePerk and the csvId of the perk, and the id
        // becomes the argument of the operation.
        SceneObject& button = Instantiate(
            "widgets/button", {{"labelSize", 15}, {"picture", picture}, {"click", Json::Array{operation, id}}}, &list);
        button.FindInChildren<UILocLabelBase>()->Set(text);
    };
    for (const auto& perk : PerkService::All())
        make(*perks, perk->locTitle, "button_purple", "FirePerk", perk->csvId);
    for (const auto& [id, skill] : SkillService::AllSkills())
        make(*skills, skill.NameLocId, "button_blue", "FireSkill", id);
}

void SkillList::FirePerk(const std::string& id)
{
    // The id must be one that can be parsed, as the result is used directly. The first living
    // player sets the perk off.
    const auto perk = PerkService::TryGetAtLevel(*PerkUtils::TryParseId(id), 0);
    perk->Trigger(*Standing(ShootoutTeam::PlayersTeam).front(), *perk->Effect());
}

void SkillList::FireSkill(const std::string& id)
{
    Actor_Shootout& fighter = *Standing(ShootoutTeam::PlayersTeam).front();
    // The same fighter is passed for both parts, so no opponent is needed.
    SkillService::TryGetSkill(id)->Trigger(fighter, fighter);
}

void SkillList::Fell(ShootoutTeam team)
{
    const std::vector<Actor_Shootout*> fighters = Standing(team);
    // Damage equal to his present health, so 80 left means a blow of 80. The last one standing is
    // spared, so this button alone cannot empty a team.
    if (fighters.size() > 1)
        Service::Get<DamageService>().DoDamageDirect(fighters.back()->Health().CurrentHealth(), *fighters.back());
}
