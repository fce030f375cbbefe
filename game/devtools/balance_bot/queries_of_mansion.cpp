/*
 * Brings the automated player to the mansion and back, and looks after its rooms: unlocking them,
 * collecting what they have made and upgrading them. Query_City_NavigateToMansion decides whether
 * the way is worth it, and its task changes the state once the mansion is on screen. There
 * Mansion_Priority_None lists the queries in order of importance, ending with the way back to the
 * city. The room queries share one pattern: walk through the room settings, take the first room
 * that qualifies and hand its taps to a task.
 */
#include "engine/scene/world.h"
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/framework/services/service.h"
#include "game/mansion/house/mansion_room_art.h"
#include "game/mansion/house/ws_mansion_room_currency.h"
#include "game/mansion/mansion_service.h"
#include "game/missions/mission_service.h"
#include "game/records/global_state.h"
#include "game/state/boost_service.h"
#include "game/state/currency_service.h"
#include "game/state/openings.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>

static const MansionService& Mansion()
{
    return Service::Get<MansionService>();
}

// The way there

static bool IsAtHome()
{
    return MansionService::SceneActive() && !Errands::IsAnythingOpen();
}

// What the three purchases of a player who pays would give him
static void AddPurchaseBoosts()
{
    // In minutes, four days are 5760 and a week is 10080.
    static constexpr int fourDays = 4 * 24 * 60, week = 7 * 24 * 60; // minutes
    auto& boosts = Service::Get<BoostService>();
    // Each boost is checked by itself, so one that has run out is renewed while the other still
    // runs, and repeated visits don't pile them up.
    if (!boosts.IsBoostActive(BoostType::IAP_BuildingIncome))
        boosts.AddBoost(BoostType::IAP_BuildingIncome, 2, fourDays, BoostService::noLimit);
    if (!boosts.IsBoostActive(BoostType::IAP_OfflineEarningsCap))
        boosts.AddBoost(BoostType::IAP_OfflineEarningsCap, 1, week, BoostService::noLimit);
}

Task<> FSM_BalanceBot::Async_NavigateToMansion()
{
    co_await Errands::TapTab(NavigationTarget::Mansion);
    // Waits for the scene and for every panel to be gone, because the mansion's queries begin
    // right after the change of state and need the rooms within reach.
    co_await Errands::WaitFor("the mansion", &IsAtHome);
    if (hasPurchaseBoosts && Openings::IsOpen(Feature::IncomeForPlayMoney))
        AddPurchaseBoosts();
    ChangeState_Mansion();
}

// A card that what lies in a room would complete
static bool IsMetByRooms(const MissionRef& mission)
{
    if (mission->ConditionType != MissionCondition::Collect_X_Currency_Y)
        return false;
    // Adds up what waits in all unlocked rooms of the right currency. A card at 40 of 100 is met
    // by rooms holding 35 and 30, since 105 is enough; with the 35 alone it would stand at 75 and
    // the trip wouldn't count.
    double waiting = 0;
    for (const MansionRoomSettings& room : Mansion().Settings().roomSettings)
        if (room.currencyType == mission->currency && Mansion().IsRoomUnlocked(room.type))
            waiting += Mansion().GetRoomCurrentCurrency(room);
    const Mission::Progress progress = Service::Get<MissionService>().GetProgress(*mission);
    return progress.current + waiting >= progress.max;
}

static bool CanOpenRoom()
{
    return std::ranges::any_of(Mansion().Settings().roomSettings, [](const MansionRoomSettings& room)
                               { return MansionService::GetRoomUnlockedState(room) == MansionRoomState::Unlockable; });
}

// Once a visit for whatever lies there, also when he is too weak for a fight; and whenever there is more to do.
bool FSM_BalanceBot::Query_City_NavigateToMansion()
{
    // This comes before the flag is touched, so the one free trip of a visit isn't used up while
    // the tabs are closed or the mansion isn't open yet.
    if (!Errands::AreTabsOpen() || !Openings::IsOpen(Feature::Mansion))
        return false;
    // The exchange marks the trip as made and returns the old value. On the first call of a visit
    // that alone is reason enough and the rest is skipped; later calls need a room to open, a card
    // the rooms would complete, or a debt to collect.
    return (!std::exchange(hasBeenAtHomeInThisVisit, true) || CanOpenRoom() ||
            std::ranges::any_of(Errands::UnmetMissions(), &IsMetByRooms) || CanRunDebtCollector()) &&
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
    // Sets no condition of its own, which is why it belongs at the very end of the list in
    // Mansion_Priority_None.
    return RunAsyncTask(Async_NavigateToCity(), "Navigate To City");
}

// Rooms: a tap on what floats over one opens it, and later fetches what it has made.

static Task<> Async_TapRoom(Ref<SceneObject> bubble)
{
    co_await Finger::Tap(bubble);
}

// Finds what floats over a room by the room's type, and only if a finger can reach it. Null means
// there is nothing to tap, and the callers go on to the next room.
static Ref<SceneObject> FindBubble(const MansionRoomSettings& room)
{
    for (const WS_MansionRoomCurrency* bubble : World::Current().FindAll<WS_MansionRoomCurrency>())
        if (bubble->Room().Type() == room.type && Finger::CanReach(bubble->GetObject()))
            return &bubble->GetObject();
    return nullptr;
}

bool FSM_BalanceBot::Query_Mansion_UnlockRoom()
{
    for (const MansionRoomSettings& room : Mansion().Settings().roomSettings)
        if (MansionService::GetRoomUnlockedState(room) == MansionRoomState::Unlockable)
            if (const Ref<SceneObject> bubble = FindBubble(room))
                return RunAsyncTask(Async_TapRoom(bubble), "Unlock Mansion Room: " + room.name);
    return false;
}

// At least what it makes in a minute
static bool HasSomething(const MansionRoomSettings& room)
{
    // A room may have no record, which counts as not being upgraded.
    const MansionRoomData* record = MansionService::GetRoomData(room.type);
    const double waiting = Mansion().GetRoomCurrentCurrency(room);
    // The threshold keeps him from tapping the same room for every trickle: one that makes 12 a
    // minute is left alone at 11 and emptied from 12 on.
    return Mansion().HasSomethingToCollect(room) && waiting >= Mansion().GetCurrencyPerMinuteForRoom(room) &&
           !(record && record->IsUpgrading());
}

bool FSM_BalanceBot::Query_Mansion_CollectRoomIncome()
{
    for (const MansionRoomSettings& room : Mansion().Settings().roomSettings)
        if (HasSomething(room))
            if (const Ref<SceneObject> bubble = FindBubble(room))
                return RunAsyncTask(Async_TapRoom(bubble), "Collect Room Income: " + room.name);
    return false;
}

// Furniture

static Task<> Async_Mansion_UpgradeRoom(const MansionRoomSettings& room)
{
    // The reference is used only up to the first wait. The type is copied, and the room is looked
    // up again through it once the upgrade has been tapped.
    const MansionRoomType type = room.type;
    const PanelID window = MansionService::GetPanelOfRoom(room);
    co_await Errands::OpenRoom(type, window);
    co_await Finger::Tap(window, "UI_UpgradeBtn");
    // One purchase uses up the flag, and Query_Mansion_UpgradeRoom declines until it is set again.
    FSM_BalanceBot::buysFurnitureNext = false;
    // Skipping the wait is optional: without enough gold the upgrade simply runs its time.
    if (CurrencyService::CanAfford(CurrencyTypes::Hard, Mansion().GetUpgradeSkipCost(*Mansion().FindRoomById(type))))
        co_await Finger::Tap(window, "UI_SkipBtn");
    co_await Errands::GoBack();
}

// Asks whether any room can be upgraded at all. The price is compared with his Mansion currency in
// Query_Mansion_UpgradeRoom.
bool FSM_BalanceBot::CanFurnish()
{
    return std::ranges::any_of(Mansion().Settings().roomSettings,
                               [](const MansionRoomSettings& room) { return Mansion().CanUpgrade(room); });
}

bool FSM_BalanceBot::Query_Mansion_UpgradeRoom()
{
    if (!buysFurnitureNext)
        return false;
    // The first affordable room in the order of the settings wins, not the cheapest one.
    for (const MansionRoomSettings& room : Mansion().Settings().roomSettings)
        if (Mansion().CanUpgrade(room) &&
            CurrencyService::CanAfford(CurrencyTypes::Mansion, Mansion().GetUpgradeCost(room)))
            return RunAsyncTask(Async_Mansion_UpgradeRoom(room), "Upgrade Mansion Room: " + room.name);
    return false;
}

// What lies in the rooms comes first: it makes people stronger for the debts.
void FSM_BalanceBot::Mansion_Priority_None()
{
    // The order matters: rooms are emptied before anything is spent, capos, perks and weapons are
    // improved before furniture is bought, and debts come after all of these.
    static constexpr Query inOrder[] = {
        &Query_City_MissionClaim,      &Query_Mansion_UnlockRoom,       &Query_Mansion_CollectRoomIncome,
        &Query_City_Briefcase,         &Query_City_EquipmentCase,       &Query_City_TimedStore,
        &Query_City_HUDOffer,          &Query_Mansion_Operation,        &Query_City_CapoUpgrade_Level,
        &Query_City_CapoUpgrade_Rank,  &Query_City_EquipPerk,           &Query_City_PerkUpgrade_Level,
        &Query_City_EquipWeapon,       &Query_City_WeaponUpgrade_Level, &Query_Mansion_UpgradeRoom,
        &Query_Mansion_DebtCollection, &Query_Mansion_NavigateToCity};
    TryInOrder(inOrder);
}
