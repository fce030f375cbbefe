#pragma once

#include "engine/loop/task.h"
#include "game/missions/mission.h"
#include "game/ui/panels/hud.h"

#include <deque>

class Image;
class Label;
class MissionView;
class ShowHideTweenAnimator;
class UILocLabelBase;
namespace Missions::Events
{
struct Complete;
struct Update;
} // namespace Missions::Events

// The card that slides in over another screen when a mission has come further there: one mission after the other.
class MissionCompleteSpotlight : public Component
{
public:
    static void Describe(Class<MissionCompleteSpotlight>& c);

    void Show(const MissionRef& mission, double added);
    void Drop(const MissionRef& mission); // it has been claimed
    void Hide();                          // at once

private:
    struct Pending
    {
        MissionRef mission;
        double added = 0;
    };
    Task<> ShowPending();
    Task<> WaitUntilRead();

    Ref<MissionView> card;
    Ref<ShowHideTweenAnimator> slide;
    float hideWaitTime = 1;     // seconds that it stays once the bar stands still,
    float completeWaitTime = 2; // and once "Claim" is on it

    std::deque<Pending> pendingNotifications;
    MissionRef shown; // none while the card goes: what comes then is told next
    Task<> refreshRoutine;
};

// The strip of the HUD: a card for each mission that runs, and below them how many are done, with the way to all of
// them, or to the next city.
class HUD_MissionController : public HUD_Element
{
public:
    static void Describe(Class<HUD_MissionController>& c);

    void Init() override;
    void Show() override;

    void UI_ShowNextArea();

private:
    void UpdateMissionsAndSpotlights();
    void OnMissionUpdate(const Missions::Events::Update& event);
    void OnMissionComplete(const Missions::Events::Complete& event);

    std::vector<Ref<MissionView>> spotlights;
    Ref<SceneObject> overallProgress;
    Ref<UILocLabelBase> goalText; // what they lead to
    Ref<Label> overallText;
    Ref<Image> overallBarFill;
    Ref<SceneObject> nothingLeftText; // in the last city: what goes on stands on the panel
    Ref<SceneObject> missionsButton;
    Ref<SceneObject> nextCityButton; // takes its place
    Ref<MissionCompleteSpotlight> completeSpotlight;
};
