/*
 * Lays out a few images, draws them once and judges the result by its pixels. The first test looks
 * at chosen points just inside and just outside each shape, the second at how sharply neighbouring
 * pixels differ along tilted sides.
 */
#include "tests/draw/canvas_painter_fixture.h"

TEST_F(CanvasPainterTest, GroupsClipsAndFillsShowInThePixels)
{
    Add(R"({"children": {
        "Bar": {"rect": {"at": "top", "size": ["100%", 100]}, "Image": {"color": "#FF0000", "fill": 0.5}},
        "Faded": {"rect": {"at": "left", "size": [100, 100]}, "CanvasGroup": {"alpha": 0.5}, "children": {
            "Inner": {"CanvasGroup": {"alpha": 0.5}, "Image": {"color": "#00FF00"}}}},
        "Hole": {"rect": {"size": [100, 100]}, "Clip": {}, "children": {
            "Large": {"rect": {"size": [300, 300]}, "rotation": [0, 0, 30], "Image": {"color": "#0000FF"}}}},
        "Round": {"rect": {"at": [0.25, 0.5], "pivot": [0.5, 0.5], "size": [100, 100]}, "Image": {"picture": "white", "mode": "Round", "part": [0.2, 0.2, 0.8, 0.8]}},
        "Turned": {"rect": {"at": [0.9, 0.5], "pivot": [0.5, 0.5], "size": [100, 100]}, "rotation": [0, 0, 45], "Image": {}}}})");
    const Pixels seen = Draw();
    struct Case
    {
        glm::ivec2 at; // from the upper left corner
        glm::ivec3 color;
    };
    // The points fit a screen of 1000 by 500. The bar is half filled, so red ends at 500. Two
    // groups of 0.5 leave 0.25 * 255 = 64 of the green. The round picture has a radius of 50
    // around (250, 250): (216, 284) is 48 away, (210, 290) is 57. The turned square reaches 71 to
    // the left of 900 but no longer covers its old corner at (860, 210).
    for (const Case& c : std::initializer_list<Case>{{{490, 50}, {255, 0, 0}},
                                                     {{510, 50}, {0, 0, 0}},
                                                     {{50, 250}, {0, 64, 0}},
                                                     {{216, 284}, {255, 255, 255}},
                                                     {{210, 290}, {0, 0, 0}},
                                                     {{500, 250}, {0, 0, 255}},
                                                     {{500, 190}, {0, 0, 0}},
                                                     {{560, 250}, {0, 0, 0}},
                                                     {{840, 250}, {255, 255, 255}},
                                                     {{860, 210}, {0, 0, 0}}})
        for (int channel = 0; channel < 3; ++channel)
            EXPECT_NEAR(seen.At(c.at.x, c.at.y)[channel], c.color[channel], 2) << c.at.x << ", " << c.at.y;
}

TEST_F(CanvasPainterTest, TiltedPaperHasNoSteps)
{
    Add(R"({"children": {
        "Plain": {"rect": {"at": [0.25, 0.5], "pivot": [0.5, 0.5], "size": [300, 200]}, "rotation": [0, 0, 4], "Image": {}},
        "Framed": {"rect": {"at": [0.75, 0.5], "pivot": [0.5, 0.5], "size": [300, 200]}, "rotation": [0, 0, -4], "scale": 0.8,
                   "Image": {"picture": "rounded"}}}})");
    const Pixels seen = Draw();
    for (const int middle : {seen.size.x / 4, seen.size.x * 3 / 4})
    {
        EXPECT_EQ(seen.At(middle, seen.size.y / 2)[0], 255);
        // A hard edge would jump by 255 from one pixel to the next. At 4 degrees a side climbs
        // only 0.07 pixels per column, so a smooth one changes by about 18. The 80 columns either
        // way stay clear of the left and right sides, and a result of 0 would mean that no edge
        // was met.
        int highest = 0; // step along the upper and the lower side
        for (int y = 0; y < seen.size.y; ++y)
            for (int x = middle - 80; x < middle + 80; ++x)
                highest = std::max(highest, std::abs(seen.At(x, y)[0] - seen.At(x + 1, y)[0]));
        EXPECT_GT(highest, 0);
        EXPECT_LT(highest, 60);
    }
}
