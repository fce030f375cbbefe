/*
 * Runs the operations of the war room: claims those that are completed, shortens those in progress
 * and sends staff on those that are unlocked. The query walks through them in order and starts a
 * task for the first one where something can be done. An operation's index links everything: it
 * addresses the service and also the row in the panel's list, so both must keep the same order.
 */
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/mansion/operation_service.h"
#include "game/mansion/panels/pnl_mansion_operations_list.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/ui_panel_ids.h"

// Presses a button in the row of an operation.
static Task<> TapInList(int operation, std::string button)
{
    co_await Errands::OpenRoom(MansionRoomType::WarRoom, UIPanelIds::Mansion_OperationsList);
    // The rows are gathered after the room has been opened, as the panel has to be there to be
    // searched. An index beyond the rows makes at() throw instead of tapping something else.
    const auto rows =
        Finger::ObjectOf(UIPanelIds::Mansion_OperationsList).FindAll<UI_MansionOperationsListEntry>(false);
    co_await Finger::Tap(&rows.at(size_t(operation))->GetObject(), button);
}

static Task<> Async_Mansion_PressInList(int operation, std::string button)
{
    co_await TapInList(operation, button);
    co_await Errands::GoBack();
}

static Task<> Async_Mansion_StartOperation(int operation, OperationService::Staff staff)
{
    co_await TapInList(operation, "UI_OpenOperation");
    co_await Errands::WaitFor(UIPanelIds::Mansion_Operations);
    const auto places =
        Finger::ObjectOf(UIPanelIds::Mansion_Operations).FindAll<UI_MansionOperationRequirementEntry>(false);
    // Cards and requirement entries are matched by position: the first card goes to the first
    // entry, the second to the second. This relies on the staff having no more cards than the
    // panel has entries.
    auto place = places.begin();
    for (const CardRef& chosen : staff)
    {
        // Selecting the entry comes first, so that the card tapped next goes to this place.
        co_await Finger::Tap(&(*place++)->GetObject(), "UI_Select");
        co_await Errands::TapCard(UIPanelIds::Mansion_Operations, chosen);
    }
    co_await Finger::Tap(UIPanelIds::Mansion_Operations, "UI_LaunchOperation");
    co_await Errands::GoBack();
}

// In their order. He has everybody back at once whom he has the gold for.
bool FSM_BalanceBot::Query_Mansion_Operation()
{
    // The tasks below all begin by opening this room, so without it there is nothing to try.
    if (!Service::Get<MansionService>().IsRoomUnlocked(MansionRoomType::WarRoom))
        return false;
    const auto& operations = Service::Get<OperationService>();
    for (int i = 0; i < int(operations.Operations().size()); ++i)
    {
        if (operations.IsRepeating(i) && operations.Operations()[size_t(i)].RepeatingQuestData.empty())
            continue; // it has nothing more to do
        switch (operations.GetState(i))
        {
        case OperationState::Completed:
            return RunAsyncTask(Async_Mansion_PressInList(i, "UI_OpenOperation"), "Claim Operation");
        case OperationState::InProgress:
            // This break leaves the switch and not the loop, so the operations after this one
            // still get their turn.
            if (operations.GetMinutesLeft(i) < 1)
                break; // they are back before he has found the button
            // A commercial costs no gold, so it is tried before the paid skip.
            if (CanWatch(PlacementId::MANSION_OPERATION_SKIP))
                return RunAsyncTask(Async_Mansion_PressInList(i, "UI_WatchAd"), "Watch For Operation");
            if (CurrencyService::CanAfford(CurrencyTypes::Hard, operations.GetSkipCost(i)))
                return RunAsyncTask(Async_Mansion_PressInList(i, "UI_SkipOperation_Purchase"), "Skip Operation");
            break;
        case OperationState::Unlocked:
            // An empty staff means that the operation can't be manned now, and the search goes on.
            if (const OperationService::Staff staff = operations.FindStaff(i); !staff.empty())
                return RunAsyncTask(Async_Mansion_StartOperation(i, staff), "Start Operation");
            break;
        case OperationState::Locked:
            break;
        }
    }
    return false;
}
