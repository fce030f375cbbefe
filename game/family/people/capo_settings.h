#pragma once

#include "game/backend/remote_settings_asset.h"
#include "game/records/capo.h"

#include <glm/vec4.hpp>

// What is the same for all capos. Some fields are read by nobody: texts from the server name them.
class CapoSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<CapoSettings>& c);

    struct CapoStarUpgradeCost
    {
        double Tokens = 0;
        double Cards = 0;

        static void Describe(Class<CapoStarUpgradeCost>& c);
    };

    struct CapoRarity
    {
        ::Rarity rarity = Rarity::Common;
        int craftingCost = 30; // cards
        int startingStars = 0;
        std::vector<CapoStarUpgradeCost> starUpgradeCosts; // one for each star that he can still get

        // Of a fighter without a table
        float healthBase = 100;
        float healthMultiplier = 0;
        float damageBase = 1;
        float damageAddedPerLevel = 1;

        // Of a candidate in the mansion
        int mansionHireHardCurrencyCost = 0;
        float showUpRateBase = 0;
        float showUpRateIncrease = 0;
        float showUpDurationBase = 0;       // minutes
        float showUpDurationMultiplier = 0; // he stays between the base divided by this and the base times this

        // Read by nobody
        double firstLevelBaseCost = 10;
        float upgradeCostMultiplier = 0;
        float healthRegenMultiplier = 0;
        int statBase = 0;
        float statMultiplier = 0;
        float incomeBase = 0;
        float incomeMultiplier = 0;

        int MaxRank() const { return startingStars + int(starUpgradeCosts.size()); }

        static void Describe(Class<CapoRarity>& c);
    };

    // How a unit class is shown.
    struct StatSettings
    {
        Capo::Stats Stats = Capo::Stats::None;
        std::string StatIcon;
        std::string StatOnlyIcon;
        std::string StatFrame;
        glm::vec4 color{1};
        LocID longNameLocId;
        LocID shortNameLocId;

        static void Describe(Class<StatSettings>& c);
    };

    const CapoRarity* GetSettingsForRarity(Rarity rarity) const; // null when there are none
    int GetMaxRankUpgrades(Rarity rarity) const;
    const CapoStarUpgradeCost* GetCapoStarUpgradeShards(int purchasedStars, Rarity rarity) const; // null past the last
    int GetMaxLevel(int rankIndex) const;
    float GetCapoArrivalChance(int intervalsSinceCheck) const;
    double GetMaxHealth(int level, Rarity rarity) const;
    double GetDamage(int level, Rarity rarity) const;
    double GetHealthRegenTime(float lastHealthNormalized, int capoLevel) const; // seconds until he is well
    double GetCapoHealCost(const Capo& capo) const;                             // gold, to be well at once
    const StatSettings& GetStatSettings(Capo::Stats stat) const;                // throws when there are none
    std::string GetStatIcon(Capo::Stats stat) const;                            // empty when there is none
    std::string GetStatFrame(Capo::Stats stat) const;
    float GetPowerLevelIncreaseForRoomCount(int count) const;
    void Verify() const; // tells the log of rarities without settings, or with two

    int initialUnhiredCapos = 2;
    int maxUnhiredCapos = 3;
    float capoArrivalCheckIntervalMins = 1;
    float capoArrivalChanceBase = 0.05f;
    float capoArrivalChanceIncrement = 0.05f;
    float healthIncrease = 25;    // a level, of a fighter without a table
    float healthRegenAmount = 15; // seconds a level until somebody at 0 is well
    float startingLoyalty = 0.5f;
    float minHealCostTimeMins = 0;
    float maxHealCostTimeMins = 0;
    float minHealCostAmount = 0;
    float maxHealCostAmount = 0;
    float arrestMins = 2; // after a lost fight
    std::vector<int> maxLevelsPerStar;
    std::vector<CapoRarity> capoRarities;
    std::vector<StatSettings> statMultipliers;

    // Fights
    float bossScale = 1.5f;
    std::vector<float> powerLevelIncreaseByRoom;
    float timeUntilRetarget = 0.5f;
    float coverTime = 0.5f;
    float coverCooldownTime = 0.5f;

    // Read by nobody
    float baseUpgradeCost = 100;
    float upgradeCoefficient = 2;
    int baseUpgradeCards = 2;
    float upgradeCardCoefficient = 1.2f;
    float healthRegenBoost = 2;
    float statInrease = 10;
    float statAllocationToStrongest = 0.5f;
    int secondaryPerkUnlockLevel = 10;

private:
    const StatSettings* FindStatSettings(Capo::Stats stat) const;
    std::string GetStatPicture(Capo::Stats stat, std::string StatSettings::*picture) const;
};
