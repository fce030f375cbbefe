/*
 * Measures building the navigation surface of a furnished room, building it again unchanged, and
 * moving eight agents over it. Each benchmark sets up a FrameLoop and a World before AddRoom,
 * which hangs the tables under the room before anything is built.
 */
#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/navigation.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"

#include <benchmark/benchmark.h>

static NavigationSurface& AddRoom()
{
    SceneObject& room = Instantiate("rooms/trattoria");
    Instantiate("rooms/layouts/tables", &room);
    return room.Need<NavigationSurface>();
}

// The goal is 10 ms, once for each room with its layout.
static void BakeRoom(benchmark::State& state)
{
    FrameLoop loop;
    World world;
    NavigationSurface& surface = AddRoom();
    for (auto _ : state)
    {
        surface.GetObject().SetPosition(surface.GetObject().Position() + glm::vec3(0.01f, 0, 0)); // a new one
        surface.Build();
    }
}
// Fifty steps of a centimetre move the room by no more than half a metre.
BENCHMARK(BakeRoom)->Unit(benchmark::kMillisecond)->Iterations(50);

// The room stays where it is, so after the first round Build meets a surface that it has already
// built.
static void FindBakedRoom(benchmark::State& state)
{
    FrameLoop loop;
    World world;
    NavigationSurface& surface = AddRoom();
    for (auto _ : state)
        surface.Build();
}
BENCHMARK(FindBakedRoom)->Unit(benchmark::kMicrosecond);

// Eight people who never stop; the goal is 50 µs a frame.
static void EightWalkers(benchmark::State& state)
{
    FrameLoop loop;
    World world;
    AddRoom().Build();
    std::vector<NavigationAgent*> walkers;
    for (int i = 0; i < 8; i++)
    {
        SceneObject& object = world.NewObject("Walker");
        // Two rows of four, at x -4.2, -1.4, 1.4 and 4.2, facing each other across the room.
        object.SetPosition({float(i % 4) * 2.8f - 4.2f, 0, i < 4 ? -6.0f : 5.6f});
        walkers.push_back(&object.Add<NavigationAgent>());
    }
    int frame = 0;
    for (auto _ : state)
    {
        // Every four seconds, beginning with the first frame, each is sent straight across to the
        // other side.
        if (frame++ % 240 == 0)
            for (NavigationAgent* walker : walkers)
            {
                const glm::vec3 place = walker->GetObject().Position();
                walker->SetDestination({place.x, 0, place.z < 0 ? 5.6f : -6.0f});
            }
        loop.Step(1 / 60.0);
    }
}
BENCHMARK(EightWalkers)->Unit(benchmark::kMicrosecond);
