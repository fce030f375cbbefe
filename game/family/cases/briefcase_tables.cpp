/*
 * Builds a case from three CSV tables: its row in the common list, its items and its odds. Load
 * runs them in that order through ReadRows, which hands each row to a reading function and logs
 * the problems of a table together. A bad cell in the items or odds is reported without stopping
 * the load; a missing table, an incomplete list row or an empty result does stop it. Items are
 * looked up in the services for people and things, so those must have their data before Load is
 * called.
 */
#include "game/family/cases/briefcase_tables.h"

#include "engine/core/log.h"
#include "game/family/people/character_data_service.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"
#include "game/state/row_reader.h"
#include "game/state/table_check.h"

static const TableEnum itemTypes("EBriefcaseItemTypes", EnumTableOf(EBriefcaseItemTypes()));

// Calls read(row) for each row, and logs what it finds wrong. False when there is no such table.
template <class Read>
static bool ReadRows(const std::string& name, Read read)
{
    std::optional<CSVData> table = CSVLoader::TryGetCSV(name);
    if (!table)
        return false;
    // Shared by all rows, so a table with many bad cells makes one entry in the log.
    std::string problems;
    for (int index = 0; index < table->RowCount(); ++index)
    {
        RowReader row(*table, index, problems);
        read(row);
    }
    if (!problems.empty())
        Log::Error("[BriefcaseService]" + problems);
    // True even if there were problems or no rows at all. Load finds out by IsValid whether
    // anything usable was read.
    return true;
}

// "[SilverCoins|40]"
static BriefcasePurchaseData ReadPurchase(RowReader& row, const std::string& pack)
{
    std::string_view cell = row.Cell(pack + "cost");
    // Without a bar, find gives npos, and substr would throw on that; the size of the cell leaves
    // an empty rest instead, which is reported below.
    const size_t bar = std::min(cell.find('|'), cell.size());
    // From "[SilverCoins|40]" this keeps "|40", and the bar is cut off before parsing. The name in
    // front is not used: PurchaseBriefcase chooses the currency by the kind of case. If the
    // closing bracket is missing, the rest of the cell is taken.
    cell = cell.substr(bar, cell.find(']', bar) - bar);
    std::int64_t cost = 0;
    if (cell.empty() || !TryParseWholeNumber(Trim(cell.substr(1)), cost))
        row.Miss(pack + "cost");
    return {int(cost), int(row.Number(pack + "amount"))};
}

static CardRef FindItem(EBriefcaseItemTypes type, const std::string& id, Rarity rarity)
{
    using enum EBriefcaseItemTypes;
    // Tokens are made on the spot from the rarity and ignore the id. Cash and Invalid give null,
    // which ReadItem reports as a bad itemid.
    switch (type)
    {
    case Capos:
        return Service::Get<CharacterDataService>().FindInTables(id);
    case Tokens:
        return std::make_shared<CapoToken>(rarity);
    case Weapons:
        return WeaponService::TryGet(id);
    case Perks:
        return PerkService::TryGet(EnumFromText<PerkId>(id).value_or(PerkId::None));
    case Gears:
        return GearService::TryGet(id);
    case Gifts:
        return GiftService::TryGet(id);
    default:
        return nullptr;
    }
}

static void ReadItem(RowReader& row, Briefcase& briefcase, EBriefcaseItemTypes type)
{
    const std::string id = row.Text("itemid");
    const Rarity rarity = row.Member<Rarity>("rarity");
    BriefcaseItem item;
    // Invalid stands for a case of people, where each row names its own kind and amount. In a case
    // of equipment all rows share one kind and give one card each.
    item.ItemType = type == EBriefcaseItemTypes::Invalid ? row.Member<EBriefcaseItemTypes>("poolid") : type;
    item.UnlockItemWeight = float(row.Number("unlockitemweighting"));
    item.UpgradeItemWeight = float(row.Number("upgradeitemweighting"));
    item.UnlockAmount = type == EBriefcaseItemTypes::Invalid ? int(row.Number("unlockamount")) : 1;
    item.CityLevelUnlock = int(row.Number("citylevelunlock", true));
    item.RewardItem = FindItem(item.ItemType, id, rarity);
    // Only items that were found get in, because drawing and granting use RewardItem without
    // asking whether it is null. A rarity gets its list with its first item, so no list is empty.
    if (item.RewardItem)
        briefcase.ItemPool[rarity].push_back(std::move(item));
    else
        row.Miss("itemid");
}

static void ReadOdds(RowReader& row, Briefcase& briefcase, EBriefcaseItemTypes type)
{
    BriefcasePool odds;
    odds.Pool = type;
    // Rows for people keep level 0 and need no amount, as nothing there moves up.
    if (type == EBriefcaseItemTypes::Invalid)
        odds.Pool = row.Member<EBriefcaseItemTypes>("poolid");
    else
    {
        odds.Level = int(row.Number("level"));
        odds.UnlockAmount = int(row.Number("unlockamount", true));
    }
    // The index is the number of the rarity, and RollRarity turns it back into one, so both must
    // keep the same order.
    for (int i = 0; i < 4; ++i)
    {
        const std::string rarity = ToLower(ToText(Rarity(i)));
        odds.RarityChances_Obtained[i] = float(row.Number(rarity + "chance"));
        odds.RarityChances_Unlock[i] = {float(row.Number(rarity + "_unlock_min")),
                                        float(row.Number(rarity + "_unlock_max"))};
    }
    // The order of the table is kept, and CurrentLevel walks it from the front and stays at the
    // last row. The rows of a level table must therefore run from the lowest level up.
    briefcase.PoolData.push_back(odds);
}

std::optional<Briefcase> BriefcaseTables::Load(EBriefcaseTypes type)
{
    Briefcase briefcase;
    briefcase.BriefcaseType = type;
    const std::string name = ToText(type);
    bool isListed = false;
    ReadRows("Case_List",
             [&](RowReader& row)
             {
                 // The first complete row with this id wins. An incomplete one leaves isListed
                 // false, so a later row with the same id still has its chance.
                 if (isListed || row.Cell("id") != name)
                     return;
                 briefcase.NameLocId = row.Text("namelocid");
                 briefcase.IconAddress = row.Text("iconaddress");
                 briefcase.AdWatchPurchaseData = ReadPurchase(row, "adcase");
                 briefcase.SmallBundlePurchaseData = ReadPurchase(row, "smallcase");
                 briefcase.LargeBundlePurchaseData = ReadPurchase(row, "largecase");
                 isListed = row.IsComplete();
             });
    const bool isOfThings = briefcase.HoldsEquipment();
    // The kind is the name with an s: Weapon becomes Weapons, Gear becomes Gears.
    const auto itemType = !isOfThings
                              ? EBriefcaseItemTypes::Invalid
                              : EnumFromText<EBriefcaseItemTypes>(name + "s").value_or(EBriefcaseItemTypes::Invalid);
    // Each step runs only if the one before it succeeded, so a case that isn't listed has no other
    // table read. IsValid comes last, when both lists are filled; CurrentLevel can't do without at
    // least one row of odds.
    if (isListed &&
        ReadRows(name + (isOfThings ? "_Case_Items" : "_Briefcase_Items"),
                 [&](RowReader& row) { ReadItem(row, briefcase, itemType); }) &&
        ReadRows(name + (isOfThings ? "_Case_Levels" : "_Briefcase_Pools"),
                 [&](RowReader& row) { ReadOdds(row, briefcase, itemType); }) &&
        briefcase.IsValid())
        return briefcase;
    return std::nullopt;
}
