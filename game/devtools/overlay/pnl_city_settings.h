#pragma once

#include "game/framework/helpers/active_interface.h"
#include "game/framework/services/service_kinds.h"
#include "game/ui/panels/ui_panel.h"

class Image;
class Label;

// "City/Settings": the developers' bar, with the speed of the game and what they can read over it. Without its section
// the panel is empty.
class PNL_CitySettings : public UIPanel, public ActiveInterface<PNL_CitySettings>
{
public:
    static void Describe(Class<PNL_CitySettings>& c);

    void SetDebugEnabled(bool enabled);
    void ToggleDebugButton() { SetDebugEnabled(!debugEnabled); }
    void ToggleStats();
    void ToggleDebugCanvas();

    void UI_DecreaseTime();
    void UI_IncreaseTime();
    void UI_ToggleTimeSlow(); // a quarter of the speed, and back
    void UI_TogglePause();
    void UI_DebugMenuButtonClicked();

protected:
    void OnInit() override;
    void OnUpdate() override { Refresh(); } // others change the speed as well

private:
    void Refresh();
    void Highlight(Image& button, bool on) const;

    Ref<SceneObject> debugBodyObj;
    Ref<Label> timeText;
    Ref<Image> timeBg;
    Ref<Image> pauseBg;
    Ref<Image> statsBg;
    Ref<Image> debugCanvasBg;
    glm::vec4 selectedColour{1};
    glm::vec4 usualColour{1};

    bool debugEnabled = false;
    bool debugCanvasEnabled = false; // as soon as the section is there
    float speedBeforePause = 1;
};

// What developers press, wherever they are: D or four fingers bring the bar and take it away, Shift and D delete their
// game.
class DeveloperKeys : public Component, public IServiceStandard
{
public:
    static void Describe(Class<DeveloperKeys>& c);

    void InitEssentials() override {}
    void InitFinal() override {}

protected:
    void OnUpdate() override;

private:
    std::ptrdiff_t fingers = 0;
};
