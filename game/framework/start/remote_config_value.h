#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// One value that the remote configuration may set. Numbers are 0 where the text is none.
struct RemoteConfigValue
{
    std::string stringValue;
    std::int64_t longValue = 0;
    double doubleValue = 0;
    bool booleanValue = false;
    bool isNumber = false;

    // As the service sent it: every reading of the text is there.
    static RemoteConfigValue FromRemote(std::string text);

    // A default of our own: a text that is a whole number or a truth value is only that.
    static RemoteConfigValue FromFallback(std::string text);
};
