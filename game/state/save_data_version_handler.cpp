/*
 * Brings an older save up to the current version: LoadSaveData compares versions number by number,
 * runs the steps that are newer than the save and stamps it at the end. The steps change the model
 * in place and must not run twice on one save; a Common weapon at index 59 would go to 99 and then
 * to 165. rarityOfWeapon must be set before LoadSaveData runs, or the weapons keep their old
 * levels under the new version.
 */
#include "game/state/save_data_version_handler.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/game_exception.h"
#include "game/records/current_bundle_version.h"
#include "game/records/game_events.h"

#include <algorithm>
#include <map>

// Versions are compared as numbers, not as text: "1.10.0" gives 1, 10, 0 and so comes after
// "1.9.0", which as text it wouldn't.
static std::vector<int> Components(std::string_view version)
{
    std::vector<int> components;
    for (std::string_view component : Split(version, '.'))
        components.push_back(ParseInvariantCulture::Int(component));
    return components;
}

bool SaveDataVersionHandler::IsVersionCompatible(std::string_view savedVersion, std::string_view currentVersion)
{
    // Vectors compare from the left, and one that is the beginning of a longer one is less: "1.5"
    // counts as older than "1.5.0". Equal versions give false, so LoadSaveData tests for the
    // current one before it asks.
    return Components(savedVersion) < Components(currentVersion);
}

// 1.4.0

static void RemoveOldCurrenciesAndCards(UserCoreData& saveData)
{
    // Read before the currency is erased below. The clamp keeps the conversion to int in range:
    // 5e9 is reported as 2000000000, a negative amount as 0.
    const double amount = saveData.Currency[CurrencyTypes::Mansion];
    EventManager::FireGuarded(
        HardCurrencyEvent{"Mansion", "Sink", int(std::clamp(amount, 0.0, 2e9)), "SaveDataMigration", "1.4.0"},
        std::string("SaveDataVersionHandler"));
    for (CurrencyTypes old : {CurrencyTypes::Mansion, CurrencyTypes::Weapon, CurrencyTypes::Perk})
        saveData.Currency.erase(old);
    saveData.WeaponCards.clear();
    saveData.PerkCardsById.clear();
}

// The first perks have the numbers of their types.
static PerkId TypeToId(PerkType type)
{
    return PerkId(int(type));
}

static std::vector<PerkId> TypesToIds(const std::vector<PerkType>& types)
{
    std::vector<PerkId> ids;
    std::ranges::transform(types, std::back_inserter(ids), TypeToId);
    return ids;
}

static void ConvertExistingPerksToReferenceById(UserCoreData& saveData)
{
    // A perk that already has an id keeps it; the type decides just for those at None.
    for (const auto& perk : saveData.perks)
        if (perk->id == PerkId::None)
            perk->id = TypeToId(perk->perk);
    // Both lists of quests, and the perks assigned to a quest, can be absent, hence the tests
    // before each is opened.
    for (MansionOperationData& operation : saveData.mansionOperationProgress)
        for (auto* quests : {&operation.mainQuests, &operation.repeatingQuests})
            if (*quests)
                for (MansionOperationQuestProgress& quest : **quests)
                    if (quest.assignedPerks)
                        quest.assignedPerksById = TypesToIds(*quest.assignedPerks);
    for (const auto& [type, count] : saveData.PerkCards)
        saveData.PerkCardsById[TypeToId(type)] = count;
    saveData.PerkRevealQueueById = TypesToIds(saveData.PerkRevealQueue);
}

// From a top level of 60 or 80 to one of 100.
static void ScaleLevel(InventoryItemInstance& item, Rarity rarity)
{
    // levelIndex counts from 0, so 1 is added before scaling and taken off afterwards. The
    // multiplication comes first because 10 / 60 alone would be 0 in whole numbers: a Common index
    // of 9 gives 10 * 100 / 60 = 16, so 15, and the old top index 59 gives 99. Other rarities keep
    // their level.
    if (rarity == Rarity::Common || rarity == Rarity::Rare)
        item.levelIndex = (item.levelIndex + 1) * 100 / (rarity == Rarity::Common ? 60 : 80) - 1;
}

// A perk's id names its rarity: "Perk_Rare_Taunt".
static Rarity RarityOfPerk(PerkId id)
{
    // Kept in a variable because the parts are views into it.
    const std::string name = ToText(id);
    std::vector<std::string_view> parts = Split(name, '_');
    // A name without exactly three parts, or whose middle part is no rarity, counts as Legendary,
    // which ScaleLevel leaves alone.
    return parts.size() == 3 ? EnumFromText<Rarity>(parts[1]).value_or(Rarity::Legendary) : Rarity::Legendary;
}

static void ScaleLevels(UserCoreData& saveData)
{
    const auto& rarityOfWeapon = SaveDataVersionHandler::rarityOfWeapon;
    for (const auto& weapon : saveData.weapons)
        ScaleLevel(*weapon, (rarityOfWeapon ? rarityOfWeapon(weapon->name) : std::nullopt).value_or(Rarity::Legendary));
    for (const auto& perk : saveData.perks)
        ScaleLevel(*perk, RarityOfPerk(perk->id));
}

static void LoadSaveData_1_4(UserCoreData& saveData)
{
    // The order matters. This empties PerkCardsById, which the next step fills from PerkCards; the
    // other way round the converted counts would be lost. ScaleLevels comes after the conversion
    // because it reads a perk's rarity from its id, and one still at None would keep its old
    // level.
    RemoveOldCurrenciesAndCards(saveData);
    ConvertExistingPerksToReferenceById(saveData);
    ScaleLevels(saveData);
    saveData.BoolSaveData[SaveDataVersionHandler::compensationDue] = true;
}

// 1.5.0

static void ConvertOldCapoId(Capo& capo)
{
    // None of the new ids is also an old one, so an id that has already been converted wouldn't be
    // found and would fall to the default.
    static const std::map<std::string, std::string, std::less<>> newIds{
        {"CapoData_Common_001", "CapoData_022"},           {"CapoData_Rare_001", "CapoData_010"},
        {"CapoData_Common_002", "CapoData_009"},           {"CapoData_Rare_002", "CapoData_011"},
        {"CapoData_Common_003", "CapoData_001"},           {"CapoData_Rare_003", "CapoData_012"},
        {"CapoData_Common_004", "CapoData_002"},           {"CapoData_Rare_004", "CapoData_013"},
        {"CapoData_Common_005", "CapoData_023"},           {"CapoData_Rare_005", "CapoData_014"},
        {"CapoData_Common_006", "CapoData_024"},           {"CapoData_Rare_006", "CapoData_015"},
        {"CapoData_Common_007", "CapoData_003"},           {"CapoData_Rare_007", "CapoData_016"},
        {"CapoData_Common_008", "CapoData_004"},           {"CapoData_Rare_008", "CapoData_017"},
        {"CapoData_Common_009", "CapoData_025"},           {"CapoData_Rare_009", "CapoData_033"},
        {"CapoData_Common_010", "CapoData_026"},           {"CapoData_Rare_010", "CapoData_018"},
        {"CapoData_Common_031", "CapoData_005"},           {"CapoData_Rare_013", "CapoData_034"},
        {"CapoData_Common_032", "CapoData_027"},           {"CapoData_Rare_020", "CapoData_035"},
        {"CapoData_Common_033", "CapoData_028"},           {"CapoData_Rare_021", "CapoData_019"},
        {"CapoData_Common_034", "CapoData_006"},           {"CapoData_Rare_023", "CapoData_020"},
        {"CapoData_Common_035", "CapoData_007"},           {"CapoData_Rare_030", "CapoData_021"},
        {"CapoData_Common_036", "CapoData_008"},           {"CapoData_Epic_001", "CapoData_036"},
        {"CapoData_Common_037", "CapoData_029"},           {"CapoData_Epic_002", "CapoData_037"},
        {"CapoData_Common_038", "CapoData_030"},           {"CapoData_Epic_003", "CapoData_038"},
        {"CapoData_Common_039", "CapoData_031"},           {"CapoData_Epic_004", "CapoData_039"},
        {"CapoData_Common_040", "CapoData_032"},           {"CapoData_Epic_005", "CapoData_040"},
        {"CapoData_Legendary_MadDog", "CapoData_046"},     {"CapoData_Epic_006", "CapoData_041"},
        {"CapoData_Legendary_MoneyBags", "CapoData_047"},  {"CapoData_Epic_007", "CapoData_042"},
        {"CapoData_Legendary_SnakeEyes", "CapoData_048"},  {"CapoData_Epic_008", "CapoData_043"},
        {"CapoData_Legendary_TheButcher", "CapoData_049"}, {"CapoData_Epic_009", "CapoData_044"},
        {"CapoData_Legendary_TheReaper", "CapoData_050"},  {"CapoData_Epic_010", "CapoData_045"},
    };
    constexpr const char* byDefault = "CapoData_001";
    auto found = newIds.find(capo.characterDataId);
    // The exchange inside the warning is what sets the default, while it hands the former id to
    // the message. If the log line goes, the assignment must stay.
    if (found != newIds.end())
        capo.characterDataId = found->second;
    else
        Log::Warning(Format("ConvertOldCapoIDsToNewCapoIDs: Former Capo ID [{0}] does not have a new Capo ID defined. "
                            "Defaulting to \"{1}\"",
                            std::exchange(capo.characterDataId, byDefault), byDefault));
}

static void LoadSaveData_1_5(UserCoreData& saveData)
{
    for (const auto* capos : {&saveData.hiredCapos, &saveData.unhiredCapos})
        for (const auto& capo : *capos)
            ConvertOldCapoId(*capo);
    saveData.TimedStoreItems_RefreshTime = 0; // the store changes its offer at once
    saveData.TimedStoreItems_TotalRefreshesToday = 0;
}

void SaveDataVersionHandler::LoadSaveData(UserCoreData& saveData)
{
    constexpr std::string_view current = CurrentBundleVersion::Version;
    if (saveData.version == current)
        return;
    if (!IsVersionCompatible(saveData.version, current))
        throw GameException("Invalid save file version");

    // The loop runs the steps in this order, and a later one works on what the earlier ones have
    // left, so a new step belongs at the end.
    static constexpr std::pair<std::string_view, void (*)(UserCoreData&)> migrations[] = {
        {"1.4.0", &LoadSaveData_1_4},
        {"1.5.0", &LoadSaveData_1_5},
    };
    const std::vector<int> saved = Components(saveData.version);
    for (const auto& [version, migrate] : migrations)
    {
        std::vector<int> introduced = Components(version);
        // Just as many components are compared as both versions have. A save of "1.3.2" runs both
        // steps. For one of "1.4", 1.4.0 is cut to 1, 4, which is equal, so that step is skipped,
        // while 1.5.0 is cut to 1, 5 and runs. Without the cut, 1, 4 would be less than 1, 4, 0,
        // and the first step would run on a save that has had it.
        introduced.resize(std::min(introduced.size(), saved.size())); // "1.4" has all of 1.4.0
        if (std::ranges::lexicographical_compare(saved.begin(), saved.begin() + std::ptrdiff_t(introduced.size()),
                                                 introduced.begin(), introduced.end()))
            migrate(saveData);
    }
    // Stamped after the last step, so that the next load returns at the first test.
    saveData.version = current;
}
