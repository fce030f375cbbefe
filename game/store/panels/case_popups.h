#pragma once

#include "engine/core/callback.h"
#include "game/family/cases/case_reveal.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class Button;
class Image;
class Label;
class PriceLabel;
class UILocLabelBase;
class UI_CaseChance;
class UI_CaseInfo;

// Every third level of a case brings another sign, and a better grade.
Rarity CaseLevelGrade(int level);
std::string CaseLevelIcon(int level);

// A case of people: what may be in it, and the ways to get it open.
class PNL_ItemDetails : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_ItemDetails>& c);

    static void ShowBriefcase(EBriefcaseType type);
    void UI_Claim(bool claimAll);
    void UI_Buy(int quantity); // 1 or 10

private:
    void Refresh();
    BriefcaseRef Shown() const { return BriefcaseService::TryGetBriefcase(BriefcaseService::MakeOf(type)); }

    EBriefcaseType type = EBriefcaseType::Gold;
    Ref<UI_CaseInfo> info;
    Ref<SceneObject> claimBtn;
    Ref<SceneObject> claimAllBtn;
    Ref<UILocLabelBase> claimAllText;
    Ref<SceneObject> buy1Btn;
    Ref<SceneObject> buy10Btn;
    Ref<PriceLabel> buy1CostTxt;
    Ref<PriceLabel> buy10CostTxt;
};

// The free case: what may be in it, and when there is one.
class PNL_TimedAdProduct : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_TimedAdProduct>& c);

protected:
    void OnShowCalled() override;

private:
    Ref<UI_CaseInfo> info;
};

// A case of equipment has got better.
class PNL_EquipmentCaseLevelUp : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_EquipmentCaseLevelUp>& c);

    // For whoever buys one now: once he has claimed it he hears of its new level, and his things fly to the HUD.
    static Callback<void()> WhenClaimed(const BriefcaseRef& briefcase);

private:
    static void ShowEquipmentLevelUp(const BriefcaseRef& briefcase);
    Task<> RunLevelUpAnimation(BriefcaseRef briefcase); // and then what that means

    Ref<Image> icon;
    Ref<Image> levelIcon;
    Ref<UILocLabelBase> levelText;
    Ref<UILocLabelBase> rarityChanceText;
};

// The odds of each level of a case of equipment, to leaf through.
class Popup_EquipmentCaseLevelInfo : public DunmarrowUIPanel
{
public:
    static void Describe(Class<Popup_EquipmentCaseLevelInfo>& c);

    static void ShowEquipmentLevelInfo(const BriefcaseRef& briefcase, Callback<void()> onDismissed = {});
    void UI_NextLevel();
    void UI_PreviousLevel();

protected:
    void OnTurnOff() override;

private:
    void Refresh();

    BriefcaseRef briefcase;
    int actualLevel = 1;
    int previewLevel = 1;
    Callback<void()> onDismissed; // only after a new level

    Ref<UILocLabelBase> equipmentCaseNameText;
    Ref<Image> icon;
    Ref<Image> rarityLevelIcon;
    Ref<UILocLabelBase> levelText;
    Ref<Label> levelProgressText;
    Ref<Image> levelProgressSlider;
    Ref<SceneObject> levelingTextHeader;
    Ref<SceneObject> maxLevelContent;
    Ref<SceneObject> nextLevelContent; // until then
    Ref<Button> levelPreviewUpBtn;
    Ref<Button> levelPreviewDownBtn;
    std::vector<Ref<UI_CaseChance>> equipmentCaseItemChances; // by rarity
};
