/*
 * Draws small worlds and checks single pixels of the result, then checks parts that need no
 * window: the choice of detail, the lens and the shapes. A world test fills view with Put, which
 * builds a mesh that the fixture keeps, shows it on the shared stage and reads places through At.
 * Glowing meshes show their own color and give exact values; lit ones are mostly compared with
 * each other. The last four tests use neither the fixture nor the stage.
 */
#include "engine/draw/shapes.h"
#include "engine/draw/world_detail.h"
#include "tests/draw/stage.h"

#include <deque>

// Looks straight down on a grey floor, 8 wide and 6 deep: one unit is 40 pixels, and (0, 0) the middle of the picture.
class WorldTest : public testing::Test
{
protected:
    WorldTest()
    {
        glm::quat down = glm::angleAxis(glm::radians(90.0f), glm::vec3(1, 0, 0));
        view.lens = Lens::Orthographic({0, 20, 0}, down, 3, 4 / 3.0f, 1, 40);
        view.place.background = glm::vec4(0, 0, 0, 1);
        // The sun shines down at 45 degrees toward +x, so a shadow is as long as its caster is
        // high.
        view.daylight.direction = {1, -1, 0};
        view.daylight.softness = 5; // the window is small
    }

    const Mesh* Build(Shape shape)
    {
        AddShape(meshes.emplace_back(), shape);
        return &meshes.back();
    }

    MeshDraw& Put(Shape shape) { return view.meshes.emplace_back(MeshDraw{.mesh = Build(shape)}); }
    MeshDraw& PutFloor() { return Put({.kind = Shape::Kind::Plane, .size = {20, 1, 20}, .color = glm::vec3(0.5f)}); }

    static glm::ivec2 At(float x, float z) { return {160 + int(x * 40), 120 + int(z * 40)}; }

    WorldView view;
    // A deque, as draws hold pointers to these meshes and adding at its end doesn't move the
    // others. A vector might.
    std::deque<Mesh> meshes;
};

TEST_F(WorldTest, ShadowsFallAwayFromTheSunAndHaveSoftEdges)
{
    PutFloor();
    MeshDraw& box = Put({.size = {1, 1, 1}, .color = glm::vec3(0.5f)});
    Pixels pixels = Stage::Get().Show(view);
    int lit = BrightnessAt(pixels, At(-1, 0));
    int shaded = BrightnessAt(pixels, At(1, 0));
    EXPECT_LT(shaded, lit * 3 / 4);
    EXPECT_NEAR(BrightnessAt(pixels, At(1, 1)), lit, 6);
    EXPECT_NEAR(BrightnessAt(pixels, At(0, 0)), lit, 6) << "a roof doesn't shade itself";
    int between = 0;
    // The box ends at x = 0.5 and is 1 high, so its shadow ends at 1.5. Of the 20 pixels around
    // that, at least two must be neither lit nor shaded.
    for (int x = 0; x < 20; x++)
    {
        int edge = BrightnessAt(pixels, At(1.5f, 0) + glm::ivec2(x - 10, 0));
        between += edge > shaded + 10 && edge < lit - 10;
    }
    EXPECT_GE(between, 2);

    box.castsShadow = false;
    EXPECT_NEAR(BrightnessAt(Stage::Get().Show(view), At(1, 0)), lit, 6);
    box.castsShadow = true;
    view.meshes.front().receivesShadow = false;
    EXPECT_NEAR(BrightnessAt(Stage::Get().Show(view), At(1, 0)), lit, 6);
}

TEST_F(WorldTest, ShadowsComeFromWhatStandsOutsideOfThePicture)
{
    PutFloor();
    int lit = BrightnessAt(Stage::Get().Show(view), At(-3.5f, 0));
    // The picture begins at x = -4. This box ends at -5.5 and is 4 high, so its shadow reaches to
    // -1.5 and covers the place at -3.5.
    Put({.at = {-6, 0, 0}, .size = {1, 4, 1}});
    EXPECT_LT(BrightnessAt(Stage::Get().Show(view), At(-3.5f, 0)), lit * 3 / 4);

    const int triangles = Stage::Get().renderer.Counts().triangles;
    // The shadow of this one starts beyond the right edge at 4 and goes farther out, so neither
    // box nor shadow needs drawing; the unchanged count of triangles shows that it was left out.
    Put({.at = {6, 0, 0}, .size = {1, 4, 1}});
    Stage::Get().Show(view);
    EXPECT_EQ(Stage::Get().renderer.Counts().triangles, triangles) << "its shadow falls away from the picture";
}

TEST_F(WorldTest, LampsWarmWhatIsNearAndWindowsShine)
{
    PutFloor();
    Put({.at = {-2, 0, 0}, .size = {1, 0.1f, 1}, .color = {1, 0.8f, 0.4f}, .glow = 1});
    Pixels dark = Stage::Get().Show(view);
    ExpectColor(dark, At(-2, 0), {255, 204, 102});

    view.lights.push_back({.position = {2, 0.2f, 0}, .radius = 1.5f});
    Pixels lit = Stage::Get().Show(view);
    glm::ivec4 before = ColorAt(dark, At(2, 0));
    glm::ivec4 after = ColorAt(lit, At(2, 0));
    EXPECT_GT(after.r, before.r + 40);
    EXPECT_GT(after.r - after.b, before.r - before.b + 30) << "warm";
    EXPECT_NEAR(BrightnessAt(lit, At(0, 0)), BrightnessAt(dark, At(0, 0)), 6);
}

TEST_F(WorldTest, SeeThroughMeshesAreSortedByDistance)
{
    PutFloor().castsShadow = false;
    Shape near{.kind = Shape::Kind::Plane, .at = {0, 2, 0}, .size = {2, 1, 2}, .color = {1, 0, 0}, .glow = 1};
    Shape far{.kind = Shape::Kind::Plane, .at = {0, 1, 0}, .size = {2, 1, 2}, .color = {0, 0, 1}, .glow = 1};
    for (bool nearFirst : {true, false})
    {
        view.meshes.resize(1);
        Put(nearFirst ? near : far).material.opacity = 0.5f;
        Put(nearFirst ? far : near).material.opacity = 0.5f;
        glm::ivec4 color = ColorAt(Stage::Get().Show(view), At(0, 0));
        // Red on top gives half of 255, about 128. Beneath it the blue one counts a quarter, 64,
        // and over a floor of about 128 a quarter of that, 32, adds to both: 160 and 96. In the
        // wrong order the two would change places.
        EXPECT_NEAR(color.r, 160, 16);
        EXPECT_NEAR(color.b, 96, 16);
    }
}

TEST_F(WorldTest, PartsOfAFadingBodyHideEachOther)
{
    PutFloor().castsShadow = false;
    for (float height : {1.0f, 2.0f})
    {
        MeshDraw& part = Put({.kind = Shape::Kind::Plane,
                              .at = {0, height, 0},
                              .size = {2, 1, 2},
                              .color = {height - 1, 0, 2 - height},
                              .glow = 1});
        part.material.opacity = 0.5f;
        // A shared body number makes the parts one thing that fades as a whole. Blended like
        // separate meshes, the lower plane would add its quarter of blue and give about 96 instead
        // of about 64.
        part.body = 7;
    }
    glm::ivec4 color = ColorAt(Stage::Get().Show(view), At(0, 0));
    EXPECT_LT(color.b, 80) << "the lower part shows through the upper one";
    EXPECT_GT(color.r, 160);
}

TEST_F(WorldTest, MaterialValuesChangeOneMeshAlone)
{
    Shape shape{.kind = Shape::Kind::Plane, .color = glm::vec3(1), .glow = 1, .paint = 1};
    for (int i = 0; i < 4; i++)
        Put(shape).transform[3] = {i - 1.5f, 0, 0, 1};
    *view.meshes[1].material.FindNumber("_OverallColorIntensity") = 0.5f;
    // The shape is white, so taking green and blue out of this tint leaves red. The other draws
    // use the same shape but have materials of their own and must not change.
    float* paint = view.meshes[2].material.FindColor("_TINTG");
    paint[1] = paint[2] = 0;
    view.meshes[3].material.color = {0, 1, 0, 1};
    Pixels pixels = Stage::Get().Show(view);
    ExpectColor(pixels, At(-1.5f, 0), {255, 255, 255});
    ExpectColor(pixels, At(-0.5f, 0), {128, 128, 128});
    ExpectColor(pixels, At(0.5f, 0), {255, 0, 0});
    ExpectColor(pixels, At(1.5f, 0), {0, 255, 0});
    EXPECT_EQ(view.meshes[0].material.FindNumber("_Unknown"), nullptr);
}

TEST_F(WorldTest, MirroredMeshesKeepTheirOutside)
{
    MeshDraw& box = Put({.at = {1, 0, 0}, .color = {0, 1, 0}, .glow = 1});
    // Scaling x by -1 moves the box from 1 to -1 and also turns its triangles' winding around.
    // Unless the renderer allows for that, its outer faces would count as back faces.
    box.transform[0][0] = -1;
    ExpectColor(Stage::Get().Show(view), At(-1, 0), {0, 255, 0});
}

TEST_F(WorldTest, LinesAndParticlesHideBehindWalls)
{
    Put({.at = {1, 0, 0}, .size = {2, 2, 2}, .color = {0, 0, 1}, .glow = 1});
    // The line runs at height 1 through the box, which covers x from 0 to 2 and is 2 high, so its
    // right half is hidden. With a width of 0.4 it doesn't reach z = 0.5.
    LinePoint line[] = {{{-2, 1, 0}, 0.4f, {1, 0, 0, 1}}, {{2, 1, 0}, 0.4f, {1, 0, 0, 1}}};
    view.painter.Draw(line, view.lens);
    Pixels pixels = Stage::Get().Show(view);
    ExpectColor(pixels, At(-1, 0), {255, 0, 0});
    ExpectColor(pixels, At(-1, 0.5f), {0, 0, 0});
    ExpectColor(pixels, At(1, 0), {0, 0, 255});
}

TEST_F(WorldTest, ASecondCameraDrawsOverTheFirst)
{
    Put({.at = {0, 5, 0}, .size = {8, 1, 8}, .color = {0, 0, 1}, .glow = 1});
    WorldView second = view;
    // An empty background leaves the first picture where the second draws nothing, and the
    // viewport is the right half, with its middle at (240, 120).
    second.place.background = {};
    second.place.viewport = {{0.5f, 0}, {1, 1}};
    second.meshes = {{.mesh = Build({.color = {1, 0, 0}, .glow = 1})}};
    Renderer& renderer = Stage::Get().renderer;
    renderer.BeginFrame(Stage::size);
    renderer.Draw(view);
    renderer.Draw(second);
    Pixels pixels = renderer.Read(nullptr);
    ExpectColor(pixels, {240, 120}, {255, 0, 0});
    ExpectColor(pixels, {240, 10}, {0, 0, 255});
    ExpectColor(pixels, {160, 120}, {0, 0, 255});
}

TEST_F(WorldTest, FewerPixelsOfTheWorldFillTheSameWindow)
{
    Put({.at = {2, 0, 1}, .size = {2, 2, 2}, .color = {0, 0, 1}, .glow = 1});
    CanvasView canvas{.lens = Lens::Canvas(Stage::size)};
    canvas.painter.Fill({{10, 10}, {11, 11}}, {1, 0, 0, 1});
    Renderer& renderer = Stage::Get().renderer;
    renderer.BeginFrame(Stage::size, 1.5f);
    renderer.Draw(view);
    renderer.Draw(canvas);
    const Pixels pixels = renderer.Read(nullptr);
    // The box covers x from 1 to 3 and z from 0 to 2. The places lie 0.1 unit, 4 pixels, inside
    // and outside of its edges, so stretching the smaller picture may not shift it.
    ExpectColor(pixels, At(1.1f, 0.1f), {0, 0, 255});
    ExpectColor(pixels, At(2.9f, 1.9f), {0, 0, 255});
    ExpectColor(pixels, At(0.9f, 0.5f), {0, 0, 0});
    ExpectColor(pixels, At(3.1f, 1), {0, 0, 0});
    ExpectColor(pixels, {10, 10}, {255, 0, 0}); // one pixel, as sharp as ever
    ExpectColor(pixels, {11, 10}, {0, 0, 0});
}

// A picture takes some time for each pixel of the world, and some whatever its size.
TEST(WorldDetail, GivesUpPixelsWhileTheyTakeTooLong)
{
    WorldDetail detail;
    auto run = [&](double world, double fixed)
    {
        double took = 0;
        for (int i = 0; i < 600; i++)
        {
            // The divisor shortens both width and height, so the pixels, and their time, fall with
            // its square.
            took = fixed + world / (detail.Divisor() * detail.Divisor());
            detail.Note(i % 50 ? took : 0.4); // now and then something loads
        }
        return took;
    };
    run(0.025, 0.003);
    EXPECT_EQ(detail.Divisor(), 1);
    // Undivided this takes 0.05 seconds. To get to 1/30 the world's 0.046 must shrink to 0.0293,
    // which needs a divisor of about 1.25; 1.5 would give up more than necessary.
    EXPECT_LE(run(0.046, 0.004), 1 / 30.0);
    EXPECT_LT(detail.Divisor(), 1.5f);
    run(0.5, 0.01);
    EXPECT_EQ(detail.Divisor(), 2); // a limit, however slow
    run(0.012, 0.003);
    EXPECT_EQ(detail.Divisor(), 1);
}

// Each picture waits for the next refresh.
TEST(WorldDetail, WaitingForASlowScreenIsNoWork)
{
    for (const int refreshes : {24, 30, 48, 60})
    {
        SCOPED_TRACE(refreshes);
        WorldDetail detail;
        int timesAlone = 0;
        auto run = [&](double world, double fixed)
        {
            timesAlone = 0;
            for (int i = 0; i < 600; i++)
            {
                const double work = fixed + world / (detail.Divisor() * detail.Divisor());
                timesAlone += detail.WantsWorkAlone();
                // A time with waiting is rounded up to whole refreshes: 0.008 seconds of work look
                // like 0.042 on a screen with 24, slower than 1/30 though there is time to spare.
                // So the detail sometimes asks for the work alone, which 48 and 60 refreshes don't
                // need while the work is short.
                if (detail.WantsWorkAlone())
                    detail.Note(work);
                else
                    detail.NoteWithWait(std::ceil(work * refreshes) / refreshes);
            }
        };
        run(0.005, 0.003);
        EXPECT_EQ(detail.Divisor(), 1);
        EXPECT_EQ(timesAlone > 0, refreshes < 40) << "it costs time";
        run(0.1, 0.01);
        EXPECT_EQ(detail.Divisor(), 2) << "a machine without a graphics card has such a screen, too";
        run(0.005, 0.003);
        EXPECT_EQ(detail.Divisor(), 1);
    }
}

TEST(Lens, PerspectiveLooksAlongItsRotation)
{
    Lens lens = Lens::Perspective({1, 2, 3}, glm::angleAxis(glm::radians(90.0f), glm::vec3(0, 1, 0)), 60, 1, 0.1f, 100);
    glm::vec4 ahead = lens.ViewProjection() * glm::vec4(11, 2, 3, 1);
    EXPECT_NEAR(ahead.x / ahead.w, 0, 1e-4);
    EXPECT_GT(ahead.w, 0);
    // Turned by 90 degrees about y, the lens looks along +x and has -z on its right, so this point
    // is one up and one to the right.
    glm::vec4 right = lens.ViewProjection() * glm::vec4(11, 3, 2, 1);
    EXPECT_GT(right.x, 0);
    EXPECT_GT(right.y, 0);
    EXPECT_NEAR(glm::distance(lens.Position(), glm::vec3(1, 2, 3)), 0, 1e-4);
    EXPECT_NEAR(glm::distance(lens.Forward(), glm::vec3(1, 0, 0)), 0, 1e-4);
}

TEST(Shapes, FacesPointOutAndFillTheirSize)
{
    for (Shape::Kind kind : {Shape::Kind::Box, Shape::Kind::Cylinder, Shape::Kind::Sphere, Shape::Kind::Wedge})
    {
        for (float cut : {0.0f, 0.3f})
        {
            Shape shape{.kind = kind, .size = {2, 3, 4}, .cut = cut, .taper = cut, .sides = 16};
            Mesh mesh;
            AddShape(mesh, shape);
            SCOPED_TRACE(testing::Message() << "kind " << int(kind) << " cut " << cut);
            EXPECT_NEAR(mesh.low.y, 0, 1e-4);
            EXPECT_NEAR(mesh.high.y, 3, 1e-4);
            EXPECT_NEAR(mesh.high.x, 1, 0.05f);
            EXPECT_NEAR(mesh.low.z, -2, 0.1f);
            float volume = 0; // of a closed shape with all faces out, it is positive and the right one
            for (std::size_t i = 0; i < mesh.indices.size(); i += 3)
            {
                const MeshVertex& a = mesh.vertices[mesh.indices[i]];
                glm::vec3 b = mesh.vertices[mesh.indices[i + 1]].position,
                          c = mesh.vertices[mesh.indices[i + 2]].position;
                glm::vec3 across = glm::cross(b - a.position, c - a.position);
                // Sums the signed volumes of the tetrahedra between each triangle and the origin.
                // Triangles that face inward would subtract, so a wrong winding makes the sum too
                // small; the full 2 * 3 * 4 block has 24.
                volume += glm::dot(a.position, across) / 6;
                EXPECT_GE(glm::dot(across, a.normal), -1e-5f);
            }
            EXPECT_GT(volume, 24 * 0.3f);
            EXPECT_LT(volume, 24.01f);
        }
    }
}
