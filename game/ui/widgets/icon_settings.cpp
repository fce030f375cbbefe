#include "game/ui/widgets/icon_settings.h"

#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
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
    c.Field("valuables", &IconSettings::valuables, pictureName);
    FIELDS(briefcases);
}

std::string IconSettings::GetCurrency(CurrencyTypes type) const
{
    switch (type)
    {
    case CurrencyTypes::Soft:
        return coin;
    case CurrencyTypes::Hard:
        return gem;
    case CurrencyTypes::Capo:
        return rose;
    case CurrencyTypes::Weapon:
        return weaponCurrency;
    case CurrencyTypes::Perk:
        return perkCurrency;
    case CurrencyTypes::Mansion:
        return mansionCurrency;
    case CurrencyTypes::Other:
        return valuables;
    default:
        return "";
    }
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
