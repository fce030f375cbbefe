#pragma once

#include "game/missions/mission.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class Image;
class Label;
class MissionView;
class UILocLabelBase;

// "Missions/MissionInfo": one mission with its reward, which can be claimed here.
class PNL_MissionInfo : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_MissionInfo>& c);

    void Refresh(const MissionRef& mission); // before it is shown
    void UI_ClaimMission();

protected:
    void OnInit() override;
    void OnShowCalled() override;

private:
    void RefreshWhileOpen();

    Ref<MissionView> mission;
};

// "Missions/Missions": all that run, and how far the city is.
class PNL_Missions : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_Missions>& c);

protected:
    void OnInit() override;
    void OnTurnOn() override;
    void OnTurnOff() override;
    void OnAboveClosed() override;

private:
    void RefreshMissionsAndRewards();

    std::vector<Ref<MissionView>> missions; // one for each card of the city
    Ref<Label> progressBarText;
    Ref<Image> progressBarImageFill;
    Ref<UILocLabelBase> goalText; // what they lead to
    Ref<UILocLabelBase> allMissionsCompleteText;
};
