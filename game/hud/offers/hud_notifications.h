#pragma once

#include "game/hud/offers/ui_hud_offer.h"
#include "game/ui/panels/hud.h"

// Bubbles that take turns: one at a time, and a pause after each.
class HUD_NotificationElement
{
public:
    static void Describe(Class<HUD_NotificationElement>& c);

    bool UpdateOffers(bool mayCome); // true when one has come
    void HideOffer();                // from now on there is a pause
    void EndTurn();

    std::vector<Ref<UI_HUDOfferTimed>> offers; // the one whose turn it is comes first

private:
    float pause = 0;
    double pauseEnd = 0;
};

// The column at the right edge of the city and the mansion. It opens nothing by itself, nobody comes into it while the
// player is busy, and it never lies over a window.
class HUD_Notifications : public HUD_Element
{
public:
    static void Describe(Class<HUD_Notifications>& c);

    void Init() override;
    void UpdateOffers();
    void UI_BtnOpenSurveyPanel();

protected:
    void OnUpdate() override;

private:
    HUD_NotificationElement& OffersHere();
    void HideAllOffers();
    void OnClickCallback(UI_HUDOffer& offer);
    void OnAnswered(bool hasWatched);
    bool IsSurveyDue() const;

    Ref<SceneObject> column;                      // of all that follows
    std::vector<Ref<UI_HUDOffer>> standingOffers; // each as long as it is to be had
    HUD_NotificationElement cityOffers;
    HUD_NotificationElement mansionOffers;
    double nextArrival = 0;

    Ref<SceneObject> surveyButtonObj;
    int surveyMinCityIndex = 0;
    int surveyMinMissionsComplete = 0; // there
};
