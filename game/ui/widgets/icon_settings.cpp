/*
 * Finds the picture name of a case in a list that comes from a settings asset.
 */
#include "game/ui/widgets/icon_settings.h"

#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/picture_index.h"
#include "game/framework/helpers/collections.h"

DESCRIBE(IconSettings::Briefcase)
{
    FIELDS(type);
    // The icon passes pictureName along, which the plain list in FIELDS has no place for.
    c.Field("icon", &Briefcase::icon, pictureName);
}

DESCRIBE(IconSettings)
{
    c.Namespace("Dunmarrow.Icons");
    FIELDS(briefcases);
}

std::string IconSettings::GetBriefcase(EBriefcaseType type) const
{
    auto found = UvUtils::Find(briefcases, [type](const Briefcase& briefcase) { return briefcase.type == type; });
    return found ? found->icon : "";
}

const IconSettings& Icons()
{
    return *SettingsAssets::Get<IconSettings>();
}
