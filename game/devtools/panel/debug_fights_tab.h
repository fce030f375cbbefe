#pragma once

#include "game/devtools/panel/debug_tab.h"
#include "game/records/capo.h"

#include <memory>

// Any fight for a block, and the player's place on the ladder of debts.
class DebugFightsTab : public DebugTab
{
public:
    static void Describe(Class<DebugFightsTab>& c);

    void UI_StartShootout(const DebugValues& values);
    void ToggleCustomCapoStats(const DebugValues& values);
    void UI_SetDebtCollectorLevel(const DebugValues& values);

protected:
    std::vector<DebugOption> Options(const std::string& list) const override;
    void OnRefresh() override;

private:
    using Team = std::vector<std::shared_ptr<Capo>>;
    Team ChosenTeam() const;
    bool HasCustomStats() const;
    Team WithCustomStats(Team team) const;
};
