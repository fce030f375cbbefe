#pragma once

#include "game/framework/helpers/active_interface.h"

#include <string>

// What the city wants to know about its missions. Their service sets itself here.
class ICityMissions : public ActiveInterface<ICityMissions>
{
public:
    virtual bool HasCompletedMission(const std::string& id) const = 0;
    virtual bool IsUpgradeMissionMet() const = 0; // one that asks for the level of a business waits for its claim
    virtual bool HasCompletedRequiredMissions() const = 0; // the way to the next city is open
};
