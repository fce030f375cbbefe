#include "game/state/ad_service_settings.h"

#include "engine/core/value_types.h"

DESCRIBE(AdServiceSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(starterPack);
}

DESCRIBE(AdServiceSettings::StarterPackSettings)
{
    FIELDS(IsEnabled, Duration);
}
