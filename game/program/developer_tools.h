#pragma once

#include "engine/device/http.h"

#include <string>

// "--tools": while it lives, the list of developers' devices names this one alone. So whatever is for developers is
// there, and nowhere else.
class DeveloperTools
{
public:
    // Throws where a player may be: without a folder, and in that of the desktop's own game.
    explicit DeveloperTools(const std::string& dataFolder);
    ~DeveloperTools();
    DeveloperTools(const DeveloperTools&) = delete;
    DeveloperTools& operator=(const DeveloperTools&) = delete;

private:
    Http::LocalAnswer usual;
};
