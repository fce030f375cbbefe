#pragma once

#include "game/backend/remote_config_service.h"

// One value that the team has set from outside, as long as this lives.
struct RemoteValue
{
    RemoteValue(const std::string& key, const std::string& text)
    {
        RemoteConfigService::SetRemoteConfigValue(key, RemoteConfigValue::FromRemote(text));
    }
    ~RemoteValue() { RemoteConfigService::ForgetConfigValues(); }
};
