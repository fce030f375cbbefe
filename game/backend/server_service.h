#pragma once

#include "game/backend/dunmarrow_async_service_base.h"

// The game's way to its server.
class ServerService : public DunmarrowAsyncServiceBase, public ILoadingScreenService
{
public:
    static void Describe(Class<ServerService>& c);

    bool Ready() const { return ready; }
    static bool UserLoggedIn() { return userLoggedIn; }
    static void SetUserLoggedIn(bool loggedIn) { userLoggedIn = loggedIn; } // by the login

    Task<> InitEssentials() override;
    std::string EssentialsLoadingMessage() const override { return "Connecting with Game Server..."; }
    std::string FinalLoadingMessage() const override { return "Logging in..."; }
    std::string LoadingScreenMessage() const override { return FinalLoadingMessage(); }
    float PercentComplete() const override { return ready ? 1 : 0.5f; }

private:
    bool ready = false;
    static inline bool userLoggedIn = false;
};
