/*
 * Makes, hires and heals the player's people and keeps them up to date between login and logout.
 * The lists of capos belong to the save, and the code here changes them in place. Login gives the
 * hired capos their ids and only then starts the updates, which mend times, empty hospital beds,
 * watch the door and refresh each capo. MakeCapo builds a person who is in no list; HireCapo takes
 * him into the family, while MakeCandidate gives him his time to wait. Listeners set in
 * InitEssentials and InitFinal bring in selections, level-ups and lost fights.
 */
#include "game/family/people/capo_service.h"

#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "game/backend/server_service.h"
#include "game/family/people/character_data_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/helpers/time_units.h"
#include "game/framework/services/quillton_behaviour_service.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/records/shootout_result.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/doorman.h"

DESCRIBE(CapoService)
{
    c.Extends<QuilltonBehaviour, IServiceStandard>();
    c.DependsOn<CharacterDataService>(); // it hears of a login first
    c.DependsOn<TimeService>();
    FIELDS(settings);
}

void CapoService::InitEssentials()
{
    EventManager::Listen<UserLoggedInEvent>({this, [this] { OnUserLoggedIn(); }});
    EventManager::Listen<UserLoggingOutEvent>({this, [this] { OnUserLoggingOut(); }});
    // OnSelected fires this event, so whoever is selected also leaves unrevealedCapos.
    auto onCapoSelected = [this](const CapoSelectedEvent& event) { RevealCapo(event.capo); };
    EventManager::Listen<CapoSelectedEvent>({this, onCapoSelected});
    auto onCapoWeaponLeveledUp = [this](const CapoWeaponLeveledUpEvent& event)
    { RefreshCapoWeaponLevel(event.WeaponName); };
    EventManager::Listen<CapoWeaponLeveledUpEvent>({this, onCapoWeaponLeveledUp});
    auto onCapoPerkLeveledUp = [this](const CapoPerkLeveledUpEvent& event) { RefreshCapoPerkLevel(event.Perk); };
    EventManager::Listen<CapoPerkLeveledUpEvent>({this, onCapoPerkLeveledUp});
}

void CapoService::InitFinal()
{
    auto onShootoutResult = [this](const ShootoutResultEvent& event)
    {
        // Result is false for a lost fight. The team is read from the save as it stands when the
        // event comes in.
        if (!event.result.Result && event.result.IsForBlock())
            ArrestAfterFight(SaveGameService::SaveData().shootoutLineUp);
    };
    EventManager::Listen<ShootoutResultEvent>({this, onShootoutResult});
    // The Doorman gets a test and an action for each kind of visitor, so neither panel is opened
    // from here directly.
    Doorman::Expect(Visitor::Arrest, {.isDue = [] { return GetUntoldPrisoner() != nullptr; },
                                      .show = {this, &CapoService::TellOfPrisoner}});
    Doorman::Expect(Visitor::Newcomer,
                    {.isDue = &IsAnyoneNew, .show = {this, &CapoService::IntroduceNextCapo}, .comesToMansion = true});
    EventManager::Listen("SetFreeHospitalCapos", {this, [this] { SetFreeHospitalCapos(); }});
}

// Buildings know people by their ids: without one he would be lost to the business that he works at.
static void GiveInstanceGUID(Capo& capo)
{
    // Looks through hired and unhired capos alike, since a candidate keeps his id when he is
    // hired.
    auto isTaken = [](int id)
    {
        auto has = [id](const auto& other) { return other->InstanceGUID == id; };
        return UvUtils::Exists(CapoService::HiredCapos(), has) || UvUtils::Exists(CapoService::UnhiredCapos(), has);
    };
    // Draws until a free id comes up. Somebody who has one already skips the loop. The draw starts
    // at 1, so 0 stays free for "no id" in the building records.
    while (!capo.InstanceGUID)
        if (int id = SharedRandom().Int(1, std::numeric_limits<int>::max()); !isTaken(id))
            capo.SetInstanceGUID(id);
}

void CapoService::OnUserLoggedIn()
{
    // Verify logs gaps in the settings and doesn't stop the login.
    settings->Verify();
    for (const CapoRef& capo : HiredCapos())
        GiveInstanceGUID(*capo);
    // Set after the ids are given, as UpdateScript does nothing before it.
    initialised = true;
    Service::Get<QuilltonBehaviourService>().AddUpdate(*this);
}

void CapoService::OnUserLoggingOut()
{
    initialised = false;
    // These lists hold shared pointers to people of the save that is being left; they mustn't be
    // carried over to the next login.
    unrevealedCapos.clear();
    freeHospitalFtueCapos.clear();
}

// A clock that was ahead may have been set back: nobody is in jail or in bed for longer than he was to be.
static void MendTimes(std::int64_t now)
{
    UserCoreData& save = SaveGameService::SaveData();
    UvUtils::BeginByNow(save.PoliticianBribeStartTime_Ticks, save.PoliticianBribeEndTime_Ticks, now);
    for (const CapoService::CapoRef& capo : save.hiredCapos)
    {
        UvUtils::BeginByNow(capo->lastHealthSetTime, capo->regenEndTime, now);
        UvUtils::BeginByNow(capo->ArrestedStartTime, capo->ArrestedEndTime, now);
    }
}

void CapoService::UpdateScript()
{
    if (!initialised || !ServerService::UserLoggedIn())
        return;
    // One reading of the clock serves the steps that take a time, so they agree on what is over.
    // MendTimes goes first, so that the others don't work with a start that lies in the future.
    const std::int64_t now = Service::Get<TimeService>().TimeUTC().ticks;
    MendTimes(now);
    CheckForCapoHospitalTime(now);
    WatchTheDoor(now);
    for (const CapoRef& capo : HiredCapos())
        capo->UpdateStatus();
}

// Making and hiring

std::vector<CapoService::CapoRef>& CapoService::HiredCapos()
{
    // This is the list in the save itself. Adding or removing somebody while going through it
    // breaks the loop, which is why the hospital check collects people first.
    return SaveGameService::SaveData().hiredCapos;
}

std::vector<CapoService::CapoRef>& CapoService::UnhiredCapos()
{
    return SaveGameService::SaveData().unhiredCapos;
}

bool CapoService::HasFreeCapo(Capo::Stats unitClass)
{
    // UnitClass looks the character up each time, so the cheaper test of the job comes first.
    return UvUtils::Exists(HiredCapos(), [&](const CapoRef& capo)
                           { return capo->Job == Capo::JobType::None && capo->UnitClass() == unitClass; });
}

CapoService::CapoRef CapoService::MakeCapo(Rarity rarity, int level, const std::string& characterDataId)
{
    const CapoSettings::CapoRarity* ofRarity = settings->GetSettingsForRarity(rarity);
    auto capo = std::make_shared<Capo>();
    // An id given by the caller is taken as it is, without a check that the character exists or is
    // unused.
    capo->characterDataId = characterDataId.empty()
                                ? Service::Get<CharacterDataService>().GetUnusedCharacterDataId(rarity, true)
                                : characterDataId;
    capo->Level = level;
    // Stars count from 1 and ranks from 0: three starting stars give rank 2. One star, none, or a
    // rarity without settings gives rank 0.
    capo->rankIndex = ofRarity ? std::max(0, ofRarity->startingStars - 1) : 0;
    capo->Loyalty = settings->startingLoyalty;
    capo->SetHealth(capo->MaxHP());
    capo->ValidateWeapon();
    return capo;
}

// With hired false he gets his arrival and leaving times but isn't put into UnhiredCapos here;
// that is left to the caller.
CapoService::CapoRef CapoService::GenerateCapoFromId(const std::string& characterId, bool hired, bool markIdAsUsed)
{
    const CharacterRef character = Service::Get<CharacterDataService>().TryGetCharacterData(characterId);
    if (character && markIdAsUsed)
        Service::Get<CharacterDataService>().MarkCharacterIdAsUsed(character->id);
    // An unknown character is made with the settings for Common, and keeps the id that was asked
    // for.
    CapoRef capo = MakeCapo(character ? character->rarity : Rarity::Common, 1, characterId);
    if (hired)
        HireCapo(capo);
    else
        MakeCandidate(*capo);
    return capo;
}

void CapoService::HireCapo(const CapoRef& capo, bool saveCoreData)
{
    // Hiring the same capo again must not enter, count or announce him twice.
    if (UvUtils::Contains(HiredCapos(), capo))
        return;
    // The id comes before the list and the events, so whoever hears of the hire can already refer
    // to him by it.
    GiveInstanceGUID(*capo);
    capo->SetHired();
    std::erase(UnhiredCapos(), capo);
    HiredCapos().push_back(capo);
    if (IMansionCapoActorManager::Active)
        IMansionCapoActorManager::Active->SetActorAsHired(*capo);
    EventManager::FireGuarded(CapoHireEvent{}, this);
    EventManager::FireGuarded(Au_HireCapo{}, this);
    // Counted before the save below, so that the count and the new capo are stored together. With
    // saveCoreData false, saving is left to the caller.
    ++SaveGameService::SaveData().CityData.CurrentCity().hiredCapos[capo->CardRarity()];
    if (saveCoreData)
        SaveGameService::SaveGame();
    // Those who listen by name hear of the hire after the save; the typed events above go out
    // before it.
    EventManager::FireGuarded("CapoHireEvent", this);
}

void CapoService::MakeCandidate(Capo& capo)
{
    double& highest = SaveGameService::SaveData().HighestCurrencyPerMinute;
    // Keeps the best income so far: a lower one changes nothing and causes no save.
    if (CityIncome::CurrencyPerMinute > highest)
    {
        highest = CityIncome::CurrencyPerMinute;
        SaveGameService::SaveGame();
    }
    const CapoSettings::CapoRarity* ofRarity = settings->GetSettingsForRarity(capo.CardRarity());
    // Without settings there is no waiting time to work out, so this stops before the arrival is
    // set.
    if (!ofRarity)
        throw GameException(Format("There are no settings for {0} capos", capo.CardRarity()));
    float minutes = ofRarity->showUpDurationBase;
    float spread = ofRarity->showUpDurationMultiplier;
    capo.ArrivalTime = Service::Get<TimeService>().TimeUTC().ticks;
    // The spread divides for the lower end and multiplies for the upper one: 60 minutes with a
    // spread of 2 give a stay between 30 and 120 minutes.
    capo.LeavingTime =
        capo.ArrivalTime + UvUtils::MinutesToTicks(SharedRandom().Float(minutes / spread, minutes * spread));
}

void CapoService::RevealCapo(const CapoRef& capo)
{
    if (!capo)
        return;
    capo->SetRevealed();
    // Goes on even when he was revealed before, so a leftover entry is cleared too.
    std::erase(unrevealedCapos, capo);
}

void CapoService::ClearAssignedCapos()
{
    // Those in hospital or with another job stay where they are.
    for (const CapoRef& capo : HiredCapos())
        if (capo->Job == Capo::JobType::Patrol)
            capo->ClearJobType();
}

void CapoService::RefreshActors()
{
    // There is nobody to place while the mansion isn't shown. Both lists go through
    // AddActorIfDoesntExist, so this can be called again for people who are there already.
    if (!IMansionCapoActorManager::Active)
        return;
    for (const auto* capos : {&UnhiredCapos(), &HiredCapos()})
        for (const CapoRef& capo : *capos)
            IMansionCapoActorManager::Active->AddActorIfDoesntExist(*capo);
}

void CapoService::ApplyPoliticianModifier(Rarity minRarity, Capo::Stats targetStats, float percentIncrease)
{
    UserCoreData& save = SaveGameService::SaveData();
    save.PoliticianBribeStartTime_Ticks = Service::Get<TimeService>().TimeUTC().ticks;
    save.PoliticianBribeEndTime_Ticks = save.PoliticianBribeStartTime_Ticks + 4 * TimeSpan::ticksPerHour;
    // The map is made at the first bribe. A further one replaces the entry for its rarity and
    // restarts the time, which is shared by the entries for other rarities.
    if (!save.StatIncreasePercent)
        save.StatIncreasePercent.emplace();
    (*save.StatIncreasePercent)[minRarity] = {{targetStats, percentIncrease}};
}

// The hospital

void CapoService::CheckForCapoHospitalTime(std::int64_t now)
{
    std::vector<CapoRef> healed;
    // Those whom the tutorial is to heal are left out, even when their time is over; they stay
    // until they are released by another call.
    for (const CapoRef& capo : HiredCapos())
        if (capo->Job == Capo::JobType::Hospitalised && capo->HospitalisedEndTime <= now &&
            !IsCapoFreeInHospital(*capo))
            healed.push_back(capo);
    for (const CapoRef& capo : healed) // listeners may change the list
        ReleaseCapoFromHospital(capo);
}

void CapoService::ReleaseCapoFromHospital(int instanceGUID)
{
    CapoRef capo = GetHiredCapo(instanceGUID);
    if (!capo)
        throw InvalidOperationError(Format("No hired capo has the GUID {0}", instanceGUID));
    ReleaseCapoFromHospital(capo);
}

void CapoService::ReleaseCapoFromHospital(const CapoRef& capo)
{
    // Health, job and the tutorial's list are settled before the signal, so its listeners meet him
    // healed and free.
    capo->SetHealth(capo->MaxHP());
    capo->ClearJobType();
    std::erase(freeHospitalFtueCapos, capo);
    onCapoReleased_Hospital(capo);
}

void CapoService::SetFreeHospitalCapos()
{
    // A second call enters the same capo again; his release erases all of his entries.
    for (const CapoRef& capo : HiredCapos())
        if (capo->Job == Capo::JobType::Hospitalised)
            freeHospitalFtueCapos.push_back(capo);
}

bool CapoService::IsCapoFreeInHospital(const Capo& capo) const
{
    // Compares addresses, so it has to be this very capo and not another with the same character.
    return UvUtils::Exists(freeHospitalFtueCapos, [&](const CapoRef& other) { return other.get() == &capo; });
}
