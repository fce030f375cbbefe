/*
 * Reads gear rows into GearData entries and builds the skill effects that an entry gives at its
 * level.
 */
#include "game/family/things/gear_service.h"

#include "engine/core/class_info.h"

DESCRIBE(GearService)
{
    c.Extends<IServiceStandard>();
}

bool GearData::Read(ItemListReader& row)
{
    if (!ReadCard(row))
        return false;
    Id = row.Cell("id");
    effectDefinitions = ReadEffects<SkillEffectDefinition>(row);
    return true;
}

std::vector<std::shared_ptr<const SkillEffect>> GearData::Effects() const
{
    std::vector<std::shared_ptr<const SkillEffect>> effects;
    for (const SkillEffectDefinition& definition : effectDefinitions)
    {
        // Only the first group of the level's text feeds the effect.
        const auto values = CSVLoader::SplitCSVByGroups(LevelText(definition.ParameterColumn, LevelIndex()));
        // A definition that gives no effect is left out, so the result can be shorter than
        // effectDefinitions.
        if (auto effect = SkillEffect::Construct(definition, values.front(), csvId))
            effects.push_back(effect);
    }
    return effects;
}
