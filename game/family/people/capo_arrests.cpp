/*
 * Sends a capo to jail after a fight and lets him out by time or by bail. ArrestAfterFight sets
 * his job and the start and end of his time; from then on TicksInJail compares that end with the
 * clock. GetUntoldPrisoner and TellOfPrisoner bring the player the news, and the save keeps what
 * was told last. PayBail moves the end to now, but he keeps the job until PickUp clears it.
 */
#include "engine/core/value_types.h"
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
#include "game/state/generic_save_data.h"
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

// What the player has heard of somebody since his arrest. The save knows it.
enum class JailNews
{
    // The order counts: GetUntoldPrisoner compares with <, so later news needs the greater value.
    // The numbers are in the save and have to stay as they are.
    None,
    Arrest,
    Release // his time is over
};

static std::string NewsKey(const Capo& capo)
{
    return "JailNews_" + ToText(capo.InstanceGUID.value_or(0));
}

static JailNews LastNews(const Capo& capo)
{
    return JailNews(GenericSaveData::GetInt(NewsKey(capo), int(JailNews::None)));
}

static void SetLastNews(const Capo& capo, JailNews news)
{
    GenericSaveData::SetInt(NewsKey(capo), int(news));
}

// Takes the weakest of the team who is neither posted in a building nor in jail. While somebody
// has time to serve, nobody else is taken; a prisoner who only waits to be fetched doesn't prevent
// it.
void CapoService::ArrestAfterFight(const std::vector<int>& team)
{
    auto isInJail = [](const CapoRef& capo) { return capo->Job == Capo::JobType::Jail; };
    auto hasTimeToServe = [&](const CapoRef& capo) { return isInJail(capo) && TicksInJail(*capo) > 0; };
    if (!Openings::IsOpen(Feature::Arrests) || UvUtils::Exists(HiredCapos(), hasTimeToServe))
        return;
    std::vector<CapoRef> idle = HiredCapos();
    std::erase_if(idle,
                  [&](const CapoRef& capo) {
                      return capo->AssignedBuildingGUID || isInJail(capo) ||
                             !UvUtils::Contains(team, capo->InstanceGUID.value_or(0));
                  });
    if (idle.empty())
        return;
    // With power levels 40, 25 and 25 it is the second, as min_element takes the first of equals.
    // An empty list has to be ruled out before, since the result is dereferenced.
    const CapoRef capo = *std::ranges::min_element(
        idle, {}, [](const CapoRef& capo) { return PowerLevelService::GetCapoPowerLevel(*capo); });
    capo->AssignJobType(Capo::JobType::Jail);
    capo->JailReason = Capo::JailReasonType::FailedShootout;
    // The rate is fixed now, so that later changes of the city's income don't alter the bail.
    capo->CurrencyPerMinuteAtArrest = CityIncome::CurrencyPerMinute_NonZero;
    capo->ArrestedStartTime = TimeOfArrests();
    capo->ArrestedEndTime = capo->ArrestedStartTime + UvUtils::MinutesToTicks(settings->arrestMins);
    // News of an earlier arrest would hide this one: a Release left in the save isn't below
    // anything new.
    SetLastNews(*capo, JailNews::None);
}

static JailNews NewsOf(const Capo& prisoner)
{
    return CapoService::TicksInJail(prisoner) > 0 ? JailNews::Arrest : JailNews::Release;
}

CapoService::CapoRef CapoService::GetUntoldPrisoner()
{
    // If his time ends before the arrest was told, None is still below Release, and the player
    // hears of the release alone.
    auto isUntold = [](const CapoRef& capo)
    { return capo->Job == Capo::JobType::Jail && LastNews(*capo) < NewsOf(*capo); };
    const CapoRef* found = UvUtils::Find(HiredCapos(), isUntold);
    return found ? *found : nullptr;
}

void CapoService::TellOfPrisoner()
{
    // The pointer is used without a check, so GetUntoldPrisoner has to have found somebody before
    // this is called.
    const CapoRef prisoner = GetUntoldPrisoner();
    const JailNews news = NewsOf(*prisoner);
    // Noted and saved before the events go out, so that the same news isn't found untold again
    // after a restart.
    SetLastNews(*prisoner, news);
    SaveGameService::SaveGame();
    const LocID line = news == JailNews::Arrest ? "Jail_Arrested" : "Jail_CanBePickedUp";
    EventManager::FireGuarded(TextNotificationData{line, NameOf(*prisoner), 5}, this);
    if (news == JailNews::Arrest)
        EventManager::FireGuarded(Au_SendCapoToJail{}, this);
}

std::int64_t CapoService::TicksInJail(const Capo& capo)
{
    return std::max<std::int64_t>(0, capo.ArrestedEndTime - TimeOfArrests());
}

bool CapoService::CanBePickedUp(const Capo& capo)
{
    return capo.Job == Capo::JobType::Jail && TicksInJail(capo) == 0;
}

// What the city earns in the time that he has left.
double CapoService::GetBailCost(const Capo& capo)
{
    // At 200 a minute with 30 minutes left it is 6000, and it falls towards 0 as the time runs.
    return capo.CurrencyPerMinuteAtArrest * UvUtils::TicksToMinutes(TicksInJail(capo));
}

// His time is over then, also after a restart, and whatever becomes of the clock.
bool CapoService::PayBail(Capo& capo)
{
    const double cost = GetBailCost(capo);
    // Spend comes last, so that nothing is paid when another condition refuses.
    if (capo.Job != Capo::JobType::Jail || capo.ArrestedEndTime <= TimeOfArrests() ||
        CurrencyService::IsCashForFirstBusiness() ||
        !Service::Get<CurrencyService>().Spend(CurrencyTypes::Soft, cost, "bail"))
        return false;
    capo.ArrestedStartTime = capo.ArrestedEndTime = TimeOfArrests();
    // The player has paid for it himself, so the release counts as told.
    SetLastNews(capo, JailNews::Release);
    SaveGameService::SaveGame();
    return true;
}

void CapoService::PickUp(const CapoRef& capo)
{
    // The time left isn't looked at here: CanBePickedUp tells whether a prisoner may go.
    if (capo->Job == Capo::JobType::Hospitalised)
        return ReleaseCapoFromHospital(capo);
    capo->ClearJobType();
    SaveGameService::SaveGame();
    onCapoReleased_Hospital(capo);
}
