/*
 * Uses SDL's clipboard while SDL's video part runs; without it, both functions share one static
 * string that lasts as long as the process.
 */
#include "engine/device/clipboard.h"

#include <SDL.h>
#include <memory>

static std::string own;

std::string Clipboard::Text()
{
    if (!SDL_WasInit(SDL_INIT_VIDEO))
        return own;
    const std::unique_ptr<char, decltype(&SDL_free)> copied(SDL_GetClipboardText(), &SDL_free);
    return copied ? copied.get() : "";
}

void Clipboard::SetText(const std::string& text)
{
    if (!SDL_WasInit(SDL_INIT_VIDEO) || SDL_SetClipboardText(text.c_str()) != 0)
        own = text;
}
