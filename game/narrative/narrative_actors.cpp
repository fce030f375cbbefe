/*
 * Keeps track of who stands in a dialogue scene, and lists what each line changes about it. Apply
 * empties the three lists of changes, lets people leave, then handles the speaker, then those who
 * enter or change. At the end it notes how everybody present looks, so that somebody who leaves
 * can later come back the same. The lists hold for one line, so they have to be read before the
 * next Apply.
 */
#include "game/narrative/narrative_actors.h"

#include "engine/scene/settings_assets.h"
#include "game/narrative/narrative_databases.h"
#include "game/narrative/narrative_nodes.h"

void NarrativeActors::Apply(const DialogueNode& line)
{
    NewlyAddedActorsInScene.clear();
    RemovedActorsFromScene.clear();
    ModifiedActorsInScene.clear();
    // Leaving comes first, so one line can clear the scene and fill it again; whoever it removes
    // and adds is then in both lists. Enter comes last, so its mood wins over that of the speaker.
    Leave(line);
    Speak(line);
    Enter(line);
    for (const auto& [id, details] : CurrentActorsInScene)
        LastKnownActorDetailsInScene[id] = details;
}

void NarrativeActors::Leave(const DialogueNode& line)
{
    // The ids are gathered before anything is erased, because erasing from the map while looping
    // over it would break the loop. An id listed twice is reported once, as the second erase finds
    // nothing.
    std::vector<std::string> leavers = line.actorsToRemove;
    if (line.removesAllActors)
        for (const auto& [id, details] : CurrentActorsInScene)
            leavers.push_back(id);
    for (const std::string& id : leavers)
        if (CurrentActorsInScene.erase(id))
            RemovedActorsFromScene.push_back(id);
}

// A speaker who isn't in the scene, such as a voice from elsewhere, is passed over and gets no
// entry.
void NarrativeActors::ChangeMood(const std::string& speaker, ActorMoods mood)
{
    auto found = CurrentActorsInScene.find(speaker);
    if (found == CurrentActorsInScene.end() || found->second.mood == mood)
        return;
    found->second.mood = mood;
    ModifiedActorsInScene[speaker] = ActorChangesMade::ChangedMood;
}

// The player's man needs no entry: he comes in by himself.
void NarrativeActors::Speak(const DialogueNode& line)
{
    const std::string id = line.speaker.IdIn(*SettingsAssets::Get<NarrativeActorDatabase>());
    const ActorDetails asHeComes{ActorMoods::Happy, ActorStandingPositions::LeftSide};
    // try_emplace succeeds only if he isn't there yet. If he is, the line just sets his mood, as
    // for any other speaker.
    if (line.speaker.speakingActorType == SpeakingActorType::Player && !id.empty() &&
        CurrentActorsInScene.try_emplace(id, asHeComes).second)
        NewlyAddedActorsInScene.push_back(id);
    else
        ChangeMood(id, line.speakerMood);
}

void NarrativeActors::Enter(const DialogueNode& line)
{
    for (const ActorChange& wanted : line.actorsToAddOrModify)
    {
        // Somebody who was here before starts from his last details; for a new id the index makes
        // Neutral on the RightSide. RetainPrevious then keeps that position.
        const auto [entry, isNew] =
            CurrentActorsInScene.try_emplace(wanted.actorId, LastKnownActorDetailsInScene[wanted.actorId]);
        if (isNew)
            NewlyAddedActorsInScene.push_back(wanted.actorId);
        ActorDetails& details = entry->second;
        ActorChangesMade changes{};
        // The exchange stores the wanted value and returns the old one for the comparison.
        if (std::exchange(details.mood, wanted.mood) != wanted.mood)
            changes = changes | ActorChangesMade::ChangedMood;
        if (wanted.pos != ActorStandingPositions::RetainPrevious &&
            std::exchange(details.standPos, wanted.pos) != wanted.pos)
            changes = changes | ActorChangesMade::ChangedPosition;
        // A newcomer's changes are dropped: he is in NewlyAddedActorsInScene already.
        if (!isNew && changes != ActorChangesMade{})
            ModifiedActorsInScene.try_emplace(wanted.actorId, changes);
    }
}
