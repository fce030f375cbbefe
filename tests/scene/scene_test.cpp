/*
 * Runs object trees built from short JSON texts or template files through a world and checks what
 * their components do. A test component writes its hooks to a shared list, which the fixture
 * empties before each test, so the order of calls can be compared as a whole. Trees get their
 * hooks only once they are in the world, and frames pass only when a test steps the loop. Faults
 * in content or components are expected in the captured log, with the file and line or the path of
 * the object.
 */
#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/waits.h"
#include "engine/scene/bound_operation.h"
#include "engine/scene/palette.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

using Steps = std::vector<std::string>;

// Shared by the lamps of a test and still filled when the next test begins, hence the clearing in
// the fixture's constructor.
static Steps steps;

// Its hooks note the object's name and their own, and note it before they throw, so a failing hook
// still shows in the list. A power of 0 makes creation fail, and breaks makes each update fail.
class Lamp : public Component
{
public:
    static void Describe(Class<Lamp>& c);

    void Say(const char* what) { steps.push_back(GetObject().name + " " + what); }
    void OnCreate() override
    {
        Say("create");
        if (power == 0)
            throw Error("no power");
    }
    void OnEnable() override { Say("enable"); }
    void OnStart() override { Say("start"); }
    void OnUpdate() override
    {
        Say("update");
        if (breaks)
            throw Error("the bulb broke");
    }
    void OnDisable() override { Say("disable"); }
    void OnDestroy() override { Say("destroy"); }
    void UI_Dim(int by) { power -= by; }

    Task<> Flicker()
    {
        // Counts before it waits: the first count comes when the task is started, the next ones a
        // frame apart.
        for (;; co_await NextFrame())
            ++flickers;
    }

    Task<> FailLater()
    {
        co_await NextFrame();
        throw Error("the glass is cracked");
    }

    int power = 100;
    bool breaks = false;
    Ref<Lamp> next;
    Ref<SceneObject> bulb;
    BoundOperation click;
    int flickers = 0;
};

DESCRIBE(Lamp)
{
    c.Extends<Component>();
    // Only fields named here can be set from content. The count of flickers is left out and stays
    // a matter of the code.
    FIELDS(power, breaks, next, bulb, click);
    c.Operation("UI_Dim", &Lamp::UI_Dim);
}

class SceneTest : public testing::Test
{
protected:
    SceneTest() { steps.clear(); }
    ~SceneTest() override
    {
        // Runs while loop and world still exist, since members go only after this body. Trees that
        // a test never added to the world are ended here too.
        for (Ref<SceneObject>& tree : built)
            tree->DestroyNow();
    }
    Ref<SceneObject> Build(const char* json)
    {
        return built.emplace_back(Templates::Build(Json::Parse(json, "street.json", JsonStyle::Content), "street"));
    }

    std::vector<Ref<SceneObject>> built;

    FrameLoop loop;
    World world;
};

TEST_F(SceneTest, HooksRunInOrderAndOnlyWhileActive)
{
    Ref<SceneObject> street =
        Build(R"({"Lamp": {}, "children": {"a": {"Lamp": {}}, "b": {"Lamp": {}, "active": false}}})");
    // Building alone calls no hook; entering the world does.
    EXPECT_TRUE(steps.empty());
    world.AddRoot(street);
    // The whole tree is created before any of it is enabled. The inactive "b" gets neither call
    // until it is switched on further down.
    EXPECT_EQ(steps, (Steps{"street create", "a create", "street enable", "a enable"}));
    steps.clear();
    loop.Step(0);
    // Each start comes right before the component's own first update, not in a round of its own,
    // and it isn't repeated after switching off and on.
    EXPECT_EQ(steps, (Steps{"street start", "street update", "a start", "a update"}));
    steps.clear();
    street->SetActive(false);
    street->SetActive(true);
    loop.Step(0);
    EXPECT_EQ(steps, (Steps{"street disable", "a disable", "street enable", "a enable", "street update", "a update"}));
    steps.clear();
    street->FindChild("b")->SetActive(true);
    EXPECT_EQ(steps, (Steps{"b create", "b enable"}));
}

TEST_F(SceneTest, DestructionWaitsForTheEndOfTheFrame)
{
    // Paths in content count from the root of the file, not from the object that holds them: "b"
    // written in "a" finds its sibling.
    Ref<SceneObject> street = Build(R"({"children": {"a": {"Lamp": {"next": "b"}}, "b": {"Lamp": {"next": "a"}}}})");
    world.AddRoot(street);
    Ref<Lamp> a(street->FindChild("a")->Find<Lamp>());
    Ref<Lamp> b = a->next;
    steps.clear();
    a->GetObject().Destroy();
    // Asking twice must not destroy twice; the count of "a destroy" below stays at 1.
    a->GetObject().Destroy();
    EXPECT_TRUE(a);
    loop.Step(0);
    EXPECT_FALSE(a);
    EXPECT_EQ(std::count(steps.begin(), steps.end(), "a destroy"), 1);
    // A Ref turns false once its target is destroyed, but the fields behind it can still be read,
    // here and through b->next.
    EXPECT_EQ(a->power, 100);
    EXPECT_EQ(a->GetObject().name, "a");
    EXPECT_FALSE(b->next);
    EXPECT_EQ(b->next->power, 100);
}

TEST_F(SceneTest, AnErrorEndsOnlyThatUpdate)
{
    Log::Capture log;
    world.AddRoot(Build(R"({"children": {"a": {"Lamp": {"breaks": true}}, "b": {"Lamp": {}}}})"));
    loop.Step(0);
    loop.Step(0);
    // One error for each of the two frames: a component that throws is updated again in the next
    // frame, and its sibling misses nothing.
    EXPECT_EQ(log.Count(Severity::Error), 2);
    EXPECT_TRUE(log.Has(Severity::Error, "'street/a': the bulb broke"));
    EXPECT_EQ(std::count(steps.begin(), steps.end(), "b update"), 2);
}

TEST_F(SceneTest, TasksEndWithTheirComponent)
{
    SceneObject& object = world.NewObject("lamp");
    Lamp& lamp = object.Add<Lamp>();
    lamp.Run(lamp.Flicker());
    loop.Step(0);
    object.SetActive(false);
    loop.Step(0);
    // One count from Run and one from the first frame. The frame after switching off adds none.
    EXPECT_EQ(lamp.flickers, 2);
    lamp.Run(lamp.Flicker());
    loop.Step(0);
    EXPECT_EQ(lamp.flickers, 3); // its first step only
}

TEST_F(SceneTest, ErrorsNameTheObject)
{
    auto street = Build(R"({"children": {"corner": {"Lamp": {"power": 0}}}})");
    auto& lamp = street->FindChild("corner")->Need<Lamp>();
    Log::Capture log;
    // Captures nothing, so the running task doesn't depend on this lambda object.
    auto fail = []() -> Task<>
    {
        co_await NextFrame();
        throw Error("a wire is loose");
    };
    auto failAtOnce = []() -> Task<>
    {
        throw Error("no current");
        // Never reached, but it makes the lambda a coroutine. Without it the throw would leave the
        // call itself instead of ending up in a task.
        co_return;
    };
    // The log has to be capturing by now, as the lamp's OnCreate throws during this call.
    world.AddRoot(street);
    EXPECT_TRUE(log.Has(Severity::Error, "Unhandled error in OnCreate of 'street/corner': no power"));
    lamp.Run(fail());
    lamp.Run(failAtOnce());
    // Not handed to Run as the other two are, yet its error must name the object as well.
    lamp.FailLater().Forget();
    loop.Run(0.1);
    EXPECT_TRUE(log.Has(Severity::Error, "Unhandled error in a task of 'street/corner': a wire is loose"));
    EXPECT_TRUE(log.Has(Severity::Error, "Unhandled error in a task of 'street/corner': no current"));
    EXPECT_TRUE(log.Has(Severity::Error, "Unhandled error in a task of 'street/corner': the glass is cracked"));
    // The lamp whose OnCreate failed is still updated, so this can fail in turn.
    lamp.breaks = true;
    loop.Step(0.1);
    EXPECT_TRUE(log.Has(Severity::Error, "Unhandled error in an update of 'street/corner': the bulb broke"));
}

TEST_F(SceneTest, CopiesPointIntoThemselves)
{
    // "." is the root, so the child's next leads to the lamp at the top. One path serves both
    // kinds of reference: "a" gives bulb the object and next the Lamp on it.
    Ref<SceneObject> street = Build(
        R"({"Lamp": {"bulb": "a", "next": "a"}, "children": {"a": {"position": [1, 2, 3], "Lamp": {"next": "."}}}})");
    SceneObject& copy = Instantiate(*street);
    copy.Need<Lamp>().power = 5;
    // A copy of a copy: its references must lead to its own parts, not to those of the tree it
    // came from, and the changed power comes along. The last argument leaves it switched off.
    SceneObject& second = Instantiate(copy, nullptr, false);
    EXPECT_EQ(second.Need<Lamp>().power, 5);
    EXPECT_EQ(second.Need<Lamp>().bulb, second.FindChild("a"));
    EXPECT_EQ(second.FindChild("a")->Need<Lamp>().next, second.Find<Lamp>());
    EXPECT_EQ(second.FindChild("a")->Position(), glm::vec3(1, 2, 3));
    EXPECT_FALSE(second.IsActiveInTree());
}

TEST_F(SceneTest, OperationsBelongToTheNearestAbove)
{
    Ref<SceneObject> street = Build(R"({"Lamp": {}, "children": {"a": {"Lamp": {"click": ["UI_Dim", 30]}},
        "b": {"Lamp": {"click": {"call": "UI_Dim", "with": 7, "on": "."}}}}})");
    Lamp& a = street->FindChild("a")->Need<Lamp>();
    Lamp& b = street->FindChild("b")->Need<Lamp>();
    // Without "on", the search begins at the caller's own object, so "a" dims itself: 100 - 30 =
    // 70. The other names the root, which goes from 100 to 93.
    a.click.Call(a);
    b.click.Call(b);
    EXPECT_EQ(a.power, 70);
    EXPECT_EQ(street->Need<Lamp>().power, 93);
}

TEST_F(SceneTest, WrongContentIsNamedAndLeftOut)
{
    Log::Capture log;
    Ref<SceneObject> street =
        Build("{\"Lamp\": {\"next\": \"nowhere\",\n\"watt\": 3},\n\"Lantern\": {},\n\"children\": {\"a\": {\"use\": "
              "\"none\", \"title\": \"Bar\"}, \"b\": {\"Lamp\": {\"next\": \"a\"}}}}");
    EXPECT_TRUE(log.Has(Severity::Error, "street.json:1: there is no 'nowhere' below 'street'"));
    EXPECT_TRUE(log.Has(Severity::Error, "street.json:2: Lamp has no field 'watt'"));
    EXPECT_TRUE(
        log.Has(Severity::Error, "street.json:3: there is no component, and no setting of an object, named 'Lantern'"));
    EXPECT_TRUE(
        log.Has(Severity::Error, "street.json:4: " + Content::Find("templates/none.json") + ": there is no such file"));
    EXPECT_TRUE(log.Has(Severity::Error, "street.json:4: 'a' has no Lamp"));
    // Exactly the five above: the "title" given along with the template that isn't found brings no
    // message of its own.
    EXPECT_EQ(log.Count(Severity::Error), 5);
    EXPECT_TRUE(street->Find<Lamp>());
}

TEST_F(SceneTest, ABrokenThemeOnlyLacksItsColors)
{
    Content::SetFolder(testing::TempDir());
    // The stream is a temporary, so the file is written and closed before Load reads it. The text
    // is 13 characters long, which puts the error at column 14, just past its end.
    std::ofstream(testing::TempDir() + "theme.json") << "{ \"colors\": {";
    Log::Capture log;
    Palette::Load();
    EXPECT_TRUE(log.Has(Severity::Error, "theme.json:1:14: expected a member's name in quotes"));
    EXPECT_FALSE(Palette::Find("ink"));
    // Written as digits, a color needs no entry in the theme.
    EXPECT_TRUE(Palette::Find("#131826"));
    std::filesystem::remove(testing::TempDir() + "theme.json");
    Content::ResetFolder();
    // The palette outlives this test, so the ordinary colors are loaded again for those that
    // follow.
    Palette::Load();
}

TEST_F(SceneTest, PlacesFollowTheirParents)
{
    SceneObject& parent = world.NewObject("parent");
    parent.SetLocalPosition({10, 0, 0});
    parent.SetLocalRotation(FromEuler({0, 90, 0}));
    parent.SetLocalScale(glm::vec3(2));
    SceneObject& child = world.NewObject("child", &parent);
    child.SetLocalPosition({0, 0, 1});
    // The child's 1 along z is doubled by the parent's scale and turned onto x: 10 + 2 = 12.
    EXPECT_NEAR(child.Position().x, 12, 1e-5);
    // Leaving the parent keeps the place in the world, so the parent's scale of 2 passes into the
    // child's own.
    child.SetParent(nullptr);
    EXPECT_NEAR(child.Position().x, 12, 1e-5);
    EXPECT_NEAR(child.Local().scale.x, 2, 1e-5);
    child.LookAt({12, 0, 5});
    EXPECT_NEAR(child.Forward().z, 1, 1e-5);
    glm::vec3 euler = ToEuler(FromEuler({20, 130, -40}));
    EXPECT_NEAR(euler.x, 20, 1e-3);
    EXPECT_NEAR(euler.y, 130, 1e-3);
    EXPECT_NEAR(euler.z, -40, 1e-3);
}

class TemplateFiles : public SceneTest
{
protected:
    TemplateFiles() { Content::SetFolder(SOURCE_FOLDER "/tests/scene/content"); }
    ~TemplateFiles() override
    {
        // Templates are kept by name. Left in the cache, these would answer for files of the same
        // name in another folder.
        Templates::ClearCache();
        Content::ResetFolder();
    }
};

TEST_F(TemplateFiles, UseOverridesAndOffers)
{
    // The count runs on across tests, so only its growth says something about this one.
    int before = Templates::Problems();
    SceneObject& street = Instantiate("street");
    EXPECT_EQ(Templates::Problems(), before);
    Lamp& first = street.FindChild("First/Bulb")->Need<Lamp>();
    Lamp& second = street.FindChild("Second/Bulb")->Need<Lamp>();
    EXPECT_EQ(first.power, 40);  // the lamp's own
    EXPECT_EQ(second.power, 60); // through its offer
    EXPECT_EQ(second.next, street.FindChild("First")->FindInChildren<Lamp>());
    EXPECT_EQ(first.bulb, street.FindChild("First")); // a path in the used file
    EXPECT_FALSE(street.FindChild("Second/Shade"));
}

TEST_F(TemplateFiles, PathsLeadToPartsThatAreThere)
{
    Log::Capture log;
    // A path without "use" changes a part that must exist, with "use" it adds one that must not
    // exist yet, and null removes one. In the last four entries that doesn't hold; each is
    // reported with its line and changes nothing, so two children remain.
    SceneObject& street = Instantiate(*Build(R"({"use": "street", "children": {
        "First/Bulb": {"Lamp": {"power": 7}},
        "Second/Spare": {"use": "lamp"},
        "First/Shade": null,
        "First/Blub": {"Lamp": {"power": 8}},
        "Frist/Bulb": {"use": "lamp"},
        "Third": null,
        "Second": {"use": "lamp"}}})"));
    EXPECT_EQ(street.FindChild("First/Bulb")->Need<Lamp>().power, 7);
    EXPECT_EQ(street.FindChild("Second/Spare/Bulb")->Need<Lamp>().power, 40);
    EXPECT_FALSE(street.FindChild("First/Shade"));
    EXPECT_EQ(street.Children().size(), 2);
    EXPECT_EQ(street.FindChild("First")->Children().size(), 1);
    EXPECT_TRUE(log.Has(Severity::Error, "street.json:5: there is no 'First/Blub' below 'street'"));
    EXPECT_TRUE(log.Has(Severity::Error, "street.json:6: there is no 'Frist' below 'street'"));
    EXPECT_TRUE(log.Has(Severity::Error, "street.json:7: there is no 'Third' below 'street'"));
    EXPECT_TRUE(log.Has(Severity::Error, "street.json:8: there is a 'Second' already"));
    EXPECT_EQ(log.Count(Severity::Error), 4);
}

TEST_F(TemplateFiles, OffersLeadToFieldsThatAreThere)
{
    Log::Capture log;
    // Nothing is instantiated here: reading the template is enough to have its offers checked.
    Templates::Get("dark");
    EXPECT_TRUE(log.Has(Severity::Error, "dark.json:3: there is no 'Bulb' below 'dark'"));
    EXPECT_TRUE(log.Has(Severity::Error, "dark.json:4: Lamp has no field 'watt'"));
    EXPECT_TRUE(log.Has(Severity::Error, "dark.json:5: there is no component named 'Wing'"));
    EXPECT_TRUE(log.Has(Severity::Error, "dark.json:6: an offer leads to a field, such as 'Caption/Label.text'"));
    EXPECT_EQ(log.Count(Severity::Error), 4);
}

TEST_F(TemplateFiles, CodeGivesTheSameSettingsAsContent)
{
    Log::Capture log;
    SceneObject& lamp = Instantiate("lamp", {{"power", 70}, {"after", "Bulb"}, {"position", Json::Array{1, 2, 3}}});
    Lamp& bulb = lamp.FindChild("Bulb")->Need<Lamp>();
    EXPECT_EQ(bulb.power, 70);
    EXPECT_EQ(bulb.next, &bulb); // a path inside the copy
    EXPECT_EQ(lamp.Position(), glm::vec3(1, 2, 3));
    EXPECT_EQ(Instantiate("lamp").FindInChildren<Lamp>()->power, 40); // the template stays as it was

    // Copies a copy rather than the template, so the offers must have come along with the first
    // copy for "power" to reach both bulbs.
    SceneObject& street = Instantiate(Instantiate("street"), {{"power", 5}}, &lamp);
    EXPECT_EQ(street.Parent(), &lamp);
    EXPECT_EQ(street.FindChild("First/Bulb")->Need<Lamp>().power, 5); // through the offers of its parts
    EXPECT_EQ(street.FindChild("Second/Bulb")->Need<Lamp>().power, 5);
    // Checked before the wrong settings below, which write to the same log.
    EXPECT_EQ(log.Text(), "");

    // Two errors: an unknown name, and a text where a number belongs.
    Instantiate("lamp", {{"watt", 3}, {"power", "much"}});
    EXPECT_TRUE(log.Has(Severity::Error, "lamp: there is no component, and no setting of an object, named 'watt'"));
    EXPECT_EQ(log.Count(Severity::Error), 2);
}

TEST_F(TemplateFiles, ScenesReplaceOneAnotherAndKeptObjectsStay)
{
    Ref<SceneObject> kept(&world.NewObject("kept"));
    world.MakePersistent(*kept);
    Task<> load = world.LoadScene("corner");
    // The scene isn't there when the call returns; the loop has to run first.
    EXPECT_FALSE(load.IsDone());
    loop.Run(0.1);
    load.Result();
    Ref<SceneObject> lamp(world.FindObject("Lamp"));
    ASSERT_TRUE(lamp);
    // The same scene once more: it is built anew, so the lamp of the first load must be gone.
    load = world.LoadScene("corner");
    loop.Run(0.1);
    EXPECT_FALSE(lamp);
    EXPECT_TRUE(kept);
    // The kept object is alive but not counted among the roots.
    EXPECT_EQ(world.Roots().size(), 1u);
    EXPECT_EQ(world.SceneName(), "corner");
}
