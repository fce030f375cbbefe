/*
 * Plays one dialogue at a time by walking its graph in batches of nodes. SetDialogueScene begins
 * or resumes a dialogue, and each update drives the screen handlers in use. When all of them are
 * ready, the current batch is resolved and its followers are entered and divided among the
 * handlers. The end of the graph, like a failed step, only sets the state to DialogueFinished; the
 * next update turns that into the exit event. Initialise must run first, since it collects the
 * handlers that everything else relies on.
 */
#include "game/narrative/narrative_controller.h"

#include "engine/core/log.h"
#include "engine/loop/guard.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/narrative/narrative_screen_handler.h"
#include "game/records/audio_cues.h"

using NarrativeEvents::ExitReason;

DESCRIBE(NarrativeController)
{
    c.Extends<Component>();
    c.Operation("GoBack", &NarrativeController::GoBack);
}

NarrativeController* NarrativeController::Instance()
{
    return static_cast<NarrativeController*>(instance.Get());
}

void NarrativeController::Initialise()
{
    instance = WeakRef(this);
    narrativeScreenHandlers = GetObject().FindAll<NarrativeScreenHandlerBase>();
    // The order decides who gets a node, as GetScreenHandlers offers it to each handler in turn
    // and the first to accept keeps it. The sort is stable, so handlers of equal order stay as
    // FindAll returned them.
    std::ranges::stable_sort(narrativeScreenHandlers, {}, &NarrativeScreenHandlerBase::Order);
    for (NarrativeScreenHandlerBase* handler : narrativeScreenHandlers)
    {
        handler->Initialise(*this);
        handler->GetObject().SetActive(false);
    }
}

// Beginning and ending

void NarrativeController::SetDialogueScene(const Ref<NarrativeGraph>& graph, const Ref<Object>& owner,
                                           ExitAnytimeSettings settings)
{
    // Without an owner, any owner of the same graph matches. A null graph is never the same, so it
    // goes through Begin, which fails and ends it.
    const bool isSame = graph && graph == currentDialogueScene && (!owner || owner == currentDialogueSceneOwner);
    while (!isSame && state != ControllerState::NotInDialogueScene) // whoever hears of it may have begun another one
        ExitNarrativeScene(ExitReason::Interrupted);
    // Set before Play, because the step may itself set DialogueFinished; set afterwards, this
    // would overwrite it.
    state = ControllerState::PlayingDialogue;
    currentAnytimeExitSettings = settings;
    if (isSame)
        return Play("a dialogue that goes on",
                    [this]
                    {
                        // The nodes were entered before the dialogue was left, so they are only
                        // shown again. EnterNode would apply their actors and effects twice.
                        for (const ScreenHandlerTracker& tracker : currentScreenHandlers)
                            tracker.screenHandler->Show(tracker.nodesBeingHandled);
                    });
    currentDialogueScene = graph;
    currentDialogueSceneOwner = owner;
    Play("the beginning of a dialogue", [this] { Begin(); });
}

bool NarrativeController::IsDialogueSceneActive(const Ref<NarrativeGraph>& graph, const Ref<Object>& owner) const
{
    return graph && graph == currentDialogueScene && (!owner || owner == currentDialogueSceneOwner);
}

void NarrativeController::ExitNarrativeScene(ExitReason reason)
{
    if (state == ControllerState::NotInDialogueScene)
        return;
    // Once the end is reached, the reason given no longer counts: a user exit in this state is
    // still reported as DialogueFinished.
    if (state == ControllerState::DialogueFinished)
        reason = ExitReason::DialogueFinished;
    // The state changes before the events go out, so that a listener may begin another dialogue,
    // and a nested exit returns at once.
    state = ControllerState::NotInDialogueScene;
    // Filled before the reset below, which would otherwise leave the event without its graph.
    const NarrativeEvents::NarrativeSceneExited exited{currentDialogueScene, currentDialogueSceneOwner, reason};
    // When neither holds, graph, owner, nodes and handlers all stay, and SetDialogueScene can take
    // up the same dialogue where it stopped.
    if (reason == ExitReason::DialogueFinished || currentAnytimeExitSettings.shouldResetDialogueScene)
    {
        currentDialogueScene = nullptr;
        currentNodes.clear();
    }
    EventManager::FireGuarded(exited, this);
    EventManager::FireGuarded(Au_Narrative_Text_Blip_Stop{}, this);
}

bool NarrativeController::CanGoBack() const
{
    return state == ControllerState::PlayingDialogue && currentAnytimeExitSettings.isAllowedToExitAtAnytime;
}

void NarrativeController::GoBack()
{
    if (CanGoBack())
        UI_ExitNarrativeScene();
}

// Playing

// A dialogue in which something fails is over.
void NarrativeController::Play(const char* what, const std::function<void()>& step)
{
    // Only the state changes here. OnUpdate fires the exit event later, outside the step that
    // failed.
    if (!RunGuarded(what, *this, step))
        state = ControllerState::DialogueFinished;
}

void NarrativeController::Begin()
{
    // An exit leaves most of this behind, so it is cleared here. currentScreenHandlers is not:
    // SetNodes needs the old list to call Exit on handlers that the new dialogue doesn't use.
    nodesStack.clear();
    fallbackNodesWhenDialogueFinished.clear();
    currentNodes.clear();
    currentScreenEffect.reset();
    currentEnvironment.clear();
    actors = {};
    const Ref<StartingNode> start = currentDialogueScene ? currentDialogueScene->StartingNode() : nullptr;
    if (!start)
        throw InvalidOperationError("StartingNode was not found in the NarrativeGraph");
    for (NarrativeScreenHandlerBase* handler : narrativeScreenHandlers)
        handler->OnNewNarrativeDialogueStarted();
    // The start is resolved and passed at once. It doesn't go through SetNodes, so here it is
    // neither entered nor offered to a handler.
    currentNodes = {start};
    TryMoveOnToNextNodesBatch();
}

void NarrativeController::OnUpdate()
{
    if (state == ControllerState::PlayingDialogue)
        Play("a dialogue", [this] { UpdateHandlers(); });
    else
        ExitNarrativeScene(ExitReason::DialogueFinished);
}

void NarrativeController::UpdateHandlers()
{
    bool isReady = true;
    // A copy, as a handler may cause a change of the list while it updates.
    for (const ScreenHandlerTracker& tracker : std::vector(currentScreenHandlers))
    {
        tracker.screenHandler->UpdateHandler();
        // IsReadyToMoveOn stands first so that it is asked of each handler, even after another has
        // said no.
        isReady = tracker.screenHandler->IsReadyToMoveOn() && isReady;
    }
    // With no handler in use this is true straight away, so a batch that nobody shows lasts only
    // until the next update.
    if (isReady)
        TryMoveOnToNextNodesBatch();
}

// Followers of several nodes are merged without repeats: if A leads to C and D, and B to D, the
// result is C, D. Nodes of the current batch are left out, so a node that leads to itself doesn't
// follow itself.
NarrativeNodes NarrativeController::NextNodes() const
{
    NarrativeNodes next;
    for (const Ref<NarrativeNodeBase>& node : currentNodes)
        for (const Ref<NarrativeNodeBase>& follower : node->GetNextNodes())
            if (!UvUtils::Contains(next, follower) && !UvUtils::Contains(currentNodes, follower))
                next.push_back(follower);
    return next;
}

void NarrativeController::TryMoveOnToNextNodesBatch()
{
    // The whole batch is resolved before NextNodes is asked, since what a node does here may
    // decide which way a fork takes.
    for (const Ref<NarrativeNodeBase>& node : currentNodes)
    {
        node->ResolveNode();
        if (node->FallbackToThisNodeWhenDialogueIsOver())
            fallbackNodesWhenDialogueFinished.push_back(node);
    }
    NarrativeNodes next = NextNodes();
    // The latest fallback comes first. It is taken off the list, so the dialogue returns to it
    // once, unless the node asks for it again when it is next resolved.
    if (next.empty() && !fallbackNodesWhenDialogueFinished.empty())
    {
        next = {fallbackNodesWhenDialogueFinished.back()};
        fallbackNodesWhenDialogueFinished.pop_back();
    }
    if (next.empty())
        state = ControllerState::DialogueFinished;
    else
        SetNodes(std::move(next));
}

// Looks only at earlier batches. EnterNode relies on this: the node it enters is already in
// currentNodes, but not yet on the stack. Begin empties the stack, so InitialiseNode runs again in
// each new play.
bool NarrativeController::HasUsedNodeBefore(const NarrativeNodeBase& node) const
{
    auto isNode = [&](const Ref<NarrativeNodeBase>& other) { return other == &node; };
    return std::ranges::any_of(nodesStack, [&](const auto& batch) { return std::ranges::any_of(batch, isNode); });
}

void NarrativeController::EnterNode(NarrativeNodeBase& node)
{
    if (!HasUsedNodeBefore(node))
        node.InitialiseNode();
    if (auto line = dynamic_cast<const DialogueNode*>(&node))
        actors.Apply(*line);
    if (auto effect = dynamic_cast<const ScreenEffectNode*>(&node))
        currentScreenEffect = effect->screenEffect;
    if (auto place = dynamic_cast<const SetBackgroundEnvironmentNode*>(&node))
        currentEnvironment = place->environmentId;
}

void NarrativeController::SetNodes(NarrativeNodes batch)
{
    nodesStack.push_back(std::exchange(currentNodes, std::move(batch)));
    // A fade-in lasts for one batch, while other effects stay until a node replaces them. It is
    // dropped before the new nodes are entered, so that one of them can set it again.
    if (currentScreenEffect == ScreenEffectNode::ScreenEffect::FadeInScreen)
        currentScreenEffect.reset();
    for (const Ref<NarrativeNodeBase>& node : currentNodes)
        EnterNode(*node);

    // Must follow EnterNode, so that handlers see the new actors, effect and background. Handlers
    // that drop out get Exit before any Show; those that stay only get Show with their new nodes.
    const std::vector<ScreenHandlerTracker> before = std::exchange(currentScreenHandlers, GetScreenHandlers());
    auto isStillThere = [this](const NarrativeScreenHandlerBase* handler)
    { return std::ranges::count(currentScreenHandlers, handler, &ScreenHandlerTracker::screenHandler) > 0; };
    for (const ScreenHandlerTracker& tracker : before)
        if (!isStillThere(tracker.screenHandler))
            tracker.screenHandler->Exit();
    for (const ScreenHandlerTracker& tracker : std::vector(currentScreenHandlers))
        tracker.screenHandler->Show(tracker.nodesBeingHandled);
}

std::vector<NarrativeController::ScreenHandlerTracker> NarrativeController::GetScreenHandlers() const
{
    std::vector<ScreenHandlerTracker> trackers;
    NarrativeNodes remaining = currentNodes;
    for (NarrativeScreenHandlerBase* handler : narrativeScreenHandlers)
    {
        // Refused nodes move to the front and accepted ones to the back, each group in its old
        // order. The range returned is the accepted part, which is copied into the tracker before
        // being erased from what the next handler is offered.
        const auto taken = std::ranges::stable_partition(remaining, [&](const auto& node)
                                                         { return !handler->CanEnterScreenHandler(*node); });
        if (!taken.empty())
            trackers.push_back({handler, {taken.begin(), taken.end()}});
        remaining.erase(taken.begin(), taken.end());
    }
    // Effects, flags, items and forks are seen by what follows.
    for (const Ref<NarrativeNodeBase>& node : remaining)
        if (node.As<DialogueNode>())
            Log::Warning(Format("Node [{0}] does not have an assigned NarrativeScreenHandlerBase, Please add a handler "
                                "to take care of it.",
                                node->GetClass().FullName()));
    return trackers;
}

bool NarrativeController::HoldsPlayer() const
{
    // One handler that doesn't hold the player is enough to free him. With no handler in use,
    // all_of is true and he is held.
    return state != ControllerState::NotInDialogueScene &&
           std::ranges::all_of(currentScreenHandlers,
                               [](const auto& tracker) { return tracker.screenHandler->HoldsPlayer(); });
}
