/*
 * Keeps a mission on each card of the current city, notices when it is done and pays it.
 * LoadCityMissions reads the city's table, and RefillActiveMissions gives each empty card what
 * FindNext picks. Game events reach the missions through Count, OnUpdate lets Watch mark what is
 * met, and ClaimMission pays it, clears the card and fills it again. The records of the city in
 * the save hold the truth: active, met but unclaimed, and complete; the cards are built from them.
 * Records() follows the player to a new city at once, the cards just with the next OnUpdate, so
 * code that uses both has to compare cityIndex first.
 */
#include "game/missions/mission_service.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "game/city/city_building.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_events.h"
#include "game/records/capo_events.h"
#include "game/records/game_events.h"
#include "game/records/play_session.h"
#include "game/shootout/settled_fight.h"
#include "game/state/currency_service.h"
#include "game/state/flyout_service.h"
#include "game/state/save_game_service.h"

#include <algorithm>
#include <ranges>

DESCRIBE(MissionService)
{
    c.Extends<Component, IServiceStandard>();
    c.DependsOn<CurrencyService, RewardService>();
}

// The records of the city that the player is in
static CityData& Records()
{
    return SaveGameService::SaveData().CityData.CurrentCity();
}

// Gives a reference into the save, or to a shared empty slot when the mission has no record. The
// slot is emptied on each call, so what is written there is lost. Use the reference at once: a
// change to activeMissions may move the records.
static Mission::Saved& ProgressOf(const Mission& mission)
{
    auto* record = UvUtils::Find(Records().activeMissions, [&](const auto& r) { return r.missionId == mission.Id; });
    static Mission::Saved none;
    none = nullptr;
    return record ? record->conditionInstanceData : none;
}

void MissionService::InitEssentials()
{
    ICityMissions::Active = this;
    EventManager::Listen<UserLoggedInEvent>({this, [this] { LoadCityMissions(); }});
    auto onUserLoggingOut = [this]
    {
        // -1 means that no city is loaded. OnUpdate and the questions below check it, so nothing
        // touches the records between two saves.
        cityIndex = -1;
        cards.clear();
    };
    EventManager::Listen<UserLoggingOutEvent>({this, onUserLoggingOut});
    EventManager::Listen("OnCityPurchased", {this, [this] { PayAllThatIsMet(); }});
    EventManager::Listen<ShootoutResultEvent>({this, &MissionService::OnShootoutResult});
    auto onInstantFightComplete = [this](const OnInstantFightComplete& round)
    { Count(Mission::Deed::ShootoutWon, round.Wins); };
    EventManager::Listen<OnInstantFightComplete>({this, onInstantFightComplete});
    EventManager::Listen<BriefcaseOpenEvent>({this, &MissionService::OnBriefcaseOpen});
    EventManager::Listen<CapoHireEvent>({this, [this] { Count(Mission::Deed::CapoHired, 1); }});
    auto onCollectIncome = [this](const CollectIncomeEvent& income)
    {
        // The one deed that comes with a building; the mission compares its Guid with its own.
        Count(Mission::Deed::IncomeCollected, income.incomeCollected, CurrencyTypes::Soft,
              income.building->InstanceGUID());
    };
    EventManager::Listen<CollectIncomeEvent>({this, onCollectIncome});
    CurrencyService::SubscribeToOnCurrencyAdded({this, &MissionService::OnCurrencyAdded});
    CurrencyService::SubscribeToOnCurrencyRemoved({this, &MissionService::OnCurrencyRemoved});
}

void MissionService::InitFinal()
{
    Service::Get<CharacterDataService>().AddPromises({this, &MissionService::IsPromised});
}

// Cards

void MissionService::LoadCityMissions()
{
    // The cards start out empty and are filled from the records, so missions that had begun go on
    // with their saved progress.
    cityIndex = CityOverviewService::CityIndex();
    city = MissionTables::Read(cityIndex, Service::Get<CityOverviewService>().CurrentCitySettings());
    cards.assign(size_t(city.maxConcurrent), {});
    RefillActiveMissions();
}

void MissionService::RefillActiveMissions()
{
    // The index of a card is its pool. Cards with a mission are left alone, so this can be called
    // at any time.
    for (size_t pool = 0; pool < cards.size(); ++pool)
        if (!cards[pool].mission)
            if (const MissionRef next = FindNext(int(pool)))
                Start(cards[pool], next);
}

// What the tables don't know may come back: it stays noted, whether it runs or is done. So several may have begun on
// one card. A reward that waits comes first, then whatever began first, then the next of the table.
MissionRef MissionService::FindNext(int pool) const
{
    const auto& begun = Records().activeMissions;
    auto isOpen = [&](const MissionRef& mission)
    { return mission->Pool == pool && !Records().completeMissions.contains(mission->Id); };
    auto turn = [&](const MissionRef& mission)
    {
        // A mission that hasn't begun finds no record and gets the distance to the end, which is
        // larger than that of any begun one.
        const auto record = std::ranges::find(begun, mission->Id, &CityData::ActiveMission::missionId);
        // false sorts before true, so met missions win, then the older record. With two records
        // begun, a met one at place 1 gives (false, 1) and beats an unmet one at place 0 with
        // (true, 0). Missions that haven't begun tie, and min_element takes the first of equals,
        // which keeps the order of the table.
        return std::pair(!AreRequirementsMet(*mission), record - begun.begin());
    };
    auto open = city.missions | std::views::filter(isOpen);
    const auto next = std::ranges::min_element(open, {}, turn);
    return next == open.end() ? nullptr : *next;
}

// Serves new missions and resumed ones. Begin and the report are for new ones alone, or each
// loading of the city would set the goal again and report another start; the Add event goes out
// for both.
void MissionService::Start(Card& card, const MissionRef& mission)
{
    auto& begun = Records().activeMissions;
    const bool isNew = !UvUtils::Exists(begun, [&](const auto& record) { return record.missionId == mission->Id; });
    if (isNew)
        mission->Begin(begun.emplace_back(mission->Id).conditionInstanceData);
    // After Begin, which sets the goal. The present state is noted as shown, so what was reached
    // before isn't announced as growth by the first Watch.
    card = {mission, GetProgress(*mission).current};
    if (isNew)
        Report(*mission, "STARTED");
    EventManager::FireGuarded(Missions::Events::Add{mission}, this);
}

void MissionService::OnUpdate()
{
    if (cityIndex < 0 || !PlaySession::IsRunning()) // the cards may be of another save
        return;
    // Must come before the loop: until then the cards are those of the old city, while Records()
    // is already that of the new one.
    if (cityIndex != CityOverviewService::CityIndex())
        LoadCityMissions();
    // Skips what is already marked as met, so a mission is completed and announced once, even if
    // the player falls back afterwards.
    for (size_t i = 0; i < cards.size(); ++i)
        if (cards[i].mission && !AreRequirementsMet(*cards[i].mission))
            Watch(cards[i]);
}

void MissionService::Watch(Card& card)
{
    // A copy of its own, so the mission lives on to the last event even if a listener changes the
    // card.
    const MissionRef mission = card.mission;
    const Mission::Progress progress = GetProgress(*mission);
    // Notes the new state and takes the difference in one go: from 3 to 5 is 2, and from 3 to 2 is
    // -1, as when somebody is taken off his job.
    const double growth = progress.current - std::exchange(card.shown, progress.current);
    if (progress.IsMet())
    {
        // Marked and saved before anybody hears of it, so a listener that claims right away finds
        // the mission met. The report needs the mark too, since it counts by it.
        Records().completedMissionUnclaimed.insert(mission->Id);
        SaveGameService::SaveGame();
        Report(*mission, "COMPLETED");
    }
    if (growth != 0)
        EventManager::FireGuarded(Missions::Events::Update{mission, growth}, this);
    if (!progress.IsMet())
        return;
    EventManager::FireGuarded(Missions::Events::Complete{mission}, this);
    if (!mission->EventID_OnComplete.empty())
        EventManager::FireGuarded(mission->EventID_OnComplete, this);
    EventManager::FireGuarded("OnMissionComplete", this);
}

// Counting

void MissionService::Count(Mission::Deed deed, double amount, CurrencyTypes currency, int buildingGuid)
{
    // Between a move and the next OnUpdate the cards belong to another city than the records, so
    // nothing is counted then.
    for (const Card& card : cards)
        if (card.mission && cityIndex == CityOverviewService::CityIndex())
            card.mission->Count(ProgressOf(*card.mission), deed, amount, currency, buildingGuid);
}

void MissionService::OnShootoutResult(const ShootoutResultEvent& fight)
{
    if (fight.result.Result)
        Count(Mission::Deed::ShootoutWon, 1);
}

// Several cases may be opened at once, and each of them counts.
void MissionService::OnBriefcaseOpen(const BriefcaseOpenEvent& opened)
{
    Count(Mission::Deed::BriefcaseOpened, opened.TotalBriefcasesOpened);
}

// Rewards

bool MissionService::ClaimMission(const Mission& mission, std::optional<glm::vec2> from)
{
    // Looked up by Id, so the caller's mission may be another copy than the one on the card. False
    // when it isn't on a card, isn't met, or can't be paid.
    Card* card = UvUtils::Find(cards, [&](const Card& c) { return c.mission && c.mission->Id == mission.Id; });
    if (!card || !AreRequirementsMet(mission))
        return false;
    // Pay empties the card, so the mission is kept here for the event.
    const MissionRef claimed = card->mission;
    if (!Pay(*card, from))
        return false;
    RefillActiveMissions(); // before the save: a card is filled while the city earns
    SaveGameService::SaveGame();
    EventManager::FireGuarded(Missions::Events::Claimed{claimed}, this);
    EventManager::FireGuarded("Mission_Claim", this);
    return true;
}

// Reward and record change in one step, which the save sees as a whole.
bool MissionService::Pay(Card& card, std::optional<glm::vec2> from)
{
    const MissionRef mission = card.mission;
    try
    {
        // Granting comes first: when it throws, the records and the card are untouched, and the
        // mission can be claimed again.
        mission->Reward.Grant(from);
    }
    catch (const std::exception& error)
    {
        Log::Error(Format("The reward of mission {0} can't be granted: {1}", mission->Id, error.what()));
        return false;
    }
    CityData& data = Records();
    // Asked before the mission is noted as complete. Comparing it with the answer afterwards finds
    // the one claim that crosses the line, so the event isn't repeated for later ones.
    const bool wasCityComplete = HasCompletedRequiredMissions();
    data.completeMissions.insert(mission->Id);
    data.completedMissionUnclaimed.erase(mission->Id);
    std::erase_if(data.activeMissions, [&](const auto& record) { return record.missionId == mission->Id; });
    ++SaveGameService::SaveData().lifetimeMissionsCompleted;
    // An empty card is what RefillActiveMissions looks for. The local reference keeps the mission
    // alive for the report.
    card = {};
    Report(*mission, "CLAIMED");
    if (!wasCityComplete && HasCompletedRequiredMissions())
        EventManager::FireGuarded(CityCompletedEvent{cityIndex}, this);
    return true;
}

// He moves on: what he hasn't claimed is his all the same, also what comes to light behind it. The city saves it
// together with the move. It stays noted as unclaimed, since he hasn't seen it yet: the next city tells him.
void MissionService::PayAllThatIsMet()
{
    auto pay = [this](Card& card)
    {
        const MissionRef mission = card.mission;
        // Also takes missions whose goal is reached but which Watch hasn't marked yet. When Pay
        // fails the answer is false, so a reward that can't be granted doesn't keep the loop
        // going.
        if (!mission || (!AreRequirementsMet(*mission) && !GetProgress(*mission).IsMet()) || !Pay(card))
            return false;
        // After Pay, which removes this mark. Complete and unclaimed together are what
        // PaidInLastCity searches for.
        Records().completedMissionUnclaimed.insert(mission->Id);
        return true;
    };
    // Each round pays what is met, then the refill brings up what lay behind. Three met missions
    // behind each other on one card take three rounds, and a fourth that pays nothing ends it.
    for (bool hasPaid = true; std::exchange(hasPaid, false); RefillActiveMissions())
        for (Card& card : cards)
            hasPaid |= pay(card);
}

// Without cash, which has stayed there.
BundleRevealData MissionService::PaidInLastCity() const
{
    BundleRevealData paid;
    const CityData* data = SaveGameService::SaveData().CityData.PreviousCity();
    if (!data)
        return paid;
    const size_t left = size_t(CityOverviewService::CityIndex() - 1);
    const CitySettings& settings = Service::Get<CityOverviewService>().AllCitySettings()[left];
    // A mission that he claimed himself is complete but no longer marked as unclaimed, so it isn't
    // told again. The amounts are worked out now, not remembered from the payment.
    for (const MissionRef& mission : MissionTables::Read(int(left), settings).missions)
        if (data->completeMissions.contains(mission->Id) && data->completedMissionUnclaimed.contains(mission->Id))
            RewardBundles::Merge(paid, mission->Reward.Reward());
    std::erase_if(paid.amountCurrencies, [](const auto& money) { return money.key == CurrencyTypes::Soft; });
    return paid;
}

// For developers

void MissionService::DEBUG_ClaimAllMissions()
{
    // Marks each mission as met so that ClaimMission accepts it, and goes on until a round pays
    // nothing. GetActiveMissions returns a list of its own, so the refill behind each claim
    // doesn't disturb the inner loop.
    for (bool hasPaid = true; std::exchange(hasPaid, false);)
        for (const MissionRef& mission : GetActiveMissions())
        {
            Records().completedMissionUnclaimed.insert(mission->Id);
            hasPaid |= ClaimMission(*mission);
        }
    areAllMet = false;
}

void MissionService::DEBUG_RestartMissions()
{
    // With all three emptied, each card starts again at the first mission of its pool with a new
    // goal. What was paid stays with the player, and so does the lifetime count.
    Records().activeMissions.clear();
    Records().completedMissionUnclaimed.clear();
    Records().completeMissions.clear();
    LoadCityMissions();
    SaveGameService::SaveGame();
}

// Asking

MissionRef MissionService::GetActiveMissionForPool(int pool) const
{
    // Null for an empty card and for a pool beyond the last card.
    return pool < int(cards.size()) ? cards[size_t(pool)].mission : nullptr;
}

std::vector<MissionRef> MissionService::GetActiveMissions() const
{
    std::vector<MissionRef> missions;
    for (const Card& card : cards)
        if (card.mission)
            missions.push_back(card.mission);
    return missions;
}

bool MissionService::IsMissionActive(const Mission& mission) const
{
    return UvUtils::Exists(cards, [&](const Card& card) { return card.mission && card.mission->Id == mission.Id; });
}

// Asks for the mark that Watch sets, not for the state of the game. GetProgress tells that.
bool MissionService::AreRequirementsMet(const Mission& mission) const
{
    return Records().completedMissionUnclaimed.contains(mission.Id);
}

Mission::Progress MissionService::GetProgress(const Mission& mission) const
{
    Mission::Progress progress = mission.GetProgress(ProgressOf(mission));
    // The state may fall back after the mark, as when people are reassigned; the player still sees
    // a full count.
    if (areAllMet || AreRequirementsMet(mission))
        progress.current = progress.max; // once done it stays done
    return progress;
}

// While a row of the table is left out for a mistake, nobody knows which of them count.
int MissionService::CompleteMissionCount() const
{
    if (cityIndex < 0)
        return 0;
    const std::set<std::string>& done = Records().completeMissions;
    auto isDone = [&](const MissionRef& mission) { return done.contains(mission->Id); };
    // With a whole table, just missions that are still in it count, so an Id left over in the save
    // doesn't. Otherwise all noted ones do.
    return city.isComplete ? int(std::ranges::count_if(city.missions, isDone)) : int(done.size());
}

MissionService::Tally MissionService::GetTally() const
{
    const auto& cities = Service::Get<CityOverviewService>();
    // The last city has no next one to open, so all its missions are wanted there. Elsewhere the
    // number that the city requires is enough, and the count stops at it: 12 done of 10 reads 10
    // of 10.
    const int wanted = cities.IsOnFinalCity() ? TotalMissions() : city.required;
    return {std::min(wanted, CompleteMissionCount()), wanted,
            cities.IsOnFinalCity() ? cities.CurrentCitySettings().NameLocID : "NextArea_Title"};
}

bool MissionService::HasCompletedMission(const std::string& id) const
{
    if (id.empty() || cityIndex < 0)
        return false;
    // Whatever belongs to an earlier city counts as completed, whether it was done or not, since
    // the player has moved on from there. An unknown Id gives a negative city, and then just the
    // record speaks.
    const int cityOfMission = MissionTables::FindCity(id);
    return Records().completeMissions.contains(id) ||
           (cityOfMission >= 0 && cityOfMission < CityOverviewService::CityIndex());
}

bool MissionService::IsMissionConditionMet(const std::string& id) const
{
    const int cityOfMission = MissionTables::FindCity(id);
    if (cityOfMission < 0)
        return false;
    // Another city's table is read for this question, so it costs more than asking about the
    // current one.
    const CityMissions& itsCity =
        cityOfMission == cityIndex
            ? city
            : MissionTables::Read(cityOfMission,
                                  Service::Get<CityOverviewService>().AllCitySettings()[size_t(cityOfMission)]);
    auto* mission = UvUtils::Find(itsCity.missions, [&](const MissionRef& m) { return m->Id == id; });
    // An empty record, so the saved progress plays no part: what is counted from a start on reads
    // 0 here, and conditions on the state of the game give their real answer.
    Mission::Saved nothing;
    return mission && (*mission)->GetProgress(nothing).IsMet();
}

// Looks at the missions on the cards, and through the service's GetProgress, so one that is marked
// as met counts until it is claimed.
bool MissionService::IsUpgradeMissionMet() const
{
    return UvUtils::Exists(GetActiveMissions(),
                           [&](const MissionRef& mission) {
                               return mission->ConditionType == MissionCondition::Upgrade_Building_X_To_Level_Y &&
                                      GetProgress(*mission).IsMet();
                           });
}

// Searches the whole table and not just the cards, so people of missions still to come are
// promised as well. The contents of fixed cases and the reward of the city count too; completed
// missions don't.
bool MissionService::IsPromised(const std::string& characterId) const
{
    if (cityIndex < 0)
        return false;
    auto isHim = [&](const MissionPay& pay) { return pay.item == characterId; };
    auto promisesHim = [&](const MissionRef& mission)
    {
        return (isHim(mission->Reward) || UvUtils::Exists(mission->Reward.contents, isHim)) &&
               !Records().completeMissions.contains(mission->Id);
    };
    return UvUtils::Exists(city.missions, promisesHim) ||
           RewardBundles::HasCardsOf(Service::Get<CityOverviewService>().CurrentCitySettings().Reward, characterId);
}

// Reports

std::string Mission::AnalyticsID() const
{
    return Format("city{0}-{1}-{2}-{3}", CityIndex + 1, Id, ConditionType, ConditionParams);
}

void MissionService::Report(const Mission& mission, std::string status)
{
    std::int64_t number = -1;
    TryParseWholeNumber(mission.Id, number);
    auto isOfPool = [&](const MissionRef& other) { return other->Pool == mission.Pool; };
    auto isDone = [&](const MissionRef& other)
    {
        // Met and claimed ones both count. So for the third of eight missions in a pool, "STARTED"
        // reports 2 of 8, and "COMPLETED" and "CLAIMED" both 3 of 8. The callers must therefore
        // change the records before they report.
        return isOfPool(other) && (Records().completeMissions.contains(other->Id) ||
                                   Records().completedMissionUnclaimed.contains(other->Id));
    };
    EventManager::FireGuarded(MissionEvent{mission.AnalyticsID(), int(number), mission.MissionType(), std::move(status),
                                           mission.Reward.ForReports(), mission.Pool,
                                           int(std::ranges::count_if(city.missions, isDone)),
                                           int(std::ranges::count_if(city.missions, isOfPool))},
                              this);
}
