#include "game/ads/ad_service.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/text.h"
#include "engine/scene/settings_assets.h"
#include "game/framework/events/event_manager.h"
#include "game/state/boost_service.h"
#include "game/state/csv_loader.h"
#include "game/state/generic_save_data.h"
#include "game/state/save_game_service.h"
#include "game/state/table_check.h"
#include "game/state/time_service.h"

static const TableEnum placements("PlacementId", EnumTableOf(PlacementId()));

DESCRIBE(AdService)
{
    c.Extends<Component, IServiceAsync>();
    c.Inject(&timeService);
}

Task<> AdService::InitEssentials()
{
    co_return;
}

Task<> AdService::InitFinal()
{
    co_return;
}

const AdServiceSettings& AdService::Settings()
{
    return *SettingsAssets::Get<AdServiceSettings>();
}

const MultiTierBoostSettings& AdService::CityIncomeBoostSettings()
{
    return *SettingsAssets::Get<MultiTierBoostSettings>();
}

// Limits

UserCoreData& AdService::SaveOfToday()
{
    static const std::string dayKey = "DayOfCommercials";
    UserCoreData& save = SaveGameService::SaveData();
    const int today = int(timeService->TimeUTC().ticks / TimeSpan::ticksPerDay);
    if (GenericSaveData::GetInt(dayKey, 0) == today)
        return save;
    GenericSaveData::SetInt(dayKey, today);
    save.RewardedVideoDailyWatchCounts.clear();
    for (int UserCoreData::*opened :
         {&UserCoreData::HUDOffersSeenToday_FreeCash, &UserCoreData::HUDOffersSeenToday_IncomeBoost,
          &UserCoreData::HUDOffersSeenToday_FreeRoses, &UserCoreData::HUDOffersSeenToday_FreeCoffee,
          &UserCoreData::HUDOffersSeenToday_FreeComponents})
        save.*opened = 0;
    return save;
}

std::optional<int> AdService::TryGetRewardedVideoLimit(PlacementId placement)
{
    const std::optional<CSVData> table = CSVLoader::TryGetCSV("Ad_List");
    const std::optional<int> row = table ? table->TryGetRowIndex(ToText(placement)) : std::nullopt;
    const auto limit = row ? table->TryGetNumber("limit", *row) : std::nullopt;
    return limit ? std::optional(int(*limit)) : std::nullopt;
}

int AdService::DailyRewardedVideoWatchCount(PlacementId placement)
{
    const auto& counts = SaveOfToday().RewardedVideoDailyWatchCounts;
    const auto found = counts.find(placement);
    return found == counts.end() ? 0 : found->second;
}

bool AdService::HasRewardedVideoLimitBeenReached(PlacementId placement)
{
    const std::optional<int> limit = TryGetRewardedVideoLimit(placement);
    return limit && DailyRewardedVideoWatchCount(placement) >= *limit;
}

// Watching

bool AdService::IsRewardedVideoReady()
{
    return true;
}

void AdService::ShowRewardedVideo(const std::string& adName, PlacementId placement, Callback<void()> giveReward,
                                  AdPresent)
{
    if (HasRewardedVideoLimitBeenReached(placement))
        return Log::Warning(Format("{0} has had all its commercials of today", adName));
    GiveReward(placement, giveReward);
}

void AdService::GiveReward(PlacementId placement, const Callback<void()>& giveReward)
{
    ++SaveOfToday().RewardedVideoDailyWatchCounts[placement];
    giveReward();
    SaveGameService::SaveGame(); // at the end of the frame, with all that has been paid
    EventManager::FireGuarded(RewardedVideoSuccessEvent{}, this);
}
