#pragma once

#include "game/backend/remote_settings_asset.h"

// What the game's advertisements and offers go by.
class AdServiceSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<AdServiceSettings>& c);

    struct StarterPackSettings
    {
        static void Describe(Class<StarterPackSettings>& c);

        bool IsEnabled = true; // its bubble at the city's edge
        float Duration = 10;   // minutes that all starter packs are on offer
    };

    StarterPackSettings starterPack;
};
