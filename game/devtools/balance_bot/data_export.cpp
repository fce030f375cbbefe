/*
 * Measures the automated player's progress and writes it as CSV. Begin() notes the real time and
 * the game's time at login. For each event OnDataExported() has GatherRow() read the services and
 * the save into pairs of header and text, and Line() makes a line from one half of them. The table
 * in memory outlives a login, so the next file can begin with the rows of the earlier ones. A
 * failed export ends in the log and doesn't reach the caller.
 */
#include "game/devtools/balance_bot/data_export.h"

#include "engine/core/enum_names.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/random.h"
#include "engine/device/files.h"
#include "engine/loop/time.h"
#include "game/backend/remote_config_service.h"
#include "game/city/city_overview_service.h"
#include "game/devtools/balance_bot/balance_bot_service.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_service.h"
#include "game/records/current_bundle_version.h"
#include "game/shootout/shootout_data.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/texts/loc_manager.h"

#include <algorithm>
#include <fstream>

// Still the default value until Begin() has run, by which OnDataExported() knows that there is no
// login yet. It also names the file.
static DateTime timeOfTestStart; // in reality
static DateTime sessionStart;    // on that of the game
static std::string table;        // all lines of this program

using UvUtils::AbbreviatedString;

static UserCoreData& Player()
{
    return SaveGameService::SaveData();
}

// Figures

static std::string Interval()
{
    const TimeSpan span = Service::Get<TimeService>().TimeUTC() - sessionStart;
    return Format("{0}:{1}:{2}", ToText(span.Hours(), "00"), ToText(span.Minutes(), "00"),
                  ToText(span.Seconds(), "00"));
}

static std::string ProfileConfiguration()
{
    const BalaceBotSettingsData& run = BalanceBotService::Run();
    // These are the raw numbers of the profile, not scaled to add up to 100. Two weights of 1 and
    // 3 in one group are printed as 1.0% and 3.0%, while the draw gives them a quarter and three
    // quarters.
    const std::pair<const char*, float> shares[] = {
        {"0 ~ InstantShootout_Free", run.InstantShootoutFreeProbability},
        {"0 ~ InstantShootout_Premium", run.InstantShootoutPremiumProbability},
        {"0 ~ 1:1 Debt Collector", run.RegularDebtCollectorShootoutProbability},
        {"1 ~ Offline Earnings Boost_None", run.OfflineEarningsBoostNoneProbability},
        {"1 ~ Offline Earnings Boost_Free", run.OfflineEarningsBoostFreeProbability},
        {"1 ~ Offline Earnings Boost_Premium", run.OfflineEarningsBoostPremiumProbability},
        {"2 ~ Bonus Cash_Free", run.CashBonusFreeProbability},
        {"2 ~ Bonus Cash_Premium", run.CashBonusPremiumProbability},
        {"3 ~ Buy Briefcase_Free", run.BuyBriefcaseFreeProbability},
        {"3 ~ Buy Briefcase_Premium", run.BuyBriefcasePremiumProbability},
        {"3 ~ Buy Cards", run.BuyCardsProbability},
        {"3 ~ Buy Tokens", run.BuyTokensProbability},
        {"Heal Capos", run.HealCaposProbability},
        {"Buy Gold When Empty", run.BuyGoldWhenEmptyProbability}};
    return Join(shares, " | ",
                [](const auto& share) { return Format("{0}: {1}%", share.first, ToText(share.second, "F1")); });
}

static std::string NextDebtCollectorPowerLevel()
{
    // There is no figure without an active ladder, without a garden in the mansion, or, further
    // down, when the entry of the ladder has no rivals.
    if (!IDebtLadder::Active || !Player().mansionRooms.contains(MansionRoomType::Garden))
        return "N/A";
    const ShootoutRivalData rivals(IDebtLadder::Active->GetShootout(Player().DebtCollectorIndex));
    return rivals.RivalData.empty() ? "N/A" : AbbreviatedString(rivals.GetShootoutPowerLevel());
}

// Of those who are above the first level.
template <class List, class LevelOf>
static std::string AverageLevel(const List& list, LevelOf levelOf)
{
    // Levels 1, 1, 4 and 5 give 4.5 and not 2.75, as the two untouched ones don't count. A list
    // with nothing above level 1 gives "0", which also avoids a division by zero.
    double sum = 0;
    int count = 0;
    for (const auto& item : list)
        if (const int level = levelOf(*item); level > 1)
        {
            sum += level;
            ++count;
        }
    return count == 0 ? "0" : ToText(sum / count);
}

static int ItemLevel(const InventoryItemInstance& item)
{
    // The index counts from 0, the level that is shown from 1.
    return item.levelIndex + 1;
}

static int CapoLevel(const Capo& capo)
{
    return capo.Level;
}

template <class List, class LevelOf>
static auto HighestOf(const List& list, LevelOf levelOf)
{
    // Among equals the first in the list wins. The lists hold pointers, so an empty list can give
    // a null one, which LevelText() turns into "0".
    const auto highest = std::ranges::max_element(list, {}, [&](const auto& item) { return levelOf(*item); });
    return highest == list.end() ? nullptr : *highest;
}

template <class Item, class LevelOf>
static std::string LevelText(const Item& highest, LevelOf levelOf)
{
    return highest ? ToText(levelOf(*highest)) : "0";
}

// Businesses

static std::string OwnedText(const BuildingMetadata& row, const BuildingData& record)
{
    const auto& city = Service::Get<CityOverviewService>();
    // A record may have no level. Cost and payout are then worked out for level 1, while the Level
    // entry in the text stays blank.
    const int level = record.Level.value_or(1);
    const double payout = city.GetPayoutPerInterval(row, level);
    const float interval = city.GetPayoutInterval(row);
    const std::vector<std::shared_ptr<Capo>> capos = CapoService::GetCaposAt(row.Guid);
    // A sum over all who work here, so a business without anybody shows 0.
    double capoMultiplier = 0;
    for (const std::shared_ptr<Capo>& capo : capos)
        capoMultiplier += capo->IncomeMultiplier();
    // A payout of 50 every 20 seconds reads 150 per minute, and an interval of 0 gives 0 instead
    // of a division by zero. ShootoutsLost() takes no building: its figure is the same for each
    // business in the row.
    return Format("State: {0} | Level: {1} | Stat: {2} | Upgrade Cost: {3} | Payout Interval: {4} | ",
                  record.State ? ToText(*record.State) : "", record.Level ? ToText(*record.Level) : "", row.TargetStats,
                  AbbreviatedString(city.GetUpgradeCost(row, level)), interval) +
           Format("Payout Per Interval: {0} | Payout Per Minute: {1} | Assigned Capos: {2} | Capo Multiplier: {3} | "
                  "Shootout Losses: {4}",
                  AbbreviatedString(payout), AbbreviatedString(interval > 0 ? payout * 60 / interval : 0), capos.size(),
                  AbbreviatedString(capoMultiplier), FSM_BalanceBot::ShootoutsLost());
}

// The rival's index counts all fights of the city, also those that are won.
static std::string BuildingText(const BuildingMetadata& row, int rival)
{
    // A record in the current city is what marks a building as owned. Without one, HasShootout()
    // tells a building held by rivals from one that is merely for sale.
    const auto& records = Player().CityData.CurrentCity().BuildingData;
    if (const auto record = records.find(row.Guid); record != records.end())
        return OwnedText(row, record->second);
    if (!row.HasShootout())
        return "Not Purchased";
    const ShootoutData fight = ShootoutData::OfCity(CityOverviewService::CityIndex(), rival);
    return Format("Rival Owned | Power Level: {0}",
                  fight.rooms.empty() ? "N/A" : ToText(ShootoutRivalData(fight).GetShootoutPowerLevel()));
}

// The table

struct Cell
{
    // Header and text travel together, so a column that is added or moved in GatherRow() changes
    // both lines alike.
    std::string header;
    std::string text;
};

static std::vector<Cell> GatherRow(std::string_view action)
{
    const auto& city = Service::Get<CityOverviewService>();
    // Each of the three is null when he has nothing of that kind, and the columns below then show
    // "0" and "N/A".
    const auto capo = HighestOf(Player().hiredCapos, CapoLevel);
    const auto perk = HighestOf(Player().perks, ItemLevel);
    const auto weapon = HighestOf(Player().weapons, ItemLevel);
    const std::string group = RemoteConfigService::SplitTestName();
    // The order here is the order of the columns. It must not depend on the state of the game,
    // because all rows of the program stand under the one header made from the first row.
    std::vector<Cell> row = {
        {"Start Time", ToText(timeOfTestStart, "yyyy-MM-dd - (HH.mm.ss)")},
        {"Interval", Interval()},
        {"Profile Configuration", ProfileConfiguration()},
        {"Action", std::string(action)},
        {"Build Version", std::string(CurrentBundleVersion::Version)},
        {"Release Type", isDeveloperBuild ? "Development" : "Production"},
        {"Control Group", group.empty() ? "N/A" : group},
        {"City", LocManager::GetTextViaLocHashID(city.CurrentCitySettings().NameLocID)},
        {"Cash/min", AbbreviatedString(city.CurrencyPerMinute()) + "/Min"},
        {"Cash", AbbreviatedString(CurrencyService::SoftCurrency())},
        {"Gold", AbbreviatedString(CurrencyService::HardCurrency())},
        {"Capo Currency", AbbreviatedString(CurrencyService::CapoCurrency())},
        {"Perk Currency", AbbreviatedString(CurrencyService::PerkCurrency())},
        {"Weapon Currency", AbbreviatedString(CurrencyService::WeaponCurrency())},
        {"Total Missions Complete", ToText(Service::Get<MissionService>().CompleteMissionCount())},
        {"Total Capos", ToText(Player().hiredCapos.size())},
        {"Next Debt Collector Power Level", NextDebtCollectorPowerLevel()},
        {"Best Possible Power Level", AbbreviatedString(PowerLevelService::GetBestPossiblePowerLevel().powerLevel)},
        {"Average Level Capo", AverageLevel(Player().hiredCapos, CapoLevel)},
        {"Average Level Perk", AverageLevel(Player().perks, ItemLevel)},
        {"Average Level Weapon", AverageLevel(Player().weapons, ItemLevel)},
        {"Highest Level Capo", LevelText(capo, CapoLevel)},
        {"Highest Level Perk", LevelText(perk, ItemLevel)},
        {"Highest Level Weapon", LevelText(weapon, ItemLevel)},
        {"Highest Level Capo (Name)", capo ? capo->Name() : "N/A"},
        {"Highest Level Perk (Name)", perk ? ToText(perk->id) : "N/A"},
        {"Highest Level Weapon (Name)", weapon ? weapon->name : "N/A"}};

    // The width is fixed for the same reason: a city with 9 buildings gets "N/A" in the last three
    // columns, and a thirteenth building would have no column.
    static constexpr size_t columnsOfBuildings = 12;
    const std::vector<BuildingMetadata>& buildings = city.CurrentCitySettings().Buildings;
    int rival = 0;
    for (size_t i = 0; i < columnsOfBuildings; ++i)
    {
        // The index is used before it is raised. If the second and the fourth building have a
        // fight, they get rivals 0 and 1, and the buildings between them don't shift the count.
        row.push_back(
            {Format("Building {0}", i + 1), i < buildings.size() ? BuildingText(buildings[i], rival) : "N/A"});
        rival += i < buildings.size() && buildings[i].HasShootout();
    }
    return row;
}

// A comma would shift the rest of the line.
static std::string Quoted(const std::string& text)
{
    // Text without a comma, quote or line break stays as it is. Otherwise it is put in quotes and
    // each quote inside is doubled: a "b", c becomes "a ""b"", c".
    if (text.find_first_of(",\"\n") == text.npos)
        return text;
    std::string quoted = "\"";
    for (char c : text)
        quoted += c == '"' ? "\"\"" : std::string(1, c);
    return quoted + "\"";
}

static std::string Line(const std::vector<Cell>& row, std::string Cell::*part)
{
    // The member pointer picks the header or the text of each cell. A comma follows the last cell
    // too, in both kinds of line, so they keep the same number of fields.
    return Join(row, "", [&](const Cell& cell) { return Quoted(cell.*part) + ","; }) + "\n";
}

// The file

void BalanceBotExport::Begin()
{
    timeOfTestStart = {Time::SystemLocal()};
    sessionStart = Service::Get<TimeService>().TimeUTC();
}

std::string BalanceBotExport::CSVOutputPath()
{
    // Day and time are those of the login, not of the row, so the path stays the same until the
    // next Begin().
    const std::string day = ToText(timeOfTestStart, "yyyy-MM-dd");
    const std::string time = ToText(timeOfTestStart, "(HH.mm.ss)");
    return Format("{0}/BalanceBotOutputData/{1}_{2}/{1} - Started at {2} - Analytics.csv", Files::DataFolder(), day,
                  time);
}

static void Append(const std::string& path, const std::string& line)
{
    std::ofstream file(path, std::ios::app | std::ios::binary);
    // The flush forces the write to happen here, where a failure can still be seen. Left to the
    // destructor, it would go unnoticed.
    if (!(file << line << std::flush))
        throw Error("unable to write to the CSV file. " + path);
}

// It draws no luck from anybody: a run is the same with and without it.
void BalanceBotExport::OnDataExported(std::string_view action)
{
    if (timeOfTestStart == DateTime()) // he hasn't signed in yet
        return;
    // Taken before GatherRow(), whose calls into the game might draw random numbers.
    const std::uint64_t luck = SharedRandom().State();
    try
    {
        const std::vector<Cell> row = GatherRow(action);
        const std::string path = CSVOutputPath();
        const std::string line = Line(row, &Cell::text);
        // The header is made once in the life of the program, from the first row.
        if (table.empty())
            table = Line(row, &Cell::header);
        // A file that exists already holds the earlier rows and needs just the new one. The first
        // row after a login creates the file and puts the whole table before it.
        if (Files::Exists(path))
            Append(path, line);
        else
            Files::Write(path, table + line);
        // Only after the write has succeeded: a row that failed isn't carried into the next
        // login's file.
        table += line;
        Log::Info(Format("[BalanceBotService] Exporting Data: Successful | Path: {0}!", path));
    }
    catch (const std::exception& error)
    {
        // The exception stops here, but BotRun::Update() watches the count of logged errors, and
        // so a run from the command line ends at it.
        Log::Error(Format("[BalanceBotService] Failed to export data: {0}", error.what()));
    }
    // Outside the try block, so that a failed export puts the state back as well.
    SharedRandom().Restore(luck);
}
