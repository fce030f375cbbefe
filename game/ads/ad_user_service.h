#pragma once

#include "game/framework/services/service_kinds.h"

// Tells those who show commercials, and those who count where players come from, whose game it is.
class AdUserService : public Object, public IServiceAsync
{
public:
    static void Describe(Class<AdUserService>& c);

    static std::string UserId(); // by which a network of advertisers would know him; none before the login

    Task<> InitEssentials() override;
    Task<> InitFinal() override { co_return; }
    std::string EssentialsLoadingMessage() const override { return "Loading Animations..."; }
    std::string FinalLoadingMessage() const override { return EssentialsLoadingMessage(); }
};
