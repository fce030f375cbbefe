/*
 * Paints small scenes and compares single pixels, then tests how pictures are loaded, kept and
 * freed and how a window answers events. Painter tests fill the fixture's view and hand it to the
 * Stage, whose renderer, folder, pictures and window are shared between tests. File names in that
 * folder must therefore not collide, and a test that changes the shared window has to put it back.
 * Canvas y grows upwards while row 0 of a Pixels is the top, so the upper colour of Halves() shows
 * at the larger y.
 */
#include "engine/core/log.h"
#include "engine/text/text_layout.h"
#include "tests/draw/stage.h"

#include <SDL.h>
#include <fstream>

// Rows with an index under size.y / 2 get upper, the rest lower. An odd height gives the middle
// row to lower: of 5 rows, 0 and 1 are upper and 2 to 4 lower.
static Pixels Halves(glm::ivec2 size, glm::u8vec4 upper, glm::u8vec4 lower)
{
    Pixels pixels(size);
    for (int y = 0; y < size.y; y++)
    {
        for (int x = 0; x < size.x; x++)
        {
            glm::u8vec4 color = y < size.y / 2 ? upper : lower;
            std::copy_n(&color[0], 4, pixels.At(x, y));
        }
    }
    return pixels;
}

static constexpr glm::u8vec4 red{255, 0, 0, 255};
static constexpr glm::u8vec4 blue{0, 0, 255, 255};

// One canvas unit is one pixel.
class PainterTest : public testing::Test
{
protected:
    PainterTest()
    {
        view.place.background = glm::vec4(0, 0, 0, 1);
        view.lens = Lens::Canvas(Stage::size);
    }

    Pixels Show() { return Stage::Get().Show(view); }

    CanvasView view;
    Painter& painter = view.painter;
};

TEST_F(PainterTest, FillsCoverWhatWasThereInOrder)
{
    painter.Fill({{10, 10}, {50, 50}}, {1, 0, 0, 1});
    painter.Fill({{30, 30}, {70, 70}}, {0, 0, 1, 0.5f});
    // Multiplies with the alpha of the colour: 0.5 * 0.5 leaves a quarter of white over black,
    // about 64. The two fills above need their own alpha unchanged, so this comes after them.
    painter.SetAlpha(0.5f);
    painter.Fill({{100, 10}, {120, 30}}, {1, 1, 1, 0.5f});
    Pixels pixels = Show();
    ExpectColor(pixels, {20, 20}, {255, 0, 0});
    ExpectColor(pixels, {40, 40}, {128, 0, 128});
    ExpectColor(pixels, {60, 60}, {0, 0, 128});
    ExpectColor(pixels, {110, 20}, {64, 64, 64});
    ExpectColor(pixels, {9, 9}, {0, 0, 0});
    EXPECT_EQ(Stage::Get().renderer.Counts().drawCalls, 1);
}

TEST_F(PainterTest, ClipCutsEvenTurnedPictures)
{
    PictureRef picture = MakePicture("halves", Halves({8, 8}, red, blue));
    painter.SetClip({{100, 0}, {140, 240}});
    // The corners form a diamond around (120, 120) that reaches 60 pixels each way. (95, 120) and
    // (145, 120) lie in the diamond but outside the clip; (105, 70) lies in the clip, but 15 + 50
    // = 65 puts it just outside the diamond.
    painter.Draw(*picture, Painter::Corners{glm::vec2(120, 60), {60, 120}, {120, 180}, {180, 120}}, glm::vec4(1));
    Pixels pixels = Show();
    EXPECT_GT(ColorAt(pixels, {120, 150}).r, 200);
    EXPECT_GT(ColorAt(pixels, {130, 90}).b, 200);
    ExpectColor(pixels, {95, 120}, {0, 0, 0});
    ExpectColor(pixels, {145, 120}, {0, 0, 0});
    ExpectColor(pixels, {105, 70}, {0, 0, 0});
}

TEST_F(PainterTest, FramesKeepTheirBorders)
{
    Picture frame = *MakePicture("frame", Halves({16, 16}, red, blue));
    // The 8 is the lower border. It holds the whole blue half at its own size, so blue ends at y =
    // 108. Plain stretching would carry blue up to y = 150, and the check at (150, 125) would
    // notice.
    frame.borders = {4, 8, 4, 4};
    painter.DrawSliced(frame, {{100, 100}, {200, 200}}, glm::vec4(1));
    Pixels pixels = Show();
    ExpectColor(pixels, {150, 105}, {0, 0, 255});
    ExpectColor(pixels, {150, 125}, {255, 0, 0});
    ExpectColor(pixels, {102, 198}, {255, 0, 0});
}

TEST_F(PainterTest, PicturesFillUp)
{
    PictureRef picture = MakePicture("white", Halves({8, 8}, glm::u8vec4(255), glm::u8vec4(255)));
    Area left{{0, 0}, {100, 100}}, right{{100, 0}, {200, 100}};
    painter.DrawFilled(*picture, left, glm::vec4(1), FillFrom::Left, 0.25f);
    // Starts at the top, and 0.4 of a turn is 144 degrees. Seen from the centre (150, 50), (185,
    // 10) lies at about 139 degrees and is filled, while (165, 10) at about 159 stays empty.
    painter.DrawFilled(*picture, right, glm::vec4(1), FillFrom::Clockwise, 0.4f);
    painter.DrawFilled(*picture, {{200, 0}, {300, 100}}, glm::vec4(1), FillFrom::Top, std::nanf(""));
    Pixels pixels = Show();
    ExpectColor(pixels, {20, 50}, {255, 255, 255});
    ExpectColor(pixels, {30, 50}, {0, 0, 0});
    ExpectColor(pixels, {160, 90}, {255, 255, 255});
    ExpectColor(pixels, {190, 50}, {255, 255, 255});
    ExpectColor(pixels, {185, 10}, {255, 255, 255});
    ExpectColor(pixels, {165, 10}, {0, 0, 0});
    ExpectColor(pixels, {110, 50}, {0, 0, 0});
    ExpectColor(pixels, {250, 50}, {0, 0, 0});
}

TEST_F(PainterTest, ADrawnPictureStandsUpright)
{
    CanvasView inner;
    inner.place = {.target = MakeRenderTarget("portrait", {64, 64}), .background = glm::vec4(0)};
    inner.lens = Lens::Canvas({64, 64});
    inner.painter.Fill({{0, 32}, {64, 64}}, {1, 0, 0, 0.5f});
    Renderer& renderer = Stage::Get().renderer;
    // The inner view has to be drawn first, because the outer one shows its target. Both belong to
    // one frame, so the test drives the renderer itself instead of calling Show().
    renderer.BeginFrame(Stage::size);
    renderer.Draw(inner);

    painter.Fill({{0, 0}, {100, 100}}, {0, 0, 1, 1});
    painter.Draw(*inner.place.target, {{0, 0}, {100, 100}});
    renderer.Draw(view);
    Pixels pixels = renderer.Read(nullptr);
    ExpectColor(pixels, {50, 75}, {128, 0, 128});
    ExpectColor(pixels, {50, 25}, {0, 0, 255});

    // Half-transparent red must come back with its full 255 and an alpha of 128, not darkened by
    // that alpha. The fill covers the upper half, so (32, 16) stays empty.
    Pixels read = renderer.Read(inner.place.target);
    EXPECT_EQ(ColorAt(read, {32, 48}), glm::ivec4(255, 0, 0, 128));
    EXPECT_EQ(ColorAt(read, {32, 16}).a, 0);
}

TEST_F(PainterTest, APictureThatNobodyHasDrawnYetHidesNothingElse)
{
    painter.Draw(*MakeRenderTarget("later", {8, 8}), {{0, 0}, {50, 50}});
    painter.Fill({{100, 100}, {200, 200}}, {0, 1, 0, 1});
    ExpectColor(Show(), {150, 150}, {0, 255, 0});
}

TEST_F(PainterTest, PanelsWithTextsArePaintedAtOnce)
{
    SavePng(Stage::Get().folder.path / "card.png", Halves({40, 40}, red, red));
    TextLayout layout;
    layout.Set("HIM", {.font = Fonts::Load("heading"), .size = 60, .color = {0, 255, 0, 255}});
    layout.Arrange({20, 20}, {200, 60});
    // Each round paints over the one before, so the order of picture, fill and text matters. The
    // single draw call shows that changing between the three does not split the batch.
    for (int i = 0; i < 20; i++)
    {
        painter.Draw(*Stage::Get().pictures.Find("card"), {{10, 10}, {200, 100}});
        painter.Fill({{10, 10}, {20, 20}}, glm::vec4(1));
        for (const TextMesh& mesh : layout.Info().meshes)
            painter.Draw(mesh, {.outline = 0.5f, .outlineColor = {0, 0, 1, 1}});
    }
    Pixels pixels = Show();
    EXPECT_EQ(Stage::Get().renderer.Counts().drawCalls, 1);
    int green = 0, outline = 0;
    for (int y = 20; y < 90; y++)
    {
        for (int x = 20; x < 200; x++)
        {
            green += ColorAt(pixels, {x, y}).g > 200;
            outline += ColorAt(pixels, {x, y}).b > 200;
        }
    }
    EXPECT_GT(green, 500);
    EXPECT_GT(outline, 300);
    ExpectColor(pixels, {15, 90}, {255, 0, 0});
}

TEST_F(PainterTest, GreyTakesTheColourOfPictures)
{
    painter.SetGrey(1);
    painter.Draw(*MakePicture("red", Halves({8, 8}, red, red)), {{0, 0}, {50, 50}});
    glm::ivec4 color = ColorAt(Show(), {25, 25});
    EXPECT_NEAR(color.r, color.b, 2);
    EXPECT_GT(color.r, 40);
}

TEST(PicturesTest, AMissingOneIsLoudAndWarnsOnce)
{
    Log::Capture log;
    Pictures pictures(Stage::Get().folder.path);
    PictureRef missing = pictures.Find("no/such");
    EXPECT_EQ(pictures.Find("no/such"), missing);
    EXPECT_GT(missing->size.x, 0);
    EXPECT_EQ(log.Count(Severity::Warning), 1);
    EXPECT_TRUE(log.Has(Severity::Warning, "no/such"));
}

TEST(PicturesTest, LargeOnesGoWhenNobodyLooksAtThem)
{
    const std::filesystem::path folder = Stage::Get().folder.path;
    SavePng(folder / "artwork.png", Pixels({1200, 4}));
    SavePng(folder / "icon.png", Pixels({4, 4}));
    Pictures pictures(folder);
    std::weak_ptr<const Picture> artwork = pictures.Find("artwork");
    std::weak_ptr<const Picture> icon = pictures.Find("icon");
    // The last Find() comes in round 499, after which 500 more calls of FreeUnused() must leave
    // the artwork alive. Another 200, 700 in total, must free it. The weak pointers watch the
    // pictures without keeping them in use.
    for (int frame = 0; frame < 1000; ++frame)
    {
        pictures.FreeUnused();
        if (frame < 500)
            pictures.Find("artwork");
    }
    EXPECT_FALSE(artwork.expired());
    for (int frame = 0; frame < 200; ++frame)
        pictures.FreeUnused();
    EXPECT_TRUE(artwork.expired());
    EXPECT_FALSE(icon.expired());
}

TEST(PicturesTest, WhatIsSoonNeededIsReadOneAFrame)
{
    const std::filesystem::path folder = Stage::Get().folder.path;
    Pictures pictures(folder);
    for (const char* name : {"first", "second"})
    {
        SavePng(folder / (std::string(name) + ".png"), Pixels({4, 4}));
        Pictures::ReadAhead(name);
    }
    // One call reads just the first name. Both files are then removed, so a Find() without a
    // warning proves that the picture was already in memory.
    pictures.ReadNext();
    std::filesystem::remove(folder / "first.png");
    std::filesystem::remove(folder / "second.png");

    Log::Capture log;
    pictures.Find("first");
    EXPECT_EQ(log.Text(Severity::Warning), "") << "it has been read";
    Pictures::ReadAhead("first"); // it is there already
    // At most two names are waiting, so three calls empty the list and also cover a call that
    // finds nothing to read.
    for (int frame = 0; frame < 3; ++frame)
        pictures.ReadNext();
    EXPECT_EQ(log.Count(Severity::Warning), 1) << "the second one is gone";
}

TEST(PicturesTest, DamagedFilesAreToldAndReplaced)
{
    std::filesystem::path folder = Stage::Get().folder.path;
    SavePng(folder / "whole.png", Halves({30, 30}, red, blue));
    std::ifstream from(folder / "whole.png", std::ios::binary);
    std::string bytes((std::istreambuf_iterator<char>(from)), {});
    // These streams are temporaries that close at the end of their statement, so the files are
    // complete before LoadPng() opens them.
    std::ofstream(folder / "cut.png", std::ios::binary) << bytes.substr(0, bytes.size() / 2);
    std::ofstream(folder / "text.png") << "not a picture";

    Log::Capture log;
    EXPECT_TRUE(LoadPng(folder / "cut.png").bytes.empty());
    EXPECT_TRUE(LoadPng(folder / "text.png").bytes.empty());
    EXPECT_TRUE(log.Has(Severity::Warning, "cut.png"));
    EXPECT_FALSE(SavePng(folder / "no folder" / "x.png", Halves({2, 2}, red, blue)));
    EXPECT_EQ(log.Count(Severity::Error), 1);
    Pixels whole = LoadPng(folder / "whole.png");
    EXPECT_EQ(whole.bytes, Halves({30, 30}, red, blue).bytes);
    Pictures pictures(folder);
    EXPECT_EQ(pictures.Find("cut")->size, glm::vec2(64, 64)) << "the stand-in";
}

TEST(PicturesTest, ManyFillSheetsWithoutTouching)
{
    Stage& stage = Stage::Get();
    SavePng(stage.folder.path / "large.png", Halves({1100, 20}, red, red));
    // Neighbours alternate in colour, and each picture shrinks from 300 by 200 to 10 by 10 pixels.
    // If that mixed in anything from beside it in the sheet, the checks at the tile's edges, x = 0
    // and x = 9, would fail.
    for (int i = 0; i < 20; i++)
        SavePng(stage.folder.path / ("tile" + std::to_string(i) + ".png"),
                Halves({300, 200}, i % 2 ? red : blue, i % 2 ? red : blue));
    CanvasView view;
    view.place.background = glm::vec4(0, 0, 0, 1);
    view.lens = Lens::Canvas(Stage::size);
    for (int i = 0; i < 20; i++)
        view.painter.Draw(*stage.pictures.Find("tile" + std::to_string(i)), {{i * 10, 0}, {i * 10 + 10, 10}});
    view.painter.Draw(*stage.pictures.Find("large"), {{0, 20}, {200, 30}});
    Pixels pixels = stage.Show(view);
    for (int i = 0; i < 20; i++)
    {
        for (int x : {0, 5, 9})
            ExpectColor(pixels, {i * 10 + x, 5}, i % 2 ? glm::ivec3(255, 0, 0) : glm::ivec3(0, 0, 255));
    }
    ExpectColor(pixels, {100, 25}, {255, 0, 0});
    EXPECT_EQ(stage.renderer.Counts().drawCalls, 2);
}

TEST(WindowTest, WithoutADisplayItSaysHowToRunWithoutOne)
{
    if (getenv("DISPLAY") || getenv("WAYLAND_DISPLAY"))
        GTEST_SKIP() << "there is a display";
    try
    {
        Window window({});
        FAIL() << "opened a window nobody can see";
    }
    catch (const std::exception& error)
    {
        EXPECT_NE(std::string(error.what()).find("--headless"), std::string::npos);
    }
}

TEST(WindowTest, ResizingTellsTheNewSize)
{
    Window& window = Stage::Get().window;
    // Empties the queue, so that the Resized event found below comes from this Resize().
    window.PollEvents();
    window.Resize({400, 300});
    EXPECT_EQ(window.PixelSize(), glm::ivec2(400, 300));
    bool told = false;
    for (const WindowEvent& event : window.PollEvents())
        told |= event.kind == WindowEvent::Kind::Resized && event.position == glm::vec2(400, 300);
    EXPECT_TRUE(told);
    window.Resize(Stage::size);
    window.PollEvents();
}

// Puts the key press into SDL's queue, which serves the whole process; a window meets it at its
// next PollEvents(). SDL copies the event, so the local one may go.
static void PressKey(SDL_Keycode key, Uint16 modifiers = 0)
{
    SDL_Event event{.type = SDL_KEYDOWN};
    event.key.keysym.sym = key;
    event.key.keysym.mod = modifiers;
    SDL_PushEvent(&event);
}

TEST(WindowTest, KeysSwitchToTheFullScreenAndBack)
{
    Window window{{.size = {400, 300}, .headless = true}};
    window.PollEvents();
    PressKey(SDLK_F11);
    for (const WindowEvent& event : window.PollEvents())
        EXPECT_NE(event.kind, WindowEvent::Kind::KeyDown);
    EXPECT_TRUE(window.Options().fullScreen);
    EXPECT_EQ(window.Options().size, glm::ivec2(400, 300)); // where it goes back to
    PressKey(SDLK_RETURN);
    EXPECT_EQ(window.PollEvents().back().text, "Return");
    PressKey(SDLK_RETURN, KMOD_LALT);
    window.PollEvents();
    EXPECT_FALSE(window.Options().fullScreen);
    // The second window is still open here, and later tests draw on the stage's window, so that
    // one has to become active again.
    Stage::Get().window.Activate();
}
