/*
 * Reads one text as a number, a whole number and a truth value side by side, and lets a fallback
 * drop its text afterwards when that was only a whole number or a truth value.
 */
#include "game/framework/start/remote_config_value.h"

#include "engine/core/number_text.h"

#include <cmath>

RemoteConfigValue RemoteConfigValue::FromRemote(std::string text)
{
    RemoteConfigValue value;
    value.isNumber = TryParseInvariantCulture::Double(text, value.doubleValue) && std::isfinite(value.doubleValue);
    TryParseWholeNumber(text, value.longValue);
    value.booleanValue = ToLower(Trim(text)) == "true";
    value.stringValue = std::move(text);
    return value;
}

RemoteConfigValue RemoteConfigValue::FromFallback(std::string text)
{
    RemoteConfigValue value = FromRemote(std::move(text));
    // A fallback of "5" keeps longValue 5 but loses its text; "hello" keeps it.
    std::int64_t whole;
    if (TryParseWholeNumber(value.stringValue, whole) || value.booleanValue ||
        ToLower(Trim(value.stringValue)) == "false")
        value.stringValue.clear();
    return value;
}
