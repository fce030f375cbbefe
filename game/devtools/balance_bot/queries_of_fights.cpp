#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/draw/camera.h"
#include "engine/loop/time.h"
#include "engine/ui/pointer.h"
#include "game/city/city_overview_service.h"
#include "game/devtools/balance_bot/balance_bot_diary.h"
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/fight_hand.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/missions/mission_service.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/panels/hud_shootout.h"
#include "game/shootout/panels/pnl_pre_shootout.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/loc_manager.h"

#include <algorithm>

using TeamList = std::vector<std::shared_ptr<Capo>>;

static bool IsOpenInFight(PanelID panel)
{
    return Service::Get<DunmarrowUIPanelService>().PanelIsActive(panel);
}

// Both sides

struct Rivals
{
    double power = 0; // as the choice of a team shows it
    std::vector<Capo::Stats> classes;
};

static std::map<int, Rivals> knownRivals; // of this city, by their block

static Rivals RivalsOf(const ShootoutInfo& fight)
{
    Rivals rivals{.power = fight.RivalPowerLevel()};
    for (const auto& rival : fight.RivalCapos.GetAllRivalDatas())
        rivals.classes.push_back(rival->UnitClass());
    return rivals;
}

static const Rivals& RivalsAt(const CityBuilding_Block& block)
{
    auto [found, isNew] = knownRivals.try_emplace(block.InstanceGUID());
    if (isNew)
        found->second = RivalsOf(ShootoutInfo::ForBlock(Service::Get<CityOverviewService>().CurrentCitySettings(),
                                                        CityOverviewService::CityIndex(), block.InstanceGUID()));
    return found->second;
}

void FSM_BalanceBot::OnCityChanged()
{
    knownRivals.clear();
    healCaposProbability.RollProbability();
    buyGoldWhenEmptyProbability.RollProbability();
}

// How well a class does against theirs: above 1 is better than they do.
static double AdvantageOver(const Rivals& rivals, Capo::Stats ours)
{
    const auto& damage = Service::Get<DamageService>();
    double sum = 0;
    for (Capo::Stats theirs : rivals.classes)
        sum += damage.GetAttributeDamageModifier(ours, theirs) / damage.GetAttributeDamageModifier(theirs, ours);
    return sum / double(rivals.classes.size());
}

// What somebody is worth against them
static double PowerAgainst(const Rivals& rivals, const std::shared_ptr<Capo>& capo)
{
    return PowerLevelService::GetCapoPowerLevel(*capo) * AdvantageOver(rivals, capo->UnitClass());
}

static double PowerAgainst(const Rivals& rivals, const TeamList& team)
{
    double power = 0;
    for (const auto& capo : team)
        power += PowerAgainst(rivals, capo);
    return power;
}

static TeamList TeamAgainst(const Rivals& rivals, int size)
{
    TeamList team = CapoService::HiredCapos();
    std::erase_if(team,
                  [](const auto& capo) {
                      return !capo->HasWeaponEquipped() || capo->Job == Capo::JobType::Jail ||
                             capo->Job == Capo::JobType::Hospitalised;
                  });
    std::ranges::stable_sort(team, std::greater(), [&](const auto& capo) { return PowerAgainst(rivals, capo); });
    team.resize(std::min(team.size(), size_t(size)));
    return team;
}

static bool IsHurt(const std::shared_ptr<Capo>& capo)
{
    return capo->GetCurrentHealthNormalised() < 0.95;
}

static double HealCost(const TeamList& team)
{
    double cost = 0;
    for (const auto& capo : team)
        if (capo->GetCurrentHealthNormalised() < 1)
            cost += Service::Get<CapoService>().Settings().GetCapoHealCost(*capo);
    return std::ceil(cost);
}

// The way into a fight

static Task<> ChooseTeam(PanelID chooser, TeamList team)
{
    co_await Errands::WaitFor(chooser);
    const auto& panel = Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_PreShootout>(chooser);
    const Ref<SceneObject> roster(panel.GetObject().FindChild("Window/Roster"));
    for (const auto& capo : TeamList(panel.AssignedCapos()))
        if (!UvUtils::Contains(team, capo))
            co_await Errands::TapCard(roster, capo);
    for (const auto& capo : team)
        if (!UvUtils::Contains(panel.AssignedCapos(), capo))
            co_await Errands::TapCard(roster, capo);
}

static Task<> Async_PrepareShootout(Ref<CityBuilding_Block> block, TeamList team)
{
    co_await Errands::SelectBuilding(block);
    co_await ChooseTeam(UIPanelIds::CityOverview_PreShootout, team);
    if (std::ranges::any_of(team, IsHurt))
        co_await Finger::Tap(UIPanelIds::CityOverview_PreShootout, "UI_HealAll");
    BalanceBotDiary::BeginFight(*block, PowerLevelService::GetTeamPowerLevel(team) / RivalsAt(*block).power);
    co_await Finger::Tap(UIPanelIds::CityOverview_PreShootout, "UI_OnStartShootout");
    FSM_BalanceBot::hasFoughtInThisVisit = true;
    FSM_BalanceBot::ChangeState_Shootout();
}

static bool IsOpenUpgradeMission(const MissionRef& mission)
{
    if (mission->ConditionType != MissionCondition::Upgrade_Building_X_To_Level_Y)
        return false;
    const CityBuilding_Block* building = CityOverviewService::CityScene()->GetBuildingByGUID(mission->buildingGuid);
    return building && building->IsOwned();
}

static bool AsksForFight(const MissionRef& mission, const CityBuilding_Block& block)
{
    return mission->ConditionType == MissionCondition::Win_Shootout ||
           (mission->ConditionType == MissionCondition::Unlock_Building_X &&
            mission->buildingGuid == block.InstanceGUID());
}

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
        const float share = (isLast ? minPowerLevelPercent_Boss : minPowerLevelPercent_Generic) +
                            (hasFoughtInThisVisit ? powerLevelPercentLossMultiplier : 0);
        const TeamList team = TeamAgainst(RivalsAt(*block), block->Metadata().TotalAssignableShootoutCapos);
        BalanceBotDiary::WantFight(*block);
        if (team.empty() || PowerAgainst(RivalsAt(*block), team) < RivalsAt(*block).power * share)
            return false; // only the mansion could help
        if (std::ranges::any_of(team, IsHurt) && !(healCaposProbability.CanPerformAction() &&
                                                   CurrencyService::CanAfford(CurrencyTypes::Hard, HealCost(team))))
            return false; // they get well
        return RunAsyncTask(Async_PrepareShootout(block, team),
                            "Prepare Shootout: " + LocManager::GetTextViaLocHashID(block->Metadata().NameLocId));
    }
    return false;
}

// For a debt: it hurts nobody

static Task<> Async_FightForDebt(TeamList team, double ratio)
{
    co_await Errands::OpenRoom(MansionRoomType::Garden, UIPanelIds::Mansion_DebtCollectors);
    co_await Finger::Tap(UIPanelIds::Mansion_DebtCollectors, "UI_StartShootout");
    co_await ChooseTeam(UIPanelIds::Mansion_PreShootout_DC, team);
    BalanceBotDiary::Write(Format("fights for a debt with {0} of the rivals' power", ToText(ratio, "0.00")));
    co_await Finger::Tap(UIPanelIds::Mansion_PreShootout_DC, "UI_OnStartShootout");
    FSM_BalanceBot::ChangeState_Shootout();
}

// As long as he wins and the visit lasts.
bool FSM_BalanceBot::Query_Mansion_DebtCollection()
{
    if (!IDebtLadder::Active || !Service::Get<MansionService>().IsRoomUnlocked(MansionRoomType::Garden) ||
        hasLostDebtInThisVisit || gameSessionTimer > gameSessionLength_Seconds)
        return false;
    const int debt = SaveGameService::SaveData().DebtCollectorIndex;
    const Rivals rivals = RivalsOf(ShootoutInfo::ForDebt(IDebtLadder::Active->GetShootout(debt)));
    const TeamList team = TeamAgainst(rivals, ShootoutData::MAX_CAPOS_PER_ROOM);
    if (team.empty() || PowerAgainst(rivals, team) < rivals.power * minPowerLevelPercent_Generic)
        return false;
    return RunAsyncTask(Async_FightForDebt(team, PowerLevelService::GetTeamPowerLevel(team) / rivals.power),
                        Format("Debt Collector Shootout: {0}", debt + 1));
}

// In the fight

static FightHand MakeHand()
{
    FightHand hand({});
    hand.firePerk = [](Actor_Shootout& fighter)
    {
        const auto team = Service::Get<ShootoutService>().GetAllActorsOnTeam(ShootoutTeam::PlayersTeam);
        const size_t place = size_t(std::ranges::find(team, &fighter) - team.begin());
        const SceneObject& hud = Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::HUD).GetObject();
        const auto& faces = hud.FindInChildren<HUD_Shootout>()->PlayerElements();
        if (place < faces.size())
            Finger::TapAtOnce(faces[place]->GetObject());
    };
    hand.tap = [](Actor_Shootout& fighter)
    {
        static constexpr glm::vec3 chest{0, 1, 0};
        const auto& scene = Service::Get<ShootoutService>().ActiveShootoutScene;
        if (const auto place = scene->Camera->WorldToScreen(fighter.GetObject().Position() + chest))
            Pointer::Tap(*place);
    };
    return hand;
}

static FightHand hand = MakeHand();
static double fightBegan = 0;

static Task<> Async_SkipRevive()
{
    co_await Finger::Tap(UIPanelIds::Shootout_Defeat, "CloseScreen");
}

static Task<> Async_ShootoutEOR()
{
    co_await Finger::Tap(UIPanelIds::Shootout_PostCombatResults, "OnClaim");
    co_await Errands::WaitFor("the city", &Errands::IsInCity);
    FSM_BalanceBot::ChangeState_City();
}

static Task<> Async_DebtCollectorEOR()
{
    co_await Finger::Tap(UIPanelIds::Shootout_PostCombatResults_DC, "OnClaim");
    co_await Errands::WaitFor(UIPanelIds::Mansion_DebtCollectors);
    co_await Errands::GoBack();
    FSM_BalanceBot::ChangeState_Mansion();
}

void FSM_BalanceBot::State_Shootout_OnEnter(StateMachine&, const AnyValue&)
{
    hand = MakeHand();
    fightBegan = Time::Now();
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
    if (isRunningAsyncTask())
        return;
    const auto& scene = Service::Get<ShootoutService>().ActiveShootoutScene;
    if (IsOpenInFight(UIPanelIds::Shootout_Defeat))
        RunAsyncTask(Async_SkipRevive(), "Skip Revive");
    else if (IsOpenInFight(UIPanelIds::Shootout_PostCombatResults))
        RunAsyncTask(Async_ShootoutEOR(), "Shootout Over");
    else if (IsOpenInFight(UIPanelIds::Shootout_PostCombatResults_DC))
        RunAsyncTask(Async_DebtCollectorEOR(), "Debt Collector Shootout Over");
    else if (scene && scene->IsFighting())
        hand(*scene);
    else if (Errands::IsInCity())
        ChangeState_City();
    if (Time::Now() - fightBegan < longestFight)
        return;
    fightBegan = Time::Now();
    Log::Error("A fight has taken the automated player ten minutes");
}

void FSM_BalanceBot::OnShootoutResult(const AnyValue&, const ShootoutResultEvent& fight)
{
    BalanceBotDiary::EndFight(fight.result);
    if (fight.result.Result)
        return;
    if (fight.result.BuildingGUID == -1)
        hasLostDebtInThisVisit = true;
    else
        powerLevelPercentLossMultiplier += SHOOTOUT_LOSS_OFFSET;
}

// Who has served his time

static Task<> Async_PickUpCapo(std::shared_ptr<Capo> capo, Ref<CityBuilding_Block> building)
{
    co_await Errands::SelectBuilding(building);
    co_await Finger::Tap(UIPanelIds::CityOverview_BuildingSelect, "UI_ShowCapoSelectClicked");
    co_await Errands::WaitFor(UIPanelIds::CapoSelect);
    co_await Errands::TapCard(UIPanelIds::CapoSelect, capo);
    co_await Finger::Tap(UIPanelIds::CapoJail, "UI_PickUpCapo");
    co_await Errands::GoBack();
}

// He is found among those who could work at a business of his class.
bool FSM_BalanceBot::Query_City_Jail()
{
    const std::int64_t now = Service::Get<TimeService>().TimeUTC().ticks;
    for (const auto& capo : CapoService::HiredCapos())
        if (capo->Job == Capo::JobType::Jail && capo->ArrestedEndTime <= now)
            for (const Ref<CityBuilding_Block>& building : CityOverviewService::CityScene()->PurchasableBuildings())
                if (building->IsOwned() && building->Metadata().TargetStats == capo->UnitClass())
                    return RunAsyncTask(Async_PickUpCapo(capo, building), "Pick Up Capo: " + capo->Name());
    return false;
}
