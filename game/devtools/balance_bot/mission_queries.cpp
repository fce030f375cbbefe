/*
 * Looks up, in a fixed table, the names of the bot's queries that can meet a mission. The names
 * are plain text, without the Query_City_ prefix or with Mansion_ for those of the mansion, so a
 * renamed query must be renamed here by hand.
 */
#include "game/devtools/balance_bot/mission_queries.h"

#include <algorithm>
#include <optional>

using enum MissionCondition;

struct MissionRow
{
    MissionCondition kind;
    std::optional<CurrencyTypes> currency; // none: whatever it is about
    std::string_view query;
};

// A currency's own row stands before that of all others.
static constexpr MissionRow rows[] = {
    {Unlock_Building_X, {}, "BuildingPurchase, Shootout"},
    {Upgrade_Building_X_To_Level_Y, {}, "BuildingUpgrade"},
    {Total_Level_Of_Buildings, {}, "BuildingUpgrade"},
    {Collect_X_Currency_Y, CurrencyTypes::Soft, "BuildingIncomeCollection"},
    {Collect_X_Currency_Y, {}, "Mansion_CollectRoomIncome"},
    {Spend_X_Currency_Y, CurrencyTypes::Capo, "CapoUpgrade_Level"},
    {Spend_X_Currency_Y, CurrencyTypes::Mansion, "Mansion_UpgradeRoom, EquipmentCase"},
    {Spend_X_Currency_Y, CurrencyTypes::Weapon, "WeaponUpgrade_Level"},
    {Spend_X_Currency_Y, CurrencyTypes::Perk, "PerkUpgrade_Level"},
    {Assign_X_Capos_To_Building_Y, {}, "BuildingCapoAssign"},
    {Assign_X_Capos_To_Buildings, {}, "BuildingCapoAssign"},
    {Total_X_Level_Y_Capo, {}, "CapoUpgrade_Level"},
    {Total_X_Level_Y_Weapon, {}, "WeaponUpgrade_Level"},
    {Total_X_Level_Y_Perk, {}, "PerkUpgrade_Level"},
    {Open_Briefcase, {}, "Briefcase, EquipmentCase"},
    {Own_X_Items, {}, "Briefcase, EquipmentCase"},
    {Win_Shootout, {}, "Shootout, Mansion_DebtCollection"},
    {Unlock_Room_X, {}, "Mansion_UnlockRoom"},
};

std::string_view MissionQueries::Of(const Mission& mission)
{
    // The first fitting row wins. A row without a currency borrows the mission's own and so fits
    // whatever it is: collecting Soft stops at BuildingIncomeCollection, collecting Capo passes
    // that row and ends at Mansion_CollectRoomIncome.
    const auto row = std::ranges::find_if(
        rows, [&](const MissionRow& r)
        { return r.kind == mission.ConditionType && r.currency.value_or(mission.currency) == mission.currency; });
    // Spending has no row for the remaining currencies, so such a mission gets the empty answer
    // too.
    return row == std::end(rows) ? "" : row->query;
}
