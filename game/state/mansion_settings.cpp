/*
 * Looks up rooms and currencies in the described lists, and builds the addresses of room art.
 * Silver coins take a path of their own: LoadCurrencySettingsFromCsv fills them from a table, and
 * has to run before GetCurrencySettings can give their real rates.
 */
#include "game/state/mansion_settings.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "game/framework/helpers/collections.h"
#include "game/state/csv_loader.h"

DESCRIBE(MansionRoomSettings)
{
    FIELDS(name, type, category, startUnlocked, visualUnlockOnly, cityLevelRequired, currencyType, upgradeCostBase,
           upgradeCostCoefficient, visualMilestoneLevels);
}

DESCRIBE(MansionSettings)
{
    c.Extends<RemoteSettingsAsset>();
    // silverCoins is left out, as its numbers come from the table.
    FIELDS(mansionUnlockLevel, roomSettings, currencyGenerationSettingsManual, mansionLevelBaseXpCost, perkUnlocks,
           unlimitedCapos, dontChargeForCapos);
}

DESCRIBE(MansionSettings::PerkUnlockAssignment)
{
    FIELDS(perk, unlockAtLevel);
}

std::string MansionRoomSettings::GetArtAddress(int artStateIndex) const
{
    // For a room named "Wine Cellar", state 0 gives "Locked_WineCellar", 3 gives
    // "Stage_03_WineCellar" and 12 gives "Stage_12_WineCellar".
    std::string spaceless = name;
    std::erase(spaceless, ' ');
    if (artStateIndex == 0)
        return "Locked_" + spaceless;
    return Format("Stage_{0}{1}_{2}", artStateIndex < 10 ? "0" : "", artStateIndex, spaceless);
}

const MansionRoomSettings* MansionSettings::FindRoom(MansionRoomType type) const
{
    return UvUtils::Find(roomSettings, [&](const MansionRoomSettings& room) { return room.type == type; });
}

int MansionSettings::CityThatMakes(CurrencyTypes currency) const
{
    const auto* first = UvUtils::Find(roomSettings, [&](const auto& room) { return room.currencyType == currency; });
    return first ? first->cityLevelRequired : 1;
}

// Reads the first row. A missing or invalid cell leaves value as it was, so the caller's default
// stands. The number is converted to value's own type, so a whole-number field loses the fraction.
static void ReadCurrencyData(const CSVData& table, std::string_view column, auto& value)
{
    const std::optional<std::string_view> cell = table.TryGetColumnValue(column, 0);
    double number = 0;
    if (!cell || cell == CSVLoader::EMPTY_CELL)
        Log::Error(Format("Missing value for {0} in Currency_Data", column));
    else if (!TryParseInvariantCulture::Double(*cell, number))
        Log::Error(Format("Invalid value for {0} in Currency_Data", column));
    else
        value = std::decay_t<decltype(value)>(number);
}

void MansionSettings::LoadCurrencySettingsFromCsv()
{
    // Cleared first, so that a load without a table doesn't keep the rates of an earlier one.
    silverCoins = {};
    silverCoins.currency = CurrencyTypes::Mansion;
    const std::optional<CSVData> table = CSVLoader::TryGetCSV("Currency_Data");
    if (!table)
        return;
    float paidDaily = 0;
    ReadCurrencyData(*table, "silvercoin_dailygen", paidDaily);
    // A day has 1440 minutes: 2880 coins a day make 2 a minute. Without the cell it stays 0.
    silverCoins.payoutPerMin = paidDaily / 1440;
    ReadCurrencyData(*table, "silvercoin_limit", silverCoins.payoutLimit);
    ReadCurrencyData(*table, "silvercoin_initial", silverCoins.initialAmountOnUnlock);
}

const CurrencyGenerationSettings* MansionSettings::GetCurrencySettings(CurrencyTypes currency) const
{
    // The cast gives both branches one pointer type; a null stays null.
    return currency == CurrencyTypes::Mansion
               ? &silverCoins
               : static_cast<const CurrencyGenerationSettings*>(GetCurrencySettingsLevelled(currency));
}

const CurrencyGenerationSettingsLevelled* MansionSettings::GetCurrencySettingsLevelled(CurrencyTypes currency) const
{
    return UvUtils::Find(currencyGenerationSettingsManual, [&](const auto& made) { return made.currency == currency; });
}
