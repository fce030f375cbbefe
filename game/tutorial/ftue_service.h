#pragma once

#include "game/framework/helpers/any_value.h"
#include "game/framework/services/service_kinds.h"
#include "game/tutorial/ftue_data.h"
#include "game/ui/lessons.h"

#include <map>
#include <memory>
#include <set>

class BaseState;
struct VisitorEvent;

// A step of a lesson is seen, or the player has done what it shows, for the reports.
struct FTUEEvent
{
    std::string FTUEID;     // the lesson's name, unless the step has one of its own for them
    int FTUEIndex = 0;      // in the lesson's file
    std::string FTUEStatus; // "STARTED", "COMPLETED"
    int FTUEGroup = 0;
};

// Begins a lesson when its moment has come, plays its steps one after another, and remembers which ones the player has
// had. One runs at a time. What has to do with light and arrows is the business of PNL_Darkenator.
class FTUEService : public Component, public IServiceStandard, public ILessons
{
public:
    static void Describe(Class<FTUEService>& c);

    Curve DefaultFadeCurve;                // in which surfaces pulse
    std::map<std::string, int> timesHeard; // by line; one that he has had time to read counts twice

    // In the order of their priority. Usually they are those of content/tutorials.
    void SetLessons(std::vector<FTUE_Data> lessons);
    const std::vector<FTUE_Data>& AllFTUE() const { return allFTUE; }
    const FTUE_Data* GetFTUE(std::string_view guid) const; // null when there is none

    // The first lesson that waits for this moment, and that he needs and doesn't know yet, begins.
    void TriggerEvent(FTUE_Trigger_Event moment);
    // A lesson that was interrupted goes on at its last save point, unless it is told where to begin.
    void TryRunFTUE(std::string_view guid, int startingIndex = -1);
    void CompleteFTUE(const FTUE_Data& lesson);
    void CompleteAllActiveFTUE();            // but one that hasn't shown anything yet is cancelled
    void CancelAllActiveFTUE();              // it begins anew at its next occasion
    void CompleteFTUEsBefore(int cityIndex); // whoever begins in a later city knows what those before it teach

    void DebugToggleFTUEComplete(std::string_view guid, bool complete); // developers let him have it once more

    bool IsLessonDue() const; // as soon as the city is quiet
    bool FTUERunning() const { return running != nullptr; }
    std::string Progress() const; // for developers: which one runs, and its step; empty while none does
    bool HasCompleted(const FTUE_Data& lesson) const;
    bool HasCompletedFTUE(std::string_view name) const; // by its file
    // Whoever has ignored an arrow has first bought or fought something else, and some minutes have passed.
    static bool IsTimeForSecondChance();

    bool IsTapAllowed(const SceneObject& inWorld) const override;
    void PointAt(std::vector<SceneObject*> next, EPointerPosition side) override;
    bool HasPointed() const override { return running && running->isSeen; }
    void Light(SceneObject& thing) override;
    void PutOut() override;
    bool IsArrow(PanelID open) const override;
    bool KeepsVisitorsWaiting() const override;

    void InitEssentials() override;
    void InitFinal() override;

protected:
    void OnLateUpdate() override;
    void OnDestroy() override { CancelAllActiveFTUE(); }

private:
    struct RunningFtueData
    {
        const FTUE_Data& lesson;
        const int startingIndex;
        const double since;
        int CurrentStep = startingIndex; // its last save point
        int step = startingIndex;        // that is being played
        bool isSeen = false;             // he has had an arrow or something else of it
        std::set<int> PlayedSteps;
    };
    using Run = std::shared_ptr<RunningFtueData>;

    void ForgetWhatWasSeen(); // since the last login
    void Load();
    void ListenTo(const std::string& event);
    void Hear(const std::string& event);
    void Trigger(FTUE_Trigger_Event moment, std::string_view event);
    bool IsWaitingFor(const FTUE_Data& lesson, FTUE_Trigger_Event moment, std::string_view event) const;
    bool IsStillWaiting() const;
    void EndForNow();
    Task<> Play(Run run);
    Task<bool> RunFTUEStep(Run run, int index, double patience, bool isDependency);
    void Report(const FTUE_Data& lesson, int index, std::string_view status);
    void Save();
    void OnVisitor(const VisitorEvent& event);
    void OnPlaceChanged(BaseState&) { hasPlaceChanged = true; }

    std::vector<FTUE_Data> allFTUE;
    Run running; // null: none is
    Task<> playing;
    std::vector<std::string> heard; // events since the last frame
    std::set<std::string> listenedTo;
    std::set<std::string> postponed; // guids of those that wait for an answer, until he enters city or mansion again
    std::map<std::string, int> timesEnded; // for now, by guid
    bool hasPlaceChanged = false;
    double nextLook = 0; // whether he knows meanwhile what he is being taught
};
