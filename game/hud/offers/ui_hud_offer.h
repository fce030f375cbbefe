#pragma once

#include "engine/core/callback.h"
#include "engine/core/enum_names.h"
#include "engine/scene/component.h"
#include "game/records/audio_cues.h"

class Image;

// What the bubbles at the edge of the city and the mansion offer: something for a commercial, or for play money.
ENUM(OfferType, City_FreeCash, City_IncomeBoost, Mansion_FreeRoses, Mansion_FreeCoffee, Mansion_FreeComponents,
     IAP_StarterPack, IAP_NoAds, IAP_OfflineEarnings, IAP_IncomeBoost);

// A bubble at the edge of the screen. HUD_Notifications tells it when to come and go.
class UI_HUDOffer : public Component
{
public:
    static void Describe(Class<UI_HUDOffer>& c);

    void Show();
    void Hide();
    void HideInstant();
    void UI_OfferPressed();

    OfferType Type() const { return offerType; }
    bool IsShowing() const { return isShowing; }

    Callback<void(UI_HUDOffer& offer)> offerCallback; // for a tap

private:
    void PlaySound(PopupAction action);

    OfferType offerType = OfferType::City_FreeCash;
    bool isShowing = false;
};

// One whose time runs out. A bar shows how much of it is left.
class UI_HUDOfferTimed : public UI_HUDOffer
{
public:
    static void Describe(Class<UI_HUDOfferTimed>& c);

    void ShowFor(float seconds);
    bool UpdateOffer(); // false when its time is over

private:
    Ref<Image> timeRemaining;
    double endTime = 0;
    float duration = 1;
};
