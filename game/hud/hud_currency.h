#pragma once

#include "engine/core/ordered_map.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/panels/hud.h"

class Button;
class Label;
class UI_LerpText;
class UILocLabelTextMesh;

// Tells what the player has, where he is, and what he earns in his city. What he pays is gone from a counter at once;
// what he gains is counted as it arrives.
class HUD_Currency : public HUD_Element
{
public:
    static void Describe(Class<HUD_Currency>& c);

    void
    ShowCurrency(const std::vector<HUDCurrencyState>& states); // these counters, in this order; none changes nothing
    void RefreshCurrency() { ShowCurrency(currencyUI); }
    void SetCurrency(CurrencyTypes currency, double balance);
    void RefreshCityLevel();
    void NavigateToStoreCurrency(CurrencyTypes currency); // the "+" of a counter

    std::vector<HUDCurrencyState> currencyUI{// shown last
                                             {CurrencyTypes::Soft, true},
                                             {CurrencyTypes::Capo, true},
                                             {CurrencyTypes::Hard, true}};

    struct CurrencySetting
    {
        static void Describe(Class<CurrencySetting>& c);

        Ref<SceneObject> Container;
        Ref<UI_LerpText> CurrencyText;
        Ref<Button> PurchaseCurrencyButton; // seen where more of it is for sale
        double balance = 0;                 // that it comes to rest at
        double inTheAir = 0;                // what has been gained of it, but hasn't landed yet
        int flights = 0;
    };

protected:
    void OnEnable() override;
    void OnUpdate() override { RefreshCityLevel(); }

private:
    static void ShowPurchaseButton(CurrencySetting& counter, bool visible);
    Task<> CountWhenLanded(CurrencySetting& counter, double gain);

    OrderedMap<CurrencyTypes, CurrencySetting> counters;
    Ref<UILocLabelTextMesh> cityNameText;
    Ref<Label> cityLevelText; // the number of the city
    Ref<SceneObject> cityIncome;
    Ref<UILocLabelTextMesh> cityPayoutPerMinuteText;
};
