#pragma once

#include "game/framework/services/service_kinds.h"

// Brings up what commercials need outside of the game. No network of advertisers knows this game, so that is only the
// attribution service, which tells a new installation from an old one.
class AdIntegrationInitService : public Object, public IServiceAsync
{
public:
    static void Describe(Class<AdIntegrationInitService>& c);

    static std::string AttributionId(); // of this installation. It stays here: reports know the account and no device

    Task<> InitEssentials() override;
    Task<> InitFinal() override { co_return; }
    std::string EssentialsLoadingMessage() const override { return "Loading AdsIntegration: Attribution..."; }
    std::string FinalLoadingMessage() const override { return EssentialsLoadingMessage(); }
};
