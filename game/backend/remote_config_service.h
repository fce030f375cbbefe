#pragma once

#include "engine/core/class_info.h"
#include "engine/core/enum_names.h"
#include "engine/core/ordered_map.h"
#include "game/framework/services/service_kinds.h"
#include "game/framework/start/remote_config_value.h"

// Before which commercials the player is asked whether he would rather buy them all away.
ENUM(NoAdsPopupBehaviour, AnyAd, SecondLoginOnwards, CityFourOnwards, SecondLeatherBriefcaseOnwards,
     ThirdLeatherBriefcaseOnwards);

// The values of this login are there: now it is known whose files the player gets.
struct RemoteConfigFetchedEvent
{
};

// Figures and switches that the team can change without a build. They are read after each login and hold for the whole
// run. Whoever asks names what holds without one:
//     price *= RemoteConfigService::Multiplier("economy_change_city_first_building_unlock_multiplier");
class RemoteConfigService : public Object, public IServiceAsync
{
public:
    static void Describe(Class<RemoteConfigService>& c);

    static double Multiplier(std::string_view key);               // from 0.1 to 10, and 1 without a value
    static double Number(std::string_view key, double otherwise); // also where the value is no number
    static std::string Text(std::string_view key, std::string_view otherwise = "");
    static bool IsOn(std::string_view key) { return Number(key, 0) == 1; }

    static bool City_Shootouts_Reset_Health() { return IsOn("city_shootouts_reset_health"); }
    static NoAdsPopupBehaviour No_Ads_Popup_Behaviour() { return noAdsPopupBehaviour; }

    // The group of players that this one belongs to, empty for none. Until he has logged in, that of the last one here.
    static std::string SplitTestName();

    static const OrderedMap<std::string, RemoteConfigValue>& ConfigValues() { return configDictionary; }
    static void SetRemoteConfigValue(const std::string& key, RemoteConfigValue value);
    static void ForgetConfigValues();           // as before the first login
    static void LoadDebugDefaultConfigValues(); // for developers: what they most often change, as it is without a value

    // What the text of values.json has for the player with this number, from 0 to 99.
    static void ReadConfigValues(std::string_view text, int playerNumber);

    Task<> InitEssentials() override;
    Task<> InitFinal() override { co_return; }
    std::string EssentialsLoadingMessage() const override { return "Loading Remote Config..."; }
    std::string FinalLoadingMessage() const override { return EssentialsLoadingMessage(); }

private:
    Task<> InitRemoteConfig();
    static void RefreshCachedValues();

    static inline OrderedMap<std::string, RemoteConfigValue> configDictionary;
    static inline NoAdsPopupBehaviour noAdsPopupBehaviour = NoAdsPopupBehaviour::CityFourOnwards;
    static inline std::string player; // whose values these are
    Task<> fetch;
};
