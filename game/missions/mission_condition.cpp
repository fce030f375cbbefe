/*
 * Turns the condition cell of a mission into typed fields and measures how far the player has come
 * with it. The table `kinds` drives both: each line holds the readers for the cell, and either a
 * function that looks at the state of the game or a figure that is counted in the save.
 * ReadCondition fills the mission from its row, Begin sets a goal for kinds that have one, Count
 * adds deeds to the saved figure, and GetProgress puts current and max side by side. Begin has to
 * come before the counting, because it throws the old record away.
 */
#include "engine/core/errors.h"
#include "engine/core/number_text.h"
#include "game/backend/remote_config_service.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/belongings.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/missions/mission.h"
#include "game/records/building_metadata.h"
#include "game/records/global_state.h"
#include "game/state/csv_loader.h"
#include "game/state/save_game_service.h"
#include "game/ui/texts/duration_text.h"

#include <algorithm>

using enum MissionCondition;
using Deed = Mission::Deed;
using Saved = Mission::Saved;

// The parameters of a condition. Those that the player reads fill his text in the same order. A level to be reached
// counts like a number of things.

struct ParameterReader
{
    // A reference, so that the readers can fill the mission although they get the reader itself as
    // const.
    Mission& mission;
    // In the order of the city's table: ReadBuilding looks a building up by its place in here.
    const std::vector<BuildingMetadata>& buildings;

    // Appends, so the order in which the readers run is the order of the values in the text. A
    // reader that doesn't call this leaves no gap.
    void Tell(LocSubstring value) const { mission.Description.locSubstrings.push_back(std::move(value)); }
};

// Takes 0 to 1000000 and throws for the rest, so the cast to int can't overflow and a negative
// number can't become a huge index in ReadBuilding.
static int WholeNumber(const std::string& text)
{
    std::int64_t number = 0;
    if (!TryParseWholeNumber(text, number) || number < 0 || number > 1'000'000)
        throw ArgumentError(Format("'{0}' is no whole number", text));
    return int(number);
}

// Throws for an unknown name. Otherwise a misspelt one would leave the default of the field, such
// as Soft or Foyer, and the mission would quietly ask for something else.
template <NamedEnum T>
static T Member(const std::string& text)
{
    if (auto member = EnumFromText<T>(text))
        return *member;
    throw ArgumentError(Format("nobody knows '{0}'", text));
}

// Sets the goal that GetProgress measures against. For Upgrade_Garage_To_Level_X a "3" gives count
// 3, and a garage of level 2 then reads 2 of 3.
static void ReadCount(const ParameterReader& reader, const std::string& text)
{
    reader.mission.count = WholeNumber(text);
    reader.Tell(text);
}

// Sets a threshold for what is counted, not the goal. With the parameters 5 and 10,
// Total_X_Level_Y_Capo wants five people who have each reached level 10.
static void ReadLevel(const ParameterReader& reader, const std::string& text)
{
    reader.mission.level = WholeNumber(text);
    reader.Tell(text);
}

// Unlike a count it may have a fraction, but must be above zero, since Share divides by it.
// Written as !(amount > 0), the check turns NaN away too.
static void ReadAmount(const ParameterReader& reader, const std::string& text)
{
    double& amount = reader.mission.count;
    if (!TryParseInvariantCulture::Double(text, amount) || !(amount > 0))
        throw ArgumentError(Format("'{0}' is no amount", text));
    reader.Tell(UvUtils::AbbreviatedString(amount));
}

// The table names a building by its place in the list, from 0 on, while the save knows it by its
// Guid. So the place is translated here, and moving a building within the list changes what the
// missions ask for.
static void ReadBuilding(const ParameterReader& reader, const std::string& text)
{
    const size_t index = size_t(WholeNumber(text));
    if (index >= reader.buildings.size())
        throw ArgumentError(Format("there is no building {0}", text));
    reader.mission.buildingGuid = reader.buildings[index].Guid;
    reader.Tell(reader.buildings[index].NameLocId);
}

// Tells the text nothing. That makes the amount the first value of a currency mission, which
// Request relies on when it replaces the front one.
static void ReadCurrency(const ParameterReader& reader, const std::string& text)
{
    reader.mission.currency = Member<CurrencyTypes>(text);
}

// The name of the room serves twice: as the enum member and as the key of its text.
static void ReadRoom(const ParameterReader& reader, const std::string& text)
{
    reader.mission.room = Member<MansionRoomType>(text);
    reader.Tell(LocID(text));
}

static void ReadCaseType(const ParameterReader& reader, const std::string& text)
{
    reader.mission.caseType = Member<EBriefcaseTypes>(text);
}

// What the player has

static UserCoreData& Player()
{
    return SaveGameService::SaveData();
}

// Looks in the current city alone. Null means that the building isn't open there; the callers read
// that as 0.
static const BuildingData* FindBuilding(const Mission& mission)
{
    const auto& buildings = Player().CityData.CurrentCity().BuildingData;
    auto found = buildings.find(mission.buildingGuid);
    return found == buildings.end() ? nullptr : &found->second;
}

static double IsOpen(const Mission& mission)
{
    return FindBuilding(mission) ? 1 : 0;
}

// An unopened building and an open one without a level both read 0.
static double LevelOfBuilding(const Mission& mission)
{
    const BuildingData* building = FindBuilding(mission);
    return building ? building->Level.value_or(0) : 0;
}

static double PeopleAtBuilding(const Mission& mission)
{
    return double(CapoService::GetCaposAt(mission.buildingGuid).size());
}

// Buildings without a level add nothing: levels 4, none and 2 make 6.
static double LevelsOfAllBuildings(const Mission&)
{
    double levels = 0;
    for (const auto& [guid, building] : Player().CityData.CurrentCity().BuildingData)
        levels += building.Level.value_or(0);
    return levels;
}

// A building has an entry in the save once it is open, so the size of the map is the answer;
// IsOpen relies on the same.
static double OpenBuildings(const Mission&)
{
    return double(Player().CityData.CurrentCity().BuildingData.size());
}

static double IsRoomOpen(const Mission& mission)
{
    return Player().mansionRooms.contains(mission.room) ? 1 : 0;
}

static double LevelOfGarage(const Mission&)
{
    return Player().garageLevel;
}

static double PeopleOfLevel(const Mission& mission)
{
    return double(
        std::ranges::count_if(Player().hiredCapos, [&](const auto& capo) { return capo->Level >= mission.level; }));
}

// rankIndex starts at 0 but stars at 1, hence the + 1: three stars are rankIndex 2. More stars
// than asked for count as well.
static double PeopleWithStars(const Mission& mission)
{
    return double(std::ranges::count_if(Player().hiredCapos,
                                        [&](const auto& capo) { return capo->rankIndex + 1 >= mission.level; }));
}

// The default weapon doesn't count as equipped here.
static double PeopleWithWeapon(const Mission&)
{
    return double(std::ranges::count_if(Player().hiredCapos, [](const auto& capo)
                                        { return capo->HasWeaponEquipped() && !capo->HasDefaultWeapon(); }));
}

static double PeopleWithPerk(const Mission&)
{
    return double(std::ranges::count_if(Player().hiredCapos, [](const auto& capo) { return capo->HasPerkEquipped(); }));
}

// Counts whoever has the job Patrol, wherever it is. PeopleAtBuilding asks about one building
// instead.
static double PeopleAtWork(const Mission&)
{
    return double(
        std::ranges::count(Player().hiredCapos, Capo::JobType::Patrol, [](const auto& capo) { return capo->Job; }));
}

// The list is a template argument, so weapons and perks share this code and each still gives a
// plain function for the table. levelIndex starts at 0. Conditions without a level parameter keep
// level 1, so there an item counts from levelIndex 0 on.
template <auto items>
static double ItemsOfLevel(const Mission& mission)
{
    return double(std::ranges::count_if(Player().*items,
                                        [&](const auto& item) { return item->levelIndex + 1 >= mission.level; }));
}

// A lifetime total for the type of case: what came out of cases before the mission began counts
// too.
static double ThingsOutOfCases(const Mission& mission)
{
    return UvUtils::GetOrDefault(Player().TotalEquipmentCaseItemsObtainedOverLifetime, mission.caseType);
}

// He has all that this money makes better, at its best.
static bool IsNothingLeftToBuy(CurrencyTypes currency)
{
    // This money is for people, so two things must hold: everybody is hired, and each of them is
    // at his last rank and at the highest level which that rank allows.
    if (currency == CurrencyTypes::Capo)
    {
        const CapoSettings& settings = Service::Get<CapoService>().Settings();
        const auto everybody = Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player);
        return Player().hiredCapos.size() >= everybody.size() &&
               std::ranges::all_of(Player().hiredCapos,
                                   [&](const auto& capo)
                                   {
                                       // The last rank depends on the rarity of the card, so it is
                                       // looked up for each person.
                                       const int lastRank = settings.GetMaxRankUpgrades(capo->CardRarity());
                                       return capo->rankIndex >= lastRank &&
                                              capo->Level >= settings.GetMaxLevel(lastRank);
                                   });
    }
    // Stays false when no thing is upgraded with this currency. Without it an empty search would
    // look like "has everything", and a mission to spend such money would be done at once.
    bool isForThings = false;
    for (CardRewardType kind :
         {CardRewardType::Weapon, CardRewardType::Perk, CardRewardType::Gear, CardRewardType::Gift})
        for (const ThingRef& thing : Belongings::All(kind))
            if (thing->UpgradeCurrency() == currency && !thing->isDefault)
            {
                // From here on a single thing that he lacks, or that still takes cards for a next
                // level, settles the question with no.
                isForThings = true;
                if (!Belongings::IsOwned(*thing) || Belongings::CardsForNextLevel(*thing) > 0)
                    return false;
            }
    return isForThings;
}

// What is counted from the start on: a figure of the saved record, which is made when there is none of its kind.

template <class Record, class Number>
static double AddTo(Number Record::*figure, Saved& saved, double amount)
{
    // The cast gives null for an empty record and for one of another kind; both are replaced by a
    // fresh one, and what the old one held is gone. This is why even reading, which adds 0, needs
    // a Saved that it may change.
    auto record = std::dynamic_pointer_cast<Record>(saved);
    if (!record)
        saved = record = std::make_shared<Record>();
    Number& value = (*record).*figure;
    // The sum is made in double and goes back to the type of the figure, so a figure of a
    // whole-number type drops a fraction.
    value = Number(value + amount);
    return double(value);
}

// Makes a plain function out of a pointer to a member, so the table can hold figures of different
// records and types under one signature.
template <auto figure>
static double Figure(Saved& saved, double added)
{
    return AddTo(figure, saved, added);
}

// All conditions

struct ConditionKind
{
    MissionCondition type;
    std::string_view name; // for the reports
    // One reader for each value of the cell, in the order of the cell. ReadCondition insists on
    // the same number.
    std::vector<void (*)(const ParameterReader&, const std::string&)> parameters;
    // Where this is set, GetProgress doesn't touch the save, and `counted` stays null.
    double (*current)(const Mission&) = nullptr; // of the state of the game, or
    Deed deed = Deed::None;                      // what is counted,
    double (*counted)(Saved&, double added) = nullptr;
    // Where this is missing, the count from the table is the goal.
    double (*required)(Saved&, double added) = nullptr; // up to a goal that was set at the start
};

// Each condition needs a line here, or KindOf throws for it. Mind the order of the readers:
// upgrading a building takes the building first and then the level, while assigning people to one
// takes the number first.
static const ConditionKind kinds[] = {
    {Collect_X_Currency_Y,
     "CoinCollect",
     {ReadCurrency, ReadAmount},
     nullptr,
     Deed::CurrencyAdded,
     Figure<&CoinCollectProgress::CurrencyCollected>,
     Figure<&CoinCollectProgress::TotalCurrencyRequired>},
    {Spend_X_Currency_Y,
     "CoinSpend",
     {ReadCurrency, ReadAmount},
     nullptr,
     Deed::CurrencyRemoved,
     Figure<&CoinSpendProgress::CurrencySpent>,
     Figure<&CoinSpendProgress::TotalCurrencyRequired>},
    {Win_Shootout,
     "ShootoutWin",
     {ReadCount},
     nullptr,
     Deed::ShootoutWon,
     Figure<&ShootoutWinProgress::winsAccumulated>},
    {Open_Briefcase,
     "BriefcaseOpen",
     {ReadCount},
     nullptr,
     Deed::BriefcaseOpened,
     Figure<&BriefcaseOpenProgress::briefcasesAccumulated>},
    {Hire_X_Capos, "CapoHire", {ReadCount}, nullptr, Deed::CapoHired, Figure<&CapoHireProgress::caposAccumulated>},
    {Collect_X_From_Building_Y,
     "BuildingCoinCollectFrom",
     {ReadAmount, ReadBuilding},
     nullptr,
     Deed::IncomeCollected,
     Figure<&BuildingCoinCollectFromProgress::incomeCollected>},
    {Unlock_Building_X, "BuildingCollect", {ReadBuilding}, IsOpen},
    {Unlock_Room_X, "RoomCollect", {ReadRoom}, IsRoomOpen},
    {Upgrade_Building_X_To_Level_Y, "BuildingUpgrade", {ReadBuilding, ReadCount}, LevelOfBuilding},
    {Total_Level_Of_Buildings, "BuildingTotalLevel", {ReadCount}, LevelsOfAllBuildings},
    {Assign_X_Capos_To_Building_Y, "BuildingAssignCapo", {ReadCount, ReadBuilding}, PeopleAtBuilding},
    {Assign_X_Capos_To_Buildings, "CaposAssignedToJob", {ReadCount}, PeopleAtWork},
    {Total_X_Level_Y_Capo, "CaposOfLevel", {ReadCount, ReadLevel}, PeopleOfLevel},
    {Total_X_Level_Y_Weapon, "WeaponsOfLevel", {ReadCount, ReadLevel}, ItemsOfLevel<&UserCoreData::weapons>},
    {Total_X_Level_Y_Perk, "PerksOfLevel", {ReadCount, ReadLevel}, ItemsOfLevel<&UserCoreData::perks>},
    {Own_X_Items, "OwnCaseItems", {ReadCaseType, ReadCount}, ThingsOutOfCases},
    {Own_X_Buildings, "BuildingCollectCount", {ReadCount}, OpenBuildings},
    {Own_X_Weapons, "WeaponsOfRank", {ReadCount}, ItemsOfLevel<&UserCoreData::weapons>},
    {Own_X_Perks, "PerksOfRank", {ReadCount}, ItemsOfLevel<&UserCoreData::perks>},
    {Equip_X_Weapons, "EquipCapoWeapons", {ReadCount}, PeopleWithWeapon},
    {Equip_X_Perks, "EquipCapoPerks", {ReadCount}, PeopleWithPerk},
    {Total_X_Star_Y_Capo, "CaposOfRank", {ReadCount, ReadLevel}, PeopleWithStars},
    {Upgrade_Garage_To_Level_X, "GarageUpgrade", {ReadCount}, LevelOfGarage},
};

// The reference points into the static table, so callers may keep it.
static const ConditionKind& KindOf(const Mission& mission)
{
    if (auto* kind = UvUtils::Find(kinds, [&](const auto& k) { return k.type == mission.ConditionType; }))
        return *kind;
    throw ArgumentError(Format("{0} can't be asked for", mission.ConditionType));
}

std::string Mission::MissionType() const
{
    return std::string(KindOf(*this).name);
}

// Meant to run once for each mission: the readers append to the description, so a second run would
// add the values again. Just the first group of the cell is read. When a reader throws, the fields
// before it are already filled, so such a mission shouldn't be used.
void Mission::ReadCondition(const std::vector<BuildingMetadata>& buildings)
{
    const auto& parameters = KindOf(*this).parameters;
    const std::vector<std::string> values = CSVLoader::SplitCSVByGroups(ConditionParams).front();
    if (values.size() != parameters.size())
        throw ArgumentError(Format("expected {0} parameters, found {1}", parameters.size(), values.size()));
    for (size_t i = 0; i < values.size(); ++i)
        parameters[i]({*this, buildings}, std::string(Trim(values[i])));
}

// Earning cash, not spending it: the share and the text in minutes apply to the former alone.
static bool IsForCash(const Mission& mission)
{
    return mission.ConditionType == Collect_X_Currency_Y && mission.currency == CurrencyTypes::Soft;
}

// Of the cash that he is to earn, as much may be asked for as the team thinks right today.
static double ShareAsked(const Mission& mission)
{
    return IsForCash(mission) ? RemoteConfigService::Multiplier("difficulty_mission_cash_multiplier") : 1;
}

// Works on a copy, so the description keeps the value from the table. The count is in minutes: 30
// of them with a multiplier of 0.5 give 60 * 30 * 0.5 = 900 seconds for the text.
LocStruct Mission::Request() const
{
    LocStruct request = Description;
    if (IsForCash(*this) && !request.locSubstrings.empty())
        request.locSubstrings.front() = DurationText(60 * count * ShareAsked(*this));
    return request;
}

// Money that he earns is told in minutes of his income at the start.
void Mission::Begin(Saved& saved) const
{
    const ConditionKind& kind = KindOf(*this);
    if (!kind.required)
        return;
    // 1 leaves the amount as the table has it, as for cash that is to be spent. Roses are
    // converted both for earning and for spending.
    double perMinute = 1;
    if (currency == CurrencyTypes::Soft && kind.deed == Deed::CurrencyAdded)
        perMinute = CityIncome::CurrencyPerMinute_NonZero;
    if (currency == CurrencyTypes::Capo)
        perMinute = Service::Get<RewardService>().GetShootoutRewards_Roses_DC();
    // Has to go first: `required` adds to what is there, so an old goal of the same kind would be
    // added to the new one.
    saved = nullptr;
    // With 30 minutes at an income of 200 a minute, 6000 is stored. The goal stays there when the
    // income grows later.
    kind.required(saved, count * perMinute);
}

Mission::Progress Mission::GetProgress(Saved& saved) const
{
    const ConditionKind& kind = KindOf(*this);
    // Capped at the goal: level 7 where 5 is asked for reads 5 of 5.
    if (kind.current)
        return {std::min(kind.current(*this), count), count};
    // Adding 0 reads the stored goal. The share is applied on reading and isn't saved, so a new
    // multiplier also reaches missions that are running: 6000 at 0.5 asks for 3000.
    const double required = kind.required ? kind.required(saved, 0) * ShareAsked(*this) : 0;
    // Kinds without a goal, and records in which none was set, fall back on the count.
    const Progress progress{kind.counted(saved, 0), required < 1 ? count : required};
    // Somebody who can't use the money any more would be stuck with a mission to spend it, so it
    // counts as done. The search through all people and things comes last, as it is the costly
    // part.
    if (kind.deed == Deed::CurrencyRemoved && !progress.IsMet() && IsNothingLeftToBuy(currency))
        return {progress.max, progress.max};
    return progress;
}

void Mission::Count(Saved& saved, Deed deed, double amount, CurrencyTypes ofCurrency, int ofBuilding) const
{
    const ConditionKind& kind = KindOf(*this);
    // A deed without a building comes with 0, which is also the buildingGuid of missions that name
    // none, so the two match. The currency matters just for kinds with a goal. Kinds that look at
    // the state of the game have Deed::None and are turned away here, before their null `counted`
    // could be called.
    if (kind.deed != deed || (kind.required && currency != ofCurrency) || buildingGuid != ofBuilding)
        return;
    const Progress progress = GetProgress(saved);
    // Stops at the goal: at 90 of 100, a deed of 25 adds 10.
    kind.counted(saved, std::min(amount, progress.max - progress.current));
}

// A short text may show the same for both numbers while a little is missing, and the player would
// see a full count that doesn't end. The limit keeps a coarse text from ending it much too early:
// of 1000, 985 will do if both read alike, 970 won't.
bool Mission::Progress::IsMet() const
{
    return current >= max || (current > 0.98 * max && UvUtils::AbbreviatedStringMatches(current, max));
}
