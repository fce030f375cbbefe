/*
 * Decides when the automated player goes into a fight, plays it, and fetches capos who can be
 * picked up. In the city, a query looks for a rival block that an unmet mission asks for, weighs a
 * team against the cached rivals there and starts a task that heals, launches the fight and
 * changes to the shootout state. In that state each update acts on whatever panel or scene is
 * showing, one task at a time. The result event arrives separately: it closes the diary entry and
 * shifts the power margins, one of which the city query adds to its threshold.
 */
#include "engine/core/log.h"
#include "engine/draw/camera.h"
#include "engine/loop/time.h"
#include "engine/ui/pointer.h"
#include "game/city/city_overview_service.h"
#include "game/devtools/balance_bot/balance_bot_diary.h"
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/fight_hand.h"
#include "game/devtools/balance_bot/fight_team.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_service.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/panels/hud_shootout.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/loc_manager.h"

#include <algorithm>

static bool IsOpenInFight(PanelID panel)
{
    return Service::Get<DunmarrowUIPanelService>().PanelIsActive(panel);
}

// Both sides

static std::map<int, Rivals> knownRivals; // of this city, by their block

// Builds the rivals of a block on first request and keeps them. try_emplace puts in an empty entry
// and tells whether it was new, so the settings are read once for a block. The reference stays
// good while other blocks are added, but not past the clear in OnCityChanged.
static const Rivals& RivalsAt(const CityBuilding_Block& block)
{
    auto [found, isNew] = knownRivals.try_emplace(block.InstanceGUID());
    if (isNew)
        found->second = Rivals(ShootoutInfo::ForBlock(Service::Get<CityOverviewService>().CurrentCitySettings(),
                                                      CityOverviewService::CityIndex(), block.InstanceGUID()));
    return found->second;
}

void FSM_BalanceBot::OnCityChanged()
{
    // The key is the block's GUID alone and the entries come from the settings of the current
    // city, so none may outlive a change of city.
    knownRivals.clear();
    healCaposProbability.RollProbability();
    buyGoldWhenEmptyProbability.RollProbability();
}

static bool IsHurt(const std::shared_ptr<Capo>& capo)
{
    // Small scratches don't count: at 0.96 of his health a capo is fit, at 0.94 he is hurt.
    return capo->GetCurrentHealthNormalised() < 0.95;
}

// The way into a fight

static Task<> Async_PrepareShootout(Ref<CityBuilding_Block> block, TeamList team)
{
    // The block must be selected first, since the steps that follow all work in the pre-shootout
    // panel. Whether healing can be paid for was settled in Query_City_Shootout before this task
    // began.
    co_await Errands::SelectBuilding(block);
    co_await ChooseTeam(UIPanelIds::CityOverview_PreShootout, team);
    if (std::ranges::any_of(team, IsHurt))
        co_await Finger::Tap(UIPanelIds::CityOverview_PreShootout, "UI_HealAll");
    // The diary gets the team's power as a ratio to that of the rivals: above 1 means he goes in
    // as the stronger side.
    BalanceBotDiary::BeginFight(*block, team, PowerLevelService::GetTeamPowerLevel(team) / RivalsAt(*block).power);
    co_await Finger::Tap(UIPanelIds::CityOverview_PreShootout, "UI_OnStartShootout");
    // From here on Query_City_Shootout adds the margin from lost fights to the share of power it
    // demands.
    FSM_BalanceBot::hasFoughtInThisVisit = true;
    FSM_BalanceBot::ChangeState_Shootout();
}

static bool IsOpenUpgradeMission(const MissionRef& mission)
{
    if (mission->ConditionType != MissionCondition::Upgrade_Building_X_To_Level_Y)
        return false;
    // The mission may name a building that isn't in this scene, so the result is checked for null.
    // One that isn't owned doesn't hold up fights.
    const CityBuilding_Block* building = CityOverviewService::CityScene()->GetBuildingByGUID(mission->buildingGuid);
    return building && building->IsOwned();
}

static bool AsksForFight(const MissionRef& mission, const CityBuilding_Block& block)
{
    // A mission to win a shootout is served by any block, one to unlock a building by that very
    // block alone.
    return mission->ConditionType == MissionCondition::Win_Shootout ||
           (mission->ConditionType == MissionCondition::Unlock_Building_X &&
            mission->buildingGuid == block.InstanceGUID());
}

// Settles on the first rival block that a mission asks for. If the team is too weak or hurt for
// it, the query gives up instead of trying a later block. An upgrade mission for an owned building
// rules out fighting altogether.
bool FSM_BalanceBot::Query_City_Shootout()
{
    const std::vector<MissionRef> missions = Errands::UnmetMissions();
    if (std::ranges::any_of(missions, IsOpenUpgradeMission))
        return false;
    for (const Ref<CityBuilding_Block>& block : CityOverviewService::CityScene()->PurchasableBuildings())
    {
        if (!block->IsInteractable() || !block->IsRivalOwned() ||
            std::ranges::none_of(missions, [&](const MissionRef& mission) { return AsksForFight(mission, *block); }))
            continue;
        const bool isLast = block == CityOverviewService::CityScene()->PurchasableBuildings().back();
        // The last purchasable building has a threshold of its own. The loss margin is added to
        // the share, not multiplied: with a share of 0.8 and a margin of 0.1, rivals of power 1000
        // call for 800 before the first fight of a visit and 900 after it.
        const float share = (isLast ? minPowerLevelPercent_Boss : minPowerLevelPercent_Generic) +
                            (hasFoughtInThisVisit ? powerLevelPercentLossMultiplier : 0);
        const Rivals& rivals = RivalsAt(*block);
        const TeamList team = rivals.BestTeam();
        BalanceBotDiary::WantFight(*block);
        // The empty team is ruled out first, so PowerAgainst gets at least one capo.
        if (team.empty() || rivals.PowerAgainst(team) < rivals.power * share)
            return false; // only the mansion could help
        // A hurt team goes only if the roll favours healing and the gold covers the cost for the
        // whole team; Async_PrepareShootout then taps the heal button.
        if (std::ranges::any_of(team, IsHurt) &&
            !(healCaposProbability.CanPerformAction() &&
              CurrencyService::CanAfford(CurrencyTypes::Hard, Service::Get<CapoService>().GetHealCost(team))))
            return false; // they get well
        return RunAsyncTask(Async_PrepareShootout(block, team),
                            "Prepare Shootout: " + LocManager::GetTextViaLocHashID(block->Metadata().NameLocId));
    }
    return false;
}

// In the fight

static FightHand MakeHand()
{
    FightHand hand({});
    // A perk is fired by tapping the fighter's face in the HUD, found by his place in the team, so
    // both lists must have the same order. Someone who isn't found gets the team's size as his
    // place, and the bounds check keeps any place within the faces.
    hand.firePerk = [](Actor_Shootout& fighter)
    {
        const auto team = Service::Get<ShootoutService>().GetAllActorsOnTeam(ShootoutTeam::PlayersTeam);
        const size_t place = size_t(std::ranges::find(team, &fighter) - team.begin());
        const auto& faces = Finger::ObjectOf(UIPanelIds::HUD).FindInChildren<HUD_Shootout>()->PlayerElements();
        if (place < faces.size())
            Finger::TapAtOnce(faces[place]->GetObject());
    };
    hand.tap = [](Actor_Shootout& fighter)
    {
        static constexpr glm::vec3 chest{0, 1, 0};
        const auto& scene = Service::Get<ShootoutService>().ActiveShootoutScene;
        // Aims one unit above the fighter's position rather than at it. If the camera gives no
        // screen position, there is no tap.
        if (const auto place = scene->Camera->WorldToScreen(fighter.GetObject().Position() + chest))
            Finger::TapAtOnce(*place);
    };
    return hand;
}

static FightHand hand = MakeHand();
static double fightBegan = 0;

// Gives the next fight a fresh hand and restarts the clock that State_Shootout_OnUpdate checks.
static void ExpectFight()
{
    hand = MakeHand();
    fightBegan = Time::Now();
}

static Task<> Async_SkipRevive()
{
    co_await Finger::Tap(UIPanelIds::Shootout_Defeat, "CloseScreen");
}

static Task<> Async_ShootoutEOR()
{
    // The offer to multiply the reward comes before the claim, and the state changes only once the
    // city is there, so that city queries don't run against the results screen.
    co_await Errands::WatchAt(UIPanelIds::Shootout_PostCombatResults, PlacementId::EOR_REWARD_MULTIPLIER);
    co_await Finger::Tap(UIPanelIds::Shootout_PostCombatResults, "OnClaim");
    co_await Errands::WaitFor("the city", &Errands::IsInCity);
    FSM_BalanceBot::ChangeState_City();
}

void FSM_BalanceBot::State_Shootout_OnEnter(StateMachine&, const AnyValue&)
{
    ExpectFight();
    // Paired with the removal in State_Shootout_OnExit; without it a second visit would register
    // the handler again.
    EventManager::Listen<ShootoutResultEvent>(&FSM_BalanceBot::OnShootoutResult);
}

void FSM_BalanceBot::State_Shootout_OnExit(StateMachine&)
{
    EventManager::RemoveListener<ShootoutResultEvent>(&FSM_BalanceBot::OnShootoutResult);
    actionTimer = actionInterval_Seconds;
}

// He goes by what he sees: a fight may end in several ways, and the question for gold comes before its result.
void FSM_BalanceBot::State_Shootout_OnUpdate(StateMachine&)
{
    static constexpr double longestFight = 600; // seconds
    // While a task is tapping, nothing below runs, the check for overlong fights included.
    if (isRunningAsyncTask())
        return;
    const auto& scene = Service::Get<ShootoutService>().ActiveShootoutScene;
    // Open panels come before the scene, so a result is dealt with even if the scene still reports
    // fighting. The city comes last and covers a fight that ended without any of these panels.
    if (IsOpenInFight(UIPanelIds::Shootout_Defeat))
        RunAsyncTask(Async_SkipRevive(), "Skip Revive");
    else if (IsOpenInFight(UIPanelIds::Shootout_PostCombatResults))
        RunAsyncTask(Async_ShootoutEOR(), "Shootout Over");
    else if (IsOpenInFight(UIPanelIds::Shootout_PostCombatResults_DC))
        RunAsyncTask(Async_DebtCollectorShootoutEOR(), "Debt Collector Shootout Over");
    else if (scene && scene->IsFighting())
        hand(*scene);
    else if (Errands::IsInCity())
        ChangeState_City();
    // This only reports and doesn't end the fight. As the clock restarts, a fight begun at 100 is
    // reported at about 700 and again at about 1300.
    if (Time::Now() - fightBegan < longestFight)
        return;
    fightBegan = Time::Now();
    Log::Error("A fight has taken the automated player ten minutes");
}

void FSM_BalanceBot::OnShootoutResult(const ShootoutResultEvent& fight)
{
    BalanceBotDiary::EndFight(fight.result);
    ExpectFight(); // for the next debt, perhaps
    // Debts keep a margin of their own: two losses in a row raise it by two offsets, and a win
    // sets it to 0. For other fights a loss raises the margin and a win leaves it as it is.
    if (fight.result.IsDebtCollection())
        powerLevelPercentLossMultiplier_DC =
            fight.result.Result ? 0 : powerLevelPercentLossMultiplier_DC + SHOOTOUT_LOSS_OFFSET;
    else if (!fight.result.Result)
        powerLevelPercentLossMultiplier += SHOOTOUT_LOSS_OFFSET;
}

// Who has served his time

static Task<> Async_PickUpCapo(std::shared_ptr<Capo> capo)
{
    const PanelID dossier = co_await Errands::OpenCapoDetails(capo);
    co_await Finger::Tap(dossier, "UI_PickUpClicked");
    co_await Errands::GoBack();
}

bool FSM_BalanceBot::Query_City_Jail()
{
    // Takes the first capo who can be both picked up and met; others have to wait for a later
    // call.
    for (const auto& capo : CapoService::HiredCapos())
        if (CapoService::CanBePickedUp(*capo) && Errands::CanBeMet(*capo))
            return RunAsyncTask(Async_PickUpCapo(capo), "Pick Up Capo: " + capo->Name());
    return false;
}
