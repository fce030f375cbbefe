/*
 * Answers for a kind of ad whether it is enabled and how long it pauses, from rows whose keys are
 * bit masks. The getters take the first row that shares a kind with the question, else a default,
 * or an empty list for the sympathetic pauses.
 */
#include "game/ads/ads_overrides.h"

#include "engine/core/value_types.h"

#include <algorithm>

DESCRIBE(AdsOverrides)
{
    FIELDS(defaultAdEnabledState, specificAdEnabledStates, defaultAdBufferPeriod, specificAdBufferPeriod,
           sympathyAdBufferPeriods, initialLoadAds, reloadOnCloseAds, logErrorAsWarningRegex);
}

DESCRIBE(AdsOverrides::SympathyAdTimeMapping)
{
    FIELDS(primary, benefactors);
}

template <class Row>
static const Row* Find(const std::vector<Row>& rows, AdType Row::*key, AdType type)
{
    // One common bit is enough: a row for RewardedVideo | Interstitial (3) answers for
    // Interstitial (2). None shares no bit with anything, so it gets the default. The pointer
    // leads into the vector and holds only until that changes.
    const auto found = std::ranges::find_if(rows, [&](const Row& row) { return (row.*key & type) != AdType::None; });
    return found == rows.end() ? nullptr : &*found;
}

// The kinds leave their old rows and get a new one.
template <class Value>
static void Set(std::vector<GenericMapping<AdType, Value>>& rows, AdType types, Value value)
{
    if (types == AdType::None)
        return;
    // With a row {3, 90}, setting 2 to 0 leaves {1, 90} and adds {2, 0}. Without this the older
    // row would still be found first.
    for (auto& row : rows)
        row.key = row.key & ~types;
    std::erase_if(rows, [](const auto& row) { return row.key == AdType::None; });
    rows.push_back({types, value});
}

bool AdsOverrides::IsAdTypeEnabled(AdType type) const
{
    const auto* row = Find(specificAdEnabledStates, &AdEnabledMapping::key, type);
    return row ? row->value : defaultAdEnabledState;
}

float AdsOverrides::GetAdTypeBufferPeriod(AdType type) const
{
    const auto* row = Find(specificAdBufferPeriod, &AdTimeMapping::key, type);
    return row ? row->value : defaultAdBufferPeriod;
}

std::vector<AdsOverrides::AdTimeMapping> AdsOverrides::GetSympatheticBufferPeriods(AdType type) const
{
    const auto* row = Find(sympathyAdBufferPeriods, &SympathyAdTimeMapping::primary, type);
    return row ? row->benefactors : std::vector<AdTimeMapping>();
}

void AdsOverrides::SetAdEnabledState(AdType types, bool state)
{
    Set(specificAdEnabledStates, types, state);
}

void AdsOverrides::SetAdBufferPeriod(AdType types, float seconds)
{
    Set(specificAdBufferPeriod, types, seconds);
}

void AdsOverrides::SetSympatheticBufferPeriods(AdType types, std::vector<AdTimeMapping> benefactors)
{
    if (types == AdType::None)
        return;
    std::erase_if(sympathyAdBufferPeriods, [&](const auto& row)
                  { return row.primary != AdType::None && (row.primary & ~types) == AdType::None; });
    sympathyAdBufferPeriods.push_back({types, std::move(benefactors)});
}
