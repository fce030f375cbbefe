#pragma once

#include "game/records/item_kinds.h"
#include "game/records/mansion_records.h"
#include "game/tutorial/ftue_step.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

#include <optional>

// When a lesson may begin: a text event of its own, or one of the moments that FTUEService knows.
ENUM(FTUE_Trigger_Event, Event, City, Shootout, Mission_Claim, Mansion, Shootout_Situated, Results, PreShootout);

// What a lesson can ask for; ftue_requirements.cpp has a line for each.
ENUM(FTUE_Trigger_Type, Mission, CityIndex, FtueComplete, WeaponAssigned, PerkAssigned, MissionMet, TotalPerksOwned,
     TotalWeaponsOwned, TotalPerksAssigned, TotalWeaponsAssigned, LifetimePerksAssigned, LifetimeWeaponsAssigned,
     SecondChance, HoursAway, RoomLevel);

// One requirement, with the field that its type looks at.
struct FTUE_Trigger
{
    static void Describe(Class<FTUE_Trigger>& c);

    std::optional<FTUE_Trigger_Type> type; // an empty requirement is always met
    std::string missionGuid;
    int minimumCityIndex = 0;
    std::string ftue; // another lesson's file, without its ending
    std::string weaponId;
    PerkId perkId = PerkId::None;
    MansionRoomType room = MansionRoomType::Foyer;
    int minAmount = 0;

    bool IsPassed() const;
};

// A lesson: a file of content/tutorials. Their order is their priority.
//     { "guid": "…", "TriggerEvent": "City", "StartRequirements": [ { "type": "Mission", "missionGuid": "101" } ],
//       "Steps": [ { "points": "HUD/Mansion", "line": "Tutorial_House" },
//                  { "asks": "ftue_first_furniture", "until": ["ArmoryWorkStarted"] } ] }
struct FTUE_Data
{
    static void Describe(Class<FTUE_Data>& c);

    std::string name;  // of its file, without the ending
    std::string guid;  // in saves
    std::string again; // under this guid it comes a second time, some while after the first
    // While nobody answers its moment hasn't come: it begins anew when he next enters city or mansion. Its skip
    // requirements tell who knows it already.
    bool waitsForAnswer = false;
    FTUE_ID LegacyId = FTUE_ID::NONE;
    FTUE_Trigger_Event TriggerEvent = FTUE_Trigger_Event::City;
    std::string EventName;
    std::vector<FTUE_Trigger> StartRequirements; // all
    std::vector<FTUE_Trigger> SkipRequirements;  // any: then he knows it already
    // It is left out while this remote value is so much.
    std::string skipBasedOnRemoteConfigKey;
    int skipBasedOnRemoteConfigValue = 1;
    std::vector<FTUE_Step_Base> Steps;

    bool CanStart() const;
    bool ShouldSkip() const;
    // In a quiet city or mansion he gets a moment to do something else. Then he hasn't had it.
    bool BeginsWithWaiting() const
    {
        return TriggerEvent == FTUE_Trigger_Event::City || TriggerEvent == FTUE_Trigger_Event::Mansion;
    }

    static std::vector<FTUE_Data> Read(const Json& file, std::string_view name);
    static std::vector<FTUE_Data> ReadAll(); // a broken one is left out, and the log names it
};
