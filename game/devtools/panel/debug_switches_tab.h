#pragma once

#include "game/devtools/panel/debug_tab.h"

// What the program does beside the game.
class DebugSwitchesTab : public DebugTab
{
public:
    static void Describe(Class<DebugSwitchesTab>& c);

    void UI_ToggleSaveGameEnabled(const DebugValues& values);
    void UI_ToggleAnalyticsEnabled(const DebugValues& values);
    void UI_ToggleRewardedAds();
    void UI_ToggleInterstitialAds();
    void UI_EnableHUD();
    void UI_ShowAccountDebug();
    void UI_ClearDataClicked();
    void OnDebugItemsChanged(const DebugValues& values);

protected:
    void OnRefresh() override;
    void OnUpdate() override;
};
