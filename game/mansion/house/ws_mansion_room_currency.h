#pragma once

#include "engine/scene/scene_object.h"
#include "game/state/mansion_settings.h"

class Image;
class Label;
class MansionRoomArt;
class TweenAnimator;
class UI_IconElement;
class UILocLabelTextMesh;

// Floats over a room and tells what it does for the player: when it opens, what waits there, how long the work goes on.
// A tap opens the room, and later brings what it has made, or shows its window where nothing waits. Behind the Garden's
// are the debts: there a few roses are nothing, and the first roses lead to the debts as well. So do components to the
// Armory's window, as long as it has no furniture.
class WS_MansionRoomCurrency : public Component
{
public:
    static void Describe(Class<WS_MansionRoomCurrency>& c);

    void Init(MansionRoomArt& room);
    MansionRoomArt& Room() const { return *mansionRoomArt; }
    void UI_BtnClicked();

private:
    void OnLateUpdate() override;
    void Refresh(const MansionRoomSettings& settings);
    void ShowAmount(const MansionRoomSettings& settings);
    void ShowWork(const MansionRoomSettings& settings);
    void Collect(const MansionRoomSettings& settings);

    // What is seen in which state
    Ref<SceneObject> lockedStateObj;
    Ref<SceneObject> unlockableStateObj;
    Ref<SceneObject> unlockedStateObj;
    Ref<SceneObject> upgradingStateObj;
    Ref<UILocLabelTextMesh> lockedCityLabel;
    Ref<UI_IconElement> currencyIcon;
    Ref<Image> countdownFillImg;
    Ref<SceneObject> amountTag;
    Ref<Label> amountTxt;
    Ref<Image> upgradeFillImg;
    Ref<UILocLabelTextMesh> upgradeTimerTxt;
    Ref<SceneObject> notifier; // seen while the room is full
    Ref<TweenAnimator> collectTween;

    Ref<MansionRoomArt> mansionRoomArt;
};
