#pragma once

#include "game/devtools/panel/debug_tab.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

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
    void UI_ShowDebugMenu();
    void UI_ClearDataClicked();
    void OnDebugItemsChanged(const DebugValues& values);

protected:
    void OnRefresh() override;
    void OnUpdate() override;
};

// "Debug/Menu" leads to all other screens for developers.
class PNL_DebugMenu : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_DebugMenu>& c);

    void ShowHiddenScreen(std::string name); // of its object
};

// "Debug/Settings" only wipes the game.
class PNL_DebugSettings : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_DebugSettings>& c);

    void UI_ClearDataClicked();
};
