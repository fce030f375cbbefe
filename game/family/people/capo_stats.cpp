#include "game/records/capo.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data.h"
#include "game/framework/services/service.h"
#include "game/state/csv_loader.h"

#include <unordered_set>

// What a capo is worth at a level stands in the table that is named like his character; all bosses share one.

namespace
{
// Where his figures stand. A boss has one row, whatever his level, and this row sets his level.
struct FigureTable
{
    std::optional<CSVData> data;
    std::optional<int> bossRow;

    std::optional<double> Read(std::string_view column, int row) const
    {
        return data ? data->TryGetNumber(column, row) : std::nullopt;
    }
};
} // namespace

static FigureTable FindTable(const Capo& capo)
{
    if (capo.characterDataId.empty())
        return {};
    const CharacterData& character = capo.GetCharacterData();
    if (capo.characterDataId.find("Boss") != std::string::npos)
    {
        FigureTable bosses{CSVLoader::TryGetCSV("Capo_Boss_List")};
        if (bosses.data)
            bosses.bossRow = bosses.data->TryGetRowIndex(character.characterName);
        auto level = bosses.bossRow ? bosses.Read("capolevel", *bosses.bossRow) : std::nullopt;
        if (level)
        {
            capo.Level = int(*level);
            return bosses;
        }
    }
    return {CSVLoader::TryGetCSV(character.id)};
}

// Screens ask in every frame, so the log hears of each gap once.
static void ReportMissing(const Capo& capo, std::string_view figure)
{
    static std::unordered_set<std::string> reported;
    std::string text = Format("[Capo] No {0} for capo: {1} in CSV: {2}", figure, capo.Name(), capo.characterDataId);
    if (reported.insert(text).second)
        Log::Error(text);
}

// What counts in a fight.
static float GetFightFigure(const Capo& capo, std::string_view column, int level, std::string_view figure)
{
    FigureTable table = FindTable(capo);
    if (auto value = table.Read(column, table.bossRow.value_or(level - 1)))
        return float(*value);
    ReportMissing(capo, figure);
    return 0;
}

// What goes by his own level, also for a boss.
static double GetLevelFigure(const Capo& capo, std::string_view column, std::string_view figure, double otherwise = 0,
                             int levelsAhead = 0)
{
    FigureTable table = FindTable(capo);
    if (auto value = table.Read(column, capo.Level - 1 + levelsAhead))
        return *value;
    ReportMissing(capo, figure);
    return otherwise;
}

float Capo::GetMaxHPAtLevel(int level) const
{
    return GetFightFigure(*this, "hp", level, "MaxHP") * HealthMultiplier * ProgressionMultiplier;
}

float Capo::GetAttackAtLevel(int level) const
{
    return GetFightFigure(*this, "attack", level, "Attack") * DamageMultiplier * ProgressionMultiplier;
}

float Capo::GetCritChanceAtLevel(int level) const
{
    return GetFightFigure(*this, "criticalhitchance", level, "crit chance");
}

float Capo::GetCritDamageAtLevel(int level) const
{
    return GetFightFigure(*this, "criticalhitdamage", level, "crit damage");
}

double Capo::IncomeMultiplier() const
{
    return GetLevelFigure(*this, "cashmultiplier", "IncomeMultiplier", 1);
}

double Capo::CurrentLevelUpCost() const
{
    return GetLevelFigure(*this, "upgradecost", "CurrentLevelUpCost");
}

int Capo::Power() const
{
    return int(GetLevelFigure(*this, "powerlevel", "Power"));
}

int Capo::NextPower() const
{
    return int(GetLevelFigure(*this, "powerlevel", "NextPower", 0, 1));
}

double Capo::GetBaseDamage(int nextLevel) const
{
    return Service::Get<CapoService>().Settings().GetDamage(nextLevel + Level, CardRarity());
}
