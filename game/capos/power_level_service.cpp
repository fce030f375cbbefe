/*
 * Supplies the numbers for weighing power levels, from two tables. LoadPowerLevelCSV fills the
 * shared Multipliers and Offsets from the first row of one, led by lists that pair a column with a
 * field. The penalty for a gap goes another way: its cells are looked up at each call, and the
 * size of the gap chooses the step whose multiplier counts.
 */
#include "game/capos/power_level_service.h"

#include "engine/core/class_info.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "game/state/csv_loader.h"

#include <span>

DESCRIBE(PowerLevelService)
{
    c.Extends<IServiceStandard>();
}

// Shared by the whole program; until LoadPowerLevelCSV has run they hold their initial values.
PowerLevelService::PowerLevelMultipliers PowerLevelService::Multipliers;
PowerLevelService::PowerLevelOffsets PowerLevelService::Offsets;

// The columns of "PowerLevel_Multipliers", each with the field that it fills.
template <class Record>
struct Column
{
    const char* id;
    // A pointer to a member, so that one loop can fill records of different types.
    float Record::*field;
};

using MultiplierSet = PowerLevelService::PowerLevelMultipliers;
// A field without a row here is not filled by ReadColumns.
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
    for (const Column<Record>& column : columns)
    {
        // A missing column is treated like an empty cell.
        std::string_view cell = table.TryGetColumnValue(column.id, 0).value_or("");
        // Has no value until the parsing succeeds, so it may be read in that branch alone.
        float value;
        if (TryParseInvariantCulture::Float(cell, value))
            record.*column.field = value;
        else
            Log::Error(Format("{0}: '{1}' in the column {2} is no number", table.Name(), cell, column.id));
    }
}

void PowerLevelService::LoadPowerLevelCSV()
{
    std::optional<CSVData> table = CSVLoader::TryGetCSV("PowerLevel_Multipliers");
    if (!table)
        return;
    // The record type is spelled out because C++ can't deduce it from an array where a span is
    // expected.
    ReadColumns<PowerLevelMultipliers>(*table, multiplierColumns, Multipliers);
    ReadColumns<PowerLevelOffsets>(*table, offsetColumns, Offsets);
}

// The penalty for a gap

static float ReadPenalty(std::string_view column, int index)
{
    // Steps 0 to 2 stand in columns 1 to 3: "threshold" with index 0 reads
    // powr_lvl_penalty_threshold1.
    if (index < 0 || index > 2)
        throw ArgumentError(Format("There is no step {0} of the penalty", index));
    std::optional<CSVData> table = CSVLoader::TryGetCSV("capo_stat_multipliers");
    auto cell =
        table ? table->TryGetColumnValue(Format("powr_lvl_penalty_{0}{1}", column, index + 1), 0) : std::nullopt;
    float value;
    // Without a readable number it is 1. As a multiplier that changes nothing; as a threshold, a
    // player with positive power doesn't reach it against a positive enemy power.
    return cell && TryParseInvariantCulture::Float(*cell, value) ? value : 1;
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
    // The share that the player lacks: 60 against 100 gives 0.4. The first threshold reached
    // decides, so they must fall from step to step. With 0.5, 0.3 and 0.1, a gap of 0.4 takes the
    // second multiplier; in rising order the smallest would catch the larger gaps, too. A stronger
    // player has a negative gap, which reaches no positive threshold and gives 1.
    const float gap = 1 - float(playerPower / enemyPower);
    for (int step = 0; step < 3; ++step)
        if (gap >= GetPowerLevelPenaltyThreshold(step))
            return GetPowerLevelPenaltyMultiplier(step);
    return 1;
}
