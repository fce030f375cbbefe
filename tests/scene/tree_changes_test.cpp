/*
 * Counts how often components hear of changes in the tree below them. Three listeners sit at
 * different heights, and after each change the middle one must have heard exactly one more, or
 * none where nothing below it changed.
 */
#include "engine/core/class_info.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"

#include <gtest/gtest.h>

class TreeListener : public Component
{
public:
    static void Describe(Class<TreeListener>& c);

    // Returning true ends the report here, so listeners further up don't hear of it.
    bool OnTreeChanged() override
    {
        ++changes;
        return isEnough;
    }

    int changes = 0;
    bool isEnough = false;
};

DESCRIBE(TreeListener)
{
    c.Extends<Component>();
}

TEST(TreeChangesTest, ComponentsAboveHearOfThem)
{
    FrameLoop loop;
    World world;
    SceneObject& top = world.NewObject("top");
    SceneObject& middle = world.NewObject("middle", &top);
    Ref<SceneObject> first(&world.NewObject("first", &middle));
    SceneObject& second = world.NewObject("second", &middle);
    TreeListener& above = top.Add<TreeListener>();
    TreeListener& nearer = middle.Add<TreeListener>();
    TreeListener& own = first->Add<TreeListener>();

    // Building the tree may have been heard already, so counting starts from here.
    int expected = nearer.changes;
    auto expectOneMore = [&](const char* what) { EXPECT_EQ(nearer.changes, ++expected) << what; };
    first->SetActive(false);
    expectOneMore("switched off");
    first->SetActive(false);
    EXPECT_EQ(nearer.changes, expected);
    second.SetSiblingIndex(0);
    expectOneMore("moved among its siblings");
    second.SetParent(&top);
    expectOneMore("gone");
    // It hangs below "top" by now, so "middle" hears nothing of it.
    second.Add<TreeListener>();
    EXPECT_EQ(nearer.changes, expected);

    int heardAbove = above.changes, heardItself = own.changes;
    nearer.isEnough = true;
    first->DestroyNow();
    expectOneMore("destroyed");
    EXPECT_EQ(above.changes, heardAbove);
    // The destroyed object's own listener isn't told either.
    EXPECT_EQ(own.changes, heardItself);
}
