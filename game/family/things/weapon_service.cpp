/*
 * Fills the catalogue of weapons and finds them by id. WeaponData::Read turns one row into a
 * weapon, TryGetByID searches what has been read, and weaponIds uses that search for cells of
 * other tables. InitEssentials has the tables read, then hands the lookup of rarities to the
 * handler of old saves.
 */
#include "game/family/things/weapon_service.h"

#include "engine/core/class_info.h"
#include "engine/core/number_text.h"
#include "game/framework/helpers/table_cells.h"
#include "game/state/save_data_version_handler.h"

DESCRIBE(WeaponService)
{
    c.Extends<IServiceStandard>();
    c.Precedes<SaveGameService>(); // old saves need the weapons' rarities
}

// Tables name guns by their ids.
static const CellNames weaponIds(
    [](std::string_view item) -> AnyValue
    {
        // The prefix is asked for first because TryGetByID takes an empty id for the default
        // weapon, and an empty cell must not become a gun.
        WeaponService::ItemRef weapon = item.starts_with("Weapon_") ? WeaponService::TryGetByID(item) : nullptr;
        return weapon ? AnyValue(weapon) : AnyValue();
    });

bool WeaponData::Read(ItemListReader& row)
{
    std::string_view id = row.Cell("id");
    std::string_view name = row.Cell("name");
    // Only id and name are indispensable: without either the row is refused. What is missing
    // further down is reported, and the weapon stays.
    if (ItemListReader::IsInvalid(id))
        row.Missing("id");
    else if (ItemListReader::IsInvalid(name))
        row.Missing("name");
    if (ItemListReader::IsInvalid(id) || ItemListReader::IsInvalid(name))
        return false;

    csvId = id;
    Name = NormalKey(name);
    isDefault = row.Flag("isdefault", "isDefault");
    iconAddress = row.Text("icon", "icon_address");
    TemplateAddress = row.Text("prefab", "prefab_address");
    int title = 0;
    if (!TryParseInvariantCulture::Int(row.Cell("locid"), title))
        row.Missing("loc name");
    locTitle = title;
    locDescription = row.TextKey("descriptionlocid", "description");
    std::string type(row.Cell("type"));
    // The names of the enum have no blanks: "Sniper Rifle" must become "SniperRifle" to be found.
    std::erase(type, ' ');
    if (auto known = EnumFromText<::WeaponType>(type))
        WeaponType = *known;
    else
        row.Missing("weapon type");
    rarity = row.Member<Rarity>("rarity", "rarity");
    if (!TryParseInvariantCulture::Float(row.Cell("burstfirerate"), BurstFireRate))
    {
        row.Missing("burst fire rate");
        // Sets the default again, whatever the failed parse has left in the field.
        BurstFireRate = 0.1f;
    }
    return true;
}

WeaponService::ItemRef WeaponService::TryGetByID(std::string_view id)
{
    const ItemRef& standard = Default();
    // The default weapon answers first, for its own id and for an empty one. While there is none,
    // an empty id goes through the search like any other.
    if (standard && (id.empty() || standard->csvId == id))
        return standard;
    auto found = UvUtils::Find(All(), [&](const ItemRef& weapon) { return weapon->csvId == id; });
    return found ? *found : nullptr;
}

void WeaponService::InitEssentials()
{
    ReadAllTables();
    // Set after the tables are read, so that the lookup has weapons to find. An unknown name gives
    // no rarity rather than a made-up one.
    SaveDataVersionHandler::rarityOfWeapon = [](const std::string& name) -> std::optional<Rarity>
    {
        ItemRef weapon = TryGet(name);
        return weapon ? std::optional(weapon->rarity) : std::nullopt;
    };
}
