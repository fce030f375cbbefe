/*
 * Opens cases for the automated player, those of people at the store's counter and those of things
 * in its equipment part. For people one task does a whole visit: waiting cases, then free ones,
 * then perhaps a gold one that he buys, and at last a new draw of what he wants from the gold
 * store. For things a commercial goes first; otherwise he buys one case, with the kinds in
 * rotation and by turns with furniture. That turn is shared through buysFurnitureNext, while the
 * rotation lives in nextKind.
 */
#include "game/city/city_overview_service.h"
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/people/capo_service.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_service.h"
#include "game/records/global_state.h"
#include "game/state/currency_service.h"
#include "game/state/openings.h"
#include "game/store/free_case.h"
#include "game/ui/panels/ui_panel_ids.h"

#include <algorithm>

// Cases of people

static constexpr std::array grades = {EBriefcaseType::Silver, EBriefcaseType::Gold, EBriefcaseType::Diamond};

static SceneObject& TileOf(EBriefcaseType grade)
{
    return Errands::StorePart(Format("Counter/Goods/Row/{0}", grade));
}

// He looks at what was in it, and is back at the counter. Nothing opens when his tap met the moment in which it is due.
static Task<> Async_TakeFreeCase()
{
    const std::string operation = FreeCase::IsDue() ? "UI_OpenFreeCase" : "UI_WatchAd";
    co_await Finger::Tap(&TileOf(EBriefcaseType::Silver), operation);
    co_await Errands::WaitForCase(3);
    co_await Errands::GoBack(UIPanelIds::Store);
}

static bool IsFreeCaseThere()
{
    // Two ways lead to the same tile: the case is due by itself, or a commercial brings it.
    // Without TakesPresents neither counts.
    return BalanceBot::TakesPresents &&
           (FreeCase::IsDue() || FSM_BalanceBot::CanWatch(PlacementId::STORE_SILVER_BRIEFCASE));
}

// The draw alone doesn't buy: presents must be allowed, the gold case must exist and its small
// pack must be affordable. The query and the task both ask this, as the cases opened in between
// take time.
static bool BuysCase()
{
    const BriefcaseRef gold = BriefcaseService::TryGetBriefcase(BriefcaseService::MakeOf(EBriefcaseType::Gold));
    return BalanceBot::TakesPresents && gold &&
           FSM_BalanceBot::goldStoreProbabilityGroup.CurrentProbabilityActionType ==
               ProbabilityActionType::BuyBriefcase_Premium &&
           CurrencyService::CanAfford(CurrencyTypes::Hard, gold->SmallBundlePurchaseData.PurchaseCost);
}

// Each grade has a tile of its own, and opens at once whatever waits of it. The free case has its place where no other
// one of Silver waits.
static Task<> Async_OpenStoreAndBriefcase()
{
    co_await Errands::OpenStore("Counter");
    for (EBriefcaseType grade : grades)
    {
        // Counted before the tap, because the number decides below whether he claims one or
        // several. A grade with nothing waiting is passed over, as there is nothing to claim.
        const size_t waiting = CaseReveal::Waiting(grade).size();
        if (waiting == 0)
            continue;
        co_await Finger::Tap(&TileOf(grade), "UI_ShowDetails");
        co_await Finger::Tap(UIPanelIds::ItemDetails, "UI_Claim", waiting > 1);
        co_await Errands::WaitForCase();
        // Back to the store and not out of it, so that the next tile can be tapped.
        co_await Errands::GoBack(UIPanelIds::Store);
    }
    // Asked anew after each case. A tap that opened nothing is simply tried again, and the loop
    // ends when no case is due and no commercial is left for him.
    while (IsFreeCaseThere())
        co_await Async_TakeFreeCase();
    if (BuysCase())
    {
        co_await Finger::Tap(&TileOf(EBriefcaseType::Gold), "UI_ShowDetails");
        co_await Finger::Tap(UIPanelIds::ItemDetails, "UI_Buy", 1);
        co_await Errands::WaitForCase();
    }
    co_await Errands::GoBack();
    // The draw stands until the visit is over, since BuysCase reads it above. Rolling earlier
    // could cancel the purchase for which he came.
    FSM_BalanceBot::goldStoreProbabilityGroup.RollProbabilityActions();
}

// A card waits for cases, or for more people than he has.
static bool IsAskedToOpenCases()
{
    // A mission for 5 people counts while he has 4. Once he has 5, what it lacks is their level,
    // and more cases are not asked for.
    return std::ranges::any_of(Errands::UnmetMissions(),
                               [](const MissionRef& mission)
                               {
                                   return mission->ConditionType == MissionCondition::Open_Briefcase ||
                                          (mission->ConditionType == MissionCondition::Total_X_Level_Y_Capo &&
                                           mission->count > CapoService::NumHiredCapos());
                               });
}

bool FSM_BalanceBot::Query_City_Briefcase()
{
    if (!Openings::IsOpen(Feature::Tabs) || Service::Get<CityOverviewService>().CurrencyPerMinute() <= 0)
        return false;
    // Something free or wanted is reason enough to go, and the visit opens whatever else waits as
    // well.
    if (IsFreeCaseThere() || BuysCase())
        return RunAsyncTask(Async_OpenStoreAndBriefcase(), "Open Briefcase");
    // Cases that merely wait are left alone until a mission asks for them, the required missions
    // are done, or the draw is for a gold case, even one that he can't pay for yet.
    const bool opensAnyway =
        goldStoreProbabilityGroup.CurrentProbabilityActionType == ProbabilityActionType::BuyBriefcase_Premium ||
        Service::Get<MissionService>().HasCompletedRequiredMissions();
    const bool hasAny = std::ranges::any_of(grades, [](EBriefcaseType g) { return !CaseReveal::Waiting(g).empty(); });
    return hasAny && (opensAnyway || IsAskedToOpenCases()) &&
           RunAsyncTask(Async_OpenStoreAndBriefcase(), "Open Briefcase");
}

// Cases of things

static size_t nextKind = 0; // another one each time

static Task<> Async_OpenEquipmentCase(EBriefcaseTypes type, std::string operation)
{
    co_await Errands::OpenStore("Equipment");
    co_await Finger::Tap(&Errands::StorePart(Format("Equipment/Row/{0}", type)), operation);
    co_await Errands::WaitForCase();
    co_await Errands::GoBack();
}

static Task<> Async_BuyEquipmentCase(EBriefcaseTypes type, bool isLarge)
{
    const std::string operation = isLarge ? "UI_Purchase_LargeCase" : "UI_Purchase_SmallCase";
    // Turn and rotation move on only after the case has been opened. A case from a commercial runs
    // the inner task directly and changes neither, as it costs no coins.
    co_await Async_OpenEquipmentCase(type, operation);
    FSM_BalanceBot::buysFurnitureNext = true;
    ++nextKind;
}

// Its first one he has got for nothing.
static bool CanWatchForCase(EBriefcaseTypes type)
{
    return BriefcaseService::IsUnlocked(type) && !BriefcaseService::IsFirstPurchase(type) &&
           FSM_BalanceBot::CanWatch(BriefcaseService::SponsorOf(type).AdPlacementId);
}

// The first large one is free, and opens up once he has seen the case in the store.
bool FSM_BalanceBot::Query_City_EquipmentCase()
{
    if (!Errands::AreTabsOpen())
        return false;
    const auto& kinds = BriefcaseService::EquipmentCases;
    // Stands before the question of whose turn it is, so that furniture never holds back a
    // commercial.
    for (EBriefcaseTypes type : kinds)
        if (CanWatchForCase(type))
            return RunAsyncTask(Async_OpenEquipmentCase(type, "UI_WatchAd"), Format("Watch For Case: {0}", type));
    // It is the furniture's turn, so he leaves the coins alone. A mission that asks for cases
    // overrides this, and so does having no room to furnish, or he would wait for nothing.
    if (buysFurnitureNext && CanFurnish() && !IsAskedToOpenCases())
        return false;
    for (size_t i = 0; i < kinds.size(); ++i)
    {
        // With three kinds and nextKind at 4 the order is 1, 2, 0. A kind that is locked or too
        // dear is passed over, so the rotation can't get stuck on it.
        const EBriefcaseTypes type = kinds[(nextKind + i) % kinds.size()];
        const BriefcaseRef briefcase = BriefcaseService::TryGetBriefcase(type);
        if (!briefcase || !BriefcaseService::AreUnlockRequirementsMet(type))
            continue;
        // The large pack is tried first, and the small one only when he can't afford that.
        for (const bool isLarge : {true, false})
        {
            const auto& pack = isLarge ? briefcase->LargeBundlePurchaseData : briefcase->SmallBundlePurchaseData;
            if (CurrencyService::CanAfford(CurrencyTypes::Mansion, BriefcaseService::PriceOf(type, pack)))
                return RunAsyncTask(Async_BuyEquipmentCase(type, isLarge), Format("Open Case: {0}", type));
        }
    }
    return false;
}
