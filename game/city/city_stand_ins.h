#pragma once

#include "game/city/city_building.h"

// What plays the part of the cases and missions. Once they exist, this file goes.
namespace CityStandIns
{
// A case brings another one, the weakest at work gain levels, and in a garage a car is left.
void OnBusinessGained(const BuildingMetadata& building);
void OnCityCompleted(const CitySettings& city);
} // namespace CityStandIns
