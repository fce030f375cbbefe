/*
 * Describes the icon settings and their service to the class system, with the picture fields tied
 * to pictureName, and finds a briefcase's icon by its type.
 */
#include "game/framework/services/icon_service.h"

#include "engine/core/value_types.h"
#include "engine/ui/picture_index.h"
#include "game/framework/helpers/collections.h"

DESCRIBE(IconSettings::Briefcase)
{
    FIELDS(type);
    c.Field("icon", &Briefcase::icon, pictureName);
}

DESCRIBE(IconSettings)
{
    c.Namespace("Dunmarrow.Icons");
    c.Field("coin", &IconSettings::coin, pictureName);
    c.Field("gem", &IconSettings::gem, pictureName);
    c.Field("rose", &IconSettings::rose, pictureName);
    c.Field("weaponCurrency", &IconSettings::weaponCurrency, pictureName);
    c.Field("perkCurrency", &IconSettings::perkCurrency, pictureName);
    c.Field("mansionCurrency", &IconSettings::mansionCurrency, pictureName);
    FIELDS(briefcases);
}

DESCRIBE(IconService)
{
    c.Extends<Component, IServiceStandard>();
    c.Namespace("Dunmarrow.Icons");
    FIELDS(settings);
}

std::string IconSettings::GetBriefcase(EBriefcaseType type) const
{
    // The list is searched on each call and the icon returned as a copy, so a caller may keep it.
    // A type without an entry is no error here; the caller has to handle it.
    auto found = UvUtils::Find(briefcases, [type](const Briefcase& briefcase) { return briefcase.type == type; });
    return found ? found->icon : "";
}
