/*
 * Runs the mansion's operations: main quests done in order, then repeating ones drawn by chance.
 * Progress stands in the save's records, which share their index with the settings' list, so
 * FitRecords has to fit them at login and whenever new tables arrive. State, quest and reward are
 * worked out on demand from the end time and the clock, the number of claimed quests, and the
 * drawn indices. Skip and SkipByAd move the end time, QueryOperationProgress notices that it has
 * passed, and Claim pays and draws what comes next.
 */
#include "game/mansion/operation_service.h"

#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
#include "game/backend/server_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/mansion/mansion_text.h"
#include "game/records/game_events.h"
#include "game/state/currency_service.h"
#include "game/state/first_gifts.h"
#include "game/state/openings.h"
#include "game/state/remote_settings_service.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"

#include <algorithm>
#include <ranges>

DESCRIBE(OperationService)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Dunmarrow.Mansion");
}

void OperationService::InitEssentials()
{
    settings = SettingsAssets::Get<MansionOperationSettings>();
    EventManager::Listen<UserLoggedInEvent>({this, [this] { FitRecords(); }});
    auto onRemoteTables = [this](const RemoteTablesEvent& arrived)
    {
        // Tables that arrive before the login need nothing here: the login event fits the records
        // anyway.
        if (!arrived.Name("mansionoperationsettings") || !ServerService::UserLoggedIn())
            return;
        FitRecords();
        EventManager::FireGuarded("OperationsChanged", this);
    };
    EventManager::Listen<RemoteTablesEvent>({this, onRemoteTables});
}

void OperationService::InitFinal()
{
    Service::Get<CharacterDataService>().AddPromises({this, &OperationService::IsPromised});
}

// The save

MansionOperationData& OperationService::Record(int operation)
{
    // Operations count from 0. at() throws for one that has no record, so FitRecords must have run
    // before.
    return SaveGameService::SaveData().mansionOperationProgress.at(size_t(operation));
}

MansionOperationQuestProgress& OperationService::Progress(int operation)
{
    return *Record(operation).activeQuest();
}

// Shortens from the end only and stops at the first entry to be kept, so that an index goes on
// meaning the same quest. With 3 quests in the tables and 5 entries, the fourth of them claimed,
// the fifth goes and 4 remain.
template <class Condition>
static void FitTo(std::optional<std::vector<MansionOperationQuestProgress>>& quests, size_t count, Condition isKept)
{
    // A record may come without a list. Later code such as CountClaimed dereferences it without
    // asking.
    if (!quests)
        quests.emplace();
    while (quests->size() > count && !isKept(quests->back()))
        quests->pop_back();
    quests->resize(std::max(quests->size(), count));
}

// The tables may have more operations and quests than the save knows. They may also have lost some, which can come
// back: what was done stays noted, and who is out stays out.
void OperationService::FitRecords()
{
    auto& records = SaveGameService::SaveData().mansionOperationProgress;
    // Records grow but don't shrink. This comes before the loop because a draw for one operation
    // reads the records of all the others.
    records.resize(std::max(records.size(), Operations().size()));
    bool isNew = false;
    for (int i = 0; i < int(Operations().size()); ++i)
        isNew |= FitRecord(i);
    // Only a draw has to be saved, since another one would come out differently. The sizes can be
    // made again at any login.
    if (isNew)
        SaveGameService::SaveGame();
}

bool OperationService::FitRecord(int operation)
{
    // An end time of 0 means that nobody is out.
    auto isOut = [](const MansionOperationQuestProgress& quest) { return quest.questEndTime_Ticks > 0; };
    auto isOutOrDone = [&](const MansionOperationQuestProgress& quest) { return quest.questClaimed || isOut(quest); };
    const MansionOperation& data = Operations()[size_t(operation)];
    // Claimed main quests stay because their number tells which one is next. A repeating quest is
    // chosen by its drawn index, so there only somebody who is out holds an entry.
    FitTo(Record(operation).mainQuests, data.MainQuestData.size(), isOutOrDone);
    FitTo(Record(operation).repeatingQuests, data.RepeatingQuestData.size(), isOut);
    return DrawWhatRepeats(operation);
}

// Whoever is out on what the tables have lost is paid like for the last one that they know.
template <class T>
static const T& AtOrLast(const std::vector<T>& list, int index)
{
    // In a list of three, index 5 gives the last entry, and so does -1, which becomes a huge
    // number as size_t. An empty list makes at() throw.
    return list.at(std::min(size_t(index), list.size() - 1));
}

// An entry of a list by weight. Cards of a rarity that nobody needs any more are left out, as long as there are others.
template <class Item, class Reward>
static int DrawCards(const std::vector<OperationRewardProbability<Reward>>& list)
{
    auto isNeeded = [](const OperationRewardProbability<Reward>& entry)
    { return !entry.reward.isRandom || !InventoryService::WhoeverLacksCards<Item>(entry.reward.rarity).empty(); };
    const bool isAnyNeeded = std::ranges::any_of(list, isNeeded);
    // When some entry is needed, the others weigh 0. When none is, the comparison holds for all of
    // them, and each keeps its own weight.
    auto weight = [&](const OperationRewardProbability<Reward>& entry)
    { return isNeeded(entry) == isAnyNeeded ? entry.Probability : 0; };
    // The result must not be negative: DrawWhatRepeats would take that for "not drawn yet" and
    // draw again at the next login. For an empty list, 0 is harmless, as GetRepeatingReward checks
    // it against the length.
    return std::max(0, UvUtils::GetWeightedRandomIndex(list, weight));
}

// When the weights of the tokens don't fill 100, there may be none: that is the list's length.
static int DrawTokens(const std::vector<OperationRewardProbability<RarityReward>>& list)
{
    float weights = 0;
    for (const auto& entry : list)
        weights += entry.Probability;
    // With weights 30 and 20 the range is 100: 25 gives entry 0, 45 gives entry 1 (45 - 30 = 15),
    // and 80 passes both and gives 2, which is none. Weights of more than 100 in total widen the
    // range, so that they keep their proportions.
    float drawn = SharedRandom().Float(0, std::max(100.0f, weights));
    int index = 0;
    while (index < int(list.size()) && drawn > list[size_t(index)].Probability)
        drawn -= list[size_t(index++)].Probability;
    return index;
}

// All operations have the same clients: nobody asks twice at a time, as long as there is somebody else.
int OperationService::DrawRepeatingQuest(int operation) const
{
    std::vector<LocID> askedElsewhere;
    for (int other = 0; other < int(Operations().size()); ++other)
    {
        const std::vector<MansionOperationQuest>& quests = Operations()[size_t(other)].RepeatingQuestData;
        const size_t drawn = size_t(Record(other).repeatingQuestIndex);
        // Where nothing is drawn yet, -1 becomes a huge size_t and fails the comparison below, so
        // that operation blocks no client.
        if (other != operation && drawn < quests.size())
            askedElsewhere.push_back(quests[drawn].QuestName);
    }
    // Compared by name, because the same client may stand at different places in the lists of two
    // operations.
    auto isNew = [&](const MansionOperationQuest& quest)
    { return !UvUtils::Contains(askedElsewhere, quest.QuestName); };
    const std::vector<MansionOperationQuest>& quests = Operations()[size_t(operation)].RepeatingQuestData;
    const bool isAnyNew = std::ranges::any_of(quests, isNew);
    // All candidates weigh the same. If every client is asked for elsewhere, isNew equals isAnyNew
    // for all of them, and the whole list is open again.
    return UvUtils::GetWeightedRandomIndex(quests, [&](const MansionOperationQuest& quest)
                                           { return isNew(quest) == isAnyNew ? 1.0f : 0.0f; });
}

// The next repeating quest and its pay are known before anybody sees them. So they are the same after a restart.
bool OperationService::DrawWhatRepeats(int operation)
{
    MansionOperationData& record = Record(operation);
    const std::vector<OperationRepeatingRewards>& tables = Operations()[size_t(operation)].RepeatingRewardData;
    // As long as main quests are left there is nothing to draw. Without reward tables AtOrLast
    // below would throw.
    if (!record.IsRepeating() || tables.empty())
        return false;
    bool isNew = false;
    auto draw = [&](int& index, auto drawNew)
    {
        // What has been drawn is kept. Only an index that Claim or the check below has set to -1,
        // or that was negative from the start, is drawn again.
        if (index < 0)
        {
            index = drawNew();
            isNew = true;
        }
    };
    // Measured by the record's list and not by the tables: FitTo has kept the entry of somebody
    // who is still out, so his index has to survive.
    if (record.repeatingQuestIndex >= int(record.repeatingQuests->size()))
        record.repeatingQuestIndex = -1; // the tables have lost it
    draw(record.repeatingQuestIndex, [&] { return DrawRepeatingQuest(operation); });
    draw(record.repeatingRewardIndex, [&] { return SharedRandom().Int(0, int(tables.size())); });
    // The table has to be drawn before the cards and tokens, as their indices are places in its
    // lists. A kept index may lie beyond the tables, hence the last one as a substitute.
    const OperationRepeatingRewards& table = AtOrLast(tables, record.repeatingRewardIndex);
    draw(record.repeatingRewardIndex_CapoCard, [&] { return DrawCards<CharacterData>(table.capoCards); });
    draw(record.repeatingRewardIndex_WeaponCard, [&] { return DrawCards<WeaponData>(table.weaponCards); });
    draw(record.repeatingRewardIndex_PerkCard, [&] { return DrawCards<PerkData>(table.perkCards); });
    draw(record.repeatingRewardIndex_CapoToken, [&] { return DrawTokens(table.capoTokens); });
    return isNew;
}

// The quest to be done now

OperationState OperationService::GetState(int operation) const
{
    const MansionOperationQuestProgress& quest = Progress(operation);
    if (quest.questEndTime_Ticks > 0) // whoever is out comes back, whatever a later version asks for first
        return quest.questCompleted(Service::Get<TimeService>().TimeUTC()) ? OperationState::Completed
                                                                           : OperationState::InProgress;
    if (!Openings::HasReached(Operations().at(size_t(operation)).CityLevel))
        return OperationState::Locked;
    // Operations open in the order of the list: the third one needs all main quests of the first
    // two.
    for (int before = 0; before < operation; ++before)
        if (!Record(before).AllMainQuestsComplete())
            return OperationState::Locked;
    return OperationState::Unlocked;
}

int OperationService::CountIn(OperationState state) const
{
    int count = 0;
    for (int i = 0; i < int(Operations().size()); ++i)
        count += GetState(i) == state;
    return count;
}

bool OperationService::IsRepeating(int operation) const
{
    return Record(operation).IsRepeating();
}

static int CountClaimed(const MansionOperationData& record)
{
    // As main quests are done in order, this is also the index of the next one: with 3 claimed,
    // index 3 is the fourth quest.
    return int(std::ranges::count(*record.mainQuests, true, &MansionOperationQuestProgress::questClaimed));
}

int OperationService::GetQuestNumber(int operation) const
{
    // With 2 of 5 claimed this is 3, the quest in hand. Once they repeat it stays at 5. The limit
    // below matters when the save has more claimed quests than the tables still know.
    const int number = CountClaimed(Record(operation)) + (IsRepeating(operation) ? 0 : 1);
    return std::min(number, int(Operations().at(size_t(operation)).MainQuestData.size()));
}

std::string OperationService::WhichQuest(int operation) const
{
    if (IsRepeating(operation))
        return "";
    return Format("{0}/{1}", GetQuestNumber(operation), Operations()[size_t(operation)].MainQuestData.size());
}

OperationService::Place OperationService::FindQuest(int operation) const
{
    const MansionOperation& data = Operations().at(size_t(operation));
    const MansionOperationData& record = Record(operation);
    // The index may lie beyond the list when the tables have lost the quest. GetQuest then takes
    // the last one, while QueryOperationProgress leaves the end time as it is.
    return IsRepeating(operation) ? Place{data.RepeatingQuestData, record.repeatingQuestIndex}
                                  : Place{data.MainQuestData, CountClaimed(record)};
}

const MansionOperationQuest& OperationService::GetQuest(int operation) const
{
    const Place place = FindQuest(operation);
    return AtOrLast(place.quests, place.index);
}

BundleRevealData OperationService::GetRepeatingReward(int operation) const
{
    const MansionOperationData& record = Record(operation);
    const std::vector<OperationRepeatingRewards>& tables = Operations()[size_t(operation)].RepeatingRewardData;
    const OperationRepeatingRewards& table = AtOrLast(tables, record.repeatingRewardIndex);
    // The drawn indices belonged to a table that is gone, so they are no proper places in the
    // substitute's lists.
    const bool isLost = record.repeatingRewardIndex >= int(tables.size());
    auto drawn = [](const auto& list, int index, bool mayBeNone = false)
    {
        // In a list of three, card index 4 becomes 2, so that something is still paid. Token index
        // 3 is the length and means none, so it stays, unless the whole table is lost: then it
        // becomes 2 as well. An empty list gives -1 and therefore no entry.
        if (!mayBeNone) // the tables may have lost it
            index = std::min(index, int(list.size()) - 1);
        std::vector<std::decay_t<decltype(list.front().reward)>> entry;
        if (index >= 0 && index < int(list.size()))
            entry.push_back(list[size_t(index)].reward);
        return entry;
    };
    BundleRevealData bundle;
    bundle.capoCards = drawn(table.capoCards, record.repeatingRewardIndex_CapoCard);
    bundle.weaponCards = drawn(table.weaponCards, record.repeatingRewardIndex_WeaponCard);
    bundle.perkCards = drawn(table.perkCards, record.repeatingRewardIndex_PerkCard);
    for (const RarityReward& tokens : drawn(table.capoTokens, record.repeatingRewardIndex_CapoToken, !isLost))
        bundle.capoTokens[tokens.rarity] += tokens.quantity;
    return bundle;
}

BundleRevealData OperationService::GetReward(int operation) const
{
    return IsRepeating(operation) ? GetRepeatingReward(operation) : GetQuest(operation).QuestReward.Bundle();
}

// Tokens of a main quest come as a surprise.
std::vector<RewardObject> OperationService::GetPromise(int operation) const
{
    // A copy is cut down for showing. Claim pays from GetReward, where the tokens are still in.
    BundleRevealData reward = GetReward(operation);
    if (!IsRepeating(operation))
        reward.capoTokens.clear();
    return RewardService::Promise(reward);
}

double OperationService::GetMinutesLeft(int operation) const
{
    // An end that has passed counts as 0 minutes, not as a negative time.
    return std::max(0.0, Progress(operation).questRemainingTime(Service::Get<TimeService>().TimeUTC()).TotalMinutes());
}

LocStruct OperationService::WhenIsBack(int operation) const
{
    return {"Operation_BackIn", {MansionText::Duration(GetMinutesLeft(operation))}};
}

int OperationService::GetSkipCost(int operation) const
{
    if (FirstGifts::IsFree(FTUEFlags::freeMansionOperationSkip))
        return 0;
    // The price depends on the minutes left, and Skip asks for it anew, so what is charged is the
    // price at that moment.
    return settings->OperationSkipData.GetCostAtTime(GetQuest(operation).QuestDuration, GetMinutesLeft(operation));
}

bool OperationService::IsPromised(const std::string& characterId) const
{
    auto isHim = [&](const CapoCardReward& cards) { return cards.capoId == characterId; };
    auto paysHim = [&](const MansionOperationQuest& quest)
    { return std::ranges::any_of(quest.QuestReward.capoCards, isHim); };
    const std::vector<MansionOperationData>& records = SaveGameService::SaveData().mansionOperationProgress;
    for (size_t i = 0; i < Operations().size(); ++i)
    {
        const MansionOperation& operation = Operations()[i];
        // An operation that has no record yet counts as one with nothing claimed.
        const int claimed = i < records.size() ? CountClaimed(records[i]) : 0;
        // Claimed quests are passed over: with 2 of 5 claimed, the third to the fifth are
        // searched. Only the city counts here, so a capo is promised even while earlier operations
        // still keep this one locked.
        if (Openings::HasReached(operation.CityLevel) &&
            std::ranges::any_of(operation.MainQuestData | std::views::drop(claimed), paysHim))
            return true;
    }
    return false;
}

// What the player does. All of it is in one save, before anybody hears of it.

bool OperationService::Skip(int operation)
{
    if (GetState(operation) != OperationState::InProgress)
        return false;
    const int cost = GetSkipCost(operation);
    // Paying comes before any change to the record, so a refusal leaves everything as it was.
    if (!Service::Get<CurrencyService>().Spend(CurrencyTypes::Hard, cost, "operation_skip"))
        return false;
    // The end becomes now and not 0, which would mean that nobody had been out. The quest still
    // has to be claimed like any other.
    Progress(operation).questEndTime_Ticks = Service::Get<TimeService>().TimeUTC().ticks;
    FirstGifts::Take(FTUEFlags::freeMansionOperationSkip);
    SaveGameService::SaveGame();
    return true;
}

std::vector<RewardObject> OperationService::Claim(int operation, std::optional<glm::vec2> from)
{
    if (GetState(operation) != OperationState::Completed)
        return {};
    // Whatever describes the finished quest is read before the record changes. Afterwards
    // GetQuest, GetReward and Report speak of the next one.
    const OperationEvent report = Report(operation, OperationEvent::Action::Claimed);
    const bool wasRepeating = IsRepeating(operation);
    const BundleRevealData reward = GetReward(operation);
    const int newRoomLevel = wasRepeating ? 0 : GetQuest(operation).QuestReward.NewRoomLevel;

    // Replaces the whole entry, so the end time and completeFlagged return to their defaults along
    // with it.
    Progress(operation) = {.questClaimed = true};
    MansionOperationData& record = Record(operation);
    // Claiming the last main quest comes in here too, although wasRepeating is false: the first
    // repeating quest has to be drawn then.
    if (wasRepeating || record.AllMainQuestsComplete())
    {
        ++record.repeatingQuestNumber;
        for (int MansionOperationData::*index :
             {&MansionOperationData::repeatingQuestIndex, &MansionOperationData::repeatingRewardIndex,
              &MansionOperationData::repeatingRewardIndex_CapoCard,
              &MansionOperationData::repeatingRewardIndex_WeaponCard,
              &MansionOperationData::repeatingRewardIndex_PerkCard,
              &MansionOperationData::repeatingRewardIndex_CapoToken})
            record.*index = -1;
        // With all indices at -1 this draws a new quest and its pay. It also lets go of the entry
        // of a lost quest, which had been kept while somebody was out.
        FitRecord(operation);
    }

    const std::vector<RewardObject> paid =
        Service::Get<RewardService>().Pay(reward, {.name = "Operation", .from = from});
    // The room only goes up: a reward of level 3 does nothing for a room that is at 3 or higher.
    // Repeating quests pass 0.
    if (newRoomLevel > UvUtils::GetOrDefault(SaveGameService::SaveData().mansionRooms, MansionRoomType::WarRoom).level)
        Service::Get<MansionService>().CompleteUpgrade(
            *Service::Get<MansionService>().FindRoomById(MansionRoomType::WarRoom), newRoomLevel);
    EventManager::FireGuarded(report, this);
    EventManager::FireGuarded("OperationClaimed", this);
    // Built only now, so it describes the quest that comes next, while the report above still has
    // the claimed one.
    EventManager::FireGuarded(Report(operation, OperationEvent::Action::Initialised), this);
    return paid;
}

// Commercials

double OperationService::GetAdSkipMinutes() const
{
    return settings->OperationSkipData.adSkipDuration_Minutes;
}

void OperationService::SkipByAd(int operation)
{
    // If the quest has ended in the meantime, there is nothing left to shorten.
    if (GetState(operation) != OperationState::InProgress)
        return;
    // The end may land in the past: with 20 minutes left and 30 taken off, it lies 10 minutes back
    // and the quest is over.
    Progress(operation).questEndTime_Ticks -= TimeSpan::FromMinutes(GetAdSkipMinutes()).ticks;
    SaveGameService::SaveGame();
}

// Telling

void OperationService::QueryOperationProgress()
{
    // At most one finished quest is told per call. The return below leaves any others for the next
    // calls.
    for (int i = 0; i < int(Operations().size()); ++i)
    {
        // A clock that was ahead may have been set back: nobody stays out for longer than his quest takes.
        const TimeSpan whole = TimeSpan::FromMinutes(GetQuest(i).QuestDuration);
        std::int64_t& end = Progress(i).questEndTime_Ticks;
        // If a quest takes 60 minutes and its end is 3 hours away, it is moved to an hour from
        // now. An end of 0 stays 0, being the smaller value. For a lost quest, GetQuest gives the
        // duration of another one, which must not be applied.
        if (const Place place = FindQuest(i); place.index < int(place.quests.size())) // else nobody knows how long
            end = std::min(end, (Service::Get<TimeService>().TimeUTC() + whole).ticks);
        if (GetState(i) != OperationState::Completed || Progress(i).completeFlagged)
            continue;
        // Set and saved before the events, so that the same return isn't told again at a later
        // call or after a restart.
        Progress(i).completeFlagged = true;
        SaveGameService::SaveGame();
        EventManager::FireGuarded(Report(i, OperationEvent::Action::Completed), this);
        EventManager::FireGuarded("OperationCompleted", this);
        return;
    }
}

OperationEvent OperationService::Report(int operation, OperationEvent::Action action) const
{
    // Reads the record as it is at the moment of the call, so the caller decides by the order of
    // its steps which quest is meant. The operation's number counts from 1 here, unlike the index.
    return {.ActionType = action,
            .OperationNumber = operation + 1,
            .QuestNumber = GetQuestNumber(operation),
            .RepeatingQuestNumber = Record(operation).repeatingQuestNumber,
            .Requirements = GetQuest(operation).QuestRequirements,
            .Reward = GetReward(operation)};
}
