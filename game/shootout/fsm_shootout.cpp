/*
 * Builds the "ShootOut" machine and takes a fight through it. The scene is loaded, LoadShootout
 * makes it ready, and Gameplay_Main updates it until it reports a decision; then come defeat or
 * results, and Gameplay_Outro leads back to the root machine. The states share static fields:
 * shootoutInfo says which fight it is, hasRevived and owesRevival follow its one revival, and
 * settled holds the result once there is one. LoadShootout resets the last three for each fight.
 */
#include "game/shootout/fsm_shootout.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"
#include "game/family/things/weapon_settings.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/services/service.h"
#include "game/framework/states/load_scene_state.h"
#include "game/records/audio_cues.h"
#include "game/shootout/app_review_service.h"
#include "game/shootout/panels/pnl_post_combat_results.h"
#include "game/shootout/panels/pnl_pre_shootout.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/ui/music/audio_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(FSM_Shootout)
{
    c.Namespace("Dunmarrow.Shootout");
    c.StaticOperation("ConstructShootoutFSM", &ConstructShootoutFSM);
}

StateMachine& FSM_Shootout::FSM()
{
    if (!fsm)
        throw InvalidOperationError("Shootout FSM has not been initialised");
    return *fsm;
}

static ScreenType LoadingScreenOf(const AnyValue& payload)
{
    // A payload that isn't a ShootoutInfo gets the default screen.
    const auto fight = payload.As<ShootoutInfo>();
    return fight && fight->IsDebtCollection() ? ScreenType::DebtCollection : ScreenType::Default;
}

void FSM_Shootout::ConstructShootoutFSM(StateMachineConstructor& root)
{
    fsm = New<StateMachine>("ShootOut", &State_Shootout_OnEnter, StateDelegate(), &State_Shootout_OnExit);
    fsm->AddState("Gameplay_Main", {}, &State_Gameplay_Main_OnUpdate, &State_Gameplay_Main_OnExit)
        .AddState("Gameplay_DefeatScreen", &State_Gameplay_Defeat_OnEnter)
        .AddState("Gameplay_PostCombatResults", &State_Gameplay_PostCombatResults_OnEnter)
        .AddState("Gameplay_StartNext", &State_Gameplay_StartNext_OnEnter)
        .AddState("Gameplay_Outro", [](StateMachine&, const AnyValue&) { Leave(); });
    // Each loading step names the state that follows it: LoadShootoutScene leads to
    // ShootoutSceneLoading, and that to Gameplay_Main.
    fsm->AddAsyncState(New<AsyncState>("ShootoutSceneLoading", &LoadShootout, true), "Gameplay_Main");
    auto load = New<LoadSceneState>("LoadShootoutScene", "SCN_Shootout", ScreenType::Default, false);
    // The machine is built before any fight is known, so the screen is picked from the payload and
    // not fixed here.
    load->chooseLoadingScreen = &LoadingScreenOf;
    fsm->AddAsyncState(load, "ShootoutSceneLoading");
    AddTransitions();
    fsm->SetStartState("LoadShootoutScene");

    root.AddState(fsm);
    root.AddTransition("ShootOut", "CityOverview", {.name = "Load City From Shootout"});
    root.AddTransition("ShootOut", "Mansion", {.name = "Load Mansion From Shootout"});
}

void FSM_Shootout::AddTransitions()
{
    // The outro is global because it is entered from more than one state: when loading fails and
    // when a running scene has failed.
    fsm->AddTransition("Gameplay_Main", "Gameplay_PostCombatResults")
        .AddTransition("Gameplay_Main", "Gameplay_DefeatScreen")
        .AddTransition("Gameplay_DefeatScreen", "Gameplay_Main") // after a revival
        .AddTransition("Gameplay_DefeatScreen", "Gameplay_PostCombatResults")
        .AddTransition("Gameplay_PostCombatResults", "Gameplay_StartNext")
        .AddTransition("Gameplay_StartNext", "ShootoutSceneLoading")
        .AddGlobalTransition("Gameplay_Outro");
}

ShootoutScene* FSM_Shootout::Scene()
{
    return Service::Get<ShootoutService>().ActiveShootoutScene.Get();
}

// The way in

void FSM_Shootout::ChooseTeam(ShootoutData debt, Callback<void(const ShootoutInfo&)> onChosen)
{
    EventManager::FireGuarded(Au_EnterShootoutFromMansion{}, std::string("ShootOut"));
    Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_PreShootout_Fullscreen_DC>().AssignShootoutData(
        std::move(debt), std::move(onChosen));
    Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Mansion_PreShootout_DC);
}

void FSM_Shootout::State_Shootout_OnEnter(StateMachine&, const AnyValue& payload)
{
    AudioService::FSM().ChangeState("Pause");
    if (auto fight = payload.As<ShootoutInfo>())
        shootoutInfo = *fight;
}

// A fight that can't be made ready is over before it begins.
Task<> FSM_Shootout::LoadShootout()
{
    // Cleared here and not in State_Shootout_OnEnter, because Gameplay_StartNext comes back to
    // this step without entering "ShootOut" again. A revival or result left over would otherwise
    // count for the next fight.
    hasRevived = owesRevival = false;
    settled.reset();
    Service::Get<DunmarrowUIPanelService>().ShowHUD(HUDElements::Shootout);
    Service::Get<ShootoutService>().ActiveShootoutScene = World::Current().Find<ShootoutScene>();
    // Carries the error out of the handler, so the state changes only after the exception is done
    // with.
    std::string failure;
    try
    {
        if (!Scene())
            throw InvalidOperationError("Could not find Shootout Scene");
        // Both callbacks are set before Init, so they are there whenever the scene has something
        // to tell. OnWon has to come before OnDecided: the results state takes a fight that isn't
        // settled yet for a defeat.
        Scene()->OnWon = []
        {
            Sound::Stop("Music_Shootout", 3); // while his people walk out
            Settle(true);
        };
        Scene()->OnDecided = [](bool won)
        { fsm->ChangeState(won ? "Gameplay_PostCombatResults" : "Gameplay_DefeatScreen", won); };
        co_await Scene()->Init(shootoutInfo);
    }
    catch (const std::exception& error)
    {
        failure = error.what();
    }
    if (!failure.empty())
    {
        Log::Error("The fight can't begin: " + failure);
        // Nothing is settled at this point, so Leave logs a warning and hands on an empty value
        // instead of a result.
        fsm->ChangeState("Gameplay_Outro");
        co_return;
    }
    Service::Get<ShootoutService>().IsLastShootout = shootoutInfo.isLastShootout();
    AudioService::FSM().ChangeState("Shootout");
    EventManager::FireGuarded(Au_LoadShootoutScene{}, std::string("ShootOut"));
}

// The fight

void FSM_Shootout::State_Gameplay_Main_OnUpdate(StateMachine&)
{
    // Asked before the update, so a scene that has failed isn't updated any further.
    if (Scene()->HasFailed())
        fsm->ChangeState("Gameplay_Outro");
    else
        Scene()->UpdateScene();
}

void FSM_Shootout::State_Gameplay_Main_OnExit(StateMachine&)
{
    if (!Scene())
        return;
    // A victory has already called this through Settle, and a fight that goes on after a revival
    // leaves this state a second time. So OnShootoutComplete has to bear more than one call in a
    // fight.
    Scene()->OnShootoutComplete();
    SaveGameService::SaveGame();
}

// Once a fight he is asked whether it is over.
void FSM_Shootout::State_Gameplay_Defeat_OnEnter(StateMachine&, const AnyValue&)
{
    // With the revival used up there is nothing left to ask, and the results state settles the
    // defeat.
    if (hasRevived)
        fsm->ChangeState("Gameplay_PostCombatResults", false);
    else
        Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Shootout_Defeat);
}

int FSM_Shootout::RevivalCost()
{
    return SettingsAssets::Get<WeaponSettings>()->revivalCost_HardCurrency;
}

// No save holds the fight. So he pays when it has ended: whoever leaves it before has bought nothing.
bool FSM_Shootout::BuyRevival()
{
    if (hasRevived || !CurrencyService::CanAfford(CurrencyTypes::Hard, RevivalCost(), true))
        return false;
    Revive();
    // Set only after Revive, which throws when the revival is used up: then nothing is owed.
    owesRevival = true;
    return true;
}

void FSM_Shootout::Revive()
{
    // The flag is set by the same step that tests it, so a second call throws before it touches
    // the scene.
    if (std::exchange(hasRevived, true))
        throw GameException("Already used revive once for shootout");
    Scene()->ReviveAllPlayers();
    EventManager::FireGuarded(Au_ShootoutReviveCapo{}, std::string("ShootOut"));
    // Gameplay_Main does nothing on entering, so the fight goes on from where the scene stands.
    fsm->ChangeState("Gameplay_Main");
}

// The end

// A victory with the last shot, a defeat once he has given up.
void FSM_Shootout::Settle(bool won)
{
    if (Scene())
        Scene()->OnShootoutComplete();
    // The exchange clears the debt as it is read, so the price is taken once at most, and only in
    // a fight that gets settled.
    if (std::exchange(owesRevival, false))
        Service::Get<CurrencyService>().Spend(CurrencyTypes::Hard, RevivalCost(), "shootout_revive");
    settled = SettledFight::Settle(shootoutInfo, won);
}

void FSM_Shootout::State_Gameplay_PostCombatResults_OnEnter(StateMachine&, const AnyValue&)
{
    // A victory was settled by OnWon. If nothing is settled yet, the player has lost and either
    // given up or used his revival before.
    if (!settled)
        Settle(false);

    // The same time ends the fight's music and delays the next, so the two follow each other.
    Sound::Stop("Music_Shootout", AudioService::silenceBeforeFanfare);
    Sound::Play("Music_PostShootout", {.delay = AudioService::silenceBeforeFanfare});

    const PanelID panel = shootoutInfo.IsDebtCollection() ? UIPanelIds::Shootout_PostCombatResults_DC
                                                          : UIPanelIds::Shootout_PostCombatResults;
    // The panel is filled before it is shown. Both kinds of fight use the same panel class under
    // different ids.
    Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_PostCombatResults>(panel).ApplyShootoutResults(
        *settled, shootoutInfo.PlayerCapos);
    Service::Get<DunmarrowUIPanelService>().Show(panel);
    Service::Get<DunmarrowUIPanelService>().HideHUD(); // of the fight, which nobody shall see again behind the results
}

void FSM_Shootout::State_Gameplay_StartNext_OnEnter(StateMachine&, const AnyValue& payload)
{
    if (auto fight = payload.As<ShootoutInfo>())
        shootoutInfo = *fight;
    // This way passes by LoadShootoutScene, which otherwise brings the loading screen. The stage
    // stays loaded, and LoadShootout makes it ready for the new fight.
    Service::Get<DunmarrowUIPanelService>().ShowLoadingScreen(ScreenType::DebtCollection);
    fsm->ChangeState("ShootoutSceneLoading");
}

void FSM_Shootout::Leave()
{
    if (settled)
        AppReviewService::PromptAppReview();
    else
        Log::Warning("Changing to the city overview without shootout results");
    // This is the root machine, where ConstructShootoutFSM has added a transition to each of these
    // two states. Leaving "ShootOut" then runs State_Shootout_OnExit.
    fsm->GetStateMachine().ChangeState(shootoutInfo.IsDebtCollection() ? "Mansion" : "CityOverview",
                                       settled ? AnyValue(settled->result) : AnyValue());
}

// Whatever way he leaves by, none of the fight's questions and screens follows him.
void FSM_Shootout::ClosePanels()
{
    using namespace UIPanelIds;
    for (PanelID panel :
         {Shootout_BossEncounter, Shootout_Defeat, Shootout_PostCombatResults, Shootout_PostCombatResults_DC,
          Mansion_PreShootout_DC, Mansion_CapoDetails, Shootout_Inventory, Tutorial})
        if (Service::Get<DunmarrowUIPanelService>().PanelIsActive(panel))
            Service::Get<DunmarrowUIPanelService>().Hide(panel);
}

void FSM_Shootout::State_Shootout_OnExit(StateMachine&)
{
    ClosePanels();
    if (Scene())
        Scene()->Clear();
    // Dropped only after Clear, since Scene() reads this reference and would find nothing to
    // clear.
    Service::Get<ShootoutService>().ActiveShootoutScene = nullptr;
    Service::Get<DunmarrowUIPanelService>().HideHUD();
    Service::Get<CurrencyService>().ShowUnseenGains(); // whatever way he has left
}
