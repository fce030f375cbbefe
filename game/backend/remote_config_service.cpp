#include "game/backend/remote_config_service.h"

#include <algorithm>

DESCRIBE(RemoteConfigService)
{
    c.Extends<IServiceAsync>();
    c.Namespace("Dunmarrow.Server");
}

double RemoteConfigService::Multiplier(std::string_view key)
{
    return std::clamp(Number(key, 1), 0.1, 10.0);
}

double RemoteConfigService::Number(std::string_view key, double otherwise)
{
    auto found = configDictionary.find(key);
    return found != configDictionary.end() && found->second.isNumber ? found->second.doubleValue : otherwise;
}

std::string RemoteConfigService::Text(std::string_view key, std::string_view otherwise)
{
    auto found = configDictionary.find(key);
    return found == configDictionary.end() ? std::string(otherwise) : found->second.stringValue;
}

void RemoteConfigService::SetRemoteConfigValue(const std::string& key, RemoteConfigValue value)
{
    configDictionary[key] = std::move(value);
    RefreshCachedValues();
}

void RemoteConfigService::ForgetConfigValues()
{
    configDictionary.clear();
    noAdsPopupBehaviour = NoAdsPopupBehaviour::CityFourOnwards;
}

// A text that names no member leaves the last one.
void RemoteConfigService::RefreshCachedValues()
{
    if (auto behaviour = EnumFromText<NoAdsPopupBehaviour>(Text("no_ads_popup_behaviour")))
        noAdsPopupBehaviour = *behaviour;
}
