/*
 * Works out one number for the strength of capos, weapons and teams, and the penalty when one side
 * is far behind. The weights come from a table into static fields that all callers share, and they
 * are read again when a matching remote table arrives. GetCapoPowerLevel is the centre: the sums
 * for teams, the sorting and the best possible team rest on it. The penalty functions stand apart
 * and read their own table at each call.
 */
#include "game/family/people/power_level_service.h"

#include "engine/core/class_info.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/family/people/capo_attributes.h"
#include "game/family/people/capo_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/state/remote_settings_service.h"

#include <cmath>
#include <span>

DESCRIBE(PowerLevelService)
{
    c.Extends<IServiceStandard>();
}

// All of these are 0 until a table has been read, and a power worked out before then counts only
// the gun.
PowerLevelService::PowerLevelMultipliers PowerLevelService::Multipliers;
PowerLevelService::PowerLevelOffsets PowerLevelService::Offsets;

// The columns of "PowerLevel_Multipliers", each with the field that it fills.
template <class Record>
struct Column
{
    const char* id;
    float Record::*field;
};

using MultiplierSet = PowerLevelService::PowerLevelMultipliers;
// The ids must match the table's column names. A new field needs a line here, or it stays at 0.
static const Column<MultiplierSet> multiplierColumns[] = {
    {"survivalmult", &MultiplierSet::SurvivalMultiplier},
    {"offensemult", &MultiplierSet::OffenseMultiplier},
    {"healthmult", &MultiplierSet::HealthMultiplier},
    {"attackmult", &MultiplierSet::AttackMultiplier},
    {"defensemult", &MultiplierSet::DefenseMultiplier},
    {"accuracymult", &MultiplierSet::AccuracyMultiplier},
    {"dodgemult", &MultiplierSet::DodgeMultiplier},
    {"bulletsperburstmult", &MultiplierSet::BulletsPerBurstMultiplier},
    {"damageperbulletmult", &MultiplierSet::DamagePerBulletMultiplier},
    {"burstspersecondmult", &MultiplierSet::BurstsPerSecondMultiplier},
    {"criticalhitchancemult", &MultiplierSet::CriticalChanceMultiplier},
    {"criticalhitdamagemult", &MultiplierSet::CriticalDamageMultiplier},
};

using OffsetSet = PowerLevelService::PowerLevelOffsets;
// These work like the multipliers above, but are added instead of multiplied.
static const Column<OffsetSet> offsetColumns[] = {
    {"overalloffset", &OffsetSet::OverallOffset},
    {"survivaloffset", &OffsetSet::SurvivalOffset},
    {"offenseoffset", &OffsetSet::OffenseOffset},
    {"healthoffset", &OffsetSet::HealthOffset},
    {"attackoffset", &OffsetSet::AttackOffset},
    {"defenseoffset", &OffsetSet::DefenseOffset},
    {"accuracyoffset", &OffsetSet::AccuracyOffset},
    {"dodgeoffset", &OffsetSet::DodgeOffset},
    {"bulletsperburstoffset", &OffsetSet::BulletsPerBurstOffset},
    {"damageperbulletoffset", &OffsetSet::DamagePerBulletOffset},
    {"burstspersecondoffset", &OffsetSet::BurstsPerSecondOffset},
    {"criticalhitchanceoffset", &OffsetSet::CriticalHitChanceOffset},
    {"criticalhitdamageoffset", &OffsetSet::CriticalHitDamageOffset},
};

// A cell that holds no number leaves the value as it was.
template <class Record>
static void ReadColumns(const CSVData& table, std::span<const Column<Record>> columns, Record& record)
{
    // Only row 0 is read. One bad cell is logged and does not stop the others, so after a reload
    // old and new values can stand side by side.
    for (const Column<Record>& column : columns)
    {
        if (auto value = table.TryGetNumber(column.id, 0))
            record.*column.field = float(*value);
        else
            Log::Error(Format("{0} has no number in the column {1}", table.Name(), column.id));
    }
}

void PowerLevelService::InitEssentials()
{
    // Later tables write over the same static fields, so the next power worked out uses the new
    // weights without further notice to callers.
    EventManager::Listen<RemoteTablesEvent>(
        [](const RemoteTablesEvent& arrived)
        {
            if (arrived.Name("powerlevel"))
                LoadPowerLevelCSV();
        });
    LoadPowerLevelCSV();
}

void PowerLevelService::LoadPowerLevelCSV()
{
    std::optional<CSVData> table = CSVLoader::TryGetCSV("PowerLevel_Multipliers");
    if (!table)
        return;
    // The record type is spelled out because the compiler cannot deduce it from a plain array
    // passed as a span.
    ReadColumns<PowerLevelMultipliers>(*table, multiplierColumns, Multipliers);
    ReadColumns<PowerLevelOffsets>(*table, offsetColumns, Offsets);
}

// Capos and weapons

double PowerLevelService::GetCapoPowerLevel(Capo& capo)
{
    float power = Offsets.AttackOffset + Multipliers.AttackMultiplier * float(capo.Attributes(-1, true).Attack);
    // This has to come before EquippedWeapon is followed, which may be empty until then. It is
    // also why the capo is not const: asking for his power can change him.
    capo.ValidateWeapon();
    if (auto weapon = WeaponService::TryGet(capo.EquippedWeapon->name))
        power += float(weapon->PowerAtLevel(capo.EquippedWeapon->level));
    // Rounding down comes before the overall offset. With an attack offset of 5, a multiplier of
    // 2, an attack of 10 and a gun worth 40.6, the sum 65.6 becomes 65, and an overall offset of
    // 10 makes it 75.
    return std::floor(power) + Offsets.OverallOffset;
}

double PowerLevelService::GetTeamPowerLevel(const std::vector<std::shared_ptr<Capo>>& capos)
{
    double power = 0;
    // Each capo is rounded down by himself, so two of 65.6 with no overall offset make 130, not
    // 131. The pointers must not be null; an empty team has 0.
    for (const std::shared_ptr<Capo>& capo : capos)
        power += GetCapoPowerLevel(*capo);
    return power;
}

std::vector<std::shared_ptr<Capo>> PowerLevelService::StrongestFirst(std::vector<std::shared_ptr<Capo>> capos)
{
    // Capos of equal power keep their order. The power is worked out anew for the comparisons, so
    // long lists cost more than one call for each capo.
    std::ranges::stable_sort(capos, std::greater(), [](const auto& capo) { return GetCapoPowerLevel(*capo); });
    return capos;
}

double PowerLevelService::GetWeaponPowerLevel(const std::string& weaponName, int level)
{
    auto weapon = WeaponService::TryGet(weaponName);
    return weapon ? weapon->PowerAtLevel(level) : 0;
}

double PowerLevelService::GetCharacterPowerLevel(const CharacterData& character)
{
    if (auto capo = Service::Get<CapoService>().GetCapoOfCharacter(character.id))
        return GetCapoPowerLevel(*capo);
    // He is not hired yet, so a temporary capo with only the character's id set is measured and
    // then dropped.
    Capo newcomer;
    newcomer.characterDataId = character.id;
    return newcomer.Power();
}

PowerLevelService::BestTeam PowerLevelService::GetBestPossiblePowerLevel()
{
    std::vector<std::shared_ptr<WeaponInstance>> weapons = SaveGameService::SaveData().weapons;
    // Weapons unknown to the service must go first, since the loop below uses what TryGet returns
    // without a check. The list is a copy, so the save keeps them.
    std::erase_if(weapons, [](const auto& weapon) { return !WeaponService::TryGet(weapon->name); });
    // The saved index starts at 0 and levels start at 1, hence the + 1.
    std::ranges::stable_sort(weapons, std::greater(),
                             [](const auto& weapon)
                             { return GetWeaponPowerLevel(weapon->name, weapon->levelIndex + 1); });
    std::vector<std::shared_ptr<Capo>> capos = CapoService::HiredCapos();
    std::ranges::stable_sort(capos, std::greater(), [](const auto& capo) { return capo->Power(); });
    // The minimum keeps a short list as it is; a plain resize to 4 would add null pointers for a
    // player with two capos.
    capos.resize(std::min<size_t>(capos.size(), 4));

    BestTeam team;
    for (size_t i = 0; i < capos.size(); ++i)
    {
        // Both lists are sorted, so the strongest capo gets the strongest gun, the second the
        // next, and whoever is left without one gets the default. New capos are built so that the
        // guns of the player's own do not change.
        auto fighter = std::make_shared<Capo>();
        fighter->characterDataId = capos[i]->characterDataId;
        fighter->Level = capos[i]->Level;
        fighter->rankIndex = capos[i]->rankIndex;
        fighter->SetHealth(fighter->MaxHP());
        auto weapon = i < weapons.size() ? WeaponService::TryGet(weapons[i]->name) : WeaponService::Default();
        fighter->EquipWeapon(weapon.get(), weapon->Level(), false);
        team.powerLevel += GetCapoPowerLevel(*fighter);
        team.capos.push_back(fighter);
    }
    return team;
}

// The penalty for a gap

static float ReadPenalty(std::string_view column, int index)
{
    // The table's columns count from 1, so index 0 reads "powr_lvl_penalty_threshold1". A missing
    // table or number gives 1, which as a multiplier changes nothing.
    if (index < 0 || index > 2)
        throw ArgumentError(Format("There is no step {0} of the penalty", index));
    std::optional<CSVData> table = CSVLoader::TryGetCSV("capo_stat_multipliers");
    std::string id = Format("powr_lvl_penalty_{0}{1}", column, index + 1);
    return float((table ? table->TryGetNumber(id, 0) : std::nullopt).value_or(1));
}

float GlobalCapoMultipliers::GetPowerLevelPenaltyThreshold(int index)
{
    return ReadPenalty("threshold", index);
}

float GlobalCapoMultipliers::GetPowerLevelPenaltyMultiplier(int index)
{
    return ReadPenalty("multiplier", index);
}

float GlobalCapoMultipliers::GetPowerLevelPenaltyMultiplierForDiscrepancy(double playerPower, double enemyPower)
{
    // The gap is the share by which the player falls short: 600 against 1000 gives 0.4. The first
    // threshold reached decides, so they must run from the widest gap to the narrowest. A stronger
    // player has a negative gap, and an enemy power of 0 gives no gap either, so with thresholds
    // above 0 both end at 1.
    const float gap = 1 - float(playerPower / enemyPower);
    for (int step = 0; step < 3; ++step)
        if (gap >= GetPowerLevelPenaltyThreshold(step))
            return GetPowerLevelPenaltyMultiplier(step);
    return 1;
}
