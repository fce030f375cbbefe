/*
 * Turns some of the audio cues into vibration. InitFinal adds one listener per cue, each with a
 * fixed preset, and Haptic passes that preset to the active device.
 */
#include "game/hud/haptics_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "game/city/city_events.h"
#include "game/framework/events/event_manager.h"
#include "game/records/audio_cues.h"
#include "game/records/card_events.h"

DESCRIBE(HapticsService)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Dunmarrow.Haptics");
}

template <class Cue>
static void PlayOnCue(HapticPreset preset)
{
    // The preset is copied, since the listener outlives this call.
    EventManager::Listen<Cue>([preset] { HapticsService::Haptic(preset); });
}

void HapticsService::InitFinal()
{
    PlayOnCue<Au_CollectIncome>(HapticPreset::LightImpact);
    PlayOnCue<Au_UpgradeBuilding>(HapticPreset::SoftImpact);
    PlayOnCue<Au_UpgradeBuildingMilestone>(HapticPreset::HeavyImpact);
    PlayOnCue<Au_UpgradeCapo>(HapticPreset::MediumImpact);
    PlayOnCue<Au_UpgradeWeaponCard>(HapticPreset::RigidImpact);
    PlayOnCue<Au_UpgradePerkCard>(HapticPreset::MediumImpact);
    PlayOnCue<Au_PerkActivation>(HapticPreset::HeavyImpact);
}

void HapticsService::Haptic(HapticPreset preset)
{
    // Without an active device the request is dropped, not queued.
    if (IVibration::Active)
        IVibration::Active->Play(preset);
}

void HapticsService::ToggleHaptics(bool on)
{
    // The setting goes to the device alone; nothing is remembered here for one that becomes active
    // later.
    if (IVibration::Active)
        IVibration::Active->SetEnabled(on);
    Log::Info(on ? "Haptics: True" : "Haptics: False");
}
