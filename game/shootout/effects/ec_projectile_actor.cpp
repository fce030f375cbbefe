/*
 * Turns a fighter's shots into light and effects. Init picks the effects for his weapon and
 * subscribes to ShotFired, after which Fire plays them at the muzzle and sends the projectile off.
 * Flash then drives the lamp through a routine. Nothing here changes the damage, which arrives
 * ready in the result.
 */
#include "engine/core/value_types.h"
#include "engine/draw/lights.h"
#include "engine/scene/curve.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/screen.h"
#include "game/family/things/weapon_settings.h"
#include "game/framework/helpers/routines.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor.h"
#include "game/shootout/actors/actor_appearance.h"
#include "game/shootout/actors/actor_damage.h"
#include "game/shootout/actors/actor_loadout.h"
#include "game/shootout/effects/ec_exploding_projectile.h"
#include "game/shootout/effects/effect_pool.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"

// Shows each shot of a fighter: the flash that lights him up, the shell that jumps out and the bullet on its way.
class ECprojectileActor final : public Component, public IActorComponent
{
public:
    static void Describe(Class<ECprojectileActor>& c);

    void Init(Actor_Base& actor, Capo& capo) override;
    // ShotFired and the routine of the flash do the work, so no updates are needed.
    bool ShouldUpdate() const override { return false; }

private:
    void Fire(const CalculatedDamageResult& result);
    void Flash(float progress);

    Ref<Lamp> MuzzleFlashLight;
    Curve MuzzleFlashCurve; // its strength, up to 1 ÷ its duration
    float MuzzleFlashDuration = 0.1f;

    Ref<Actor_Base> owner;
    // Chosen once in Init by the weapon's type; a weapon changed later needs another Init.
    WeaponSettings::WeaponProjectiles projectiles;
};

DESCRIBE(ECprojectileActor)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(MuzzleFlashLight, MuzzleFlashCurve, MuzzleFlashDuration);
}

void ECprojectileActor::Init(Actor_Base& actor, Capo&)
{
    // Without a screen it never subscribes, so Fire is not called and owner stays empty.
    if (!Screen::IsSeen())
        return;
    owner = &actor;
    projectiles = SettingsAssets::Get<WeaponSettings>()->GetWeaponProjectiles(actor.Loadout().Weapon().WeaponType);
    GetObject().Need<ActorDamage>().ShotFired.Add(this, &ECprojectileActor::Fire);
}

void ECprojectileActor::Fire(const CalculatedDamageResult& result)
{
    const ShootoutScene* scene = Service::Get<ShootoutService>().ActiveShootoutScene.Get();
    const SceneObject* muzzle = owner->Appearance().MuzzleFlashLocator();
    // Without a scene, a parent for bullets or a muzzle, the shot goes unshown.
    if (!scene || !scene->BulletParent || !muzzle)
        return;
    EffectPool& effects = *scene->BulletParent;
    const glm::vec3 place = muzzle->Position();
    const auto& data = result.didCrit ? projectiles.ProjectileCrit : projectiles.Projectile;
    const glm::quat rotation = owner->GetObject().Rotation();

    effects.Play(data.muzzleflare, place, rotation);
    if (!data.PF_ShellTemplate.empty())
        effects.Play(data.PF_ShellTemplate, place, rotation);
    // The template must carry an ECExplodingProjectile. Play comes first because Init takes the
    // object's current position as the start of the flight.
    effects.Play(data.bombTemplate, place, rotation)
        .Need<ECExplodingProjectile>()
        .Init(*result.targetActor, result.didDodge);

    MuzzleFlashLight->GetObject().SetPosition(place);
    // A flash from the last shot may still be running, and two routines would pull at the same
    // lamp.
    StopTasks();
    Run(RoutineExtensions::TransitionCallback(MuzzleFlashDuration, {this, &ECprojectileActor::Flash}));
}

void ECprojectileActor::Flash(float progress)
{
    // The curve is read on a stretched scale: at a duration of 0.1, progress 0.5 reads it at 5 and
    // the end at 10. Changing the duration therefore also changes how much of the curve is used.
    MuzzleFlashLight->strength = MuzzleFlashCurve.Evaluate(progress / MuzzleFlashDuration);
    // Switches the lamp off once progress reaches 1.
    MuzzleFlashLight->GetObject().SetActive(progress < 1);
}
