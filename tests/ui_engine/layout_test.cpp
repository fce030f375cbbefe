/*
 * Checks where rectangles come to lie: from their description in JSON, after a change of the
 * screen's size, after their object was moved, and within rows, columns, grids and boxes that fit
 * their text. Most tests build a panel, change one thing and compare Seen, which updates the
 * layout first, with left, bottom, width and height in pixels. Since the y axis points up, what is
 * at the top has the larger second number.
 */
#include "engine/ui/layout_group.h"
#include "tests/ui_engine/canvas_fixture.h"

using Box = std::vector<int>;

// "at" sets the anchor and the pivot together, unless a pivot is given as well. At [0.25, 1] a box
// of 100 x 50 has its left side at 250 - 0.25 * 100 = 225 and its bottom at 500 - 50 = 450. A
// percentage is of the parent, so "100%-40" is 960. Four margins are left, top, right, bottom: [1,
// 2, 3, 4] leaves 1000 - 1 - 3 = 996 by 500 - 2 - 4 = 494.
TEST_F(CanvasTest, ContentPlacesRectangles)
{
    struct Case
    {
        const char* rect;
        Box seen;
    };
    for (const Case& c : std::initializer_list<Case>{
             {R"({})", {0, 0, 1000, 500}},
             {R"({"size": [100, 50]})", {450, 225, 100, 50}},
             {R"({"at": "top right", "size": [100, 50], "offset": [-10, -20]})", {890, 430, 100, 50}},
             {R"({"size": [100, 50], "at": "left"})", {0, 225, 100, 50}},
             {R"({"at": [0.25, 1], "size": [100, 50]})", {225, 450, 100, 50}},
             {R"({"at": "left", "pivot": [0.5, 0.5], "size": [100, 50]})", {-50, 225, 100, 50}},
             {R"({"at": "top", "size": ["100%-40", 60]})", {20, 440, 960, 60}},
             {R"({"at": "bottom left", "size": ["50%", "10%+5"]})", {0, 0, 500, 55}},
             {R"({"margin": 10})", {10, 10, 980, 480}},
             {R"({"margin": [1, 2, 3, 4]})", {1, 4, 996, 494}},
             {R"({"at": "left", "size": [100, 50], "pivot": [1, 0.5]})", {-100, 225, 100, 50}},
             {R"({"anchorMin": [0.1, 0.2], "anchorMax": [0.5, 0.4]})", {100, 100, 400, 100}}})
    {
        SceneObject& object = Add(Format(R"({"rect": {0}})", c.rect).c_str());
        EXPECT_EQ(Seen("panel"), c.seen) << c.rect;
        // The next one is called "panel" too, and Seen looks for it by that name.
        object.DestroyNow();
    }
}

TEST_F(CanvasTest, WrongPlacesAreReported)
{
    Log::Capture log;
    Add(R"({"rect": {
        "at": "upper left",
        "size": ["wide", 20],
        "margin": [1, 2, 3]}, "Image": {"picture": "no_such_picture"}})");
    // A wrong value doesn't keep the following ones from being read: one build reports them all,
    // each with its line in the text above.
    EXPECT_TRUE(log.Has(Severity::Error, "panel.json:2: expected a place"));
    EXPECT_TRUE(log.Has(Severity::Error, "panel.json:3: expected a width and a height"));
    EXPECT_TRUE(log.Has(Severity::Error, "panel.json:4: expected one, two or four numbers"));
    EXPECT_TRUE(log.Has(Severity::Error, "panel.json:4: expected a picture, found 'no_such_picture'"));
}

TEST_F(CanvasTest, ObjectsWithoutARectangleFillTheirParent)
{
    Add(R"({"rect": {"margin": 100}, "children": {"Folder": {"children": {"Icon": {"Image": {}}}}}})");
    EXPECT_EQ(Seen("panel/Folder/Icon"), (Box{100, 100, 800, 300}));
}

TEST_F(CanvasTest, TheCanvasFollowsTheScreen)
{
    Add(R"({"rect": {"at": "top right", "size": [100, 100]}})");
    // Twice the reference size in both directions, so a unit is two pixels and the panel 200 wide.
    Screen::SetSize({2000, 1000});
    EXPECT_EQ(Seen("panel"), (Box{1800, 800, 200, 200}));
    Screen::SetSize({2000, 500});
    // Now width and height disagree: by the height a unit is 500 / 500 = 1 pixel, by the width
    // 2000 / 1000 = 2. Without scaling it is one pixel again.
    canvas->matchHeight = 1;
    EXPECT_EQ(Seen("panel"), (Box{1900, 400, 100, 100}));
    canvas->matchHeight = 0;
    EXPECT_EQ(Seen("panel"), (Box{1800, 300, 200, 200}));
    canvas->scales = false;
    EXPECT_EQ(Seen("panel"), (Box{1900, 400, 100, 100}));
}

TEST_F(CanvasTest, MovingTheObjectMovesTheRectangle)
{
    SceneObject& object = Add(R"({"rect": {"at": "top left", "size": [100, 50]}})");
    object.SetPosition({500, 250, 0});
    EXPECT_EQ(Seen("panel"), (Box{500, 200, 100, 50}));
    // The offset counts from the anchor in the upper left corner, (0, 500), to the pivot at (500,
    // 250).
    EXPECT_EQ(Find("panel").Offset(), glm::vec2(500, -250));
    Screen::SetSize({1200, 500});
    canvas->matchHeight = 1;
    EXPECT_EQ(Seen("panel"), (Box{500, 200, 100, 50})); // still from the upper left corner

    // A copy that is moved before it was ever laid out, or switched on.
    SceneObject& copy = Instantiate(object, &canvas->GetObject(), false);
    copy.name = "copy";
    // A local position counts from the middle of the canvas, now 1200 wide. So the upper left
    // corner lies at (600, 250), whatever the anchor is.
    copy.SetLocalPosition({0, 0, 0});
    copy.SetActive(true);
    EXPECT_EQ(Seen("copy"), (Box{600, 200, 100, 50}));
}

TEST_F(CanvasTest, WhatMovesWhileTheWindowChangesKeepsItsPlaceInIt)
{
    SceneObject& sign = Add(R"({"rect": {"at": "right", "size": [100, 50]}})");
    canvas->matchHeight = 1;
    auto moveToTheLeft = [&] { sign.SetLocalPosition(sign.Local().position - glm::vec3(10, 0, 0)); };
    EXPECT_EQ(Seen("panel"), (Box{900, 225, 100, 50}));
    moveToTheLeft();
    // No layout runs between the move and the new size. The 10 units still have to be taken as a
    // distance from the right edge: 1100 - 10 - 100 = 990.
    Screen::SetSize({1100, 500});
    EXPECT_EQ(Seen("panel"), (Box{990, 225, 100, 50}));

    sign.SetActive(false);
    Screen::SetSize({1200, 500});
    loop.Step(0);
    // The same for one that is switched off while the size changes. Both moves add up: 1200 - 20 -
    // 100 = 1080.
    moveToTheLeft();
    sign.SetActive(true);
    EXPECT_EQ(Seen("panel"), (Box{1080, 225, 100, 50}));

    Screen::SetSize({1000, 500});
    sign.Need<Rect>().SetAnchors({0, 0.5f}, {0, 0.5f});
    // The position is meant for the new anchors: the right side of the sign is at the middle of
    // the canvas, so its left side is at 500 - 100 = 400.
    sign.SetLocalPosition({0, 0, 0});
    EXPECT_EQ(Seen("panel"), (Box{400, 225, 100, 50})) << "the one who sets both means what he says";
}

// "off" takes no room and "free" fills the panel outside of the arrangement. With "spread" the
// 1000 - 350 = 650 units left over are shared by three, about 217 for each. In a column the height
// of b can't be a share of what it helps to fill, so its preferred 40 counts. Four columns with
// gaps of 8 and no width of their own get (1000 - 24) / 4 = 244. With "rows" the grid fills
// downwards first.
TEST_F(CanvasTest, GroupsArrangeTheirChildren)
{
    struct Case
    {
        const char* layout;
        Box a, b, c;
    };
    const char* children = R"(
        "a": {"rect": {"size": [100, 50]}},
        "off": {"rect": {"size": [100, 50]}, "active": false},
        "b": {"rect": {"size": [200, "100%"]}, "LayoutElement": {"min": [50, 30], "preferred": [-1, 40]}},
        "free": {"LayoutElement": {"ignored": true}},
        "c": {"rect": {"size": [50, 100]}})";
    for (const Case& c : std::initializer_list<Case>{
             {R"("RowLayout": {})", {0, 225, 100, 50}, {100, 0, 200, 500}, {300, 200, 50, 100}},
             {R"("RowLayout": {"spacing": 10, "align": "top right", "padding": [0, 20, 30, 0]})",
              {600, 430, 100, 50},
              {710, 0, 200, 480},
              {920, 380, 50, 100}},
             {R"("RowLayout": {"reverse": true})", {250, 225, 100, 50}, {50, 0, 200, 500}, {0, 200, 50, 100}},
             {R"("RowLayout": {"spread": true})", {0, 225, 317, 50}, {317, 0, 417, 500}, {733, 200, 267, 100}},
             {R"("ColumnLayout": {"spacing": 10})", {450, 450, 100, 50}, {400, 400, 200, 40}, {475, 290, 50, 100}},
             {R"("ColumnLayout": {"align": "bottom left"})", {0, 140, 100, 50}, {0, 100, 200, 40}, {0, 0, 50, 100}},
             {R"("GridLayout": {"cellSize": [400, 100], "spacing": [20, 10]})",
              {0, 400, 400, 100},
              {420, 400, 400, 100},
              {0, 290, 400, 100}},
             {R"("GridLayout": {"cellSize": [0, 100], "columns": 4, "spacing": [8, 0]})",
              {0, 400, 244, 100},
              {252, 400, 244, 100},
              {504, 400, 244, 100}},
             {R"("GridLayout": {"cellSize": [100, 100], "rows": 2})",
              {0, 400, 100, 100},
              {0, 300, 100, 100},
              {100, 400, 100, 100}}})
    {
        SceneObject& object = Add(Format("{{0}, \"children\": {{1}}}", c.layout, children).c_str());
        EXPECT_EQ(Seen("panel/a"), c.a) << c.layout;
        EXPECT_EQ(Seen("panel/b"), c.b) << c.layout;
        EXPECT_EQ(Seen("panel/c"), c.c) << c.layout;
        EXPECT_EQ(Seen("panel/free"), (Box{0, 0, 1000, 500})) << c.layout;
        object.DestroyNow();
    }
}

TEST_F(CanvasTest, GroupsFollowWhatChangesInThem)
{
    Add(R"({"RowLayout": {}, "children": {
        "a": {"rect": {"size": [100, 50]}},
        "b": {"rect": {"size": [100, 50]}},
        "c": {"rect": {"size": [100, 50]}}}})");
    auto left = [&](const char* path) { return Seen(path)[0]; };
    EXPECT_EQ(left("panel/c"), 200);
    SceneObject& a = Find("panel/a").GetObject();
    a.SetActive(false);
    EXPECT_EQ(left("panel/c"), 100);
    a.SetActive(true);
    // The order is now b, c, a.
    a.SetSiblingIndex(2);
    EXPECT_EQ(left("panel/c"), 100);
    EXPECT_EQ(left("panel/a"), 200);
    Find("panel/b").SetSize({150, 50});
    EXPECT_EQ(left("panel/c"), 150);
    Find("panel/b").GetObject().DestroyNow();
    EXPECT_EQ(left("panel/c"), 0);
}

TEST_F(CanvasTest, TextsDecideHowLargeTheirBoxIs)
{
    Add(R"({"rect": {"at": "top left", "size": [300, 10]}, "SizeFitter": {"height": "Preferred"},
        "ColumnLayout": {"padding": 10, "spacing": 5}, "children": {
            "Title": {"Label": {"text": "Title", "size": 20}},
            "Body": {"Label": {"text": "One line", "size": 20}}}})");
    const int oneLine = Seen("panel/Title")[3];
    EXPECT_GT(oneLine, 20);
    // Two lines, two paddings of 10 and a spacing of 5. The longer text below adds two lines more,
    // and wraps at 300 - 2 * 10 = 280.
    EXPECT_EQ(Seen("panel")[3], 2 * oneLine + 25);
    Find("panel/Body")
        .GetObject()
        .Need<Label>()
        .SetText("So many words that they need three lines of two hundred and eighty");
    EXPECT_NEAR(Seen("panel")[3], 4 * oneLine + 25, 1);
    EXPECT_EQ(Seen("panel/Body")[2], 280);
}

TEST_F(CanvasTest, HiddenPartsAreLaidOutWhenAsked)
{
    SceneObject& panel = Add(R"({"active": false, "rect": {"size": [200, 100]}, "children": {
        "Label": {"rect": {"margin": 10}, "Label": {"text": "ab"}}}})");
    // Asked of the rectangle itself and not through Find, so nothing has updated the canvas
    // before.
    EXPECT_EQ(Rect::Of(*panel.FindChild("Label"))->Size(), glm::vec2(180, 80));
    EXPECT_EQ(panel.FindChild("Label")->Need<Label>().Info().characters.size(), 2u);
}
