#pragma once

#include "game/devtools/panel/debug_tab.h"

// Missions, lessons and news: what the game tells the player to do.
class DebugMissionsTab : public DebugTab
{
public:
    static void Describe(Class<DebugMissionsTab>& c);

    void UI_CompleteAllMissions(const DebugValues& values);
    void UI_ClaimAllMissions();
    void UI_ResetAllMissions();
    void UI_UpdateBypassFTUE(const DebugValues& values);
    void UI_ShowWhatsNewPopup();

protected:
    void OnCreate() override;
    void OnRefresh() override;
};

// One lesson: a switch that tells whether the player has had it.
class DebugLessonRow : public Component
{
public:
    static void Describe(Class<DebugLessonRow>& c);

    void Refresh();
    void UI_SetDynamicFTUEComplete(const DebugValues& values);

    std::string guid;
};
