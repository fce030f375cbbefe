/*
 * Shows the player's balances, and the name, number and income of the city he is in. A new balance
 * goes to SetCurrency, which stores it in the counter: a loss changes the text at once, a gain
 * waits in CountWhenLanded until its flight is over. Both leave out what is still in the air, so
 * the text doesn't run ahead of the icons. The city's part is read anew at each update.
 */
#include "game/hud/hud_currency.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/city/city_overview_service.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/state/currency_service.h"
#include "game/state/flyout_service.h"
#include "game/ui/motion/ui_lerp_text.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

DESCRIBE(HUD_Currency)
{
    c.Extends<HUD_Element>();
    FIELDS(counters, cityNameText, cityLevelText, cityIncome, cityPayoutPerMinuteText);
    c.Operation("NavigateToStoreCurrency", &HUD_Currency::NavigateToStoreCurrency);
}

DESCRIBE(HUD_Currency::CurrencySetting)
{
    FIELDS(Container, CurrencyText, PurchaseCurrencyButton);
}

// The city

void HUD_Currency::RefreshCityLevel()
{
    if (!Service::TryGet<CityOverviewService>() || !cityNameText)
        return;
    const bool isAtHome = MansionService::SceneActive();
    cityNameText->Set(isAtHome ? LocID("Mansion")
                               : Service::Get<CityOverviewService>().CurrentCitySettings().NameLocID);
    // The index counts from zero: city 0 is shown as 1.
    cityLevelText->SetText(ToText(CityOverviewService::CityIndex() + 1));
    cityIncome->SetActive(!isAtHome);
    cityPayoutPerMinuteText->Set(
        {"HUD_IncomePerMinute", {UvUtils::AbbreviatedString(Service::Get<CityOverviewService>().CurrencyPerMinute())}});
}

// The counters

void HUD_Currency::ShowCurrency(const std::vector<HUDCurrencyState>& states)
{
    if (states.empty())
        return;
    // RefreshCurrency hands in currencyUI itself; a vector assigned to itself stays as it is.
    currencyUI = states;
    for (auto& [currency, counter] : counters)
        counter.Container->SetActive(false);
    int place = 0;
    for (const HUDCurrencyState& state : currencyUI)
    {
        auto found = counters.find(state.key);
        if (found == counters.end())
            continue;
        // A currency without a counter takes no place, so the others stand without a gap.
        found->second.Container->SetSiblingIndex(place++);
        found->second.Container->SetActive(true);
        ShowPurchaseButton(found->second, state.value && ICurrencyStore::Sells(state.key));
        SetCurrency(state.key, CurrencyService::GetSeenCurrency(state.key));
    }
}

// A counter is wider with it, and its amount stays where it is.
void HUD_Currency::ShowPurchaseButton(CurrencySetting& counter, bool visible)
{
    static constexpr float width = 190, widthWithButton = 206;
    if (!counter.PurchaseCurrencyButton)
        return;
    counter.PurchaseCurrencyButton->GetObject().SetActive(visible);
    Rect& frame = counter.Container->Need<Rect>();
    frame.SetSize({visible ? widthWithButton : width, frame.Place().size.y});
}

void HUD_Currency::NavigateToStoreCurrency(CurrencyTypes currency)
{
    if (ICurrencyStore::Sells(currency))
        ICurrencyStore::Active->NavigateToCurrency(currency);
}

void HUD_Currency::SetCurrency(CurrencyTypes currency, double balance)
{
    auto found = counters.find(currency);
    if (found == counters.end())
        return;
    CurrencySetting& counter = found->second;
    // Stores the new balance and takes out the old one in one step, so the next change is measured
    // from here even if this one hasn't landed.
    const double change = balance - std::exchange(counter.balance, balance);
    if (change > 0)
        return Run(CountWhenLanded(counter, change));
    const double landed = std::max(0.0, balance - counter.inTheAir);
    // Say the text runs to 100 and stands at 60 when 30 are paid: landed is 70, left is 30, and it
    // runs on from 30 to 70. Had it stood at 100, both would be 70.
    const double left = std::clamp(counter.CurrencyText->CurrentValue() + change, 0.0, landed);
    if (left < landed)
        counter.CurrencyText->Set(left, landed); // it was running, and goes on
    else
        counter.CurrencyText->Set(landed);
}

// A gain may be known before its icons set off. They need a second until the first one lands.
Task<> HUD_Currency::CountWhenLanded(CurrencySetting& counter, double gain)
{
    counter.inTheAir += gain;
    ++counter.flights;
    co_await EndOfFrame();
    if (FlyoutService::FlyoutsActive())
        co_await Delay(1);
    // With 100 shown, gains of 20 and 30 put 50 in the air. The first to land leaves 30 there and
    // shows 120, the second shows 150. The last one sets zero outright, so no rounding error stays
    // behind.
    counter.inTheAir = --counter.flights > 0 ? counter.inTheAir - gain : 0;
    counter.CurrencyText->Set(std::max(0.0, counter.balance - counter.inTheAir));
}

// What changed while nobody saw it.
void HUD_Currency::OnEnable()
{
    for (auto& [currency, counter] : counters)
    {
        counter.inTheAir = counter.flights = 0;
        counter.CurrencyText->Set(counter.balance);
    }
}
