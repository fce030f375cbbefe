#pragma once

#include "engine/core/log.h"
#include "game/devtools/balance_bot/bot_run.h"
#include "game/ui/texts/loc_languages.h"

#include <glm/vec2.hpp>
#include <optional>
#include <string>

// What the player says on the command line.
struct ProgramOptions
{
    bool headless = false;                // no window, no sound, a clock of its own
    std::string dataFolder;               // empty: the desktop's place for it
    std::string outsideFolder;            // what the back end keeps; empty: the last one, or in the data folder
    double runSeconds = 0;                // of game time, then quit; 0 is without end
    double speed = 1;                     // how fast time passes
    std::string screenshot;               // a PNG of the last frame
    std::optional<glm::ivec2> size;       // else as it was last
    std::optional<LocLanguages> language; // else the one that was chosen last, or the device's
    std::optional<Severity> log;          // else everything, but of the automated player only what is wrong
    std::string scene;                    // a scene file to look at in place of the game
    BotOptions bot;
    bool tools = false; // the developers' panel, bar and keys are there
    bool help = false;
};

// Throws an ArgumentError that says what is wrong.
ProgramOptions ReadOptions(int count, const char* const* arguments);
std::string OptionsHelp();
