#pragma once

#include "engine/core/date_time.h"
#include "game/records/game_events.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class Image;
class Label;
class PriceLabel;
class UI_LerpText;
class UILocLabelBase;

// The page of the ledger that pays the player for the time that he was away. However it closes, he has his money; one
// that hasn't opened yet comes in the next place.
class PNL_OfflineEarnings : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_OfflineEarnings>& c);

    void RefreshTimeOffline(const Ref<OfflineEarningsSettings>& newSettings); // shows what is owed by now
    bool IsMultiplied() const;

    // For buttons
    void UI_CollectPayout() { UI_ClosePopup_Confirm(); }
    void UI_PurchasePremiumMultiplier();
    void UI_ToggleTooltip();
    void OnGiveReward(); // he has watched an advertisement

protected:
    void OnInit() override;
    void OnTurnOff() override;

private:
    void Stamp(float factor); // it has been multiplied
    void ShowProgress(float progress);

    Ref<OfflineEarningsSettings> settings;
    double firstPayout = 0; // before it was multiplied
    float watchedPart = 0;  // of the time that his people can watch over
    bool hasMissedSome = false;

    Ref<UI_LerpText> payoutText;
    Ref<UILocLabelBase> timeAwayText;
    Ref<UILocLabelBase> offlineTimeText; // that his people watched over
    Ref<UILocLabelBase> maxOfflineTimeText;
    Ref<Image> offlineTimeSlider;
    Ref<Label> capoTotalText;
    Ref<UILocLabelBase> capoInfoText;
    Ref<UILocLabelBase> longerNightsText; // while he has bought some
    Ref<SceneObject> tooltipObj;
    Ref<SceneObject> multiplierButtonContent;
    Ref<SceneObject> adButton; // hides when there are no more commercials today
    std::vector<Ref<UILocLabelBase>> adMultiplierTexts;
    Ref<UILocLabelBase> premiumMultiplierText;
    Ref<PriceLabel> premiumMultiplierCostText;
    Ref<Label> stampText;
};
