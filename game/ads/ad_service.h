#pragma once

#include "game/framework/services/service_kinds.h"
#include "game/state/ad_service_settings.h"
#include "game/ui/panels/interstitials.h"

#include "engine/scene/component.h"

#include <optional>
#include <string>

class MultiTierBoostSettings;
class TimeService;
struct UserCoreData;

// Somebody has been rewarded for a commercial, or got the same without one, since he has bought that.
struct RewardedVideoSuccessEvent
{
};

// What a commercial pays, as it tells while it runs.
struct AdPresent
{
    std::string picture = "icon_gift";
    std::string text; // "+36.0K"
};

// Whoever offers something for a commercial asks this service:
//     Service::Get<AdService>().ShowRewardedVideo("FreeCash", PlacementId::CITY_FREE_CASH, [] { … Pay(cash) … },
//     present);
// How many there are a day stands in the table "Ad_List", a row a placement.
class AdService : public Component, public IServiceAsync
{
public:
    static void Describe(Class<AdService>& c);

    // Calls back once he has watched it, and never otherwise. What is paid then is saved together with today's count.
    void ShowRewardedVideo(const std::string& adName, PlacementId placement, Callback<void()> giveReward,
                           AdPresent present = {});
    bool IsRewardedVideoReady(); // else one is being loaded now

    static std::optional<int> TryGetRewardedVideoLimit(PlacementId placement); // none: as many as he likes
    static int DailyRewardedVideoWatchCount(PlacementId placement);
    static bool HasRewardedVideoLimitBeenReached(PlacementId placement);
    // The live save, in which all that is counted by the day of commercials and their bubbles is of today.
    static UserCoreData& SaveOfToday();

    static const AdServiceSettings& Settings();
    static const MultiTierBoostSettings& CityIncomeBoostSettings();

    Task<> InitEssentials() override;
    Task<> InitFinal() override;
    std::string EssentialsLoadingMessage() const override { return "Loading Videos..."; }
    std::string FinalLoadingMessage() const override { return EssentialsLoadingMessage(); }

private:
    void GiveReward(PlacementId placement, const Callback<void()>& giveReward);

    static inline TimeService* timeService = nullptr;
};
