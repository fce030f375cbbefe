#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"

#include <benchmark/benchmark.h>

class Idle : public Component
{
public:
    static void Describe(Class<Idle>& c);
    void OnUpdate() override {}
    int number = 1;
    std::string label = "corner";
    Ref<Idle> next;
};

DESCRIBE(Idle)
{
    c.Extends<Component>();
    FIELDS(number, label, next);
}

// 10,000 active components with an empty update; the goal is under 0.2 ms a frame.
static void UpdateTenThousandComponents(benchmark::State& state)
{
    FrameLoop loop;
    World world;
    for (int i = 0; i < 10'000; ++i)
        world.NewObject("idle").Add<Idle>();
    for (auto _ : state)
        loop.Step(0);
}
BENCHMARK(UpdateTenThousandComponents)->Unit(benchmark::kMicrosecond);

// The goal is under 0.2 ms.
static void CopyTemplateOfHundredObjects(benchmark::State& state)
{
    FrameLoop loop;
    World world;
    SceneObject& root = world.NewObject("root");
    Idle* last = &root.Add<Idle>();
    for (int i = 1; i < 100; ++i)
    {
        SceneObject& parent = i % 10 ? last->GetObject() : root;
        Idle& next = world.NewObject("child", &parent).Add<Idle>();
        next.next = Ref<Idle>(last);
        last = &next;
    }
    for (auto _ : state)
    {
        Instantiate(root).DestroyNow();
        state.PauseTiming();
        loop.Step(0);
        state.ResumeTiming();
    }
}
BENCHMARK(CopyTemplateOfHundredObjects)->Unit(benchmark::kMicrosecond);

// A figure of nine objects, as it is, then with its looks out of a table: those should cost far less than the copy,
// which takes 3.5 µs.
static void CopyPerson(benchmark::State& state)
{
    FrameLoop loop;
    World world;
    const Json::Members plain, looks{{"coat", "#B98A55"}, {"hat", "#4A3A3A"}, {"skin", "skin"}, {"trousers", "night"}};
    for (auto _ : state)
        Instantiate("people/person", state.range(0) ? looks : plain).DestroyNow();
}
BENCHMARK(CopyPerson)->ArgName("looks")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// The time for each of them must not depend on their number.
static void DestroySiblingsOneByOne(benchmark::State& state)
{
    FrameLoop loop;
    World world;
    SceneObject& parent = world.NewObject("parent");
    for (auto _ : state)
    {
        state.PauseTiming();
        for (int i = 0; i < state.range(0); ++i)
            world.NewObject("child", &parent);
        const ObjectList children = parent.Children();
        state.ResumeTiming();
        for (const Ref<SceneObject>& child : children)
            child->DestroyNow();
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(DestroySiblingsOneByOne)->Arg(1000)->Arg(10'000)->Unit(benchmark::kMicrosecond);

// What the loop adds to a frame in which nothing happens; the goal is under 20 µs.
static void EmptyFrame(benchmark::State& state)
{
    FrameLoop loop;
    World world;
    for (auto _ : state)
        loop.Step(1.0 / 60);
}
BENCHMARK(EmptyFrame)->Unit(benchmark::kMicrosecond);
