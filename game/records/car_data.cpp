/*
 * Binds the members of a car to the names they are described under.
 */
#include "game/records/car_data.h"

#include "engine/core/value_types.h"

DESCRIBE(CarData)
{
    c.Field("Level", &CarData::Level);
    c.Field("AssignedBuildingGUID", &CarData::AssignedBuildingGUID);
    c.Field("LastUpgradeCost", &CarData::LastUpgradeCost);
}
