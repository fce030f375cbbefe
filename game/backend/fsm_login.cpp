#include "engine/core/value_types.h"
#include "engine/loop/guard.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "game/backend/panels/login_screen.h"
#include "game/backend/saved_game.h"
#include "game/backend/server_service.h"
#include "game/framework/services/service.h"
#include "game/framework/states/load_scene_state.h"
#include "game/framework/states/state_machine_constructor.h"
#include "game/records/game_events.h"
#include "game/records/play_session.h"
#include "game/ui/music/audio_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>

// The login part of the root machine: the don's office. It signs the player in, as often as it takes, and lets him into
// the city.
class FSM_Login
{
public:
    static void Describe(Class<FSM_Login>& c);
    static void ConstructFrameworkFSM(StateMachineConstructor& fsm);

private:
    static void ComeBack();
    static void EndAllPanels();
    static void State_Login_OnEnter(StateMachine& machine, const AnyValue& payload);
    static Task<> State_LoggingIn_OnEnter();
    static void State_LoginResult_OnEnter(StateMachine& machine, const AnyValue& payload);
    static Task<> LetIn();
    static void OnCityChanged();

    static inline Ref<StateMachine> loginFsm;
    static inline int signedInTo = -1;      // the save's number
    static inline bool readyToExit = false; // the player is let in
    static inline int failedAttempts = 0;   // in a row
};

DESCRIBE(FSM_Login)
{
    c.Namespace("Dunmarrow.Login");
    c.StaticOperation("ConstructFrameworkFSM", &ConstructFrameworkFSM);
}

void FSM_Login::ConstructFrameworkFSM(StateMachineConstructor& fsm)
{
    loginFsm = New<StateMachine>("Login", &State_Login_OnEnter);
    loginFsm->AddState(New<State>("Login_Result", &State_LoginResult_OnEnter));
    loginFsm->AddAsyncState(New<AsyncState>("Login_LoggingIn", &State_LoggingIn_OnEnter, true), "Login_Result");
    loginFsm->AddAsyncState(New<LoadSceneState>("Login_Loading", "SCN_Login", ScreenType::Default, false),
                            "Login_LoggingIn");
    loginFsm->AddTransition("Login_Result", "Login_LoggingIn");
    loginFsm->SetStartState("Login_Loading");

    fsm.AddState(loginFsm);
    fsm.AddTransitionOnEvent<GameStartupCompleteEvent>("Loading", "Login", {.name = "Game Loaded (Login)"});
    fsm.AddTransition("Login", "CityOverview", {.condition = [] { return readyToExit; }, .onTransitionAsync = &LetIn});
    EventManager::Listen("OnCityChanged", &OnCityChanged);
    for (const char* playing : {"Mansion", "CityOverview", "ShootOut"})
        fsm.AddTransitionOnEvent<BootBackToLoginEvent>(playing, "Login", {.onTransition = &ComeBack});
}

// The mansion takes its music along, and the next place is the city.
void FSM_Login::ComeBack()
{
    EndAllPanels();
    AudioService::FSM().ChangeState("City");
}

// Those that are open, and those that would have followed
void FSM_Login::EndAllPanels()
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    panels.StopTasks();
    for (const UIPanel* panel : panels.GetPanels<UIPanel>())
        panels.RemovePanelFromPopupQueue(panel->PanelId());
    panels.ShowOnly(UIPanelIds::Loading);
}

void FSM_Login::State_Login_OnEnter(StateMachine&, const AnyValue&)
{
    PlaySession::End();
    readyToExit = false;
    failedAttempts = 0;
    EventManager::FireGuarded(GameLoadEvent{"game_entered", "STARTED", float(Time::SinceStart())}, loginFsm);
}

Task<> FSM_Login::State_LoggingIn_OnEnter()
{
    if (ServerService::UserLoggedIn())
    {
        co_await ISavedGame::Active->SaveForOtherDevices();
        EventManager::FireGuarded(UserLoggingOutEvent{}, loginFsm);
        Service::Get<ServerService>().Logout();
    }
    if (failedAttempts > 0) // a back end that refuses at once isn't asked in every frame
        co_await RealDelay(1 << std::min(failedAttempts - 1, 3));
    try
    {
        co_await Service::Get<ServerService>().Login();
    }
    catch (...)
    {
        LogUnhandled("the login"); // the next state looks whether there is a player
    }
}

void FSM_Login::State_LoginResult_OnEnter(StateMachine& machine, const AnyValue&)
{
    if (!ServerService::UserLoggedIn())
    {
        ++failedAttempts;
        Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Account_Reconnect);
        machine.ChangeState("Login_LoggingIn");
        return;
    }
    signedInTo = ISavedGame::Active->Number();
    EventManager::FireGuarded(UserLoggedInEvent{}, loginFsm);
    Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::Account_Reconnect);
    Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Vignette);
    EventManager::FireGuarded(GameLoadEvent{"game_entered", "COMPLETED", float(Time::SinceStart())}, loginFsm);
    readyToExit = true;
}

// His other device's game may arrive only while he is welcomed. Then he is signed in once more, to that one.
Task<> FSM_Login::LetIn()
{
    Task<> welcomed = LoginScreen::Welcome();
    co_await welcomed;
    constexpr double patience = 2; // what is found later sends him back from his city
    Task<> hasLooked = WaitUntil([end = Time::Unscaled() + patience]
                                 { return !ServerService::IsLookingForOtherDevice() || Time::Unscaled() >= end; });
    co_await hasLooked;
    while (ISavedGame::Active->Number() != signedInTo)
    {
        readyToExit = false;
        loginFsm->ChangeState("Login_LoggingIn");
        Task<> signedIn = WaitUntil([] { return readyToExit; });
        co_await signedIn;
    }
    LoginScreen::CloseCurtain();
}

void FSM_Login::OnCityChanged()
{
    if (ISavedGame::Active->Number() == signedInTo) // else he is about to be sent back
        PlaySession::Begin();
}
