// What money costs a frame: icons that fly, counters that run, and whoever listens to payments.
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/program/program.h"
#include "game/state/currency_service.h"
#include "game/state/flyout_service.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <new>

// Counts calls of the two operators below. The standard array forms of new call them as well, so
// arrays are included; Frame takes the difference over its measured frames.
static std::size_t allocations = 0;

// Not inlined: else the compiler takes them for mismatched.
[[gnu::noinline]] void* operator new(std::size_t size)
{
    ++allocations;
    if (void* memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
// This form must answer with null when memory runs out, where the one above throws.
[[gnu::noinline]] void* operator new(std::size_t size, const std::nothrow_t&) noexcept
{
    ++allocations;
    return std::malloc(size);
}
// Memory from the operators above comes from malloc, so both forms of delete must hand it to free.
[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept
{
    std::free(memory);
}

// A whole game without a window, played from an empty folder until the city overview is reached.
class City
{
public:
    City()
    {
        // What an aborted run left behind would otherwise be continued, and the start would
        // differ.
        std::filesystem::remove_all(folder);
        program =
            std::make_unique<Program>(ProgramOptions{.headless = true, .dataFolder = folder, .log = Severity::Error});
        // The state machine isn't there at first, so Exists has to be asked before FSM.
        while (!GameFSM::Exists() || GameFSM::FSM().CurrentStatePath() != "CityOverview.Overview")
            program->Step(1.0 / 60);
        // Two seconds of play, so that the arrival itself isn't measured.
        Run(120);
    }
    ~City()
    {
        // The program has to end while its folder is still there; only then can the folder go.
        program.reset();
        std::filesystem::remove_all(folder);
    }

    void Run(int frames)
    {
        for (int i = 0; i < frames; ++i)
            program->Step(1.0 / 60);
    }

private:
    const std::string folder = std::filesystem::temp_directory_path() / "dunmarrow-money-benchmark";
    std::unique_ptr<Program> program;
};

// With 30 icons in the air and three counters that run, beside the same frame without them.
static void Frame(benchmark::State& state)
{
    constexpr int frames = 20;
    City city;
    std::size_t counted = 0;
    for (auto _ : state)
    {
        // The argument is 0 for the plain frame and 1 for the busy one. The four frames that set
        // things going stay outside the measurement.
        if (state.range(0))
        {
            auto& money = Service::Get<CurrencyService>();
            for (CurrencyTypes type : {CurrencyTypes::Soft, CurrencyTypes::Hard, CurrencyTypes::Capo})
                money.AddCurrencyQuick(type, 1000);
            city.Run(2);
            EventManager::Fire(FlyoutService::FlyoutEvent_RequestPlay{FlyoutTargets::Soft, 30}, &money);
            city.Run(2);
        }
        const std::size_t before = allocations;
        const auto start = std::chrono::steady_clock::now();
        city.Run(frames);
        // The time of all 20 frames divided by 20, so the report shows a single frame.
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() /
                               frames);
        counted += allocations - before;
        // Not measured: these frames separate one round from the next.
        city.Run(100);
    }
    // Per frame as well: 4000 allocations in 10 rounds of 20 frames give 20.
    state.counters["allocations"] = double(counted) / frames / double(state.iterations());
}
BENCHMARK(Frame)->ArgName("flying")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)->UseManualTime();

static void PaymentWithTenListeners(benchmark::State& state)
{
    City city;
    auto& money = Service::Get<CurrencyService>();
    double heard = 0;
    // Kept because unsubscribing needs the same callbacks again.
    std::vector<CurrencyService::CurrencyCallback> listeners;
    for (int i = 0; i < 10; ++i)
        listeners.push_back([&heard](CurrencyTypes, double amount) { heard += amount; });
    for (const auto& listener : listeners)
        CurrencyService::SubscribeToOnCurrencyChanged(listener);
    // Enough for a billion payments of 1, so that the money doesn't run out midway.
    money.SetCurrency(CurrencyTypes::Capo, 1e9);
    for (auto _ : state)
        money.RemoveCurrency(CurrencyTypes::Capo, 1);
    // The callbacks refer to heard, which ends with this function, so none may stay subscribed.
    for (const auto& listener : listeners)
        CurrencyService::UnsubscribeToOnCurrencyChanged(listener);
    benchmark::DoNotOptimize(heard);
}
BENCHMARK(PaymentWithTenListeners)->Unit(benchmark::kMicrosecond);

// The save comes at the end of the frame.
static void OpenCase(benchmark::State& state)
{
    City city;
    auto& rewards = Service::Get<RewardService>();
    for (auto _ : state)
        rewards.OpenBriefcase(rewards.GetShootoutReward_BriefCase(EBriefcaseType::Gold));
}
// All cases are opened in one game, whose state carries over, so a fixed number keeps runs
// comparable.
BENCHMARK(OpenCase)->Unit(benchmark::kMicrosecond)->Iterations(2000);
