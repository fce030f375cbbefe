#pragma once

#include "game/city/city_building.h"

// What plays the part of the missions. Once they exist, this file goes.
namespace CityStandIns
{
// There is a case, the weakest at work gain levels, and in a garage a car is left.
void OnBusinessGained(const BuildingMetadata& building);
} // namespace CityStandIns
