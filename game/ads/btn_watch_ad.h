#pragma once

#include "engine/core/callback.h"
#include "engine/scene/bound_operation.h"
#include "engine/scene/component.h"
#include "game/records/placement_id.h"

class Image;
class Label;
class UILocLabelBase;

// A button that gives something for a commercial. Content says whose limit counts and what is called once the player
// has watched it, so screens need to know nothing about commercials:
//     { "use": "widgets/ad_button", "ad": "FreeCash", "placement": "CITY_FREE_CASH", "click": "OnGiveReward" }
// It shows a dot for each commercial that is left today, and then the time until there are new ones.
class BTN_WatchAd : public Component
{
public:
    static void Describe(Class<BTN_WatchAd>& c);

    // For whoever offers something else each time. What he is told at the tap stays as it was then.
    void Init(std::string newAdName, PlacementId newPlacement, Callback<void()> newReward);
    void SetLocked(bool isLocked) { locked = isLocked; } // "lockedKey" is the text that says why

    const std::string& AdName() const { return adName; }

    void UI_WatchAd();

    // On the screen around it: what is promised. The commercial shows it, too.
    Ref<Image> presentPicture;
    Ref<Label> presentText;

protected:
    void OnEnable() override { Refresh(); }
    void OnUpdate() override { Refresh(); }

private:
    void Refresh();
    void ShowDots(int count);

    std::string adName; // for the reports
    PlacementId placementId = PlacementId::NONE;
    BoundOperation onGiveReward;
    Callback<void()> giveReward; // in its place
    bool locked = false;
    bool hidesWhenUsedUp = false; // until somebody shows it again

    // What it shows instead of each other
    Ref<SceneObject> adsContent;
    Ref<SceneObject> noAdsContent; // he has bought that, and is paid at once
    Ref<SceneObject> spinner;      // a commercial is being loaded
    Ref<SceneObject> lockedContent;
    Ref<UILocLabelBase> usedUpText;
    Ref<SceneObject> dot; // the first one
};
