/*
 * Loads one street scene into a headless window and checks what it costs to draw, whether its
 * figures move and whether its panel changes the street. The constructor sets the screen size
 * before it asks for the scene, then runs the loop for a second so that the load can finish. Tests
 * tap objects by their path, step the loop and read the outcome from the scene itself; only the
 * drawing test goes through the painters. The log is checked when each test ends.
 */
#include "engine/core/log.h"
#include "engine/draw/canvas_painter.h"
#include "engine/draw/lights.h"
#include "engine/draw/pictures.h"
#include "engine/draw/renderer.h"
#include "engine/draw/window.h"
#include "engine/draw/world_painter.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/animator.h"
#include "engine/scene/world.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rect.h"
#include "engine/ui/screen.h"

#include <gtest/gtest.h>

// The street corner, in a window as players have it.
class CornerTest : public testing::Test
{
protected:
    static constexpr glm::ivec2 size{1280, 720};

    CornerTest()
    {
        Screen::SetSize(size);
        world.LoadSceneFile(SOURCE_FOLDER "/tests/scenes/corner.json").Forget();
        loop.Run(1);
    }
    ~CornerTest() override { EXPECT_EQ(log.Text(), ""); }

    Pixels Show()
    {
        renderer.BeginFrame(window.PixelSize());
        painter.Draw();
        return renderer.Read(nullptr);
    }

    SceneObject& Find(std::string_view path)
    {
        // Without a slash find gives npos, which the minimum brings down to the length.
        // "Panel/Window" is cut at 5 into the root "Panel" and the child path "Window"; "Cat" is
        // cut at 3 and is the root itself.
        const size_t slash = std::min(path.find('/'), path.size());
        SceneObject* root = world.FindObject(path.substr(0, slash));
        return slash == path.size() ? *root : *root->FindChild(path.substr(slash + 1));
    }

    void Tap(std::string_view path)
    {
        Pointer::Tap(Find(path));
        loop.Run(0.1);
    }

    // Members are built in this order and torn down in reverse. The log comes first to catch what
    // the others say while they are built, and the pictures come before the renderer and the
    // painters that are given them.
    Log::Capture log;
    FrameLoop loop;
    World world;
    Window window{{.size = size, .headless = true}};
    Pictures pictures{PICTURE_FOLDER};
    Renderer renderer{pictures};
    CanvasPainter canvases{pictures};
    WorldPainter painter{renderer, pictures, canvases};
};

TEST_F(CornerTest, IsSeenInFewCalls)
{
    loop.Run(4);
    SavePng(PICTURE_FOLDER "/../corner.png", Show()); // for the eyes
    // The counts belong to drawing, so Show has to come before this.
    EXPECT_LT(renderer.Counts().drawCalls, 100);
}

TEST_F(CornerTest, EverybodyIsOnTheirWay)
{
    for (const char* name : {"Car", "Tino", "Vera", "Cat"})
    {
        const glm::vec3 before = Find(name).Position();
        float farthest = 0;
        for (int i = 0; i < 10; i++)
        {
            loop.Run(1);
            // The greatest distance of ten looks counts, not the last one: whoever walks in a
            // circle may be back where he began when the time is up.
            farthest = std::max(farthest, glm::distance(before, Find(name).Position()));
        }
        EXPECT_GT(farthest, 1) << name;
    }
}

TEST_F(CornerTest, ThePanelMovesTheStreet)
{
    const std::string content = "Panel/Window/Content/", rows = content + "List/View/Content/";
    EXPECT_FALSE(Find("Corner/Plot/House").IsActive());
    Tap(content + "Buy");
    loop.Run(1);
    EXPECT_TRUE(Find("Corner/Plot/House").IsActive());
    EXPECT_FALSE(Find("Corner/Plot/Blank").IsActive());

    Tap(rows + "Cat");
    EXPECT_TRUE(Find("Cat").Need<Animator>().CurrentState().Is("Jump"));

    const Area slider = Rect::Of(Find(content + "Night/Slider"))->ScreenArea();
    // Two units inside the right end, so that the tap still lands on the slider; the darkness must
    // be exactly 1 all the same.
    Pointer::Tap(glm::vec2(slider.high.x - 2, slider.Middle().y));
    loop.Run(0.1);
    EXPECT_EQ(Find("Dusk").Need<Atmosphere>().darkness, 1);

    const Rect& last = *Rect::Of(Find(rows + "Close"));
    const Area list = Rect::Of(Find(content + "List"))->ScreenArea();
    // The lower edge of the last row starts below that of the list, so the row is cut off until
    // the wheel brings it up. ScreenArea is asked again after scrolling, because an area taken
    // earlier would not move along.
    EXPECT_LT(last.ScreenArea().low.y, list.low.y);
    Input::Wheel(list.Middle(), -5);
    loop.Run(0.5);
    EXPECT_GE(last.ScreenArea().low.y, list.low.y - 1);
}
