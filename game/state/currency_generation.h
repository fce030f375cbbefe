#pragma once

#include "game/records/currency_types.h"

#include <limits>
#include <vector>

struct MansionRoomData;
template <class T>
class Class;

// How fast the mansion's rooms make a currency, and how long until they are full.
class CurrencyGenerationSettings
{
public:
    static void Describe(Class<CurrencyGenerationSettings>& c);
    virtual ~CurrencyGenerationSettings() = default;

    virtual double GetCurrencyPerMinuteForRoom(const MansionRoomData& room) const = 0;
    virtual float GetMaxGenerationTimeMins() const = 0;

    CurrencyTypes currency = CurrencyTypes::Invalid;
    double initialAmountOnUnlock = 100; // waits in a room that was never collected
};

// The same in each room, up to a fixed amount.
class CurrencyGenerationSettingsFixed : public CurrencyGenerationSettings
{
public:
    double GetCurrencyPerMinuteForRoom(const MansionRoomData&) const override { return payoutPerMin; }
    float GetMaxGenerationTimeMins() const override { return payoutPerMin > 0 ? payoutLimit / payoutPerMin : 0; }

    float payoutPerMin = 0;
    float payoutLimit = 0;
};

// Faster with each level of the room. The more capos the player has, the longer it works on without him.
class CurrencyGenerationSettingsLevelled : public CurrencyGenerationSettings
{
public:
    static void Describe(Class<CurrencyGenerationSettingsLevelled>& c);

    float GetMaxGenerationTimeMins() const override;
    virtual int GetLevel(const MansionRoomData& room) const = 0;
    virtual int MaxLevel() const = 0;
    virtual double GetNextCurrencyPerMinuteForRoom(const MansionRoomData& room) const = 0;
    virtual int GetNextLevelRequirementForRoom(const MansionRoomData& room) const = 0;

    float earningDurationCapMinsPerCapo = 30;

    // The work for the next level
    float upgradeDurationBase = 10; // minutes
    float upgradeDurationPerLevel = 5;
    float upgradeDurationCap = 180;
    int skipCostPerLevel = 1; // gold
};

// By a list of steps, each from some level on.
class CurrencyGenerationSettingsManualProgression : public CurrencyGenerationSettingsLevelled
{
public:
    static void Describe(Class<CurrencyGenerationSettingsManualProgression>& c);

    struct LevelPayoutAssignment
    {
        int level = 0;
        double payoutPerMin = 0;

        static void Describe(Class<LevelPayoutAssignment>& c);
    };

    int GetLevel(const MansionRoomData& room) const override; // the steps that it has reached
    // The last one that it has reached, or another one so many steps away. Before the first one there is nothing.
    LevelPayoutAssignment GetCurrentPayout(const MansionRoomData& room, int indexModifier = 0) const;

    double GetCurrencyPerMinuteForRoom(const MansionRoomData& room) const override;
    int MaxLevel() const override { return int(manualPayoutValues.size()); }
    double GetNextCurrencyPerMinuteForRoom(const MansionRoomData& room) const override;
    int GetNextLevelRequirementForRoom(const MansionRoomData& room) const override;

    bool useCityLevel = false; // the city's number counts, and not the room's level
    std::vector<LevelPayoutAssignment> manualPayoutValues;
};

// Each level makes as many times more as its number.
class CurrencyGenerationSettingsFormula : public CurrencyGenerationSettingsLevelled
{
public:
    int GetLevel(const MansionRoomData& room) const override;
    double GetCurrencyPerMinuteForRoom(const MansionRoomData& room) const override;
    int MaxLevel() const override { return maxLevel; }
    double GetNextCurrencyPerMinuteForRoom(const MansionRoomData& room) const override;
    int GetNextLevelRequirementForRoom(const MansionRoomData& room) const override;

    float basePayoutPerMin = 5;
    int maxLevel = std::numeric_limits<int>::max();
};
