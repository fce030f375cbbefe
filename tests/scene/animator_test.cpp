/*
 * Plays animations from short pieces of JSON and steps the frame loop by hand, so that each value
 * can be worked out from the time that has passed. Play builds a controller and gives it to the
 * animator of a sign that has a tube as its child. The animator writes the fields of NeonSign by
 * name and calls its operations for the events of a clip, and the sign counts what reaches it. The
 * tests then set parameters, step on and compare the current state and the fields.
 */
#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/animator.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"

#include <gtest/gtest.h>

class NeonSign : public Component
{
public:
    static void Describe(Class<NeonSign>& c);
    // Counts how often the fields were changed from outside. A count that stands still shows that
    // an ended animation has stopped writing.
    void OnFieldsChanged() override { ++changes; }
    void Buzz(int volume) { buzzes.push_back(volume); }
    void ClipFinished() { ++finished; }

    float glow = 0.5f;
    glm::vec4 color{1};
    std::string text = "BAR";
    int changes = 0;
    int finished = 0;
    std::vector<int> buzzes;
};

// Only what is described here can be found by the names in the JSON. The counters are left out, as
// no animation is meant to touch them.
DESCRIBE(NeonSign)
{
    c.Extends<Component>();
    FIELDS(glow, color, text);
    c.Operation("Buzz", &NeonSign::Buzz);
    c.Operation("ClipFinished", &NeonSign::ClipFinished);
}

class AnimatorTest : public testing::Test
{
protected:
    // Three different numbers show that a key for position.x leaves y and z alone.
    AnimatorTest() { tube.SetLocalPosition({1, 2, 3}); }

    Animator& Play(const char* json)
    {
        // No such file is read; the name serves to mark places in error messages, such as
        // "sign.json:3".
        Json parsed = Json::Parse(json, "sign.json", JsonStyle::Content);
        animator.SetController(AnimationController::Build(parsed, "sign"));
        return animator;
    }
    std::string State(int layer = 0) { return animator.CurrentState(layer).state->name; }

    // Members are made in this order and destroyed in the reverse one: the world needs a loop, the
    // objects need the world, and the components need their object.
    FrameLoop loop;
    World world;
    SceneObject& object = world.NewObject("sign");
    SceneObject& tube = world.NewObject("tube", &object);
    NeonSign& sign = object.Add<NeonSign>();
    Animator& animator = object.Add<Animator>();
};

TEST_F(AnimatorTest, KeysMoveValuesOfEveryKind)
{
    // A key is a time, a value and sometimes a curve that leads to it. Numbers, colours and
    // rotations glide from key to key, while texts and switches jump when their key is reached.
    Play(R"({ "clips": { "On": { "length": 2, "keys": {
                "NeonSign.glow": [[0, 0], [1, 1], [2, 0, "InQuad"]],
                "NeonSign.color": [[0, "#FF0000"], [1, "#00FF00"]],
                "NeonSign.text": [[0, "OPEN"], [1.5, "CLOSED"]],
                "tube/Object.position.x": [[0, 0], [2, 4]],
                "tube/Object.rotation": [[0, 0], [1, [0, 540, 0]]],
                "tube/Object.scale": [[0, 1], [1, 3]],
                "tube/Object.active": [[0, true], [1, false]] } } },
              "states": { "On": {} } })");
    // At 0.5 the numbers are half way to their second key, and x, which needs 2 seconds for its 4,
    // is at 1. The rotation is at 270 of its 540 degrees, so the tube faces -x. Had it taken the
    // shortest way, a full turn would have been lost.
    loop.Step(0.5);
    EXPECT_EQ(sign.glow, 0.5f);
    EXPECT_EQ(sign.color, glm::vec4(0.5f, 0.5f, 0, 1));
    EXPECT_EQ(sign.text, "OPEN");
    EXPECT_EQ(tube.Local().position, glm::vec3(1, 2, 3));
    EXPECT_NEAR(tube.Forward().z, 0, 1e-5);
    EXPECT_NEAR(tube.Forward().x, -1, 1e-5);
    EXPECT_EQ(tube.Local().scale, glm::vec3(2));
    EXPECT_TRUE(tube.IsActive());
    // At 1.5 the glow is half way from 1 to 0. InQuad makes a quarter of the way of that, which
    // leaves 0.75. The text changes at this very moment.
    loop.Step(1);
    EXPECT_EQ(sign.glow, 0.75f);
    EXPECT_EQ(sign.text, "CLOSED");
    EXPECT_FALSE(tube.IsActive());

    // This leads to 2.5, past the length of 2, so the clip writes its last values and is over.
    loop.Step(1);
    int changes = sign.changes;
    sign.glow = 7; // it is over: what others write now stays
    loop.Run(1);
    EXPECT_EQ(sign.glow, 7);
    EXPECT_EQ(sign.changes, changes);
}

// The first state is where it begins. A state plays the clip of its own name if there is one.
// Empty rules wait for the end of the clip, a list of conditions must hold as a whole, and what
// stands under "any" may interrupt whichever state is current.
static const char* door = R"({
    "parameters": { "Open": false, "Level": 1, "Speed": 0.0, "Knock": "trigger" },
    "clips": { "Opening": { "length": 0.5, "keys": { "NeonSign.glow": [[0, 0], [0.5, 1]] } },
               "Shaking": { "length": 0.25, "events": [{ "at": 0.1, "call": ["Buzz", 3] }] } },
    "states": { "Closed": { "to": { "Opening": "Open" } },
                "Opening": { "to": { "Open": {} } },
                "Open": { "tag": "Free", "to": { "Closed": ["!Open", "Level < 3"] } },
                "Shaking": { "to": { "Closed": {} } } },
    "any": { "Shaking": "Knock" } })";

TEST_F(AnimatorTest, ConditionsLeadFromStateToState)
{
    Play(door);
    EXPECT_EQ(State(), "Closed");
    // A state without a clip counts as finished from the start.
    EXPECT_EQ(animator.CurrentState().NormalizedTime(), 1);
    animator.SetBool("Open", true);
    // Evaluate follows the rules without letting time pass, so Opening begins at 0 and the next
    // quarter of a second is half of its clip.
    animator.Evaluate();
    EXPECT_EQ(State(), "Opening");
    loop.Step(0.25);
    EXPECT_EQ(animator.CurrentState().NormalizedTime(), 0.5f);
    EXPECT_EQ(sign.glow, 0.5f);
    // The clip ends at 0.5 and the time is now 0.75, so the rule without conditions has led on to
    // Open.
    loop.Step(0.5);
    EXPECT_TRUE(animator.CurrentState().Is(AnimationHash("Open")));
    EXPECT_TRUE(animator.CurrentState().HasTag("Free"));
    EXPECT_EQ(sign.glow, 0.5f); // as before it was animated

    // !Open holds now, but 3 < 3 doesn't, and one of the two is not enough. With 2 both hold.
    animator.SetInt("Level", 3);
    animator.SetBool("Open", false);
    loop.Step(0.1);
    EXPECT_EQ(State(), "Open");
    animator.SetInt("Level", 2);
    loop.Step(0.1);
    EXPECT_EQ(State(), "Closed");
}

TEST_F(AnimatorTest, TriggersAreUsedUpAndLongFramesMissNothing)
{
    Play(door);
    animator.SetTrigger("Knock");
    // The event at 0.1 is passed here, which gives the first Buzz. The trigger is back at 0, or
    // the state would begin again in each frame.
    loop.Step(0.2);
    EXPECT_EQ(State(), "Shaking");
    EXPECT_EQ(animator.Get("Knock"), 0);
    // "any" may lead from Shaking into Shaking. The clip starts over, so after another 0.2 seconds
    // it is still running; without that it would have ended at 0.25.
    animator.SetTrigger("Knock"); // begins again
    loop.Step(0.2);
    EXPECT_EQ(State(), "Shaking");
    animator.SetBool("Open", true);
    // One step has to go through the end of Shaking, Closed and the whole of Opening, and must not
    // stop at one state per frame.
    loop.Step(10);
    EXPECT_EQ(State(), "Open");
    // One Buzz for each time the clip began, and none twice in the long step.
    EXPECT_EQ(sign.buzzes, (std::vector<int>{3, 3}));
}

TEST_F(AnimatorTest, StatesGoOverIntoOneAnother)
{
    Play(R"({ "parameters": { "Go": "trigger" },
              "clips": { "Dark": { "length": 1, "keys": { "NeonSign.glow": [[0, 0]] } },
                         "Bright": { "length": 1, "keys": { "NeonSign.glow": [[0, 8]], "NeonSign.color.a": [[0, 0]],
                                                            "tube/Object.rotation": [[0, [0, 90, 0]]] } } },
              "states": { "Dark": { "to": { "Bright": { "when": "Go", "blend": 0.4 } } }, "Bright": {} } })");
    animator.SetTrigger("Go");
    // A quarter of the blend of 0.4 is done, so the glow is 2 of 8. Dark has no keys for the alpha
    // and the rotation, so these start from the values they had before: 1 goes to 0.75, and 0 to
    // 22.5 of 90 degrees. Until the blend ends, Dark remains the current state and Bright the
    // next.
    loop.Step(0.1);
    EXPECT_EQ(State(), "Dark");
    EXPECT_TRUE(animator.NextState().Is("Bright"));
    EXPECT_FLOAT_EQ(sign.glow, 2);
    EXPECT_EQ(sign.color, glm::vec4(1, 1, 1, 0.75f));
    EXPECT_NEAR(ToEuler(tube.Local().rotation).y, 22.5f, 1e-3);
    // The blend is over after 0.4. The time of Bright counts from the start of the blend, not from
    // its end, hence 0.5.
    loop.Step(0.4);
    EXPECT_EQ(State(), "Bright");
    EXPECT_FALSE(animator.IsInTransition());
    EXPECT_EQ(sign.glow, 8);
    EXPECT_NEAR(animator.CurrentState().time, 0.5, 1e-6);
}

TEST_F(AnimatorTest, EventsComeRoundInLoops)
{
    Play(R"({ "clips": { "Loop": { "length": 0.5, "loop": true, "events": [{ "at": 0, "call": ["Buzz", 1] },
                                                                         { "at": 0.45, "call": "ClipFinished" }] } },
              "states": { "Loop": {} } })");
    // 0.44 lies just before the event at 0.45, and the next step of 0.02 just behind it.
    loop.Step(0.44);
    EXPECT_EQ(sign.finished, 0);
    loop.Step(0.02);
    EXPECT_EQ(sign.finished, 1);
    // The time is now 1.46. ClipFinished came at 0.45, 0.95 and 1.45, Buzz at 0, 0.5 and 1. The
    // normalised time keeps counting through the rounds, so it is beyond 2.
    loop.Run(1);
    EXPECT_EQ(sign.finished, 3);
    EXPECT_EQ(sign.buzzes.size(), 3u);
    EXPECT_GT(animator.CurrentState().NormalizedTime(), 2);
}

// Rules wait for what the end of a clip calls. A tenth of a second at 1.3 times its speed ends a rounding error early.
TEST_F(AnimatorTest, EventsAtTheEndAreNeverMissed)
{
    // The event at 9 lies far behind the end of either clip and must be called at the end instead.
    // Small frames, one about as long as a clip and one that jumps over all of it are tried, since
    // each reaches the end differently.
    for (float length : {0.1f, 0.3f})
        for (float speed : {1.0f, 1.3f})
            for (double frame : {1.0 / 60, 0.1, 5.0})
            {
                sign.finished = 0;
                Play(Format(R"({ "clips": { "A": { "length": {0}, "events": [{ "at": 9, "call": "ClipFinished" }] } },
                                 "states": { "A": { "speed": {1}, "to": { "B": {} } }, "B": {} } })",
                            length, speed)
                         .c_str());
                // Half a second is enough for the slowest case, 0.3 seconds at speed 1, to reach
                // B.
                for (double time = 0; time < 0.5; time += frame)
                    loop.Step(frame);
                EXPECT_EQ(State(), "B");
                // Once means neither lost when the state is left nor called again in the following
                // frame.
                EXPECT_EQ(sign.finished, 1) << length << " " << speed << " " << frame;
            }
}

TEST_F(AnimatorTest, UpperLayersDecideAndCanBePlayedFromAnywhere)
{
    Play(R"({ "clips": { "Walk": { "length": 1, "keys": { "NeonSign.glow": [[0, 0], [1, 1]] } },
                         "Guard": { "length": 2, "keys": { "NeonSign.glow": [[0, 10], [2, 30]] } } },
              "states": { "Walk": {} },
              "layers": { "7": { "states": { "Nothing": {}, "Guard": {} } } } })");
    loop.Step(0.5);
    EXPECT_EQ(sign.glow, 0.5f);
    // The last number is a share of the clip and not seconds: half of 2 seconds is 1, where the
    // glow is 20. Half a second would give 15.
    animator.Play("Guard", 7, 0.5f);
    // A step of 0 writes the values without moving the time.
    loop.Step(0);
    EXPECT_EQ(sign.glow, 20);
    EXPECT_EQ(State(0), "Walk");
    // A state without a clip writes nothing, so the layer below shows through again, still at the
    // time it had.
    animator.Play("Nothing", 7);
    loop.Step(0);
    EXPECT_EQ(sign.glow, 0.5f);
}

TEST_F(AnimatorTest, DisabledItPausesSwitchedOffItBeginsAgain)
{
    Play(door).SetBool("Open", true);
    loop.Step(0.25);
    // A disabled animator keeps its state and its time. The second that passes would otherwise
    // have ended Opening, which takes 0.5.
    animator.SetEnabled(false);
    loop.Step(1);
    animator.SetEnabled(true);
    EXPECT_EQ(State(), "Opening");
    // With speed 0 it stays enabled, but its time stands still at 0.25.
    animator.speed = 0;
    loop.Step(1);
    EXPECT_EQ(animator.CurrentState().time, 0.25);
    animator.speed = 1;

    // Switching the object off is more than a pause: the state and the parameters go back to the
    // beginning.
    object.SetActive(false);
    EXPECT_EQ(State(), "Closed");
    EXPECT_EQ(animator.Get("Open"), 0);
    // What is set while the object is off must survive its return; the reset happens on the way
    // out and not on the way in.
    animator.SetBool("Open", true); // for when it comes back
    object.SetActive(true);
    loop.Step(0.1);
    EXPECT_EQ(State(), "Opening");
    // Rebind also gives the animated fields the values they had before the animation.
    animator.Rebind();
    EXPECT_EQ(State(), "Closed");
    EXPECT_EQ(sign.glow, 0.5f);
}

TEST_F(AnimatorTest, AnotherControllerTakesOver)
{
    Play(door).SetBool("Open", true);
    loop.Step(0.4);
    // The first controller is replaced in the middle of its clip, when the glow is at 0.8.
    Play(R"({ "clips": { "Rest": { "length": 1, "keys": { "NeonSign.glow": [[0, 3], [1, 4]] } } },
              "states": { "Rest": { "to": { "End": {} } }, "End": {} } })");
    EXPECT_EQ(State(), "Rest");
    loop.Step(1.5);
    // End has no keys, so the field returns to its own value. 0.5 shows that this is the one from
    // before the first animation and not the 0.8 at which the second took over.
    EXPECT_EQ(sign.glow, 0.5f);
    // An animator without a controller must still allow steps and questions. It counts as finished
    // and knows no parameters.
    animator.SetController(nullptr);
    loop.Step(1);
    EXPECT_EQ(animator.CurrentState().NormalizedTime(), 1);
    EXPECT_EQ(animator.ParameterType("Open"), AnimationParameterType::Missing);
}

// An event may end the animation it comes from.
class Demolition : public Component
{
public:
    static void Describe(Class<Demolition>& c);
    // This destroys the animator, too, while it is still calling the events of its clip.
    void TearDown() { GetObject().DestroyNow(); }
    void Replace() { GetObject().Need<Animator>().SetController(nullptr); }
};

DESCRIBE(Demolition)
{
    c.Extends<Component>();
    c.Operation("TearDown", &Demolition::TearDown);
    c.Operation("Replace", &Demolition::Replace);
}

TEST_F(AnimatorTest, EventsMayEndTheAnimation)
{
    Log::Capture log;
    object.Add<Demolition>();
    // The references of the fixture dangle once the object is destroyed, so only this Ref may be
    // asked about it afterwards.
    Ref<SceneObject> kept(&object);
    // Three events fall on the same moment. The first takes the controller away, the second
    // destroys the object, and the third would call the sign that was destroyed with it.
    const char* bomb = R"({ "clips": { "Tick": { "length": 1, "loop": true, "keys": { "NeonSign.glow": [[0, 1]] },
                "events": [{ "at": 0.5, "call": "Replace" }, { "at": 0.5, "call": "TearDown" },
                           { "at": 0.5, "call": "ClipFinished" }] } }, "states": { "Tick": {} } })";
    Play(bomb);
    loop.Step(0.6);
    EXPECT_FALSE(kept);
    // A further step shows that the loop no longer calls the destroyed animator.
    loop.Step(0.6);
    EXPECT_EQ(log.Text(), "");
}

TEST_F(AnimatorTest, WrongContentIsNamedAndLeftOut)
{
    Log::Capture log;
    // The line breaks are set so that the mistakes fall on known lines, which the messages have to
    // name.
    Play("{ \"parameters\": { \"Open\": false },\n\"clips\": { \"A\": { \"keys\": {\n\"NeonSign.watt\": [[0, 1]],\n"
         "\"NeonSign.glow\": [[0, \"much\"],\n[1]],\n\"none/NeonSign.glow\": [[0, 1]] } } },\n\"states\": { \"A\": { "
         "\"to\": {\n\"B\": \"Open\",\n\"A\": [\"Shut\"], \"D\": true },\n\"clip\": \"C\" }, \"D\": {} } }");
    EXPECT_TRUE(log.Has(Severity::Error, "sign.json:3: there is no component 'NeonSign' with a field 'watt'"));
    EXPECT_TRUE(log.Has(Severity::Error, "sign.json:4: expected a number, found 'much'"));
    EXPECT_TRUE(log.Has(Severity::Error, "sign.json:5: expected a key"));
    EXPECT_TRUE(log.Has(Severity::Error, "sign.json:8: there is no state 'B'"));
    EXPECT_TRUE(log.Has(Severity::Error, "sign.json:9: 'Shut' is no condition on a parameter"));
    EXPECT_TRUE(log.Has(Severity::Error, "sign.json:10: there is no clip 'C'"));
    EXPECT_TRUE(log.Has(Severity::Error, "sign.json:9: '' is no condition on a parameter"));
    // The exact number shows that one mistake doesn't cause further errors.
    EXPECT_EQ(log.Count(Severity::Error), 7);
    // A missing object is only a warning, because it depends on where the controller is played and
    // not on its content.
    EXPECT_TRUE(log.Has(Severity::Warning, "'sign' has no 'none/NeonSign.glow' that 'sign' could animate"));
    animator.SetBool("Shut", true);
    EXPECT_TRUE(log.Has(Severity::Warning, "has no parameter Shut"));
}

TEST_F(AnimatorTest, CopiesOfATemplateMoveByThemselves)
{
    // The folder is changed only for the loading and then set back, since it is shared by
    // everything that reads content.
    Content::SetFolder(SOURCE_FOLDER "/tests/scene/content");
    SceneObject& first = Instantiate("door");
    // The second door is copied from the first and not from the file. Both share one controller,
    // but each must keep parameters and a state of its own.
    SceneObject& second = Instantiate(first);
    // The doors must go on working after the templates they came from are gone from the cache.
    Templates::ClearCache();
    Content::ResetFolder();

    EXPECT_EQ(first.Need<Animator>().Controller(), second.Need<Animator>().Controller());
    second.Need<Animator>().SetBool("Open", true);
    loop.Run(1);
    EXPECT_NEAR(first.FindChild("Wing")->Forward().z, 1, 1e-5);
    EXPECT_NEAR(second.FindChild("Wing")->Forward().x, 1, 1e-5);

    Log::Capture log;
    // The template is built in spite of the missing controller. The error names both the place
    // that asks for it and the path that was tried.
    Templates::Build(Json::Parse(R"({ "Animator": { "controller": "gate" } })", "a.json"), "a")->DestroyNow();
    EXPECT_TRUE(
        log.Has(Severity::Error, "a.json:1: " + Content::Find("animations/gate.json") + ": there is no such file"));
}

TEST_F(AnimatorTest, WhereNobodyLooksDecorationsKeepTheirStatesAndEvents)
{
    constexpr const char* blinking = R"({ "decorative": true,
              "parameters": { "Greet": "trigger" },
              "clips": { "On": { "length": 1, "loop": true, "keys": { "NeonSign.glow": [[0, 0], [1, 1]] } },
                         "Greet": { "length": 1, "keys": { "NeonSign.glow": [[0, 5], [1, 6]] },
                                    "events": [{ "at": 0.5, "call": ["Buzz", 3] }] } },
              "states": { "On": {}, "Greet": { "tag": "Busy", "to": { "On": {} } } },
              "any": { "Greet": "Greet" } })";
    Play(blinking);
    loop.Step(0.5);
    EXPECT_EQ(sign.glow, 0.5f);

    Animator::SetSeen(false);
    // Unseen, a decoration writes no values: the glow stays where the last seen frame left it.
    loop.Run(5);
    EXPECT_EQ(sign.glow, 0.5f);
    // Triggers, states and events go on while nobody looks, because the game may depend on them.
    // Greet runs to its end and calls Buzz once.
    animator.SetTrigger("Greet");
    loop.Step(0.25);
    EXPECT_TRUE(animator.CurrentState().HasTag("Busy"));
    loop.Run(1);
    EXPECT_EQ(State(), "On");
    EXPECT_EQ(sign.buzzes, std::vector{3});
    EXPECT_EQ(sign.glow, 0.5f);
    Animator::SetSeen(true);
    // The values are caught up on as soon as somebody looks, without a step. Greet took 1 of the
    // 1.25 seconds, so On is about 0.25 into its clip.
    EXPECT_NEAR(sign.glow, 0.25f, 0.05) << "somebody looks again";
    Animator::SetSeen(false);

    // Without "decorative" the values are written even if nobody looks.
    Play(R"({ "clips": { "On": { "keys": { "NeonSign.glow": [[0, 0], [1, 1]] } } }, "states": { "On": {} } })");
    loop.Step(0.5);
    Animator::SetSeen(true);
    EXPECT_EQ(sign.glow, 0.5f) << "others may be waited for";
}

TEST_F(AnimatorTest, DecorationsThatSomebodySeesAgainMaySwitchOthersOn)
{
    Play(R"({ "decorative": true,
              "clips": { "On": { "length": 1, "keys": { "tube/Object.active": [[0, false], [0.5, true]] } } },
              "states": { "On": {} } })");
    // Play writes the values of the first moment at once, without a step, so the tube is off
    // already.
    EXPECT_FALSE(tube.IsActive());
    // The catching up switches the tube on and with it these fifty animators, while the animators
    // are being gone through. So many newcomers may make a list grow in the middle of that walk,
    // and the sign after them must still be reached.
    for (int i = 0; i < 50; ++i)
        world.NewObject("spark", &tube).Add<Animator>();
    world.NewObject("the next sign").Add<Animator>();
    Animator::SetSeen(false);
    // The key at 0.5 is long past, but unseen it is not written, so the tube stays off until
    // somebody looks.
    loop.Run(2);
    EXPECT_FALSE(tube.IsActive());
    Animator::SetSeen(true);
    EXPECT_TRUE(tube.IsActive());
}
