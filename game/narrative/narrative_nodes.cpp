/*
 * Ties the kinds of story nodes to the fields of their content, and gives some of them an effect.
 * Nodes that change flags or items do so in ResolveNode, and a branch chooses its successors in
 * GetNextNodes; lines, screen effects and backgrounds are only described here.
 */
#include "game/narrative/narrative_nodes.h"

#include "game/narrative/narrative_conditions.h"
#include "game/narrative/narrative_databases.h"
#include "game/narrative/story_state.h"

Json ValueTypeFor<DialogueSpeaker>::WriteValue(const DialogueSpeaker& value) const
{
    // Mirrors ReadValue: a speaker with the id "anna" is written as "anna", one of type Player
    // without an id as "Player".
    return value.speakingActorId.empty() ? ToText(value.speakingActorType) : value.speakingActorId;
}

bool ValueTypeFor<DialogueSpeaker>::ReadValue(DialogueSpeaker& value, const Json& json, ValueReader& reader) const
{
    const auto type = EnumFromText<SpeakingActorType>(json.AsText());
    // A word that names no type is taken for an actor's id: "Player" sets the type and leaves the
    // id empty, while "anna" gives SpecificActor, and the id is read below. An actor's id must
    // therefore differ from the names of the types.
    value = {type.value_or(SpeakingActorType::SpecificActor)};
    return type || idIn<NarrativeActorDatabase>.ReadValue(value.speakingActorId, json, reader);
}

std::string DialogueSpeaker::IdIn(const NarrativeActorDatabase& actors) const
{
    return speakingActorType == SpeakingActorType::Player ? actors.PlayerId() : speakingActorId;
}

void ActorChange::Describe(Class<ActorChange>& c)
{
    c.Field("actorId", &ActorChange::actorId, idIn<NarrativeActorDatabase>);
    FIELDS(mood, pos);
}

DESCRIBE(DialogueNode)
{
    c.Extends<NarrativeNodeBase>();
    FIELDS(speaker, speechBubbleType);
    c.Field("mood", &DialogueNode::speakerMood);
    c.Field("text", &DialogueNode::dialogueLocHandler);
    c.Field("allLeave", &DialogueNode::removesAllActors);
    c.Field("leave", &DialogueNode::actorsToRemove);
    c.Field("come", &DialogueNode::actorsToAddOrModify);
}

DESCRIBE(ScreenEffectNode)
{
    c.Extends<NarrativeNodeBase>();
    FIELDS(screenEffect, screenEffectDuration);
}

DESCRIBE(SetBackgroundEnvironmentNode)
{
    c.Extends<NarrativeNodeBase>();
    c.Field("environmentId", &SetBackgroundEnvironmentNode::environmentId, idIn<NarrativeEnvironmentsDatabase>);
}

DESCRIBE(SetEventFlagNode)
{
    c.Extends<NarrativeNodeBase>();
    c.Field("eventFlagId", &SetEventFlagNode::eventFlagId, idIn<NarrativeEventsDatabase>);
    FIELDS(toggleEventFlagOn);
}

void SetEventFlagNode::ResolveNode()
{
    if (!eventFlagId.empty())
        DmNarrativeEventController::SetEventStatus(eventFlagId, toggleEventFlagOn);
}

DESCRIBE(AddOrRemoveItemNode)
{
    c.Extends<NarrativeNodeBase>();
    c.Field("itemId", &AddOrRemoveItemNode::itemId, idIn<NarrativeItemsDatabase>);
    FIELDS(addOrRemove, numberOfItemsToModify);
}

void AddOrRemoveItemNode::ResolveNode()
{
    if (addOrRemove == AddOrRemoveItem::Add)
        DmNarrativeItemsController::AddItem(itemId, numberOfItemsToModify);
    else
        DmNarrativeItemsController::RemoveItem(itemId, numberOfItemsToModify);
}

DESCRIBE(NarrativeBranchNode)
{
    c.Extends<NarrativeNodeBase>();
    FIELDS(inputResultNode, connectionWhenFalse);
}

NarrativeNodes NarrativeBranchNode::GetNextNodes() const
{
    // The || binds tighter than the ?, so a missing condition and a true one both lead to
    // toNextNode.
    return !inputResultNode || inputResultNode->GetResult() ? toNextNode : connectionWhenFalse;
}
