#pragma once

#include "engine/core/enum_names.h"
#include "game/framework/helpers/active_interface.h"
#include "game/records/capo.h"
#include "game/records/card_rewards.h"
#include "game/records/shootout_result.h"

struct CharacterData;
struct CitySettings;

ENUM(DebtCollectionType, None = -1, Regular, Thug, Hard_Thug);

// A rival as a fight's row describes him.
struct PreGeneratedCapoData
{
    std::string characterDataId; // empty: any rival
    int Level = 1;
    bool IsBoss = false;
    double BossAoeDamage = 1;
    float BossAoeRate = 1;
    std::string BossAoePfx;
    std::string WeaponName; // empty: the default one
    int WeaponLevel = 1;
    std::optional<Capo::EquippedPerkData> Perk;

    std::shared_ptr<Capo> MakeCapo() const;
    static void Describe(Class<PreGeneratedCapoData>& c);
};

struct ShootoutRoomInfo
{
    std::string roomTemplate;
    std::string layoutTemplate;
    std::vector<PreGeneratedCapoData> EnemyData; // four at most

    static void Describe(Class<ShootoutRoomInfo>& c);
};

// A fight: one row of a table. Without rooms it can't be fought.
struct ShootoutData
{
    std::string ID;
    ::DebtCollectionType DebtCollectionType = ::DebtCollectionType::None;
    std::vector<ShootoutRoomInfo> rooms; // in the order in which they are fought
    float HealthMultiplier = 1;
    float DamageMultiplier = 1;
    int ladderIndex = -1; // which of all debts it is
    bool isWhole = true;  // else the log names the cells of its row that can't be read

    static constexpr int MAX_CAPOS_PER_ROOM = 4;

    BundleRevealData DebtReward() const; // of this debt, once it is settled

    static ShootoutData Read(const std::string& table, int row);
    static ShootoutData OfCity(int cityIndex, int rivalBlock); // for the n-th block that a rival holds at first
};

// The rivals of a fight as people, ready for it.
struct ShootoutRivalData
{
    ShootoutRivalData() = default;
    explicit ShootoutRivalData(const ShootoutData& fight);

    std::vector<std::vector<std::shared_ptr<Capo>>> RivalData; // by room

    std::vector<std::shared_ptr<Capo>> GetAllRivalDatas() const;
    double GetShootoutPowerLevel() const;    // the strongest room, and a quarter of each other one; 0 without rooms
    void SetBoss(const CharacterData* boss); // null: it stays who it is
};

// A fight that is about to begin, or goes on.
struct ShootoutInfo
{
    std::vector<ShootoutRoomInfo> ShootoutRooms;
    ShootoutRivalData RivalCapos;
    int BuildingGUID = -1;                          // what is fought for; -1 is a debt
    int places = ShootoutData::MAX_CAPOS_PER_ROOM;  // how many of the player's people may go
    std::vector<std::shared_ptr<Capo>> PlayerCapos; // in the order in which they were chosen
    ::DebtCollectionType DebtCollectionType = ::DebtCollectionType::None;
    int ladderIndex = -1;       // which debt it is
    int cityShootoutIndex = -1; // which of the city's rival blocks it is
    int totalCityShootouts = -1;
    BundleRevealData Reward; // of a victory

    // For a block that a rival holds; its team is still to be chosen.
    static ShootoutInfo ForBlock(const CitySettings& city, int cityIndex, int buildingGUID);
    static ShootoutInfo ForDebt(const ShootoutData& debt);
    // To try something out: anybody in any rooms, and nothing is won.
    static ShootoutInfo ForTrial(const std::vector<PreGeneratedCapoData>& players, std::vector<ShootoutRoomInfo> rooms);

    double RivalPowerLevel() const; // of the rivals, and more the more rooms there are
    bool IsDebtCollection() const { return BuildingGUID == -1; }
    bool IsTrial() const { return BuildingGUID == 0; }
    bool LeavesNoWounds() const; // and everybody goes into it in full health
    bool isLastShootout() const { return cityShootoutIndex >= 0 && totalCityShootouts == cityShootoutIndex + 1; }
};

// The ladder of debts, as fights see it. Whoever keeps it sets himself here.
class IDebtLadder : public ActiveInterface<IDebtLadder>
{
public:
    virtual ShootoutData GetShootout(int ladderIndex) const = 0; // without rooms where there is none
    virtual LocID DebtorOf(int ladderIndex) const = 0;           // his name
};
