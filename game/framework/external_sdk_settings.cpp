/*
 * Makes isDev, the one setting here, known under its name.
 */
#include "game/framework/external_sdk_settings.h"

#include "engine/core/value_types.h"

DESCRIBE(ExternalSDKSettings)
{
    c.Field("isDev", &ExternalSDKSettings::isDev);
}
