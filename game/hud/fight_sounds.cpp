/*
 * Chooses fight sounds whose names depend on what happened. ListenToFights subscribes to speed
 * changes, shots and damage; the handlers build an item name from weapon, rarity, side and sex and
 * pass it to Sound::Play. For damage, the voices already speaking limit what is added.
 */
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/sound/sound.h"
#include "game/family/people/character_data.h"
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
        [](const Au_Fire_Gun& shot)
        {
            // Both pointers are needed: the weapon names the sound, the attacker's object tells
            // the side.
            if (shot.weaponData && shot.AttackingCapo)
                ShootoutFireWeapon(*shot.weaponData, shot.AttackingCapo->GetObject());
        });
    auto onDamageDone = [this](const Event_DamageDone& hit)
    {
        if (const Ref<Actor_Shootout> receiver = hit.DamageReceiver)
            ShootoutDamage(receiver->GetObject(), receiver->CapoData().GetCharacterData().isWoman,
                           receiver->Health().CurrentHealth());
    };
    EventManager::Listen<Event_DamageDone>({this, onDamageDone});
}

static bool IsEnemy(const SceneObject& fighter)
{
    // The side is read from the object's name, so renaming fighters changes their sounds.
    return fighter.name.find("Enemy") != std::string::npos;
}

void AudioService::OnSpeedChanged(const Au_ShootoutSpeedChanged& speed)
{
    Sound::Play(Format("SHOOTOUT_SpeedMultiplier_{0}", speed.nextSpeedMultiplierIndex));
}

std::string AudioService::CreateFiringWeaponData(const WeaponData& weapon, Rarity rarity)
{
    // A Common weapon of type X gives "SHOOTOUT_Fire_X_Common"; an enemy's shot gets "_Enemy"
    // appended.
    return Format("SHOOTOUT_Fire_{0}_{1}", ToText(weapon.WeaponType), ToText(rarity));
}

void AudioService::ShootoutFireWeapon(const WeaponData& weapon, const SceneObject& attacker)
{
    Sound::Play(CreateFiringWeaponData(weapon, weapon.rarity) + (IsEnemy(attacker) ? "_Enemy" : ""));
}

void AudioService::ShootoutDamage(const SceneObject& receiver, bool isWoman, double currentHealth) const
{
    const bool isEnemy = IsEnemy(receiver);
    // Counted before a new voice starts, and separately for each side.
    const int speaking = Sound::CountPlaying(isEnemy ? "EnemyShootoutVO" : "ShootoutVO");
    const std::string who = std::string(isEnemy ? "Enemy" : "") + (isWoman ? "Female" : "Male");
    const bool speaks = SharedRandom().Int(1, 100) <= 20; // not at each scratch
    const int variant = SharedRandom().Int(1, 4);

    // Death ignores the roll. With five voices already speaking it stays silent, as the other
    // branch allows one at most.
    if (currentHealth <= 0 && speaking < 5)
    {
        Sound::Play(Format("{0}Death_0{1}", who, variant));
        if (!isEnemy)
            Sound::Play("SHOOTOUTCapoKnockdown");
    }
    else if (speaks && speaking <= 1)
        Sound::Play(Format("{0}DamageTaken_0{1}", who, variant));
}
