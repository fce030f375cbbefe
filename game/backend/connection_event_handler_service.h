#pragma once

#include "game/framework/services/service_kinds.h"

// Holds the start of the game until the device has a connection.
class ConnectionEventHandlerService : public Object, public IServiceAsync
{
public:
    static void Describe(Class<ConnectionEventHandlerService>& c);

    Task<> InitEssentials() override;
    Task<> InitFinal() override { co_return; }
    std::string EssentialsLoadingMessage() const override { return "Establishing Internet Connection..."; }
    std::string FinalLoadingMessage() const override { return EssentialsLoadingMessage(); }
};
