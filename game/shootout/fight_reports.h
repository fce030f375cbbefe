#pragma once

#include "game/framework/helpers/any_value.h"
#include "game/framework/services/service_kinds.h"
#include "game/shootout/fight_events.h"

#include <array>

struct Capo;
struct ShootoutInfo;

// How far a fight for a block has come. Power is written the same on every device.
struct ShootoutEvent
{
    int ShootoutRoom = 0;       // from 0
    std::string ShootoutStatus; // "OPEN", "START", "WIN", "LOSE", "FAILED" or "REVIVE"
    std::string ShootoutPerksBrought;
    std::string ShootoutPerksUsed;
    std::string ShootoutPlayerPowerLevel;
    std::array<std::string, 4> ShootoutPlayerCapoStats;
    std::string ShootoutEnemyPowerLevel;
    std::array<std::string, 4> ShootoutEnemyCapoStats;
};

// The same for a debt.
struct DebtCollectorsEvent : ShootoutEvent
{
    int DebtCollectorLevel = 1;
    bool DebtCollectorBoss = false;
};

// Tells the reports of each fight, from the choice of the team to the end.
class FightReports : public Object, public IServiceStandard
{
public:
    static void Describe(Class<FightReports>& c);

    static void ReportOpening(const ShootoutInfo& fight); // once, and again after each win
    // Of one that nobody sees: both sides as they are now.
    static void Report(const ShootoutInfo& fight, std::string status);

    // Level, health, weapon, perk, gear and gift as a JSON text; nobody has one, too.
    static std::string GetCapoAnalyticStats(Capo* capo, double currentHealth);

    void InitEssentials() override;
    void InitFinal() override {}

private:
    void OnStatus(const ShootoutStatusEvent& event);
    void OnPerkUsed(const OnPerkActivated& event);

    std::string perksUsed;
};
