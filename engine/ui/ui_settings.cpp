/*
 * Describes by name the settings for sorting layers and drag distance.
 */
#include "engine/ui/ui_settings.h"

#include "engine/core/value_types.h"

DESCRIBE(UiSettings)
{
    c.Field("sortingLayers", &UiSettings::sortingLayers);
    c.Field("dragDistance", &UiSettings::dragDistance);
}
