/*
 * Reads gift rows into GiftData entries, works out their effects at the entry's level and formats
 * those for descriptions.
 */
#include "game/family/things/gift_service.h"

#include "engine/core/class_info.h"

DESCRIBE(GiftService)
{
    c.Extends<IServiceStandard>();
}

bool GiftData::Read(ItemListReader& row)
{
    // A row that ReadCard refuses leaves the id and the effects unset, and the catalogue skips it.
    if (!ReadCard(row))
        return false;
    Id = row.Cell("id");
    effectDefinitions = ReadEffects<CityEffectDefinition>(row, "All");
    return true;
}

std::vector<CityEffect> GiftData::Effects() const
{
    std::vector<CityEffect> effects;
    for (const CityEffectDefinition& definition : effectDefinitions)
        effects.push_back({definition, float(LevelNumber(definition.ParameterColumn, LevelIndex(), 0))});
    return effects;
}

std::vector<LocSubstring> GiftData::GetDescriptionSubstrings() const
{
    std::vector<LocSubstring> values;
    // One text for each effect, in the order of effectDefinitions.
    for (const CityEffect& effect : Effects())
        values.emplace_back(FormatValue(effect.ModValue, ModValueStringFormat::NormalisedPercentage));
    return values;
}
