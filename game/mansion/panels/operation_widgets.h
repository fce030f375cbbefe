#pragma once

#include "engine/core/callback.h"
#include "engine/scene/component.h"
#include "game/mansion/mansion_operation.h"

class Image;
class Label;
class UI_IconElement;
class UI_InventoryItem;
class UILocLabelTextMesh;

// A reward of an operation: what it is, in the dress of its own rarity, and how much.
class UI_MansionOperationReward : public Component
{
public:
    static void Describe(Class<UI_MansionOperationReward>& c);

    void Refresh(const RewardObject& reward);

private:
    Ref<UI_IconElement> icon;
    Ref<UILocLabelTextMesh> nameText;
    Ref<Label> quantityText;
};

// As many of them as there are rewards.
class OperationRewardRow : public Component
{
public:
    static void Describe(Class<OperationRewardRow>& c);

    void Refresh(const std::vector<RewardObject>& rewards);

private:
    std::vector<Ref<UI_MansionOperationReward>> rewardItems; // the first one is the template of the others
};

// A place of a quest: what it asks for, and who or what has been chosen for it.
class UI_MansionOperationRequirementEntry : public Component
{
public:
    static void Describe(Class<UI_MansionOperationRequirementEntry>& c);

    void RefreshRequirement(const OperationRequirement& place, Callback<void()> onSelected, Callback<void()> onCleared);
    void AssignItem(const CardRef& item, bool canBeCleared); // null: the place is empty
    void SetHighlighted(bool isHighlighted);

    void UI_Select() { onSelect(); }
    void UI_Clear() { onClear(); }

private:
    Ref<SceneObject> highlight;
    Ref<Image> frame; // in the colour of the rarity
    Ref<UILocLabelTextMesh> rarityText;
    Ref<Image> kindIcon;
    Ref<UILocLabelTextMesh> levelText;
    Ref<UI_InventoryItem> assignedItem;
    Ref<SceneObject> clearButtonContent;

    Callback<void()> onSelect;
    Callback<void()> onClear;
};
