/*
 * Shows the choices for sound, haptics and reminders as switches, and writes each change to
 * Preferences at once; the flush follows when the panel hides. Sound, SFX and Haptics are stored
 * inverted, so 0 stands for on. OnInit fills the switches from there, and the sliders and
 * HapticsService follow the switches. Reminders are left to PushNotificationService, which keeps
 * that choice itself.
 */
#include "game/hud/panels/pnl_settings.h"

#include "engine/core/value_types.h"
#include "engine/device/device_info.h"
#include "engine/device/preferences.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "game/backend/server_service.h"
#include "game/backend/user.h"
#include "game/hud/audio_components.h"
#include "game/hud/haptics_service.h"
#include "game/hud/push_notification_service.h"
#include "game/records/current_bundle_version.h"
#include "game/ui/music/audio_service.h"

DESCRIBE(PNL_Settings)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(Sound, SFX, Haptics, reminders, musicVolume, soundVolume, Version, userId, deviceId);
    c.Operation("UI_ToggleMusic", &PNL_Settings::UI_ToggleMusic);
    c.Operation("UI_ToggleSFX", &PNL_Settings::UI_ToggleSFX);
    c.Operation("UI_ToggleHaptics", &PNL_Settings::UI_ToggleHaptics);
    c.Operation("UI_ToggleReminders", &PNL_Settings::UI_ToggleReminders);
}

void PNL_Settings::OnInit()
{
    Sound->SetSilently(Preferences::GetInt(PlayerPrefKey_Sound) == 0);
    SFX->SetSilently(Preferences::GetInt(PlayerPrefKey_SFX) == 0);
    Haptics->SetSilently(Preferences::GetInt(PlayerPrefKey_Haptics) == 0);
    reminders->SetSilently(PushNotificationService::NotificationsEnabled());
    musicVolume->Init();
    // Takes its state from the switch, so the switches must have been filled before.
    musicVolume->SwitchOn(Sound->IsOn());
    soundVolume->Init();
    soundVolume->SwitchOn(SFX->IsOn());
    HapticsService::ToggleHaptics(Haptics->IsOn());
    Version->SetText(Format("{0} ({1})", CurrentBundleVersion::Version, CurrentBundleVersion::BuildDate));
}

void PNL_Settings::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    // Read at each showing and not in OnInit, since a login may have come in between. Without one
    // the line is empty.
    userId->SetText(ServerService::UserLoggedIn() ? "ID: " + ServerService::User().UserData.UserMasterId : "");
    deviceId->SetText("Device: " + DeviceId());
}

void PNL_Settings::OnHideCalled()
{
    DunmarrowUIPanel::OnHideCalled();
    Preferences::Flush();
}

void PNL_Settings::UI_ToggleMusic(bool on)
{
    AudioService::ChangeVolume(VolumeSoundTypes::Music, on ? 100 : 0);
    musicVolume->SwitchOn(on);
    // Off is stored as 1 and on as 0, the way OnInit reads it back.
    Preferences::SetInt(PlayerPrefKey_Sound, !on);
}

void PNL_Settings::UI_ToggleSFX(bool on)
{
    AudioService::ChangeVolume(VolumeSoundTypes::SFX, on ? 100 : 0);
    soundVolume->SwitchOn(on);
    Preferences::SetInt(PlayerPrefKey_SFX, !on);
}

void PNL_Settings::UI_ToggleHaptics(bool on)
{
    if (on)
        HapticsService::Haptic(HapticPreset::Success);
    Preferences::SetInt(PlayerPrefKey_Haptics, !on);
    HapticsService::ToggleHaptics(on);
}

void PNL_Settings::UI_ToggleReminders()
{
    // The service flips the stored choice itself, and the switch is set to its answer, so the two
    // can't drift apart.
    reminders->SetSilently(PushNotificationService::TogglePushNotificationsEnabled());
}
