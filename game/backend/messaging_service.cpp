#include "game/backend/messaging_service.h"

#include "engine/core/log.h"
#include "engine/device/bytes.h"
#include "engine/device/secrets.h"

DESCRIBE(MessagingService)
{
    c.Extends<IServiceAsync>();
    c.Namespace("Dunmarrow.Server");
}

// Whoever has the token can write to this device: no log and no report holds it.
Task<> MessagingService::InitEssentials()
{
    static constexpr std::string_view secret = "MessagingToken";
    deviceToken = Secrets::Get(secret);
    if (deviceToken.empty())
    {
        deviceToken = Bytes::ToBase64(Bytes::Random(24));
        Secrets::Set(secret, deviceToken);
    }
    Log::Info("Received device token");
    co_return;
}
