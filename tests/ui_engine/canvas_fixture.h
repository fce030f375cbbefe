/*
 * Gives the tests a world with one canvas, builds content from JSON below it and tells where a
 * part ends up on the screen. Find brings the layout up to date before it hands out a rectangle,
 * and Seen relies on that, so a test can change something and ask at once.
 */
#pragma once

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/screen.h"

#include <gtest/gtest.h>

// A canvas of 1000 x 500 units on a screen of as many pixels.
class CanvasTest : public testing::Test
{
protected:
    CanvasTest()
    {
        Screen::SetSize({1000, 500});
        canvas = &world.NewObject("canvas").Add<Canvas>();
        canvas->referenceSize = {1000, 500};
        canvas->GetRect().UpdateLayout();
    }

    SceneObject& Add(const char* json) { return Add(Json::Parse(json, "panel.json", JsonStyle::Content)); }
    SceneObject& Add(const Json& json)
    {
        Ref<SceneObject> built = Templates::Build(json, "panel");
        // The parent keeps the object alive once the local Ref is gone.
        built->SetParent(&canvas->GetObject(), false);
        return *built;
    }

    Rect& Find(std::string_view path)
    {
        SceneObject* found = canvas->GetObject().FindChild(path);
        if (!found)
            throw Error(Format("There is no '{0}'", path));
        canvas->GetRect().UpdateLayout();
        return *Rect::Of(*found);
    }

    // left, bottom, width, height on the screen
    std::vector<int> Seen(std::string_view path)
    {
        Area area = Find(path).ScreenArea();
        auto round = [](float value) { return int(std::lround(value)); };
        return {round(area.low.x), round(area.low.y), round(area.Size().x), round(area.Size().y)};
    }

    // Declared before the world, so that it outlives it.
    FrameLoop loop;
    World world;
    Canvas* canvas;
};
