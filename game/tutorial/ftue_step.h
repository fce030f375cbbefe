#pragma once

#include "engine/core/json.h"
#include "engine/loop/task.h"
#include "engine/scene/curve.h"
#include "game/city/camera/camera_settings.h"
#include "game/tutorial/panels/pnl_darkenator.h"
#include "game/ui/panels/hud.h"
#include "game/ui/panels/panel_id.h"
#include "game/ui/screens/tutorial_pages.h"

// What a step of a lesson does. "Darkenator" points at something, and may darken all the rest.
ENUM(FTUE_Step_Type, None, Darkenator, SetScreenActivity, Dialogue, WaitForSeconds, WaitForEventID, FireEventID,
     SwitchScreen, CameraFocus, WaitForMissionComplete, WorldSpaceArrow, Shootout_PauseRequest, ShowImage,
     AnalyticEvent, HighlightObject, SetLockedStatus);

// One step of a lesson, as its file says it. Which fields count depends on the type.
struct FTUE_Step_Base
{
    static void Describe(Class<FTUE_Step_Base>& c);

    FTUE_Step_Type Type = FTUE_Step_Type::None;
    float StepBase_PreWaitTime = 0; // whole seconds: a fraction is dropped
    float StepBase_PostWaitTime = 0;
    bool disabled = false;
    bool isSavePoint = false;      // a lesson that was interrupted goes on here
    bool doNotRepeat = false;      // the save may know that he has had it
    std::vector<int> dependencies; // earlier steps that are played again when the lesson goes on behind them
    std::string AnalyticEventName; // for the reports, in place of the lesson's
    int AnalyticGroup = 0;

    // Several types
    std::string Darkenator_TargetObjectName;  // what it is about: the name of a target
    std::vector<std::string> WaitForEventIDs; // text events; any of them ends the step
    std::string line;                         // key of what Tino says meanwhile
    Json NarrativeGraph;                      // or a whole dialogue with others, written as in a story
    Curve highlightObjectCurveOverride;       // in which the target's surface pulses, in place of the usual one
    std::string overrideMaterialProperty = "_Gameplay1Value";

    // Darkenator. Either it has a target by name, or it asks for one: the events are fired, and whoever lies on top
    // answers (ILessons::Answer).
    bool SelectMultiple = false;
    EDarkenatorType DarkenatorType = EDarkenatorType::Point;
    bool PauseCurrentScene = false; // the fight stands still until then

    std::vector<std::string> FireEventID_EventID;
    std::vector<PNL_FTUE_Images::ShowImageData> ImageDatas; // pages of pictures

    PanelID SetScreenActivity_PanelID;
    bool SetScreenActivity_Activity = false; // shown, or hidden
    HUDElements HUDsToShow = HUDElements::NONE;
    PanelID SwitchToScreen_From;
    PanelID SwitchToScreen_To;

    bool shouldWaitForScreenClear = false; // a dialogue begins when no reward flies any more
    float WaitForSecond_SecondsToWait = 0;
    std::string MissionID;               // empty: any that is claimed
    std::string WorldSpaceArrowOverride; // a template, in place of the usual arrow
    bool Paused = false;                 // the fight
    bool Locked = false;                 // the target is hidden, or shown again

    std::string CameraFocusPoint; // the name of one in the scene
    bool FocusIn = true;          // else the camera looks at nothing in particular any more
    bool OverrideFocusZoom = false;
    float CameraFocusZoom = 0;
    float CameraFocusDelay = 0; // seconds
    float CameraFocusSpeedMultiplier = 1;
    CameraSettings::CameraPositionType cameraPositionType = CameraSettings::CameraPositionType::None;

    // Done when the step is over. False: there is nothing that it could point at, even after a moment of patience in
    // which a screen may still be opening. Whoever drops the task ends the step where it is, and all that it shows or
    // holds goes with it. Who wants to know hears when the player sees it: a pause is nothing to see.
    Task<bool> Show(double patience, Callback<void()> whenSeen = {}) const;
    bool IsPointing() const { return Type == FTUE_Step_Type::Darkenator; }
    std::string Subject() const; // for the log: its target, or the question for it
};
