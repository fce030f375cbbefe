/*
 * Fills gear from a list row; a row that ReadCard refuses is rejected before its effects are read.
 */
#include "game/inventory/gear_service.h"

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
