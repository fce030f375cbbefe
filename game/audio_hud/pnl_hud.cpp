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
    if (!states.empty())
        currencyUI = states;
}

void HUD_Currency::SetCurrency(CurrencyTypes currency, double balance)
{
    auto found = counters.find(currency);
    if (found == counters.end())
        return;
    Counter& counter = found->second;
    const double change = balance - counter.balance;
    counter.balance = balance;
    if (change < 0)
        counter.CurrencyText->Set(std::clamp(counter.CurrencyText->CurrentValue() + change, 0.0, balance));
    if (counter.CurrencyText->CurrentValue() != balance)
        Run(CountUp(counter));
}

// What changed while nobody saw it.
void HUD_Currency::OnEnable()
{
    for (auto& [currency, counter] : counters)
        counter.CurrencyText->Set(counter.balance);
}

// The gain may be known before its icons set off. They need a second until the first one lands.
Task<> HUD_Currency::CountUp(Counter& counter)
{
    co_await EndOfFrame();
    if (FlyoutService::FlyoutsActive())
        co_await Delay(1);
    counter.CurrencyText->Set(counter.balance);
}
