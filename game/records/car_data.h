#pragma once

#include <optional>

template <class T>
class Class;

// A car in the player's garage.
struct CarData
{
    int Level = 1;
    std::optional<int> AssignedBuildingGUID; // the block whose income it raises
    double LastUpgradeCost = 0;

    static void Describe(Class<CarData>& c);
};
