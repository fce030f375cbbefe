/*
 * Closes the news panel and records that this version's news has been seen. Dismissing it first
 * pays any compensation still due, then closes the panel, notes the version and saves the game.
 * The save comes last so that it holds the payment, the removed flag and the version together.
 */
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/current_bundle_version.h"
#include "game/records/game_events.h"
#include "game/state/csv_loader.h"
#include "game/state/currency_service.h"
#include "game/state/save_data_version_handler.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

#include <algorithm>

// The news of a version. Each player reads them once.
class PNL_WhatsNew : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_WhatsNew>& c);

    void UI_DismissPanel();
};

DESCRIBE(PNL_WhatsNew)
{
    c.Extends<DunmarrowUIPanel>();
    c.Operation("UI_DismissPanel", &PNL_WhatsNew::UI_DismissPanel);
}

// For the currency that 1.4.0 took away: more in later cities, and once.
static void PayCompensation(UserCoreData& saveData)
{
    // Erasing tests and removes the flag in one step, so a second dismissal finds nothing to pay.
    if (saveData.BoolSaveData.erase(SaveDataVersionHandler::compensationDue) == 0)
        return;
    std::optional<CSVData> table = CSVLoader::TryGetCSV("Compensation_1_4_0");
    // The row is chosen by CityIndex, which counts from 0. A missing table or cell leaves this
    // empty, and nothing is paid.
    auto cell = table ? table->TryGetColumnValue("silvercoins", saveData.CityData.CityIndex) : std::nullopt;
    double amount = 0;
    if (!cell || !TryParseInvariantCulture::Double(*cell, amount))
        return;
    EventManager::FireGuarded(HardCurrencyEvent{"Mansion", "Source", int(amount), "SaveDataMigration", "1.4.0"},
                              std::string("PNL_WhatsNew"));
    Service::Get<CurrencyService>().AddCurrencyQuick(CurrencyTypes::Mansion, amount);
}

void PNL_WhatsNew::UI_DismissPanel()
{
    UserCoreData& saveData = SaveGameService::SaveData();
    PayCompensation(saveData);
    UI_ClosePopup_Confirm();
    std::vector<std::string>& seen = saveData.WhatsNewSeenVersions;
    // The list holds each version once, however often the panel is dismissed.
    if (std::ranges::find(seen, CurrentBundleVersion::Version) == seen.end())
        seen.emplace_back(CurrentBundleVersion::Version);
    SaveGameService::SaveGame();
}
