/*
 * Fetches this device's message token from the secrets at the start, or makes and keeps one the
 * first time.
 */
#include "game/backend/messaging_service.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/bytes.h"
#include "engine/device/files.h"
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
    try
    {
        if (deviceToken.empty())
        {
            // 24 random bytes make 32 characters of Base64, with no padding.
            const std::string token = Bytes::ToBase64(Bytes::Random(24));
            Secrets::Set(secret, token);
            // Assigned only after the token is stored. If storing throws, DeviceToken() stays
            // empty instead of giving out a token that the next start wouldn't know.
            deviceToken = token;
        }
        Log::Info("Received device token");
    }
    catch (const FileError& error)
    {
        Log::Warning(Format("There are no reminders: {0}", error.what()));
    }
    co_return;
}
