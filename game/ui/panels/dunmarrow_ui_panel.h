#pragma once

#include "engine/core/enum_names.h"
#include "game/ui/panels/hud.h"
#include "game/ui/panels/ui_panel.h"

// Tutorials as old saves know them. Panels still name by it the tutorial whose HUD they take over.
ENUM(FTUE_ID, NONE = -1, CITY_LEVEL_1, CITY_LEVEL_2_1, SHOOTOUT_INTRO, CITY_LEVEL_2_2, CITY_LEVEL_3_1, CITY_LEVEL_4_1,
     CITY_LEVEL_4_2, CITY_LEVEL_5_1, CITY_LEVEL_5_2, CITY_LEVEL_5_3, CITY_LEVEL_5_4, HOSPITAL_INTRO, ASSIGN_WEAPON,
     ASSIGN_PERK, MANSION_INTRO, SHOOTOUT_COVER);

// A service whose scene is seen through a camera that the player leads: not while a panel is open.
class ICameraInput
{
public:
    virtual ~ICameraInput() = default;
    virtual void SetCameraInputsActive(bool active) = 0;
};

class DunmarrowUIPanelService;

// A screen of the game. While it is open it decides what the HUD shows, and the camera behind it stands still.
class DunmarrowUIPanel : public UIPanel
{
public:
    static void Describe(Class<DunmarrowUIPanel>& c);

    static std::vector<HUDCurrencyState> AllCounters();
    HUDElements hudElementsToShow = HUDElements::Currency; // IGNORE leaves it to what lies below
    std::vector<HUDCurrencyState> HUDCurrencyToShow = AllCounters();
    FTUE_ID FTUE_HUD_Override = FTUE_ID::NONE;

    static void RefreshCameraInputs(); // the player leads the camera unless a screen is open, or dark for a lesson

protected:
    void OnShowCalled() override; // an override calls this one
    void OnHideCalled() override;
    void ShowCounters(std::vector<HUDCurrencyState> counters); // from now on, whatever its template names
    static DunmarrowUIPanelService& GetPanelService();
};
