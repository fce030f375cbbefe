/*
 * Opens the window from the options and the remembered preferences, and runs a frame in two
 * halves. HandleInput takes the window's events and starts the clock; Draw paints, shows the
 * picture and gives the time it took to the detail, whose divisor the world is painted with.
 * Events other than quitting mark the picture as outdated, and Draw clears the mark.
 */
#include "game/program/display.h"

#include "engine/device/preferences.h"
#include "engine/outside/reminders.h"
#include "engine/scene/world.h"

#include <glm/common.hpp>

static WindowOptions WindowFor(const ProgramOptions& options)
{
    WindowOptions window{.title = "Dunmarrow", .headless = options.headless};
    if (!options.headless)
    {
        // The larger number is taken for width and height separately, so a remembered size that is
        // too narrow is widened and keeps its height.
        window.size = glm::max(window.smallestSize, {Preferences::GetInt("WindowWidth", window.size.x),
                                                     Preferences::GetInt("WindowHeight", window.size.y)});
        // One key is enough to ask for, as RememberWindow writes X and Y together.
        if (Preferences::HasKey("WindowX"))
            window.position = {Preferences::GetInt("WindowX"), Preferences::GetInt("WindowY")};
        window.fullScreen = Preferences::GetInt("FullScreen");
        window.maximised = Preferences::GetInt("Maximised");
    }
    // Counts without a window on the screen, too. The least size shrinks along, so that 16x16
    // stays 16x16, and a full or maximised window would not have the size that was asked for.
    if (options.size)
    {
        window.size = *options.size;
        window.smallestSize = glm::min(window.smallestSize, window.size);
        window.fullScreen = window.maximised = false;
    }
    return window;
}

void Display::RememberWindow() const
{
    const WindowOptions now = window.Options();
    // WindowFor gave it none of the remembered values, so it mustn't replace them.
    if (now.headless)
        return;
    Preferences::SetInt("FullScreen", now.fullScreen);
    Preferences::SetInt("Maximised", now.maximised);
    Preferences::SetInt("WindowWidth", now.size.x);
    Preferences::SetInt("WindowHeight", now.size.y);
    if (now.position)
    {
        Preferences::SetInt("WindowX", now.position->x);
        Preferences::SetInt("WindowY", now.position->y);
    }
}

Display::Display(const ProgramOptions& options)
    : window(WindowFor(options)), input(window), pictures(PICTURE_FOLDER), renderer(pictures), canvases(pictures),
      world(renderer, pictures, canvases)
{
    static constexpr const char* icon = PICTURE_FOLDER "/game_icon.png";
    window.SetIcon(LoadPng(icon));
    Reminders::icon = icon;
    World::Current().sceneLoaded.Add(&pictures, &Pictures::BeginAnew);
}

bool Display::HandleInput()
{
    if (detail.WantsWorkAlone())
        renderer.Finish(); // the last picture is none of this one's work
    frameBegan = std::chrono::steady_clock::now();
    bool goOn = true;
    for (const WindowEvent& event : input.HandleEvents())
    {
        const bool isQuit = event.kind == WindowEvent::Kind::Quit;
        goOn &= !isQuit;
        isOutdated |= !isQuit;
    }
    return goOn;
}

void Display::Draw()
{
    isOutdated = false;
    Paint(detail.Divisor());
    const auto secondsSoFar = [this]
    { return std::chrono::duration<double>(std::chrono::steady_clock::now() - frameBegan).count(); };
    // Measured alone, the work is finished and timed before the swap, so its wait doesn't count.
    // Otherwise the swap comes first and the time includes it, which is why the two go to
    // different methods.
    if (detail.WantsWorkAlone())
    {
        renderer.Finish();
        detail.Note(secondsSoFar());
        window.Swap();
    }
    else
    {
        window.Swap();
        detail.NoteWithWait(secondsSoFar());
    }
}

void Display::Paint(float worldDivisor)
{
    pictures.FreeUnused();
    pictures.ReadNext();
    renderer.BeginFrame(window.PixelSize(), worldDivisor);
    world.Draw();
}

// Paints with divisor 1, whatever detail the screen has at the moment, and notes no time, so a
// screenshot doesn't change the detail of later frames.
void Display::SaveScreenshot(const std::string& file)
{
    Paint(1); // and not shown: what was shown can't be read any more
    SavePng(file, renderer.Read(nullptr));
}
