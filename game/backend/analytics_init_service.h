#pragma once

#include "game/backend/analytics_manager.h"
#include "game/backend/dunmarrow_async_service_base.h"
#include "game/framework/services/service_kinds.h"

// Starts the reporting services.
class AnalyticsInitService : public DunmarrowAsyncServiceBase
{
public:
    static void Describe(Class<AnalyticsInitService>& c);

    Task<> InitEssentials() override;
    std::string EssentialsLoadingMessage() const override { return "Loading Analytics..."; }
    std::string FinalLoadingMessage() const override { return EssentialsLoadingMessage(); }
};

// Hears the game's events and passes them on to the reporting services.
class AnalyticsListenerService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<AnalyticsListenerService>& c);

    void InitEssentials() override {}
    void InitFinal() override {}
};
