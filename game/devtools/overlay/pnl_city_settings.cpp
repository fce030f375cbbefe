/*
 * Runs the developers' bar and the keys that open it. The button handlers only change state, here
 * or in the time and stats services; Refresh reads that state back on each update and colours the
 * buttons, so changes made elsewhere show up too. DeveloperKeys reaches the bar through
 * PNL_CitySettings::Active, which OnInit sets, and does nothing before that.
 */
#include "game/devtools/overlay/pnl_city_settings.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/input.h"
#include "engine/ui/label.h"
#include "game/devtools/overlay/debug_overlay.h"
#include "game/devtools/overlay/debug_stats_service.h"
#include "game/framework/services/service.h"
#include "game/framework/start/tracking_consent.h"
#include "game/state/time_service.h"
#include "game/state/wipe_question.h"
#include "game/ui/panels/ui_panel_ids.h"
#include "game/ui/panels/ui_panel_service.h"

static constexpr float slow = 0.25f;

DESCRIBE(PNL_CitySettings)
{
    c.Extends<UIPanel>();
    FIELDS(debugBodyObj, timeText, timeBg, pauseBg, statsBg, debugCanvasBg, selectedColour);
    c.Operation("ToggleStats", &PNL_CitySettings::ToggleStats);
    c.Operation("ToggleDebugCanvas", &PNL_CitySettings::ToggleDebugCanvas);
    c.Operation("UI_DecreaseTime", &PNL_CitySettings::UI_DecreaseTime);
    c.Operation("UI_IncreaseTime", &PNL_CitySettings::UI_IncreaseTime);
    c.Operation("UI_ToggleTimeSlow", &PNL_CitySettings::UI_ToggleTimeSlow);
    c.Operation("UI_TogglePause", &PNL_CitySettings::UI_TogglePause);
    c.Operation("UI_DebugMenuButtonClicked", &PNL_CitySettings::UI_DebugMenuButtonClicked);
}

void PNL_CitySettings::OnInit()
{
    Active = this;
    // Has to be read before the first Refresh, which may already have coloured the button. This
    // one colour serves as the normal state of all four buttons.
    usualColour = timeBg->color;
    SetDebugEnabled(false);
}

// While the section is there, nobody can close the panel: neither a screen that is shown alone nor the way back.
void PNL_CitySettings::SetDebugEnabled(bool enabled)
{
    debugEnabled = enabled;
    // The lock is lifted first and set again only after the panel has been shown. Switching off
    // leaves the panel itself alone: it is unlocked and just its body is hidden.
    Locked = false;
    if (enabled)
        GetPanelService().UIPanelService::Show(PanelId());
    Locked = enabled;
    debugBodyObj->SetActive(enabled);
    // The overlay needs both flags. The developer's choice in debugCanvasEnabled survives closing
    // the bar, so the overlay returns with it.
    DebugOverlay::SetActive(enabled && debugCanvasEnabled);
}

void PNL_CitySettings::ToggleStats()
{
    DebugStatsService::ShowStats = !DebugStatsService::ShowStats;
}

void PNL_CitySettings::ToggleDebugCanvas()
{
    debugCanvasEnabled = !debugCanvasEnabled;
    DebugOverlay::SetActive(debugEnabled && debugCanvasEnabled);
}

void PNL_CitySettings::UI_DebugMenuButtonClicked()
{
    GetPanelService().Show(UIPanelIds::CityOverview_DebugSettings);
}

// The speed

void PNL_CitySettings::UI_DecreaseTime()
{
    // Halving from 1 asks for 0.5 and then 0.25, which equals slow and so also lights the time
    // button.
    Service::Get<TimeService>().SetDebugTimeMultiplier(Service::Get<TimeService>().DebugSpeed() / 2, true);
}

void PNL_CitySettings::UI_IncreaseTime()
{
    Service::Get<TimeService>().SetDebugTimeMultiplier(Service::Get<TimeService>().DebugSpeed() * 2, true);
}

void PNL_CitySettings::UI_ToggleTimeSlow()
{
    // Comparing floats exactly works here because 0.25 has an exact binary form. The way back
    // leads to 1, not to the earlier speed: from 2 the presses ask for 0.25 and then 1.
    Service::Get<TimeService>().SetDebugTimeMultiplier(Service::Get<TimeService>().DebugSpeed() == slow ? 1 : slow,
                                                       true);
}

void PNL_CitySettings::UI_TogglePause()
{
    const bool isPaused = Time::Scale() == 0;
    // Stores the scale without the developers' multiplier: a scale of 0.5 at debug speed 0.25 is
    // kept as 2. It is taken only when pausing, since on resuming the scale is 0 and would
    // overwrite the value that is needed.
    if (!isPaused)
        speedBeforePause = Time::Scale() / Service::Get<TimeService>().DebugSpeed();
    Service::Get<TimeService>().SetTimeScale(isPaused ? speedBeforePause : 0);
}

// What is on

void PNL_CitySettings::Highlight(Image& button, bool on) const
{
    button.color = on ? selectedColour : usualColour;
}

void PNL_CitySettings::Refresh()
{
    // The button that collects a city's income stays free. Below the developers' panel there is none.
    static constexpr float heightOfCollect = 130;
    const bool isPanelOpen = GetPanelService().PanelIsActive(UIPanelIds::CityOverview_DebugSettings);
    debugBodyObj->Need<Rect>().SetOffset({0, isPanelOpen ? 0 : heightOfCollect});
    timeText->SetText("×" + ToText(Service::Get<TimeService>().DebugSpeed()));
    Highlight(*timeBg, Service::Get<TimeService>().DebugSpeed() == slow);
    Highlight(*pauseBg, Time::Scale() == 0);
    Highlight(*statsBg, DebugStatsService::ShowStats);
    Highlight(*debugCanvasBg, debugCanvasEnabled);
}

// The keys

DESCRIBE(DeveloperKeys)
{
    c.Extends<Component, IServiceStandard>();
}

void DeveloperKeys::OnUpdate()
{
    if (!DebugAdID::IsDebugUser() || !PNL_CitySettings::Active)
        return;
    const auto touches =
        std::ranges::count_if(Input::Touches(), [](const Touch& touch) { return touch.phase != TouchPhase::Ended; });
    // The exchange stands first so that the count is stored whatever the outcome. The gesture
    // counts only in the update in which the number of touches becomes 4: holding four fingers
    // down doesn't toggle the bar again, while lifting one and putting it back does.
    const bool hasFourFingers = std::exchange(fingers, touches) != touches && touches == 4;
    const bool isPressed = DebugAdID::WasKeyPressed("D");
    // Tested before the plain key, so that Shift and D ask about the wipe without toggling the bar
    // as well.
    const bool wipes = isPressed && Input::WasPressedWithShift("D");
    if (wipes)
        AskToWipeGame();
    else if (hasFourFingers || isPressed)
        PNL_CitySettings::Active->ToggleDebugButton();
}
