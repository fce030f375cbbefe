#pragma once

#include "game/family/panels/pnl_item_overview.h"

class Animator;
class UI_InventoryItem;

// "Inventory/ItemEquip": one of the player's things in its overview, for a screen that wants to know whether somebody
// takes it.
//     PNL_ItemEquip::Show(thing, {this, &Screen::OnTaken});
class PNL_ItemEquip : public Component
{
public:
    static void Describe(Class<PNL_ItemEquip>& c);

    using OnItemEquipped = Callback<void(const ThingRef&)>;
    static void Show(const ThingRef& item, OnItemEquipped callback); // the panel stays open

    void UI_EquipItem();

private:
    Ref<PNL_ItemOverview> overview;
    OnItemEquipped onItemEquipped;
};

// "Inventory/ItemUpgrade": a thing or somebody of the family, and the level that was just reached. The rarer it is, the
// more it shines.
class PNL_ItemUpgrade : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_ItemUpgrade>& c);

    static void Show(const CardRef& item, int level);
    static void Show(const std::shared_ptr<Capo>& capo);

protected:
    void OnHidden() override;

private:
    static PNL_ItemUpgrade& Open(LocSubstring name, int level, Rarity rarity);

    Ref<UI_InventoryItem> inventoryItem;
    Ref<UILocLabelBase> upgradeDescriptionText;
    Ref<Animator> UpgradeAnimator; // with a trigger a rarity
};
