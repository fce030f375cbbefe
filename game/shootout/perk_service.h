#pragma once

#include "game/backend/remote_settings_asset.h"
#include "game/framework/services/service_kinds.h"
#include "game/inventory/item_catalogue.h"
#include "game/shootout/perk_data.h"

class PerkSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<PerkSettings>& c);

    bool bypassPerks = false;      // read by nobody
    float perkPowerLevelScale = 1; // what perks count for in the power of a capo
    float chargePerSecond = 1;     // energy in a fight
};

class PerkService : public Object, public IServiceStandard, public ItemCatalogue<PerkData>
{
public:
    static void Describe(Class<PerkService>& c);

    static int GetPowerLevel(PerkId perk, int levelIndex); // 0 when there is no such perk
    static float GetChargePerSecond();

    void InitEssentials() override { ReadAllTables(); }
    void InitFinal() override {}
};
