#include "game/devtools/balance_bot/balance_bot_service.h"

#include "engine/device/app_focus.h"
#include "game/devtools/balance_bot/balance_bot_diary.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"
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
}

void BalanceBotService::RunBalanceBot(const BalaceBotSettingsData& settingsData)
{
    SetRun(settingsData);
    SaveGameService::LoadGameFromLocalStorage();
    Service::Get<DunmarrowUIPanelService>().ShowOnly(UIPanelIds::Loading);
    EventManager::Fire(BootBackToLoginEvent{}, this);
}

void BalanceBotService::InitEssentials()
{
    BalanceBotDiary::Listen();
    EventManager::Listen<UserLoggingOutEvent>([] { FSM_BalanceBot::ChangeState_City(); });
    EventManager::Listen("OnCityChanged", [](const AnyValue&) { FSM_BalanceBot::OnCityChanged(); });
    EventManager::Listen("OnRivalBuildingDefeated",
                         [](const AnyValue&) { FSM_BalanceBot::ResetShootoutLossMultiplier(); });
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
    BalanceBotDiary::Begin();
    FSM_BalanceBot::Init(run);
}

void BalanceBotService::OnUpdate()
{
    if (BalanceBot::IsBalanceBotRunning)
        FSM_BalanceBot::UpdateStateMachine();
}

void BalanceBotService::OnFocusChanged(bool hasFocus)
{
    if (!hasFocus)
        FSM_BalanceBot::CancelAsyncTask();
}

void BalanceBotService::OnDestroy()
{
    FSM_BalanceBot::CancelAsyncTask();
}
