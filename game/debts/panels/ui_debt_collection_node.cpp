/*
 * Draws debts as a row of nodes around the player's place on the ladder, with a bar that travels
 * to him. The row reads the player's index from the save, hands each node a ladder index, and the
 * node turns the two numbers into one state that picks its content and text colour. The row does
 * this when it is enabled and, while running, whenever the debt collector moves.
 */
#include "game/debts/panels/ui_debt_collection_node.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/debts/debt_collector_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/state/save_game_service.h"

#include <algorithm>

DESCRIBE(UI_DebtCollectionNode)
{
    using T = UI_DebtCollectionNode;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(contents, previewContent, areaText, currentTextColor, regularTextColor);
    c.Operation("UI_PreviewShootout", &T::UI_PreviewShootout);
}

// Settled debts are sorted out first, so a beaten Thug shows Complete. After that the kind of debt
// outranks the player's place: with the player at 5, a Thug at 5 is Boss, not Current.
static UI_DebtCollectionNode::NodeState StateOf(int ladderIndex, int playersIndex)
{
    using enum UI_DebtCollectionNode::NodeState;
    if (ladderIndex < playersIndex)
        return Complete;
    switch (Service::Get<DebtCollectorService>().GetShootout(ladderIndex).DebtCollectionType)
    {
    case DebtCollectionType::Thug:
        return Boss;
    case DebtCollectionType::Hard_Thug:
        return Boss_Hard;
    default:
        return ladderIndex == playersIndex ? Current : Locked;
    }
}

void UI_DebtCollectionNode::Refresh(int ladderIndex, int playersIndex)
{
    index = ladderIndex;
    areaText->SetText(Service::Get<DebtCollectorService>().NameOf(ladderIndex));
    SetState(StateOf(ladderIndex, playersIndex));
}

void UI_DebtCollectionNode::SetState(NodeState newState)
{
    state = newState;
    // The order of contents has to match NodeState: Boss is 2, so contents[2] alone is active.
    for (size_t i = 0; i < contents.size(); ++i)
        contents[i]->SetActive(i == size_t(state));
    areaText->color = state == NodeState::Current ? currentTextColor : regularTextColor;
}

void UI_DebtCollectionNode::SetPreviewed(bool previewed)
{
    previewContent->SetActive(previewed);
}

void UI_DebtCollectionNode::UI_PreviewShootout()
{
    if (onPreviewShootout)
        onPreviewShootout(index);
}

// The row after a fight

DESCRIBE(UI_DebtCollectionRow)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(nodes, progressSlider);
}

void UI_DebtCollectionRow::OnCreate()
{
    auto follow = [this]
    {
        if (IsRunning())
            RefreshProgress();
    };
    EventManager::Listen("OnDebtCollectorMoved", {this, follow});
}

void UI_DebtCollectionRow::RefreshProgress()
{
    const int playersIndex = SaveGameService::SaveData().DebtCollectorIndex;
    // Puts the player in the middle except near the start: with five nodes, index 7 shows 5 to 9,
    // but index 1 shows 0 to 4.
    const int first = std::max(0, playersIndex - int(nodes.size()) / 2);
    for (size_t i = 0; i < nodes.size(); ++i)
        nodes[i]->Refresh(first + int(i), playersIndex);
    // With those 5 to 9, the bar runs from 0.3 to 0.5.
    auto middleOf = [&](int ladderIndex) { return (float(ladderIndex - first) + 0.5f) / float(nodes.size()); };
    // An earlier movement still under way would write to the same slider.
    StopTasks();
    Run(MoveProgress(middleOf(playersIndex - 1), middleOf(playersIndex)));
}

Task<> UI_DebtCollectionRow::MoveProgress(float from, float to)
{
    static constexpr float seconds = 0.7f;
    progressSlider->SetFill(from);
    co_await Delay(0.4);
    for (float passed = 0; passed < seconds; passed += float(Time::Delta()))
    {
        progressSlider->SetFill(glm::mix(from, to, glm::smoothstep(0.0f, 1.0f, passed / seconds)));
        co_await NextFrame();
    }
    // The loop ends once the time is up, usually without having drawn the exact end.
    progressSlider->SetFill(to);
}
