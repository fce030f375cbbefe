#pragma once

#include "game/records/item_kinds.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

#include <glm/vec4.hpp>

class Button;
class Image;
class Label;
class UILocLabelBase;
class UI_InventoryItem;
class UI_RankStar;
class UI_SkillInfo;
struct Capo;

// What somebody costs in cards and tokens, beside what the player has of them.
class StarCosts : public Component
{
public:
    static void Describe(Class<StarCosts>& c);

    void ShowNextStar(const Capo& capo);
    void ShowHiring(const Capo& capo); // cards alone bring him into the family

private:
    void Show(Rarity rarity, Image& bar, Label& text, int owned, int required);

    Ref<Image> cardIcon;
    Ref<Image> cardsBar;
    Ref<Label> cardsTxt;
    Ref<SceneObject> tokensObj;
    Ref<Image> tokenIcon;
    Ref<Image> tokensBar;
    Ref<Label> tokensTxt;
    glm::vec4 enoughColour{1}; // of a bar that is full
};

// "Popups/CapoRankUp": what somebody's next star costs, and what he will be better at.
class PNL_PopupCapoRankUp : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_PopupCapoRankUp>& c);

    static void Show(const std::shared_ptr<Capo>& capo); // nothing happens when he has them all

    void UI_Upgrade();
    void UI_EndMoment();

protected:
    void OnShowCalled() override;
    void OnUpdate() override;

private:
    void Refresh();
    void ShowMoment(); // with his new star

    std::vector<Ref<UI_RankStar>> beforeStars;
    std::vector<Ref<UI_RankStar>> afterStars;
    std::vector<Ref<UI_SkillInfo>> skillInfos;
    Ref<StarCosts> costs;
    Ref<Button> upgradeBtn;
    Ref<SceneObject> moment; // takes all taps once he has decided
    Ref<UI_InventoryItem> momentCard;
    std::vector<Ref<UI_RankStar>> momentStars;
    Ref<UILocLabelBase> momentText;
    double momentBegan = 0;

    std::shared_ptr<Capo> currentCapo;
};
