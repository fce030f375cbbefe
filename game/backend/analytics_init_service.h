#pragma once

#include "game/backend/dunmarrow_async_service_base.h"

// Starts the reporting services.
class AnalyticsInitService : public DunmarrowAsyncServiceBase
{
public:
    static void Describe(Class<AnalyticsInitService>& c);

    Task<> InitEssentials() override;
    std::string EssentialsLoadingMessage() const override { return "Loading Analytics..."; }
    std::string FinalLoadingMessage() const override { return EssentialsLoadingMessage(); }
};
