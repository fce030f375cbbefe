/*
 * Steps a loop by exact times and compares where tweens have brought an object, and which
 * completions were called, in which order. Start sets a tween going and each step moves it on by
 * scaled time. The numbers are chosen so that values halfway can be worked out by hand. Sequences,
 * restarts from within a callback, killed tweens and failing ones are covered as well.
 */
#include "engine/core/log.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/time.h"
#include "engine/scene/tween.h"
#include "engine/scene/world.h"

#include <gtest/gtest.h>

class TweenTest : public testing::Test
{
protected:
    // The text is captured by value, since the callback runs long after the argument is gone.
    Callback<void()> Say(std::string text)
    {
        return [this, text] { said.push_back(text); };
    }
    glm::vec3 Place() const { return card.Local().position; }

    FrameLoop loop;
    World world;
    SceneObject& card = world.NewObject("card");
    std::vector<std::string> said;
};

TEST_F(TweenTest, TakesTheValueWhenTheDelayIsOver)
{
    Tween tween = Tweens::LocalPosition(card, {10, 0, 0}, 1).SetDelay(0.5f).OnComplete(Say("done")).Start();
    // Moved during the delay, so the way begins at 2: a quarter of the 8 that remain gives 4.
    card.SetLocalPosition({2, 0, 0});
    loop.Step(0.5);
    EXPECT_EQ(Place().x, 2);
    loop.Step(0.25);
    EXPECT_FLOAT_EQ(Place().x, 4);
    Time::SetScale(0);
    loop.Step(5);
    EXPECT_FLOAT_EQ(Place().x, 4);
    Time::SetScale(2);
    // At double speed this is 0.75 s, just what was left of the one second.
    loop.Step(0.375);
    EXPECT_EQ(Place().x, 10);
    EXPECT_EQ(said.size(), 1u);
    EXPECT_FALSE(tween.IsRunning());
}

TEST_F(TweenTest, WithoutDurationTheEndIsThereAtOnceAndCompletionAFrameLater)
{
    Tween tween = Tweens::Scale(card, glm::vec3(3), 0).OnComplete(Say("done")).Start();
    Tween empty = Tween::Sequence().OnComplete(Say("empty")).Start();
    EXPECT_EQ(card.Local().scale, glm::vec3(3));
    EXPECT_TRUE(tween.IsRunning());
    EXPECT_TRUE(said.empty());
    // Even a frame of no length brings the completion, but not Start itself, so code after Start
    // still runs before it.
    loop.Step(0);
    EXPECT_EQ(said, (std::vector<std::string>{"done", "empty"}));
}

TEST_F(TweenTest, KilledOrWithoutItsObjectItEndsQuietly)
{
    Log::Capture log;
    Tween killed = Tweens::LocalPosition(card, {10, 0, 0}, 1).OnComplete(Say("killed")).Start();
    loop.Step(0.5);
    killed.Kill();
    SceneObject& other = world.NewObject("other");
    Tween orphan = Tweens::Angles(other, {0, 90, 0}, 1).OnComplete(Say("orphan")).Start();
    other.DestroyNow();
    loop.Step(2);
    EXPECT_EQ(Place().x, 5);
    EXPECT_FALSE(orphan.IsRunning());
    EXPECT_TRUE(said.empty());
    EXPECT_EQ(log.Text(), "");
    // A killed tween can start again, and takes the present value as its beginning: from 5 halfway
    // to 10 is 7.5.
    killed.Start();
    loop.Step(0.5);
    EXPECT_EQ(Place().x, 7.5);
}

TEST_F(TweenTest, WhatASequenceBeginsWithMayEndIt)
{
    Tween sequence = Tween::Sequence();
    // Both calls at 0 fall in the same moment; killing the sequence in the first must still stop
    // the second.
    sequence.CallAt(0, [&] { sequence.Kill(); }).CallAt(0, Say("after its end")).CallAt(1, Say("later")).Start();
    loop.Step(2);
    EXPECT_TRUE(said.empty());
}

TEST_F(TweenTest, AnglesGoTheShorterWayRound)
{
    card.SetLocalRotation(FromEuler({0, 170, 0}));
    Tweens::LocalAngles(card, {0, -170, 0}, 1).Start();
    loop.Step(0.25);
    // From 170 to -170 it is 20 degrees by way of 180, so a quarter of the time gives 175.
    EXPECT_NEAR(ToEuler(card.Local().rotation).y, 175, 1e-3);
    loop.Step(1);
    EXPECT_NEAR(ToEuler(card.Local().rotation).y, -170, 1e-3);
}

TEST_F(TweenTest, EaseAndCurveShapeTheWay)
{
    Tween tween = Tweens::LocalPosition(card, {100, 0, 0}, 1).SetEase(Easing::InQuad).Start();
    loop.Step(0.5);
    EXPECT_EQ(Place().x, 25);
    loop.Step(0.5);
    tween.SetEase(Curve({{0, 0}, {0.5f, 1}, {1, 0}}));
    // The first run ended at 100. Without going back, the second would have no way left to shape.
    card.SetLocalPosition({0, 0, 0});
    tween.Start();
    loop.Step(0.5);
    EXPECT_EQ(Place().x, 100);
    loop.Step(1);
    EXPECT_EQ(Place().x, 0); // it ends where the curve ends
}

// However long the frames are, children reach their end before their sequence does, and a loop keeps its rhythm.
TEST_F(TweenTest, SequencesPlayTheSameInFramesOfAnyLength)
{
    // Many frames, a few, and a single one that holds everything.
    for (double frame : {0.01, 0.4, 10.0})
    {
        said.clear();
        card.SetLocalPosition({0, 0, 0});
        float atEnd = 0;
        Tween inner = Tween::Sequence().CallAt(0.2f, Say("inner"));
        Tween move = Tweens::LocalPosition(card, {1, 0, 0}, 0.7f).OnComplete(Say("moved"));
        // Move (0.3 + 0.7) and inner (0.8 + 0.2) both end at 1, the moment of "last", which must
        // still come after them. The calls are added out of order on purpose: their times decide.
        Tween sequence = Tween::Sequence()
                             .CallAt(1, Say("last"))
                             .CallAt(0.3f, [&] { move.Start(); })
                             .CallAt(0.8f, [&] { inner.Start(); })
                             .OnComplete([&] { atEnd = Place().x; })
                             .Start();
        for (double time = 0; time < 1.5; time += frame)
            loop.Step(frame);
        EXPECT_EQ(said, (std::vector<std::string>{"moved", "inner", "last"})) << frame;
        EXPECT_EQ(atEnd, 1) << frame;
    }
}

TEST_F(TweenTest, LoopsKeepTheirRhythm)
{
    int rounds = 0, idle = 0;
    Tween sequence = Tween::Sequence();
    // Starts itself again every 0.5 s. The steps add up to 10.6 s, which holds 21 rounds, most of
    // them within the one long step.
    sequence.CallAt(0.5f, [&, s = &sequence] { ++rounds, s->Start(); }).Start();
    Tween empty = Tween::Sequence();
    empty.CallAt(0, [&, e = &empty] { ++idle, e->Start(); }).Start();
    loop.Step(0.3);
    loop.Step(0.3);
    loop.Step(10);
    EXPECT_EQ(rounds, 21);
    EXPECT_EQ(idle, 3); // once a frame: it has no length
}

struct Dimmer : Component
{
    void OnFieldsChanged() override { ++changes; }
    float light = 2;
    int changes = 0;
};

TEST_F(TweenTest, PlainFieldsAndWorldPlacesMoveToo)
{
    // Belongs to no object: a tween on a field needs only the component, and tells it of the
    // change once in a frame.
    auto dimmer = New<Dimmer>();
    Tweens::To(*dimmer, &Dimmer::light, 4, 1).Start();
    SceneObject& child = world.NewObject("child", &card);
    card.SetLocalPosition({10, 0, 0});
    // The target is a place in the world. The child starts at 10 there and is at 5 halfway, which
    // is -5 from its parent.
    Tweens::Position(child, {0, 0, 0}, 1).Start();
    loop.Step(0.5);
    EXPECT_EQ(dimmer->light, 3);
    EXPECT_EQ(dimmer->changes, 1);
    EXPECT_EQ(child.Local().position.x, -5);
}

TEST_F(TweenTest, AnErrorEndsOnlyThatTween)
{
    Log::Capture log;
    auto get = [](SceneObject&) { return 0.0f; };
    auto set = [](SceneObject&, float) { throw Error("stuck"); };
    Tweens::To(card, get, set, 1, 1).Start();
    Tweens::LocalPosition(card, {1, 0, 0}, 0.5f).OnComplete([] { throw Error("no"); }).Start();
    loop.Step(0.25);
    loop.Step(0.25);
    loop.Step(0.25);
    EXPECT_EQ(Place().x, 1);
    // One from the setter, whose tween isn't tried again in the later steps, and one from the
    // completion, which comes after the card has arrived.
    EXPECT_EQ(log.Count(Severity::Error), 2);
}
