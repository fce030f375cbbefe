/*
 * Makes enumeration names readable in table cells: each static object hands one reader to
 * CellNames during static initialisation.
 */
#include "game/framework/table_cells.h"
#include "game/records/game_constants.h"
#include "game/records/item_kinds.h"

// "Common" is a rarity and "Gold" a case: the earlier kind has it.
static const CellNames rarities(&ReadCellMembers<Rarity>);
static const CellNames currencies(&ReadCellMembers<CurrencyTypes>);
static const CellNames caseGrades(&ReadCellMembers<EBriefcaseType>);
static const CellNames caseTypes(&ReadCellMembers<EBriefcaseTypes>);
static const CellNames purchaseMethods(&ReadCellMembers<BriefcasePurchaseMethod>);

static AnyValue ReadPerk(std::string_view item)
{
    // Only what follows the last underscore is looked up: "Perk_Gun_Reload" is read as "Reload".
    // Without "Perk_" the result is empty.
    return item.find("Perk_") == item.npos ? AnyValue() : ReadCellMembers<PerkType>(item.substr(item.rfind('_') + 1));
}
static const CellNames perks(&ReadPerk);
