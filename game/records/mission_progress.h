#pragma once

#include "engine/core/value_type.h"

#include <memory>

template <class T>
class Class;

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

// Written with a tag that says which kind it is: {"$type":"Missions.CoinCollect+Data, …","CurrencyCollected":…}.
// No progress is an object without members.
template <>
struct ValueTypeFor<std::shared_ptr<MissionProgress>> : ValueType
{
    std::string Name() const override;
    Json Write(const void* value) const override;
    void Read(void* value, const Json& json, ValueReader& reader) const override;
    void Copy(void* to, const void* from, const ObjectCopies& copies) const override;
};
