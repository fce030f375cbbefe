#include "benchmarks/seen_world.h"
#include "engine/scene/templates.h"
#include "game/shootout/effects/ec_exploding_projectile.h"
#include "game/shootout/effects/effect_pool.h"

// So many flashes, streaks and shells at once in a furnished room: all of them together take a few draw calls.
static void ShotsInARoom(benchmark::State& state)
{
    SeenWorld seen;
    Instantiate("rooms/layouts/crates", &Instantiate("rooms/warehouse"));
    Instantiate(*Templates::Build(Json::Parse(R"({
        "tag": "MainCamera", "position": [29.76, 30.43, -30.26], "rotation": [35.26, -45, 0],
        "Camera": { "orthographic": true, "size": 5.75, "background": "ink" }})"),
                                  "eye"));
    auto& effects = seen.world.NewObject("Shots").Add<EffectPool>();
    const int count = int(state.range(0));
    const auto place = [](int i) { return glm::vec3(float(i % 10) - 5, 1, float(i / 10 % 10) - 5); };
    std::vector<SceneObject*> bullets;
    for (int i = 0; i < count; i++)
    {
        bullets.push_back(&effects.Play("fight/shots/bullet", place(i), {}));
        bullets.back()->Need<ECExplodingProjectile>().SetEnabled(false); // they fly round and round here
    }
    int flashes = 0, shells = 0, frame = 0;
    for (auto _ : state)
    {
        for (; flashes < frame * count / 15; flashes++) // each lives for a quarter of a second
            effects.Play("fight/shots/flash", place(flashes), {1, 0, 0, 0});
        for (; shells < frame * count / 45; shells++)
            effects.Play("fight/shots/shell", place(shells), {1, 0, 0, 0});
        for (int i = 0; i < count; i++)
            bullets[i]->SetPosition(place(i) + glm::vec3(0, 0, float(frame % 20) * 0.33f));
        seen.Frame();
        frame++;
    }
    state.counters["calls"] = seen.renderer.Counts().drawCalls;
}
BENCHMARK(ShotsInARoom)->Arg(0)->Arg(8)->Arg(100)->Unit(benchmark::kMillisecond)->UseRealTime();
