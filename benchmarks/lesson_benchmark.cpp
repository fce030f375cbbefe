// What lessons cost while there is none: 1 µs a frame. The doorman asks for the next one every 36 frames.
#include "benchmarks/busy_city.h"
#include "game/tutorial/ftue_service.h"

BENCHMARK_DEFINE_F(BusyCity, FramesWithoutLesson)(benchmark::State& state)
{
    struct Frame : FTUEService
    {
        using FTUEService::OnLateUpdate;
    };
    TutorialState::BypassFTUE = false;
    auto& lessons = Service::Get<FTUEService>();
    for (const FTUE_Data& lesson : lessons.AllFTUE())
        if (lesson.CanStart())
            lessons.CompleteFTUE(lesson);
    for (auto _ : state)
    {
        for (int frame = 0; frame < 36; ++frame)
            (lessons.*&Frame::OnLateUpdate)();
        benchmark::DoNotOptimize(lessons.IsLessonDue());
    }
    state.SetItemsProcessed(36 * state.iterations());
}
BENCHMARK_REGISTER_F(BusyCity, FramesWithoutLesson)->Unit(benchmark::kMicrosecond);
