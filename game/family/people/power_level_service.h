#pragma once

#include "game/family/people/character_data.h"
#include "game/framework/services/service_kinds.h"

// The one number by which strengths are compared.
class PowerLevelService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<PowerLevelService>& c);

    struct PowerLevelMultipliers
    {
        float SurvivalMultiplier = 0;
        float OffenseMultiplier = 0;
        float HealthMultiplier = 0;
        float AttackMultiplier = 0;
        float DefenseMultiplier = 0;
        float AccuracyMultiplier = 0;
        float DodgeMultiplier = 0;
        float BulletsPerBurstMultiplier = 0;
        float DamagePerBulletMultiplier = 0;
        float BurstsPerSecondMultiplier = 0;
        float CriticalChanceMultiplier = 0;
        float CriticalDamageMultiplier = 0;
    };
    struct PowerLevelOffsets
    {
        float OverallOffset = 0;
        float SurvivalOffset = 0;
        float OffenseOffset = 0;
        float HealthOffset = 0;
        float AttackOffset = 0;
        float DefenseOffset = 0;
        float AccuracyOffset = 0;
        float DodgeOffset = 0;
        float BulletsPerBurstOffset = 0;
        float DamagePerBulletOffset = 0;
        float BurstsPerSecondOffset = 0;
        float CriticalHitChanceOffset = 0;
        float CriticalHitDamageOffset = 0;
    };
    static PowerLevelMultipliers Multipliers;
    static PowerLevelOffsets Offsets;

    static void LoadPowerLevelCSV(); // again, when another table has arrived

    static double GetCapoPowerLevel(Capo& capo); // who gets a gun if he has none
    static double GetTeamPowerLevel(const std::vector<std::shared_ptr<Capo>>& capos);
    static std::vector<std::shared_ptr<Capo>> StrongestFirst(std::vector<std::shared_ptr<Capo>> capos);
    static double GetWeaponPowerLevel(const std::string& weaponName, int level); // 0 when there is none of this name
    static double GetCharacterPowerLevel(const CharacterData& character); // of the player's capo, or as he would come

    // The strongest four whom the player has, each with the best gun that is left. They are copies.
    struct BestTeam
    {
        std::vector<std::shared_ptr<Capo>> capos;
        double powerLevel = 0;
    };
    static BestTeam GetBestPossiblePowerLevel();

    void InitEssentials() override;
    void InitFinal() override {}
};

// Rivals hit harder when the player's team is much weaker than theirs.
namespace GlobalCapoMultipliers
{
float GetPowerLevelPenaltyThreshold(int index); // 0 to 2, from the widest gap on
float GetPowerLevelPenaltyMultiplier(int index);
float GetPowerLevelPenaltyMultiplierForDiscrepancy(double playerPower, double enemyPower);
} // namespace GlobalCapoMultipliers
