/*
 * Talks to Xlib directly for two things, the loss of the server and bringing a window forward, and
 * does nothing under another video driver.
 */
#include "engine/draw/x11.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <string_view>

static void (*endWithoutServer)() = nullptr;

void X11::OnServerLost(void (*end)())
{
    if (std::string_view(SDL_GetCurrentVideoDriver()) != "x11")
        return;
    // Kept in a static because Xlib takes a plain function, which can't capture.
    endWithoutServer = end;
    XSetIOErrorHandler(
        [](Display*)
        {
            endWithoutServer();
            return 0;
        });
}

void X11::Activate(SDL_Window* window)
{
    SDL_SysWMinfo info;
    // SDL reads this version before it fills in the rest, so it has to be set first.
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11)
        return;
    static constexpr long byTaskBar = 2;
    Display* display = info.info.x11.display;
    XEvent request{};
    request.xclient.type = ClientMessage;
    request.xclient.window = info.info.x11.window;
    request.xclient.message_type = XInternAtom(display, "_NET_ACTIVE_WINDOW", False);
    request.xclient.format = 32;
    request.xclient.data.l[0] = byTaskBar;
    request.xclient.data.l[1] = CurrentTime;
    // The window manager listens at the root window with these masks; it decides about the
    // request.
    XSendEvent(display, DefaultRootWindow(display), False, SubstructureNotifyMask | SubstructureRedirectMask, &request);
    // Sending only queues the event.
    XFlush(display);
}
