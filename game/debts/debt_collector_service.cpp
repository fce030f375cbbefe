/*
 * Turns the master table and the fight tables into a ladder of stages, and answers which fight,
 * debtor and name belong to a ladder index. Lookups go through GetStageData, which splits the
 * index into a stage and a place in it; GetShootout then copies a listed fight or, past the listed
 * stages, draws one by its place. A load without problems replaces the stages, so pointers and
 * references into them last until then. RunInstantFight starts at the saved index without moving
 * it.
 */
#include "game/debts/debt_collector_service.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "game/debts/instant_fights.h"
#include "game/family/people/character_data_service.h"
#include "game/family/people/power_level_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/records/game_events.h"
#include "game/shootout/fight_reports.h"
#include "game/state/remote_settings_service.h"
#include "game/state/row_reader.h"
#include "game/state/save_game_service.h"

DESCRIBE(DebtCollectorService)
{
    c.Extends<IServiceStandard>();
    c.DependsOn<CharacterDataService>(); // fights name people
}

void DebtCollectorService::InitEssentials()
{
    IDebtLadder::Active = this;
    EventManager::Listen<OnNewDayEvent>([] { InstantFights::StartNewDay(); });
    auto onRemoteTables = [this](const RemoteTablesEvent& arrived)
    {
        if (arrived.Name("shootout") || arrived.Name("debtcollector"))
            LoadAllDebtCollectorCSVs();
    };
    EventManager::Listen<RemoteTablesEvent>({this, onRemoteTables});
    // If the load below fails, the ladder stays empty: GetStageData then answers Repeating,
    // FindRepeating finds no stage and GetShootout returns a default fight.
    stages.clear();
    LoadAllDebtCollectorCSVs();
}

// The tables

static constexpr const char* masterTable = "DebtCollector_Master";

// Reads the first group of the cell. A value that is no whole number counts as a miss, while zero
// and negatives are dropped silently: 3, 0 and x give {3} and one miss. So callers may take 1 off
// for a row, or divide by a number.
static std::vector<int> ReadNumbers(RowReader& row, std::string_view column)
{
    std::vector<int> numbers;
    const auto groups = CSVLoader::SplitCSVByGroups(row.Cell(column));
    for (const std::string& value : groups.empty() ? std::vector<std::string>() : groups.front())
    {
        int number = 0;
        if (!TryParseInvariantCulture::Int(value, number))
            row.Miss(column);
        else if (number > 0)
            numbers.push_back(number);
    }
    return numbers;
}

// The rows of its fights, in their order
static DebtCollectorStageData ReadStage(RowReader& row, const std::vector<int>& order)
{
    DebtCollectorStageData stage{.Id = row.Text("id"),
                                 .VideoId = row.Text("video"),
                                 .debtorName = row.Text("namelocid"),
                                 .bookEntry = row.Text("booklocid"),
                                 .ShootoutOrder = {}};
    for (int number : order)
    {
        // The table counts fights from 1, ShootoutData::Read from 0. A broken or roomless fight
        // stays in the list, but its miss makes the load reject the whole ladder.
        const ShootoutData& fight = stage.ShootoutOrder.emplace_back(ShootoutData::Read(stage.Id, number - 1));
        if (!fight.isWhole || fight.rooms.empty())
            row.Miss(Format("fight {0} of {1}", number, stage.Id));
    }
    return stage;
}

// Numbers from 1, as a shootoutorder cell would list them, since ReadStage takes 1 off. A missing
// table gives none.
static std::vector<int> AllRowsOf(const std::string& table)
{
    const std::optional<CSVData> fights = CSVLoader::TryGetCSV(table);
    std::vector<int> rows(size_t(fights ? fights->RowCount() : 0));
    std::iota(rows.begin(), rows.end(), 1);
    return rows;
}

// One that the table lacks keeps its usual value.
static float ReadFactor(const CSVData& table, RowReader& row, std::string_view column, float usual)
{
    return table.TryGetColumnValues(column) ? float(row.Number(column)) : usual;
}

// A table without these columns gives 10 minutes, a coefficient of 0 + 0.1 * 1 = 0.1 and a
// multiplier of 1.
static DebtCollectorRewardData ReadRewards(const CSVData& table, RowReader row)
{
    auto factor = [&](std::string_view column, float usual) { return ReadFactor(table, row, column, usual); };
    return {.MinutesOfRoses = factor("roseminutes", 10),
            .RoseCoeffiecient =
                factor("rosecoefficient", 0) + factor("roseincreaseperstage", 0.1f) * factor("levelincrease", 1),
            .RoseMultiplier = factor("rosemultiplier", 1)};
}

// Builds the new ladder in locals and gathers the problems first, so that one log entry names them
// together. A missing master table ends it earlier, without an entry.
void DebtCollectorService::LoadAllDebtCollectorCSVs()
{
    const std::optional<CSVData> table = CSVLoader::TryGetCSV(masterTable);
    if (!table)
        return;
    std::string problems;
    std::vector<DebtCollectorStageData> newStages;
    std::vector<int> pattern;
    for (DebtCollectorStage stage : UvUtils::GetEnumValues<DebtCollectorStage>())
    {
        RowReader row(*table, int(stage), problems);
        const std::vector<int> order = ReadNumbers(row, "shootoutorder");
        if (stage != DebtCollectorStage::Repeating)
            newStages.push_back(ReadStage(row, order));
        else
        {
            // The last stage takes its whole fight table, because its shootoutorder cell holds the
            // boss pattern instead of a list of fights.
            newStages.push_back(ReadStage(row, AllRowsOf(row.Text("id"))));
            pattern = order;
        }
    }
    const DebtCollectorRewardData rewards = ReadRewards(*table, {*table, 0, problems});
    // FindRepeating draws from one of these three lists, so none may be empty. The back is the
    // Repeating stage, which comes last in the enum.
    for (DebtCollectionType type :
         {DebtCollectionType::Regular, DebtCollectionType::Thug, DebtCollectionType::Hard_Thug})
        if (newStages.back().UniqueShootouts(type).empty())
            problems += Format("CSV: {0} has no {1}\n", newStages.back().Id, type);
    if (pattern.size() < 2)
        problems += Format("CSV: {0} has no two numbers for the bosses of the last stage\n", table->Name());
    if (!problems.empty())
        return Log::Error("[DebtCollectorService] The ladder stays as it was. " + problems);
    // Stages and pattern change together: once there are stages, FindRepeating divides by both
    // numbers of the pattern.
    stages = std::move(newStages);
    bossPattern = {pattern[0], pattern[1]};
    RewardService::DebtRewards = rewards;
}

// Finding a debt

std::vector<const ShootoutData*> DebtCollectorStageData::UniqueShootouts(DebtCollectionType type) const
{
    std::vector<const ShootoutData*> fights;
    for (const ShootoutData& fight : ShootoutOrder)
        if (fight.DebtCollectionType == type)
            fights.push_back(&fight);
    return fights;
}

const DebtCollectorStageData& DebtCollectorService::Stage(DebtCollectorStage stage) const
{
    static const DebtCollectorStageData none;
    return size_t(stage) < stages.size() ? stages[size_t(stage)] : none;
}

// With 5 and 8 fights in the first two stages, Warehouse starts at 13.
int DebtCollectorService::GetStageStartIndex(DebtCollectorStage stage) const
{
    int start = 0;
    for (int before = 0; before < int(stage); ++before)
        start += int(Stage(DebtCollectorStage(before)).ShootoutOrder.size());
    return start;
}

// Expects an index from 0 up. With stages of 5 and 8 fights, index 7 lies past the first end, 5,
// and before the second, 13, which gives Restaurant and 2. Empty stages are passed over, and what
// lies beyond the listed ones falls to Repeating, where the place has no upper limit.
DebtCollectorService::Place DebtCollectorService::GetStageData(int ladderIndex) const
{
    int start = 0;
    for (int stage = 0; stage < int(DebtCollectorStage::Repeating); ++stage)
    {
        const int end = start + CountOf(DebtCollectorStage(stage));
        if (ladderIndex < end)
            return {DebtCollectorStage(stage), ladderIndex - start};
        start = end;
    }
    return {DebtCollectorStage::Repeating, ladderIndex - start};
}

int DebtCollectorService::CountOf(DebtCollectorStage stage) const
{
    return int(Stage(std::min(stage, DebtCollectorStage::BackstreetsV2)).ShootoutOrder.size());
}

std::string DebtCollectorService::NameOf(int ladderIndex) const
{
    const Place place = GetStageData(ladderIndex);
    // If BackstreetsV2 has 20 fights, the first repeating debt has place 0 and is called "8 - 21".
    const bool goesOn = place.stage == DebtCollectorStage::Repeating;
    const int stage = int(std::min(place.stage, DebtCollectorStage::BackstreetsV2));
    return Format("{0} - {1}", stage + 1, place.shootoutIndex + 1 + (goesOn ? CountOf(place.stage) : 0));
}

void DebtCollectorService::MovePlayerTo(int ladderIndex)
{
    // GetStageData can't place an index below 0. The event comes last, so that listeners read the
    // new index from the save.
    SaveGameService::SaveData().DebtCollectorIndex = std::max(0, ladderIndex);
    SaveGameService::SaveGame(SaveType::None, true);
    EventManager::FireGuarded("OnDebtCollectorMoved", this);
}

// Drawn by its place, with a generator of its own: nobody else's luck depends on who looks at the ladder.
const ShootoutData* DebtCollectorService::FindRepeating(int shootoutIndex) const
{
    if (stages.empty())
        return nullptr;
    const int number = shootoutIndex + 1;
    // Thug is tested first and wins a tie. With a pattern of 3 and 5, place 2 is number 3, a Thug;
    // place 4 is number 5, a Hard_Thug; place 14 is number 15, again a Thug.
    const DebtCollectionType type = number % bossPattern[0] == 0   ? DebtCollectionType::Thug
                                    : number % bossPattern[1] == 0 ? DebtCollectionType::Hard_Thug
                                                                   : DebtCollectionType::Regular;
    const std::vector<const ShootoutData*> fights = stages.back().UniqueShootouts(type);
    return fights[size_t(Random(shootoutIndex).Int(0, int(fights.size())))];
}

ShootoutData DebtCollectorService::GetShootout(int ladderIndex) const
{
    const Place place = GetStageData(ladderIndex);
    const bool isRepeating = place.stage == DebtCollectorStage::Repeating;
    const ShootoutData* found = isRepeating ? FindRepeating(place.shootoutIndex)
                                            : &Stage(place.stage).ShootoutOrder[size_t(place.shootoutIndex)];
    if (!found)
        return {};
    // Works on a copy, or the stored levels would climb with each call. A gun of level 12 comes to
    // 42 at place 30 and stops at 100 at place 95.
    ShootoutData fight = *found;
    fight.ladderIndex = ladderIndex;
    static constexpr int highestWeaponLevel = 100;
    for (ShootoutRoomInfo& room : fight.rooms)
        for (PreGeneratedCapoData& rival : room.EnemyData)
            rival.WeaponLevel = std::min(rival.WeaponLevel + place.shootoutIndex, highestWeaponLevel);
    return fight;
}

// Instant fights

// Even a weaker side may win, down to a third of the other's power.
static bool IsWon(double playerPower, double rivalPower)
{
    const float ratio = float(playerPower / rivalPower);
    // With half the rival's power the limit is 0.5 * 0.5 - 0.1 = 0.15, with nine tenths 0.71. The
    // power test comes first, so a stronger or equal side wins without a draw.
    return playerPower >= rivalPower || SharedRandom().Float(0, 1) <= ratio * ratio - 0.1f;
}

int DebtCollectorService::RunInstantFight(int shootoutsToFight) const
{
    const PowerLevelService::BestTeam team = PowerLevelService::GetBestPossiblePowerLevel();
    const int first = SaveGameService::SaveData().DebtCollectorIndex;
    for (int wins = 0; wins < shootoutsToFight; ++wins)
    {
        // The saved index stays put during the round, so the wins so far lead to the next debt. A
        // fight without rooms ends the run as a defeat does.
        ShootoutInfo fight = ShootoutInfo::ForDebt(GetShootout(first + wins));
        if (fight.ShootoutRooms.empty())
            return wins;
        fight.PlayerCapos = team.capos;
        FightReports::Report(fight, "START");
        const bool isWon = IsWon(team.powerLevel, fight.RivalPowerLevel());
        FightReports::Report(fight, isWon ? "WIN" : "LOSE");
        if (!isWon)
            return wins;
    }
    return shootoutsToFight;
}
