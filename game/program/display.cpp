#include "game/program/display.h"

#include "engine/core/errors.h"

static WindowOptions WindowFor(const ProgramOptions& options)
{
    return {.title = "Dunmarrow", .size = options.size, .headless = options.headless};
}

Display::Display(const ProgramOptions& options)
    : window(WindowFor(options)), input(window), pictures(PICTURE_FOLDER), renderer(pictures), canvases(pictures)
{
}

bool Display::TakeInput()
{
    bool goOn = true;
    for (const WindowEvent& event : input.Take())
        goOn &= event.kind != WindowEvent::Kind::Quit;
    return goOn;
}

void Display::Draw()
{
    renderer.BeginFrame(window.PixelSize());
    CanvasView screen = canvases.PaintScreen();
    screen.place.background = glm::vec4(0, 0, 0, 1);
    renderer.Draw(screen);
    window.Swap();
}

void Display::SaveScreenshot(const std::string& file)
{
    Draw();
    if (!SavePng(file, renderer.Read(nullptr)))
        throw Error("The picture could not be written to " + file);
}
