#include "game/program/display.h"

#include "engine/device/app_focus.h"

static WindowOptions WindowFor(const ProgramOptions& options)
{
    return {.title = "Dunmarrow", .size = options.size, .headless = options.headless};
}

Display::Display(const ProgramOptions& options)
    : window(WindowFor(options)), input(window), pictures(PICTURE_FOLDER), renderer(pictures), canvases(pictures),
      world(renderer, pictures, canvases)
{
}

bool Display::TakeInput()
{
    bool goOn = true;
    for (const WindowEvent& event : input.Take())
    {
        goOn &= event.kind != WindowEvent::Kind::Quit;
        if (event.kind == WindowEvent::Kind::FocusLost || event.kind == WindowEvent::Kind::FocusGained)
            AppFocus::Set(event.kind == WindowEvent::Kind::FocusGained);
    }
    return goOn;
}

void Display::Draw()
{
    Paint();
    window.Swap();
}

void Display::Paint()
{
    pictures.ForgetUnused();
    renderer.BeginFrame(window.PixelSize());
    world.Draw();
}

void Display::SaveScreenshot(const std::string& file)
{
    Paint(); // and not shown: what was shown can't be read any more
    SavePng(file, renderer.Read(nullptr));
}
