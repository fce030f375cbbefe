/*
 * Starts the automated player and drives him each frame. SetRun stores the settings and raises the
 * flags; after the login the export, the diary and the state machine begin, and from then on
 * OnUpdate moves the machine and exports a snapshot at intervals. Game events export in between,
 * or cancel what he is doing. The handlers are registered whether he plays or not, so the running
 * flag is asked when they act.
 */
#include "game/devtools/balance_bot/balance_bot_service.h"

#include "engine/device/app_focus.h"
#include "engine/device/bytes.h"
#include "engine/device/preferences.h"
#include "engine/loop/time.h"
#include "engine/scene/settings_assets.h"
#include "game/backend/server_service.h"
#include "game/devtools/balance_bot/balance_bot_diary.h"
#include "game/devtools/balance_bot/data_export.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_events.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/records/shootout_result.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(BalanceBotService)
{
    c.Extends<Component, IServiceStandard>();
}

void BalanceBotService::SetRun(const BalaceBotSettingsData& settingsData)
{
    run = settingsData;
    BalanceBot::IsBalanceBotRunning = true;
    BalanceBot::UseExistingSave = run.DEBUG_UseExistingSave;
    BalanceBot::UseAutoSave = run.UseAutoSave;
    BalanceBot::TakesPresents = run.Takes != PresentsToTake::Nothing;
    ServerService::SignInAs("");
}

// His purse is as old as his game, and nobody else's.
static std::string AccountOfHisGame(bool goesOn)
{
    static constexpr std::string_view key = "BalanceBot_Account";
    // A new name is made when he starts over or has none stored; otherwise the old one is read
    // back. Nine random bytes give exactly twelve Base64 characters, without padding.
    if (!goesOn || !Preferences::HasKey(key))
        Preferences::SetText(key, "AutomatedPlayer-" + Bytes::ToBase64(Bytes::Random(9)));
    return Preferences::GetText(key);
}

void BalanceBotService::RunBalanceBot(const BalaceBotSettingsData& settingsData)
{
    SetRun(settingsData);
    // Has to follow SetRun, which signs in as well and would replace this account.
    ServerService::SignInAs(AccountOfHisGame(run.DEBUG_UseExistingSave && SaveGameService::HasSaveGame_BalanceBot()));
    // First the old game leaves, and whoever travels in it: he would arrive in the new one.
    EventManager::FireGuarded(BootBackToLoginEvent{}, this);
    Service::Get<DunmarrowUIPanelService>().ShowOnly(UIPanelIds::Loading);
    SaveGameService::LoadGameFromLocalStorage();
}

// FSM_BalanceBot hears of logouts, city changes, won buildings and visitors here; the other
// handlers only export.
void BalanceBotService::InitEssentials()
{
    BalanceBotDiary::Listen();
    EventManager::Listen<UserLoggingOutEvent>([] { FSM_BalanceBot::ChangeState_City(); });
    EventManager::Listen("OnCityChanged", [] { FSM_BalanceBot::OnCityChanged(); });
    EventManager::Listen("OnRivalBuildingDefeated",
                         []
                         {
                             Export("Shootout Won");
                             FSM_BalanceBot::ResetShootoutLossMultiplier();
                         });
    // He was about to do something else: that can begin anew.
    EventManager::Listen<VisitorEvent>([] { FSM_BalanceBot::CancelAsyncTask(); });
    EventManager::Listen("OnCityPurchased", [] { Export("City Completed"); });
    EventManager::Listen<Missions::Events::Complete>([] { Export("Mission Completed"); });
    EventManager::Listen<ShootoutResultEvent>(
        [](const ShootoutResultEvent& fight)
        {
            if (!fight.result.Result)
                Export("Shootout Lost");
        });
    AppFocus::Changed().Add(this, &BalanceBotService::OnFocusChanged);
}

void BalanceBotService::InitFinal()
{
    EventManager::Listen<UserLoggedInEvent>({this, &BalanceBotService::OnUserLoggedIn});
}

void BalanceBotService::OnUserLoggedIn()
{
    if (!BalanceBot::IsBalanceBotRunning)
        return;
    timeUntilDataExport = SettingsAssets::Get<BalanceBotSettings>()->timeBetweenDataExports;
    // The diary reads its figures from the save, so it waits for the login. The state machine
    // comes last, so that its first steps find export and diary ready.
    BalanceBotExport::Begin();
    BalanceBotDiary::Begin();
    FSM_BalanceBot::Init(run);
}

void BalanceBotService::OnUpdate()
{
    if (!BalanceBot::IsBalanceBotRunning)
        return;
    FSM_BalanceBot::UpdateStateMachine();
    timeUntilDataExport -= Time::Delta();
    if (timeUntilDataExport > 0 || !ServerService::UserLoggedIn())
        return;
    // Starts a full interval anew rather than adding to the rest: after a long frame that
    // overshoots by several intervals there is one snapshot, not a burst.
    timeUntilDataExport = SettingsAssets::Get<BalanceBotSettings>()->timeBetweenDataExports;
    Export("Snapshot");
}

void BalanceBotService::Export(const char* action)
{
    // DataExportInterval serves as a switch here: zero or less turns off every export. The pace of
    // the snapshots comes from timeBetweenDataExports.
    if (BalanceBot::IsBalanceBotRunning && run.DataExportInterval > 0)
        BalanceBotExport::OnDataExported(action);
}

void BalanceBotService::OnFocusChanged(bool hasFocus)
{
    // Only the task under way is dropped; OnUpdate goes on driving the state machine.
    if (!hasFocus)
        FSM_BalanceBot::CancelAsyncTask();
}

void BalanceBotService::OnDestroy()
{
    // The task is held by FSM_BalanceBot and not by this component, so it is ended explicitly.
    FSM_BalanceBot::CancelAsyncTask();
}
