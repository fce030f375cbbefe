#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/value_type.h"
#include "game/records/game_constants.h"
#include "game/records/item_kinds.h"

#include <array>
#include <optional>
#include <vector>

template <class T>
class Class;

// One crew leader: hired, waiting to be hired, or made for one fight. Times are ticks of the game's clock.
struct Capo
{
    MEMBER_ENUM(Stats, None = -1, Enforcer, Hustler, Negotiator); // the unit class
    MEMBER_ENUM(Rank, Soldier, Capo);
    MEMBER_ENUM(LoyaltyStatus, VeryDisloyal, Disloyal, Neutral, Loyal, VeryLoyal);
    MEMBER_ENUM(JobType, None, Patrol, Jail, Hospitalised, Mission, Shootout);
    MEMBER_ENUM(JailReasonType, FailedShootout, CaughtPatrollingBuilding, CaughtPatrollingBlock);

    struct EquippedWeaponData
    {
        std::string name;
        int level = 0; // from 1

        static void Describe(Class<EquippedWeaponData>& c);
    };

    struct EquippedPerkData
    {
        PerkId perk = PerkId::Perk_Common_Regenerate;
        int level = 0;

        static void Describe(Class<EquippedPerkData>& c);
    };

    struct AssignedMansionRoom
    {
        MansionRoomType type = MansionRoomType::Foyer;
        int slot = 0;

        static void Describe(Class<AssignedMansionRoom>& c);
    };

    // Who it is
    std::optional<int> InstanceGUID;
    std::string characterDataId;
    std::string nameOverride;
    int Level = 1;
    int rankIndex = 0;                  // one star less than it shows
    float Loyalty = 0;                  // 0 to 1
    std::vector<int> stats = {0, 0, 0}; // of old saves
    bool IsRevealed = false;

    // Candidates only
    std::int64_t ArrivalTime = 0;
    std::int64_t LeavingTime = 0;

    // Health
    double lastHealth = 0;
    std::int64_t lastHealthSetTime = 0;
    std::int64_t regenEndTime = 0;

    // Equipment
    std::optional<EquippedWeaponData> EquippedWeapon;
    std::array<std::optional<EquippedPerkData>, 2> EquippedPerks;
    std::string EquippedGiftIdentifier;
    std::string EquippedGearIdentifier;

    // Work, jail and hospital
    JobType Job = JobType::None;
    std::optional<int> AssignedBuildingGUID;
    std::optional<AssignedMansionRoom> assignedMansionRoom;
    JailReasonType JailReason = JailReasonType::FailedShootout;
    double CurrencyPerMinuteAtArrest = 0;
    std::int64_t ArrestedStartTime = 0;
    std::int64_t ArrestedEndTime = 0;
    std::int64_t HospitalisedEndTime = 0;

    // Bosses
    bool IsBoss = false;
    double BossAoeDamage = 1;
    float BossAoeRate = 1;
    std::string BossAoePFX = "FX_Dynamite_AOE";

    bool IsHired() const { return ArrivalTime == 0 && LeavingTime == 0; }
    Rank CurrentRank() const { return Level < 10 ? Rank::Soldier : Rank::Capo; }
    int RankLocHash() const; // the text with the rank's name

    static void Describe(Class<Capo>& c);
};

// The unit class is written by name. Old files call the three Strength, Intelligence and Charisma.
template <>
struct ValueTypeFor<Capo::Stats> : AssignableType<Capo::Stats>
{
    std::string Name() const override;
    Json Write(const void* value) const override;
    void Read(void* value, const Json& json, ValueReader& reader) const override;
};
