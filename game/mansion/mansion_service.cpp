/*
 * Runs the economy of the house: which rooms are open, what they have made and how their furniture
 * gets on. The player's part lies in the save as one record per room, the figures in
 * mansionSettings. What waits in a room isn't stored but worked out from its rate and the time
 * since the last claim, so whoever changes a rate must also mend that time. UnlockRoom,
 * SkipUpgrade and work that has run out in UpdateScene meet in CompleteUpgrade, which raises the
 * level, saves, and tells listeners and the house.
 */
#include "game/mansion/mansion_service.h"

#include "engine/core/value_types.h"
#include "engine/loop/guard.h"
#include "engine/scene/scene_value_types.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/quillton_behaviour_service.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_text.h"
#include "game/mansion/operation_service.h"
#include "game/mansion/panels/pnl_mansion_room_currency.h"
#include "game/mansion/room_clock.h"
#include "game/records/audio_cues.h"
#include "game/records/game_events.h"
#include "game/state/currency_service.h"
#include "game/state/first_gifts.h"
#include "game/state/flyout_service.h"
#include "game/state/openings.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/hud.h"

#include <cmath>

DESCRIBE(MansionService)
{
    c.Extends<QuilltonBehaviour, IServiceStandard>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(mansionSettings);
}

using Category = MansionRoomCategory;

// A reference into the save, so whatever is written through it is part of the next SaveGame.
static auto& Records()
{
    return SaveGameService::SaveData().mansionRooms;
}

// A copy, for reading: changes to it are lost, and writers go through Records() instead. A room
// without a record yields a default one, and asking doesn't add it to the save.
static MansionRoomData RecordOf(const MansionRoomSettings& room)
{
    return UvUtils::GetOrDefault(Records(), room.type);
}

// The start

void MansionService::InitEssentials()
{
    IRoseGarden::Active = this;
    mansionSettings->LoadCurrencySettingsFromCsv();
    EventManager::Listen<UserLoggedInEvent>({this, &MansionService::OnUserLoggedIn});
    // Takes back the AddUpdate of OnUserLoggedIn, so UpdateScript doesn't run between two players.
    EventManager::Listen<UserLoggingOutEvent>(
        {this, [this] { Service::Get<QuilltonBehaviourService>().RemoveUpdate(*this); }});
    EventManager::Listen<NavBackEvent>({this, [this] { ClearCameraFocus(); }});
    auto onDebtLadderClosed = [this] { ClearCameraFocus(); };
    EventManager::Listen("OnDebtLadderClosed", {this, onDebtLadderClosed}); // so the garden is left
}

// He has some rooms from the start, whatever his save says.
void MansionService::OnUserLoggedIn()
{
    mansionSettings->LoadCurrencySettingsFromCsv(); // whoever played before may have had other figures
    // try_emplace leaves a record that is already there alone, with its level and times. The count
    // tells whether something was added, and only then is it worth saving.
    const size_t count = Records().size();
    for (const Room& room : mansionSettings->roomSettings)
        if (room.startUnlocked)
            Records().try_emplace(room.type, MansionRoomData{.level = 1});
    if (Records().size() > count)
        SaveGameService::SaveGame();
    Service::Get<QuilltonBehaviourService>().AddUpdate(*this);
}

void MansionService::UpdateScript()
{
    // Looks the record up with find because the index operator would create one, and
    // IsRoomUnlocked takes the mere presence of a record for an open room.
    for (const Room& room : mansionSettings->roomSettings)
        if (auto record = Records().find(room.type); record != Records().end())
            RoomClock::Mend(record->second, Service::Get<TimeService>().TimeUTC(), GetUpgradeTimeMinutes(room));
}

// Which rooms are open

LocID MansionService::GetRoomName(MansionRoomType type)
{
    return ToText(type);
}

const MansionRoomData* MansionService::GetRoomData(MansionRoomType type)
{
    // Points at the record in the save itself, unlike RecordOf, and is null for a room that has
    // none.
    const auto record = Records().find(type);
    return record == Records().end() ? nullptr : &record->second;
}

MansionRoomState MansionService::GetRoomUnlockedState(const Room& room)
{
    // The city comes first: a room beyond it is Locked even if it has a record. IsRoomUnlocked
    // doesn't ask about the city, so the two can differ.
    if (!Openings::HasReached(room.cityLevelRequired))
        return MansionRoomState::Locked;
    return RecordOf(room).level > 0 ? MansionRoomState::Unlocked : MansionRoomState::Unlockable;
}

bool MansionService::IsRoomUnlocked(MansionRoomType type) const
{
    return GetRoomData(type);
}

bool MansionService::IsRoomReadyToUnlock(MansionRoomType type) const
{
    const auto& rooms = mansionSettings->roomSettings;
    const int place = UvUtils::FindIndex(rooms, [&](const Room& room) { return room.type == type; });
    // The order of roomSettings counts here: the first room is ready from the start, a later one
    // as soon as the room before it has a record. A type that isn't in the list is not ready.
    return place == 0 || (place > 0 && IsRoomUnlocked(rooms[size_t(place - 1)].type));
}

bool MansionService::IsNextRoomToUnlock(MansionRoomType type) const
{
    return !IsRoomUnlocked(type) && IsRoomReadyToUnlock(type);
}

bool MansionService::IsRoomAwaitingFirstCollection(MansionRoomType type) const
{
    const Room* room = FindRoomById(type);
    // A lastClaimTicks of -1 marks a room from which nothing has been collected yet.
    // GetRoomCurrentCurrency and the fill treat it as a case of its own.
    return room && GetRoomUnlockedState(*room) == MansionRoomState::Unlocked && RecordOf(*room).lastClaimTicks == -1;
}

int MansionService::GetArtStateIndex(const Room& room) const
{
    // The answer is a bool that becomes index 0 or 1, whatever the level.
    if (room.visualUnlockOnly)
        return Openings::HasReached(room.cityLevelRequired);
    if (room.startUnlocked)
        return 3;
    const int level = RecordOf(room).level;
    const auto& milestones = room.visualMilestoneLevels;
    // Counts the milestones reached, which needs them in rising order. With 1, 5 and 10, level 4
    // gives 1, level 5 gives 2, and level 10 finds none ahead and gives 3.
    const auto ahead = std::ranges::find_if(milestones, [&](int milestone) { return milestone > level; });
    return level == 0 ? 0 : int(ahead - milestones.begin());
}

bool MansionService::IsAtVisualUpgradeMilestone(const Room& room) const
{
    const int level = RecordOf(room).level;
    // Level 0 counts too, as the first purchase changes the look of the room.
    return level == 0 || UvUtils::Contains(room.visualMilestoneLevels, level);
}

void MansionService::UnlockRoom(const Room& room)
{
    // Opening costs nothing and takes no time: it is an upgrade from level 0 to 1 that is complete
    // at once. In the other two states the call does nothing.
    if (GetRoomUnlockedState(room) == MansionRoomState::Unlockable)
        CompleteUpgrade(room);
}

// What they make. A room whose currency has no settings makes nothing.

double MansionService::GetCurrencyPerMinuteForRoom(const Room& room) const
{
    // Roses don't go by the level of the room but by the debts, so their rate comes from
    // RewardService.
    if (room.currencyType == CurrencyTypes::Capo)
        return Service::Get<RewardService>().GetShootoutRewards_Roses_DC();
    const auto* made = mansionSettings->GetCurrencySettings(room.currencyType);
    return made ? made->GetCurrencyPerMinuteForRoom(RecordOf(room)) : 0;
}

double MansionService::GetNextCurrencyPerMinuteForRoom(const Room& room) const
{
    // Here the next step is the next debt, not the next level.
    if (room.currencyType == CurrencyTypes::Capo)
        return Service::Get<RewardService>().GetShootoutRewards_Roses_DC(
            SaveGameService::SaveData().DebtCollectorIndex + 1);
    const auto* made = mansionSettings->GetCurrencySettingsLevelled(room.currencyType);
    return made ? made->GetNextCurrencyPerMinuteForRoom(RecordOf(room)) : 0;
}

double MansionService::GetMaxGenerationTimeMins(const Room& room) const
{
    const auto* made = mansionSettings->GetCurrencySettings(room.currencyType);
    return made ? double(made->GetMaxGenerationTimeMins()) : 0;
}

double MansionService::GetRoomTimeSinceCurrencyClaimMins(const Room& room) const
{
    return RoomClock::MinutesSinceClaim(RecordOf(room), Service::Get<TimeService>().TimeUTC());
}

double MansionService::GetRoomCurrentCurrency(const Room& room) const
{
    const double rate = GetCurrencyPerMinuteForRoom(room);
    const auto* made = mansionSettings->GetCurrencySettings(room.currencyType);
    // Until the first claim a fixed amount waits, however long ago the room was opened. A room
    // without a rate doesn't get it.
    if (made && rate > 0 && RecordOf(room).lastClaimTicks == -1)
        return made->initialAmountOnUnlock;
    // Time beyond the limit brings nothing: at 2 a minute and a limit of 240 minutes, 90 minutes
    // give 180, but 300 give 480.
    return rate * std::min(GetMaxGenerationTimeMins(room), GetRoomTimeSinceCurrencyClaimMins(room));
}

double MansionService::GetRoomMaxCurrency(const Room& room) const
{
    return GetCurrencyPerMinuteForRoom(room) * GetMaxGenerationTimeMins(room);
}

float MansionService::GetRoomCurrencyNormalisedProgress(const Room& room) const
{
    // Before the first claim the fill is either 1 or 0, so a fixed first amount shows as a full
    // room.
    if (RecordOf(room).lastClaimTicks == -1)
        return GetRoomCurrentCurrency(room) > 0;
    const double longest = GetMaxGenerationTimeMins(room);
    return longest > 0 ? float(std::min(1.0, GetRoomTimeSinceCurrencyClaimMins(room) / longest)) : 0;
}

LocStruct MansionService::WhenIsFull(const Room& room) const
{
    const float fill = GetRoomCurrencyNormalisedProgress(room);
    if (fill >= 1)
        return "Full";
    // The work still ahead is added to the time missing: at a limit of 240 minutes, a fill of 0.25
    // and 30 minutes of work it is 180 + 30 = 210.
    const double left = GetMaxGenerationTimeMins(room) * double(1 - fill) + GetUpgradeMinutesLeft(room);
    return {"Room_FullIn", {MansionText::Duration(left)}};
}

LocStruct MansionService::WhenGardenIsFull() const
{
    // Relies on the settings having a Garden, as the result of the search is used without a test.
    return WhenIsFull(*FindRoomById(MansionRoomType::Garden));
}

// The more debts are settled, the sooner the next rose is there: one alone would always lie before the ladder.
bool MansionService::HasSomethingToCollect(const Room& room) const
{
    static constexpr float least = 1 / 20.0f; // of what the Garden holds
    const bool leadsToDebts = room.category == MansionRoomCategory::DebtCollection;
    // One whole piece is enough elsewhere. If the Garden fills in 240 minutes, at least 12 of them
    // must have passed as well.
    return GetRoomCurrentCurrency(room) >= 1 && (!leadsToDebts || GetRoomCurrencyNormalisedProgress(room) >= least);
}

void MansionService::CollectRoomCurrency(const Room& room, std::optional<glm::vec2> from)
{
    // Limits what is seen, not what is paid: 350 are paid in full while 20 fly. An amount below 1
    // is paid without a flyout.
    static constexpr double maxCurrencyFlyouts = 20;
    // Has to be read before the clock is set back, since afterwards nothing would be waiting.
    const double amount = GetRoomCurrentCurrency(room);
    if (amount <= 0)
        return;
    RoomClock::SetMinutesSinceClaim(Records()[room.type], Service::Get<TimeService>().TimeUTC(), 0);
    Service::Get<RewardService>().Pay(RewardBundles::Money(room.currencyType, amount),
                                      {.name = "MansionRoom", .item = room.name});
    if (amount >= 1)
        EventManager::FireGuarded(
            FlyoutService::FlyoutEvent_RequestPlay{.rewardType = GetCurrencyFlyoutTarget(room.currencyType),
                                                   .amount = int(std::min(amount, maxCurrencyFlyouts)),
                                                   .startPos = from},
            this);
}

int MansionService::CountWaiting() const
{
    auto isWaiting = [&](const Room& room)
    {
        const MansionRoomState state = GetRoomUnlockedState(room);
        // A room counts when it is full, not as soon as something could be collected. One room to
        // open, two full ones and one quest completed make 4.
        return state == MansionRoomState::Unlockable ||
               (state == MansionRoomState::Unlocked && GetRoomCurrencyNormalisedProgress(room) >= 1);
    };
    return int(std::ranges::count_if(mansionSettings->roomSettings, isWaiting)) +
           Service::Get<OperationService>().CountIn(OperationState::Completed);
}

// Furniture

int MansionService::GetRoomLevel(const Room& room) const
{
    const MansionRoomData record = RecordOf(room);
    const auto* made = mansionSettings->GetCurrencySettingsLevelled(room.currencyType);
    // Levelled settings may read the level from the record in their own way, so this can differ
    // from the record.level that costs and durations use.
    return made ? made->GetLevel(record) : record.level;
}

int MansionService::GetMaxLevelForRoom(const Room& room) const
{
    const auto* made = mansionSettings->GetCurrencySettingsLevelled(room.currencyType);
    // A maximum of 0 keeps CanUpgrade false for rooms without levelled settings.
    return made ? made->MaxLevel() : 0;
}

int MansionService::GetNextLevelRequirementForRoom(const Room& room) const
{
    const auto* made = mansionSettings->GetCurrencySettingsLevelled(room.currencyType);
    return made ? made->GetNextLevelRequirementForRoom(RecordOf(room)) : 0;
}

double MansionService::GetUpgradeCost(const Room& room) const
{
    const int level = RecordOf(room).level;
    // The exponent is the level itself: with a base of 100 and a coefficient of 1.5, level 1 pays
    // 100, level 2 pays 225 and level 3 pays 337.5.
    return level <= 1 ? room.upgradeCostBase : room.upgradeCostBase * std::pow(room.upgradeCostCoefficient, level);
}

double MansionService::GetUpgradeTimeMinutes(const Room& room) const
{
    const auto* made = mansionSettings->GetCurrencySettingsLevelled(room.currencyType);
    if (!made)
        return 0;
    const int more = RecordOf(room).level - 1;
    // The first furniture, bought at level 1, takes the base time. With 30 minutes, 20 more per
    // level and a cap of 60, level 2 takes 50, and level 3 takes 60 instead of 70.
    return std::min(made->upgradeDurationCap, made->upgradeDurationBase + made->upgradeDurationPerLevel * float(more));
}

int MansionService::GetUpgradeSkipCost(const Room& room) const
{
    // While the free gift is there the armory costs 0; SkipUpgrade still goes through Spend with
    // that and uses the gift up afterwards.
    if (room.type == MansionRoomType::Armory && FirstGifts::IsFree(FTUEFlags::freeFurnitureSkip))
        return 0;
    const auto* made = mansionSettings->GetCurrencySettingsLevelled(room.currencyType);
    return made ? made->skipCostPerLevel * RecordOf(room).level : 0;
}

double MansionService::GetUpgradeMinutesLeft(const Room& room) const
{
    return RoomClock::WorkMinutesLeft(RecordOf(room), Service::Get<TimeService>().TimeUTC());
}

bool MansionService::CanUpgrade(const Room& room) const
{
    const MansionRoomData record = RecordOf(room);
    // Level 0 is left to UnlockRoom, and a room at work must finish before the next furniture is
    // bought.
    return room.category == Category::Currency_Upgradable && record.level > 0 && !record.IsUpgrading() &&
           record.level < GetMaxLevelForRoom(room);
}

bool MansionService::StartUpgrade(const Room& room)
{
    // Spend stands last, so no money goes when the room can't be upgraded. When it fails, the
    // record is still untouched.
    if (!CanUpgrade(room) ||
        !Service::Get<CurrencyService>().Spend(CurrencyTypes::Mansion, GetUpgradeCost(room), "mansion_room_upgrade"))
        return false;
    RoomClock::StartWork(Records()[room.type], Service::Get<TimeService>().TimeUTC(), GetUpgradeTimeMinutes(room));
    SaveGameService::SaveGame();
    if (room.type == MansionRoomType::Armory)
        EventManager::FireGuarded("ArmoryWorkStarted", this);
    return true;
}

bool MansionService::SkipUpgrade(const Room& room)
{
    // Settled before FirstGifts::Take below, which would otherwise use up the gift that makes it
    // free.
    const int cost = GetUpgradeSkipCost(room);
    if (!RecordOf(room).IsUpgrading() ||
        !Service::Get<CurrencyService>().Spend(CurrencyTypes::Hard, cost, "skip_mansion_room_upgrade_timer"))
        return false;
    if (room.type == MansionRoomType::Armory)
        FirstGifts::Take(FTUEFlags::freeFurnitureSkip);
    CompleteUpgrade(room);
    return true;
}

bool MansionService::StartMeeting(const Room& room, const Attendees& capos, double cost)
{
    // An empty seat stops the meeting before money is spent.
    if (UvUtils::Contains(capos, nullptr) ||
        !Service::Get<CurrencyService>().Spend(CurrencyTypes::Soft, cost, "meeting"))
        return false;
    // The place in the list becomes the seat in the room, so the order of capos matters.
    for (int slot = 0; slot < int(capos.size()); ++slot)
        capos[size_t(slot)]->assignedMansionRoom = {room.type, slot};
    SaveGameService::SaveGame();
    EventManager::FireGuarded(MansionEvent{"Meeting", room.name, "STARTED"}, this);
    return true;
}

void MansionService::CompleteUpgrade(const Room& room)
{
    CompleteUpgrade(room, RecordOf(room).level + 1);
}

void MansionService::CompleteUpgrade(const Room& room, int level)
{
    const DateTime now = Service::Get<TimeService>().TimeUTC();
    // Asked while the record still has its old level; after the change the answer would belong to
    // the level after the next.
    const double nextRate = GetNextCurrencyPerMinuteForRoom(room);
    // Creates the record if the room is new, and is a reference, so the changes below go straight
    // into the save.
    MansionRoomData& record = Records()[room.type];
    const bool isFirstPurchase = record.level == 0;
    // It may have been ready for hours before he came.
    const DateTime ready = record.IsUpgrading() ? std::min(now, DateTime{record.upgradeEndTicks}) : now;
    // What waits is worked out with the old rate and the old times, so this must come before
    // EndWork and before the new level. It stops at the moment the work was ready, not now.
    const double waiting = GetCurrencyPerMinuteForRoom(room) *
                           std::min(GetMaxGenerationTimeMins(room), RoomClock::MinutesSinceClaim(record, ready));
    RoomClock::EndWork(record, ready);
    record.level = level;
    if (room.category == Category::Currency_Upgradable || room.category == Category::Currency_LevelBased)
    {
        // What waits there stays, and grows on faster.
        record.currencyPerMinute = nextRate;
        const double rate = GetCurrencyPerMinuteForRoom(room);
        // Turns the amount back into time at the new rate: 120 that waited at 2 a minute become 40
        // minutes at 3 a minute, which is 120 again. A room never collected from keeps its -1, and
        // with it the fixed first amount.
        if (record.lastClaimTicks != -1)
            RoomClock::SetMinutesSinceClaim(record, ready, rate > 0 ? waiting / rate : 0);
    }
    const bool bringsCar = isFirstPurchase && room.type == MansionRoomType::Garage;
    if (bringsCar)
        SaveGameService::SaveData().collectedCars.push_back(std::make_shared<CarData>());
    // Level, times and car go into one save before the first event below is fired, so listeners
    // meet the finished state.
    SaveGameService::SaveGame();
    if (bringsCar)
        EventManager::FireGuarded(TextNotificationData{.locId = "Car_Arrived", .Duration = 6}, this);

    if (isFirstPurchase)
    {
        EventManager::FireGuarded(MansionEvent{"RenovateRoom", room.name}, this);
        EventManager::FireGuarded(Au_MansionRoomUnlock{}, this);
    }
    EventManager::FireGuarded(Au_UpgradeRoom{}, this);
    // The house merely shows what is already saved; nobody waits for its flow, and with no house
    // open the upgrade counts all the same.
    if (IMansionScene::Active)
        RunGuarded("the house", [&] { IMansionScene::Active->UpgradeFlow(room.type, isFirstPurchase).Forget(); });
}

// Screens

PanelID MansionService::GetPanelOfRoom(const Room& room)
{
    switch (room.category)
    {
    case Category::Currency_Upgradable:
        return UIPanelIds::Mansion_RoomCurrency;
    case Category::Currency_LevelBased:
        return UIPanelIds::Mansion_DonsOffice;
    case Category::Currency_Fixed:
        return UIPanelIds::Mansion_Room;
    case Category::Operations:
        return UIPanelIds::Mansion_OperationsList;
    case Category::DebtCollection:
        return UIPanelIds::Mansion_DebtCollectors;
    default:
        // A category without a window gets an empty id, which ShowPanelOfRoom takes as nothing to
        // show.
        return {};
    }
}

void MansionService::ShowPanelOfRoom(const Room& room) const
{
    const PanelID panel = GetPanelOfRoom(room);
    if (panel.IsNone())
        return;
    // One window serves the various upgradable rooms, so it must be told which one it stands for.
    // For a window of another class the cast gives null, and it is just shown.
    if (auto* window = dynamic_cast<PNL_MansionRoomCurrency*>(&Service::Get<DunmarrowUIPanelService>().Show(panel)))
        window->Refresh(room);
}

// The house

void MansionService::UpdateScene()
{
    Service::Get<OperationService>().QueryOperationProgress();
    for (const Room& room : mansionSettings->roomSettings)
        if (RecordOf(room).IsUpgrading() && GetUpgradeMinutesLeft(room) == 0)
            CompleteUpgrade(room);
    // The scene comes last and so sees the rooms whose work has just been completed.
    if (IMansionScene::Active)
        IMansionScene::Active->UpdateScene();
}

void MansionService::ClearCameraFocus()
{
    // Going back or closing the debt ladder may also happen outside the house, where there is
    // nothing to clear.
    if (IMansionScene::Active)
        IMansionScene::Active->ClearSelection();
}

void MansionService::SetCameraInputsActive(bool active)
{
    if (IMansionScene::Active)
        IMansionScene::Active->SetCameraInputsActive(active);
}
