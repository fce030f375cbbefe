// Presses the buttons of the developers' panel in random order, with whatever may stand in the fields:
//     random_presses [COUNT] [SEED] [SAVE]
// It ends with 1 after an error in the log, or where the game doesn't start again from its save. A save of the
// automated player stands for a late game; without one a new game begins.
#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_service.h"
#include "game/devtools/panel/debug_row.h"
#include "game/devtools/panel/pnl_debug_city_settings.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/program/program.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <cstdio>
#include <deque>
#include <filesystem>
#include <set>
#include <unistd.h>

// Holds the running game, its data folder and the log that decides whether a press went well. All
// choices come from one seeded generator, so a draw added or left out anywhere shifts every later
// choice of the same seed.
class Trial
{
public:
    Trial(int seed, const std::string& save) : random(seed)
    {
        // A folder left by an earlier process with the same number would otherwise bring its save
        // along.
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder + "/SaveData");
        if (!save.empty())
            std::filesystem::copy(save, folder + "/SaveData/default.data");
        Start();
    }
    ~Trial()
    {
        // The game ends while its folder still exists; the other way round its last writes would
        // have no place to go.
        program.reset();
        std::filesystem::remove_all(folder);
    }

    // What went wrong is thrown.
    void Press()
    {
        // Looked up again for each press, since Restart puts a new Program in place of the old
        // one.
        auto& panels = Service::Get<DunmarrowUIPanelService>();
        panels.Show(UIPanelIds::CityOverview_DebugSettings);
        auto& panel = panels.GetPanel<PNL_DebugCitySettings>();
        panel.ShowTab(random.Int(0, int(panel.TabNames().size())));
        std::vector<DebugRow*> rows = panel.GetObject().FindAll<DebugRow>();
        std::erase_if(rows,
                      [](const DebugRow* row) { return !row->GetObject().IsActiveInTree() || EndsTheGame(*row); });
        if (rows.empty())
            return;
        // The upper bound has to be exclusive: of 5 rows the draw may give 0 to 4.
        DebugRow& row = *rows[size_t(random.Int(0, int(rows.size())))];
        for (size_t i = 0; i < row.Fields().size(); ++i)
            FillIn(row, i);
        // Noted after the fields are filled and before the press, so that Last ends with this row
        // and its values when the press fails.
        Remember(Format("{0}({1})", row.GetObject().name, Join(row.Values().fields, ", ", std::identity())));
        pressed.insert(row.GetObject().name);
        row.UI_PressRow();
        if (random.Int(0, 4) == 0)
            panels.GoBackFromAll(); // he closes what has opened
        if (random.Int(0, 20) == 0 && !Service::Get<CityOverviewService>().IsTravelling())
            EventManager::Fire(LoadMansionEvent{}, std::string("Presses")); // in the house all of them are there, too
        // 1 to 29 frames, less than a second of game time, so the next press can come while this
        // one still has effects under way.
        Step(random.Int(1, 30));
    }

    void Restart()
    {
        // Switched on while the old program still runs, because Start ends it and then empties the
        // save data in memory.
        SaveGameService::SetSaveGameToDiskEnabled(true);
        Remember("a restart");
        Start();
    }

    std::string Reached() const
    {
        return Format("{0} different ones, in {1}", pressed.size(), Join(places, ", ", std::identity()));
    }
    std::string Last() const { return Join(last, "\n", std::identity()); }

private:
    static bool EndsTheGame(const DebugRow& row)
    {
        return row.GetObject().name == "Wipe" || row.GetObject().name == "Run";
    }

    void FillIn(DebugRow& row, size_t field)
    {
        // For fields without choices: empty, no number, negative, zero, ordinary, too large for
        // any int, and the largest 32-bit int, to which nothing can be added.
        static const std::vector<std::string> texts{"", "words", "-1", "0", "3", "1e300", "2147483647"};
        const std::vector<std::string>& choices = row.Choices(field);
        const std::vector<std::string>& from = choices.empty() ? texts : choices;
        // One field in three keeps what it held.
        if (random.Int(0, 3) > 0)
            row.SetValue(field, from[size_t(random.Int(0, int(from.size())))]);
    }

    void Remember(std::string what)
    {
        last.push_back(std::move(what));
        if (last.size() > 12)
            last.pop_front();
    }

    void Start()
    {
        // The old program is gone before the shared save data and preferences are reset and the
        // next one is made, so two never run at once.
        program.reset();
        SaveGameService::ReplaceSaveData({}); // what only the memory knew is gone
        Preferences::Reload();
        program = std::make_unique<Program>(ProgramOptions{.headless = true, .dataFolder = folder, .tools = true});
        for (int frame = 0; !CitySceneState::SceneActive; ++frame)
        {
            // 3600 frames of 1/30 second are two minutes of game time.
            if (frame > 60 * 60)
                throw Error("The game doesn't start");
            Step(1);
        }
    }

    void Step(int frames)
    {
        for (int i = 0; i < frames; ++i)
            program->Step(1.0 / 30);
        if (GameFSM::Exists() && GameFSM::FSM().CurrentState())
            places.insert(GameFSM::FSM().CurrentState()->Name());
        // Looked for once the whole batch of frames has run; the first error logged is the one
        // thrown.
        if (log->Count(Severity::Error) > 0)
            throw Error(std::ranges::find(log->Lines(), Severity::Error, &LogLine::severity)->text);
        // Comes after the search for errors, so that none is dropped unseen with the old lines.
        if (log->Lines().size() > 1000)
            log.emplace();
    }

    const std::string folder =
        std::filesystem::temp_directory_path() / ("dunmarrow-presses-" + std::to_string(getpid()));
    std::optional<Log::Capture> log{std::in_place};
    std::unique_ptr<Program> program;
    Random random;
    std::deque<std::string> last;
    std::set<std::string> pressed, places;
};

int main(int argumentCount, char** arguments)
{
    const int count = argumentCount > 1 ? std::atoi(arguments[1]) : 10'000;
    Trial trial(argumentCount > 2 ? std::atoi(arguments[2]) : 1, argumentCount > 3 ? arguments[3] : "");
    for (int press = 1; press <= count; ++press)
        try
        {
            trial.Press();
            // 2500 presses restart after 1000, 2000 and 2500; the last one tests the save of short
            // runs, too.
            if (press == count || press % 1000 == 0)
                trial.Restart();
        }
        catch (const std::exception& error)
        {
            std::printf("%s\nPress %d: %s\n", trial.Last().c_str(), press, error.what());
            return 1;
        }
    std::printf("%d buttons were pressed, %s, and the game goes on\n", count, trial.Reached().c_str());
    return 0;
}
