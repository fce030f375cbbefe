#pragma once

#include "engine/scene/component.h"
#include "game/family/things/belongings.h"

class ItemSelect;
class Label;
class PNL_ItemOverview;
class UI_InventoryItem;
class UI_InventoryItemHud;
class UILocLabelBase;

// The player's things of one kind as cards, the chosen one large beside them, and a button that upgrades them all. For
// somebody who looks for a thing there are only those that he can have, and a card for nothing.
class UI_ThingList : public Component
{
public:
    static void Describe(Class<UI_ThingList>& c);

    void Show(CardRewardType newKind, const std::shared_ptr<Capo>& newBuyer = {}); // from its beginning
    void Refresh();
    SceneObject* FirstCard() const; // null: there are none

    void UI_NoneClicked();
    void UI_ShowOverview();
    void UI_UpgradeAllClicked();

protected:
    void OnCreate() override;

private:
    UI_InventoryItem* FindFirstChoice() const;
    void ScrollToChosen() const;
    void OnItemSelected(const ThingRef& thing);
    void OnItemChanged();
    Task<> FollowOverview(PNL_ItemOverview& overview);
    void RefreshUpgradeAll();

    Ref<ItemSelect> itemSelect;
    Ref<UI_InventoryItemHud> itemHud;
    Ref<SceneObject> allTaken; // stands where nothing is chosen
    Ref<SceneObject> noneButton;
    Ref<UILocLabelBase> noneText;
    Ref<SceneObject> upgradeAllButton;
    Ref<Label> upgradeAllNotifier;

    CardRewardType kind = CardRewardType::Weapon;
    std::shared_ptr<Capo> buyer;
};
