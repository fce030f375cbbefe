/*
 * Loads a scene of invented people, clicks for more of them, and judges the crowd by its meshes:
 * enough different shapes of chest, head and hat, and hands in a colour that the head has too.
 */
#include "engine/core/log.h"
#include "engine/draw/mesh.h"
#include "engine/draw/model.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"

#include <gtest/gtest.h>
#include <set>

TEST(CharacterGeneratorTest, InventedPeopleDifferAndNobodyHasHandsOfAnotherSkin)
{
    FrameLoop loop;
    World world;
    Log::Capture log;
    world.LoadSceneFile("tests/scenes/looks.json").Forget();
    loop.Run(0.1);
    const SceneObject& people = *world.FindObject("People");
    EXPECT_EQ(people.Children().size(), 7u);
    for (int i = 0; i < 23; ++i)
        world.FindObject("More")->Need<Button>().Click();
    EXPECT_EQ(people.Children().size(), 30u);

    std::map<std::string, std::set<size_t>> looks; // how many corners each part has
    for (const auto& person : people.Children())
    {
        auto mesh = [&](const std::string& part) { return person->FindChild(part)->Need<Model>().GetMesh(); };
        for (const char* part : {"Body/Chest", "Body/Chest/Head", "Body/Chest/Head/Hat"})
            if (const Mesh* shape = mesh(part))
                looks[part].insert(shape->vertices.size());
        const glm::vec3 hands = person->FindChild("Body/Chest/LeftArm/Forearm")->Need<Model>().paints[3];
        // Corners store their colours as bytes, so the paint is rounded to whole steps before it
        // is compared: 0.5 becomes 128.
        EXPECT_TRUE(std::ranges::any_of(mesh("Body/Chest/Head")->vertices, [&](const MeshVertex& corner)
                                        { return corner.color == glm::u8vec3(glm::round(hands * 255.0f)); }));
    }
    for (const auto& [part, kinds] : looks)
        EXPECT_GT(kinds.size(), 3u) << part;
    // A part that nobody had would be missing from the map, and the loop above would pass over it
    // in silence.
    EXPECT_EQ(looks.size(), 3u);
    EXPECT_EQ(log.Text(Severity::Warning), "");
}
