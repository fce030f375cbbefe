#include "engine/draw/window_input.h"

#include "engine/device/clipboard.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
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

    // One below the other, and up again, before the next frame
    static void PressAtOnce(std::vector<SDL_Keycode> keys)
    {
        auto tell = [](Uint32 type, SDL_Keycode key)
        {
            SDL_Event event{.type = type};
            event.key.keysym.sym = key;
            SDL_PushEvent(&event);
        };
        for (SDL_Keycode key : keys)
            tell(SDL_KEYDOWN, key);
        for (SDL_Keycode key : keys)
            tell(SDL_KEYUP, key);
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

TEST_F(WindowInputTest, AFingerStaysWhereItIsWhenTheWindowBecomesHigher)
{
    Frame();
    Mouse(SDL_MOUSEBUTTONDOWN, {100, 200});
    Frame();
    EXPECT_EQ(Input::Primary().position, glm::vec2(100, 300));
    window.Resize({1000, 800});
    Frame();
    EXPECT_EQ(Input::Primary().position, glm::vec2(100, 600));
    EXPECT_EQ(Input::Touches().front().delta, glm::vec2(0)) << "that drags nothing";
}

// As password managers do.
TEST_F(WindowInputTest, KeysThatComeAtOnceKnowWhichWereHeld)
{
    SceneObject& form = Add(R"({ "Form": {}, "ColumnLayout": {}, "children": {
        "Name": { "use": "widgets/input_field" }, "Password": { "use": "widgets/input_field" } } })");
    auto& name = form.FindChild("Name")->Need<InputField>();
    Frame();
    PressAtOnce({SDLK_TAB});
    Frame();
    Clipboard::SetText("Vera Lanza");
    PressAtOnce({SDLK_LCTRL, SDLK_v});
    Frame();
    EXPECT_EQ(name.Text(), "Vera Lanza");
    PressAtOnce({SDLK_RSHIFT, SDLK_HOME});
    PressAtOnce({SDLK_DELETE});
    Frame();
    EXPECT_EQ(name.Text(), "");
    PressAtOnce({SDLK_TAB});
    PressAtOnce({SDLK_LSHIFT, SDLK_TAB});
    Frame();
    EXPECT_EQ(Pointer::Selected(), &name.GetObject());
}
