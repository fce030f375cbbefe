/*
 * Opens two panels around a single card. One is an item overview with a component on it that
 * passes the shown thing to the caller's callback when the player equips it. The other announces a
 * level just reached: both Show overloads let Open set text and animation, then fill in the card.
 */
#include "game/family/panels/pnl_item_equip.h"

#include "engine/core/value_types.h"
#include "engine/scene/animator.h"
#include "engine/sound/sound.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/rewards/reward_cards.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"

DESCRIBE(PNL_ItemEquip)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Inventory");
    FIELDS(overview);
    c.Operation("UI_EquipItem", &PNL_ItemEquip::UI_EquipItem);
}

void PNL_ItemEquip::Show(const ThingRef& item, OnItemEquipped callback)
{
    SceneObject& panel = PNL_ItemOverview::Show(UIPanelIds::ItemEquip, item).GetObject();
    // Replaces the callback of an earlier Show, so a reused panel reports only to the latest
    // caller.
    panel.Need<PNL_ItemEquip>().onItemEquipped = std::move(callback);
}

void PNL_ItemEquip::UI_EquipItem()
{
    // The callback is kept after the call, so a second press while the panel is open reports
    // again.
    if (onItemEquipped)
        onItemEquipped(overview->Thing());
}

DESCRIBE(PNL_ItemUpgrade)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Inventory");
    FIELDS(inventoryItem, upgradeDescriptionText, UpgradeAnimator);
}

PNL_ItemUpgrade& PNL_ItemUpgrade::Open(LocSubstring name, int level, Rarity rarity)
{
    // A cast to a reference throws if the panel under this id has another type, so the lines below
    // can rely on it.
    auto& panel = dynamic_cast<PNL_ItemUpgrade&>(GetPanelService().Show(UIPanelIds::ItemUpgrade));
    panel.upgradeDescriptionText->Set({"Mission_Upgrade", {std::move(name), ToText(level)}});
    panel.UpgradeAnimator->SetTrigger(ToText(rarity));
    return panel;
}

void PNL_ItemUpgrade::Show(const CardRef& item, int level)
{
    Open(item->NameLocId(), level, item->CardRarity())
        .inventoryItem->Refresh({.cardDetails = item, .level = level, .requiredCardsToUpgrade = 0})
        .Forget();
}

void PNL_ItemUpgrade::Show(const std::shared_ptr<Capo>& capo)
{
    // The level is read from the capo himself, so he must have been raised before this call; for a
    // thing the caller passes it in.
    Open(NameOf(*capo), capo->Level, capo->CardRarity()).inventoryItem->Refresh(capo).Forget();
}

void PNL_ItemUpgrade::OnHidden()
{
    static constexpr float fade = 3; // seconds
    Sound::Stop("PNL_PnlClaimRewardLoop", fade);
}
