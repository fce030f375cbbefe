/*
 * Plays one step of a lesson: it waits, does what the step's type asks for, and waits again. Show
 * is the way in. It hands a pointing step to Steps::Show_Darkenator and any other to Act, which
 * picks the routine for the type; the shorter routines stand here, the longer ones in Steps. The
 * tasks hold the step by reference, so it has to outlive them.
 */
#include "game/tutorial/ftue_step.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/guard.h"
#include "engine/loop/waits.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/missions/mission_events.h"
#include "game/shootout/fight_events.h"
#include "game/state/save_game_service.h"
#include "game/tutorial/step_routines.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/panel_value_types.h"

#include <cmath>

DESCRIBE(FTUE_Step_Base)
{
    FIELDS(Type, StepBase_PreWaitTime, StepBase_PostWaitTime, disabled, isSavePoint, doNotRepeat, dependencies,
           AnalyticEventName, AnalyticGroup);
    FIELDS(Darkenator_TargetObjectName, WaitForEventIDs, line, NarrativeGraph, highlightObjectCurveOverride,
           overrideMaterialProperty);
    FIELDS(SelectMultiple, DarkenatorType, PauseCurrentScene, FireEventID_EventID, ImageDatas);
    FIELDS(SetScreenActivity_PanelID, SetScreenActivity_Activity, HUDsToShow, SwitchToScreen_From, SwitchToScreen_To);
    FIELDS(shouldWaitForScreenClear, WaitForSecond_SecondsToWait, MissionID, WorldSpaceArrowOverride, Paused, Locked);
    FIELDS(CameraFocusPoint, FocusIn, OverrideFocusZoom, CameraFocusZoom, CameraFocusDelay, CameraFocusSpeedMultiplier,
           cameraPositionType);
}

using Step = FTUE_Step_Base;

// Waiting

static Task<> Show_WaitForSeconds(const Step& step)
{
    // What is below a millisecond is cut off, not rounded: 1.2345 becomes 1234.5, then 1234, and
    // the delay is 1.234 seconds.
    return Delay(std::trunc(step.WaitForSecond_SecondsToWait * 1000.0) / 1000);
}

static Task<> Show_WaitForMissionComplete(const Step& step)
{
    // The coroutine owns this listener. Whether the mission is claimed or the task is dropped, its
    // destructor runs and hides the mission panel.
    struct Claims : Object
    {
        explicit Claims(const std::string& awaited) : awaited(awaited)
        {
            EventManager::Listen<Missions::Events::Claimed>({this, &Claims::OnMissionClaimed});
        }
        ~Claims() override
        {
            RunGuarded("the end of a lesson", [] { Steps::Panels().Hide(UIPanelIds::Missions); });
        }
        void OnMissionClaimed(const Missions::Events::Claimed& event)
        {
            const Mission& mission = *event.mission;
            isOver |= awaited.empty() || awaited == mission.Id || awaited == mission.EventID_OnComplete;
        }
        bool IsOver() const
        {
            // The listener hears only what is claimed from now on. A mission that the current city
            // already has among its complete ones ends the step without a new claim.
            return isOver || SaveGameService::SaveData().CityData.CurrentCity().completeMissions.contains(awaited);
        }
        const std::string awaited;
        bool isOver = false;
    };
    const Ref<Claims> claims = New<Claims>(step.MissionID);
    auto isOver = [&] { return claims->IsOver(); };
    co_await WaitUntil(isOver);
}

// Doing something

static Task<> Show_SetScreenActivity(const Step& step)
{
    const PanelID id = step.SetScreenActivity_PanelID;
    const bool isWanted = step.SetScreenActivity_Activity;
    if (isWanted)
        Steps::Panels().Show(id);
    else
        Steps::Panels().Hide(id);
    // Only a panel that is an IHud takes the choice of header parts, and only when it is shown;
    // otherwise HUDsToShow has no effect.
    if (auto* hud = dynamic_cast<IHud*>(&Steps::Panels().GetPanel(id)); hud && isWanted)
        hud->SetHeaderObjectEnabled(step.HUDsToShow);
    auto isDone = [=] { return Steps::Panels().PanelIsActive(id) == isWanted; };
    co_await WaitUntil(isDone);
}

static Task<> Show_SwitchToScreen(const Step& step)
{
    Steps::Panels().Hide(step.SwitchToScreen_From);
    Steps::Panels().Show(step.SwitchToScreen_To);
    co_return;
}

static Task<> Shootout_PauseRequest_(const Step& step)
{
    // This hold outlasts the step: a later request with Paused false has to end it.
    // PauseCurrentScene is different, as the pointing step undoes it itself.
    Steps::HoldFight(step.Paused);
    co_return;
}

static Task<> Show_SetLockedStatus(const Step& step)
{
    // Any kind of UITargetBase will do. If the name isn't found, that is logged and the step
    // counts as done.
    if (auto* target = Steps::FindTarget(step))
        target->LockUIElement(step.Locked);
    else
        Log::Error(Format("There was no Darkenator Target Called: {0}", step.Darkenator_TargetObjectName));
    co_return;
}

// All types

static Task<> Act(const Step& step)
{
    switch (step.Type)
    {
        using enum FTUE_Step_Type;
    case SetScreenActivity:
        return Show_SetScreenActivity(step);
    case Dialogue:
        return Steps::Show_Dialogue(step);
    case WaitForSeconds:
        return Show_WaitForSeconds(step);
    case WaitForEventID:
        return Steps::Show_WaitForEventID(step);
    case FireEventID:
        return Steps::Show_FireEventID(step);
    case SwitchScreen:
        return Show_SwitchToScreen(step);
    case CameraFocus:
        return Steps::Show_CameraControllerFocus(step);
    case WaitForMissionComplete:
        return Show_WaitForMissionComplete(step);
    case WorldSpaceArrow:
        return Steps::Show_WorldSpaceArrow(step);
    case FTUE_Step_Type::Shootout_PauseRequest:
        return Shootout_PauseRequest_(step);
    case ShowImage:
        return Steps::Show_ShowImage(step);
    case HighlightObject:
        return Steps::Show_HighlightObject(step);
    case SetLockedStatus:
        return Show_SetLockedStatus(step);
    default:
        return {}; // it only waits before and after, or its report is all
    }
}

std::string FTUE_Step_Base::Subject() const
{
    return SelectMultiple ? ToJson(FireEventID_EventID).Dump() : Darkenator_TargetObjectName;
}

static Task<> WaitWholeSeconds(float seconds)
{
    // 2.7 waits for 2 seconds; 0.9 or a negative number doesn't wait.
    if (seconds >= 1)
        co_await RealDelay(std::trunc(seconds));
}

// A name for the reports makes even a silent type count: WaitForSeconds with an AnalyticEventName
// calls whenSeen, without one it doesn't.
static bool IsSeen(const Step& step)
{
    using enum FTUE_Step_Type;
    static constexpr FTUE_Step_Type silent[] = {None,          WaitForSeconds,  WaitForEventID,
                                                AnalyticEvent, SetLockedStatus, FTUE_Step_Type::Shootout_PauseRequest};
    return !step.AnalyticEventName.empty() || !UvUtils::Contains(silent, step.Type);
}

Task<bool> FTUE_Step_Base::Show(double patience, Callback<void()> whenSeen) const
{
    co_await WaitWholeSeconds(StepBase_PreWaitTime);
    bool isFound = true;
    // The pointing routine gets whenSeen itself, because its arrow comes only after a target is
    // found. It calls it again whenever the arrow is shown anew, so the callback must bear being
    // called more than once.
    if (IsPointing())
        isFound = co_await Steps::Show_Darkenator(*this, patience, whenSeen);
    else
    {
        if (IsSeen(*this))
            whenSeen();
        co_await Act(*this);
    }
    // This pause is kept even if nothing was found to point at.
    co_await WaitWholeSeconds(StepBase_PostWaitTime);
    co_return isFound;
}
