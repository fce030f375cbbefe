#pragma once

#include "game/tutorial/ftue_step.h"

class DunmarrowUIPanelService;

// What the longer types of steps do. A step that ends before its time, because somebody drops its task, takes along
// whatever it shows, holds or listens to: all of that lies in its coroutine.
namespace Steps
{
// Those that wait until the player has done something (steps_that_show.cpp)
Task<bool> Show_Darkenator(const FTUE_Step_Base& step, double patience,
                           Callback<void()> whenSeen); // false: there is nothing to point at
Task<> Show_FireEventID(const FTUE_Step_Base& step);   // and waits, if it waits for something
Task<> Show_ShowImage(const FTUE_Step_Base& step);
Task<> Show_HighlightObject(const FTUE_Step_Base& step);
Task<> Show_WorldSpaceArrow(const FTUE_Step_Base& step);
Task<> Show_Dialogue(const FTUE_Step_Base& step);
Task<> Show_WaitForEventID(const FTUE_Step_Base& step);

Task<> Show_CameraControllerFocus(const FTUE_Step_Base& step); // camera_focus_point.cpp

DunmarrowUIPanelService& Panels();
void HoldFight(bool isHeld);

template <class T = UITargetBase>
T* FindTarget(const FTUE_Step_Base& step)
{
    return dynamic_cast<T*>(UITargetBase::Find(UITargetBase::HashOf(step.Darkenator_TargetObjectName)));
}
} // namespace Steps

// A place that the camera can be shown, by its name.
class FTUE_Step_CameraControllerFocusPoint : public Component
{
public:
    static void Describe(Class<FTUE_Step_CameraControllerFocusPoint>& c);

    std::string CameraFocusPoint;

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void SubscribeCameraTarget();
};
