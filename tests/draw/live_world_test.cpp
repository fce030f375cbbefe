/*
 * Builds objects from JSON, runs them in a frame loop and checks what the cameras make of them,
 * largely by the colour of single pixels. The fixture gives each test a loop, a world and a main
 * camera, while renderer and pictures belong to a shared Stage. Show() draws the world as it
 * stands at that moment, so a change is seen only in a new picture. Particles and trails also need
 * the loop to run before there is anything to draw.
 */
#include "engine/core/log.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas_painter.h"
#include "engine/draw/lights.h"
#include "engine/draw/line.h"
#include "engine/draw/model.h"
#include "engine/draw/particle_effect.h"
#include "engine/draw/world_painter.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/palette.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/screen.h"
#include "tests/draw/stage.h"

// Live objects before a camera that looks straight down: one unit is 40 pixels, and (0, 0) the middle of the picture.
class LiveWorldTest : public testing::Test
{
protected:
    // The camera's size of 3 is half its height: 6 units over 240 rows make 40 pixels a unit.
    LiveWorldTest()
    {
        Screen::SetSize(Stage::size);
        eye = Add(R"({"tag": "MainCamera", "position": [0, 20, 0], "rotation": [90, 0, 0],
                      "Camera": {"orthographic": true, "size": 3, "background": "#000000"}})")
                  .Find<Camera>();
    }

    SceneObject& Add(const char* json, SceneObject* parent = nullptr)
    {
        return Instantiate(*Templates::Build(Json::Parse(json, "object.json", JsonStyle::Content), "object"), parent);
    }

    Pixels Show()
    {
        Stage& stage = Stage::Get();
        CanvasPainter canvases(stage.pictures);
        stage.renderer.BeginFrame(Stage::size);
        WorldPainter(stage.renderer, stage.pictures, canvases).Draw();
        return stage.renderer.Read(nullptr);
    }

    // Columns grow with x and rows with z: At(1, -0.5) is (200, 100).
    static glm::ivec2 At(float x, float z) { return {160 + int(x * 40), 120 + int(z * 40)}; }

    FrameLoop loop;
    World world;
    Camera* eye;
};

TEST_F(LiveWorldTest, CamerasKnowWhereThingsAreOnTheScreen)
{
    for (const char* camera : {R"({"position": [3, 9, -8], "rotation": [40, -20, 0], "Camera": {}})",
                               R"({"position": [3, 9, -8], "rotation": [40, -20, 0],
                                   "Camera": {"orthographic": true, "size": 7, "viewport": [0.25, 0, 1, 0.5]}})"})
    {
        const Camera& seen = *Add(camera).Find<Camera>();
        const glm::vec3 point(1, 2, 3);
        const std::optional<glm::vec2> pixel = seen.WorldToScreen(point);
        ASSERT_TRUE(pixel);
        // Goes there and back: the ray through the pixel, followed for the distance to the point,
        // must end at the point. This has to hold in perspective as well as for a parallel camera
        // with a viewport of its own.
        const Ray ray = seen.ScreenToRay(*pixel);
        EXPECT_NEAR(glm::distance(ray.At(glm::distance(ray.origin, point)), point), 0, 0.01f) << camera;
        EXPECT_GT(seen.WorldToViewport(point).z, 0);
        EXPECT_FALSE(seen.WorldToScreen({3, 9, -20})) << "behind it";
    }
}

TEST_F(LiveWorldTest, EachCameraShowsItsLayersInItsOrder)
{
    EXPECT_EQ(Camera::Main(), eye);
    Camera* late = Add(R"({"position": [0, 20, 0], "rotation": [90, 0, 0],
                           "Camera": {"orthographic": true, "size": 3, "order": 20, "layers": ["UI"]}})")
                       .Find<Camera>();
    eye->layers = Layers::Mask("Default");
    // The red box lies at -5, beneath the blue one, so by height alone blue would cover it. It is
    // seen at first because its camera has the higher order.
    Add(R"({"layer": "UI", "position": [1, -5, 0], "Model": {"parts": [{"size": [2, 1, 2], "color": "#FF0000", "glow": 1}]}})");
    Add(R"({"Model": {"parts": [{"size": [2, 1, 2], "color": "#0000FF", "glow": 1}]}})");
    Pixels pixels = Show();
    ExpectColor(pixels, At(0.5f, 0), {255, 0, 0});
    ExpectColor(pixels, At(-0.5f, 0), {0, 0, 255});
    EXPECT_EQ(Camera::Seeing("UI"), late);

    eye->order = 30; // covers the other one now
    ExpectColor(Show(), At(0.5f, 0), {0, 0, 255});
    // The other camera is still there but has no MainCamera tag, so Main() finds nothing.
    eye->GetObject().SetActive(false);
    EXPECT_EQ(Camera::Main(), nullptr);
    ExpectColor(Show(), At(-0.5f, 0), {0, 0, 0});
}

TEST_F(LiveWorldTest, ACameraDrawsIntoAPicture)
{
    Add(R"({"Model": {"parts": [{"size": [2, 1, 2], "color": "#00FF00", "glow": 1}]}})");
    // With a target the camera leaves the window alone, which stays black where the box would be.
    eye->target = MakeRenderTarget("portrait", {64, 64});
    ExpectColor(Show(), At(0, 0), {0, 0, 0});
    ExpectColor(Stage::Get().renderer.Read(eye->target), {32, 32}, {0, 255, 0});
}

TEST_F(LiveWorldTest, AThingIsDrawnAloneWhereTheCameraSeesItWhateverStandsBeforeIt)
{
    SceneObject& hidden = Add(R"({"position": [1, 0, 1],
        "Model": {"parts": [{"size": [1, 1, 1], "color": "#00FF00", "glow": 1}]}})");
    Add(R"({"position": [0, 5, 0], "Model": {"parts": [{"size": [4, 1, 4], "color": "#FF0000", "glow": 1}]}})");
    Stage& stage = Stage::Get();
    CanvasPainter canvases(stage.pictures);
    stage.renderer.BeginFrame(Stage::size);
    const PictureRef target = MakeRenderTarget("alone", Stage::size);
    // Given in shares of the picture: columns 160 to 319 and rows 60 to 239 of 320 by 240. The
    // thing reaches from 0.5 to 1.5 both ways, so 1.6 and 0.4 lie just outside it and must be
    // transparent.
    const Area part{{0.5f, 0.25f}, {1, 1}};
    WorldPainter(stage.renderer, stage.pictures, canvases).Draw(*eye, {&hidden}, target, part);
    const Pixels pixels = stage.renderer.Read(target);
    ExpectColor(pixels, At(1, 1), {0, 255, 0});
    ExpectColor(pixels, At(1.4f, 0.6f), {0, 255, 0});
    EXPECT_EQ(ColorAt(pixels, At(1.6f, 1)).a, 0);
    EXPECT_EQ(ColorAt(pixels, At(1, 0.4f)).a, 0);
}

// With fewer pixels than the window has, something of the whole picture could be left at its edges.
TEST_F(LiveWorldTest, NothingStandsAroundAThingThatIsDrawnAlone)
{
    SceneObject& thing = Add(R"({"Model": {"parts": [{"size": [1, 1, 1], "color": "#00FF00", "glow": 1}]}})");
    Stage& stage = Stage::Get();
    CanvasPainter canvases(stage.pictures);
    WorldPainter painter(stage.renderer, stage.pictures, canvases);
    stage.renderer.BeginFrame(Stage::size, 2);
    // The whole picture is drawn first, so that there is something which could be left over.
    painter.Draw();
    const PictureRef target = MakeRenderTarget("alone", Stage::size);
    painter.Draw(*eye, {&thing}, target, {{0.25f, 0.25f}, {0.75f, 0.75f}});
    const Pixels pixels = stage.renderer.Read(target);
    ExpectColor(pixels, At(0, 0), {0, 255, 0});
    int left = 0;
    // Walks the border of the part: a quarter to three quarters of 320 by 240 is columns 80 to 239
    // and rows 60 to 179. The corners count twice, which doesn't matter for a sum that must be 0.
    for (int x = 80; x < 240; ++x)
        left += ColorAt(pixels, {x, 60}).a + ColorAt(pixels, {x, 179}).a;
    for (int y = 60; y < 180; ++y)
        left += ColorAt(pixels, {80, y}).a + ColorAt(pixels, {239, y}).a;
    EXPECT_EQ(left, 0);
}

// Without a frame, and whatever weather and lights there are.
TEST_F(LiveWorldTest, ACanvasIsDrawnByItself)
{
    Stage& stage = Stage::Get();
    Pixels blue({16, 16});
    // Of each pixel's four bytes the last two, blue and alpha, are set, which gives opaque blue.
    for (std::size_t i = 0; i < blue.bytes.size(); ++i)
        blue.bytes[i] = i % 4 >= 2 ? 255 : 0;
    SavePng(stage.folder.path / "once.png", blue);
    const size_t sheets = stage.pictures.AtlasSheets().size();
    // A full vignette would darken the corner read at (2, 2) if the weather had a part in the
    // drawing.
    Add(R"({"Atmosphere": {"vignette": 1}})");
    const Json json = Json::Parse(R"({"rect": {"at": "bottom left", "size": [64, 32]}, "Canvas": {"mode": "World"},
        "children": {"Left": {"rect": {"at": "left", "size": [32, 32]}, "Image": {"color": "#FF0000"}},
                     "Icon": {"rect": {"at": "bottom right", "size": [16, 16]}, "Image": {}}}})",
                                  "sheet.json", JsonStyle::Content);
    const Ref<SceneObject> sheet = Templates::Build(json, "sheet"); // stands in no world
    sheet->FindChild("Icon")->Need<Image>().SetPicture("once");

    CanvasPainter canvases(stage.pictures);
    // Current() hands this painter out below, so it has to stay in scope until the canvas is
    // drawn.
    const WorldPainter painter(stage.renderer, stage.pictures, canvases);
    const PictureRef target = MakeRenderTarget("sheet", {64, 32});
    WorldPainter::Current()->Draw(sheet->Need<Canvas>(), target);
    const Pixels seen = stage.renderer.Read(target);
    ExpectColor(seen, {2, 2}, {255, 0, 0});
    // Rows count from the lower edge: the icon covers columns 48 to 63 and rows 0 to 15, and (40,
    // 28) is bare canvas.
    ExpectColor(seen, {60, 4}, {0, 0, 255});
    EXPECT_EQ(ColorAt(seen, {40, 28}).a, 0);
    EXPECT_EQ(stage.pictures.AtlasSheets().size(), sheets) << "its pictures stay nowhere";
}

TEST_F(LiveWorldTest, CornersTakeInkWhateverColourTheHazeHas)
{
    eye->background = glm::vec4(1);
    // The background is white and the fog red, so a corner that took the colour of the haze would
    // be far from ink.
    Add(R"({"Atmosphere": {"vignette": 1, "fog": "#FF0000"}})");
    const Pixels seen = Show();
    ExpectColor(seen, At(0, 0), {255, 255, 255});
    ExpectColor(seen, {0, 0}, glm::ivec3(glm::vec3(*Palette::Find("ink")) * 255.0f), 6);
}

TEST_F(LiveWorldTest, LampsAndWindowsGoWithTheLightOfTheHour)
{
    Add(R"({"position": [-1, 0, 0], "Model": {"parts": [{"size": [1, 1, 1], "color": "#202020", "glow": 1}]}})");
    Add(R"({"position": [1, 0, 0], "Model": {"parts": [{"size": [1, 1, 1], "color": "#202020"}]}, "children": {
        "Light": {"position": [0, 1.5, 0], "Lamp": {"radius": 1.5, "color": "#FF0000"}}}})");
    Atmosphere& air =
        *Add(R"({"Atmosphere": {"litStrength": 0, "shadeStrength": 0, "vignette": 0}})").Find<Atmosphere>();
    // The box is grey and daylight has no strength here, so red less green leaves the lamp's
    // share. Each call draws anew, which is why early is read before the darkness changes again.
    auto redness = [this](glm::ivec2 place)
    {
        const glm::ivec4 color = ColorAt(Show(), place);
        return color.r - color.g;
    };
    EXPECT_NEAR(redness(At(1, 0)), 0, 2) << "by day";
    air.SetDarkness(0.1f);
    const int early = redness(At(1, 0));
    air.SetDarkness(0.25f);
    EXPECT_GT(early, 10);
    EXPECT_GT(redness(At(1, 0)), early + 10);

    // A window is as dark as a wall by day, and keeps its colour at night.
    air.shade = glm::vec3(0);
    // #202020 is 32 in each channel. In full darkness the window keeps it although the shade is
    // black; by day it takes the black light and goes dark as a wall would.
    air.SetDarkness(1);
    ExpectColor(Show(), At(-1, 0), {32, 32, 32});
    air.shadeStrength = air.litStrength = 1;
    air.lit = glm::vec3(0);
    air.SetDarkness(0);
    ExpectColor(Show(), At(-1, 0), {0, 0, 0});
}

TEST_F(LiveWorldTest, CopiesShareTheirMeshAndHaveMaterialsOfTheirOwn)
{
    SceneObject& first = Add(R"({"position": [-1, 0, 0], "Model": {"paint2": "#FF0000", "parts": [
        {"size": [1, 1, 1], "paint": 2, "glow": 1, "on": "Floors"}]}})");
    SceneObject& second = Instantiate(first);
    second.SetPosition({1, 0, 0});
    Model& a = *first.Find<Model>();
    Model& b = *second.Find<Model>();
    EXPECT_EQ(a.GetMesh(), b.GetMesh());
    // The JSON name counts from 1, so paint2 is paints[1]. FindColor points into the same storage,
    // and green at half intensity comes out as 128.
    glm::vec3& paint = b.paints[1];
    EXPECT_EQ(b.FindColor("_TINTB"), &paint.x);
    paint = {0, 1, 0};
    *b.FindNumber("_OverallColorIntensity") = 0.5f;
    Pixels pixels = Show();
    ExpectColor(pixels, At(-1, 0), {255, 0, 0});
    ExpectColor(pixels, At(1, 0), {0, 128, 0});

    // Three floors end at 7, which fits floors 3 apart: 2 * 3 + 1. The second object gets another
    // mesh for it, and the first one's still ends at 1.
    b.floors = 3;
    EXPECT_EQ(b.GetMesh()->high.y, 7);
    EXPECT_EQ(a.GetMesh()->high.y, 1);
}

TEST_F(LiveWorldTest, PartsStandOnFloorsAndInRows)
{
    const Mesh& mesh = *Add(R"({"Model": {"floors": 2, "floorHeight": 4, "parts": [
        {"size": [1, 1, 1]},
        {"at": [5, 0, 0], "size": [1, 1, 1], "copies": 2, "stepTurn": 90},
        {"at": [0, 0, 3], "size": [1, 1, 1], "on": "Top", "copies": 3, "step": [0, 0, 2]}]}})")
                            .Find<Model>()
                            ->GetMesh();
    // One box, two copies and three copies make six, with 4 vertices on each of 6 sides. The
    // quarter turn takes the box at x 5 to z -5, hence the low of -5.5. The row on top starts at 2
    // * 4 = 8 and so ends at 9, and its last box at z 7 reaches 7.5.
    EXPECT_EQ(mesh.vertices.size(), 6u * 24);
    EXPECT_NEAR(glm::distance(mesh.low, glm::vec3(-0.5f, 0, -5.5f)), 0, 1e-4f);
    EXPECT_NEAR(glm::distance(mesh.high, glm::vec3(5.5f, 9, 7.5f)), 0, 1e-4f);
}

TEST_F(LiveWorldTest, ParticlesPlayStopAndClearWithAllBelow)
{
    SceneObject& object = Add(R"({
        "ParticleEffect": {"playsAtOnce": false, "rate": 100, "life": [0.5, 0.5], "velocity": [1, 0, 0]},
        "children": {"Burst": {"ParticleEffect":
            {"playsAtOnce": false, "loops": false, "delay": 0.3, "rate": 0, "burst": 7, "life": [9, 9]}}}})");
    ParticleEffect& effect = *object.Find<ParticleEffect>();
    ParticleEffect& burst = *object.FindChild("Burst")->Find<ParticleEffect>();
    loop.Run(0.2);
    EXPECT_FALSE(effect.IsAlive());

    // Play, Stop and Clear reach the children too, and Count adds them up. 0.2 s at 100 a second
    // make 20, while the burst still waits for its 0.3 s.
    effect.Play();
    EXPECT_TRUE(effect.IsAlive());
    loop.Run(0.2);
    EXPECT_NEAR(effect.Count(), 20, 2);
    EXPECT_EQ(burst.Count(), 0);
    loop.Run(1);
    // A particle of the stream lives 0.5 s, so 50 are in the air at a time, besides the 7 of the
    // burst.
    EXPECT_NEAR(effect.Count(), 50 + 7, 3);
    EXPECT_TRUE(effect.IsPlaying());

    effect.Stop();
    EXPECT_GT(effect.Count(), 50) << "those in the air fly on";
    // Long enough for the stream's last particles to end, while those of the burst live 9 s.
    loop.Run(0.6);
    EXPECT_EQ(effect.Count(), 7);
    EXPECT_TRUE(effect.IsAlive());
    effect.Clear();
    EXPECT_FALSE(effect.IsAlive());

    // A frame as long as many makes as many.
    effect.Play();
    loop.Step(0.4);
    EXPECT_NEAR(effect.Count(), 40 + 7, 2);
    // Switching the object off drops its particles, and since playsAtOnce is false, switching it
    // on doesn't start new ones.
    object.SetActive(false);
    object.SetActive(true);
    EXPECT_FALSE(effect.IsAlive());
}

TEST_F(LiveWorldTest, FastParticlesAreStreaksAndFlatOnesLieOnTheGround)
{
    // The streak's length comes from the speed: 0.001 * 2000 is 2 units along the way. The width
    // stays 0.2, so a place 0.2 beside the middle is dark.
    Add(R"({"position": [-1, 0, 0], "ParticleEffect": {"rate": 0, "burst": 1, "life": [9, 9],
        "velocity": [0, 0, 0.001], "streak": 2000, "size": [0.2, 0.2]}})");
    SceneObject& flat = Add(R"({"position": [1, 0, 0], "ParticleEffect": {"rate": 0, "burst": 1,
        "life": [9, 9], "flat": true, "size": [1, 1]}})");
    loop.Step(0.01);
    Pixels pixels = Show();
    EXPECT_GT(BrightnessAt(pixels, At(-1, 0.8f)), 100);
    EXPECT_EQ(BrightnessAt(pixels, At(-0.8f, 0)), 0) << "no wider than before";
    EXPECT_GT(BrightnessAt(pixels, At(1, 0.4f)), 100);

    // Seen from the side nothing of it is left.
    eye->GetObject().SetPosition({0, 0, -20});
    // Without a rotation the camera looks along z, so the second number given to At now means
    // height.
    eye->GetObject().SetRotation(glm::quat(1, 0, 0, 0));
    EXPECT_EQ(BrightnessAt(Show(), At(1, 0.4f)), 0);
    flat.Find<ParticleEffect>()->flat = false;
    EXPECT_GT(BrightnessAt(Show(), At(1, 0.4f)), 100);
}

TEST_F(LiveWorldTest, WhatAnObjectLeavesBehindDependsOnItsWay)
{
    // With a rate of 0 only the way makes particles: 20 steps of 0.2 at scale 2 are 2 units of its
    // own, and 10 for each make 20.
    SceneObject& boat = Add(R"({"scale": [2, 2, 2],
        "ParticleEffect": {"rate": 0, "wayRate": 10, "life": [9, 9], "inWorld": true}})");
    const ParticleEffect& wake = *boat.Find<ParticleEffect>();
    loop.Run(1);
    EXPECT_EQ(wake.Count(), 0);
    for (int i = 1; i <= 20; ++i)
    {
        boat.SetPosition({0, 0, i * 0.2f});
        loop.Step(0.05);
    }
    EXPECT_NEAR(wake.Count(), 20, 1) << "4 units are 2 of its own";
}

TEST_F(LiveWorldTest, WetGroundGivesBackWhatGlowsAboveIt)
{
    // From above at 45 degrees a light at 2 lies in the ground 2 before its foot.
    eye->GetObject().SetPosition({0, 20, -20});
    eye->GetObject().SetRotation(glm::angleAxis(glm::radians(45.0f), glm::vec3(1, 0, 0)));
    Add(R"({"Model": {"parts": [{"kind": "Plane", "size": [9, 1, 9], "color": "#000000"}]}})");
    Add(R"({"Model": {"parts": [{"kind": "Wall", "at": [0, 1.5, 0], "size": [4, 1, 0], "color": "#00FF00", "glow": 1},
        {"kind": "Wall", "at": [0, 0.5, 0.1], "size": [4, 1, 0], "color": "#FF0000"}]}})");
    // Covers the ground from z -3 to -1, where the light from a height of 1 to 2 would lie.
    SceneObject& roof =
        Add(R"({"position": [1, 0, -2], "Model": {"parts": [{"size": [1, 1.2, 2], "color": "#000000"}]}})");
    // Looks only at rows below 100, which show the ground before the walls; the green wall itself
    // begins at about row 148. Red is taken off so that white or grey light doesn't pass for
    // green.
    auto greenest = [this](float left, float right)
    {
        int most = 0;
        const Pixels pixels = Show();
        for (int x = At(left, 0).x; x < At(right, 0).x; x++)
            for (int y = 0; y < At(0, -0.5f).y; y++)
                most = std::max(most, ColorAt(pixels, {x, y}).g - ColorAt(pixels, {x, y}).r);
        return most;
    };
    EXPECT_LT(greenest(-1.5f, 0), 20) << "dry";
    Add(R"({"WetGround": {"strength": 1}})");
    EXPECT_GT(greenest(-1.5f, 0), 100);
    EXPECT_LT(greenest(0.6f, 1.4f), 20) << "a box stands on it";
    roof.SetActive(false);
    EXPECT_GT(greenest(0.6f, 1.4f), 100);
}

TEST_F(LiveWorldTest, AnEffectWithAnEndStopsByItself)
{
    ParticleEffect& effect =
        *Add(R"({"ParticleEffect": {"loops": false, "duration": 0.5, "rate": 40, "life": [5, 5]}})")
             .Find<ParticleEffect>();
    loop.Run(2);
    EXPECT_FALSE(effect.IsPlaying());
    // 0.5 s at 40 a second make 20, and with a life of 5 s they are still there after 2.
    EXPECT_NEAR(effect.Count(), 20, 1);
}

TEST_F(LiveWorldTest, TrailsFollowAndFade)
{
    SceneObject& object = Add(R"({"Trail": {"life": 0.5, "width": 0.4, "colors": [[0, "#FF0000"], [1, "#FF0000"]]}})");
    // Eleven steps lead from x -2 to 0 in 0.11 s. That is less than the trail's life of 0.5, so
    // the place at -1 is still covered; 0.6 s later it has run out.
    for (int i = 0; i <= 10; ++i)
    {
        object.SetPosition({-2 + i * 0.2f, 1, 0});
        loop.Step(0.01);
    }
    ExpectColor(Show(), At(-1, 0), {255, 0, 0});
    loop.Run(0.6);
    ExpectColor(Show(), At(-1, 0), {0, 0, 0});
}

TEST_F(LiveWorldTest, ACameraWithoutBackgroundShowsItsCanvasesAlone)
{
    eye->background.reset();
    SceneObject& canvas = Add(R"({"Canvas": {"mode": "Camera"}, "Image": {"color": "#00FF00"}})");
    canvas.Find<Canvas>()->camera = eye;
    loop.Run(0.1);
    ExpectColor(Show(), {200, 120}, {0, 255, 0});
}

TEST_F(LiveWorldTest, WhatAPanelHidesIsNotDrawn)
{
    Add(R"({"Model": {"parts": [{"size": [20, 1, 20], "color": "#FF0000", "glow": 1}]}})");
    Camera& panels = *Add(R"({"Camera": {"order": 1, "layers": ["UI"]}})").Find<Camera>();
    SceneObject& canvas = Add(R"({"layer": "UI", "Canvas": {"mode": "Camera"}, "CanvasGroup": {}, "children": {
        "Shade": {"rect": {"margin": -40}, "Image": {"color": "#0000FF"}}}})");
    canvas.Find<Canvas>()->camera = &panels;
    Image& shade = *canvas.FindChild("Shade")->Find<Image>();
    // The count of triangles tells whether the world was drawn: behind an opaque panel that fills
    // the screen, those of the red model are missing.
    auto triangles = [&]
    {
        loop.Run(0.1);
        Show();
        return Stage::Get().renderer.Counts().triangles;
    };
    const int hidden = triangles();
    ExpectColor(Show(), {20, 20}, {0, 0, 255});

    canvas.Find<CanvasGroup>()->alpha = 0.5f;
    EXPECT_GT(triangles(), hidden) << "it fades in";
    EXPECT_GT(ColorAt(Show(), {20, 20}).r, 60);
    canvas.Find<CanvasGroup>()->alpha = 1;
    EXPECT_EQ(triangles(), hidden);
    // Measured at scale 1, so that the new scale makes the shade a hair narrower than the screen.
    // So small a gap must still count as covered.
    const float width = Rect::Of(shade.GetObject())->ScreenArea().Size().x;
    shade.GetObject().SetLocalScale(glm::vec3(0.99999f * float(Stage::size.x) / width));
    EXPECT_EQ(triangles(), hidden) << "from edge to edge, but for what rounding took away";
    shade.GetObject().SetLocalScale(glm::vec3(0.5f));
    EXPECT_GT(triangles(), hidden) << "something is seen beside it";
    ExpectColor(Show(), {160, 120}, {0, 0, 255});
}

TEST_F(LiveWorldTest, LinesOnACanvasLieOnIt)
{
    SceneObject& canvas =
        Add(R"({"Canvas": {"referenceSize": [320, 240]}, "children": {"Group": {"CanvasGroup": {}}}})");
    // The canvas has one unit to a pixel, so the line covers columns 110 to 210 and rows 110 to
    // 130. Row 135 is beside it, and column 215 is past its end, which gets no cap.
    Add(R"({"rect": {"size": [10, 10]}, "Line": {"points": [[-50, 0, 0], [50, 0, 0]], "width": 20}})",
        canvas.FindChild("Group"));
    loop.Run(0.1);
    Pixels pixels = Show();
    ExpectColor(pixels, {200, 120}, {255, 255, 255});
    ExpectColor(pixels, {200, 135}, {0, 0, 0});
    ExpectColor(pixels, {215, 120}, {0, 0, 0});
}
