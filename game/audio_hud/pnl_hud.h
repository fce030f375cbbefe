#pragma once

#include "engine/core/ordered_map.h"
#include "game/records/game_constants.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class UI_LerpText;

// The counters of the player's currencies. What he pays is gone at once; what he gains is counted as it arrives.
class HUD_Currency : public Component
{
public:
    static void Describe(Class<HUD_Currency>& c);

    void ShowCurrency(const std::vector<HUDCurrencyState>& states);
    void SetCurrency(CurrencyTypes currency, double balance);

    std::vector<HUDCurrencyState> currencyUI; // shown last

    struct Counter
    {
        static void Describe(Class<Counter>& c);

        Ref<UI_LerpText> CurrencyText;
        double balance = 0;  // that it comes to rest at
        double inTheAir = 0; // what has been gained of it, but hasn't landed yet
        int flights = 0;
    };

protected:
    void OnEnable() override;

private:
    Task<> CountWhenLanded(Counter& counter, double gain);

    OrderedMap<CurrencyTypes, Counter> counters;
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

    void SetCurrency(CurrencyTypes currency, double balance) { CurrencyHud().SetCurrency(currency, balance); }

    HUD_Currency& CurrencyHud() const { return GetObject().Need<HUD_Currency>(); }
    static inline HUDElements CurrentHeaderFlags = HUDElements::NONE;
};
