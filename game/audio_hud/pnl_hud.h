#pragma once

#include "game/records/game_constants.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

// The counters of the player's currencies.
class HUD_Currency : public Component
{
public:
    static void Describe(Class<HUD_Currency>& c);

    void ShowCurrency(const std::vector<HUDCurrencyState>& states);

    std::vector<HUDCurrencyState> currencyUI; // shown last
};

// Lies over the city, the mansion and the fight.
class PNL_HUD : public UIPanel
{
public:
    static void Describe(Class<PNL_HUD>& c);

    void SetHeaderObjectEnabled(HUDElements shown) { CurrentHeaderFlags = shown; }
    bool IsHUDElementVisible(HUDElements all) const
    {
        return all != HUDElements::NONE && (CurrentHeaderFlags & all) == all;
    }

    HUD_Currency& CurrencyHud() const { return GetObject().Need<HUD_Currency>(); }
    static inline HUDElements CurrentHeaderFlags = HUDElements::NONE;
};
