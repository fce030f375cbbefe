/*
 * Draws a view into a shared headless window and hands its pixels to the tests. Get makes the
 * stage at the first call and activates its window each time; Show then runs one frame and reads
 * it back. ColorAt and the helpers built on it look at the result.
 */
#pragma once

#include "engine/draw/pictures.h"
#include "engine/draw/renderer.h"
#include "engine/draw/window.h"

#include <filesystem>
#include <gtest/gtest.h>

// A small window in memory that all tests draw into. Its pictures come from a folder that starts empty.
struct Stage
{
    static constexpr glm::ivec2 size{320, 240};

    static Stage& Get()
    {
        static Stage stage;
        stage.window.Activate();
        return stage;
    }

    template <class View>
    Pixels Show(const View& view)
    {
        renderer.BeginFrame(window.PixelSize());
        renderer.Draw(view);
        return renderer.Read(nullptr);
    }

    struct Folder
    {
        std::filesystem::path path = std::filesystem::temp_directory_path() / ("draw_test_" + std::to_string(getpid()));
        Folder() { std::filesystem::create_directories(path); }
        ~Folder() { std::filesystem::remove_all(path); }
    };

    // The order matters: pictures takes the folder's path and renderer takes pictures, and the
    // folder is deleted last, after its users are gone.
    Folder folder;
    Window window{{.size = size, .headless = true}};
    Pictures pictures{folder.path};
    Renderer renderer{pictures};
};

// Counted from the lower left corner, as views do.
inline glm::ivec4 ColorAt(const Pixels& pixels, glm::ivec2 place)
{
    // Row 0 of the pixels is the top, so in a picture 240 high the place y = 10 is read from row
    // 229.
    const std::uint8_t* pixel = pixels.At(place.x, pixels.size.y - 1 - place.y);
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
}

inline int BrightnessAt(const Pixels& pixels, glm::ivec2 place)
{
    glm::ivec4 color = ColorAt(pixels, place);
    return color.r + color.g + color.b;
}

inline void ExpectColor(const Pixels& pixels, glm::ivec2 place, glm::ivec3 color, int tolerance = 3)
{
    glm::ivec4 found = ColorAt(pixels, place);
    for (int i = 0; i < 3; i++)
        EXPECT_NEAR(found[i], color[i], tolerance) << "channel " << i << " at " << place.x << ", " << place.y;
}
