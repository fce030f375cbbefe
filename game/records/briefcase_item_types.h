#pragma once

#include "engine/core/enum_names.h"

// What one draw from a case can be, as its tables name it.
ENUM(EBriefcaseItemTypes, Invalid = -1, Cash, Capos, Tokens, Perks, Weapons, Gifts, Gears);
