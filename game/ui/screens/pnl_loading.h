#pragma once

#include "game/framework/states/load_scene_state.h"
#include "game/ui/panels/ui_panel.h"

class UILocLabelBase;

// Covers the screen while a scene is loaded, with a picture of where the player is going.
class PNL_Loading : public UIPanel
{
public:
    static void Describe(Class<PNL_Loading>& c);

    struct ScreenDefinition
    {
        static void Describe(Class<ScreenDefinition>& c);

        ScreenType type = ScreenType::None;
        Ref<SceneObject> containerObj;
    };

    void SwitchScreen(ScreenType theme); // one that has no picture shows none

protected:
    void OnInit() override { SwitchScreen(ScreenType::Default); }
    void OnUpdate() override;

private:
    Ref<UILocLabelBase> loadingMessage;
    std::vector<ScreenDefinition> screens;
};
