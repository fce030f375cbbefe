/*
 * Checks how an object manager drives the objects that name it as their manager type. Each horse's
 * activate, link, update and destroy step adds a letter to one shared string, so the string shows
 * which steps ran and in what order. The scenario is cumulative: each part starts from the horses
 * and the manager state that the part before it left.
 */
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"
#include "game/framework/helpers/object_manager.h"

#include <gtest/gtest.h>

static std::string done;

class Stable : public ObjectManager
{
public:
    static void Describe(Class<Stable>& c);
};

class Horse : public PObject
{
public:
    static void Describe(Class<Horse>& c);
    bool stumbles = false;

protected:
    const ClassInfo* ManagerType() const override { return &ClassOf<Stable>(); }
    void ActivateObject() override { done += "a"; }
    void LinkObject() override { done += "l"; }
    void UpdateObject() override
    {
        if (stumbles)
            throw Error("a stone");
        done += "u";
    }
    void DestroyObject() override { done += "d"; }
};

DESCRIBE(Stable)
{
    c.Extends<ObjectManager>();
}
DESCRIBE(Horse)
{
    c.Extends<PObject>();
}

TEST(ObjectManagers, DriveTheirObjectsUntilOneFails)
{
    FrameLoop loop;
    World world;
    Log::Capture log;
    done.clear();
    auto& stable = world.NewObject("Stable").Add<Stable>();
    auto& first = world.NewObject("First").Add<Horse>();
    world.NewObject("Second").Add<Horse>();
    loop.Step(0.1);
    EXPECT_EQ(done, "") << "nothing happens before the manager begins";
    stable.Activate();
    // Both horses are activated before either is linked. A horse added later gets both steps at
    // once, which appends "al".
    EXPECT_EQ(done, "aall");
    auto& third = world.NewObject("Third").Add<Horse>();
    EXPECT_EQ(done, "aallal");

    done.clear();
    loop.Step(0.1);
    EXPECT_EQ(done, "uuu");
    third.GetObject().SetActive(false);
    first.GetObject().DestroyNow();
    done.clear();
    loop.Step(0.1);
    EXPECT_EQ(done, "u");

    third.GetObject().SetActive(true);
    // The throw comes before the "u" is written and takes the whole manager down, so the next
    // frame updates nobody.
    third.stumbles = true;
    loop.Step(0.1);
    EXPECT_TRUE(stable.IsSystemDown());
    EXPECT_TRUE(log.Has(Severity::Error, "a stone"));
    done.clear();
    loop.Step(0.1);
    EXPECT_EQ(done, "");
    stable.GetObject().DestroyNow();
    // The first horse was destroyed earlier, which leaves two to destroy.
    EXPECT_EQ(done, "dd");
}
