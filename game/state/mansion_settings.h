#pragma once

#include "game/backend/remote_settings_asset.h"

// What holds for the whole mansion.
class MansionSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<MansionSettings>& c);

    static bool IsMansionOpen(); // in the player's city

    int mansionUnlockLevel = 4;      // a city's number
    bool unlimitedCapos = false;     // read by nobody: there is room for all
    bool dontChargeForCapos = false; // whoever waits at the door comes for nothing
};
