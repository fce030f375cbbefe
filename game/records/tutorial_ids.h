#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"

// Tutorials as old saves know them. Panels still name by it the tutorial whose HUD they take over.
ENUM(FTUE_ID, NONE = -1, CITY_LEVEL_1, CITY_LEVEL_2_1, SHOOTOUT_INTRO, CITY_LEVEL_2_2, CITY_LEVEL_3_1, CITY_LEVEL_4_1,
     CITY_LEVEL_4_2, CITY_LEVEL_5_1, CITY_LEVEL_5_2, CITY_LEVEL_5_3, CITY_LEVEL_5_4, HOSPITAL_INTRO, ASSIGN_WEAPON,
     ASSIGN_PERK, MANSION_INTRO, SHOOTOUT_COVER);

ENUM(FTUEFlags, freeMansionOperationSkip = 1);
FLAGS(FTUEFlags);
