#pragma once

#include "game/family/cards/ui_inventory_item.h"
#include "game/family/things/belongings.h"
#include "game/framework/helpers/scene_object_recycler.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

// A card, and below it the level that its thing had, which runs up to the one that it has. Then that stands in the
// corner of the card, too.
class UI_InventoryItemMergeResult : public Component
{
public:
    static void Describe(Class<UI_InventoryItemMergeResult>& c);

    void Show(const ThingRef& thing, int previousLevel);

private:
    Task<> FillBar(float target);
    Task<> CountLevels(int previousLevel, int level);

    Ref<UI_InventoryItem> card;
    Ref<Image> fillBar;
    Ref<Label> previousLevelTxt;
    Ref<Label> newLevelTxt;
    Ref<TweenAnimator> upgradedTween;
    glm::vec4 newLevelNeutralColour{1};
    glm::vec4 newLevelUpgradedColour{1};
    float fillBarTimer = 0.35f; // seconds
    float waitTimerBeforeChangeLevel = 0.5f;
    float upgradeLevelStepTimer = 0.15f;
};

// "Inventory/ItemsMergeSummary": everything that "Upgrade all" has made better, one card after the other.
class PNL_Popup_MergeItemsSummary : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_Popup_MergeItemsSummary>& c);

    // Spends the cards of all the player's things of a kind. Without any to spend nothing happens.
    static bool UpgradeAll(CardRewardType kind, const AnyValue& sender);

protected:
    void OnInit() override;
    void OnHidden() override;

private:
    struct MergedItem
    {
        ThingRef thing;
        int previousLevel = 0;
    };
    Task<> ShowItems(std::vector<MergedItem> items);

    Ref<SceneObject> itemTemplate;
    Ref<SceneObject> itemParent;
    Ref<SceneObject> claimBtnHierarchy; // there once all cards are
    float timeDelayBetweenElementsShowing = 0.2f;

    SceneObjectRecycler pool;
};
