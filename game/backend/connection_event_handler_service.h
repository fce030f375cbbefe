#pragma once

#include "game/framework/services/service_kinds.h"

// Keeps the game from running without a network: it holds the start until there is one, and leads a player who has lost
// it back to the office.
class ConnectionEventHandlerService : public Object, public IServiceAsync
{
public:
    static void Describe(Class<ConnectionEventHandlerService>& c);

    Task<> InitEssentials() override;
    Task<> InitFinal() override { co_return; }
    std::string EssentialsLoadingMessage() const override { return "Establishing Internet Connection..."; }
    std::string FinalLoadingMessage() const override { return EssentialsLoadingMessage(); }

private:
    Task<> ValidateConnection(); // done when there is a network, and the player has seen that there is
    void OnConnectionInterupt_PreLogin();
    void OnConnectionInterupt_PostLogin();

    bool retryConnection = false; // the player has pressed Continue
};
