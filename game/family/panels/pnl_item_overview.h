#pragma once

#include "game/family/things/belongings.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/panels/ui_panel_ids.h"

class Button;
class Image;
class PriceLabel;
class RarityFlash;
class TweenAnimator;
class UI_ItemAttribute;
class UI_ThingCards;
class UILocLabelBase;

// One thing large, with what it does. In "Inventory/ItemOverview" its next level can be bought, with components for a
// weapon and coffee for anything else; "Popups/NewItem" shows whatever card somebody has just got:
//     co_await PNL_ItemOverview::Show(UIPanelIds::NewItem, card).WaitClosed();
class PNL_ItemOverview : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_ItemOverview>& c);

    // The player can leaf through the others, in their order; without any there are no arrows.
    static PNL_ItemOverview& Show(PanelID id, CardRef card, std::vector<ThingRef> others = {});
    const ThingRef& Thing() const { return thing; } // null: the card is of something else

    bool CanAffordLevelUp() const;
    bool IsNotMaxLevel() const;
    void UI_OnLevelUpClicked();
    void UI_NavigateItems(int direction);

protected:
    void OnAboveClosed() override;
    void OnHidden() override;
    void OnUpdate() override;

private:
    void Refresh(CardRef newCard);
    void Refresh();
    void RefreshLevel();
    void RefreshAttribute(int level, int next);

    Ref<Image> panelRarityBackgroundImage;
    Ref<Image> itemIcon;
    Ref<UILocLabelBase> nameText;
    Ref<UILocLabelBase> rarityText;
    Ref<Image> capoDividerImage;
    Ref<Image> capoDividerGlowImage;
    Ref<UILocLabelBase> descriptionText;
    Ref<UI_ItemAttribute> power;         // of weapons
    Ref<UI_ItemAttribute> perkAttribute; // of some perks
    Ref<SceneObject> levelContent;       // a new thing has none
    Ref<UILocLabelBase> levelText;
    Ref<Button> levelUpButton;
    std::vector<Ref<SceneObject>> forSaleContents; // of the button
    Ref<UILocLabelBase> refusalText;               // in their place
    Ref<Image> currencyIcon;
    Ref<PriceLabel> levelUpCostText;
    Ref<TweenAnimator> levelUpTween;
    Ref<RarityFlash> upgradeFlash; // over the picture, with each level
    Ref<UI_ThingCards> cards;      // which bring the next level for nothing
    Ref<SceneObject> navigation;

    CardRef card;
    ThingRef thing;
    std::vector<ThingRef> others;
    int levelForSale = 0; // what the button promises; 0 until it has been shown
};
