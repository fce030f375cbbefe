#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"

class CapoSettings;
class Image;
class Label;
class UI_LoyaltyPip;
class UI_RankStar;
class UI_SkillInfo;
class UILocLabelBase;
struct Capo;

// Somebody's picture on the card of his rarity, with his level, class, stars and loyalty.
class CapoPortrait : public Component
{
public:
    static void Describe(Class<CapoPortrait>& c);

    void Show(const Capo& capo);

private:
    Ref<Image> card;
    Ref<Image> face;
    Ref<Label> levelTxt;
    Ref<Label> maxLevelTxt; // with the stars that he has
    Ref<Image> primaryStatIcon;
    Ref<UILocLabelBase> rarityTxt; // and his class
    Ref<UILocLabelBase> rankTxt;
    std::vector<Ref<UI_RankStar>> stars;
    Ref<SceneObject> loyalty; // seen once it isn't what everybody begins with
    std::vector<Ref<UI_LoyaltyPip>> loyaltyPips;
};

// What the panels of one person have in common: who he is, how strong and how well, and what he is good at.
class CapoPanel : public DunmarrowUIPanel
{
public:
    static void Describe(Class<CapoPanel>& c);

    using CapoRef = std::shared_ptr<Capo>;
    virtual void Refresh(CapoRef capo);
    const CapoRef& CurrentCapo() const { return currentCapo; }

protected:
    void OnUpdate() override;
    void OnHidden() override;
    static const CapoSettings& Settings();
    static double MaxHealth(Capo& capo, int levelsAhead = 0); // with all that he carries

private:
    void RefreshHealth();

    Ref<UILocLabelBase> nameTxt;
    Ref<CapoPortrait> portrait;
    Ref<Label> powerTxt;
    Ref<Label> incomeTxt; // how many times as much a business earns with him
    Ref<Label> healthTxt;
    Ref<Image> healthSlider;
    Ref<UILocLabelBase> healthTimeRemaining;
    std::vector<Ref<UI_SkillInfo>> skills;

    CapoRef currentCapo;
    double maxHealth = 0;
};
