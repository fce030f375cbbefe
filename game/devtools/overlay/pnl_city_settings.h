#pragma once

#include "game/hud/pnl_hud.h"

class Image;
class Label;
class TimeService;

// "City/Settings": the developers' bar, with the speed of the game and what they can read over it. D or four fingers
// bring it and take it away. Without its section the panel is empty.
class PNL_CitySettings : public UIPanel, public IDeveloperBar
{
public:
    static void Describe(Class<PNL_CitySettings>& c);

    void SetDebugEnabled(bool enabled);
    void ToggleDebugButton() override { SetDebugEnabled(!debugEnabled); }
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
    void SetSpeed(float multiplier);
    float Speed() const;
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
    static inline TimeService* timeService = nullptr;
};
