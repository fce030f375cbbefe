#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/layers.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"

#include <gtest/gtest.h>

// Says farewell in its OnDestroy, and then does what the test wants.
class Mourner : public Component
{
public:
    static void Describe(Class<Mourner>& c);
    void OnDestroy() override
    {
        destroyed += GetObject().name;
        if (last)
            last();
    }
    std::function<void()> last;
    static inline std::string destroyed;
};

DESCRIBE(Mourner)
{
    c.Extends<Component>();
}

// A parent "p" with the children "a", "b" and "c".
class FamilyTest : public testing::Test
{
protected:
    FamilyTest()
    {
        Mourner::destroyed.clear();
        parent = &Add("p", nullptr);
        for (const char* name : {"a", "b", "c"})
            Add(name, parent.Get());
    }
    SceneObject& Add(const char* name, SceneObject* above)
    {
        SceneObject& object = world.NewObject(name, above);
        object.Add<Mourner>();
        return object;
    }
    SceneObject& Child(const char* name) const { return *parent->FindChild(name); }
    std::string Names(const ObjectList& objects) const
    {
        std::string names;
        for (const Ref<SceneObject>& object : objects)
            names += object->name;
        return names;
    }

    FrameLoop loop;
    World world;
    Log::Capture log;
    Ref<SceneObject> parent;
};

TEST_F(FamilyTest, NobodyLeavesInItsOwnOnDestroy)
{
    SceneObject& a = Child("a");
    a.Need<Mourner>().last = [&] { a.SetParent(nullptr); };
    Child("b").Need<Mourner>().last = [&] { a.DestroyNow(); };
    parent->DestroyNow();
    EXPECT_EQ(Mourner::destroyed, "pabc");
    EXPECT_TRUE(log.Has(Severity::Error, "'p/a' is destroyed and can't move"));
    EXPECT_TRUE(world.Roots().empty());
}

TEST_F(FamilyTest, AParentMaySaveItsChildren)
{
    Ref<SceneObject> b(&Child("b"));
    parent->Need<Mourner>().last = [&] { b->SetParent(nullptr); };
    parent->DestroyNow();
    EXPECT_EQ(Mourner::destroyed, "pac");
    EXPECT_TRUE(b->IsActiveInTree());
    EXPECT_EQ(Names(world.Roots()), "b");
}

TEST_F(FamilyTest, TheDestroyedStayOutsideOfTheWorld)
{
    SceneObject& other = Add("o", nullptr);
    parent->DestroyNow();
    EXPECT_THROW(parent->SetParent(nullptr), InvalidOperationError);
    EXPECT_THROW(parent->SetParent(&other), InvalidOperationError);
    EXPECT_THROW(other.SetParent(parent.Raw()), InvalidOperationError);
    parent->SetActive(false);
    parent->SetActive(true);
    EXPECT_FALSE(parent->IsActiveInTree());
    EXPECT_EQ(Names(world.Roots()), "o");
    world.Clear();
    EXPECT_EQ(Mourner::destroyed, "pabco");
}

TEST_F(FamilyTest, TheRestKeepsItsOrderWhoeverGoes)
{
    Random random(7);
    std::string expected = "abc";
    for (int step = 0; step < 2000; ++step)
    {
        if (expected.size() < 3 || (expected.size() < 60 && random.Int(0, 2) == 0))
        {
            const char name[] = {char('A' + random.Int(0, 26)), 0};
            world.NewObject(name, parent.Get());
            expected += name;
        }
        const int from = random.Int(0, int(expected.size())), to = random.Int(0, int(expected.size()));
        const char moved = expected[from];
        parent->Children()[from]->SetSiblingIndex(to);
        expected.erase(from, 1);
        expected.insert(to, 1, moved);
        if (random.Int(0, 2) == 0)
        {
            parent->Children()[from]->DestroyNow();
            expected.erase(from, 1);
        }
        ASSERT_EQ(Names(parent->Children()), expected) << step;
    }
}

TEST_F(FamilyTest, ChildrenAreOnTheirParentsLayerUnlessTheyHaveOne)
{
    const int ui = Layers::Number("UI"), building = Layers::Number("Building");
    Ref<SceneObject> menu = Templates::Build(
        Json::Parse(R"({ "children": { "Text": { "children": { "Icon": {} } }, "House": { "layer": "Building" } } })",
                    "menu.json", JsonStyle::Content),
        "menu");
    parent->SetLayer(ui);
    SceneObject& made = Instantiate(*menu, parent.Get());
    EXPECT_EQ(made.FindChild("Text/Icon")->Layer(), ui);
    EXPECT_EQ(made.FindChild("House")->Layer(), building);
    made.SetLayerRecursive(0);
    EXPECT_EQ(made.FindChild("Text/Icon")->Layer(), 0);
    EXPECT_EQ(made.FindChild("House")->Layer(), 0);
    EXPECT_EQ(parent->Layer(), ui);

    EXPECT_THROW(Layers::Number("Bilding"), KeyNotFoundError);
    Templates::Build(Json::Parse("{ \"layer\": \"Bilding\" }", "house.json", JsonStyle::Content), "house");
    EXPECT_TRUE(log.Has(Severity::Error, "house.json:1: There is no layer 'Bilding' among those of LayerSettings"));
}
