/*
 * Builds the list of cities from several tables. Load reads "City_List", where ReadCity turns each
 * row into a CitySettings and opens the table of businesses that the row names; ReadPlacesOnMap
 * then adds the places, matched by id. Problems with cells are gathered as text and logged per
 * table, but only those of the city list make Load try again. The questions at the end tell
 * whether an optional column names anything.
 */
#include "game/city/city_tables.h"

#include "engine/core/log.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/framework/helpers/collections.h"
#include "game/state/row_reader.h"
#include "game/state/table_check.h"

#include <algorithm>

static const TableEnum enums[] = {{"ScreenType", EnumTableOf(ScreenType())},
                                  {"TimeOfDay", EnumTableOf(TimeOfDay())},
                                  {"BuildingType", EnumTableOf(BuildingType())},
                                  {"BuildingCategory", EnumTableOf(BuildingCategory())}};

// The parameter city receives the name of the businesses' table, not the id of the city.
static BuildingMetadata ReadBuilding(RowReader& row, int index, const std::string& city)
{
    BuildingMetadata building;
    building.Index = index;
    // With the table's name in front, the same number in two tables still gives two identities:
    // "A/3" and "B/3".
    building.Guid = LocKeyHash(city + "/" + row.Text("buildingnum")); // saved: nobody may change these two names
    building.NameLocId = row.Text("locid");
    building.ArtAddress = row.Text("prefabid");
    building.BuildingTypeIconAddress = row.Text("buildingtypeicon");
    building.BuildingCategoryIconAddress = row.Text("buildingcategoryicon");
    building.TargetStats = row.Member<Capo::Stats>("capotype");
    building.Type = row.Member<BuildingType>("buildingtype");
    building.Category = row.Member<BuildingCategory>("buildingcategory");
    building.AutomationLevelRequirement = int(row.Number("automationlevel"));
    building.PayoutInterval = float(row.Number("cashrate"));
    building.PayoutBase = row.Number("rewardbase");
    building.LevelMilestone = int(row.Number("rewardmilestonerate"));
    building.LevelMilestoneMultiplier = float(row.Number("rewardmilestonemultiplier"));
    building.PurchaseCost = row.Number("costpurchase");
    building.UpgradeCostBase = row.Number("costbase");
    building.UpgradeCostCoefficient = float(row.Number("costcoeffecient"));
    building.UpgradeCostOffset = float(row.Number("costoffset"));
    building.UpgradeCostMultiplier = float(row.Number("costmultiplier"));
    building.UpgradeCostDropOff = float(row.Number("costdropoffvalue"));
    row.Text("slotdata");
    building.ShootoutCsvId = row.Text("shootoutid");
    building.TotalAssignableShootoutCapos = int(row.Number("shootoutcapoamt", true));
    building.ShootoutRoseReward = row.Number("shootoutrosereward", true);
    return building;
}

// A table that can't be had gives an empty list. Problems are logged here and don't reach Load, so
// they cause no second try, and the row concerned stays in the list.
static std::vector<BuildingMetadata> ReadBuildings(const std::string& tableName)
{
    std::vector<BuildingMetadata> buildings;
    std::string problems;
    if (std::optional<CSVData> table = CSVLoader::TryGetCSV(tableName))
        for (int index = 0; index < table->RowCount(); ++index)
        {
            RowReader row(*table, index, problems);
            buildings.push_back(ReadBuilding(row, index, tableName));
        }
    if (!problems.empty())
        Log::Error("[CityOverviewService] " + problems);
    return buildings;
}

// "[Currency|Soft|500]", or "[FixedBriefcase| CapoData_012|20 |2]": cards of one capo, and the grade of their case.
static void ReadReward(std::string_view cell, BundleRevealData& reward)
{
    std::vector<std::string_view> parts;
    while (!cell.empty())
    {
        // Brackets, bars and blanks all separate, and empty pieces are dropped.
        // "[Currency|Soft|500]" gives Currency, Soft and 500; the blanks in the second form vanish
        // the same way. Without a further separator the rest of the cell is the last piece, and
        // both minimums keep the cut within the cell.
        size_t end = std::min(cell.find_first_of("[]| "), cell.size());
        if (end > 0)
            parts.push_back(cell.substr(0, end));
        cell.remove_prefix(std::min(end + 1, cell.size()));
    }
    double amount = 0;
    std::int64_t count = 0;
    // Parts are checked by number before they are read. A cell that fits neither form, or names an
    // unknown currency, adds nothing to the reward.
    if (parts.size() >= 3 && parts[0] == "Currency" && TryParseInvariantCulture::Double(parts[2], amount))
    {
        if (auto currency = EnumFromText<CurrencyTypes>(parts[1]))
            RewardBundles::Merge(reward, RewardBundles::Money(*currency, amount));
    }
    else if (parts.size() == 4 && parts[0] == "FixedBriefcase" && TryParseWholeNumber(parts[2], count))
    {
        BundleRevealData content;
        content.capoCards = {CapoCardReward{{{int(count)}}, std::string(parts[1])}};
        // An unknown grade still gives a case, a golden one.
        const auto grade = EnumFromText<EBriefcaseType>(parts[3]).value_or(EBriefcaseType::Gold);
        RewardBundles::Merge(reward, RewardBundles::FixedCase(grade, std::move(content)));
    }
}

static CitySettings ReadCity(RowReader& row)
{
    CitySettings city;
    row.Text("name");
    city.Id = row.Text("id");
    city.NameLocID = row.Text("locid");
    city.LoadingScreenTheme = row.Member<ScreenType>("loadingscreenid", ScreenType::Default);
    city.TemplateAddress = row.Text("prefabid");
    city.CameraSettingsAddress = row.Text("camerasettingsid");
    city.NarrativeAddress = row.Text("narrativeassetid");
    row.Text("csvmissionid");
    city.StartingCash = row.Number("startingcash");
    city.CashMultiplier = float(row.Number("cashmultiplier"));
    city.BossId = row.Text("bosscapo");
    city.TimeOfDay = row.Member<TimeOfDay>("timeofday");
    city.RainPFXAddress = row.Text("raintype");
    // The three columns are merged into one reward, so blank ones simply add nothing.
    for (std::string_view column : {"cityreward_1", "cityreward_2", "cityreward_3"})
        ReadReward(row.Cell(column), city.Reward);
    city.Buildings = ReadBuildings(row.Text("csvdataid"));
    return city;
}

// The order of the rows must be kept: CityOverviewService finds a city by its position in this
// list. A row with problems is still added; the caller judges by the text whether to use the
// result.
static std::vector<CitySettings> ReadCities(const CSVData& table, std::string& problems)
{
    std::vector<CitySettings> cities;
    for (int index = 0; index < table.RowCount(); ++index)
    {
        RowReader row(table, index, problems);
        cities.push_back(ReadCity(row));
    }
    return cities;
}

static void ReadPlacesOnMap(std::vector<CitySettings>& cities)
{
    std::optional<CSVData> table = CSVLoader::TryGetCSV("City_Places");
    std::string problems;
    for (int index = 0; table && index < table->RowCount(); ++index)
    {
        RowReader row(*table, index, problems);
        const std::string id = row.Text("id");
        const glm::vec3 position(row.Number("x"), 0, row.Number("z"));
        const PlaceOnMap place{row.Text("map"), position, row.Text("prefabid")};
        // A place whose id fits no city is ignored, and of two rows with the same id the later one
        // holds. Cities without a row keep an empty PlaceOnMap.
        if (CitySettings* city = UvUtils::Find(cities, [&](const CitySettings& c) { return c.Id == id; }))
            city->PlaceOnMap = place;
    }
    if (!problems.empty())
        Log::Error("[CityOverviewService] " + problems);
}

std::vector<CitySettings> CityTables::Load()
{
    constexpr const char* name = "City_List";
    // The first pass returns if there were no problems; otherwise the list is dropped and read
    // once more, and the second result is taken whatever it holds. Problems start empty in each
    // pass, so the first one's don't count against the second. A missing table reports none, and
    // gives an empty list at once.
    for (bool isSecondTry : {false, true})
    {
        std::optional<CSVData> table = CSVLoader::TryGetCSV(name);
        std::string problems;
        std::vector<CitySettings> cities = table ? ReadCities(*table, problems) : std::vector<CitySettings>();
        if (!problems.empty())
            Log::Error("[CityOverviewService] " + problems);
        if (problems.empty() || isSecondTry)
        {
            ReadPlacesOnMap(cities);
            return cities;
        }
        CSVLoader::DropRemoteCSV(name); // the shipped one takes its place
    }
    return {};
}

std::string CitySettings::TimeOfDayAddress() const
{
    return Format("City_{0}_World", TimeOfDay);
}

// A cell can say "nothing" in two ways, by being blank or by holding the mark EMPTY_CELL. Testing
// an address for an empty string alone would take that mark for a name.
static bool IsGiven(std::string_view cell)
{
    return !RowReader::IsBlank(cell) && cell != CSVLoader::EMPTY_CELL;
}

bool CitySettings::HasBossData() const
{
    return IsGiven(BossId);
}

bool CitySettings::HasWeather() const
{
    return IsGiven(RainPFXAddress);
}

bool CitySettings::HasCameraSettings() const
{
    return IsGiven(CameraSettingsAddress);
}
