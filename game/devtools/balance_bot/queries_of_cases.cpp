#include "game/city/city_overview_service.h"
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/people/capo_service.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_service.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/ui_panel_ids.h"

#include <algorithm>

static SceneObject& StorePart(std::string_view path)
{
    return *Finger::ObjectOf(UIPanelIds::Store).FindChild(Format("Window/Content/{0}", path));
}

static Task<> OpenStore(std::string tab)
{
    co_await Errands::OpenTab(NavigationTarget::Store, UIPanelIds::Store);
    co_await Finger::Tap(&StorePart("Tabs/" + tab));
}

// Cases of people

static constexpr std::array grades = {EBriefcaseType::Silver, EBriefcaseType::Gold, EBriefcaseType::Diamond};

// Each grade has a tile of its own, and opens at once whatever waits of it.
static Task<> Async_OpenStoreAndBriefcase()
{
    co_await OpenStore("Counter");
    for (EBriefcaseType grade : grades)
    {
        const size_t waiting = CaseReveal::Waiting(grade).size();
        if (waiting == 0)
            continue;
        co_await Finger::Tap(&StorePart(Format("Counter/Goods/Row/{0}", grade)), "UI_ShowDetails");
        co_await Finger::Tap(UIPanelIds::ItemDetails, "UI_Claim", waiting > 1);
        co_await Errands::WaitForCase();
        co_await Errands::GoBack(UIPanelIds::Store);
    }
    co_await Errands::GoBack();
    FSM_BalanceBot::goldStoreProbabilityGroup.RollProbabilityActions();
}

// A card waits for cases, or for more people than he has.
static bool IsAskedToOpenCases()
{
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
    if (CityOverviewService::CityIndex() == 0 || Service::Get<CityOverviewService>().CurrencyPerMinute() <= 0)
        return false;
    const bool opensAnyway =
        goldStoreProbabilityGroup.CurrentProbabilityActionType == ProbabilityActionType::BuyBriefcase_Premium ||
        Service::Get<MissionService>().HasCompletedRequiredMissions();
    const bool hasAny = std::ranges::any_of(grades, [](EBriefcaseType g) { return !CaseReveal::Waiting(g).empty(); });
    return hasAny && (opensAnyway || IsAskedToOpenCases()) &&
           RunAsyncTask(Async_OpenStoreAndBriefcase(), "Open Briefcase");
}

// Cases of things

static size_t nextKind = 0; // another one each time

static Task<> Async_OpenEquipmentCase(EBriefcaseTypes type, bool isLarge)
{
    co_await OpenStore("Equipment");
    co_await Finger::Tap(&StorePart(Format("Equipment/Row/{0}", type)),
                         isLarge ? "UI_Purchase_LargeCase" : "UI_Purchase_SmallCase");
    co_await Errands::WaitForCase();
    FSM_BalanceBot::buysFurnitureNext = true;
    ++nextKind;
    co_await Errands::GoBack();
}

// The first large one is free, and opens up once he has seen the case in the store.
bool FSM_BalanceBot::Query_City_EquipmentCase()
{
    if (!Errands::AreTabsOpen() || (buysFurnitureNext && CanFurnish() && !IsAskedToOpenCases()))
        return false;
    const auto& kinds = BriefcaseService::EquipmentCases;
    for (size_t i = 0; i < kinds.size(); ++i)
    {
        const EBriefcaseTypes type = kinds[(nextKind + i) % kinds.size()];
        const Briefcase* briefcase = BriefcaseService::TryGetBriefcase(type);
        if (!briefcase || !BriefcaseService::AreUnlockRequirementsMet(type))
            continue;
        for (const bool isLarge : {true, false})
        {
            const auto& pack = isLarge ? briefcase->LargeBundlePurchaseData : briefcase->SmallBundlePurchaseData;
            if (CurrencyService::CanAfford(CurrencyTypes::Mansion, BriefcaseService::PriceOf(type, pack)))
                return RunAsyncTask(Async_OpenEquipmentCase(type, isLarge), Format("Open Case: {0}", type));
        }
    }
    return false;
}
