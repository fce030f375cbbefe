#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"

// The parts of the HUD. A panel that asks for IGNORE leaves the HUD as it is.
ENUM(HUDElements, NONE = 0, Currency = 1, Settings = 2, CityOverview = 4, Mansion = 8, Shootout = 16,
     Shootout_Demo = 32, Missions = 64, Navigation = 128, IGNORE = 256);
FLAGS(HUDElements);
