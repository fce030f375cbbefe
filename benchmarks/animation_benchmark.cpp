/*
 * Measures what a sixtieth of a second costs the frame loop in two worlds: one with a hundred
 * figures of twelve joints under an animation controller, the other with a thousand moving tweens.
 * Both worlds are built before the timed loop, so that FrameLoop::Step alone is counted. The
 * figures share one controller, and the argument of the benchmark becomes the parameter that lets
 * them stand or walk.
 */
#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/animator.h"
#include "engine/scene/tween.h"
#include "engine/scene/world.h"

#include <benchmark/benchmark.h>

// A figure of twelve joints that walks, and stands still when told to.
static std::shared_ptr<const AnimationController> Walker()
{
    Json keys = Json::NewObject();
    // The part before the slash is the name of a child. The objects made below each figure are
    // therefore called 0 to 11 as well; under other names the keys would find no joint.
    for (int joint = 0; joint < 12; ++joint)
        keys.Set(Format("{0}/Object.rotation", joint),
                 Json::Parse(R"([[0, [-30, 0, 0]], [0.5, [30, 0, 0], "InOutSine"], [1, [-30, 0, 0], "InOutSine"]])"));
    Json controller = Json::Parse(R"({ "parameters": { "Speed": 0.0 }, "clips": { "Walk": { "loop": true } },
        "states": { "Stand": { "to": { "Walk": "Speed > 0" } }, "Walk": { "to": { "Stand": "Speed = 0" } } } })");
    controller.Find("clips")->Find("Walk")->Set("keys", std::move(keys));
    return AnimationController::Build(controller, "walker");
}

// A hundred figures a frame.
static void AnimateHundredFigures(benchmark::State& state)
{
    FrameLoop loop;
    World world;
    auto controller = Walker();
    for (int i = 0; i < 100; ++i)
    {
        SceneObject& figure = world.NewObject("figure");
        for (int joint = 0; joint < 12; ++joint)
            world.NewObject(std::to_string(joint), &figure);
        Animator& animator = figure.Add<Animator>();
        animator.SetController(controller);
        // With 0 the condition "Speed > 0" stays false and the figure remains in Stand; with 1 it
        // goes over to Walk.
        animator.SetFloat("Speed", float(state.range(0)));
    }
    for (auto _ : state)
        loop.Step(1.0 / 60);
}
BENCHMARK(AnimateHundredFigures)->ArgName("walking")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

static void MoveThousandTweens(benchmark::State& state)
{
    FrameLoop loop;
    World world;
    // At 1/60 s a step, 1e6 seconds are 60 million steps, so no tween ends while it is measured.
    for (int i = 0; i < 1000; ++i)
        Tweens::LocalPosition(world.NewObject("card"), {100, 0, 0}, 1e6f).SetEase(Easing::InOutQuad).Start();
    for (auto _ : state)
        loop.Step(1.0 / 60);
}
BENCHMARK(MoveThousandTweens)->Unit(benchmark::kMicrosecond);
