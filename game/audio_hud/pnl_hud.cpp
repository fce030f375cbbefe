#include "game/audio_hud/pnl_hud.h"

#include "engine/core/value_types.h"

DESCRIBE(HUD_Currency)
{
    c.Extends<Component>();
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
