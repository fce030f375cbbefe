#pragma once

#include "game/framework/start/game_settings.h"

#include <span>

// A service to start.
struct InitServiceData
{
    explicit InitServiceData(const ClassInfo& serviceType);
    void AddDependencies(std::span<const ClassInfo* const> more); // without repeats

    const ClassInfo* serviceType;
    Ref<SceneObject> serviceTemplate; // that carries the service, if it is a component
    std::string serviceAddress;       // or the name of that template
    std::vector<const ClassInfo*> dependencies;
};

// Finds the service classes of the program. Of a family only the most derived class is started, so the game replaces a
// service of the framework by extending it.
std::vector<const ClassInfo*> FindServiceTypes(std::span<const ClassInfo* const> allTypes, bool includeTestDoubles);

// The list to start, in the order of the types or in that of the settings.
std::vector<InitServiceData> CreateInitServiceData(const GameSettings& settings,
                                                   std::span<const ClassInfo* const> types);

// Which class waits for which, as an indented tree for the log.
std::string GetServiceDependenciesString(std::span<const ClassInfo* const> types);
