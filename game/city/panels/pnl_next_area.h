#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"

class CityOverviewService;
class IconService;
class Label;
class UI_IconElement;
class UILocLabelTextMesh;

// "City/NextArea": what moving on to the next city brings.
class PNL_NextArea : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_NextArea>& c);

    void UI_ConfirmNextArea();

protected:
    void OnShowCalled() override;

private:
    Ref<UILocLabelTextMesh> cityNameText;
    Ref<Label> multiplierReward;
    Ref<SceneObject> briefcaseReward; // seen when the reward is a case
    Ref<SceneObject> cashReward;      // or money
    Ref<Label> cashText;

    static inline CityOverviewService* cityService = nullptr;
};
