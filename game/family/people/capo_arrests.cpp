#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/family/rewards/reward_cards.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/time_units.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/records/global_state.h"
#include "game/state/currency_service.h"
#include "game/state/openings.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/hud.h"

#include <algorithm>

// Who goes to jail, and how he gets out.

static std::int64_t TimeOfArrests()
{
    return Service::Get<TimeService>().TimeUTC().ticks;
}

void CapoService::ArrestAfterFight(const std::vector<int>& team)
{
    auto isInJail = [](const CapoRef& capo) { return capo->Job == Capo::JobType::Jail; };
    if (!Openings::IsOpen(Feature::Arrests) || UvUtils::Exists(HiredCapos(), isInJail))
        return;
    std::vector<CapoRef> idle = HiredCapos();
    std::erase_if(idle, [&](const CapoRef& capo)
                  { return capo->AssignedBuildingGUID || !UvUtils::Contains(team, capo->InstanceGUID.value_or(0)); });
    if (idle.empty())
        return;
    const CapoRef capo = *std::ranges::min_element(
        idle, {}, [](const CapoRef& capo) { return PowerLevelService::GetCapoPowerLevel(*capo); });
    capo->AssignJobType(Capo::JobType::Jail);
    capo->JailReason = Capo::JailReasonType::FailedShootout;
    capo->CurrencyPerMinuteAtArrest = CityIncome::CurrencyPerMinute_NonZero;
    capo->ArrestedStartTime = TimeOfArrests();
    capo->ArrestedEndTime = capo->ArrestedStartTime + UvUtils::MinutesToTicks(settings->arrestMins);
    arrested = capo;
}

void CapoService::TellOfArrest()
{
    EventManager::FireGuarded(TextNotificationData{"Jail_Arrested", NameOf(*arrested), 5}, this);
    EventManager::FireGuarded(Au_SendCapoToJail{}, this);
    arrested = nullptr;
}

std::int64_t CapoService::TicksInJail(const Capo& capo)
{
    return std::max<std::int64_t>(0, capo.ArrestedEndTime - TimeOfArrests());
}

// What the city earns in the time that he has left.
double CapoService::GetBailCost(const Capo& capo)
{
    return capo.CurrencyPerMinuteAtArrest * UvUtils::TicksToMinutes(TicksInJail(capo));
}

// His time is over then, also after a restart, and whatever becomes of the clock.
bool CapoService::PayBail(Capo& capo)
{
    const double cost = GetBailCost(capo);
    if (capo.Job != Capo::JobType::Jail || capo.ArrestedEndTime <= TimeOfArrests() ||
        CurrencyService::IsCashForFirstBusiness() ||
        !Service::Get<CurrencyService>().Spend(CurrencyTypes::Soft, cost, "bail"))
        return false;
    capo.ArrestedStartTime = capo.ArrestedEndTime = TimeOfArrests();
    SaveGameService::SaveGame();
    return true;
}

void CapoService::PickUp(const CapoRef& capo)
{
    if (capo->Job == Capo::JobType::Hospitalised)
        return ReleaseCapoFromHospital(capo);
    capo->ClearJobType();
    SaveGameService::SaveGame();
    onCapoReleased_Hospital(capo);
}
