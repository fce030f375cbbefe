#pragma once

#include "engine/core/class_info.h"
#include "game/framework/services/service_kinds.h"

// Knows the token by which a server would send messages to this device. The player's account keeps it.
class MessagingService : public Object, public IServiceAsync
{
public:
    static void Describe(Class<MessagingService>& c);

    const std::string& DeviceToken() const { return deviceToken; } // empty when this device can't keep one

    Task<> InitEssentials() override;
    Task<> InitFinal() override { co_return; }
    std::string EssentialsLoadingMessage() const override { return "Setting Up Messaging..."; }
    std::string FinalLoadingMessage() const override { return "Finalising Messaging..."; }

private:
    std::string deviceToken;
};
