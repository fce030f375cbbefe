#pragma once

#include "engine/scene/component.h"
#include "game/backend/remote_settings_asset.h"
#include "game/records/capo.h"
#include "game/records/item_kinds.h"
#include "game/records/loc_id.h"

class CityBuilding_Purchasable;

// What a politician does for whoever pays him: for a few hours, capos of one class bring in more. Each has settings of
// his own, and a class for them.
class PoliticianData : public RemoteSettingsAsset
{
public:
    static void Describe(Class<PoliticianData>& c);

    LocID Name;
    LocID ModifierName;
    LocID ModifierDescription; // takes the increase
    std::string Icon;
    Rarity MinRarity = Rarity::Common; // of the capos that are helped
    Capo::Stats targetStats = Capo::Stats::Enforcer;
    float PercentIncrease = 50;
};

// Lives in the business that he stands below. Once that is the player's, he can be bribed.
class CorruptPolitician : public Component
{
public:
    static void Describe(Class<CorruptPolitician>& c);

    CityBuilding_Purchasable* AssignedBuilding() const;
    const PoliticianData& Data() const { return *politicianData; }

    double GetBribeCost() const; // cash
    bool Bribe();                // false when he can't pay, or somebody is bribed already
    void ApplyPoliticianBribe(); // for nothing

    // What the last bribe makes a capo bring in while it runs, as a factor.
    static double GetIncomeFactor(const Capo& capo);

private:
    Ref<PoliticianData> politicianData;
};
