#pragma once

#include "engine/loop/task.h"
#include "engine/scene/component.h"
#include "game/family/cases/briefcase_service.h"

class BTN_WatchAd;
class Button;
class Image;
class Label;
class PriceLabel;
class TweenAnimator;
class UILocLabelBase;
class UI_CaseInfo;

// A case of people on the counter: what may be in it, how many the player has, or what one costs. A Silver one costs
// nothing.
class UI_StoreBriefcaseItem : public Component
{
public:
    static void Describe(Class<UI_StoreBriefcaseItem>& c);

    void Refresh();
    void UI_ShowDetails();
    void UI_Open();                  // one of those that wait; the details offer to open them all
    SceneObject* OpenButton() const; // null: none waits

protected:
    void OnUpdate() override { RefreshBadge(); }

private:
    void RefreshBadge();

    EBriefcaseType briefcaseType = EBriefcaseType::Gold;
    Ref<UI_CaseInfo> info;
    Ref<SceneObject> openButton;
    Ref<SceneObject> buyButton;
    Ref<SceneObject> freeContent; // in their place
    Ref<PriceLabel> priceText;
    Ref<SceneObject> badge;
    Ref<Label> countText;
};

// The way to the free case: to open it, or how long it takes, and a commercial that brings another one.
class UI_FreeBriefcase : public Component
{
public:
    static void Describe(Class<UI_FreeBriefcase>& c);

    void UI_OpenFreeCase();
    void UseDailyAdWatch();

protected:
    void OnEnable() override { Refresh(); }
    void OnUpdate() override { Refresh(); }

private:
    void Refresh();

    Ref<SceneObject> freeButton;
    Ref<SceneObject> watchAdButton;
    Ref<SceneObject> timer;
    Ref<UILocLabelBase> timerText;
};

// A case of equipment: closed until its city, then sold in two sizes. It gets better the more comes out of it.
class UI_EquipmentCase : public Component
{
public:
    static void Describe(Class<UI_EquipmentCase>& c);

    void RefreshAll();
    void UI_Purchase_SmallCase();
    void UI_Purchase_LargeCase();
    void UI_Purchase_AdWatch(); // he has watched
    void UI_ShowEquipmentInfo();
    EBriefcaseTypes Type() const { return type; }
    SceneObject& LargeButton() const { return *largeButton; }

protected:
    void OnEnable() override { RefreshAll(); }

private:
    void RefreshLockState();
    void RefreshProgress();
    void RefreshPrices();
    void Purchase(const BriefcasePurchaseData& pack);
    Task<> RunUnlockAnimation();

    Task<> unlocking;

    EBriefcaseTypes type{};
    std::vector<Ref<SceneObject>> lockedContent;
    std::vector<Ref<SceneObject>> unlockedContent;
    std::vector<Ref<SceneObject>> freshUnlockContent;
    std::vector<Ref<Button>> ftueButtons; // wait until the free pack is opened
    Ref<TweenAnimator> unlockAnimator;
    Ref<UILocLabelBase> unlockCityText;
    Ref<Image> caseIcon;
    Ref<UILocLabelBase> headerLocText;
    Ref<UILocLabelBase> levelText;
    Ref<UILocLabelBase> levelProgressText;
    Ref<Image> levelProgressSlider;
    Ref<Image> rarityLevelIcon;
    Ref<UILocLabelBase> smallCaseTotalRollsText;
    Ref<PriceLabel> smallCaseCostText;
    Ref<UILocLabelBase> largeCaseTotalRollsText;
    Ref<PriceLabel> largeCaseCostText;
    Ref<BTN_WatchAd> watchAdButton;
    std::vector<Ref<UILocLabelBase>> adWatchTotalRollsTexts; // for a commercial, or without one
    Ref<UILocLabelBase> freeText;
    Ref<SceneObject> largeButton;
};
