#include "engine/draw/window_input.h"

#include "engine/ui/button.h"
#include "tests/ui_engine/canvas_fixture.h"

#include <SDL.h>

// A canvas in a window: it hears what the desktop tells.
class WindowInputTest : public CanvasTest
{
protected:
    void Frame()
    {
        input.HandleEvents();
        loop.Step(1.0 / 60);
    }

    static void Mouse(Uint32 type, glm::ivec2 at)
    {
        SDL_Event event{.type = type};
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = at.x;
        event.button.y = at.y;
        SDL_PushEvent(&event);
    }

    Window window{{.size = {1000, 500}, .headless = true}};
    WindowInput input{window};
};

TEST_F(WindowInputTest, APressCountsInItsFrame)
{
    SceneObject& button = Add(R"({ "rect": { "at": "left", "size": [200, 100] }, "Image": {}, "Button": {} })");
    int clicks = 0;
    button.Need<Button>().clicked.Add(Callback<void()>([&] { ++clicks; }));
    Frame();
    Mouse(SDL_MOUSEBUTTONDOWN, {100, 250});
    Frame();
    EXPECT_EQ(Pointer::Selected(), &button);
    Mouse(SDL_MOUSEBUTTONUP, {100, 250});
    Frame();
    EXPECT_EQ(clicks, 1);
}
