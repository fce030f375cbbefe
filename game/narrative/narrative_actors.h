#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"

#include <map>
#include <string>
#include <vector>

class DialogueNode;

ENUM(ActorMoods, Happy, Sad, Angry, Neutral, Shocked, Sick, Thinking, Smug, Strategy, Serious, Concerned, Confident,
     Worried, Embarrassed, Stern, Confused, Annoyed, Panicked, Disappointed);

// RetainPrevious: where he stands already, or where he stood before he left.
ENUM(ActorStandingPositions, RetainPrevious, LeftSide, CenterSide, RightSide);

ENUM(ActorChangesMade, ChangedMood = 1, ChangedPosition = 2);
FLAGS(ActorChangesMade);

struct ActorDetails
{
    ActorMoods mood = ActorMoods::Neutral;
    ActorStandingPositions standPos = ActorStandingPositions::RightSide;
};

// Who is on the screen during a dialogue, by id, and what its latest line has changed about that.
struct NarrativeActors
{
    void Apply(const DialogueNode& line);

    std::map<std::string, ActorDetails> CurrentActorsInScene;
    std::vector<std::string> NewlyAddedActorsInScene;
    std::vector<std::string> RemovedActorsFromScene;
    std::map<std::string, ActorChangesMade> ModifiedActorsInScene; // who was there before

private:
    void Leave(const DialogueNode& line);
    void Speak(const DialogueNode& line);
    void Enter(const DialogueNode& line);
    void ChangeMood(const std::string& speaker, ActorMoods mood);

    std::map<std::string, ActorDetails> LastKnownActorDetailsInScene; // also of those who have left
};
