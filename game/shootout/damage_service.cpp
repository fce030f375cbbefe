/*
 * Runs shots on the fight clock, from the request of a burst to the landing of its bullets.
 * RequestBurst queues a burst, OnUpdate fires the bullets that are due, lands those that have
 * arrived and then reports the finished bursts. A bullet's damage is settled when it is fired, but
 * whether it hurts is decided in Hurt when it lands. Direct damage skips the queues and goes
 * straight to Hurt.
 */
#include "game/shootout/damage_service.h"

#include "engine/core/value_types.h"
#include "engine/loop/guard.h"
#include "engine/scene/settings_assets.h"
#include "game/city/camera/camera_controller.h"
#include "game/family/things/weapon_settings.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/debug_canvas.h"
#include "game/shootout/actors/actor_canvas.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/fight_clock.h"
#include "game/shootout/shootout_service.h"

#include <cmath>

DESCRIBE(DamageService)
{
    c.Extends<Component, IServiceStandard>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(GodMode, ShowDamageNumbers_Normal, ShowDamageNumbers_Crits, ShouldCameraShake, ShouldCameraShake_Crits,
           ShouldCameraShake_Death, bulletSpeed, damageMatrix);
}

// Bursts

void DamageService::RequestBurst(Actor_Shootout& sender, Actor_Shootout& receiver)
{
    const double now = FightClock::Now();
    // Due at once, so the first bullet leaves with the next update.
    bursts.push_back({&sender, &receiver, std::max(1, sender.Loadout().Figures().bulletsPerBurst), now, now});
    EventManager::FireGuarded(Au_Fire_Gun{sender.Loadout().SharedWeapon(), &sender}, this);
}

void DamageService::ForgetShots()
{
    // The bursts vanish without an Event_DamageCycleComplete.
    bursts.clear();
    bullets.clear();
}

// An error of whoever hears of a bullet costs only that: the next ones fly and land all the same.
void DamageService::OnUpdate()
{
    const double now = FightClock::Now();
    // Goes by index because a listener may request another burst while this runs, and the growing
    // vector would invalidate iterators. The inner loop catches up after a long frame: with 0.1
    // seconds between bullets, a burst begun 0.35 seconds ago fires four.
    for (size_t i = 0; i < bursts.size(); ++i)
        while (bursts[i].bulletsLeft > 0 && bursts[i].nextBulletAt <= now)
            FireBullet(bursts[i]);

    auto landing = std::ranges::stable_partition(bullets, [now](const Bullet& b) { return b.landsAt > now; });
    // Copied and erased before anything lands, since whoever hears of a hit may change the list of
    // bullets.
    const std::vector<Bullet> landed(landing.begin(), landing.end());
    bullets.erase(landing.begin(), landing.end());
    for (const Bullet& bullet : landed)
        RunGuarded("a hit", *this, [&] { Land(bullet); });

    // Comes after the landings, so the hits of a burst are told before its end. The bursts are
    // removed before the event goes out, so AttackPending no longer counts them when listeners ask
    // for the next one.
    auto over = std::ranges::stable_partition(bursts, [now](const Burst& burst)
                                              { return burst.bulletsLeft > 0 || burst.endsAt > now; });
    const std::vector<Burst> ended(over.begin(), over.end());
    bursts.erase(over.begin(), over.end());
    for (const Burst& burst : ended)
        if (burst.sender)
            EventManager::FireGuarded(Event_DamageCycleComplete{burst.sender}, this);
}

void DamageService::FireBullet(Burst& burst)
{
    if (!burst.sender || !burst.receiver)
    {
        // Ends the loop in OnUpdate. Bullets already in the air still count through endsAt.
        burst.bulletsLeft = 0;
        return;
    }
    const Burst shot = burst; // whoever hears of the shot may ask for another burst
    // The burst must be written before OnShotFired: a new burst requested there can move the
    // vector and leave this reference dangling.
    --burst.bulletsLeft;
    // Counts from the planned time, not from now, so a slow frame does not stretch the burst.
    burst.nextBulletAt += shot.sender->Loadout().Figures().secondsBetweenBullets;
    const float distance = glm::distance(shot.sender->GetObject().Position(), shot.receiver->GetObject().Position());
    // Ten units at a speed of 20 take half a second. The maximum keeps the latest landing, even if
    // a later bullet has a shorter way.
    burst.endsAt = std::max(shot.endsAt, shot.nextBulletAt + distance / BulletSpeed());

    const CalculatedDamageResult result = CalculateDamage(*shot.sender, *shot.receiver);
    bullets.push_back({shot.sender, result, shot.nextBulletAt + distance / BulletSpeed()});
    // The bullet is gone before a developer could read about it.
    SceneObject* shooter = &shot.sender->PlaceOverHead();
    DebugCanvas::DebugOnScreen("RawDMG", result.rawDamageDone, shooter);
    DebugCanvas::DebugOnScreen("Crit", result.didCrit, shooter);
    DebugCanvas::DebugOnScreen("PerkDMG", result.addedPerkDamage, shooter);
    RunGuarded("a shot", *this, [&] { shot.sender->Damage().OnShotFired(result); });
}

void DamageService::Land(const Bullet& bullet)
{
    Actor_Shootout* receiver = bullet.result.targetActor.Get();
    const bool hasHit = receiver && Hurt(*receiver, bullet.result);
    if (hasHit)
    {
        receiver->Damage().ShowHit(bullet.sender->GetObject());
        EventManager::FireGuarded(Event_DamageDone{bullet.result, bullet.sender, receiver}, receiver);
    }
    Actor_Shootout* sender = bullet.sender.Get();
    // When either of the two is gone, there is nobody to reward or to refund.
    if (!receiver || !sender)
        return;
    if (hasHit)
        sender->Health().OnDealDamage(bullet.result.rawDamageDone);
    // A crit that hits spends the trigger. One stopped by cover leaves it set, and the bonus taken
    // in CalculateDamage goes back to a shooter who still lives.
    if (hasHit && bullet.result.didCrit)
        sender->Attributes().FireCritTrigger.SetTrigger(false);
    else if (!sender->IsDead())
        sender->Attributes().GiveBack(bullet.result.critBonus);
    ShakeCamera(*sender, bullet.result.didCrit);
}

// False when he is behind his cover, has fallen before, or comes to no harm.
bool DamageService::Hurt(Actor_Shootout& receiver, const CalculatedDamageResult& result, bool isDirect)
{
    // Direct damage ignores the GodMode of this service, but cover and the receiver's own GodMode
    // stop it too.
    if (receiver.IsDead() || receiver.CombatBrain().IsInCover() || receiver.Health().GodMode || (GodMode && !isDirect))
        return false;
    // Read before OnTakeDamage changes it, because Event_HealthLost reports the old value.
    const double before = receiver.Health().CurrentHealth();
    receiver.Health().OnTakeDamage(result);
    ActorCanvas* canvas = receiver.Canvas();
    if (canvas && (isDirect || (result.didCrit ? ShowDamageNumbers_Crits : ShowDamageNumbers_Normal)))
        canvas->ShowDamageNumber(result);
    // The fallen were turned away above, so this is the blow that killed him.
    if (ShouldCameraShake_Death && receiver.IsDead())
        EventManager::FireGuarded(CameraController::Event_RequestCameraShake{0.25f, 1}, this);
    EventManager::FireGuarded(Event_HealthLost{&receiver, before}, &receiver);
    return true;
}

void DamageService::ShakeCamera(const Actor_Shootout& shooter, bool didCrit)
{
    const auto shake =
        SettingsAssets::Get<WeaponSettings>()->GetWeaponCameraShake(shooter.Loadout().Weapon().WeaponType);
    using Shake = CameraController::Event_RequestCameraShake;
    // With the shake for crits switched off, a crit falls back to the normal one, if that is on.
    if (didCrit && ShouldCameraShake_Crits)
        EventManager::FireGuarded(Shake{shake.Duration_Crit, shake.Intensity_Crit}, this);
    else if (ShouldCameraShake)
        EventManager::FireGuarded(Shake{shake.Duration_Normal, shake.Intensity_Normal}, this);
}

// Without a shot

void DamageService::DoDamageDirect(double amount, Actor_Shootout& receiver)
{
    // No dodge, defence or class applies here, the amount is just rounded up: 7.2 becomes 8.
    // Listeners get Event_HealthLost but no Event_DamageDone.
    Hurt(receiver, {.rawDamageDone = std::ceil(amount), .targetActor = &receiver}, true);
}

void DamageService::DoDamageToAll(double amount, Actor_Shootout& sender)
{
    for (Actor_Shootout* opponent : Service::Get<ShootoutService>().Fighter_GetAllOpposition(sender))
        if (!opponent->IsDead())
            DoDamageDirect(amount, *opponent);
}
