#pragma once

#include "engine/core/enum_names.h"
#include "game/records/bundle_reveal_data.h"
#include "game/records/card_details.h"
#include "game/records/currency_types.h"
#include "game/records/mansion_records.h"
#include "game/records/mission_progress.h"
#include "game/ui/texts/loc_struct.h"

#include <algorithm>
#include <glm/vec2.hpp>
#include <optional>

struct BuildingMetadata;

// What missions ask for and what they pay, as their tables name it.
ENUM(MissionCondition, Collect_X_Currency_Y, Unlock_Room_X, Unlock_Building_X, Assign_X_Capos_To_Building_Y,
     Upgrade_Building_X_To_Level_Y, Total_Level_Of_Buildings, Total_X_Level_Y_Weapon, Spend_X_Currency_Y,
     Total_X_Level_Y_Perk, Win_Shootout, Open_Briefcase, Total_X_Level_Y_Capo, Assign_X_Capos_To_Buildings, Own_X_Items,
     Hire_X_Capos, Collect_X_From_Building_Y, Equip_X_Weapons, Equip_X_Perks, Own_X_Buildings,
     Upgrade_Garage_To_Level_X, Total_X_Star_Y_Capo, Own_X_Weapons, Own_X_Perks);

ENUM(MissionReward, Currency, Briefcase, FixedBriefcase, CapoToken, CapoCard, WeaponCard, PerkCard);

// What a mission pays: money, a case, or cards and tokens.
// Defined in mission_pay.cpp.
struct MissionPay
{
    MissionReward type = MissionReward::Currency;
    std::string item; // "Hard", "Gold", "CapoData_003", "Weapon_006"; a rarity means any of it
    double quantity = 0;
    std::vector<MissionPay> contents; // of a case with fixed ones
    LocID text;

    // "[Hard|5]", and for the contents of a case "[Hard|5]/[CapoData_003|20]". Throws when its type can't be paid like
    // this.
    void Read(std::string_view cell);
    BundleRevealData Reward() const; // as of now: cash and roses are told in minutes
    // Throws before anything has changed, when nobody knows the item. It flies to its counter from a pixel, if any.
    void Grant(std::optional<glm::vec2> from = {}) const;

    LocStruct Description() const;
    RewardObject Visual() const; // without a card when nobody knows it
    std::string Icon() const;
    std::string ForReports() const; // "capoCard=20"
};

// A row of a city's table: what the player is asked to do, and what he gets for it.
// What each condition asks for is in mission_condition.cpp.
struct Mission
{
    std::string Id; // in saves; no two cities have the same
    int CityIndex = 0;
    int Pool = 0; // which card of the screen shows it

    // Which of these count depends on the type; mission_condition.cpp has a line for each.
    MissionCondition ConditionType = MissionCondition::Unlock_Building_X;
    std::string ConditionParams; // as the table says it
    int buildingGuid = 0;
    CurrencyTypes currency = CurrencyTypes::Soft;
    EBriefcaseTypes caseType = EBriefcaseTypes::None;
    MansionRoomType room = MansionRoomType::Foyer;
    double count = 1;
    int level = 1;

    LocStruct Description;
    std::string IconAddress;
    MissionPay Reward;
    std::string EventID_OnComplete; // a text event, for lessons and stories

    std::string MissionType() const; // for the reports: "CoinCollect"
    std::string AnalyticsID() const;
    LocStruct Request() const; // the description, with what is asked for now

    struct Progress
    {
        double current = 0;
        double max = 1;

        bool IsMet() const; // also when both read the same
        float Share() const { return float(std::min(1.0, current / max)); }
    };

    // What some missions count from their start on is kept in the save. Begin sets their goal; the others look at the
    // state of the game.
    using Saved = std::shared_ptr<MissionProgress>;
    void Begin(Saved& saved) const;
    Progress GetProgress(Saved& saved) const;

    enum class Deed
    {
        None,
        CurrencyAdded,
        CurrencyRemoved,
        ShootoutWon,
        BriefcaseOpened,
        CapoHired,
        IncomeCollected
    };
    void Count(Saved& saved, Deed deed, double amount, CurrencyTypes currency = CurrencyTypes::Soft,
               int buildingGuid = 0) const;

    // Throws when the cell isn't what the type needs.
    void ReadCondition(const std::vector<BuildingMetadata>& buildings);
};

using MissionRef = std::shared_ptr<const Mission>;
