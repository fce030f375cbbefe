/*
 * Checks a web address and hands it to the opener that was set, or else to the system through SDL.
 */
#include "engine/device/web_browser.h"

#include "engine/core/log.h"
#include "engine/core/text.h"

#include <SDL_misc.h>
#include <algorithm>

static std::function<void(const std::string&)> instead;

void WebBrowser::SetOpener(std::function<void(const std::string&)> opener)
{
    instead = std::move(opener);
}

static bool IsWebAddress(const std::string& address)
{
    std::string start = ToLower(address.substr(0, 8));
    bool isWeb = start.starts_with("https://") || start.starts_with("http://");
    // Refuses spaces and control characters. As unsigned char, bytes above 0x7F pass; where char
    // is signed they would be negative and fail.
    return isWeb && std::ranges::all_of(address, [](unsigned char c) { return c > ' ' && c != 0x7F; });
}

bool WebBrowser::Open(const std::string& address)
{
    if (!IsWebAddress(address))
        Log::Error(Format("'{0}' is no web address", address));
    else if (instead)
        return instead(address), true;
    else if (SDL_OpenURL(address.c_str()) == 0)
        return true;
    else
        Log::Error(Format("'{0}' could not be opened", address));
    return false;
}
