#include "game/state/mansion_settings.h"

#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
#include "game/state/save_game_service.h"

DESCRIBE(MansionSettings)
{
    c.Extends<RemoteSettingsAsset>();
    c.Field("mansionUnlockLevel", &MansionSettings::mansionUnlockLevel);
    c.Field("unlimitedCapos", &MansionSettings::unlimitedCapos);
    c.Field("dontChargeForCapos", &MansionSettings::dontChargeForCapos);
}

bool MansionSettings::IsMansionOpen()
{
    return SaveGameService::SaveData().CityData.CityIndex + 1 >=
           SettingsAssets::Get<MansionSettings>()->mansionUnlockLevel;
}
