/*
 * Reads fights from tables and makes them ready to be fought. ShootoutData::Read turns a row into
 * rooms with descriptions of rivals, ShootoutRivalData makes living capos of these, and ForBlock,
 * ForDebt and ForTrial join them with a reward or with players. Problems met while reading a row
 * go to the log and clear the isWhole flag of the fight, which is still returned with whatever
 * could be read. Power levels are worked out from the finished rivals, not from the table.
 */
#include "game/shootout/shootout_data.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
#include "game/backend/remote_config_service.h"
#include "game/city/city_tables.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/people/power_level_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/family/things/weapon_settings.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/state/csv_loader.h"

#include <algorithm>
#include <cmath>
#include <numeric>

DESCRIBE(PreGeneratedCapoData)
{
    FIELDS(characterDataId);
    c.Field("level", &PreGeneratedCapoData::Level);
    c.Field("isBoss", &PreGeneratedCapoData::IsBoss);
    c.Field("bossAoeDamage", &PreGeneratedCapoData::BossAoeDamage);
    c.Field("bossAoeRate", &PreGeneratedCapoData::BossAoeRate);
    c.Field("bossAoePfx", &PreGeneratedCapoData::BossAoePfx);
    c.Field("weapon", &PreGeneratedCapoData::WeaponName);
    c.Field("weaponLevel", &PreGeneratedCapoData::WeaponLevel);
    c.Field("perk", &PreGeneratedCapoData::Perk);
}

DESCRIBE(ShootoutRoomInfo)
{
    c.Field("room", &ShootoutRoomInfo::roomTemplate);
    c.Field("layout", &ShootoutRoomInfo::layoutTemplate);
    c.Field("rivals", &ShootoutRoomInfo::EnemyData);
}

// Reading a row

namespace
{
// One row of a table. A cell that says nothing is none; one that should be a number and isn't is told to the log.
class FightRow
{
public:
    // Rows count from 0 here and from 1 in the log. Test the object before reading from it: the
    // other methods use data without looking whether it is there. isWhole belongs to the caller,
    // must outlive the row, and is only ever cleared.
    FightRow(const std::string& table, int row, bool& isWhole)
        : data(CSVLoader::TryGetCSV(table)), table(table), row(row), isWhole(isWhole)
    {
        if (data && row >= data->RowCount())
            data.reset();
        if (!data)
            Miss(Format("{0} has no fight in row {1}", table, row + 1));
    }
    explicit operator bool() const { return data.has_value(); }

    std::string Text(const std::string& column) const
    {
        const std::string_view cell = data->TryGetColumnValue(column, row).value_or("");
        return cell == CSVLoader::EMPTY_CELL || std::ranges::count(CSVLoader::INVALID_CELLS, cell) ? ""
                                                                                                   : std::string(cell);
    }

    // A missing number is a problem and not just a default, so ask only for cells that the row
    // ought to fill.
    template <class Number>
    Number Value(const std::string& column, Number otherwise) const
    {
        if (auto number = data->TryGetNumber(column, row))
            return Number(*number);
        Miss(Format("{0}: row {1} has no number in '{2}'", table, row + 1, column));
        return otherwise;
    }

    std::optional<Capo::EquippedPerkData> Perk(const std::string& column, const std::string& levelColumn) const
    {
        const std::string id = Text(column);
        if (id.empty())
            return std::nullopt;
        // Levels count from 1 in the table and from 0 in a capo: 3 becomes 2, while 0 or a missing
        // level becomes 0. An empty id is no problem, an unknown one is logged, and both mean no
        // perk.
        if (auto perk = PerkUtils::TryParseId(id))
            return Capo::EquippedPerkData{*perk, std::max(1, Value(levelColumn, 1)) - 1};
        Miss(Format("Invalid perk id '{0}' for shootout {1}, row {2}!", id, table, row + 1));
        return std::nullopt;
    }

    void Miss(const std::string& problem) const
    {
        Log::Error(problem);
        isWhole = false;
    }

private:
    std::optional<CSVData> data;
    std::string table;
    int row;
    bool& isWhole;
};
} // namespace

// What a boss can do stands in his own table.
static void ReadBoss(PreGeneratedCapoData& rival, bool& isWhole)
{
    static const std::string table = "Capo_Boss_List";
    rival.IsBoss = true;
    const CharacterRef boss = Service::Get<CharacterDataService>().GetBossCharacterData(rival.characterDataId);
    auto data = CSVLoader::TryGetCSV(table);
    // The id leads to the character, and his characterName to the row. If any link is missing, the
    // rival stays a boss with the values that he had by default.
    auto index = boss && data ? data->TryGetRowIndex(boss->characterName) : std::nullopt;
    if (!index)
        return;
    const FightRow row(table, *index, isWhole);
    rival.Level = row.Value("capolevel", 1);
    rival.WeaponName = row.Text("weapon");
    rival.WeaponLevel = row.Value("weaponlevel", 1);
    rival.BossAoeDamage = row.Value("grenadedamage", 1.0);
    rival.BossAoeRate = row.Value("grenadefirerate", 1.0f);
    rival.BossAoePfx = row.Text("grenadepfx");
    rival.Perk = row.Perk("perk", "perklevel");
}

static PreGeneratedCapoData ReadRival(const FightRow& row, int slot, bool& isWhole)
{
    const std::string number = ToText(slot);
    PreGeneratedCapoData rival;
    rival.characterDataId = row.Text("capo" + number + "_id");
    // For a boss the level, weapon and perk cells of the fight's own row are never looked at.
    if (rival.characterDataId.find("Boss") != std::string::npos)
    {
        ReadBoss(rival, isWhole);
        return rival;
    }
    rival.Level = row.Value("capo" + number + "_level", 1);
    rival.WeaponName = row.Text("weapon" + number + "_id");
    // A rival without a named weapon may leave its level empty without spoiling the fight.
    if (!rival.WeaponName.empty())
        rival.WeaponLevel = row.Value("weapon" + number + "_level", 1);
    rival.Perk = row.Perk("perk" + number + "_id", "perk" + number + "_level");
    return rival;
}

ShootoutData ShootoutData::Read(const std::string& table, int rowIndex)
{
    ShootoutData fight;
    const FightRow row(table, rowIndex, fight.isWhole);
    if (!row)
        return fight;
    fight.ID = row.Text("id");
    // An empty cell keeps the default type, and a text that names no type becomes Regular.
    if (const std::string type = row.Text("shootouttype"); !type.empty())
        fight.DebtCollectionType = EnumFromText<::DebtCollectionType>(type).value_or(DebtCollectionType::Regular);
    fight.HealthMultiplier = row.Value("healthmult", 1.0f);
    fight.DamageMultiplier = row.Value("attackmult", 1.0f);

    // "[2|3]": how many stand in each room.
    const auto groups = CSVLoader::SplitCSVByGroups(row.Text("capoamount"));
    for (const std::string& cell : groups.empty() ? std::vector<std::string>() : groups.front())
    {
        int amount = 0;
        if (!TryParseInvariantCulture::Int(cell, amount))
            row.Miss(Format("{0}: row {1} has no number of rivals in '{2}'", table, rowIndex + 1, cell));
        // Skipped before the room gets its number, so "[2|0|3]" makes two rooms, and the three
        // rivals stand in the one described by room_prefab_2.
        if (amount <= 0)
            continue;
        const int room = int(fight.rooms.size());
        ShootoutRoomInfo& info = fight.rooms.emplace_back();
        info.roomTemplate = row.Text("room_prefab_" + ToText(room + 1));
        info.layoutTemplate = row.Text("layout_prefab_" + ToText(room + 1));
        // Slots are numbered through all rooms, with MAX_CAPOS_PER_ROOM set aside for each: the
        // second room starts at MAX_CAPOS_PER_ROOM + 1 however few stand in the first. An amount
        // above that limit is cut to it.
        for (int i = 0; i < std::min(amount, MAX_CAPOS_PER_ROOM); ++i)
            info.EnemyData.push_back(ReadRival(row, room * MAX_CAPOS_PER_ROOM + i + 1, fight.isWhole));
    }
    return fight;
}

ShootoutData ShootoutData::OfCity(int cityIndex, int rivalBlock)
{
    return Read("Shootout_City" + ToText(cityIndex + 1, "00"), rivalBlock);
}

// Rivals

// Whoever is named by nobody looks like some rival, in each fight like the same one.
static std::string AnyRival(const std::string& fightId, int room, int place)
{
    const auto rivals = Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Rival);
    // Neighbouring places get neighbouring numbers, so they look different until the list of
    // rivals starts over: with 5 rivals, 17 picks index 2 and 18 index 3. The choice also hangs on
    // the length and order of that list.
    const auto number =
        std::uint32_t(LocKeyHash(fightId)) + std::uint32_t(room * ShootoutData::MAX_CAPOS_PER_ROOM + place);
    return rivals.empty() ? "" : rivals[number % rivals.size()]->id;
}

bool ShootoutInfo::LeavesNoWounds() const
{
    return IsDebtCollection() || IsTrial() || RemoteConfigService::City_Shootouts_Reset_Health();
}

std::shared_ptr<Capo> PreGeneratedCapoData::MakeCapo() const
{
    auto capo = std::make_shared<Capo>();
    capo->characterDataId = characterDataId;
    capo->Level = Level;
    capo->IsBoss = IsBoss;
    capo->BossAoeDamage = BossAoeDamage;
    capo->BossAoeRate = BossAoeRate;
    if (!BossAoePfx.empty())
        capo->BossAoePFX = BossAoePfx;
    capo->EquippedPerks[0] = Perk;

    WeaponService::ItemRef weapon = WeaponService::TryGet(WeaponName);
    // A weapon that isn't found doesn't stop the fight; the default one is equipped at the level
    // meant for the other.
    if (!weapon)
    {
        Log::Error("Couldn't find weapon " + WeaponName + ", using default weapon.");
        weapon = WeaponService::Default();
    }
    capo->EquipWeapon(weapon.get(), WeaponLevel, false);
    return capo;
}

ShootoutRivalData::ShootoutRivalData(const ShootoutData& fight)
{
    const float allRivals = SettingsAssets::Get<WeaponSettings>()->RivalCapoHealthMultiplier;
    for (const ShootoutRoomInfo& room : fight.rooms)
    {
        auto& rivals = RivalData.emplace_back();
        for (const PreGeneratedCapoData& data : room.EnemyData)
        {
            const std::shared_ptr<Capo> rival = data.MakeCapo();
            // RivalData already contains the room being filled, so rooms count from 1 here and
            // places from 0. Only the looks are made up; level, weapon and perk remain those of
            // the data.
            if (data.characterDataId.empty())
                rival->characterDataId = AnyRival(fight.ID, int(RivalData.size()), int(rivals.size()));
            rival->HealthMultiplier = fight.HealthMultiplier * allRivals;
            rival->DamageMultiplier = fight.DamageMultiplier;
            // Filled up last, when the character and both multipliers are set, so that the maximum
            // is taken from the finished rival.
            rival->SetHealth(rival->GetMaxHealth());
            rivals.push_back(rival);
        }
    }
}

std::vector<std::shared_ptr<Capo>> ShootoutRivalData::GetAllRivalDatas() const
{
    std::vector<std::shared_ptr<Capo>> all;
    for (const auto& room : RivalData)
        all.insert(all.end(), room.begin(), room.end());
    return all;
}

// A boss counts twice: he takes as much as several others.
static double PowerOfRoom(const std::vector<std::shared_ptr<Capo>>& rivals)
{
    // The team's level has the boss in it once already, so his own is added one more time: a team
    // of 300 with a boss of 100 makes 400.
    double power = PowerLevelService::GetTeamPowerLevel(rivals);
    for (const std::shared_ptr<Capo>& rival : rivals)
        power += rival->IsBoss ? PowerLevelService::GetCapoPowerLevel(*rival) : 0;
    return power;
}

double ShootoutRivalData::GetShootoutPowerLevel() const
{
    double sum = 0;
    double strongest = 0;
    for (const auto& room : RivalData)
    {
        const double power = PowerOfRoom(room);
        sum += power;
        strongest = std::max(strongest, power);
    }
    // The strongest room counts in full and the others by a quarter: 400, 200 and 100 give 400 +
    // 0.25 * 300 = 475.
    return strongest + 0.25 * (sum - strongest);
}

void ShootoutRivalData::SetBoss(const CharacterData* boss)
{
    // The list is a copy, but its pointers are shared, so the change reaches the rivals in their
    // rooms. Without a boss nothing changes.
    for (const std::shared_ptr<Capo>& rival : GetAllRivalDatas())
        if (rival->IsBoss && boss)
            rival->characterDataId = boss->id;
}

double ShootoutInfo::RivalPowerLevel() const
{
    const double power = RivalCapos.GetShootoutPowerLevel();
    const CapoSettings& settings = Service::Get<CapoService>().Settings();
    // Only the increase loses its fraction: 475 with an increase of 0.1 gives 475 + 47 = 522.
    return power + int(power * settings.GetPowerLevelIncreaseForRoomCount(int(ShootoutRooms.size())));
}

// A fight for a block

static double CashOfVictory()
{
    static constexpr double minutesOfIncome = 10;
    // Only the income is rounded up: at 3.25 a minute it is 33, and the cash from the service
    // comes on top.
    return std::ceil(minutesOfIncome * CityIncome::CurrencyPerMinute_NonZero) +
           Service::Get<RewardService>().GetShootoutRewards_Cash();
}

ShootoutInfo ShootoutInfo::ForBlock(const CitySettings& city, int cityIndex, int buildingGUID)
{
    ShootoutInfo info;
    info.BuildingGUID = buildingGUID;
    info.totalCityShootouts = 0;
    for (const BuildingMetadata& building : city.Buildings)
    {
        if (!building.HasShootout())
            continue;
        if (building.Guid == buildingGUID)
        {
            // The index is the number of fights in the city before this one: if the first and
            // third buildings have one, the third gets index 1 of a total of 2. The loop goes on
            // after the match to complete the total.
            info.cityShootoutIndex = info.totalCityShootouts;
            info.places = building.TotalAssignableShootoutCapos;
            info.Reward.amountCurrencies = {{CurrencyTypes::Soft, CashOfVictory()},
                                            {CurrencyTypes::Capo, building.ShootoutRoseReward}};
        }
        ++info.totalCityShootouts;
    }
    // Has to follow the loop, since the block's place among the fights picks the row. An index
    // below 0 reads the first row.
    const ShootoutData fight = ShootoutData::OfCity(cityIndex, std::max(0, info.cityShootoutIndex));
    info.ShootoutRooms = fight.rooms;
    info.RivalCapos = ShootoutRivalData(fight);
    // The city's boss replaces the character of the boss from the table, but keeps his level,
    // weapon and perk.
    if (city.HasBossData())
        info.RivalCapos.SetBoss(Service::Get<CharacterDataService>().GetBossCharacterData(city.BossId).get());
    return info;
}

BundleRevealData ShootoutData::DebtReward() const
{
    BundleRevealData reward;
    // Less than one rose is no reward at all. A case for the harder types is merged in, so it
    // comes with the roses or alone.
    if (const double roses = RewardService::GetRosesForDebt(ladderIndex); roses >= 1)
        reward = RewardBundles::Money(CurrencyTypes::Capo, roses);
    if (DebtCollectionType == DebtCollectionType::Thug)
        RewardBundles::Merge(reward, RewardBundles::Cases(EBriefcaseType::Gold));
    if (DebtCollectionType == DebtCollectionType::Hard_Thug)
        RewardBundles::Merge(reward, RewardBundles::Cases(EBriefcaseType::Diamond));
    return reward;
}

ShootoutInfo ShootoutInfo::ForDebt(const ShootoutData& debt)
{
    ShootoutInfo info;
    info.ShootoutRooms = debt.rooms;
    info.DebtCollectionType = debt.DebtCollectionType;
    info.ladderIndex = debt.ladderIndex;
    info.Reward = debt.DebtReward();
    info.RivalCapos = ShootoutRivalData(debt);
    return info;
}

ShootoutInfo ShootoutInfo::ForTrial(const std::vector<PreGeneratedCapoData>& players,
                                    std::vector<ShootoutRoomInfo> rooms)
{
    ShootoutInfo info;
    info.ShootoutRooms = std::move(rooms);
    // Reads the rooms from info, as the parameter was moved from just above. With no table behind
    // it, the fight uses the default multipliers.
    info.RivalCapos = ShootoutRivalData(ShootoutData{.rooms = info.ShootoutRooms});
    info.BuildingGUID = 0; // no block, and no debt either
    for (const PreGeneratedCapoData& player : players)
        info.PlayerCapos.push_back(player.MakeCapo());
    return info;
}
