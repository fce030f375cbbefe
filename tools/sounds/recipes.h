#pragma once

#include "tools/sounds/wave.h"

// A sound of the game: its file, how loud its loudest moment is, and how it is made.
struct Recipe
{
    const char* name;
    double loudest;
    std::function<Track()> make;
};

std::vector<Recipe> InterfaceSounds();
std::vector<Recipe> MoneySounds();
std::vector<Recipe> StreetThings();
std::vector<Recipe> CityLoops();
std::vector<Recipe> Music();
std::vector<Recipe> Trades();
