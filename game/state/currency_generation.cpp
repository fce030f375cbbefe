/*
 * Works out what a mansion room earns per minute now and after its next upgrade, either from a
 * list of steps or from the rate kept in the room. The limit on earning time comes from the number
 * of hired capos in the save. In the list variant both the current and the next values go through
 * GetCurrentPayout.
 */
#include "game/state/currency_generation.h"

#include "engine/core/value_types.h"
#include "game/state/save_game_service.h"

DESCRIBE(CurrencyGenerationSettings)
{
    FIELDS(currency, initialAmountOnUnlock);
}

DESCRIBE(CurrencyGenerationSettingsLevelled)
{
    c.Extends<CurrencyGenerationSettings>();
    FIELDS(earningDurationCapMinsPerCapo, upgradeDurationBase, upgradeDurationPerLevel, upgradeDurationCap,
           skipCostPerLevel);
}

float CurrencyGenerationSettingsLevelled::GetMaxGenerationTimeMins() const
{
    // At 30 minutes for each capo, three capos give 90 minutes, and none give 0.
    return earningDurationCapMinsPerCapo * float(SaveGameService::SaveData().hiredCapos.size());
}

// By steps

using ManualProgression = CurrencyGenerationSettingsManualProgression;

DESCRIBE(CurrencyGenerationSettingsManualProgression)
{
    c.Extends<CurrencyGenerationSettingsLevelled>();
    FIELDS(useCityLevel, manualPayoutValues);
}

DESCRIBE(CurrencyGenerationSettingsManualProgression::LevelPayoutAssignment)
{
    FIELDS(level, payoutPerMin);
}

int ManualProgression::GetLevel(const MansionRoomData& room) const
{
    // CityIndex counts from 0 but the steps are compared from 1, so the first city is level 1.
    const int level = useCityLevel ? SaveGameService::SaveData().CityData.CityIndex + 1 : room.level;
    auto isAhead = [&](const LevelPayoutAssignment& step) { return step.level > level; };
    // The steps must be sorted by rising level, as the search stops at the first one still ahead.
    // With steps at 1, 5 and 10, level 7 stops at index 2: two steps are reached.
    return int(std::ranges::find_if(manualPayoutValues, isAhead) - manualPayoutValues.begin());
}

ManualProgression::LevelPayoutAssignment ManualProgression::GetCurrentPayout(const MansionRoomData& room,
                                                                             int indexModifier) const
{
    // On the last step the next one is that same step again, so its payout and level repeat. Below
    // the first step the result is all zeros.
    const int steps = std::min(GetLevel(room) + indexModifier, MaxLevel());
    return steps > 0 ? manualPayoutValues[size_t(steps - 1)] : LevelPayoutAssignment();
}

double ManualProgression::GetCurrencyPerMinuteForRoom(const MansionRoomData& room) const
{
    return GetCurrentPayout(room).payoutPerMin;
}

double ManualProgression::GetNextCurrencyPerMinuteForRoom(const MansionRoomData& room) const
{
    return GetCurrentPayout(room, 1).payoutPerMin;
}

int ManualProgression::GetNextLevelRequirementForRoom(const MansionRoomData& room) const
{
    return GetCurrentPayout(room, 1).level;
}

// By formula

int CurrencyGenerationSettingsFormula::GetLevel(const MansionRoomData& room) const
{
    return room.level;
}

double CurrencyGenerationSettingsFormula::GetCurrencyPerMinuteForRoom(const MansionRoomData& room) const
{
    return room.currencyPerMinute;
}

double CurrencyGenerationSettingsFormula::GetNextCurrencyPerMinuteForRoom(const MansionRoomData& room) const
{
    // The rate grows from the one stored in the room. From a base of 5, level 1 leads to 5 * 2 =
    // 10, and level 2 to 10 * 3 = 30.
    return room.level == 0 ? double(basePayoutPerMin) : room.currencyPerMinute * (room.level + 1);
}

int CurrencyGenerationSettingsFormula::GetNextLevelRequirementForRoom(const MansionRoomData& room) const
{
    return room.level + 1;
}
