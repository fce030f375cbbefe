/*
 * Declares a load-time service for starting the reports, which shows one message for both loading
 * phases, and a process-wide flag that begins as false.
 */
#pragma once

#include "game/framework/dunmarrow_async_service_base.h"

class AnalyticsManager
{
public:
    static inline bool InitialisationComplete = false;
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
