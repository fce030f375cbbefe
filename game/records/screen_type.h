#pragma once

#include "engine/core/enum_names.h"

// What the loading screen shows.
ENUM(ScreenType, None = -1, Default, Mansion, CityBrooklyn, CityVegas, DebtCollection, LittleItaly);
