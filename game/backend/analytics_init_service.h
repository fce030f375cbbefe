#pragma once

#include "game/backend/dunmarrow_async_service_base.h"
#include "game/backend/remote_settings_asset.h"

// Puts the outside services, such as reports and shop, into their development mode.
class ExternalSDKSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<ExternalSDKSettings>& c);

    // A build without these settings is one for developers.
    static bool IsDevEnabled(const Ref<ExternalSDKSettings>& settings) { return !settings || settings->isDev; }

    bool isDev = false;
};

// Starts the reporting services.
class AnalyticsInitService : public DunmarrowAsyncServiceBase
{
public:
    static void Describe(Class<AnalyticsInitService>& c);

    Task<> InitEssentials() override;
    std::string EssentialsLoadingMessage() const override { return "Loading Analytics..."; }
    std::string FinalLoadingMessage() const override { return EssentialsLoadingMessage(); }
};
