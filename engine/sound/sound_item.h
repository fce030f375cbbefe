#pragma once

#include "engine/core/object.h"

#include <string>
#include <vector>

// A sound by its name. Content describes the items by category, in any file of content/sounds:
//     { "UI": { "UI_Out": { "clips": ["close"], "volume": 0.7 } } }
struct SoundItem
{
    static void Describe(Class<SoundItem>& c);

    std::string name;
    std::string category;
    std::vector<std::string> clips; // each time another one
    float volume = 1;               // what plays follows it
    bool loop = false;
    float gap = 0.05f; // asked for again within so many seconds, it is heard only once
    float reach = 0;   // how far from its place it can be heard; 0 is everywhere
};
