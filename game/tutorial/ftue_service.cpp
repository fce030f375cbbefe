/*
 * Picks the lesson whose moment has come, plays it as a coroutine and writes down what the player
 * has had. Events are only collected when they fire; OnLateUpdate passes them to Hear, which leads
 * through Trigger and TryRunFTUE to Play and RunFTUEStep. Lessons of a quiet city or mansion come
 * through the doorman instead. The shared state is running: whoever ends a lesson resets it, and
 * Play compares it with its own run after the steps to see whether it still has a say. A lesson
 * ends by being completed, which is saved, or cancelled, which lets it come again.
 */
#include "game/tutorial/ftue_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/animation_controller.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/narrative/narrative_controller.h"
#include "game/records/debug_canvas.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/tutorial/step_routines.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

using Moment = FTUE_Trigger_Event;

DESCRIBE(FTUEService)
{
    c.Extends<Component, IServiceStandard>();
    c.DependsOn<Doorman, DunmarrowUIPanelService, SaveGameService>();
    FIELDS(DefaultFadeCurve);
}

// Rooms below don't know lessons. They only tell what happens, and it is a moment for some.
static constexpr std::pair<std::string_view, Moment> moments[] = {{"FTUE_Shootout", Moment::Shootout},
                                                                  {"FTUE_Situated", Moment::Shootout_Situated},
                                                                  {"FTUE_Results", Moment::Results},
                                                                  {"Mission_Claim", Moment::Mission_Claim}};

// The doorman finds the player free in one of these two places.
static Moment QuietMoment()
{
    return MansionSceneState::SceneActive ? Moment::Mansion : Moment::City;
}

// After these nothing is left to be pointed at.
static constexpr std::string_view ends[] = {"CancelAllFtueEvent", "OnShootoutWon", "OnShootoutLost"};

void FTUEService::InitEssentials()
{
    // Without listeners no event reaches Hear. InitFinal still announces the lesson visitor, which
    // is why IsLessonDue and Trigger ask for the bypass again.
    if (TutorialState::BypassFTUE)
        return;
    ILessons::Active = this;
    for (const auto& [event, moment] : moments)
        ListenTo(std::string(event));
    for (const std::string_view event : ends)
        ListenTo(std::string(event));
    EventManager::Listen<UserLoggedInEvent>({this, [this] { Load(); }});
    EventManager::Listen<ConnectionInteruptEvent>({this, [this] { CancelAllActiveFTUE(); }}); // until he is back
    EventManager::Listen<VisitorEvent>({this, &FTUEService::OnVisitor});
    SetLessons(FTUE_Data::ReadAll());
}

void FTUEService::InitFinal()
{
    // Without a state machine no change of place is noticed, and postponed lessons stay so until
    // the next login or SetLessons.
    if (GameFSM::Exists())
        GameFSM::FSM().onStateEntered.Add(this, &FTUEService::OnPlaceChanged);
    Doorman::Expect(Visitor::Lesson, {.isDue = {this, &FTUEService::IsLessonDue},
                                      .show = [this] { TriggerEvent(QuietMoment()); },
                                      .comesToMansion = true});
}

void FTUEService::ForgetWhatWasSeen()
{
    CancelAllActiveFTUE();
    postponed.clear();
    timesEnded.clear();
    timesHeard.clear();
}

void FTUEService::SetLessons(std::vector<FTUE_Data> lessons)
{
    // This has to come before the list is replaced: the running lesson is held by reference into
    // allFTUE.
    ForgetWhatWasSeen();
    allFTUE = std::move(lessons);
    for (const FTUE_Data& lesson : allFTUE)
        if (!lesson.EventName.empty())
            ListenTo(lesson.EventName);
}

// Saves of earlier versions knew a lesson by its old id, or by the hash of that name.
void FTUEService::Load()
{
    ForgetWhatWasSeen(); // by somebody else, perhaps
    UserCoreData& player = SaveGameService::SaveData();
    // Both old lists are searched as one, since either may hold an id or a hash.
    std::vector<int> had = player.CompletedFTUEs.value_or(std::vector<int>());
    std::ranges::copy(player.CompletedDynamicFTUEs.value_or(std::vector<int>()), std::back_inserter(had));
    if (had.empty())
        return;
    for (const FTUE_Data& lesson : allFTUE)
        if (lesson.LegacyId != FTUE_ID::NONE && (UvUtils::Contains(had, int(lesson.LegacyId)) ||
                                                 UvUtils::Contains(had, AnimationHash(ToText(lesson.LegacyId)))))
            CompleteFTUE(lesson);
    // Cleared after the loop, because CompleteFTUE has put the guids into the new list by then.
    // Should the old lists be read again, it returns early for guids already there.
    player.CompletedFTUEs = player.CompletedDynamicFTUEs = std::nullopt;
}

// Asking

const FTUE_Data* FTUEService::GetFTUE(std::string_view guid) const
{
    // The pointer leads into allFTUE and holds only until SetLessons replaces the list.
    return UvUtils::Find(allFTUE, [&](const FTUE_Data& lesson) { return lesson.guid == guid; });
}

bool FTUEService::HasCompleted(const FTUE_Data& lesson) const
{
    return UvUtils::Contains(SaveGameService::SaveData().CompletedFtueGuids, lesson.guid);
}

bool FTUEService::HasCompletedFTUE(std::string_view name) const
{
    return UvUtils::Exists(allFTUE,
                           [&](const FTUE_Data& lesson) { return lesson.name == name && HasCompleted(lesson); });
}

static int Deeds()
{
    UserCoreData& player = SaveGameService::SaveData();
    // The buildings are those of the current city, so the sum can also fall: 5 fights and 3
    // buildings make 8, and in a new city without buildings 5. That is why IsTimeForSecondChance
    // asks for a different number, not a greater one.
    return player.shootoutTotal + player.CityData.CurrentCity().PurchasedBuildingsCount();
}

bool FTUEService::IsTimeForSecondChance()
{
    static constexpr double pause = 3; // minutes
    const UserCoreData& player = SaveGameService::SaveData();
    const TimeSpan passed = Service::Get<TimeService>().TimeUTC() - DateTime{player.LastLessonTime_Ticks};
    // Without this, a clock set back by a day would hold the second chance off for that day and
    // three minutes more.
    const bool isAhead = passed.ticks < 0; // the clock has been set back
    return Deeds() != player.DeedsBeforeLastLesson && (isAhead || passed.TotalMinutes() >= pause);
}

// Beginning

// Within an event its listeners must not change, so all that follows from it waits for the end of the frame.
void FTUEService::ListenTo(const std::string& event)
{
    // One listener for a name, however many lessons use it. "Mission_Claim" may be both a moment
    // and some lesson's EventName, and must still be heard once per firing.
    if (listenedTo.insert(event).second)
        EventManager::Listen(event, {this, [this, event] { heard.push_back(event); }});
}

void FTUEService::Hear(const std::string& event)
{
    // The old lesson ends first, so that one which waits for the same event finds the place free.
    if (UvUtils::Contains(ends, event))
        CompleteAllActiveFTUE();
    for (const auto& [name, moment] : moments)
        if (name == event)
            TriggerEvent(moment);
    Trigger(Moment::Event, event);
}

void FTUEService::TriggerEvent(FTUE_Trigger_Event moment)
{
    Trigger(moment, "");
}

bool FTUEService::IsWaitingFor(const FTUE_Data& lesson, Moment moment, std::string_view event) const
{
    // The name of the event matters only for Moment::Event; the other moments pass an empty one.
    // CanStart comes last, as it asks the services.
    return lesson.TriggerEvent == moment && (moment != Moment::Event || lesson.EventName == event) &&
           !HasCompleted(lesson) && !postponed.contains(lesson.guid) && lesson.CanStart();
}

void FTUEService::Trigger(Moment moment, std::string_view event)
{
    if (BalanceBot::IsBalanceBotRunning || TutorialState::BypassFTUE)
        return;
    std::vector<const FTUE_Data*> due; // as things stand now: what one of them completes is no reason for the next
    for (const FTUE_Data& lesson : allFTUE)
        if (IsWaitingFor(lesson, moment, event))
            due.push_back(&lesson);
    // All that are due are tried, in order. The first that really starts sets running, and
    // TryRunFTUE then turns the rest away; one that is skipped or has no steps leaves the place to
    // the next.
    for (const FTUE_Data* lesson : due)
        if (lesson->Steps.empty()) // it only had to hear this
            CompleteFTUE(*lesson);
        else
            TryRunFTUE(lesson->guid);
}

void FTUEService::TryRunFTUE(std::string_view guid, int startingIndex)
{
    const FTUE_Data* lesson = GetFTUE(guid);
    if (!lesson || HasCompleted(*lesson) || BalanceBot::IsBalanceBotRunning)
        return;
    // A quiet place comes again, an event may not.
    const bool givesWay = running && running->lesson.BeginsWithWaiting() && !lesson->BeginsWithWaiting();
    if (running && !givesWay)
        return;
    // Asked before anything is cancelled: a lesson that he needn't see must not push out the one
    // that is running.
    if (lesson->ShouldSkip())
        return CompleteFTUE(*lesson);
    CancelAllActiveFTUE();
    // Negative means no index was given. Save keeps an entry only for the lesson that ran last, so
    // others begin at 0.
    if (startingIndex < 0)
        startingIndex = UvUtils::GetOrDefault(SaveGameService::SaveData().RunningFtueGuids, lesson->guid);
    // Set before Play is called, since Play and the steps compare and change it.
    running = std::make_shared<RunningFtueData>(*lesson, startingIndex, Time::Unscaled());
    playing = Play(running);
}

// Running

Task<> FTUEService::Play(Run run)
{
    // The run is passed by value, so it outlives a reset of running for as long as this coroutine
    // needs it.
    static constexpr double patience = 1; // seconds in which a screen may still be opening
    const FTUE_Data& lesson = run->lesson;
    bool isLost = false; // nobody answers: the player has gone his own way, and may meet the lesson again further on
    bool isAnswered = false;
    try
    {
        // A saved index past the last step plays nothing; the lesson then counts as had, or is
        // postponed if it waits for an answer.
        for (int index = run->startingIndex; index >= 0 && index < int(lesson.Steps.size()); ++index)
        {
            // Once a step finds nobody, only steps that point are tried, and without patience. If
            // step 2 is lost and 3 only speaks, 3 is left out and 4 is looked for at once; if it
            // is found, the lesson goes on normally.
            if (isLost && !lesson.Steps[size_t(index)].IsPointing())
                continue;
            const double waits = isLost ? 0 : patience;
            const bool isFound = co_await RunFTUEStep(run, index, waits, false);
            isLost = !isFound;
            // Only a step that points can bring an answer; a pause or a line succeeds without the
            // player.
            isAnswered |= isFound && lesson.Steps[size_t(index)].IsPointing();
        }
    }
    catch (const CancelledError&)
    {
        Log::Info(Format("FTUE {0} was cancelled.", lesson.guid));
        if (running == run)
            CancelAllActiveFTUE();
    }
    catch (const std::exception& error)
    {
        // No return here: the lesson goes on to the checks below with isLost as the last finished
        // step left it. If that is false and no answer is awaited, it is completed and doesn't
        // fail again at each occasion.
        Log::Error(Format("FTUE {0}({1}) failed with error: {2}", lesson.name, lesson.guid, error.what()));
    }
    // It was cancelled or replaced while a step was awaited, and whoever did that has already
    // settled how it ends.
    if (running != run)
        co_return;
    // Lost with nothing seen and nothing open goes on below: the lesson is postponed or completed,
    // but its second chance stays.
    if (isLost && (run->isSeen || Doorman::IsAnythingOpen()))
        co_return EndForNow();
    if (lesson.waitsForAnswer && !isAnswered)
    {
        // Nothing is saved for this. OnLateUpdate clears the set at the next change of place.
        postponed.insert(lesson.guid);
        CancelAllActiveFTUE();
        co_return;
    }
    CompleteFTUE(lesson);
    // Whoever followed it to the end needs no second chance. For the second lesson again is its
    // own guid, so this call returns early.
    if (const FTUE_Data* secondChance = lesson.again.empty() || isLost ? nullptr : GetFTUE(lesson.again))
        CompleteFTUE(*secondChance);
}

Task<bool> FTUEService::RunFTUEStep(Run run, int index, double patience, bool isDependency)
{
    const FTUE_Data& lesson = run->lesson;
    const FTUE_Step_Base& step = lesson.Steps.at(size_t(index));
    const int playedBefore = UvUtils::GetOrDefault(SaveGameService::SaveData().FtueProgress, lesson.guid);
    // True stands for found, so a step left out here doesn't make Play believe that the player is
    // lost.
    if (run->PlayedSteps.contains(index) || (step.doNotRepeat && playedBefore > index))
        co_return true;
    // Needed only after resuming: starting at 4, a step that depends on 2 has 2 played first,
    // while a start at 0 has nothing to make up for. The dependencies of a dependency are not
    // followed.
    for (const int earlier : step.dependencies)
        if (!isDependency && earlier < run->startingIndex)
            co_await RunFTUEStep(run, earlier, patience, true);
    // Entered before it is shown, so a step that several later ones depend on is played once in a
    // run.
    run->PlayedSteps.insert(index);
    if (step.disabled)
    {
        Log::Info(Format("Skipping {0} as it is disabled", step.Type));
        co_return true;
    }
    run->step = index;
    // A dependency lies before the starting index; saving it would throw the player back, from 4
    // to 2 in the example above.
    if (step.isSavePoint && !isDependency)
    {
        run->CurrentStep = index;
        Save();
    }
    bool isSeen = false;
    auto whenSeen = [&]
    {
        run->isSeen = true;
        // A step may call this more than once, but STARTED is reported the first time only.
        // COMPLETED below needs it to have been seen.
        if (!std::exchange(isSeen, true))
            Report(lesson, index, "STARTED");
    };
    const bool isFound = co_await step.Show(patience, whenSeen);
    if (!isFound)
        Log::Info(Format("[FTUEService] {0}: nobody shows {1}", lesson.name, step.Subject()));
    else if (isSeen)
        Report(lesson, index, "COMPLETED");
    co_return isFound;
}

// The pause before the first step of some lessons stands in no file.
void FTUEService::Report(const FTUE_Data& lesson, int index, std::string_view status)
{
    const FTUE_Step_Base& step = lesson.Steps[size_t(index)];
    const std::string& name = step.AnalyticEventName.empty() ? lesson.name : step.AnalyticEventName;
    // In a lesson with the added pause, Steps[3] is reported as 2 and the pause itself would be
    // -1; in others the index stays as it is.
    const int inFile = index - int(lesson.BeginsWithWaiting());
    EventManager::FireGuarded(FTUEEvent{name, inFile, std::string(status), step.AnalyticGroup}, this);
}

void FTUEService::CompleteFTUE(const FTUE_Data& lesson)
{
    // Keeps each guid in the list once, and lets callers complete a lesson without asking first.
    if (HasCompleted(lesson))
        return;
    UserCoreData& player = SaveGameService::SaveData();
    player.CompletedFtueGuids.push_back(lesson.guid);
    // IsTimeForSecondChance measures from these two values, so only lessons that have a second
    // chance set them.
    if (!lesson.again.empty())
    {
        player.LastLessonTime_Ticks = Service::Get<TimeService>().TimeUTC().ticks;
        player.DeedsBeforeLastLesson = Deeds();
    }
    // Compared by address, so the lesson has to come from allFTUE. Completing some other lesson
    // leaves the running one alone. It is reset before Save, which would otherwise write it down
    // as still running.
    if (running && &running->lesson == &lesson)
        CancelAllActiveFTUE();
    Save();
}

void FTUEService::DebugToggleFTUEComplete(std::string_view guid, bool complete)
{
    const FTUE_Data* lesson = GetFTUE(guid);
    if (lesson && complete)
        return CompleteFTUE(*lesson);
    std::erase(SaveGameService::SaveData().CompletedFtueGuids, guid);
    // Not through Save, so the save point of an interrupted lesson stays as it is.
    SaveGameService::SaveGame();
}

// What a step shows and holds goes with the task; only some hold the fight for those that follow.
void FTUEService::CancelAllActiveFTUE()
{
    using enum FTUE_Step_Type;
    if (running &&
        UvUtils::Exists(running->lesson.Steps, [](const auto& step) { return step.Type == Shootout_PauseRequest; }))
        Steps::HoldFight(false);
    // Nothing is written here. The last save point stays in RunningFtueGuids, where TryRunFTUE
    // finds it unless another Save has cleared it.
    running = nullptr;
    playing = {};
}

bool FTUEService::IsStillWaiting() const
{
    // Step 0 is the pause that FTUE_Data::Read puts in front. A lesson resumed further on isn't
    // waiting.
    return running && running->step == 0 && running->lesson.BeginsWithWaiting();
}

// He may have done something else before it came to the first arrow, also while nobody has answered yet where that
// belongs. Then he hasn't had it.
void FTUEService::CompleteAllActiveFTUE()
{
    if (running && (running->isSeen || !running->lesson.BeginsWithWaiting()))
        CompleteFTUE(running->lesson);
    else
        CancelAllActiveFTUE();
}

// He has turned to something else. What he has seen has its second chance, or begins anew at its next occasion: he sees
// it three times at most.
void FTUEService::EndForNow()
{
    static constexpr int mostTimes = 3;
    // Only a lesson without a second chance is counted, and only when seen: the first and second
    // time it is cancelled, the third time completed. The count isn't saved and starts anew at
    // login.
    if (running && running->isSeen &&
        (!running->lesson.again.empty() || ++timesEnded[running->lesson.guid] == mostTimes))
        CompleteFTUE(running->lesson);
    else
        CancelAllActiveFTUE();
}

// The name of a lesson begins with the number of its city.
void FTUEService::CompleteFTUEsBefore(int cityIndex)
{
    // The given city is included: with 1, names that begin with 0 or 1 are completed and those
    // with 2 are not. A name without a number gives 0.
    for (const FTUE_Data& lesson : allFTUE)
        if (std::atoi(lesson.name.c_str()) <= cityIndex)
            CompleteFTUE(lesson);
}

void FTUEService::Save()
{
    auto& saved = SaveGameService::SaveData().RunningFtueGuids;
    // Emptied first, so the save holds at most one running lesson, and none after the last has
    // ended.
    saved.clear();
    if (running)
        saved[running->lesson.guid] = running->CurrentStep;
    SaveGameService::SaveGame();
}

std::string FTUEService::Progress() const
{
    if (!running)
        return "";
    const FTUE_Data& lesson = running->lesson;
    return IsStillWaiting() ? lesson.name + " waits"
                            : Format("{0}, step {1}", lesson.name, running->step - int(lesson.BeginsWithWaiting()));
}

void FTUEService::OnLateUpdate()
{
    static constexpr double pause = 0.25; // seconds between two looks
    if (DebugCanvas::IsActive())
        DebugCanvas::DebugOnScreen("Lesson", Progress());
    // The last tap may have led to the other place: that one has counted by now.
    const bool isElsewhere = std::exchange(hasPlaceChanged, false);
    // A new place is a new occasion, so lessons that nobody answered may be tried again.
    if (isElsewhere)
        postponed.clear();
    // This comes before the events are heard, so a lesson from the old place doesn't stand in the
    // way of one that they begin. During the opening pause anything that opens is reason enough to
    // give way.
    if (isElsewhere || (IsStillWaiting() && Doorman::IsAnythingOpen()))
        EndForNow();
    // The list is taken out before the loop, so an event fired while these are handled waits for
    // the next frame instead of changing the list being read.
    for (const std::string& event : std::exchange(heard, {}))
        Hear(event);
    if (!running || Time::Unscaled() < nextLook)
        return;
    // ShouldSkip goes through requirements and a remote value, so it is asked four times a second
    // and not in each frame.
    nextLook = Time::Unscaled() + pause;
    if (running->lesson.ShouldSkip())
        CompleteFTUE(running->lesson);
}

// Visitors

bool FTUEService::IsLessonDue() const
{
    // ShouldSkip isn't asked here, so the doorman may let in a lesson that TryRunFTUE completes
    // without showing anything.
    return !running && !BalanceBot::IsBalanceBotRunning && !TutorialState::BypassFTUE &&
           UvUtils::Exists(allFTUE, [&](const FTUE_Data& lesson) { return IsWaitingFor(lesson, QuietMoment(), ""); });
}

void FTUEService::OnVisitor(const VisitorEvent& event)
{
    // The lesson's own visit must not end it.
    if (event.who != Visitor::Lesson)
        EndForNow();
}

bool FTUEService::KeepsVisitorsWaiting() const
{
    static constexpr double longest = 10; // seconds
    // A lesson begun at second 100 holds visitors back until 110, even if it runs on, so one that
    // is left standing can't block them for good.
    return running && Time::Unscaled() < running->since + longest;
}

// Light and arrows

bool FTUEService::IsArrow(PanelID open) const
{
    const auto* dialogues = NarrativeController::Instance();
    // A dialogue counts only when this service owns it; the same panel opened by others is no
    // arrow.
    return open == UIPanelIds::Darkenator ||
           (open == UIPanelIds::Narrative && dialogues && dialogues->CurrentDialogueSceneOwner() == this);
}

bool FTUEService::IsTapAllowed(const SceneObject& inWorld) const
{
    // While the screen isn't dark everything may be tapped, and the panel isn't asked.
    return !TutorialState::IsScreenDark || PNL_Darkenator::Get().IsLit(inWorld);
}

void FTUEService::PointAt(std::vector<SceneObject*> next, EPointerPosition side)
{
    PNL_Darkenator::SetDarkenatorTargets(next, side);
}

void FTUEService::Light(SceneObject& thing)
{
    // The target is set before the panel is switched on, and nobody waits for the end of it.
    PNL_Darkenator::SetDarkenatorTargets({&thing}, EPointerPosition::Top);
    PNL_Darkenator::Get().EnableMultiple(EDarkenatorType::Darkenate | EDarkenatorType::Point).Forget();
}

void FTUEService::PutOut()
{
    if (PNL_Darkenator::Get().IsDark())
        PNL_Darkenator::Get().Disable();
}
