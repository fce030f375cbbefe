#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"
#include "game/framework/helpers/generic_mapping.h"

#include <vector>

// The kinds of advertisements. Settings and pauses take several at once, requests exactly one.
ENUM(AdType, None = 0, RewardedVideo = 1, Interstitial = 2, Banner = 4, Offerwall = 8);
FLAGS(AdType);

// Which advertisements there are, and how long each kind pauses after one. Of several rows the first with the kind
// counts.
class AdsOverrides : public Object
{
public:
    static void Describe(Class<AdsOverrides>& c);

    using AdEnabledMapping = GenericMapping<AdType, bool>;
    using AdTimeMapping = GenericMapping<AdType, float>; // seconds

    // After one of the first kind the others pause, too.
    struct SympathyAdTimeMapping
    {
        static void Describe(Class<SympathyAdTimeMapping>& c);

        AdType primary = AdType::None;
        std::vector<AdTimeMapping> benefactors;
    };

    bool IsAdTypeEnabled(AdType type) const;
    float GetAdTypeBufferPeriod(AdType type) const;
    std::vector<AdTimeMapping> GetSympatheticBufferPeriods(AdType type) const;

    // Exactly for these kinds; until the program ends.
    void SetAdEnabledState(AdType types, bool state);
    void SetAdBufferPeriod(AdType types, float seconds);
    void SetSympatheticBufferPeriods(AdType types, std::vector<AdTimeMapping> benefactors);

    AdType initialLoadAds = AdType::RewardedVideo | AdType::Interstitial;
    AdType reloadOnCloseAds = AdType::RewardedVideo | AdType::Interstitial;
    std::string logErrorAsWarningRegex; // errors of services that are no errors of ours

private:
    bool defaultAdEnabledState = true;
    std::vector<AdEnabledMapping> specificAdEnabledStates{{AdType::Offerwall, false}};
    float defaultAdBufferPeriod = 0;
    std::vector<AdTimeMapping> specificAdBufferPeriod{{AdType::Interstitial, 90}};
    std::vector<SympathyAdTimeMapping> sympathyAdBufferPeriods;
};
