/*
 * Charges a fighter's perks while he fights and fires them when told to. UpdateComponent adds
 * energy to perks that are neither full nor at work; UI_TriggerClicked empties those worth firing,
 * sets when they end and calls PerkData::Trigger, which brings the effect, sound, visuals, events
 * and slow motion. A boss counts seconds up to his own rate instead, and his throw does its damage
 * after a delay. Charge, duration and delay all go by the FightClock.
 */
#include "game/shootout/actors/actor_perk.h"

#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/templates.h"
#include "engine/sound/sound.h"
#include "game/family/things/perk_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/shootout/actors/actor_appearance.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/effects/perk_pfx_monitor.h"
#include "game/shootout/fight_clock.h"
#include "game/shootout/shootout_service.h"
#include "game/state/time_service.h"

#include <algorithm>

DESCRIBE(ActorPerk)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
}

bool ActorPerk::PerkInstance::IsActive() const
{
    return FightClock::Now() < timeEnd;
}

float ActorPerk::PerkInstance::NormalisedPerkCharge() const
{
    // A perk that needs no energy counts as full, which also avoids dividing by zero.
    return energyRequired <= 0 ? 1 : std::clamp(float(energyCurrent) / energyRequired, 0.0f, 1.0f);
}

void ActorPerk::Init(Actor_Base& actor, Capo& capo)
{
    fighter = dynamic_cast<Actor_Shootout*>(&actor);
    // Empty slots and perks that the service doesn't find are left out, so a position in perks can
    // differ from the slot.
    for (const std::optional<Capo::EquippedPerkData>& equipped : capo.EquippedPerks)
        if (equipped)
            if (std::shared_ptr<const PerkData> perk = PerkService::TryGetAtLevel(equipped->perk, equipped->level))
                perks.push_back({perk, perk->Effect(), perk->Fill()});
}

bool ActorPerk::ShouldUpdate() const
{
    return fighter->Health().IsAlive();
}

void ActorPerk::UpdateComponent()
{
    if (fighter->CombatBrain().CanChargePerk())
        Charge();
    const bool isReady = IsPerkReady();
    // The exchange stands first so that it runs each frame and keeps the new state. The event
    // fires only on the step from not ready to ready.
    if (!std::exchange(wasReady, isReady) && isReady && fighter->IsOnTeam(ShootoutTeam::PlayersTeam))
        EventManager::FireGuarded("PerkCharged_Player", this); // his face glows
}

void ActorPerk::Charge()
{
    const double rate = PerkService::GetChargePerSecond() * fighter->Attributes().EnergyChargeRateMultiplier;
    // A perk at work gathers nothing until its time is over, and a negative rate can't drain one.
    for (PerkInstance& perk : perks)
        if (!perk.IsReady() && !perk.IsActive())
            perk.energyCurrent += std::max(0.0, FightClock::Delta() * rate);
}

bool ActorPerk::IsCharged() const
{
    // Also true without any perks; IsPerkReady still says no then, as it needs at least one that
    // is worth firing.
    return std::ranges::all_of(perks, &PerkInstance::IsReady);
}

bool ActorPerk::IsPerkReady() const
{
    return fighter->CombatBrain().IsInCombat() && IsCharged() &&
           std::ranges::any_of(perks, [this](const PerkInstance& perk) { return IsWorthFiring(perk); });
}

bool ActorPerk::IsWorthFiring(const PerkInstance& perk) const
{
    return perk.effect && perk.effect->MattersToAnybody(*fighter);
}

float ActorPerk::NormalisedPerkCharge() const
{
    // The average: one full perk and one half full give 0.75.
    float sum = 0;
    for (const PerkInstance& perk : perks)
        sum += perk.NormalisedPerkCharge();
    return perks.empty() ? 0 : sum / float(perks.size());
}

float ActorPerk::NormalisedPerkDurationRemaining() const
{
    // If the one that ends last is over, they all are. Only Activate sets timeEnd, and it is
    // called only for perks with an effect, so the effect below is there. With 2 seconds left of 8
    // the result is 0.25.
    const auto last = std::ranges::max_element(perks, {}, &PerkInstance::timeEnd);
    if (last == perks.end() || !last->IsActive())
        return 0;
    return float(last->timeEnd - FightClock::Now()) / last->effect->ActiveTime;
}

void ActorPerk::UI_TriggerClicked()
{
    if (fighter->Health().IsAlive())
        for (PerkInstance& perk : perks)
            if (IsWorthFiring(perk))
                Activate(perk);
}

void ActorPerk::Activate(PerkInstance& perk)
{
    perk.energyCurrent = 0;
    perk.timeEnd = FightClock::Now() + perk.effect->ActiveTime;
    perk.perk->Trigger(*fighter, *perk.effect);
}

void ActorPerk::AddMaxEnergyPercent(size_t index, float share, float delay)
{
    Run(AddEnergyLater(index, share, delay));
}

Task<> ActorPerk::AddEnergyLater(size_t index, float share, float delay)
{
    co_await FightClock::Wait(delay);
    // Asked after the wait, when the perk is touched; an index beyond the list adds nothing. A
    // share of 0.25 of 40 adds 10, and the sum may pass what is required, as NormalisedPerkCharge
    // clamps it.
    if (index < perks.size())
        perks[index].energyCurrent += share * perks[index].energyRequired;
}

// Bosses

DESCRIBE(ActorPerk_Boss)
{
    c.Extends<ActorPerk>();
    c.Namespace("Dunmarrow.Shootout");
}

// Leaves out the base Init, so perks stays empty and NormalisedPerkDurationRemaining is 0 for a
// boss.
void ActorPerk_Boss::Init(Actor_Base& actor, Capo& capo)
{
    fighter = dynamic_cast<Actor_Shootout*>(&actor);
    explosivePfx = capo.BossAoePFX;
}

float ActorPerk_Boss::RequiredEnergy() const
{
    return fighter->CapoData().BossAoeRate;
}

float ActorPerk_Boss::NormalisedPerkCharge() const
{
    return std::clamp(float(energyCurrent) / RequiredEnergy(), 0.0f, 1.0f);
}

void ActorPerk_Boss::UpdateComponent()
{
    // Once full, the count stands still until he throws.
    if (!IsPerkReady())
        energyCurrent += FightClock::Delta();
}

void ActorPerk_Boss::UI_TriggerClicked()
{
    if (!fighter->Health().IsAlive())
        return;
    // Emptied at the throw and not at the bang, so the next charge already runs during the delay.
    energyCurrent = 0;
    Run(BossUsePerk());
}

Task<> ActorPerk_Boss::BossUsePerk()
{
    static constexpr double damageDelay = 0.6; // from the throw to the bang
    if (Animator* anim = fighter->Appearance().Anim())
        anim->SetTrigger("IsThrowing");
    if (Templates::Exists(explosivePfx))
        PerkPFXMonitor::Create(explosivePfx, *fighter);
    co_await FightClock::Wait(damageDelay);
    // Asked again because he may have died during the wait; then the throw was seen but harms
    // nobody.
    if (fighter->Health().IsAlive())
        Service::Get<DamageService>().DoDamageToAll(fighter->CapoData().BossAoeDamage, *fighter);
}

void PerkData::Trigger(Actor_Shootout& owner, const SkillEffect& effect) const
{
    // The effect comes first, because the visuals need to know whom it reached.
    const std::vector<Actor_Shootout*> reached = effect.Trigger(owner, &owner);
    if (!audioString.empty())
        Sound::Play(audioString);
    PerkPFXMonitor::Show(pfxAddress, owner, reached, effect, loopPfx);
    EventManager::FireGuarded(Au_PerkActivation{}, &owner);
    EventManager::FireGuarded(OnPerkActivated{PerkId, &owner}, &owner);
    // Time nearly stands still, so that everybody sees it.
    const Curve& slowMotion = SettingsAssets::Get<PerkSettings>()->slowMotion;
    // Without a TimeService the perk still works, only without slow motion.
    if (auto time = Service::TryGet<TimeService>())
        time->StartSloMoEffect(slowMotion, slowMotion.LastTime());
}
