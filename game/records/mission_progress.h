#pragma once

template <class T>
class Class;
class ValueType;

// How far the player has come with an active mission. A condition that counts what happens keeps one of these in the
// save; one that only looks at the state of the game has none.
struct MissionProgress
{
    virtual ~MissionProgress() = default;
};

struct CoinCollectProgress : MissionProgress
{
    double CurrencyCollected = 0;
    double TotalCurrencyRequired = 0;

    static void Describe(Class<CoinCollectProgress>& c);
};

struct CoinSpendProgress : MissionProgress
{
    double CurrencySpent = 0;
    double TotalCurrencyRequired = 0;

    static void Describe(Class<CoinSpendProgress>& c);
};

struct ShootoutWinProgress : MissionProgress
{
    int winsAccumulated = 0;

    static void Describe(Class<ShootoutWinProgress>& c);
};

struct CapoHireProgress : MissionProgress
{
    int caposAccumulated = 0;

    static void Describe(Class<CapoHireProgress>& c);
};

struct BriefcaseOpenProgress : MissionProgress
{
    int briefcasesAccumulated = 0;

    static void Describe(Class<BriefcaseOpenProgress>& c);
};

struct BuildingCoinCollectFromProgress : MissionProgress
{
    double incomeCollected = 0;

    static void Describe(Class<BuildingCoinCollectFromProgress>& c);
};

struct CollectMansionXPProgress : MissionProgress
{
    int collectedXp = 0;

    static void Describe(Class<CollectMansionXPProgress>& c);
};

struct EquipCapoPerksProgress : MissionProgress
{
    int equipped = 0;

    static void Describe(Class<EquipCapoPerksProgress>& c);
};

struct EquipCapoWeaponsProgress : MissionProgress
{
    int equipped = 0;

    static void Describe(Class<EquipCapoWeaponsProgress>& c);
};

// How a std::shared_ptr<MissionProgress> stands in the save: with a tag that says which kind it is, as in
// {"$type":"Missions.CoinCollect+Data, …","CurrencyCollected":5.0,…}. No progress is an object without members.
const ValueType& TaggedMissionProgress();
