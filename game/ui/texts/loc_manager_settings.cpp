/*
 * Describes the fonts and label settings of the languages by field name and picks the font for a
 * language and a style. FindFont only reads the nested map and adds no entries to it.
 */
#include "game/ui/texts/loc_manager_settings.h"

#include "engine/core/value_types.h"
#include "game/ui/texts/text_mesh_effect.h"

DESCRIBE(LocDisplayStyleFontInfo)
{
    c.Field("font", &LocDisplayStyleFontInfo::font);
    c.Field("fontSizePercentage", &LocDisplayStyleFontInfo::fontSizePercentage);
}

DESCRIBE(LocManagerSettings)
{
    c.Field("EnglishOnlyMode", &LocManagerSettings::EnglishOnlyMode);
    c.Field("fonts", &LocManagerSettings::fonts);
    c.Field("textMeshEffects", &LocManagerSettings::textMeshEffects);
}

LocDisplayStyleFontInfo LocManagerSettings::FindFont(LocLanguages language,
                                                     LocalisationTextDisplayStyleTypes style) const
{
    using Style = LocalisationTextDisplayStyleTypes;
    // Goes from the exact entry to the general one. If Japanese has only a Default, its Header3
    // takes that; if Japanese has no entries, English Default is used, not English Header3.
    for (auto [spoken, used] : {std::pair(language, style), std::pair(language, Style::Default),
                                std::pair(LocLanguages::English, Style::Default)})
        if (auto styles = fonts.find(spoken); styles != fonts.end())
            if (auto font = styles->second.find(used); font != styles->second.end())
                return font->second;
    return {};
}
