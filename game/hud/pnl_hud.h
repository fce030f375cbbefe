#pragma once

#include "game/hud/hud_currency.h"
#include "game/hud/hud_navigation.h"
#include "game/records/loc_id.h"

class UI_NavigationNotification;

// The HUD shows other parts than before.
struct ShowHUDEvent
{
    HUDElements hudElementFlags;
};

// Lies over the city, the mansion and the fight. The panel service keeps the history of what it shows.
class PNL_HUD : public UIPanel, public IHud
{
public:
    static void Describe(Class<PNL_HUD>& c);

    void SetHeaderObjectEnabled(HUDElements shown) override;
    bool IsHUDElementVisible(HUDElements all) const override
    {
        return all != HUDElements::NONE && (CurrentHeaderFlags & all) == all;
    }

    void ShowCurrency(const std::vector<HUDCurrencyState>& counters) override { currency->ShowCurrency(counters); }
    void SetCurrency(CurrencyTypes currency, double balance) override;
    void ClearTextNotifications();
    void UI_ButtonOnClick_ShowSagaMap();

    HUD_Currency& CurrencyHud() const { return *currency; }
    HUD_Navigation& NavigationHud() const { return *navigation; }
    static inline HUDElements CurrentHeaderFlags = HUDElements::NONE;

    // Parts that come and go together: with any of these flags.
    struct HUDElement
    {
        static void Describe(Class<HUDElement>& c);

        HUDElements ElementType = HUDElements::NONE;
        std::vector<Ref<HUD_Element>> ElementObjects;
    };

protected:
    void OnInit() override;

private:
    void ShowTextNotification(const TextNotificationData& message);

    std::vector<HUDElement> hudElements;
    Ref<HUD_Currency> currency;
    Ref<HUD_Navigation> navigation;
    int maxNotifications = 3;
    std::vector<Ref<UI_NavigationNotification>> notificationPool; // as they stand on the screen: the newest first
};
