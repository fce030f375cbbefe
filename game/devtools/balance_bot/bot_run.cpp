/*
 * Plays one run without a person at the screen. Begin() loads the profile, fixes the seed and the
 * clock, and sends the diary's lines to standard output. Update() then looks for an error, the
 * goal, the end of the game or a standstill, and End() notes the outcome and quits the frame loop.
 * Finish() comes after the loop: it writes the diary and the save while the services still exist,
 * and hands on the exit code.
 */
#include "game/devtools/balance_bot/bot_run.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/device/files.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/time.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/devtools/balance_bot/balance_bot_diary.h"
#include "game/devtools/balance_bot/balance_bot_service.h"
#include "game/devtools/balance_bot/data_export.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/records/global_state.h"
#include "game/shootout/actors/actor_appearance.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/shootout_service.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/tutorial/ftue_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/loc_manager.h"

#include <cstdio>

// Errors logged before Begin() don't end the run, only those beyond this count.
static int errorsBefore = 0;

static void Print(const std::string& line)
{
    std::printf("%s\n", line.c_str());
    std::fflush(stdout);
}

void BotRun::Begin(const BotOptions& newOptions)
{
    options = newOptions;
    // Stays 1 until End() sets it, so an interrupted run counts as failed.
    exitCode = 1;
    gotStuck = false;
    ending.clear();
    errorsBefore = Log::ErrorCount();
    BalaceBotSettingsData run = BalaceBotSettingsData::Load(options.profile);
    run.DEBUG_UseExistingSave = options.goesOn;
    BalanceBotService::SetRun(run);
    BalanceBotDiary::output = &Print;
    SharedRandom().Seed(options.seed);
    // The same for every run.
    Time::SetDeviceUtc(DateTime::From(2026, 1, 1).ticks);
}

float BotRun::FrameSeconds()
{
    return CitySceneState::SceneActive || MansionService::SceneActive() ? 0.1f : 1 / 30.0f;
}

void BotRun::End(int code, std::string how, bool stuck)
{
    exitCode = code;
    gotStuck = stuck;
    ending = std::move(how);
    FrameLoop::Current().Quit();
}

// The last landmark is his, and he has read that there is nothing more to win.
static bool HasFinishedTheGame()
{
    return Service::Get<CityOverviewService>().IsOnFinalCity() &&
           SaveGameService::SaveData().LastContentCompletePopupShown >= CityOverviewService::CityIndex() &&
           !Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::GameComplete) &&
           CityOverviewService::CityScene()->PurchasableBuildings().back()->IsOwned();
}

void BotRun::Update()
{
    static constexpr double longestPause = 3; // days without any success
    if (Log::ErrorCount() > errorsBefore)
        return End(1, "He stopped at an error: the log has it", true);
    // An error ends the run in any scene. The tests below wait until a city is there and no change
    // of city is under way.
    if (!CitySceneState::SceneActive || CitySceneState::IsCityTransitionInProgress)
        return;
    const auto& cities = Service::Get<CityOverviewService>();
    const int city = CityOverviewService::CityIndex() + 1;
    const std::string name = LocManager::GetTextViaLocHashID(cities.CurrentCitySettings().NameLocID);
    // The goal is capped at the number of cities: with 10 of them, an untilCity of 99 ends the run
    // in the tenth. A goal of 0 skips this test.
    if (options.untilCity > 0 && city >= std::min(options.untilCity, int(cities.AllCitySettings().size())))
        return End(0, Format("He stands in {0}", name));
    if (HasFinishedTheGame())
        return End(0, Format("He has played {0} to its end", name));
    if (BalanceBotDiary::DaysWithoutProgress() > longestPause)
        End(1, Format("He is stuck in {0}: {1}", name, BalanceBotDiary::OpenMissions()), true);
}

int BotRun::Finish()
{
    // An interruption can come before the game has its services. Then there is no diary or save to
    // write, and only the closing line is printed.
    if (Service::TryGet<TimeService>())
    {
        for (const std::string& line : BalanceBotDiary::Summary())
            Print(line);
        Files::Write(BalanceBotDiary::Path(Files::DataFolder()), BalanceBotDiary::Text());
        if (auto* lessons = Service::TryGet<FTUEService>()) // a person may go on in his game
            lessons->CompleteFTUEsBefore(CityOverviewService::CityIndex());
        // After the lessons, so that the save is made with those already completed.
        SaveGameService::SaveGame_BalanceBot();
    }
    Print(Format("{0}: {1}", BalanceBotDiary::Now(), ending.empty() ? "He was interrupted" : ending));
    return exitCode;
}

void BotRun::ShowFighters()
{
    // Outside a game with a ShootoutService both lists are empty, and nothing happens.
    const auto* fights = Service::TryGet<ShootoutService>();
    for (ShootoutTeam team : {ShootoutTeam::PlayersTeam, ShootoutTeam::EnemyTeam_1})
        for (Actor_Shootout* fighter : fights ? fights->GetLivingActorsOnTeam(team) : std::vector<Actor_Shootout*>())
            fighter->Appearance().Init(*fighter, fighter->CapoData());
}
