/*
 * Times a late save on its way to text and back. Dumping an already parsed tree of the same
 * content gives the floor for writing; what the full writing takes beyond it is the cost of the
 * model itself.
 */
#include "engine/core/json.h"
#include "tests/state/late_game_model.h"

#include <benchmark/benchmark.h>

// The least that writing a save costs.
static void WriteTheBareJson(benchmark::State& state)
{
    // Parsed before the loop, so a round holds nothing but the dump.
    Json json = Json::Parse(LateGameModel().ToSaveText());
    for (auto _ : state)
        benchmark::DoNotOptimize(json.Dump().size());
}
BENCHMARK(WriteTheBareJson)->Unit(benchmark::kMillisecond);

static void WriteALateGame(benchmark::State& state)
{
    UserCoreData model = LateGameModel();
    for (auto _ : state)
        benchmark::DoNotOptimize(model.ToSaveText().size());
}
BENCHMARK(WriteALateGame)->Unit(benchmark::kMillisecond);

static void ReadALateGame(benchmark::State& state)
{
    std::string text = LateGameModel().ToSaveText();
    for (auto _ : state)
        benchmark::DoNotOptimize(UserCoreData::FromSaveText(text).hiredCapos.size());
}
BENCHMARK(ReadALateGame)->Unit(benchmark::kMillisecond);
