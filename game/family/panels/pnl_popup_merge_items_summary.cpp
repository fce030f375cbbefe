/*
 * Upgrades the player's things of one kind as far as his cards allow and then presents the
 * results. UpgradeAll does all the spending before the panel opens; what follows only replays it
 * from the remembered levels, so closing early changes no result. ShowItems takes a row from the
 * pool for each thing, and the row runs its bar and its level count as separate tasks. The claim
 * button returns after the last row.
 */
#include "game/family/panels/pnl_popup_merge_items_summary.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(UI_InventoryItemMergeResult)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Inventory");
    FIELDS(card, fillBar, previousLevelTxt, newLevelTxt, upgradedTween, newLevelNeutralColour, newLevelUpgradedColour,
           fillBarTimer, waitTimerBeforeChangeLevel, upgradeLevelStepTimer);
}

// Whatever it was counting before ends here; hidden it stops, too.
void UI_InventoryItemMergeResult::Show(const ThingRef& thing, int previousLevel)
{
    StopTasks();
    const int cards = thing->PlayersHolding().cards.value_or(0);
    // Cards and need are read after the upgrade, so the bar shows what is left towards the level
    // after it.
    const int needed = Belongings::CardsForNextLevel(*thing);
    card->Refresh({.cardDetails = thing,
                   .quantity = cards,
                   .requiredCardsToUpgrade = needed,
                   .ownerCapo = Belongings::CarrierOf(*thing)})
        .Forget();
    // At the top level the need is 0, and the division must not happen.
    if (needed > 0)
        Run(FillBar(float(cards) / float(needed)));
    Run(CountLevels(previousLevel, Belongings::LevelOf(*thing)));
}

Task<> UI_InventoryItemMergeResult::FillBar(float target)
{
    // With a target of 0.5 and 0.35 seconds the bar stands at 0.25 after 0.175 seconds. A timer of
    // 0 skips the loop and with it the division.
    for (float passed = 0; passed < fillBarTimer; passed += Time::Delta())
    {
        fillBar->SetFill(target * passed / fillBarTimer);
        co_await NextFrame();
    }
}

Task<> UI_InventoryItemMergeResult::CountLevels(int previousLevel, int level)
{
    previousLevelTxt->SetText(ToText(previousLevel));
    newLevelTxt->SetText(ToText(previousLevel));
    // A row from the pool may still have the upgraded colour of its last use.
    newLevelTxt->color = newLevelNeutralColour;
    co_await Delay(waitTimerBeforeChangeLevel);
    GetObject().FindInParents<ScrollView>()->ScrollTo(*Rect::Of(GetObject())); // the player looks at what counts up
    // From level 3 to 5 it shows 4 after one step and 5 after two.
    for (int shown = previousLevel + 1; shown <= level; ++shown)
    {
        co_await Delay(upgradeLevelStepTimer);
        newLevelTxt->SetText(ToText(shown));
    }
    newLevelTxt->color = newLevelUpgradedColour;
    upgradedTween->Play();
    card->SetLevel(level);
}

DESCRIBE(PNL_Popup_MergeItemsSummary)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Inventory");
    FIELDS(itemTemplate, itemParent, claimBtnHierarchy, timeDelayBetweenElementsShowing);
}

void PNL_Popup_MergeItemsSummary::OnInit()
{
    pool = SceneObjectRecycler(itemTemplate, *itemParent);
}

bool PNL_Popup_MergeItemsSummary::UpgradeAll(CardRewardType kind, const AnyValue& sender)
{
    std::vector<MergedItem> items;
    // The old level has to be read before the upgrade in the same condition changes it. Only
    // things that were really upgraded are kept.
    for (const ThingRef& thing : Belongings::All(kind))
        if (const int previousLevel = Belongings::LevelOf(*thing); Belongings::UpgradeWithCards(*thing, sender))
            items.push_back({thing, previousLevel});
    if (items.empty())
        return false;
    auto& panel = dynamic_cast<PNL_Popup_MergeItemsSummary&>(GetPanelService().Show(UIPanelIds::ItemsMergeSummary));
    // An earlier presentation that is still running would go on adding rows after the pool has
    // been emptied.
    panel.StopTasks();
    panel.pool.ReleaseAll();
    // Rows scroll this view to themselves while they count, so a new run has to put it back.
    panel.GetObject().FindInChildren<ScrollView>()->SetNormalizedPosition({0, 1});
    panel.Run(panel.ShowItems(std::move(items)));
    return true;
}

// Takes the list by value, because the task outlives UpgradeAll and needs its own copy across the
// waits.
Task<> PNL_Popup_MergeItemsSummary::ShowItems(std::vector<MergedItem> items)
{
    claimBtnHierarchy->SetActive(false);
    for (const MergedItem& item : items)
    {
        pool.GetNew()->Need<UI_InventoryItemMergeResult>().Show(item.thing, item.previousLevel);
        co_await Delay(timeDelayBetweenElementsShowing);
    }
    claimBtnHierarchy->SetActive(true);
}

void PNL_Popup_MergeItemsSummary::OnHidden()
{
    pool.ReleaseAll();
}
