#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/signal.h"
#include "engine/core/value_type.h"
#include "engine/loop/task.h"
#include "game/records/card_details.h"

#include <array>
#include <optional>
#include <vector>

template <class T>
class Class;
class CapoAttributes;
class GearData;
class GiftData;
class PerkData;
class WeaponData;
struct CharacterData;
enum class MansionRoomType : std::int32_t;

// Who speaks in a dialogue.
struct DunmarrowCharacterData
{
    std::string characterId;
    std::string characterNameOverride;
    std::string portraitAddress;
    LocID characterName; // unless characterNameOverride says it in all languages
};

// One crew leader: hired, waiting to be hired, or made for one fight. Times are ticks of the game's clock. What he can
// do is defined in game/family/people (capo_health.cpp, capo_upgrades.cpp and so on); the CapoService makes and hires
// him.
struct Capo : ICardDetails, std::enable_shared_from_this<Capo>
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
        MansionRoomType type{};
        int slot = 0;

        static void Describe(Class<AssignedMansionRoom>& c);
    };

    static constexpr LocID titleLocId{809190093}; // the text "Capo"

    // Who it is
    std::optional<int> InstanceGUID;
    std::string characterDataId;
    std::string nameOverride;
    mutable int Level = 1;              // from 1; a boss takes that of his table whenever it is read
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
    std::optional<double> debugHealth; // of developers, in place of the real one until the next SetHealth
    Signal<float> OnHealthUpdated;     // his health, from 0 to 1, whenever it changes
    double lastHealthEventSent = 0;

    // Equipment
    std::optional<EquippedWeaponData> EquippedWeapon;
    std::array<std::optional<EquippedPerkData>, 2> EquippedPerks;
    std::string EquippedGiftIdentifier;
    std::string EquippedGearIdentifier;

    // Work, jail and hospital
    JobType Job = JobType::None;
    std::optional<int> AssignedBuildingGUID;
    std::optional<AssignedMansionRoom> assignedMansionRoom;
    bool IsAssignedToPreShootout = false;
    JailReasonType JailReason = JailReasonType::FailedShootout;
    double CurrencyPerMinuteAtArrest = 0;
    std::int64_t ArrestedStartTime = 0;
    std::int64_t ArrestedEndTime = 0;
    std::int64_t HospitalisedStartTime = 0;
    std::int64_t HospitalisedEndTime = 0;

    // Rivals
    float HealthMultiplier = 1;
    float DamageMultiplier = 1;
    float ProgressionMultiplier = 1; // of both

    // Bosses
    bool IsBoss = false;
    double BossAoeDamage = 1;
    float BossAoeRate = 1;
    std::string BossAoePFX = "FX_Dynamite_AOE";

    // Identity
    const CharacterData& GetCharacterData() const; // an empty one when there are no characters at all
    Stats UnitClass() const;
    std::string Name() const;
    void SetOverrideName(std::string name) { nameOverride = std::move(name); }
    void SetInstanceGUID(int instanceGUID); // the first one stays
    bool IsHired() const { return ArrivalTime == 0 && LeavingTime == 0; }
    void SetHired() { ArrivalTime = LeavingTime = 0; }
    void SetRevealed();
    Rank CurrentRank() const { return Level < 10 ? Rank::Soldier : Rank::Capo; }
    int RankLocHash() const; // the text with the rank's name
    LoyaltyStatus CurrentLoyalty() const;
    DunmarrowCharacterData ToCharacterData() const;

    std::string IconAddress() const override;
    LocID NameLocId() const override;
    LocID DescriptionLocId() const override;
    Rarity CardRarity() const override;
    int SortingPriority() const override { return 1; }
    CurrencyTypes UpgradeCurrency() const override { return CurrencyTypes::Capo; }
    FlyoutTargets FlyoutTarget() const override { return FlyoutTargets::Inventory; }
    bool Equals(const ICardDetails* other) const override; // the same character

    // Equipment. With updatePlayerInventory the screens hear of it.
    void EquipWeapon(const WeaponData* data, int level, bool updatePlayerInventory);
    void EquipPerk(const PerkData& data, int level, int perkIndex, bool updatePlayerInventory);
    void UnEquippedPerk(int perkIndex) { EquippedPerks.at(perkIndex).reset(); }
    bool TryEquipGift(std::string id); // true: whatever he is given fits
    void UnequipGift() { EquippedGiftIdentifier.clear(); }
    bool TryEquipGear(std::string id);
    void UnequipGear() { EquippedGearIdentifier.clear(); }
    bool HasWeaponEquipped() const { return EquippedWeapon && !EquippedWeapon->name.empty(); }
    bool HasPerkEquipped() const { return EquippedPerks[0].has_value(); } // the second slot doesn't count
    bool HasGiftEquipped() const;
    bool HasGearEquipped() const;
    bool HasDefaultWeapon() const;
    void ValidateWeapon();                                  // nobody goes without a gun
    std::shared_ptr<const WeaponData> GetWeaponData();      // at the level that he carries
    std::shared_ptr<const GiftData> TryGetGiftData() const; // null when he has none
    std::shared_ptr<const GearData> TryGetGearData() const;

    // Jobs
    void AssignJobType(JobType jobType, std::optional<int> buildingGUID = {});
    void ClearJobType() { AssignJobType(JobType::None); }
    void AssignPatrolBuilding(int buildingGUID) { AssignJobType(JobType::Patrol, buildingGUID); }
    bool CanFight() const { return Job != JobType::Jail && Job != JobType::Hospitalised; }

    // Figures of his own table, by level from 1. What can't be read there is 0, and the log says so once.
    float GetMaxHPAtLevel(int level) const;
    float MaxHP() const { return GetMaxHPAtLevel(Level); }
    float GetAttackAtLevel(int level) const;
    float Attack() const { return GetAttackAtLevel(Level); }
    float GetCritChanceAtLevel(int level) const;
    float GetCritDamageAtLevel(int level) const;
    float GetFireRateAtLevel(int level);    // of his gun, whatever his level
    float GetAttackSpeedAtLevel(int level); // the same
    double IncomeMultiplier() const;        // what he adds to a business: 1 is as much again
    int Power() const;
    int NextPower() const;
    double GetBaseDamage(int nextLevel) const;                                // where there is no table
    CapoAttributes Attributes(int levelIndex = -1, bool includeGear = false); // -1: as he is now

    // Upgrades: levels cost roses, stars cost cards and tokens of the rarity.
    double CurrentLevelUpCost() const;
    bool CanLevelUp() const; // not in hospital
    void LevelUp();          // throws when he lacks a star or roses
    int CurrentUpgradeCardsRequired() const;
    int CurrentUpgradeTokensRequired() const;
    bool CanRankUp() const; // not in hospital
    void UpgradeStars();    // throws when he lacks tokens or cards, or has all stars

    // Health grows back by the clock, also while nobody plays.
    void SetHealth(double currentHealth);
    void SetDebugHealth(double currentHealth) { debugHealth = currentHealth; }
    double GetCurrentHealth() const;
    double GetCurrentHealthNormalised() const;
    double GetMaxHealth(int nextLevel = 0) const;
    std::int64_t GetTicksUntilHealed() const;
    void UpdateStatus(); // tells OnHealthUpdated what has changed

    // His screens: the dossier, or the offer of somebody who waits at the door. Whoever sees him for the first time may
    // open his file before. A reveal ends when his panel has closed.
    void OnSelected();
    Task<> RevealCapo(bool showDossier);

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
