#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enum_names.h"
#include "game/records/item_kinds.h"

#include <optional>
#include <string>
#include <vector>

template <class T>
class Class;

ENUM(MansionRoomType, Foyer, Lounge, Kitchen, Armory, DiningRoom, WineCellar, Garage, Office, Gym, Library, GamingRoom,
     Garden, ArtRoom, WarRoom);

// A room that the player has unlocked. Times are ticks of the game's clock.
struct MansionRoomData
{
    int level = 0;
    std::int64_t upgradeEndTicks = -1; // -1: no upgrade runs
    std::int64_t lastClaimTicks = -1;  // -1: never collected
    double currencyPerMinute = 0;

    bool IsUpgrading() const { return upgradeEndTicks != -1; }

    static void Describe(Class<MansionRoomData>& c);
};

// One quest of a mansion operation, with whom and what was sent on it.
struct MansionOperationQuestProgress
{
    bool completeFlagged = false; // its completion has been handled
    std::optional<std::vector<int>> assignedCapos;
    std::optional<std::vector<std::string>> assignedWeapons;
    std::optional<std::vector<PerkType>> assignedPerks; // of old saves
    std::optional<std::vector<PerkId>> assignedPerksById;
    bool questClaimed = false;
    std::int64_t questEndTime_Ticks = 0; // 0: not started

    bool questInProgress(DateTime now) const;
    bool questCompleted(DateTime now) const;
    TimeSpan questRemainingTime(DateTime now) const; // negative once it has ended

    static void Describe(Class<MansionOperationQuestProgress>& c);
};

// An operation: its main quests one after another, then repeating ones for ever.
struct MansionOperationData
{
    std::optional<std::vector<MansionOperationQuestProgress>> mainQuests;
    std::optional<std::vector<MansionOperationQuestProgress>> repeatingQuests;
    int repeatingQuestIndex = -1; // -1: none is chosen
    int repeatingRewardIndex = -1;
    int repeatingQuestNumber = 0;
    int repeatingRewardIndex_CapoCard = -1;
    int repeatingRewardIndex_WeaponCard = -1;
    int repeatingRewardIndex_PerkCard = -1;
    int repeatingRewardIndex_CapoToken = -1;

    // The quest to be done now. Draws the next repeating quest when none is chosen; null when there is none.
    MansionOperationQuestProgress* activeQuest();
    bool isQuestActive(DateTime now) const;
    bool AllMainQuestsComplete() const;
    bool IsRepeating() const; // also while somebody is out on a repeating quest and a new main one waits

    static void Describe(Class<MansionOperationData>& c);
};

// What the player did in the mansion, for the reports.
struct MansionEvent
{
    std::string mansionEventType;      // "RenovateRoom", "Meeting" or "HireCapo"
    std::string mansionEventTypeValue; // the room's name, or the rarity of whom he hired
    std::string mansionEventStatus;    // "STARTED" for a meeting
    std::string mansionEventRewards;
};
