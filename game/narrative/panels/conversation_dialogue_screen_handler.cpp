/*
 * Stages conversations: actors stand at the sides of the screen, and a line appears in the box of
 * the side where its speaker stands. StartHandler keeps ShowLine as a task that first moves people
 * as the controller's actors demand, waits for the slides and then lets Speak fill the box. When
 * the box reports back, OnDialogueAdvanced makes the handler ready and notes whether the next
 * nodes belong to another handler, which decides whether BringBackOthers has work at the next
 * line. Initialise must come first, since the staging uses the controller unchecked.
 */
#include "game/narrative/panels/conversation_dialogue_screen_handler.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/settings_assets.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/game_exception.h"
#include "game/narrative/narrative_character_controller.h"
#include "game/narrative/narrative_controller.h"
#include "game/narrative/narrative_databases.h"
#include "game/narrative/narrative_dialogue_box.h"
#include "game/records/audio_cues.h"
#include "game/state/save_game_service.h"

void ConversationSide::Describe(Class<ConversationSide>& c)
{
    FIELDS(characters, dialogueBox, spawnOffset);
}

DESCRIBE(ConversationDialogueScreenHandler)
{
    c.Extends<NarrativeScreenHandlerBase>();
    FIELDS(sides, actorRevealSpawnDuration, nonSpeakingBrightness, transitionSpeed);
}

bool ConversationDialogueScreenHandler::CanEnterScreenHandler(const NarrativeNodeBase& node) const
{
    auto line = dynamic_cast<const DialogueNode*>(&node);
    // Lines of Narrator and Unknown are refused. OnDialogueAdvanced uses the same test to see
    // whether the conversation leaves the screen.
    return line && (line->speaker.speakingActorType == SpeakingActorType::SpecificActor ||
                    line->speaker.speakingActorType == SpeakingActorType::Player);
}

void ConversationDialogueScreenHandler::Initialise(NarrativeController& newController)
{
    controller = &newController;
    HideEverybody();
}

void ConversationDialogueScreenHandler::OnNewNarrativeDialogueStarted()
{
    previouslyExitedScreenDuringThisDialogue = false;
    currentNodesResolved = 0;
    HideEverybody();
}

void ConversationDialogueScreenHandler::StartHandler()
{
    // Cleared before the new line is staged, or the true left by the last one would let the
    // controller go on at once.
    isReadyToAdvanceFromDialogue = false;
    for (const Ref<NarrativeNodeBase>& node : NodesToResolve)
        staging = ShowLine(node.As<DialogueNode>());
}

// An error in it ends the dialogue.
void ConversationDialogueScreenHandler::UpdateHandler()
{
    if (staging.IsDone())
        staging.Result();
}

void ConversationDialogueScreenHandler::ExitHandler()
{
    staging = {};
    HideEverybody();
}

void ConversationDialogueScreenHandler::HideEverybody()
{
    // Makes Speak take the next speaker for a new one, even if the same actor spoke last.
    previousSpeakerId.clear();
    for (const auto& [position, side] : sides)
        for (const Ref<NarrativeCharacterController>& character : side.characters)
            character->Hide();
    HideAllDialogueBoxes();
}

void ConversationDialogueScreenHandler::HideAllDialogueBoxes()
{
    for (const auto& [position, side] : sides)
        side.dialogueBox->Hide();
}

// Coming and going

NarrativeCharacterController* ConversationDialogueScreenHandler::FindPlaceOf(const std::string& characterId) const
{
    // Free places have an empty id, so this must be asked for a real one: an empty id would find a
    // free place.
    for (const auto& [position, side] : sides)
        for (const Ref<NarrativeCharacterController>& place : side.characters)
            if (place->NarrativeCharacterId() == characterId)
                return place.Get();
    return nullptr;
}

// Who is there already keeps his place: a conversation may go on where it was left.
void ConversationDialogueScreenHandler::ComeIn(const std::string& characterId, ActorStandingPositions position)
{
    if (FindPlaceOf(characterId))
        return;
    const ConversationSide& side = sides.at(position);
    // A full side is an error: if it has two places, a third actor throws, and UpdateHandler
    // passes that on.
    auto* free =
        UvUtils::Find(side.characters, [](const auto& place) { return place->NarrativeCharacterId().empty(); });
    if (!free)
        throw GameException(
            Format("Ran out of allocated slot for characters at standing position [{0}]", ToText(position)));
    (*free)->Show(characterId);
    (*free)->SlideIn(side.spawnOffset, actorRevealSpawnDuration);
    EventManager::FireGuarded(Au_Narrative_CharacterArrives{}, this);
}

// Who was there before somebody else spoke. Each of these says whether anybody moves.
bool ConversationDialogueScreenHandler::BringBackOthers()
{
    // Reads the flag and clears it in one step, so the others are brought back once for each
    // absence.
    if (!std::exchange(previouslyExitedScreenDuringThisDialogue, false))
        return false;
    const NarrativeActors& actors = controller->Actors();
    // Newcomers are skipped because MoveAndLetIn lets them in later, after those who leave have
    // gone.
    for (const auto& [id, details] : actors.CurrentActorsInScene)
        if (!UvUtils::Contains(actors.NewlyAddedActorsInScene, id))
            ComeIn(id, details.standPos);
    return true;
}

bool ConversationDialogueScreenHandler::SendAway()
{
    bool moves = false;
    // Goes through the places and not the removed ids, so an actor who isn't on the screen causes
    // neither a sound nor a wait.
    for (const auto& [position, side] : sides)
        for (const Ref<NarrativeCharacterController>& place : side.characters)
            if (UvUtils::Contains(controller->Actors().RemovedActorsFromScene, place->NarrativeCharacterId()))
            {
                // He keeps his place while he slides; ShowLine hides him after the delay.
                place->SlideOut(side.spawnOffset, actorRevealSpawnDuration);
                moves = true;
            }
    if (moves)
        EventManager::FireGuarded(Au_Narrative_CharacterLeaves{}, this);
    return moves;
}

bool ConversationDialogueScreenHandler::MoveAndLetIn()
{
    const NarrativeActors& actors = controller->Actors();
    bool moves = false;
    // The changes are flags. The & keeps the one for the position, so an actor with other changes
    // alone stays where he is.
    for (const auto& [id, changes] : actors.ModifiedActorsInScene)
        if (NarrativeCharacterController* place = FindPlaceOf(id);
            place && (changes & ActorChangesMade::ChangedPosition) != ActorChangesMade{})
        {
            // Must come before ComeIn, which does nothing for somebody who still has a place.
            place->Hide();
            ComeIn(id, actors.CurrentActorsInScene.at(id).standPos);
            moves = true;
        }
    // New actors come after the moved ones, who may have left the very places that are needed. If
    // a side has one place and its actor crosses over, the newcomer finds it free.
    for (const std::string& id : actors.NewlyAddedActorsInScene)
        ComeIn(id, actors.CurrentActorsInScene.at(id).standPos);
    return moves || !actors.NewlyAddedActorsInScene.empty();
}

// A line

Task<> ConversationDialogueScreenHandler::ShowLine(Ref<DialogueNode> line)
{
    // Stricter than the narrator's handler, which leaves such a line out and goes on: here the
    // exception ends the dialogue.
    if (line->dialogueLocHandler.GetStringToDisplay().empty())
        throw GameException("A line has no text");
    if (controller->CurrentScreenEffect() != ScreenEffectNode::ScreenEffect::FadeToBlack) // else nobody sees them
    {
        bool moves = BringBackOthers();
        // Leaving gets a wait of its own, because those who come may need the places. With a
        // duration of 0.5, a line on which one actor goes and another comes is spoken after 0.5 +
        // 0.5 = 1.
        if (SendAway())
        {
            HideAllDialogueBoxes();
            co_await Delay(actorRevealSpawnDuration);
            for (const std::string& id : controller->Actors().RemovedActorsFromScene)
                if (NarrativeCharacterController* place = FindPlaceOf(id))
                    place->Hide();
        }
        // The call stands left of the ||, so that it runs even if moves is already true. The other
        // way round, newcomers would be missing whenever others were brought back.
        moves = MoveAndLetIn() || moves;
        if (moves)
        {
            // No box stays open beside people who are still moving; Speak opens the right one
            // after the wait.
            HideAllDialogueBoxes();
            co_await Delay(actorRevealSpawnDuration);
        }
    }
    Speak(*line);
}

void ConversationDialogueScreenHandler::Speak(const DialogueNode& line)
{
    const std::string speakerId = line.speaker.IdIn(*SettingsAssets::Get<NarrativeActorDatabase>());
    // The box closes only for a change of speaker, so several lines of one actor follow each other
    // in an open box.
    if (std::exchange(previousSpeakerId, speakerId) != speakerId)
        HideAllDialogueBoxes();
    NarrativeDialogueBox* box = nullptr;
    // Goes through everybody, since those who are silent must be dimmed too. The box stays null if
    // the speaker isn't in the scene or has no place on the screen.
    for (const auto& [id, details] : controller->Actors().CurrentActorsInScene)
        if (NarrativeCharacterController* character = FindPlaceOf(id))
        {
            const bool speaks = id == speakerId;
            character->SetBrightness(speaks ? 1 : nonSpeakingBrightness, transitionSpeed);
            character->SetSpeaker(speaks, transitionSpeed);
            if (speaks)
                box = sides.at(details.standPos).dialogueBox.Get();
        }
    if (!box)
    {
        Log::Warning("Possible issue with ConversationDialogueScreenHandler. Cannot determine which character to "
                     "assign Dialogue for. Defaulting to left.");
        box = sides.at(ActorStandingPositions::LeftSide).dialogueBox.Get();
    }
    box->ShowDialogue(line, {this, &ConversationDialogueScreenHandler::OnDialogueAdvanced});
}

void ConversationDialogueScreenHandler::OnDialogueAdvanced()
{
    static constexpr int lastCityWithReports = 2;
    const NarrativeNodes next = controller->NextNodes();
    isReadyToAdvanceFromDialogue = true;
    // True if the next nodes are, say, a narrator's line, and the next conversation line then
    // brings everybody back. none_of is also true for an empty list; after the last line
    // OnNewNarrativeDialogueStarted clears the flag.
    previouslyExitedScreenDuringThisDialogue =
        std::ranges::none_of(next, [this](const auto& node) { return CanEnterScreenHandler(*node); });
    // The bound is included, so the cities 0, 1 and 2 report.
    if (SaveGameService::SaveData().CityData.CityIndex <= lastCityWithReports)
    {
        const std::string& story = controller->CurrentDialogueScene()->GraphName();
        EventManager::FireGuarded(NarrativeInteractionEvent{"ADVANCED", story, currentNodesResolved}, this);
        if (next.empty())
            EventManager::FireGuarded(NarrativeInteractionEvent{"DISMISSED", story, currentNodesResolved}, this);
    }
    // Goes up after the reports, so the first line is number 0. A dialogue of three such lines
    // sends ADVANCED with 0, 1 and 2, and then DISMISSED with 2 as well.
    ++currentNodesResolved;
}
