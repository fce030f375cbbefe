#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"

// What the interface sounds like. Fired as an event, it is heard.
ENUM(UISoundType, UI_In = 1, UI_Confirm = 2, UI_Out = 4, UI_UpgradeBtn = 8, UI_PanelUp = 16, UI_PanelDown = 32,
     UI_CurrencyTick = 64, UI_Purchase = 128, UI_Claim = 256, UI_NextCapo = 512, UI_Scroll = 1024);
FLAGS(UISoundType);
