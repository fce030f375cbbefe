/*
 * Lets unhired capos arrive at the door, be hired or leave again. WatchTheDoor drives it with the
 * current time: it first removes those who go, and then, once the mansion is open, spawns the
 * first group or checks for arrivals. A check that succeeds leads to SpawnUnhiredCapo and the
 * rarity roll of GetNewUnhiredCapo. The arrival times and the chances lie in the save data, so the
 * waiting goes on over an absence.
 */
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/helpers/time_units.h"
#include "game/framework/services/service.h"
#include "game/records/mansion_records.h"
#include "game/state/currency_service.h"
#include "game/state/mansion_settings.h"
#include "game/state/openings.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"

#include <cmath>

// Who comes to the door, and when he gives up waiting.

static constexpr Rarity rarestFirst[] = {Rarity::Legendary, Rarity::Epic, Rarity::Rare, Rarity::Common};

// One draw decides. Whoever is passed over has a better chance next time, until he comes.
CapoService::CapoRef CapoService::GetNewUnhiredCapo()
{
    // The chances are indexed by the rarity's value, while rarestFirst gives the order of the
    // roll. A list of another size is started anew, as an index could lie outside it.
    std::optional<std::vector<float>>& chances = SaveGameService::SaveData().currentCapoRarityChances;
    if (!chances || chances->size() != std::size(rarestFirst))
    {
        chances.emplace(std::size(rarestFirst));
        for (Rarity rarity : rarestFirst)
            (*chances)[size_t(rarity)] = settings->GetSettingsForRarity(rarity)->showUpRateBase;
    }
    // The same draw meets the rarities from the rarest on. With chances of 0.05, 0.2, 0.5 and 1 a
    // draw of 0.3 passes Legendary and Epic, which both grow by their increase; Rare takes it and
    // falls back to its base, and Common isn't touched.
    const float draw = SharedRandom().Float(0, 1);
    for (Rarity rarity : rarestFirst)
    {
        float& chance = (*chances)[size_t(rarity)];
        const CapoSettings::CapoRarity& ofRarity = *settings->GetSettingsForRarity(rarity);
        if (draw >= chance)
        {
            chance += ofRarity.showUpRateIncrease;
            continue;
        }
        chance = ofRarity.showUpRateBase;
        const CharacterRef character = Service::Get<CharacterDataService>().FindUnusedCharacter(rarity);
        // Null when no unused character was found; SpawnUnhiredCapo then leaves the door as it is.
        return character ? GenerateCapoFromId(character->id, false, true) : nullptr;
    }
    // Reached when no chance is above the draw, so the settings have to make one of them high
    // enough.
    throw GameException("Failed to roll a rarity for new capo, check capo settings!");
}

void CapoService::SpawnUnhiredCapo()
{
    const CapoRef capo = GetNewUnhiredCapo();
    if (!capo)
        return;
    UnhiredCapos().push_back(capo);
    if (IMansionCapoActorManager::Active)
        IMansionCapoActorManager::Active->AddActorIfDoesntExist(*capo);
    if (!capo->IsRevealed)
        unrevealedCapos.push_back(capo);
    EventManager::FireGuarded(Au_SpawnUnhiredCapo{}, this);
}

int CapoService::GetHireCost(const Capo& capo) const
{
    return settings->GetSettingsForRarity(capo.CardRarity())->mansionHireHardCurrencyCost;
}

bool CapoService::HireForGold(const CapoRef& capo)
{
    const bool isFree = SettingsAssets::Get<MansionSettings>()->dontChargeForCapos;
    // Somebody who is hired already is refused before Spend, so he isn't paid for twice.
    if (capo->IsHired() || (!isFree && !Service::Get<CurrencyService>().Spend(CurrencyTypes::Hard, GetHireCost(*capo),
                                                                              "hire_capo_with_hard_currency")))
        return false;
    HireCapo(capo);
    EventManager::FireGuarded(MansionEvent{"HireCapo", ToText(capo->CardRarity()), "", ""}, this);
    return true;
}

void CapoService::DespawnUnhiredCapo(size_t index)
{
    // This copy of the pointer keeps him alive after the erase, as his character id is needed at
    // the end.
    const CapoRef capo = UnhiredCapos().at(index);
    if (IMansionCapoActorManager::Active)
    {
        IMansionCapoActorManager::Active->RemoveActor(*capo);
        EventManager::FireGuarded(Au_DespawnUnhiredCapo{}, this);
    }
    UnhiredCapos().erase(UnhiredCapos().begin() + std::ptrdiff_t(index));
    std::erase(unrevealedCapos, capo);
    Service::Get<CharacterDataService>().ReleaseCharacterId(capo->characterDataId); // he may come again
}

void CapoService::SpawnInitialCapos()
{
    for (int i = 0; i < settings->initialUnhiredCapos; ++i)
        SpawnUnhiredCapo();
    // Also sets the arrival time, whose 0 is the sign for WatchTheDoor that the first group is
    // still to come.
    ResetCapoArrivalTimers();
}

void CapoService::ResetCapoArrivalTimers()
{
    UserCoreData& save = SaveGameService::SaveData();
    save.lastCapoArrivalTicks = save.lastCapoArrivalCheckTicks = Service::Get<TimeService>().TimeUTC().ticks;
}

// The longer nobody has come, the sooner somebody does. Times that were noted while the clock was ahead count as now.
void CapoService::CheckForNewCapoArrival(std::int64_t now)
{
    // An interval of zero would never move the last check forward, and the loop below could run
    // without end.
    if (settings->capoArrivalCheckIntervalMins <= 0.0001f)
        return;
    UserCoreData& save = SaveGameService::SaveData();
    // A time ahead of now would make the differences negative, and nobody would come until the
    // clock had caught up.
    save.lastCapoArrivalTicks = std::min(save.lastCapoArrivalTicks, now);
    save.lastCapoArrivalCheckTicks = std::min(save.lastCapoArrivalCheckTicks, now);
    const std::int64_t interval = UvUtils::MinutesToTicks(settings->capoArrivalCheckIntervalMins);
    const auto maximum = size_t(settings->maxUnhiredCapos);
    while (UnhiredCapos().size() < maximum)
    {
        // Each full interval since the last check gets one of its own. With 60 minutes and 3.5
        // hours gone there are up to three, and the last half hour stays for the next call. Hence
        // a return: the reset at the end would throw it away.
        if (now - save.lastCapoArrivalCheckTicks < interval)
            return;
        const float waited = float(now - save.lastCapoArrivalTicks) / float(interval);
        save.lastCapoArrivalCheckTicks += interval;
        // Halves go to the even number in the default rounding mode: 2.5 counts as 2 and 3.5 as 4.
        // With <= a chance of 0 fails on a draw of 0 too.
        if (settings->GetCapoArrivalChance(int(std::nearbyint(waited))) <= SharedRandom().Float(0, 1))
            continue;
        // He counts as come at the time of this check and not now, so the wait for the next one
        // starts there.
        save.lastCapoArrivalTicks = save.lastCapoArrivalCheckTicks;
        const size_t waiting = UnhiredCapos().size();
        SpawnUnhiredCapo();
        if (UnhiredCapos().size() == waiting)
            break; // everybody is in the family: no need to ask for each hour of a long absence
    }
    // The loop above stops at the maximum, so this only shortens a list that was too long before.
    while (UnhiredCapos().size() > maximum)
    {
        Log::Warning("Too many capos wait at the door: the first of them goes");
        DespawnUnhiredCapo(0);
    }
    // Reached with a full door or when nobody was found: that time doesn't raise the next chance.
    ResetCapoArrivalTimers();
}

void CapoService::CheckForCaposLeaving(std::int64_t now)
{
    // The index moves on only if nobody goes: after a removal the next capo stands at the same
    // place.
    for (size_t i = 0; i < UnhiredCapos().size();)
    {
        Capo& capo = *UnhiredCapos()[i];
        UvUtils::BeginByNow(capo.ArrivalTime, capo.LeavingTime, now);
        // In the next city he may come for nothing.
        if (capo.LeavingTime <= now || Service::Get<CharacterDataService>().IsPromised(capo.characterDataId))
            DespawnUnhiredCapo(i);
        else
            ++i;
    }
}

void CapoService::WatchTheDoor(std::int64_t now)
{
    // Before the arrivals, so that a place that falls free can be filled in the same call, and
    // also while the mansion is closed.
    CheckForCaposLeaving(now);
    if (!Openings::IsOpen(Feature::Mansion))
        return;
    if (SaveGameService::SaveData().lastCapoArrivalTicks == 0)
        SpawnInitialCapos();
    else
        CheckForNewCapoArrival(now);
}
