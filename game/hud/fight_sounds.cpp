#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/sound/sound.h"
#include "game/family/things/weapon_data.h"
#include "game/framework/events/event_manager.h"
#include "game/records/audio_cues.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/fight_events.h"
#include "game/ui/music/audio_service.h"

void AudioService::ListenToFights()
{
    EventManager::Listen<Au_ShootoutSpeedChanged>({this, &AudioService::OnSpeedChanged});
    EventManager::Listen<Au_Fire_Gun>(
        [](const AnyValue&, const Au_Fire_Gun& shot)
        {
            if (shot.weaponData && shot.AttackingCapo)
                ShootoutFireWeapon(*shot.weaponData, shot.AttackingCapo->GetObject());
        });
    auto onDamageDone = [this](const AnyValue&, const Event_DamageDone& hit)
    {
        if (hit.DamageReceiver)
            ShootoutDamage(hit.DamageReceiver->GetObject(), hit.DamageReceiver->Health().CurrentHealth());
    };
    EventManager::Listen<Event_DamageDone>({this, onDamageDone});
}

static bool IsEnemy(const SceneObject& fighter)
{
    return fighter.name.find("Enemy") != std::string::npos;
}

void AudioService::OnSpeedChanged(const AnyValue&, const Au_ShootoutSpeedChanged& speed)
{
    Sound::Play(Format("SHOOTOUT_SpeedMultiplier_{0}", speed.nextSpeedMultiplierIndex));
}

std::string AudioService::CreateFiringWeaponData(const WeaponData& weapon, Rarity rarity)
{
    return Format("SHOOTOUT_Fire_{0}_{1}", ToText(weapon.WeaponType), ToText(rarity));
}

void AudioService::ShootoutFireWeapon(const WeaponData& weapon, const SceneObject& attacker)
{
    Sound::Play(CreateFiringWeaponData(weapon, weapon.rarity) + (IsEnemy(attacker) ? "_Enemy" : ""));
}

void AudioService::ShootoutDamage(const SceneObject& receiver, double currentHealth) const
{
    const bool isEnemy = IsEnemy(receiver);
    const int speaking = Sound::CountPlaying(isEnemy ? "EnemyShootoutVO" : "ShootoutVO");
    const std::string side = isEnemy ? "Enemy" : "";
    const bool speaks = SharedRandom().Int(1, 100) <= 20; // not at each scratch
    const int variant = SharedRandom().Int(1, 4);

    if (currentHealth <= 0 && speaking < 5)
    {
        Sound::Play(Format("{0}MaleDeath_0{1}", side, variant));
        if (!isEnemy)
            Sound::Play("SHOOTOUTCapoKnockdown");
    }
    else if (speaks && speaking <= 1)
        Sound::Play(Format("{0}MaleDamageTaken_0{1}", side, variant));
}
