// What lessons cost a frame in which there is none: 1 µs.
#include "benchmarks/busy_city.h"
#include "game/tutorial/ftue_service.h"

BENCHMARK_DEFINE_F(BusyCity, FrameWithoutLesson)(benchmark::State& state)
{
    struct Frame : FTUEService
    {
        using FTUEService::OnLateUpdate;
    };
    auto& lessons = Service::Get<FTUEService>();
    lessons.CancelAllActiveFTUE();
    for (auto _ : state)
        (lessons.*&Frame::OnLateUpdate)();
}
BENCHMARK_REGISTER_F(BusyCity, FrameWithoutLesson)->Unit(benchmark::kNanosecond);
