/*
 * Empties the given folder, then makes each recipe's sound and saves it there under the recipe's
 * name; it returns 2 for wrong arguments and 1 for an exception.
 */
#include "tools/sounds/recipes.h"

#include <cstdio>
#include <exception>
#include <filesystem>

// make_sounds FOLDER: writes all sounds of the game into it, and nothing else stays there.
int main(int count, char** arguments)
{
    if (count != 2)
        return std::fprintf(stderr, "make_sounds FOLDER\n"), 2;
    const std::filesystem::path folder = arguments[1];
    try
    {
        // Whatever the folder held is deleted before the first sound is made, so a later failure
        // doesn't bring the old files back.
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        for (const auto& recipes : {InterfaceSounds(), MoneySounds(), StreetThings(), CityLoops(), Trades(), Music(),
                                    FightSounds(), Commercials()})
            for (const Recipe& recipe : recipes)
                recipe.make().Save(folder / (recipe.name + ".wav"), recipe.loudness);
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
