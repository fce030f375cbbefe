#pragma once

#include "game/narrative/narrative_actors.h"
#include "game/narrative/narrative_graph.h"
#include "game/narrative/narrative_loc_handler.h"

class ConditionalNodeBase;
class NarrativeActorDatabase;

ENUM(SpeakingActorType, Narrator, Unknown, SpecificActor, Player);
ENUM(SpeechBubbleType, TalkBubble, ThoughtBubble, ShoutBubble);

// Content says "Player", "Unknown", or the id of an actor; the narrator needs no word.
struct DialogueSpeaker
{
    SpeakingActorType speakingActorType = SpeakingActorType::Narrator;
    std::string speakingActorId;

    std::string IdIn(const NarrativeActorDatabase& actors) const; // the player's is that of whoever speaks for him
};

template <>
struct ValueTypeFor<DialogueSpeaker> : PlainType<DialogueSpeaker>
{
    std::string Name() const override { return "a speaker"; }
    Json WriteValue(const DialogueSpeaker& value) const override;
    bool ReadValue(DialogueSpeaker& value, const Json& json, ValueReader& reader) const override;
};

// How somebody is from a line on. Who isn't there comes in.
struct ActorChange
{
    static void Describe(Class<ActorChange>& c);

    std::string actorId;
    ActorMoods mood = ActorMoods::Happy;
    ActorStandingPositions pos = ActorStandingPositions::RetainPrevious;
};

// A line.
class DialogueNode : public NarrativeNodeBase
{
public:
    static void Describe(Class<DialogueNode>& c);

    DialogueSpeaker speaker;
    ActorMoods speakerMood = ActorMoods::Happy;
    NarrativeLocHandler dialogueLocHandler;
    SpeechBubbleType speechBubbleType = SpeechBubbleType::TalkBubble;

    // Who leaves before it, and who comes
    bool removesAllActors = false;
    std::vector<std::string> actorsToRemove;
    std::vector<ActorChange> actorsToAddOrModify;
};

class ScreenEffectNode : public NarrativeNodeBase
{
public:
    static void Describe(Class<ScreenEffectNode>& c);

    MEMBER_ENUM(ScreenEffect, FadeToBlack, FadeInScreen); // the second is over with the next node
    ScreenEffect screenEffect = ScreenEffect::FadeToBlack;
    float screenEffectDuration = 0.5f; // seconds
};

// One of the environments' database lies behind all that follows.
class SetBackgroundEnvironmentNode : public NarrativeNodeBase
{
public:
    static void Describe(Class<SetBackgroundEnvironmentNode>& c);

    std::string environmentId;
};

class SetEventFlagNode : public NarrativeNodeBase
{
public:
    static void Describe(Class<SetEventFlagNode>& c);
    void ResolveNode() override;

    bool toggleEventFlagOn = true;
    std::string eventFlagId;
};

class AddOrRemoveItemNode : public NarrativeNodeBase
{
public:
    static void Describe(Class<AddOrRemoveItemNode>& c);
    void ResolveNode() override;

    MEMBER_ENUM(AddOrRemoveItem, Add, Remove);
    std::string itemId;
    AddOrRemoveItem addOrRemove = AddOrRemoveItem::Add;
    int numberOfItemsToModify = 1;
};

// Without a condition it goes on by toNextNode.
class NarrativeBranchNode : public NarrativeNodeBase
{
public:
    static void Describe(Class<NarrativeBranchNode>& c);
    NarrativeNodes GetNextNodes() const override;

    Ref<ConditionalNodeBase> inputResultNode;
    NarrativeNodes connectionWhenFalse;
};
