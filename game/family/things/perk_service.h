#pragma once

#include "engine/scene/curve.h"
#include "game/backend/remote_settings_asset.h"
#include "game/family/things/item_catalogue.h"
#include "game/family/things/perk_data.h"
#include "game/framework/services/service_kinds.h"

class PerkSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<PerkSettings>& c);

    bool bypassPerks = false;      // read by nobody
    float perkPowerLevelScale = 1; // what perks count for in the power of a capo
    float chargePerSecond = 1;     // energy in a fight
    Curve slowMotion;              // how fast time passes once one has been fired, by seconds of real time
};

class PerkService : public Object, public IServiceStandard, public ItemCatalogue<PerkData>
{
public:
    static void Describe(Class<PerkService>& c);

    static int GetPowerLevel(PerkId perk, int levelIndex); // 0 when there is no such perk
    static float GetChargePerSecond();

    void InitEssentials() override;
    void InitFinal() override {}
};
