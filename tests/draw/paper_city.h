/*
 * Builds a fixed scene into a WorldView: meshes for ground and houses, lights, and glowing
 * pictures and letters in the view's painter. The constructor sets the lens first, because the
 * lamp halos are drawn with it, then adds the streets and the blocks, and paints the signs last
 * from a list that the houses filled. Houses face -z, towards the camera, and blocks are counted
 * along +x and -z. The view points to meshes that the city owns, so it must not be used after the
 * city is gone.
 */
#pragma once

#include "engine/draw/shapes.h"
#include "engine/draw/view.h"
#include "engine/text/text_layout.h"

#include <cmath>
#include <deque>
#include <map>
#include <random>

// A few blocks of a paper city at dusk: streets, grey card houses, and houses with light and life in front of them.
class PaperCity
{
public:
    // A step is 4.6 + 1.7 = 6.3 units. Block 0 therefore runs from 1.7 to 6.3, with road 0 before
    // it from 0 to 1.7.
    static constexpr float block = 4.6f;
    static constexpr float road = 1.7f;
    static constexpr float step = block + road;

    PaperCity()
    {
        // The background has the colour of the fog, so what fades into the distance leaves no edge
        // against it.
        view.place.background = glm::vec4(view.fog.color, 1);
        view.fog.vignette = 0.75f;
        LookFromAbove(16 / 9.0f);
        AddStreets();
        for (int x = -1; x <= 3; x++)
        {
            for (int z = -1; z <= 3; z++)
                AddBlock(x, z);
        }
        for (const auto& [middle, text] : signs)
            AddSign(middle, text);
    }

    // As the game's camera sees it: from above, with the corner of the blocks to the front.
    void LookFromAbove(float aspect, float size = 8.165f, glm::vec2 middle = {10.1f, -10.1f})
    {
        // The tilt is applied first and the turn about the vertical second; the other way round
        // the horizon would lean. With 35.26 and 45 degrees, forward is about (-0.58, -0.58,
        // 0.58), so the three axes are shortened alike. The camera stands 50 units back, near (39,
        // 29, -39) by default, and as the lens is orthographic this distance does not change how
        // large things look. The second part of middle is a world z.
        glm::quat turn = glm::angleAxis(glm::radians(-45.0f), glm::vec3(0, 1, 0)) *
                         glm::angleAxis(glm::radians(35.26f), glm::vec3(1, 0, 0));
        glm::vec3 forward = turn * glm::vec3(0, 0, 1);
        view.lens = Lens::Orthographic(glm::vec3(middle.x, 0, middle.y) - forward * 50.0f, turn, size, aspect, 1, 120);
    }

    WorldView view;

    static glm::vec3 Color(int rgb) { return glm::vec3((rgb >> 16) & 255, (rgb >> 8) & 255, rgb & 255) / 255.0f; }

private:
    using Kind = Shape::Kind;

    struct House
    {
        int color;
        float height;
        int awning; // 0: not owned, a blank of folded card
        const char* sign;
    };

    // Joins the shapes into one new mesh and places it, turned by degrees about the vertical axis.
    // The view keeps a pointer to the mesh, which stays valid because a deque does not move its
    // elements when it grows at the end; a vector would. Shapes added later through the returned
    // reference therefore show up too.
    Mesh& Add(const std::vector<Shape>& shapes, glm::vec3 at, float turn = 0)
    {
        Mesh& mesh = meshes.emplace_back();
        for (const Shape& shape : shapes)
            AddShape(mesh, shape);
        glm::mat4 place(glm::mat4_cast(glm::angleAxis(glm::radians(turn), glm::vec3(0, 1, 0))));
        place[3] = {at, 1};
        view.meshes.push_back({.mesh = &mesh, .transform = place});
        return mesh;
    }

    void AddStreets()
    {
        Mesh& ground =
            Add({{.kind = Kind::Plane, .at = {10, -0.02f, -10}, .size = {70, 1, 70}, .color = Color(0x1A2038)}}, {});
        // Six roads enclose the five blocks in each direction. The line of road 0 lies at 0.85,
        // half of its width, and is raised a little so that it does not flicker against the
        // ground.
        for (int i = -1; i <= 4; i++)
        {
            float middle = float(i) * step + road / 2;
            glm::vec3 x[] = {{-6, 0.005f, -middle}, {26, 0.005f, -middle}};
            glm::vec3 z[] = {{middle, 0.005f, 6}, {middle, 0.005f, -26}};
            AddBand(ground, x, {.width = 0.06f, .color = Color(0x73663F), .dash = 0.5f, .gap = 0.6f});
            AddBand(ground, z, {.width = 0.06f, .color = Color(0x73663F), .dash = 0.5f, .gap = 0.6f});
        }
        // The bands went into the ground's own mesh, so the last entry is still the ground. This
        // has to happen before the next Add().
        view.meshes.back().castsShadow = false;
    }

    void AddBlock(int x, int z)
    {
        glm::vec3 middle(road + float(x) * step + block / 2, 0, -(road + float(z) * step + block / 2));
        // The lower slab is 0.24 wider and 0.02 flatter, which leaves a kerb of 0.12 on each side.
        // What stands on the block starts at the upper slab's height, 0.07.
        Add({{.size = {block + 0.24f, 0.05f, block + 0.24f}, .color = Color(0x232B42)},
             {.size = {block, 0.07f, block}, .color = Color(0x363F58)}},
            middle);
        static const std::map<std::pair<int, int>, House> houses = {{{0, 0}, {0x3C5580, 3.6f, 0x3C5580, ""}},
                                                                    {{0, 1}, {0xA9503C, 3.0f, 0x2F7F7B, "LAUNDRY"}},
                                                                    {{1, 1}, {0x2F7F7B, 3.9f, 0xE2703A, "CASINO"}},
                                                                    {{0, 2}, {0xC48B2C, 2.5f, 0xC8435A, "PASTA"}},
                                                                    {{1, 2}, {0x6E4468, 2.9f, 0x3C5580, "THEATRE"}},
                                                                    {{1, 0}, {0, 4.4f, 0, ""}},
                                                                    {{2, 0}, {0, 3.2f, 0, ""}},
                                                                    {{2, 1}, {0, 2.7f, 0, ""}},
                                                                    {{2, 2}, {0, 3.4f, 0, ""}}};
        auto found = houses.find({x, z});
        // Blocks outside the table get a height from 2.2 to 4.19. The fixed seed makes every city
        // the same: the first number is 337897, its remainder by 200 is 97, and the height 3.17.
        // Each such block takes one number, so another entry in the table or another order of
        // blocks changes the heights that follow.
        House house = found != houses.end() ? found->second : House{0, 2.2f + float(random() % 200) / 100, 0, ""};
        glm::vec3 at = middle + glm::vec3(-0.025f, 0.07f, 0.25f);
        if (!house.awning)
            return AddCardHouse(at, house.height);
        AddHouse(at, house);
        glm::vec3 kerb = middle + glm::vec3(0, 0.07f, -block / 2 + 0.35f);
        AddLamp(kerb + glm::vec3(-2.05f, 0, 0));
        AddPerson(kerb + glm::vec3(-0.2f, 0, 0.05f), 30, 0x131826, 0x3A3F55);
        AddPerson(kerb + glm::vec3(1.0f, 0, 0), -40, 0x4A2E36, 0x6E5A3A);
        // Blank houses have already returned, so this gives a car to the blocks (0, 1) and (1, 2).
        // The -0.07 sets it down from the pavement to the road.
        if (x + z == 1 || x + z == 3)
            AddCar(kerb + glm::vec3(0.8f, -0.07f, -0.85f), 90, 0x7E2436);
    }

    static constexpr float width = 3.45f;
    static constexpr float depth = 3.1f;

    // Turned to the front and to the right side of a house.
    static void OnBothWalls(std::vector<Shape>& shapes, Shape shape, float away)
    {
        // The camera sees just the -z and +x walls, so the others stay bare. The shape is a copy:
        // after the front is stored it is moved, turned and narrowed from 3.45 to 3.1 for the
        // side, where its x offset is dropped. A small distance away from the wall keeps both
        // surfaces from fighting for the same depth.
        shape.at.z = -depth / 2 - away;
        shapes.push_back(shape);
        shape.at = {width / 2 + away, shape.at.y, 0};
        shape.turn.y = -90;
        shape.size.x *= depth / width;
        shapes.push_back(shape);
    }

    void AddCardHouse(glm::vec3 at, float height)
    {
        glm::vec3 card = Color(0x9A9384), line = Color(0x5F5A4C);
        std::vector<Shape> shapes = {
            {.size = {width, height, depth}, .color = card},
            {.at = {0, height, 0}, .size = {width * 0.4f, 0.12f, depth * 0.4f}, .color = card * 0.9f}};
        OnBothWalls(shapes, {.kind = Kind::Pencil, .size = {width, height, 0}, .color = line, .line = 0.02f, .dash = 0},
                    0.005f);
        // One row per whole unit of height: 4.4 gives 4 rows, drawn from 0.1 to 4.1.
        int rows = std::max(1, int(height));
        OnBothWalls(shapes,
                    {.kind = Kind::Pencil,
                     .at = {0, 0.1f, 0},
                     .size = {width, float(rows), 0},
                     .color = line,
                     .columns = 4,
                     .rows = rows,
                     .line = 0.028f,
                     .dash = 0.13f},
                    0.005f);
        Add(shapes, at);
    }

    void AddHouse(glm::vec3 at, const House& house)
    {
        glm::vec3 wall = Color(house.color), cream = Color(0xF3E6C8), window = Color(0xFFD27A);
        int rows = std::max(1, int(house.height - 1));
        std::vector<Shape> shapes = {
            {.size = {width, house.height, depth}, .color = wall},
            {.at = {0, 0.95f, 0}, .size = {width + 0.16f, 0.1f, depth + 0.16f}, .color = glm::mix(wall, cream, 0.45f)},
            {.at = {0, house.height, 0},
             .size = {width - 0.1f, 0.14f, depth - 0.1f},
             .color = glm::mix(wall, cream, 0.3f)},
            {.at = {-0.6f, house.height + 0.14f, 0.5f}, .size = {0.9f, 0.45f, 0.8f}, .color = wall * 0.8f},
            {.kind = Kind::Wall,
             .at = {0, 0.12f, -depth / 2 - 0.01f},
             .size = {width, 0.7f, 0},
             .color = window,
             .glow = 1,
             .columns = 3,
             .gap = 0.2f},
            {.kind = Kind::Awning,
             .at = {0, 0.58f, -depth / 2},
             .size = {width, 0.34f, 0.42f},
             .color = cream,
             .second = Color(house.awning),
             .columns = 8}};
        // Windows start above the band over the shop and end 0.05 below the roof. A height of 3.6
        // gives int(2.6) = 2 rows. The colour serves as seed, so houses of different colours can
        // light different windows and yet look the same in each run.
        OnBothWalls(shapes,
                    {.kind = Kind::Wall,
                     .at = {0, 1.1f, 0},
                     .size = {width, house.height - 1.15f, 0},
                     .color = window,
                     .glow = 1,
                     .columns = 4,
                     .rows = rows,
                     .gap = 0.48f,
                     .lit = 0.62f,
                     .seed = house.color},
                    0.01f);
        Add(shapes, at);
        // The middle of the windowed wall, 0.08 in front of it and so clear of the windows at
        // 0.01. Painting waits until the blocks are done, which puts the signs after the lamp
        // halos in the painter's order.
        signs.emplace_back(at + glm::vec3(0, 1.1f + (house.height - 1.15f) / 2, -depth / 2 - 0.08f), house.sign);
        view.lights.push_back(
            {.position = at + glm::vec3(0, 0.3f, -depth / 2 - 0.5f), .radius = 2.8f, .strength = 0.9f});
    }

    // Neon letters on a wall: a canvas that stands in the world.
    void AddSign(glm::vec3 middle, const char* text)
    {
        TextLayout layout;
        layout.Set(
            text,
            {.font = Fonts::Load("heading"), .size = 0.5f, .color = {255, 233, 176, 255}, .align = TextAlign::Center});
        // The box is centred on the origin, so the transform can put its middle on the wall. The
        // transform does not scale, which makes the text size of 0.5 a size in world units.
        layout.Arrange({-2, -0.25f}, {4, 0.5f});
        glm::mat4 place(1);
        place[3] = {middle, 1};
        view.painter.SetTransform(place);
        for (const TextMesh& mesh : layout.Info().meshes)
            view.painter.Draw(mesh, {.outline = 0.7f, .outlineColor = {0.886f, 0.44f, 0.227f, 1}});
        // Puts the identity back, or whatever is painted next would be shifted to this sign.
        view.painter.SetTransform(glm::mat4(1));
    }

    void AddLamp(glm::vec3 at)
    {
        Add({{.kind = Kind::Cylinder, .size = {0.07f, 1.15f, 0.07f}, .color = Color(0x131826), .sides = 6},
             {.kind = Kind::Sphere,
              .at = {0, 1.1f, 0},
              .size = glm::vec3(0.2f),
              .color = Color(0xFFE7A8),
              .glow = 1,
              .sides = 8}},
            at);
        // The light sits low, 0.2 above the pavement, so that its radius of 2 reaches the ground
        // and the people. The halo belongs to the bulb and is centred on it at 1.2.
        view.lights.push_back({.position = at + glm::vec3(0, 0.2f, 0), .radius = 2, .strength = 1.4f});
        view.painter.Draw({.position = at + glm::vec3(0, 1.2f, 0),
                           .size = glm::vec2(0.9f),
                           .color = {1, 0.75f, 0.4f, 0.8f},
                           .additive = 1},
                          *halo, view.lens);
    }

    void AddPerson(glm::vec3 at, float turn, int coat, int hat)
    {
        glm::vec3 skin = Color(0xE2B48C);
        // Sizes and places are relative to the feet. Each of the eight parts becomes its own mesh
        // with the same place and turn, so they still fit together. The hat band is slightly wider
        // than the crown, 0.178 against 0.17, or it would vanish inside.
        std::vector<Shape> parts = {
            {.at = {-0.045f, 0, 0}, .size = {0.06f, 0.18f, 0.07f}, .color = Color(0x131826)},
            {.at = {0.045f, 0, 0}, .size = {0.06f, 0.18f, 0.07f}, .color = Color(0x131826)},
            {.at = {0, 0.16f, 0}, .size = {0.24f, 0.32f, 0.15f}, .color = Color(coat), .cut = 0.04f, .taper = 0.2f},
            {.kind = Kind::Wall,
             .at = {0, 0.3f, -0.07f},
             .size = {0.06f, 0.16f, 0},
             .turn = {12, 0, 0},
             .color = Color(0xF3E6C8)},
            {.kind = Kind::Sphere, .at = {0, 0.47f, 0}, .size = {0.16f, 0.17f, 0.16f}, .color = skin, .sides = 8},
            {.kind = Kind::Cylinder,
             .at = {0, 0.59f, 0},
             .size = {0.28f, 0.025f, 0.28f},
             .color = Color(hat),
             .sides = 10},
            {.kind = Kind::Cylinder,
             .at = {0, 0.61f, 0},
             .size = {0.17f, 0.1f, 0.17f},
             .color = Color(hat),
             .taper = 0.15f,
             .sides = 10},
            {.kind = Kind::Cylinder,
             .at = {0, 0.612f, 0},
             .size = {0.178f, 0.025f, 0.178f},
             .color = Color(0xC9A052),
             .sides = 10}};
        for (const Shape& part : parts) // each part moves by itself in the game
            Add({part}, at, turn);
    }

    void AddCar(glm::vec3 at, float turn, int color)
    {
        glm::vec3 paint = Color(color);
        // The car points to -z before it is turned and has wheels on its +x side alone. A turn of
        // 90 brings that side to -z, where the camera sees it; a turn of -90 would show the side
        // without wheels.
        Add({{.at = {0, 0.1f, 0}, .size = {0.46f, 0.2f, 0.95f}, .color = paint, .cut = 0.06f},
             {.at = {0, 0.3f, 0.05f},
              .size = {0.38f, 0.19f, 0.46f},
              .color = glm::mix(paint, Color(0xF3E6C8), 0.25f),
              .taper = 0.15f},
             {.kind = Kind::Wall,
              .at = {0, 0.16f, -0.485f},
              .size = {0.4f, 0.07f, 0},
              .color = Color(0xFFE7A8),
              .glow = 1,
              .columns = 2,
              .gap = 0.6f},
             {.kind = Kind::Cylinder,
              .at = {0.23f, 0.09f, -0.28f},
              .size = {0.18f, 0.06f, 0.18f},
              .turn = {0, 0, 90},
              .color = Color(0x131826)},
             {.kind = Kind::Cylinder,
              .at = {0.23f, 0.09f, 0.28f},
              .size = {0.18f, 0.06f, 0.18f},
              .turn = {0, 0, 90},
              .color = Color(0x131826)}},
            at, turn);
        // Turned like the car, so the light falls in front of the headlamps: with 90 degrees it
        // lies one unit towards -x.
        glm::vec3 ahead = glm::angleAxis(glm::radians(turn), glm::vec3(0, 1, 0)) * glm::vec3(0, 0.1f, -1.0f);
        view.lights.push_back({.position = at + ahead, .radius = 0.9f, .strength = 0.8f});
    }

    static PictureRef Halo()
    {
        Pixels pixels({64, 64});
        for (int y = 0; y < 64; y++)
        {
            for (int x = 0; x < 64; x++)
            {
                // Falls from the centre, between pixels 31 and 32, to 0 at a distance of 32, and
                // is squared for a soft rim. Pixel (31, 31) gets an alpha of 243, (47, 31) gets 67
                // and the border 0, so no square edge shows. The colour stays white even where
                // alpha is 0, which avoids a dark fringe when the picture is scaled.
                float left = std::max(0.0f, 1 - std::hypot(float(x) - 31.5f, float(y) - 31.5f) / 32);
                std::fill_n(pixels.At(x, y), 3, 255);
                pixels.At(x, y)[3] = std::uint8_t(left * left * 255);
            }
        }
        return MakePicture("halo", std::move(pixels));
    }

    std::deque<Mesh> meshes; // stay where they are
    std::vector<std::pair<glm::vec3, const char*>> signs;
    std::minstd_rand random{7};
    PictureRef halo = Halo();
};
