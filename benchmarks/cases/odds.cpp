// Opens each case 100,000 times, and those of equipment so often at each level: odds
// It tells which rarities come out of them, and ends with 1 where the store says something else.
#include "benchmarks/cases/rarity_shares.h"
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "game/family/cases/briefcase_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/services/service.h"
#include "game/program/program.h"
#include "game/state/save_game_service.h"

#include <cmath>
#include <cstdio>
#include <filesystem>

static constexpr int openings = 100'000;
// In percentage points. For a chance of one half, the standard deviation over 100,000 draws is the
// root of 0.25 / 100,000, about 0.16 points; five times that is 0.8.
static constexpr double tolerance = 0.8; // five times what luck does to a half
// Compare can only lower it, so one bad share anywhere decides how the program ends.
static bool areAsTold = true;

// Both sides are in percent, with the rarity as index. A share outside the tolerance gets an
// exclamation mark, and the rest of the row is still printed.
static void Compare(const std::string& what, const RarityShares& drawn, const RarityShares& told)
{
    std::printf("%-16s", what.c_str());
    for (int rarity = 0; rarity < 4; ++rarity)
    {
        const bool isGood = std::abs(drawn[rarity] - told[rarity]) <= tolerance;
        areAsTold &= isGood;
        std::printf("  %5.1f (%2.0f)%s", drawn[rarity], told[rarity], isGood ? "" : " !");
    }
    std::printf("\n");
}

// Serves the lists for people and for tokens alike, as both have a rarity and a probability. A
// rarity that isn't listed stays at 0, and of two entries for the same one the last counts. The
// probabilities must be in percent, because they are compared with drawn percentages.
template <class Reward>
static RarityShares Told(const std::vector<Reward>& rewards)
{
    RarityShares shares{};
    for (const Reward& reward : rewards)
        shares[int(reward.rarity)] = reward.probability;
    return shares;
}

int main()
{
    const std::string folder = std::filesystem::temp_directory_path() / "dunmarrow-odds";
    Log::Capture quiet;
    Program program(ProgramOptions{.headless = true, .dataFolder = folder});
    while (!Service::TryGet<BriefcaseService>())
        program.Step(1.0 / 60);
    SaveGameService::SetSaveGameToDiskEnabled(false);
    SaveGameService::ReplaceSaveData({});
    UserCoreData& save = SaveGameService::SaveData();
    // Counted from 0, so this is the eighth city.
    save.CityData.CityIndex = 7;

    std::printf("%-16s  common       rare         epic         legendary, drawn (told)\n", "case");
    for (EBriefcaseType grade : {EBriefcaseType::Silver, EBriefcaseType::Gold, EBriefcaseType::Diamond})
    {
        const BriefcaseSetting& told = Service::Get<RewardService>().GetBriefcaseSettings(grade);
        // Rolled once for both comparisons below: the first takes the cards among the rewards, the
        // second everything else.
        const auto rewards = BriefcaseService::TryGetBriefcase(BriefcaseService::MakeOf(grade))->RollItems(openings);
        Compare(ToText(grade) + ", people", SharesOf(rewards, true), Told(told.cardRewards));
        Compare(ToText(grade) + ", tokens", SharesOf(rewards, false), Told(told.tokenRewards));
    }
    for (EBriefcaseTypes type : BriefcaseService::EquipmentCases)
        for (const BriefcasePool& level : BriefcaseService::TryGetBriefcase(type)->PoolData)
        {
            RarityShares told{};
            // The chances are fractions here and not percentages as in the store's settings: 0.25
            // becomes 25.
            for (int rarity = 0; rarity < 4; ++rarity)
                told[rarity] = level.RarityChances_Obtained[rarity] * 100;
            Compare(Format("{0}, level {1}", type, level.Level),
                    SharesOf(BriefcaseService::TryGetBriefcase(type)->RollItems(openings), true), told);
            // Only after the comparison: the opened items in the save lead to the level at which
            // the next round draws. With amounts of 10 and 20, the first three levels are drawn at
            // 0, 10 and 30 opened items. The levels must therefore stand in rising order in the
            // pool.
            save.EquipmentCaseOpenedItems[type] += level.UnlockAmount;
        }
    std::filesystem::remove_all(folder);
    return areAsTold ? 0 : 1;
}
