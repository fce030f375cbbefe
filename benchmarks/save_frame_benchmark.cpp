// How long the game stands still for a save, and for a login with four copies of it.
#include "engine/loop/time.h"
#include "game/backend/server_service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/program/program.h"
#include "game/state/save_game_service.h"
#include "tests/state/late_game_model.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <filesystem>
#include <thread>

static const std::string saveFolder = std::filesystem::temp_directory_path() / "dunmarrow-save-benchmark";

static std::unique_ptr<Program> Start()
{
    auto program =
        std::make_unique<Program>(ProgramOptions{.headless = true, .dataFolder = saveFolder, .log = Severity::Error});
    Time::FollowSystemClock(); // else a frame would wait for the work beside it
    return program;
}

static double TimeFrame(Program& program)
{
    auto start = std::chrono::steady_clock::now();
    program.Step(1.0 / 60);
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The longest frame until somebody is in the city.
static double EnterCity(Program& program)
{
    double longest = 0;
    while (!ServerService::UserLoggedIn() || !ServerService::User().RemoteCopiesAreRead())
    {
        // Read before the step, so the frame that completes the framework still belongs to the
        // start.
        const bool isLogin = GameFrameworkBootstrapper::FrameworkInitialised(); // the start has its own goal
        const double frame = TimeFrame(program);
        // Goes back to 0 until the login begins, so slow frames of the start don't count: 80 ms in
        // the start, then 5 and 9 in the login, give 9.
        longest = isLogin ? std::max(longest, frame) : 0;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return longest;
}

static void FrameWithASave(benchmark::State& state)
{
    std::filesystem::remove_all(saveFolder);
    std::unique_ptr<Program> program = Start();
    EnterCity(*program);
    SaveGameService::ReplaceSaveData(LateGameModel());
    for (auto _ : state)
    {
        SaveGameService::SaveGame();
        // Only the frame after the request is timed; neither the call above nor the wait below is
        // in the figure.
        state.SetIterationTime(TimeFrame(*program));
        // Else the next round could begin while the last save is still being written.
        SaveGameService::FinishWriting();
    }
}
BENCHMARK(FrameWithASave)->Unit(benchmark::kMillisecond)->UseManualTime();

static void LongestFrameOfALogin(benchmark::State& state)
{
    std::filesystem::remove_all(saveFolder);
    std::unique_ptr<Program> program = Start();
    EnterCity(*program);
    SaveGameService::ReplaceSaveData(LateGameModel());
    // The path needs the user's id, so it is put together while the program still runs.
    const std::string files =
        saveFolder + "/Outside/Accounts/" + ServerService::User().UserData.UserMasterId + "/Files/";
    program.reset(); // uploads
    // With the file of 1.5.0 that makes four copies. They can be made only after the reset above,
    // which uploads that file.
    for (const char* version : {"1.2.0", "1.3.0", "1.4.0"})
        std::filesystem::copy(files + "CoreData_1.5.0.file", files + "CoreData_" + version + ".file");
    for (auto _ : state)
    {
        program = Start();
        state.SetIterationTime(EnterCity(*program));
        // The assignment above builds the new program before it drops the old one, so without this
        // reset two would share the folder.
        program.reset();
    }
}
BENCHMARK(LongestFrameOfALogin)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);
