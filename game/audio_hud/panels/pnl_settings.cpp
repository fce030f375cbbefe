/*
 * Lets the player switch music and the other sounds on and off, and shows the version, the account
 * and the device. OnInit restores both switches from the preferences and applies them to the
 * category volumes. After that each toggle changes the volume first, then saves the choice and
 * plays a click. Account and device are written anew at each showing, since the login may have
 * changed in between.
 */
#include "game/audio_hud/panels/pnl_settings.h"

#include "engine/core/value_types.h"
#include "engine/device/device_info.h"
#include "engine/device/preferences.h"
#include "engine/sound/sound.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "game/backend/server_service.h"
#include "game/backend/user.h"
#include "game/records/current_bundle_version.h"

static constexpr const char* PlayerPrefKey_Sound = "PlayerPrefKey_Sound"; // 1: off, as below
static constexpr const char* PlayerPrefKey_SFX = "PlayerPrefKey_SFX";

DESCRIBE(PNL_Settings)
{
    c.Extends<DunmarrowUIPanel>();
    c.Field("Sound", &PNL_Settings::Sound);
    c.Field("SFX", &PNL_Settings::SFX);
    c.Field("Version", &PNL_Settings::Version);
    c.Field("userId", &PNL_Settings::userId);
    c.Field("deviceId", &PNL_Settings::deviceId);
    c.Operation("UI_ToggleMusic", &PNL_Settings::UI_ToggleMusic);
    c.Operation("UI_ToggleSFX", &PNL_Settings::UI_ToggleSFX);
}

// The bool becomes the volume: 1 for on, 0 for off.
static void ApplyMusic(bool on)
{
    ::Sound::SetCategoryVolume("Music", on);
}

// Takes whatever categories exist apart from Music, so a new one follows this switch without a
// change here.
static void ApplyEffects(bool on)
{
    for (const std::string& category : ::Sound::Categories())
        if (category != "Music")
            ::Sound::SetCategoryVolume(category, on);
}

// Saves the opposite of the switch: on is kept as 0 and off as 1. OnInit compares with 0 for the
// same reason, so both places must change together.
static void Choose(const char* key, bool on)
{
    Preferences::SetInt(key, !on);
    ::Sound::Play(on ? "SETTING_SwitchOn" : "SETTING_SwitchOff");
}

void PNL_Settings::OnInit()
{
    // Both switches are set before the volumes, because the two calls below read their state back.
    Sound->SetSilently(Preferences::GetInt(PlayerPrefKey_Sound) == 0);
    SFX->SetSilently(Preferences::GetInt(PlayerPrefKey_SFX) == 0);
    ApplyMusic(Sound->IsOn());
    ApplyEffects(SFX->IsOn());
    Version->SetText(Format("{0} ({1})", CurrentBundleVersion::Version, CurrentBundleVersion::BuildDate));
}

void PNL_Settings::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    // The user is asked for only once a login is certain; without one the label is emptied.
    userId->SetText(ServerService::UserLoggedIn() ? "ID: " + ServerService::User().UserData.UserMasterId : "");
    deviceId->SetText("Device: " + DeviceId());
}

void PNL_Settings::UI_ToggleMusic(bool on)
{
    ApplyMusic(on);
    Choose(PlayerPrefKey_Sound, on);
}

// The last click is still heard when all goes silent, and the first one when it comes back.
void PNL_Settings::UI_ToggleSFX(bool on)
{
    ApplyEffects(on);
    Choose(PlayerPrefKey_SFX, on);
}
