/*
 * Feeds events into SDL's queue as a desktop would and checks what the canvas makes of them.
 * Mouse, PressAtOnce, Write and ChangeFocus just queue events; nothing happens until Frame lets
 * the input read them and then steps the loop. So what is queued between two frames arrives
 * together, in its order. The second fixture adds a form with two fields and imitates input
 * methods, whose unfinished text must end up in a field exactly once.
 */
#include "engine/draw/window_input.h"

#include "engine/device/clipboard.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "tests/ui_engine/canvas_fixture.h"

#include <SDL.h>
#include <functional>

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
        // The event's modifier state isn't filled in, so whether Ctrl or Shift was held has to be
        // told from the order of downs and ups.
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

    static void Write(Uint32 type, const char* text)
    {
        SDL_Event event{.type = type};
        // Both texts are arrays of the same size in SDL, so one sizeof serves for either; longer
        // text is cut.
        SDL_strlcpy(type == SDL_TEXTINPUT ? event.text.text : event.edit.text, text, sizeof(event.text.text));
        SDL_PushEvent(&event);
    }

    static void ChangeFocus(SDL_WindowEventID to)
    {
        SDL_Event event{.type = SDL_WINDOWEVENT};
        event.window.event = to;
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

TEST_F(WindowInputTest, AFingerStaysWhereItIsWhenTheWindowBecomesHigher)
{
    Frame();
    Mouse(SDL_MOUSEBUTTONDOWN, {100, 200});
    Frame();
    // SDL counts y from the top and the input from the bottom: 500 - 200 = 300. In a window 800
    // high the same finger is at 800 - 200 = 600, and that change must not count as movement.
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
    // Both keys are up again before the frame, so asking for the keyboard's state at that time
    // would show no Ctrl.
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

// Writes as input methods do, which tell in this order what they work at and what is finished.
class InputMethodTest : public WindowInputTest
{
protected:
    InputMethodTest()
    {
        Frame();
        // Tab selects the first field, name, so that what a test composes has somewhere to go. The
        // form exists by now, since members are made before this body runs.
        PressAtOnce({SDLK_TAB});
        Frame();
    }

    // The Korean one tells the key that ended a syllable before it.
    void Compose(const char* text)
    {
        Write(SDL_TEXTEDITING, text);
        Frame();
    }
    static void FinishLate(const char* text)
    {
        Write(SDL_TEXTEDITING, "");
        Write(SDL_TEXTINPUT, text);
        Write(SDL_TEXTEDITING, "");
    }
    void Click(InputField& field)
    {
        const glm::ivec2 at = field.GetObject().Need<Rect>().ScreenArea().Middle();
        // ScreenArea counts from the bottom and mouse events from the top of the window, which is
        // 500 high.
        Mouse(SDL_MOUSEBUTTONDOWN, {at.x, 500 - at.y});
        Frame();
        Mouse(SDL_MOUSEBUTTONUP, {at.x, 500 - at.y});
        Frame();
    }

    SceneObject& form = Add(R"({ "Form": {}, "ColumnLayout": {}, "children": {
        "Name": { "use": "widgets/input_field" }, "Password": { "use": "widgets/input_field" } } })");
    InputField& name = form.FindChild("Name")->Need<InputField>();
    InputField& password = form.FindChild("Password")->Need<InputField>();
};

TEST_F(InputMethodTest, AFieldShowsWhatIsBeingComposed)
{
    const SceneObject& mark = name.selectionBar->GetObject();
    Compose("ㄱ");
    Compose("김");
    EXPECT_EQ(name.Text(), "김");
    EXPECT_TRUE(mark.IsActive());
    FinishLate("김");
    Compose("처");
    EXPECT_EQ(name.Text(), "김처");
    PressAtOnce({SDLK_LSHIFT});
    Compose("첬");
    EXPECT_EQ(name.Text(), "김첬");
    Compose("");
    EXPECT_EQ(name.Text(), "김") << "taken back";
    EXPECT_FALSE(mark.IsActive());

    // The Japanese one has long compositions, and finishes one as the next begins.
    SDL_Event longOne{.type = SDL_TEXTEDITING_EXT};
    // These 13 characters take 39 bytes in UTF-8, too many for the array of a plain editing event.
    // Whoever receives the event frees the text with SDL_free, so it has to come from SDL's heap.
    longOne.editExt.text = SDL_strdup("わたしのなまえはなかのです");
    SDL_PushEvent(&longOne);
    Frame();
    EXPECT_EQ(name.Text(), "김わたしのなまえはなかのです");
    Write(SDL_TEXTINPUT, "私");
    Compose("あ");
    EXPECT_EQ(name.Text(), "김私あ");
}

TEST_F(InputMethodTest, WhoeverGoesOnLeavesItThereOnce)
{
    struct Case
    {
        const char* way;
        std::function<void()> goOn;
        const char* name = "김수";
    };
    const Case cases[] = {
        {"Tab", [] { PressAtOnce({SDLK_TAB}); }},
        {"Return", [] { PressAtOnce({SDLK_RETURN}); }},
        {"Escape", [] { PressAtOnce({SDLK_ESCAPE}); }},
        {"Home", [] { PressAtOnce({SDLK_HOME}); }},
        {"1",
         []
         {
             // When the syllable is sent late, this 1 arrives before it and still has to end up
             // behind it.
             PressAtOnce({SDLK_1});
             Write(SDL_TEXTINPUT, "1");
         },
         "김수1"},
        {"a click on the next field", [this] { Click(password); }},
        {"a click on the same field", [this] { Click(name); }},
        {"another window",
         [this]
         {
             ChangeFocus(SDL_WINDOWEVENT_FOCUS_LOST);
             Frame();
             ChangeFocus(SDL_WINDOWEVENT_FOCUS_GAINED);
         }},
        {"a panel that closes", [this] { form.SetActive(false); }},
    };
    for (const bool isSentLate : {true, false})
        for (const Case& c : cases)
        {
            form.SetActive(true);
            name.SetText("김");
            password.SetText("");
            Click(name);
            Compose("수");
            c.goOn();
            // In the other round nothing more is sent, and the field has to keep the composed
            // syllable by itself. Either way it must be there once, neither lost nor doubled.
            if (isSentLate)
                FinishLate("수");
            Frame();
            EXPECT_EQ(name.Text(), c.name) << c.way;
            EXPECT_EQ(password.Text(), "") << c.way;
            loop.Run(1);

            form.SetActive(true);
            Pointer::Select(&password.GetObject());
            Frame();
            // Whatever keeps a late syllable from being written twice must not swallow the same
            // syllable when it is really typed later.
            Write(SDL_TEXTINPUT, "수");
            Frame();
            EXPECT_EQ(password.Text(), "수") << c.way;
        }
}
