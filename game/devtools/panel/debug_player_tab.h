#pragma once

#include "game/devtools/panel/debug_tab.h"

struct BalaceBotSettingsData;

// The automated player: how he shall play, and from then on what he does.
class DebugPlayerTab : public DebugTab
{
public:
    static void Describe(Class<DebugPlayerTab>& c);

    void UI_RunBalanceBot();
    void UI_ToggleBalanceBotState();
    void UI_SaveBalanceBot();
    void UI_ClearBalanceBot(); // what he would go on from
    void RedistributeDebtCollectorBehaviourProbability(const DebugValues& values);

protected:
    void OnRefresh() override;
    void OnUpdate() override;

private:
    void ShowProfile(const BalaceBotSettingsData& profile);
    BalaceBotSettingsData ReadSettings() const;
    void RefreshBalanceBot(); // what he does
    void ShowText(const std::string& name, const std::string& text) const;

    bool hasShownProfile = false;
};
