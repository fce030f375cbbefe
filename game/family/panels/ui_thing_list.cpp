/*
 * Keeps a list of cards and the HUD beside it in step. Show sets the kind and the buyer, which the
 * later methods read. Refresh builds the cards anew and clicks one of them, so that a choice made
 * here goes the same way as a tap, through OnItemSelected into the HUD. Changes come back by the
 * HUD's signals, which OnCreate connects, and from the overview panel once it closes.
 */
#include "game/family/panels/ui_thing_list.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/family/cards/item_select.h"
#include "game/family/cards/ui_inventory_item_hud.h"
#include "game/family/panels/pnl_item_overview.h"
#include "game/family/panels/pnl_popup_merge_items_summary.h"
#include "game/family/things/weapon_service.h"
#include "game/ui/texts/ui_loc_label_base.h"

#include <limits>

DESCRIBE(UI_ThingList)
{
    using T = UI_ThingList;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Inventory");
    FIELDS(itemSelect, itemHud, allTaken, noneButton, noneText, upgradeAllButton, upgradeAllNotifier);
    c.Operation("UI_NoneClicked", &T::UI_NoneClicked);
    c.Operation("UI_ShowOverview", &T::UI_ShowOverview);
    c.Operation("UI_UpgradeAllClicked", &T::UI_UpgradeAllClicked);
}

void UI_ThingList::OnCreate()
{
    itemHud->changed.Add(this, &UI_ThingList::OnItemChanged);
    itemHud->lacksCards.Add(this, &UI_ThingList::UI_ShowOverview);
}

void UI_ThingList::Show(CardRewardType newKind, const std::shared_ptr<Capo>& newBuyer)
{
    kind = newKind;
    buyer = newBuyer;
    itemHud->ShowNoItemSelectedOverlay();
    Refresh();
    // To the top first: ScrollToChosen leaves the list where it is when nothing is chosen.
    GetObject().FindInChildren<ScrollView>()->SetNormalizedPosition({0, 1});
    ScrollToChosen();
}

void UI_ThingList::ScrollToChosen() const
{
    // Refresh makes new cards, so the card is looked up by its thing and not kept.
    if (const UI_InventoryItem* card = itemHud->Thing() ? itemSelect->FindCard(*itemHud->Thing()) : nullptr)
        GetObject().FindInChildren<ScrollView>()->ScrollTo(*Rect::Of(card->GetObject()));
}

// What was chosen stays chosen.
void UI_ThingList::Refresh()
{
    const ThingRef shown = itemHud->Thing();
    itemSelect->ShowThings(kind, !buyer, {this, &UI_ThingList::OnItemSelected});
    UI_InventoryItem* card = shown ? itemSelect->FindCard(*shown) : nullptr;
    if (!card)
        card = FindFirstChoice();
    // Only with a buyer can cards be there and none be picked: FindFirstChoice gives null when it
    // finds no free one.
    allTaken->SetActive(!card && !itemSelect->Cards().empty());
    if (card)
        card->UI_ItemClicked();

    // UI_NoneClicked dereferences the buyer, so its button mustn't show without one.
    noneButton->SetActive(buyer != nullptr);
    noneButton->SetSiblingIndex(std::numeric_limits<int>::max());
    // A capo without a weapon gets the default one from ValidateWeapon, so for weapons this card
    // bears its name.
    noneText->Set(kind == CardRewardType::Weapon ? WeaponService::Default()->NameLocId() : "Thing_Nothing");
    RefreshUpgradeAll();
}

// What he carries, or else the strongest that nobody does: a thing is only taken from others by a tap on it.
UI_InventoryItem* UI_ThingList::FindFirstChoice() const
{
    const auto& cards = itemSelect->Cards();
    if (!buyer)
        return cards.empty() ? nullptr : cards.front().Get();
    const ThingRef his = Belongings::CarriedBy(*buyer, kind);
    if (UI_InventoryItem* card = his ? itemSelect->FindCard(*his) : nullptr)
        return card;
    UI_InventoryItem* best = nullptr;
    // Below zero, so that a thing of power 0 can still win.
    double strength = -1;
    // Of free things with power 5, 8 and 8 the second is chosen. The cast throws on a card whose
    // details are no CraftableObject.
    for (const Ref<UI_InventoryItem>& card : cards) // those of equal strength by their order
        if (const auto& thing = dynamic_cast<const CraftableObject&>(*card->GetCardDetails());
            !Belongings::CarrierOf(thing) && Belongings::PowerOf(thing) > strength)
        {
            strength = Belongings::PowerOf(thing);
            best = card.Get();
        }
    return best;
}

SceneObject* UI_ThingList::FirstCard() const
{
    return itemSelect->Cards().empty() ? nullptr : &itemSelect->Cards().front()->GetObject();
}

void UI_ThingList::OnItemSelected(const ThingRef& thing)
{
    allTaken->SetActive(false);
    itemHud->Show(thing, buyer);
}

void UI_ThingList::OnItemChanged()
{
    // No card is clicked here, so the choice stays. An upgrade can change how many things are
    // ready for another, hence the new count.
    itemSelect->RefreshCards();
    RefreshUpgradeAll();
}

void UI_ThingList::UI_NoneClicked()
{
    Belongings::Unequip(*buyer, kind);
    Refresh();
}

// There a level can be bought without cards. He can leaf through whatever he owns, as it lies here.
void UI_ThingList::UI_ShowOverview()
{
    std::vector<ThingRef> owned;
    for (const Ref<UI_InventoryItem>& card : itemSelect->Cards())
        if (auto thing = std::dynamic_pointer_cast<const CraftableObject>(card->GetCardDetails());
            Belongings::IsOwned(*thing))
            owned.push_back(std::move(thing));
    Run(FollowOverview(PNL_ItemOverview::Show(UIPanelIds::ItemOverview, itemHud->Thing(), std::move(owned))));
}

// He may have bought levels there. What he has looked at last is chosen.
Task<> UI_ThingList::FollowOverview(PNL_ItemOverview& overview)
{
    co_await overview.WaitClosed();
    // Into the HUD before Refresh, which reads the choice from there and looks for its card.
    itemHud->Show(overview.Thing(), buyer);
    Refresh();
    ScrollToChosen();
}

// All at once

void UI_ThingList::RefreshUpgradeAll()
{
    // Counted over all belongings of the kind and not over the cards, as a buyer may see fewer of
    // them.
    const auto things = Belongings::All(kind);
    const auto better = std::ranges::count_if(things, [](const ThingRef& thing) { return thing->CanLevelUp(); });
    upgradeAllButton->SetActive(better > 0);
    upgradeAllNotifier->SetText(ToText(better));
}

void UI_ThingList::UI_UpgradeAllClicked()
{
    if (!PNL_Popup_MergeItemsSummary::UpgradeAll(kind, this))
        return;
    Refresh(); // in another order
    ScrollToChosen();
}
