/*
 * Plays the automated player's fight by turning what holds on the scene into delayed taps. The
 * call operator first goes over the perks of his fighters; then it looks at the one in cover or,
 * if nobody is, for one who should duck. Each decision passes through HasSeen, which remembers
 * since when something has been so and when he last tapped, so that perks and cover share one
 * pace. The rivals are fetched anew before IsAimedAt reads them.
 */
#include "game/devtools/balance_bot/fight_hand.h"

#include "engine/loop/time.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"

#include <algorithm>

static constexpr double reaction = 0.4; // seconds to see and tap

// Whether it has been so for long enough.
bool FightHand::HasSeen(const void* what, bool isSo)
{
    if (!isSo)
        seenSince.erase(what);
    // try_emplace stores the time only when the entry is new and otherwise hands back the old one.
    // What is first seen at 10.0 is ripe at 10.4; if it lapses at 10.3, the wait begins again from
    // nothing.
    const bool hasSeen = isSo && Time::Now() - seenSince.try_emplace(what, Time::Now()).first->second >= reaction;
    // What is ripe but too close to the last tap keeps its entry, so it goes ahead as soon as the
    // pause is over: after a tap at 10.4, that is 10.8.
    if (!hasSeen || Time::Now() - lastTap < reaction)
        return false;
    seenSince.erase(what);
    lastTap = Time::Now();
    return true;
}

static float HealthShare(const Actor_Shootout& fighter)
{
    return float(fighter.Health().CurrentHealth() / fighter.Health().MaxHealth());
}

static bool WantsToFire(const Actor_Shootout& fighter)
{
    if (fighter.IsDead() || !fighter.Perk().IsPerkReady())
        return false;
    // The perks named here wait until less than 70 % of the fighter's health is left; the others
    // go off as soon as they are ready.
    switch (fighter.CapoData().EquippedPerks[0]->perk)
    {
    case PerkId::Perk_Common_Regenerate: // for the wounded
    case PerkId::Perk_Rare_Recovery:
    case PerkId::Perk_Legendary_AllForOne:
    case PerkId::Perk_Rare_Unstoppable:
    case PerkId::Perk_Rare_Taunt:
    case PerkId::Perk_Epic_Adrenaline:
        return HealthShare(fighter) < 0.7f;
    default:
        return true;
    }
}

bool FightHand::IsAimedAt(const Actor_Shootout& fighter) const
{
    return std::ranges::any_of(rivals, [&](const Actor_Shootout* rival)
                               { return rival->CombatBrain().TargetFighter.Get() == &fighter; });
}

// The weakest of those who are aimed at
Actor_Shootout* FightHand::WhoShouldDuck(const std::vector<Actor_Shootout*>& ours) const
{
    Actor_Shootout* weakest = nullptr;
    // Of two who are aimed at, with 0.6 and 0.4 of their health, the second replaces the first. At
    // equal shares the earlier one stays.
    for (Actor_Shootout* fighter : ours)
        if (!fighter->IsDead() && IsAimedAt(*fighter) && HealthShare(*fighter) < 0.75f &&
            fighter->CombatBrain().CanEnterCover() && (!weakest || HealthShare(*fighter) < HealthShare(*weakest)))
            weakest = fighter;
    return weakest;
}

void FightHand::Select(ShootoutScene& scene, Actor_Shootout& fighter) const
{
    tap ? tap(fighter) : scene.SelectFighter(fighter);
}

void FightHand::operator()(ShootoutScene& scene)
{
    const auto ours = Service::Get<ShootoutService>().GetAllActorsOnTeam(ShootoutTeam::PlayersTeam);
    if (skill.firesPerks)
        for (Actor_Shootout* fighter : ours)
            if (HasSeen(fighter, WantsToFire(*fighter)))
                firePerk ? firePerk(*fighter) : fighter->Perk().UI_TriggerClicked();
    if (!skill.ducks)
        return;
    rivals = Service::Get<ShootoutService>().GetLivingActorsOnTeam(ShootoutTeam::EnemyTeam_1);
    const auto hidden =
        std::ranges::find_if(ours, [](const Actor_Shootout* fighter) { return fighter->CombatBrain().IsInCover(); });
    // Once the others have given up on him he comes out, and goes for the weakest of them.
    if (hidden != ours.end())
    {
        // With no rivals left nobody is aimed at either, and min_element would return the end of
        // the list; the test for emptiness keeps that from being dereferenced.
        if (HasSeen(*hidden, !rivals.empty() && !IsAimedAt(**hidden)))
            Select(scene, **std::ranges::min_element(rivals, {}, [](const auto* f) { return HealthShare(*f); }));
        return;
    }
    Actor_Shootout* weakest = WhoShouldDuck(ours);
    // The scene is the key, not the fighter, so the wait runs on when another becomes the weakest
    // meanwhile. A null pointer counts as not so, hence weakest is set whenever this is true.
    if (HasSeen(&scene, weakest))
        Select(scene, *weakest);
}
