/*
 * Decides which answers to a question exist, which can be selected and where the dialogue goes
 * next. HasChoice is where the kinds differ: one wants a text, the other a known item, and
 * CanSelectChoice builds on it. UnorderedSequenceNode keeps a list of what is still to be told:
 * InitialiseNode fills it, ResolveNode takes one choice off and stores it in next, and
 * GetNextNodes follows that.
 */
#include "game/narrative/narrative_choices.h"

#include "engine/scene/settings_assets.h"
#include "game/framework/helpers/collections.h"
#include "game/narrative/narrative_conditions.h"
#include "game/narrative/narrative_databases.h"
#include "game/narrative/story_state.h"

void NarrativeChoice::Describe(Class<NarrativeChoice>& c)
{
    c.Field("itemId", &NarrativeChoice::itemId, idIn<NarrativeItemsDatabase>);
    FIELDS(locHandler, tooltip, conditionalInput, output);
}

DESCRIBE(MultipleChoiceBase)
{
    c.Extends<NarrativeNodeBase>();
    FIELDS(questionDialogueLocHandler, talkingCharacterId, choices, premiumCurrencyCost, selectedChoice);
}

const NarrativeChoice& MultipleChoiceBase::ChoiceOf(SelectedChoice choice) const
{
    // Static, because a reference to it is returned. Its output is empty, so a missing choice
    // can't be selected and leads nowhere.
    static const NarrativeChoice none;
    auto found = choices.find(choice);
    return found == choices.end() ? none : found->second;
}

bool MultipleChoiceBase::CanSelectChoice(SelectedChoice choice) const
{
    const NarrativeChoice& wanted = ChoiceOf(choice);
    // A choice needs to exist, to lead somewhere and to have its condition met; without a
    // condition it is open.
    return HasChoice(choice) && !wanted.output.empty() &&
           (!wanted.conditionalInput || wanted.conditionalInput->GetResult());
}

DESCRIBE(MultipleChoiceNode)
{
    c.Extends<MultipleChoiceBase>();
}

bool MultipleChoiceNode::HasChoice(SelectedChoice choice) const
{
    return !ChoiceOf(choice).locHandler.GetStringToDisplay().empty();
}

DESCRIBE(MultipleChoiceItemNode)
{
    c.Extends<MultipleChoiceBase>();
}

static const NarrativeItem* FindItem(const NarrativeChoice& choice)
{
    return SettingsAssets::Get<NarrativeItemsDatabase>()->GetItemData(choice.itemId);
}

bool MultipleChoiceItemNode::HasChoice(SelectedChoice choice) const
{
    // An item that the database doesn't know makes the choice disappear.
    return FindItem(ChoiceOf(choice));
}

NarrativeLocHandler MultipleChoiceItemNode::GetLocIDForChoice(SelectedChoice choice) const
{
    const NarrativeItem* item = FindItem(ChoiceOf(choice));
    return NarrativeLocHandler(item ? item->itemName : LocID());
}

void MultipleChoiceItemNode::ResolveNode()
{
    const NarrativeItem* item = FindItem(ChoiceOf(selectedChoice));
    if (!item)
        return;
    // Clothing is put on and also added to the items, so a condition on either finds it.
    if (item->itemType == NarrativeItem::ClothingItemType)
        DmNarrativeItemsController::SetCurrentClothingItem(item->itemId);
    DmNarrativeItemsController::AddItem(item->itemId, 1);
}

DESCRIBE(UnorderedSequenceNode)
{
    c.Extends<MultipleChoiceNode>();
    FIELDS(whenFinishedAllSelectionsOutput);
}

bool UnorderedSequenceNode::CanSelectChoice(SelectedChoice choice) const
{
    // The condition is asked again here, as its answer may have changed since InitialiseNode.
    return UvUtils::Contains(choicesRemaining, choice) && MultipleChoiceNode::CanSelectChoice(choice);
}

void UnorderedSequenceNode::InitialiseNode()
{
    choicesRemaining.clear();
    // PremiumChoice takes no part in the sequence. The base version is called by name, because the
    // override looks in choicesRemaining, which has just been emptied. A choice whose condition
    // fails now stays out until the next InitialiseNode.
    for (SelectedChoice choice : {SelectedChoice::Choice01, SelectedChoice::Choice02, SelectedChoice::Choice03})
        if (MultipleChoiceNode::CanSelectChoice(choice))
            choicesRemaining.push_back(choice);
}

void UnorderedSequenceNode::ResolveNode()
{
    // With nothing left, next stays empty, and GetNextNodes goes on to
    // whenFinishedAllSelectionsOutput.
    next = std::nullopt;
    if (choicesRemaining.empty())
        return;
    // Where nobody has selected another one, the first that is left is told.
    next = UvUtils::Contains(choicesRemaining, selectedChoice) ? selectedChoice : choicesRemaining.front();
    // With Choice02 and Choice03 left and selectedChoice still at Choice01, next is Choice02 and
    // Choice03 remains. Taking the last one still sets next, so the dialogue returns here once
    // more and finds the list empty.
    std::erase(choicesRemaining, *next);
}

NarrativeNodes UnorderedSequenceNode::GetNextNodes() const
{
    return next ? ChoiceOf(*next).output : whenFinishedAllSelectionsOutput;
}
