#pragma once

#include "game/family/panels/capo_panel.h"
#include "game/records/capo_events.h"
#include "game/records/card_events.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

class Button;
class EquipmentSlot;
class PriceLabel;
class RarityFlash;
class StarCosts;
class TweenAnimator;
struct CharacterData;

// The dossier: everything about one person, what he carries, and all that makes him stronger. Several panels have this
// class, so that one can be opened from anywhere:
//     PNL_CapoDetails::Show(UIPanelIds::Mansion_CapoDetails, capo, capos);
// Of somebody who isn't in the family it tells how many cards bring him there.
class PNL_CapoDetails : public CapoPanel
{
public:
    static void Describe(Class<PNL_CapoDetails>& c);

    // The player can leaf through the others, in their order; without any there are no arrows. Whoever lies behind the
    // dossier refreshes himself when it closes.
    static PNL_CapoDetails& Show(PanelID id, CapoRef capo, std::vector<CapoRef> others = {});
    static PNL_CapoDetails& Show(PanelID id, const CharacterData& character);

    void Refresh(CapoRef capo) override;
    void ShowItemsFor(CardRewardType kind); // what he could carry

    void UI_NavigateItems(int direction);
    void UI_ShowCapoInfo();
    void UI_ShowInventoryBtn();
    void UI_LevelUpClicked();
    void UI_HealClicked();
    void UI_BailClicked();
    void UI_PickUpClicked();
    void UI_UpgradeStarsClicked();

protected:
    void OnInit() override;
    void OnUpdate() override;
    void OnHidden() override;
    void OnAboveClosed() override;

private:
    bool IsPatient() const; // in hospital nobody gets levels or stars
    void ShowHospital();
    bool IsAtLevelCap() const; // of his stars
    bool HasAllStars() const;
    void RefreshLevelUp();
    void RefreshStarUpgrade();
    void UpdateHealCost();
    void RefreshJail();
    void OnRankUp(const RankUpEvent& event);

    Ref<SceneObject> navigation;
    std::vector<Ref<SceneObject>> hiredObjects; // seen of those who are in the family
    std::vector<Ref<EquipmentSlot>> slots;

    // The next level, with what it brings
    std::vector<Ref<SceneObject>> nextLevelObjs;
    Ref<UILocLabelBase> levelCapTxt; // why there is none
    Ref<Label> levelNowTxt;
    Ref<Label> levelNextTxt;
    Ref<Label> powerGainTxt;
    Ref<Label> healthGainTxt;
    Ref<PriceLabel> upgradeCostText;
    Ref<Button> levelUpButton;
    Ref<Label> powerPopout;
    Ref<Label> healthPopout;
    Ref<TweenAnimator> levelUpTween;
    Ref<TweenAnimator> rankUpTween;
    Ref<RarityFlash> upgradeFlash; // over his portrait, with each level and star

    Ref<SceneObject> healButton;
    Ref<PriceLabel> healCostText;
    Ref<SceneObject> bailButton; // in its place, as long as he sits
    Ref<PriceLabel> bailCostText;
    Ref<SceneObject> bailRefusal; // in place of the button
    Ref<SceneObject> pickUpButton;

    // The next star, or who is still to be won
    Ref<UILocLabelBase> starTitleTxt;
    Ref<UILocLabelBase> starDescriptionTxt;
    Ref<StarCosts> starCosts;
    Ref<SceneObject> cardSource; // where a stranger's cards come from
    Ref<Button> starUpgradeButton;

    std::vector<CapoRef> others;
    bool isHired = false;
    double currentHealCost = 0;
};
