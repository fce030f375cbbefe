/*
 * Holds the parts of one fighter together and carries out what concerns several of them: pausing,
 * dying, getting up and changing his target for a while. CacheComponents looks the parts up, and
 * the other methods rely on that having happened. SetTempTargetFighter swaps the brain's target
 * and listens for damage, until OnTempTargetHit puts the earlier target back. Both ways of
 * reviving go through GetUp.
 */
#include "game/shootout/actors/actor_shootout.h"

#include "engine/core/value_types.h"
#include "engine/scene/templates.h"
#include "game/family/people/power_level_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/debug_canvas.h"
#include "game/shootout/actors/actor_animation.h"
#include "game/shootout/actors/actor_appearance.h"
#include "game/shootout/actors/actor_canvas.h"
#include "game/shootout/actors/actor_movement.h"
#include "game/ui/widgets/world_space_to_screen_space.h"

DESCRIBE(Actor_Shootout)
{
    c.Extends<Actor_Base>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(canvasTemplate, ActorCanvasTransform);
}

void Actor_Shootout::CacheComponents()
{
    Actor_Base::CacheComponents();
    attributes = &GetObject().Need<ActorAttributes>();
    combatBrain = &GetObject().Need<ActorBrain_Shootout>();
    damage = &GetObject().Need<ActorDamage>();
    health = &GetObject().Need<ActorHealth>();
    perk = &GetObject().Need<ActorPerk>();
}

void Actor_Shootout::Init(std::shared_ptr<Capo> capo)
{
    // Has to come before the move, after which capo must not be read here.
    powerLevel = PowerLevelService::GetCapoPowerLevel(*capo);
    Actor_Base::Init(std::move(capo));
}

// Those who know one another would else stay in memory for ever.
void Actor_Shootout::OnDestroy()
{
    canvas = nullptr;
    originalTarget = tempTarget = nullptr;
}

// Also while the fight stands still: a developer has time to read then.
void Actor_Shootout::OnUpdate()
{
    if (!DebugCanvas::IsActive())
        return;
    SceneObject& place = PlaceOverHead();
    const WeaponData& gun = Loadout().Weapon();
    DebugCanvas::DebugOnScreen("Health", health->CurrentHealth(), &place);
    DebugCanvas::DebugOnScreen("Gun", gun.Name, &place);
    DebugCanvas::DebugOnScreen("Rarity", gun.rarity, &place);
    DebugCanvas::DebugOnScreen("Type", gun.WeaponType, &place);
    DebugCanvas::DebugOnScreen("Rate Of Fire", gun.FireRate(), &place);
    attributes->DebugOnScreen(place);
}

void Actor_Shootout::SetTeam(ShootoutTeam team)
{
    teamName = team;
    // Sounds tell friend from foe by the name.
    GetObject().name = Format("Shootout [{0}] - {1}", team, CapoData().Name());
}

void Actor_Shootout::ShowCanvas(SceneObject& parent)
{
    canvas = &Instantiate(canvasTemplate, &parent);
    canvas->GetObject().Need<WorldSpaceToScreenSpace>().parent = ActorCanvasTransform;
    canvas->Init(*this);
}

// Null until ShowCanvas has run, and again after OnDestroy.
ActorCanvas* Actor_Shootout::Canvas() const
{
    return canvas.Get();
}

void Actor_Shootout::SetPaused(bool paused)
{
    Appearance().SetPaused(paused);
    Movement().SetPaused(paused);
}

// Makes him ready for another round: his brain starts afresh, and a pause that still held him is
// lifted.
void Actor_Shootout::ResetActor()
{
    IsReadyToLeave = false;
    combatBrain->ResetBrain();
    SetPaused(false);
}

void Actor_Shootout::SetDead(bool dead)
{
    Appearance().SetDead(dead, !dead);
    Movement().TogglePathAgent(!dead);
    // The living leave here with their skills registered again; what follows is for the dead
    // alone, who lose what is on their attributes and their skills.
    if (!dead)
        return attributes->RegisterSkills();
    attributes->ClearAll();
    attributes->DeregisterSkills();
}

// Another target

void Actor_Shootout::SetTempTargetFighter(Actor_Shootout& target)
{
    // Only the first switch saves the target. If he aims at A and is sent to B and then to C,
    // originalTarget stays A; saving again would keep B.
    if (!tempTarget)
        originalTarget = combatBrain->TargetFighter;
    tempTarget = &target;
    tempTargetBulletsFired = 0;
    combatBrain->TargetFighter = &target;
    EventManager::Listen<Event_DamageDone>({this, &Actor_Shootout::OnTempTargetHit});
}

void Actor_Shootout::OnTempTargetHit(const Event_DamageDone& event)
{
    ++tempTargetBulletsFired; // one that was on its way doesn't count
    // The first event heard never ends it while the target lives. From the second on, the first
    // one that has tempTarget as its receiver does: with hits on X, X and then the target, the
    // third ends it. A target who is dead or gone ends it at the next event, whoever was hit.
    const bool isThere = tempTarget && !tempTarget->IsDead();
    if (isThere && (tempTargetBulletsFired < 2 || event.DamageReceiver != tempTarget))
        return;
    // Without an earlier target the brain keeps the one it has.
    if (originalTarget)
        combatBrain->TargetFighter = originalTarget;
    originalTarget = tempTarget = nullptr;
    // Listening ends with the switch, so later hits do nothing until SetTempTargetFighter is
    // called again.
    EventManager::RemoveListener<Event_DamageDone>({this, &Actor_Shootout::OnTempTargetHit});
}

// Getting up again

void Actor_Shootout::Revive()
{
    GetUp(health->MaxHealth());
    SetPaused(false);
}

// Unlike Revive, this leaves a pause as it is. Fractions are dropped, so 120.7 gives 120, and the
// maximum still caps it.
void Actor_Shootout::Revive_SecondChance(double newHealth)
{
    GetUp(std::floor(newHealth));
}

// Where he fell, or, if that was in an earlier room, where he would have come into this one.
void Actor_Shootout::GetUp(double newHealth)
{
    GetObject().SetActive(true); // he may have fallen in an earlier room
    // Health comes back before the brain and the animation are told, so they find him with his new
    // figure.
    health->Revive(newHealth);
    combatBrain->Revive();
    // The animation is optional; a fighter without one still gets up.
    if (auto animation = GetObject().Find<ActorAnimation>())
        animation->Revive();
    // Comes last, so that the revived brain does the choosing.
    combatBrain->RequestTargetFighter();
}
