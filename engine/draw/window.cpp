/*
 * Opens an SDL window with an OpenGL ES 3 context and turns SDL's events into WindowEvents, with
 * places in pixels from the lower left corner. The constructor starts the display, then makes the
 * window, then the context; the window and the context go with Handles, while the display stays
 * up. PollEvents also keeps the stored options up to date, so that Options can still tell the
 * window's own size and place while it is maximised or fills the screen.
 */
#include "engine/draw/window.h"

#include "engine/core/errors.h"
#include "engine/draw/x11.h"
#include "engine/ui/paint.h"
#include "engine/ui/picture.h"

#include <SDL.h>
#include <algorithm>
#include <cmath>
#include <csignal>
#include <cstdlib>
#include <epoxy/egl.h>
#include <unistd.h>
#include <utility>

// The context goes before the window that it was made for. As a member that is already built, this
// also cleans up when the constructor throws, where ~Window doesn't run.
struct Window::Handles
{
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;

    ~Handles()
    {
        if (context)
            SDL_GL_DeleteContext(context);
        if (window)
            SDL_DestroyWindow(window);
    }
};

// SDL closes the window when somebody ends the program. A closed terminal does, too; "nohup" has ignored that already.
static void CloseWithTerminal()
{
    struct sigaction hangUp;
    // SDL's handler turns SIGTERM into SDL_QUIT, so a closed terminal arrives in PollEvents as
    // Quit.
    if (sigaction(SIGHUP, nullptr, &hangUp) == 0 && hangUp.sa_handler == SIG_DFL)
        std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
}

static void (*saveWithoutDisplay)() = nullptr;

void Window::OnDisplayLost(void (*save)())
{
    // There is one such function for the whole program; a later call replaces it.
    saveWithoutDisplay = save;
}

static void EndWithoutDisplay()
{
    // The pointer is cleared before the call, so a save that ends up here again doesn't start a
    // second time.
    if (auto save = std::exchange(saveWithoutDisplay, nullptr))
        save();
    // Skips destructors and exit handlers, which could still try to talk to the display.
    _exit(1);
}

// Where it opens no window, SDL picks the first graphics card itself, whatever LIBGL_ALWAYS_SOFTWARE says. The software
// that draws without one is a device, too.
static void PickSoftware()
{
    EGLDeviceEXT devices[8];
    EGLint count = 0;
    // Looks at no more than eight devices. If the query fails, count stays 0 and no hint is set.
    eglQueryDevicesEXT(std::size(devices), devices, &count);
    for (EGLint i = 0; i < count; ++i)
        if (epoxy_extension_in_string(eglQueryDeviceStringEXT(devices[i], EGL_EXTENSIONS), "EGL_MESA_device_software"))
            SDL_SetHint("SDL_HINT_EGL_DEVICE", std::to_string(i).c_str());
}

// The display and its drivers stay open for the rest of the run: they lose memory each time they open anew.
static void OpenDisplay(bool headless, const std::string& title)
{
    // Once the display is open, later windows take its driver and hints as they are, whatever they
    // ask for themselves.
    if (!SDL_WasInit(SDL_INIT_VIDEO))
    {
        // The override also beats a driver named in the environment.
        if (headless)
            SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
        if (headless && std::getenv("LIBGL_ALWAYS_SOFTWARE"))
            PickSoftware();
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // a touch is told once, as a touch
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
        SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");  // else KDE draws no shadows meanwhile
        SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");           // else long compositions come in pieces
        SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());                  // who asks the desktop to stay awake
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, headless ? "1" : "0"); // Ctrl+C closes a window like a click does
        // A failure isn't reported here: it leaves no current driver, which the checks below turn
        // into an error.
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0)
        {
            // SDL reads these when it makes a window and its context, so they have to be set
            // before OpenWindow.
            SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
            SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
            SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
            SDL_GL_LoadLibrary(nullptr);
            if (!headless)
            {
                CloseWithTerminal();
                X11::OnServerLost(&EndWithoutDisplay);
            }
        }
    }
    const char* driver = SDL_GetCurrentVideoDriver();
    if (!driver && headless)
        throw InvalidOperationError(std::string("Drawing without a display failed: ") + SDL_GetError());
    // These two drivers show nothing on a screen. A window that isn't headless also ends here when
    // a headless one has opened the display before it.
    if (!headless && (!driver || std::string_view(driver) == "offscreen" || std::string_view(driver) == "dummy"))
        throw InvalidOperationError(
            "There is no display to open a window on. Start with --headless to run without one.");
}

// The screen that it was on may be gone.
static bool IsOnScreen(glm::ivec2 position)
{
    for (int i = 0; i < SDL_GetNumVideoDisplays(); ++i)
    {
        SDL_Rect screen;
        // A point in the title bar, where the window can be grabbed. On a screen 1920 wide, a
        // window at x = 1900 has its grip at 1940, which doesn't count, and it opens in the
        // centre.
        const SDL_Point grip{position.x + 40, position.y + 10};
        if (SDL_GetDisplayUsableBounds(i, &screen) == 0 && SDL_PointInRect(&grip, &screen))
            return true;
    }
    return false;
}

static SDL_Window* OpenWindow(const WindowOptions& options)
{
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                         (options.maximised ? SDL_WINDOW_MAXIMIZED : 0);
    glm::ivec2 position(SDL_WINDOWPOS_CENTERED);
    if (options.position && IsOnScreen(*options.position))
        position = *options.position;
    SDL_Window* window =
        SDL_CreateWindow(options.title.c_str(), position.x, position.y, options.size.x, options.size.y, flags);
    // A window that failed to open is passed on as null; the constructor then finds no context and
    // throws.
    if (window && !options.headless)
        SDL_SetWindowMinimumSize(window, options.smallestSize.x, options.smallestSize.y);
    return window;
}

// A driver crashes when the X server goes while it opens a window. Nothing has begun yet: the program just ends.
class CrashIsAnEnd
{
public:
    CrashIsAnEnd()
    {
        struct sigaction end = {};
        // Only write and _exit are used, as both may be called inside a signal handler; streams
        // and ordinary exits may not.
        end.sa_handler = [](int)
        {
            static constexpr std::string_view reason = "The display is gone, or its driver has failed.\n";
            [[maybe_unused]] const ssize_t written = write(STDERR_FILENO, reason.data(), reason.size());
            _exit(1);
        };
        sigaction(SIGSEGV, &end, &usual);
    }
    // Gives back the handler from before, so that later crashes go their usual way.
    ~CrashIsAnEnd() { sigaction(SIGSEGV, &usual, nullptr); }

private:
    struct sigaction usual;
};

static std::string NothingToDrawWith()
{
    // SDL's message has to be fetched before another SDL call replaces it.
    const std::string reason = std::string("This computer offers no OpenGL ES 3 to draw with: ") + SDL_GetError();
    return std::getenv("LIBGL_ALWAYS_SOFTWARE")
               ? reason
               : reason + "\nLIBGL_ALWAYS_SOFTWARE=1 ./play draws without the graphics card.";
}

Window::Window(const WindowOptions& options) : options(options)
{
    // Must come first: it then covers the display, the window and the context, and is undone on a
    // throw as well.
    const CrashIsAnEnd whileItOpens;
    OpenDisplay(options.headless, options.title);
    handles = std::make_unique<Handles>();

    handles->window = OpenWindow(options);
    handles->context = handles->window ? SDL_GL_CreateContext(handles->window) : nullptr;
    // Covers both failures, since without a window no context is tried.
    if (!handles->context)
        throw InvalidOperationError(NothingToDrawWith());

    // Works on the current context, which the new one has just become. Headless runs get 0 and
    // don't wait for a screen.
    SDL_GL_SetSwapInterval(!options.headless); // one frame a refresh of the screen
    // SDL may begin with text input switched on; here it waits for SetTextInput.
    SDL_StopTextInput();
    if (options.fullScreen)
        SetFullScreen(true);
}

// Stands here because unique_ptr can delete Handles only where the whole type is known.
Window::~Window() = default;

static bool IsFullScreen(SDL_Window* window)
{
    return SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
}

void Window::SetFullScreen(bool on)
{
    // Has to come before the switch: it stores the size and place that the window has until then,
    // to be told while it fills the screen.
    options = Options();
    // This kind of full screen keeps the desktop's resolution; 0 returns to a window.
    SDL_SetWindowFullscreen(handles->window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

void Window::Raise()
{
    if (SDL_GetWindowFlags(handles->window) & SDL_WINDOW_MINIMIZED)
        SDL_RestoreWindow(handles->window);
    SDL_RaiseWindow(handles->window);
    X11::Activate(handles->window);
}

void Window::SetIcon(Pixels picture)
{
    // The surface only borrows the bytes, four to a pixel, so the picture must live until the icon
    // is set. Freeing the surface leaves them alone.
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(picture.bytes.data(), picture.size.x, picture.size.y, 32,
                                                           picture.size.x * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(handles->window, icon);
    SDL_FreeSurface(icon);
}

void Window::AllowDarkScreen(bool allowed)
{
    allowed ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
}

glm::ivec2 Window::Position() const
{
    glm::ivec2 position{0};
    SDL_GetWindowPosition(handles->window, &position.x, &position.y);
    return position;
}

WindowOptions Window::Options() const
{
    WindowOptions now = options;
    now.fullScreen = IsFullScreen(handles->window);
    // In full screen the stored answer stays, so it is still known whether the window was
    // maximised before.
    if (!now.fullScreen)
        now.maximised = SDL_GetWindowFlags(handles->window) & SDL_WINDOW_MAXIMIZED;
    // The current size would be that of the screen, so the remembered size and place are returned.
    if (now.fullScreen || now.maximised)
        return now;
    now.size = PointSize();
    glm::ivec2 frame{0};
    // SDL gives the top border first and then the left one, hence y before x. With borders of 30
    // and 5, a window at (105, 140) is stored as (100, 110).
    SDL_GetWindowBordersSize(handles->window, &frame.y, &frame.x, nullptr, nullptr);
    now.position = Position() - frame; // a desktop opens it with its frame there
    return now;
}

// A desktop makes it as large as the screen a moment before it says that it is maximised.
void Window::RememberOwnSize()
{
    const WindowOptions now = Options();
    // A size is stored only when two polls in a row agree. If 800 × 600 grows to 1920 × 1080, the
    // first poll merely notes it; by the next the window says it is maximised, Options answers 800
    // × 600 again, and the large size never gets in.
    if (std::exchange(lastSize, now.size) == now.size)
        options = now;
}

// Where a layout has no Latin letters, the key's place counts: Ctrl and C copy on a Russian keyboard, too.
static const char* NameOf(const SDL_Keysym& key)
{
    // Keys without a character, such as F1, carry the scancode mask and keep their names. The
    // Cyrillic letter on the C key has code 1089 and no mask, so it is called C.
    const bool isForeignLetter = key.sym > 127 && !(key.sym & SDLK_SCANCODE_MASK);
    return isForeignLetter ? SDL_GetScancodeName(key.scancode) : SDL_GetKeyName(key.sym);
}

static bool SwitchesFullScreen(const SDL_KeyboardEvent& key)
{
    return key.keysym.sym == SDLK_F11 || (key.keysym.sym == SDLK_RETURN && key.keysym.mod & KMOD_ALT);
}

// From points counted from the upper left corner to pixels counted from the lower left one.
static glm::vec2 ToPixels(const Window& window, float x, float y)
{
    glm::vec2 pixels = window.PixelSize();
    // With 800 × 600 points on 1600 × 1200 pixels, (100, 50) becomes (200, 100) and, counted from
    // below, (200, 1100).
    glm::vec2 place = glm::vec2(x, y) * pixels / glm::vec2(window.PointSize());
    return {place.x, pixels.y - place.y};
}

static WindowEvent MouseEvent(const Window& window, WindowEvent::Kind kind, int x, int y, int button)
{
    // SDL counts left, middle, right as 1, 2, 3; here they are 0, 2, 1. Further buttons keep SDL's
    // number.
    int number = button == SDL_BUTTON_RIGHT    ? 1
                 : button == SDL_BUTTON_MIDDLE ? 2
                 : button == SDL_BUTTON_LEFT   ? 0
                                               : button;
    return {.kind = kind, .position = ToPixels(window, float(x), float(y)), .button = number};
}

static WindowEvent TouchEvent(const Window& window, WindowEvent::Kind kind, const SDL_TouchFingerEvent& touch)
{
    glm::vec2 pixels = window.PixelSize();
    // SDL tells touches as parts of the window, 0 to 1 from the top, so they need no detour over
    // points.
    return {.kind = kind, .position = {touch.x * pixels.x, (1 - touch.y) * pixels.y}, .finger = int(touch.fingerId)};
}

std::vector<WindowEvent> Window::PollEvents()
{
    using Kind = WindowEvent::Kind;
    // Comes before the events, so an F11 among them finds the size already looked at.
    RememberOwnSize();
    std::vector<WindowEvent> events;
    SDL_Event event;
    while (SDL_PollEvent(&event))
    {
        switch (event.type)
        {
        case SDL_FINGERDOWN:
            events.push_back(TouchEvent(*this, Kind::TouchDown, event.tfinger));
            break;
        case SDL_FINGERMOTION:
            events.push_back(TouchEvent(*this, Kind::TouchMove, event.tfinger));
            break;
        case SDL_FINGERUP:
            events.push_back(TouchEvent(*this, Kind::TouchUp, event.tfinger));
            break;
        case SDL_MOUSEBUTTONDOWN:
            events.push_back(MouseEvent(*this, Kind::MouseDown, event.button.x, event.button.y, event.button.button));
            break;
        case SDL_MOUSEBUTTONUP:
            events.push_back(MouseEvent(*this, Kind::MouseUp, event.button.x, event.button.y, event.button.button));
            break;
        case SDL_MOUSEMOTION:
            // Movement without the left button held is dropped.
            if (event.motion.state & SDL_BUTTON_LMASK)
                events.push_back(MouseEvent(*this, Kind::MouseMove, event.motion.x, event.motion.y, SDL_BUTTON_LEFT));
            break;
        case SDL_MOUSEWHEEL:
        {
            WindowEvent wheel = MouseEvent(*this, Kind::Wheel, event.wheel.mouseX, event.wheel.mouseY, SDL_BUTTON_LEFT);
            // With reversed scrolling SDL marks the values as flipped; the sign turns them back,
            // so that one direction means the same on every desktop.
            wheel.wheel = event.wheel.preciseY * (event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1.0f : 1.0f);
            events.push_back(wheel);
            break;
        }
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            // Only the press is kept back; letting go of F11 still arrives as KeyUp.
            if (event.type == SDL_KEYDOWN && SwitchesFullScreen(event.key))
            {
                // A held key repeats, and would otherwise switch back and forth.
                if (!event.key.repeat)
                    SetFullScreen(!IsFullScreen(handles->window));
                break;
            }
            events.push_back({.kind = event.type == SDL_KEYDOWN ? Kind::KeyDown : Kind::KeyUp,
                              .text = NameOf(event.key.keysym),
                              .repeat = event.key.repeat != 0});
            break;
        case SDL_TEXTINPUT:
            events.push_back({.kind = Kind::Text, .text = event.text.text});
            break;
        case SDL_TEXTEDITING:
            events.push_back({.kind = Kind::Composition, .text = event.edit.text});
            break;
        case SDL_TEXTEDITING_EXT:
            events.push_back({.kind = Kind::Composition, .text = event.editExt.text});
            // SDL allocates this long text for whoever receives the event, who has to free it. The
            // short one above lies in the event itself.
            SDL_free(event.editExt.text);
            break;
        case SDL_WINDOWEVENT:
            // Comes for changes by the program, too, not just by the user. The position carries
            // the new size in pixels.
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED)
                events.push_back({.kind = Kind::Resized, .position = PixelSize()});
            if (event.window.event == SDL_WINDOWEVENT_EXPOSED)
                events.push_back({.kind = Kind::Uncovered});
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED)
                events.push_back({.kind = Kind::FocusGained});
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
                events.push_back({.kind = Kind::FocusLost});
            break;
        case SDL_QUIT:
            events.push_back({.kind = Kind::Quit});
            break;
        }
    }
    return events;
}

void Window::Activate()
{
    // GL calls go to whichever context is current on the thread, so this is needed before drawing
    // when another one was in use.
    SDL_GL_MakeCurrent(handles->window, handles->context);
}

void Window::Swap()
{
    SDL_GL_SwapWindow(handles->window);
}

glm::ivec2 Window::PixelSize() const
{
    glm::ivec2 size;
    SDL_GL_GetDrawableSize(handles->window, &size.x, &size.y);
    return size;
}

glm::ivec2 Window::PointSize() const
{
    glm::ivec2 size;
    SDL_GetWindowSize(handles->window, &size.x, &size.y);
    return size;
}

// None of a screen whose size nobody knows. Some televisions tell their shape in its place: 160 × 90 mm, or 16 × 9.
static float PixelsPerInch(int screen)
{
    float diagonally = 0, across = 0;
    SDL_DisplayMode mode;
    if (screen < 0 || SDL_GetDisplayDPI(screen, &diagonally, &across, nullptr) != 0 ||
        SDL_GetDesktopDisplayMode(screen, &mode) != 0)
        return 0;
    // The width of the screen, worked back from its density: 1920 pixels at 305 an inch are 25.4 *
    // 1920 / 305 = 159.9, rounded 160, which is a shape and not a size.
    const float millimetres = std::round(25.4f * float(mode.w) / across);
    return millimetres == 160 || millimetres == 16 ? 0 : diagonally;
}

// An X server counts points as pixels, however fine they are.
float Window::PixelsPerPoint() const
{
    static constexpr float pointsPerInch = 96;
    const float told = float(PixelSize().x) / float(PointSize().x);
    // A screen of 192 pixels an inch gives 2. An unknown one gives 0, which the clamp below lifts
    // to 1, so that what SDL told decides.
    const float fineness = PixelsPerInch(SDL_GetWindowDisplayIndex(handles->window)) / pointsPerInch;
    return std::max(told, std::clamp(fineness, 1.0f, 3.0f));
}

void Window::Resize(glm::ivec2 points)
{
    SDL_SetWindowSize(handles->window, points.x, points.y);
}

void Window::SetTextInput(bool wanted)
{
    wanted ? SDL_StartTextInput() : SDL_StopTextInput();
}

void Window::PlaceTextInput(const Area& area)
{
    const glm::vec2 pixels = PixelSize(), scale = glm::vec2(PointSize()) / pixels;
    // The way back from ToPixels: the upper left corner is low.x and high.y. With 1600 × 1200
    // pixels on 800 × 600 points, (200, 1100) becomes (100, 50).
    const glm::ivec2 corner = glm::vec2(area.low.x, pixels.y - area.high.y) * scale, size = area.Size() * scale;
    const SDL_Rect rect{corner.x, corner.y, size.x, size.y};
    SDL_SetTextInputRect(&rect);
}
