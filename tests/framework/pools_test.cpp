/*
 * Checks the two kinds of pool: the recycler, which copies scene objects, and the object pool,
 * which hands out items from a maker function or from a template described in a component's field.
 * The scene tests follow the copies through the names, order and active state of a parent's
 * children, while the last test records the pool's callbacks. Items are taken, returned, destroyed
 * behind the pool's back and finally reset, because a pool has to keep its count and its store
 * right through all of these.
 */
#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"
#include "game/framework/helpers/object_pool.h"
#include "game/framework/helpers/scene_object_recycler.h"
#include "tests/framework/make_object.h"

#include <gtest/gtest.h>

class StatusIcon : public Component
{
public:
    static void Describe(Class<StatusIcon>& c);
};
DESCRIBE(StatusIcon)
{
    c.Extends<Component>();
}

class StatusRow : public Component
{
public:
    static void Describe(Class<StatusRow>& c);
    ComponentPoolConstructor<StatusIcon> icons;
};
DESCRIBE(StatusRow)
{
    c.Extends<Component>();
    FIELDS(icons);
}

class Pools : public testing::Test
{
protected:
    // Writes the children in sibling order, with a plus for active and a minus for inactive, so
    // one comparison covers number, order and state.
    static std::string ChildrenOf(const SceneObject& parent)
    {
        std::string names;
        for (const Ref<SceneObject>& child : parent.Children())
            names += child->name + (child->IsActive() ? "+ " : "- ");
        return names;
    }

    FrameLoop loop;
    World world;
};

TEST_F(Pools, ARecyclerHandsItsCopiesOutAgain)
{
    SceneObject& list = world.NewObject("List");
    SceneObject& card = world.NewObject("Card", &list);
    card.SetActive(false);
    SceneObjectRecycler pool(&card, list);

    Ref<SceneObject> first = pool.GetNew(), second = pool.GetNew();
    // The leading "Card-" is the inactive source card, which stays in the list beside its copies.
    EXPECT_EQ(ChildrenOf(list), "Card- Card+ Card+ ");
    pool.Release(*first);
    pool.Release(*first);
    EXPECT_EQ(ChildrenOf(list), "Card- Card- Card+ ");
    EXPECT_EQ(pool.GetNew(), first);
    EXPECT_EQ(list.Children().back(), first) << "a list stands in the order in which it asks for them";
    EXPECT_NE(pool.GetNew(), first) << "released twice, but stored once";

    pool.ReleaseAll();
    EXPECT_EQ(ChildrenOf(list), "Card- Card- Card- Card- ");
    // A copy destroyed while it is out must not be stored again by the next ReleaseAll.
    pool.GetNew()->DestroyNow();
    pool.ReleaseAll();
    EXPECT_EQ(pool.GetNew(), first);

    pool.Release(*first);
    first->DestroyNow();
    // A copy destroyed while it is stored still uses up one request: that call returns an empty
    // reference, and the one after it gets the next copy.
    EXPECT_FALSE(pool.GetNew()) << "its turn is lost";
    EXPECT_EQ(pool.GetNew(), second);
}

TEST_F(Pools, CopiesGoToAPlaceInTheWorldAndAreCleanedUpThere)
{
    SceneObject& gun = world.NewObject("Gun");
    SceneObject& street = world.NewObject("Street");
    street.SetLocalPosition({10, 0, 0});
    SceneObjectRecycler shells(New<SceneObject>("Shell"), gun);
    Ref<SceneObject> shell = shells.GetNew({1, 2, 3}, glm::quat(1, 0, 0, 0), street);
    EXPECT_EQ(shell->Parent(), &street);
    // The place is given in world space: under a street at x = 10, the copy still ends up at x =
    // 1.
    EXPECT_EQ(shell->Position(), glm::vec3(1, 2, 3));
    shells.GetNew();
    shells.CleanUp();
    loop.Step(0.1);
    EXPECT_EQ(ChildrenOf(gun) + ChildrenOf(street), "");
    // Cleaning up removes copies under either parent but leaves the recycler usable.
    EXPECT_TRUE(shells.GetNew());
}

TEST_F(Pools, APoolOfComponentsKeepsItsLimitAndItsPlace)
{
    SceneObject& row = MakeObject(R"({
        "StatusRow": { "icons": { "template": "Icon", "parent": ".", "poolSizeLimit": 2,
                                  "persistentLastSiblings": ["Clock", "Name"] } },
        "children": { "Icon": { "StatusIcon": {}, "active": false }, "Clock": {}, "Name": {} } })");
    // The parent "." is the row itself. The template icon stands among the children but does not
    // count towards the limit of 2.
    ObjectPool<StatusIcon> pool = row.Need<StatusRow>().icons.CreatePool();

    Ref<StatusIcon> first = pool.GetNextItem(), second = pool.GetNextItem();
    // New icons are slotted in before Clock and Name, which have to stay last.
    EXPECT_EQ(ChildrenOf(row), "Icon- Icon+ Icon+ Clock+ Name+ ");
    {
        Log::Capture log;
        EXPECT_FALSE(pool.GetNextItem());
        EXPECT_TRUE(log.Has(Severity::Error, "The pool has reached the maximum size of 2"));
    }
    EXPECT_TRUE(pool.ReturnItem(*first));
    // The result tells whether the item was out, so a second return is refused.
    EXPECT_FALSE(pool.ReturnItem(*first));
    EXPECT_EQ(ChildrenOf(row), "Icon- Icon- Icon+ Clock+ Name+ ");
    EXPECT_EQ(pool.GetNextItem(), first);

    second->GetObject().DestroyNow();
    Ref<StatusIcon> third = pool.GetNextItem();
    EXPECT_TRUE(third) << "somebody destroyed an icon, so there is room for one";
    EXPECT_EQ(pool.AliveObjects().size(), 2u);

    pool.ResetPool();
    EXPECT_TRUE(pool.AliveObjects().empty());
    EXPECT_FALSE(first->GetObject().IsActive());
    pool.GetNextItem();
    // With true, the reset destroys the pool's icons as well as taking them back, and only the
    // template and the two fixed siblings remain.
    pool.ResetPool(true);
    loop.Step(0.1);
    EXPECT_EQ(ChildrenOf(row), "Icon- Clock+ Name+ ");
}

TEST(ObjectPools, TellEachChangeOnce)
{
    struct Shell : Object
    {
    };
    std::string told;
    auto tell = [&](char what) { return [&told, what](Shell&) { told += what; }; };
    // The callbacks mark taking, returning and destroying, in that order. The -1 sets no limit
    // that these two items run into.
    ObjectPool<Shell> pool([] { return New<Shell>(); }, -1, tell('+'), tell('-'), tell('x'));
    Ref<Shell> first = pool.GetNextItem();
    pool.GetNextItem();
    pool.ReturnItem(*first);
    pool.ReturnItem(*first);
    EXPECT_EQ(told, "++-");
    pool.ResetPool(true);
    // One shell was still out, so the reset adds a single "-" for it and then an "x" for each of
    // the two shells.
    EXPECT_EQ(told, "++--xx");

    std::vector<const Shell*> disabled;
    ObjectPool<Shell> row([] { return New<Shell>(); }, -1, {}, [&](Shell& shell) { disabled.push_back(&shell); });
    Ref<Shell> left = row.GetNextItem(), right = row.GetNextItem();
    row.ResetPool();
    // The reset takes items back from the newest to the oldest. The left shell is therefore stored
    // last, and as the last one stored it is handed out first, so a refilled row keeps its order.
    EXPECT_EQ(disabled, (std::vector<const Shell*>{right.Get(), left.Get()}));
    EXPECT_EQ(row.GetNextItem(), left);

    ObjectPool<Shell> broken([] { return Ref<Shell>(); });
    // A maker that yields nothing raises an error, unlike a reached limit, which logs and returns
    // an empty reference.
    EXPECT_THROW(broken.GetNextItem(), InvalidOperationError);
}
