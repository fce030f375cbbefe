#pragma once

#include "tools/sounds/wave.h"

// A sound of the game: its file, how loud it is beside the others, and how it is made.
struct Recipe
{
    std::string name;
    double loudness; // see Track::Save
    std::function<Track()> make;
};

std::vector<Recipe> InterfaceSounds();
std::vector<Recipe> MoneySounds();
std::vector<Recipe> StreetThings();
std::vector<Recipe> CityLoops();
std::vector<Recipe> Music();
std::vector<Recipe> FightSounds();
std::vector<Recipe> Trades();
std::vector<Recipe> Commercials();
