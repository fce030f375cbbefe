#pragma once

#include "game/framework/service_kinds.h"

// Hears the game's events and passes them on to the reporting services.
class AnalyticsListenerService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<AnalyticsListenerService>& c);

    void InitEssentials() override {}
    void InitFinal() override {}
};
