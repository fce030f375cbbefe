/*
 * Decides from the player's current city whether a feature is open. IsOpen gets the city from
 * CityOf, which takes it from the switch or from a settings asset, and hands it to HasReached.
 */
#include "game/state/openings.h"

#include "engine/scene/settings_assets.h"
#include "game/state/ad_service_settings.h"
#include "game/state/boost_service.h"
#include "game/state/mansion_settings.h"
#include "game/state/save_game_service.h"

int Openings::CityOf(Feature feature)
{
    switch (feature)
    {
    case Feature::Tabs:
    case Feature::Ledger:
    case Feature::Arrests:
    case Feature::DoubleWinnings:
    case Feature::IncomeForPlayMoney:
        return 2;
    case Feature::DailyPresents:
        return 3;
    case Feature::CityPacks:
        return 6;
    case Feature::Mansion:
        return SettingsAssets::Get<MansionSettings>()->mansionUnlockLevel;
    case Feature::IncomeBoost:
        return SettingsAssets::Get<MultiTierBoostSettings>()->levelToStartShowing;
    case Feature::Interstitials:
        return SettingsAssets::Get<AdServiceSettings>()->minCityToShowInterstitials;
    }
    return 1;
}

bool Openings::IsOpen(Feature feature)
{
    return HasReached(CityOf(feature));
}

bool Openings::HasReached(int city)
{
    // CityIndex counts from 0 and cities from 1: at index 1 the player is in city 2, so Arrests is
    // open and DailyPresents, with 3, is not.
    return SaveGameService::SaveData().CityData.CityIndex + 1 >= city;
}
