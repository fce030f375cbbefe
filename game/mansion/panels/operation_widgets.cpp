/*
 * Fills the small parts of an operation's screen: its rewards and the places of its quest. These
 * widgets decide nothing about the quest; the caller hands them what to show and what to call on a
 * tap. RefreshRequirement puts a place back to empty and not highlighted, so AssignItem and
 * SetHighlighted have to come after it.
 */
#include "game/mansion/panels/operation_widgets.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/things/belongings.h"
#include "game/framework/helpers/scene_utils.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/ui_constant_settings.h"
#include "game/ui/widgets/ui_icon_element.h"

// Rewards

DESCRIBE(UI_MansionOperationReward)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(icon, nameText, quantityText);
}

void UI_MansionOperationReward::Refresh(const RewardObject& reward)
{
    icon->SetIconDirectly(reward.CardDetails->IconAddress(), reward.CardDetails->CardRarity());
    nameText->Set(NameOf(*reward.CardDetails));
    // A quantity of 0 or less leaves the text blank; 250 reads "+250".
    quantityText->SetText(reward.Quantity > 0 ? Format("+{0}", reward.Quantity) : "");
}

DESCRIBE(OperationRewardRow)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(rewardItems);
}

void OperationRewardRow::Refresh(const std::vector<RewardObject>& rewards)
{
    // The group gets its size first, because the loop uses the index of the reward for the item
    // too.
    UvUtils::SetInstanceGroupToCount(rewardItems, int(rewards.size()));
    for (size_t i = 0; i < rewards.size(); ++i)
        rewardItems[i]->Refresh(rewards[i]);
}

// Places

DESCRIBE(UI_MansionOperationRequirementEntry)
{
    using T = UI_MansionOperationRequirementEntry;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(highlight, frame, rarityText, kindIcon, levelText, assignedItem, clearButtonContent);
    c.Operation("UI_Select", &T::UI_Select);
    c.Operation("UI_Clear", &T::UI_Clear);
}

static std::string IconOfPlace(const OperationRequirement& place)
{
    if (place.kind == CardRewardType::Weapon)
        return "icon_gun";
    if (place.kind == CardRewardType::Perk)
        return "icon_perk";
    // None means that any class will do. It is dealt with before the value serves as an index, so
    // it needs no entry among the attributes.
    return place.capoStats == Capo::Stats::None ? "icon_capos"
                                                : Constants().attributes.at(size_t(place.capoStats)).icon;
}

void UI_MansionOperationRequirementEntry::RefreshRequirement(const OperationRequirement& place,
                                                             Callback<void()> onSelected, Callback<void()> onCleared)
{
    // UI_Select and UI_Clear call these without a check, so a place has to be refreshed before it
    // can be tapped.
    onSelect = std::move(onSelected);
    onClear = std::move(onCleared);
    const UI_ConstantSettings::RarityConstants& look = Constants().rarities.at(size_t(place.Rarity));
    frame->color = look.selectionBorderColor;
    rarityText->Set(look.locId);
    rarityText->GetLabel().color = look.selectionBorderColor;
    kindIcon->SetPicture(IconOfPlace(place));
    // A demand for level 1 is not shown; from level 2 on it is.
    levelText->GetObject().SetActive(place.Level > 1);
    levelText->Set({"Level_TD4pbY", {ToText(place.Level)}});
    // Entries are used again for other quests, and would otherwise keep the highlight and the card
    // of the last one.
    SetHighlighted(false);
    AssignItem(nullptr, false);
}

static int LevelOf(const ICardDetails& card)
{
    const auto* capo = dynamic_cast<const Capo*>(&card);
    // The cast to a pointer gives null for what is no capo, but the cast to a reference throws
    // when the card is no CraftableObject either.
    return capo ? capo->Level : Belongings::LevelOf(dynamic_cast<const CraftableObject&>(card));
}

void UI_MansionOperationRequirementEntry::AssignItem(const CardRef& item, bool canBeCleared)
{
    assignedItem->GetObject().SetActive(item != nullptr);
    // The staff of a running quest are shown too, but without the button that clears them.
    clearButtonContent->SetActive(item && canBeCleared);
    if (item)
        assignedItem->Refresh(item, LevelOf(*item), 0, false).Forget();
}

void UI_MansionOperationRequirementEntry::SetHighlighted(bool isHighlighted)
{
    highlight->SetActive(isHighlighted);
}
