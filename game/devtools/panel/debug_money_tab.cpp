/*
 * Pays currencies to the player, takes them away and starts an income boost. Options fills
 * dropdowns with currencies whose values are the text of their type; the two currency operations
 * read that type back from field 0 and the amount from field 1. Adding goes through RewardService
 * as a reward, while removing goes straight to CurrencyService and then saves the game.
 */
#include "engine/core/value_types.h"
#include "game/devtools/panel/debug_tab.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/services/service.h"
#include "game/state/boost_service.h"
#include "game/state/currency_kind.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/ui/texts/loc_manager.h"

// What the player has, and how fast it grows.
class DebugMoneyTab : public DebugTab
{
public:
    static void Describe(Class<DebugMoneyTab>& c);

    void UI_AddCurrency(const DebugValues& values);
    void UI_RemoveCurrency(const DebugValues& values);
    void UI_RunDoubleIncome();

protected:
    std::vector<DebugOption> Options(const std::string& list) const override;
};

DESCRIBE(DebugMoneyTab)
{
    c.Extends<DebugTab>();
    c.Operation("UI_AddCurrency", &DebugMoneyTab::UI_AddCurrency);
    c.Operation("UI_RemoveCurrency", &DebugMoneyTab::UI_RemoveCurrency);
    c.Operation("UI_RunDoubleIncome", &DebugMoneyTab::UI_RunDoubleIncome);
}

std::vector<DebugOption> DebugMoneyTab::Options(const std::string&) const
{
    // The list name is ignored, so a dropdown gets the currencies whatever list it asks for.
    std::vector<DebugOption> currencies;
    for (const CurrencyKind& kind : CurrencyKind::All())
        currencies.push_back({ToText(kind.type),
                              Format("{0}: {1}", kind.type, LocManager::GetTextViaLocHashID(LocID(kind.name))),
                              kind.picture});
    return currencies;
}

void DebugMoneyTab::UI_AddCurrency(const DebugValues& values)
{
    const auto type = values.Member<CurrencyTypes>(0);
    const std::optional<double> amount = values.Number(1);
    // Text that is no number gives an empty optional, which compares as less than 0.0, so it is
    // refused together with zero and negative amounts.
    if (type && amount > 0.0)
        Service::Get<RewardService>().Pay(RewardBundles::Money(*type, *amount), {.name = "Developer"});
}

void DebugMoneyTab::UI_RemoveCurrency(const DebugValues& values)
{
    const auto type = values.Member<CurrencyTypes>(0);
    const std::optional<double> amount = values.Number(1);
    if (!type || !(amount > 0.0))
        return;
    // He can't lose more than he has: with 120 in hand, a request for 500 removes 120.
    Service::Get<CurrencyService>().RemoveCurrency(*type, std::min(*amount, CurrencyService::GetCurrency(*type)));
    SaveGameService::SaveGame();
}

void DebugMoneyTab::UI_RunDoubleIncome()
{
    Service::Get<BoostService>().AddBoost(BoostType::IAP_BuildingIncome, 2, 10, BoostService::noLimit);
}
