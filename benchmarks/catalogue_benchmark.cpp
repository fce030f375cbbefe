/*
 * Measures two costs of the catalogues of weapons, perks, gear and gifts: reading all of them,
 * with the idle skills, and asking each item whether it can be upgraded. For the second, OwnAll
 * puts an instance and three cards of each item into the save and gathers the items of all four
 * services in one list. No program is started here; the static services and the save are enough.
 */
#include "game/family/people/idle_skills.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"

#include <benchmark/benchmark.h>

// What all catalogues add to the start. May take 10 ms.
static void ReadAllCatalogues(benchmark::State& state)
{
    for (auto _ : state)
    {
        // Forgets the loaded tables in each pass. Otherwise the passes after the first could find
        // them in memory, and the average would say little about a start.
        CSVLoader::ResetLoadedCSVs();
        WeaponService::ReadAllTables();
        PerkService::ReadAllTables();
        GearService::ReadAllTables();
        GiftService::ReadAllTables();
        IdlePassiveCitySkillsService().InitEssentials();
    }
}
BENCHMARK(ReadAllCatalogues)->Unit(benchmark::kMillisecond);

// Item::kind holds pointers to members: the key within an instance, and the places in the save for
// instances and cards. One template can thus fill the save for four types. The service must be the
// one that lists this type of item.
template <class Service, class Item>
static void OwnAll(std::vector<std::shared_ptr<const CraftableObject>>& collection)
{
    for (const auto& item : Service::All())
    {
        auto instance = std::make_shared<typename decltype(Item::kind)::Instance>();
        (*instance).*Item::kind.instanceKey = item->Key();
        (SaveGameService::SaveData().*Item::kind.instances).push_back(instance);
        (SaveGameService::SaveData().*Item::kind.cards)[item->Key()] = 3;
        collection.push_back(item);
    }
}

// Badges ask in each frame. All answers together may take 0.1 ms.
static void AskWhetherAnItemCanBeUpgraded(benchmark::State& state)
{
    // Starts from an empty save, so that each item has exactly one instance and three cards. It is
    // emptied again at the end, because other benchmarks in the same process use it too.
    SaveGameService::ReplaceSaveData({});
    std::vector<std::shared_ptr<const CraftableObject>> collection;
    OwnAll<WeaponService, WeaponData>(collection);
    OwnAll<PerkService, PerkData>(collection);
    OwnAll<GearService, GearData>(collection);
    OwnAll<GiftService, GiftData>(collection);
    for (auto _ : state)
        for (const auto& item : collection)
            benchmark::DoNotOptimize(item->CanLevelUp());
    SaveGameService::ReplaceSaveData({});
}
BENCHMARK(AskWhetherAnItemCanBeUpgraded)->Unit(benchmark::kMicrosecond);
