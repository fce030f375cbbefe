/*
 * Draws the list of operations and keeps each entry in step with its operation. The panel fits its
 * pool to the service's operations and gives entry i operation i, at each show and whenever
 * OperationsChanged fires. From then on an entry asks OperationService for the state in OnUpdate,
 * redraws in full when it differs from shownState, and otherwise renews only the time and the skip
 * cost of a running one. Taps go to the same service. InitOperation comes first, since the other
 * methods work on the index that it sets.
 */
#include "game/mansion/panels/pnl_mansion_operations_list.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/scene_utils.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/mansion/mansion_text.h"
#include "game/mansion/panels/pnl_mansion_operations.h"
#include "game/state/price_label.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

DESCRIBE(UI_MansionOperationsListEntry)
{
    using T = UI_MansionOperationsListEntry;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(operationNameText, questNameText, operationIcon, lockedContent, operationUnlockRequirementText,
           unlockedContent, questNumberText, rewardItems, readyContent, inProgressContent, inProgressTimerText,
           skipCostText, skipButton, adSkipTexts, completedContent, claimButton, lockedCapoColor);
    c.Operation("UI_OpenOperation", &T::UI_OpenOperation);
    c.Operation("UI_SkipOperation_Purchase", &T::UI_SkipOperation_Purchase);
    c.Operation("SkipOperation_WatchAd", &T::SkipOperation_WatchAd);
}

// What is shown

void UI_MansionOperationsListEntry::InitOperation(int operation)
{
    operationIndex = operation;
    operationNameText->Set(Service::Get<OperationService>().Operations().at(size_t(operation)).OperationName);
    const LocSubstring sooner("−[0]", {MansionText::Duration(Service::Get<OperationService>().GetAdSkipMinutes())});
    for (const auto& text : adSkipTexts)
        text->Set(sooner);
    // Drawn without a look at shownState: the entry may have shown another operation before, in
    // the very same state.
    ShowState(Service::Get<OperationService>().GetState(operation));
}

// Because the state is polled here, the two skip methods need no redraw of their own: once the
// service reports another state, the next update shows it.
void UI_MansionOperationsListEntry::OnUpdate()
{
    const OperationState state = Service::Get<OperationService>().GetState(operationIndex);
    if (state != shownState)
        ShowState(state);
    else if (state == OperationState::InProgress)
        ShowTime();
}

void UI_MansionOperationsListEntry::ShowState(OperationState state)
{
    // Stored before the early return for locked operations. Otherwise OnUpdate would find a
    // difference in each frame and redraw without end.
    shownState = state;
    const bool isLocked = state == OperationState::Locked;
    lockedContent->SetActive(isLocked);
    unlockedContent->SetActive(!isLocked);
    // At most one of these three is on. For a locked operation all three go off, together with
    // unlockedContent.
    readyContent->SetActive(state == OperationState::Unlocked);
    inProgressContent->SetActive(state == OperationState::InProgress);
    completedContent->SetActive(state == OperationState::Completed);

    const MansionOperationQuest& quest = Service::Get<OperationService>().GetQuest(operationIndex);
    operationIcon->SetPicture(quest.PanelIcon);
    // White leaves the picture as it is. A locked one is tinted with lockedCapoColor, which is
    // opaque black unless it is set otherwise.
    operationIcon->color = isLocked ? lockedCapoColor : glm::vec4(1);
    // A locked entry ends here. Its quest name, number and rewards are not renewed, which does not
    // show while unlockedContent is off.
    if (isLocked)
        return ShowRequirement();
    questNameText->Set(quest.QuestName);
    questNumberText->SetText(Service::Get<OperationService>().WhichQuest(operationIndex));
    rewardItems->Refresh(Service::Get<OperationService>().GetPromise(operationIndex));
    if (state == OperationState::InProgress)
        ShowTime();
}

void UI_MansionOperationsListEntry::ShowRequirement()
{
    const auto& operations = Service::Get<OperationService>().Operations();
    // The text names the city level before the required one: a CityLevel of 4 gives "3", the city
    // to be finished first.
    const std::string city = ToText(operations[size_t(operationIndex)].CityLevel - 1);
    // The first operation has none before it, so index - 1 would fall outside the list. Index 2,
    // in contrast, also names operation 1.
    if (operationIndex == 0)
        operationUnlockRequirementText->Set({"Operation_AfterCity", {city}});
    else
        operationUnlockRequirementText->Set(
            {"Operation_AfterCityAnd", {city, operations[size_t(operationIndex - 1)].OperationName}});
}

void UI_MansionOperationsListEntry::ShowTime()
{
    inProgressTimerText->Set(Service::Get<OperationService>().WhenIsBack(operationIndex));
    skipCostText->Show(CurrencyTypes::Hard, Service::Get<OperationService>().GetSkipCost(operationIndex));
}

// Asks the service and not shownState, so the answer is right even before the next redraw. An
// operation that is ready to go has no button of its own: the whole entry is what gets tapped.
SceneObject* UI_MansionOperationsListEntry::ButtonOf(OperationState state) const
{
    if (Service::Get<OperationService>().GetState(operationIndex) != state)
        return nullptr;
    return state == OperationState::InProgress  ? skipButton.Get()
           : state == OperationState::Completed ? claimButton.Get()
                                                : &GetObject();
}

// Taps

void UI_MansionOperationsListEntry::UI_OpenOperation()
{
    // Unlocked and InProgress both pass the two checks below and open the briefing, which serves
    // for sending people out as well as for bringing them back.
    const OperationState state = Service::Get<OperationService>().GetState(operationIndex);
    if (state == OperationState::Locked)
        return Pointer::Refuse(GetObject());
    if (state == OperationState::Completed)
        return Claim();
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    panels.Show(UIPanelIds::Mansion_Operations);
    // Showing the panel does not tell it which operation is meant; this call does.
    panels.GetPanel<PNL_MansionOperations>().RefreshOperation(operationIndex);
    ShowState(state);
}

void UI_MansionOperationsListEntry::Claim()
{
    // The middle of the button is measured while completedContent is still on, before the redraw
    // below can turn it off.
    Service::Get<OperationService>().Claim(operationIndex, claimButton->Need<Rect>().ScreenArea().Middle());
    // The state is read anew, because the claim may have moved the operation on. Drawing it at
    // once spares the wait for the next update.
    ShowState(Service::Get<OperationService>().GetState(operationIndex));
    Service::Get<CapoService>().IntroduceNextCapo();
}

void UI_MansionOperationsListEntry::UI_SkipOperation_Purchase()
{
    Service::Get<OperationService>().Skip(operationIndex);
}

void UI_MansionOperationsListEntry::SkipOperation_WatchAd()
{
    Service::Get<OperationService>().SkipByAd(operationIndex);
}

// The list

DESCRIBE(PNL_MansionOperationsList)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(operationsPool);
    c.Operation("UI_Close", &PNL_MansionOperationsList::UI_Close);
}

void PNL_MansionOperationsList::OnInit()
{
    // Each lesson event stands for the state whose button it wants: select for Unlocked, skip for
    // InProgress, claim for Completed.
    auto onSelectOperation = [this] { PointAtFirst(OperationState::Unlocked); };
    EventManager::Listen("ftue_select_operation", {this, onSelectOperation});
    auto onSkipOperation = [this] { PointAtFirst(OperationState::InProgress); };
    EventManager::Listen("ftue_skip_operation", {this, onSkipOperation});
    auto onClaimOperation = [this] { PointAtFirst(OperationState::Completed); };
    EventManager::Listen("ftue_claim_operation", {this, onClaimOperation});
    EventManager::Listen("OperationsChanged", {this, [this] { ShowOperations(); }});
}

void PNL_MansionOperationsList::PointAtFirst(OperationState state) const
{
    // Entries that are switched off are passed over, and a null from ButtonOf rules out those in
    // another state. With Completed, InProgress, InProgress in the list, a search for InProgress
    // stops at the second entry. If none fits, the lesson gets no answer from here.
    const auto* entry = UvUtils::Find(operationsPool, [&](const auto& one)
                                      { return one->GetObject().IsActive() && one->ButtonOf(state); });
    if (entry)
        ILessons::Answer((*entry)->ButtonOf(state), EPointerPosition::Right);
}

void PNL_MansionOperationsList::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    ShowOperations();
}

void PNL_MansionOperationsList::ShowOperations()
{
    const int count = int(Service::Get<OperationService>().Operations().size());
    // The pool is fitted before the loop, which indexes it up to count.
    UvUtils::SetInstanceGroupToCount(operationsPool, count);
    for (int i = 0; i < count; ++i)
        operationsPool[size_t(i)]->InitOperation(i);
}

void PNL_MansionOperationsList::UI_Close()
{
    // The focus is cleared even if the panel is no longer open. IsOpen is asked only afterwards,
    // so that a close set off by this call is not followed by a second one.
    Service::Get<MansionService>().ClearCameraFocus();
    if (IsOpen())
        UI_ClosePopup_Cancel();
}
