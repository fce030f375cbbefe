/*
 * Keeps the currency counters in step with the balances. A loss lowers the number at once, while a
 * gain waits in CountWhenLanded until its icons have had time to arrive. All gains under way for a
 * counter share inTheAir and flights, so neither a loss nor another landing shows their money too
 * early.
 */
#include "game/audio_hud/pnl_hud.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "game/state/flyout_service.h"
#include "game/ui/motion/ui_lerp_text.h"

DESCRIBE(HUD_Currency)
{
    c.Extends<Component>();
    c.Field("counters", &HUD_Currency::counters);
}

DESCRIBE(HUD_Currency::Counter)
{
    c.Field("CurrencyText", &Counter::CurrencyText);
}

DESCRIBE(PNL_HUD)
{
    c.Extends<UIPanel>();
}

void HUD_Currency::ShowCurrency(const std::vector<HUDCurrencyState>& states)
{
    // An empty list leaves the last one standing.
    if (!states.empty())
        currencyUI = states;
}

void HUD_Currency::SetCurrency(CurrencyTypes currency, double balance)
{
    auto found = counters.find(currency);
    // A currency without a counter is passed over, and its balance isn't kept.
    if (found == counters.end())
        return;
    Counter& counter = found->second;
    const double change = balance - std::exchange(counter.balance, balance);
    if (change > 0)
        return Run(CountWhenLanded(counter, change));
    const double landed = std::max(0.0, balance - counter.inTheAir);
    // Shown 80 on the way to 100, a payment of 30 gives landed 70 and left 50, so the counter goes
    // on from 50 to 70. The clamp keeps it from passing what has landed or falling below zero.
    const double left = std::clamp(counter.CurrencyText->CurrentValue() + change, 0.0, landed);
    if (left < landed)
        counter.CurrencyText->Set(left, landed); // it was running, and goes on
    else
        counter.CurrencyText->Set(landed);
}

// A gain may be known before its icons set off. They need a second until the first one lands.
Task<> HUD_Currency::CountWhenLanded(Counter& counter, double gain)
{
    counter.inTheAir += gain;
    ++counter.flights;
    co_await EndOfFrame();
    if (FlyoutService::FlyoutsActive())
        co_await Delay(1);
    // The last flight sets exactly 0, so that adding and subtracting doubles leaves no remainder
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
