/*
 * Describes the condition nodes and answers those that ask about the story: its events, items and
 * clothing. Each of these answers first checks its id with IsSet and only then asks the
 * controller. Nothing is stored in the nodes, so every call sees the present state.
 */
#include "game/narrative/narrative_conditions.h"

#include "engine/core/log.h"
#include "game/narrative/narrative_databases.h"
#include "game/narrative/story_state.h"

DESCRIBE(ConditionalNodeBase) {}

DESCRIBE(ConditionalTrueNode)
{
    c.Extends<ConditionalNodeBase>();
}

DESCRIBE(ConditionalFalseNode)
{
    c.Extends<ConditionalNodeBase>();
}

DESCRIBE(ConditionalPairNode)
{
    c.Extends<ConditionalNodeBase>();
    // The inputs are described once here, and the nodes for and, or, equal and not equal build on
    // that.
    FIELDS(input1, input2);
}

DESCRIBE(ConditionalAndNode)
{
    c.Extends<ConditionalPairNode>();
}

DESCRIBE(ConditionalOrNode)
{
    c.Extends<ConditionalPairNode>();
}

DESCRIBE(ConditionalEqualNode)
{
    c.Extends<ConditionalPairNode>();
}

DESCRIBE(ConditionalNotEqualNode)
{
    c.Extends<ConditionalPairNode>();
}

// Stands first in each &&, so an empty id logs an error and makes the answer false without a
// lookup. For an event it reads: eventFlagId has not been set. EventFlagConditionalNode isn't sure
// what event to check for.
static bool IsSet(const std::string& id, std::string_view field, std::string_view node, std::string_view subject)
{
    if (id.empty())
        Log::Error(Format("{0} has not been set. {1} isn't sure what {2} to check for", field, node, subject));
    return !id.empty();
}

DESCRIBE(EventFlagConditionalNode)
{
    c.Extends<ConditionalNodeBase>();
    c.Field("eventFlagId", &EventFlagConditionalNode::eventFlagId, idIn<NarrativeEventsDatabase>);
    FIELDS(eventFlagCheckType);
}

bool EventFlagConditionalNode::GetResult() const
{
    // Comparing two truths covers both check types: for IsEventOff the right side is false, so an
    // event that is off gives false == false, which is true.
    return IsSet(eventFlagId, "eventFlagId", "EventFlagConditionalNode", "event") &&
           DmNarrativeEventController::GetEventStatus(eventFlagId) == (eventFlagCheckType == CheckType::IsEventActive);
}

DESCRIBE(HasItemInInventoryConditionalNode)
{
    c.Extends<ConditionalNodeBase>();
    c.Field("itemId", &HasItemInInventoryConditionalNode::itemId, idIn<NarrativeItemsDatabase>);
    FIELDS(requiredItemsCount);
}

bool HasItemInInventoryConditionalNode::GetResult() const
{
    // The count is a minimum: with 2 required, 3 will do and 1 won't.
    return IsSet(itemId, "itemId", "HasItemInInventoryConditionalNode", "piece of clothing") &&
           DmNarrativeItemsController::GetItemsCount(itemId) >= requiredItemsCount;
}

DESCRIBE(WearingClothingConditionalNode)
{
    c.Extends<ConditionalNodeBase>();
    c.Field("clothingItemId", &WearingClothingConditionalNode::clothingItemId, idIn<NarrativeItemsDatabase>);
    FIELDS(clothingCheckType);
}

bool WearingClothingConditionalNode::GetResult() const
{
    // Works as for events: wearing something else gives false, which matches IsNotWearingClothing
    // and so answers true.
    return IsSet(clothingItemId, "clothingItemId", "WearingClothingConditionalNode", "piece of clothing") &&
           (DmNarrativeItemsController::GetCurrentClothingItem() == clothingItemId) ==
               (clothingCheckType == CheckType::IsWearingClothing);
}
