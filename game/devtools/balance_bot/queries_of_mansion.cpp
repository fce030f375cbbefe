#include "engine/scene/world.h"
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/framework/services/service.h"
#include "game/mansion/house/mansion_room_art.h"
#include "game/mansion/house/ws_mansion_room_currency.h"
#include "game/mansion/mansion_service.h"
#include "game/records/global_state.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>

// Between city and mansion

static bool IsAtHome()
{
    return MansionService::SceneActive() && !Errands::IsAnythingOpen();
}

static Task<> Async_NavigateToMansion()
{
    co_await Errands::TapTab(NavigationTarget::Mansion);
    co_await Errands::WaitFor("the mansion", &IsAtHome);
    FSM_BalanceBot::ChangeState_Mansion();
}

// Once a visit, for what lies in the rooms.
bool FSM_BalanceBot::Query_City_NavigateToMansion()
{
    return Errands::AreTabsOpen() && MansionSettings::IsMansionOpen() &&
           !std::exchange(hasBeenAtHomeInThisVisit, true) &&
           RunAsyncTask(Async_NavigateToMansion(), "Navigate To Mansion");
}

static Task<> Async_NavigateToCity()
{
    co_await Errands::TapTab(NavigationTarget::City);
    co_await Errands::WaitFor("the city", &Errands::IsInCity);
    FSM_BalanceBot::ChangeState_City();
}

bool FSM_BalanceBot::Query_Mansion_NavigateToCity()
{
    return RunAsyncTask(Async_NavigateToCity(), "Navigate To City");
}

// Rooms: a tap opens one, and later fetches what it has made.

static constexpr double minutesWorthATap = 1;

static bool HasSomething(const WS_MansionRoomCurrency& bubble)
{
    const MansionRoomSettings& room = bubble.Room().Settings();
    const MansionRoomData* record = MansionService::GetRoomData(room.type);
    switch (MansionService::GetRoomUnlockedState(room))
    {
    case MansionRoomState::Unlockable:
        return true;
    case MansionRoomState::Unlocked:
        return room.currencyType != CurrencyTypes::Invalid && !(record && record->IsUpgrading()) &&
               Service::Get<MansionService>().GetRoomCurrentCurrency(room) >= 1 &&
               Service::Get<MansionService>().GetRoomTimeSinceCurrencyClaimMins(room) >= minutesWorthATap;
    default:
        return false;
    }
}

static Task<> Async_TapRoom(Ref<SceneObject> bubble)
{
    co_await Finger::Tap(bubble);
}

bool FSM_BalanceBot::Query_Mansion_CollectRoomIncome()
{
    for (const WS_MansionRoomCurrency* bubble : World::Current().FindAll<WS_MansionRoomCurrency>())
        if (HasSomething(*bubble) && Finger::CanReach(bubble->GetObject()))
            return RunAsyncTask(Async_TapRoom(&bubble->GetObject()),
                                Format("Tap Room: {0}", bubble->Room().Settings().type));
    return false;
}

void FSM_BalanceBot::Mansion_Priority_None()
{
    static constexpr Query inOrder[] = {&Query_Mansion_CollectRoomIncome, &Query_Mansion_DebtCollection,
                                        &Query_Mansion_NavigateToCity};
    TryInOrder(inOrder);
}
