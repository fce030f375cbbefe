#include "engine/core/log.h"
#include "engine/draw/model.h"
#include "engine/loop/guard.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/templates.h"
#include "engine/ui/input.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/narrative/narrative_controller.h"
#include "game/records/global_state.h"
#include "game/shootout/fight_events.h"
#include "game/state/flyout_service.h"
#include "game/tutorial/ftue_service.h"
#include "game/tutorial/step_routines.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <cmath>
#include <functional>

using Step = FTUE_Step_Base;

DunmarrowUIPanelService& Steps::Panels()
{
    return Service::Get<DunmarrowUIPanelService>();
}

void Steps::HoldFight(bool isHeld)
{
    EventManager::FireGuarded(Shootout_PauseRequest{isHeld}, "a lesson");
}

// Hears whether the player has done what the step waits for. Nobody has to be told when it goes: then its callbacks do
// nothing any more.
class Ear : public Object
{
public:
    explicit Ear(const Step& step)
    {
        for (const std::string& event : step.WaitForEventIDs)
            EventManager::Listen(event, {this, &Ear::OnEvent});
        EventManager::Listen("OnChoiceChanged", {this, &Ear::OnChoiceChanged});
    }
    ~Ear() override { LetFightGo(); }

    void KeepFightStill()
    {
        if (!std::exchange(holdsFight, true))
            Steps::HoldFight(true);
    }
    void LetFightGo()
    {
        if (std::exchange(holdsFight, false))
            Steps::HoldFight(false);
    }

    void OnEvent()
    {
        hasHeard = true;
        LetFightGo(); // before the tap takes effect
    }
    void OnChoiceChanged() { shouldAskAgain = true; }
    void OnClick() { isPressed = true; }
    bool IsInFirstMinute() const { return Time::Unscaled() < since + 60; }

    bool hasHeard = false;
    bool isPressed = false;
    bool shouldAskAgain = false; // somebody, a house or a room was chosen, or isn't any more

private:
    const double since = Time::Unscaled();
    bool holdsFight = false;
};

struct ShownOverlay
{
    ~ShownOverlay()
    {
        if (overlay)
            RunGuarded("the end of a lesson", [this] { overlay->Disable(); });
    }
    Ref<PNL_Darkenator> overlay;
};

// Null: nobody says anything, or he knows it.
static Ref<NarrativeGraph> WordsOf(const Step& step)
{
    if (!step.NarrativeGraph.IsNull())
        return NarrativeGraph::Read(step.NarrativeGraph, "a lesson");
    const bool isKnown = step.line.empty() || Service::Get<FTUEService>().timesHeard[step.line] >= 2;
    return isKnown ? nullptr : NarrativeGraph::OfLine(step.line);
}

// What is said meanwhile. It ends with the step, but a story that has taken its place goes on.
struct SpokenWords
{
    explicit SpokenWords(Ref<NarrativeGraph> words) : graph(std::move(words))
    {
        if (graph)
            EventManager::FireGuarded(
                NarrativeEvents::RequestNarrative{graph, &Service::Get<FTUEService>(), ExitAnytimeSettings{true, true}},
                "a lesson");
    }
    SpokenWords(const SpokenWords&) = delete;
    ~SpokenWords()
    {
        static constexpr double timeToRead = 4;
        if (timesHeard)
            *timesHeard += Time::Unscaled() >= since + timeToRead ? 2 : 1;
        if (IsSpoken())
            RunGuarded("the end of a lesson", [] { NarrativeController::Instance()->UI_ExitNarrativeScene(); });
    }
    bool IsSpoken() const
    {
        const auto* dialogues = NarrativeController::Instance();
        return dialogues && dialogues->IsDialogueSceneActive(graph, nullptr);
    }
    const Ref<NarrativeGraph> graph;
    int* const timesHeard = graph ? &Service::Get<FTUEService>().timesHeard[graph->GraphName()] : nullptr;
    const double since = Time::Unscaled();
};

// A number of a surface goes up and down.
static Task<> FadeWithCurve(Curve curve, Ref<Model> surface, std::string property)
{
    struct Kept
    {
        ~Kept() { *number = initial; }
        Ref<Model> surface;
        float* number;
        float initial = *number;
    };
    const Kept kept{surface, surface->FindNumber(property)};
    const auto& keys = curve.Keys();
    const double span = keys.size() > 1 ? keys.back().time - keys.front().time : 1;
    for (const double start = Time::Unscaled();; co_await NextFrame())
        *kept.number = kept.initial * (1 + curve.Evaluate(float(std::fmod(Time::Unscaled() - start, span))));
}

static std::vector<Task<>> Pulse(const Step& step)
{
    const Curve& own = step.highlightObjectCurveOverride;
    const Curve& curve = own.Keys().empty() ? Service::Get<FTUEService>().DefaultFadeCurve : own;
    std::vector<Task<>> fades;
    if (const auto target = Steps::FindTarget(step))
        for (Model* surface : target->GetObject().FindAll<Model>())
            if (surface->FindNumber(step.overrideMaterialProperty))
                fades.push_back(FadeWithCurve(curve, surface, step.overrideMaterialProperty));
    return fades;
}

static Task<> WaitFor(const Ear& ear)
{
    return WaitUntil([&ear] { return ear.hasHeard; });
}

// Pointing at something

// What belongs to the place itself, such as a tab of the HUD, is out of his way as soon as a screen is open.
static bool IsWithinReach(const UIDarkenatorTarget& target)
{
    return target.CanBeTapped() && (Doorman::ScreenOf(target.GetObject()) || !Doorman::IsAnythingOpen());
}

static bool IsStoryTold()
{
    return Steps::Panels().PanelIsActive(UIPanelIds::Narrative) && Doorman::IsScreen(UIPanelIds::Narrative);
}

// Hands the overlay what the step is about; false when there is nothing. Whoever is asked knows what lies over him.
static bool ChooseTargets(const Step& step)
{
    PNL_Darkenator::SetDarkenatorTargets({});
    if (IsStoryTold())
        return false;
    for (const std::string& question : step.FireEventID_EventID)
        EventManager::FireGuarded(question, "a lesson");
    auto* named = step.SelectMultiple ? nullptr : Steps::FindTarget<UIDarkenatorTarget>(step);
    if (named && IsWithinReach(*named))
        PNL_Darkenator::SetDarkenatorTargets({Ref<UIDarkenatorTarget>(named)});
    return !PNL_Darkenator::DarkenatorTargets().empty();
}

// Whoever has a finger on the screen, on his way over the map perhaps, is not interrupted. A screen that is closing may
// still cover them. An arrow that is covered comes back when he has closed whatever he has opened instead. But after a
// minute others have their turn.
static Task<bool> WaitForTargets(const Step& step, const Ear& ear, double patience,
                                 const std::function<bool()>& isCovered)
{
    auto isBusy = [&] { return Input::IsTouched() || Steps::Panels().PanelsAnimating() || isCovered(); };
    for (double end = Time::Unscaled() + patience;; co_await RealDelay(0.1))
        if (ear.hasHeard)
            co_return true;
        else if (!Input::IsTouched() && ChooseTargets(step))
            co_return true;
        else if (ear.IsInFirstMinute() && isBusy())
            end = Time::Unscaled() + patience;
        else if (Time::Unscaled() >= end)
            co_return false;
}

static std::vector<PanelID> OpenScreens()
{
    std::vector<PanelID> screens;
    std::ranges::copy_if(Steps::Panels().ActivePanels(), std::back_inserter(screens), &Doorman::IsScreen);
    return screens;
}

// Notices when the player goes elsewhere or chooses somebody: now something else would be pointed at. What is said ends
// with each screen.
class Whereabouts
{
public:
    Whereabouts(const Step& step, Ear& ear) : step(step), ear(ear) { ear.shouldAskAgain = false; }

    bool HaveChanged()
    {
        if (TutorialState::IsScreenDark || Steps::Panels().PanelsAnimating())
            return false;
        const bool isElsewhere = OpenScreens() != screens;
        if (!std::exchange(ear.shouldAskAgain, false) && !isElsewhere)
            return false;
        screens = OpenScreens();
        return !ChooseTargets(step) || PNL_Darkenator::DarkenatorTargets() != targets || (isElsewhere && WordsOf(step));
    }

private:
    const Step& step;
    Ear& ear;
    std::vector<PanelID> screens = OpenScreens();
    const std::vector<Ref<UIDarkenatorTarget>> targets = PNL_Darkenator::DarkenatorTargets();
};

Task<bool> Steps::Show_Darkenator(const Step& step, double patience, Callback<void()> whenSeen)
{
    const bool waitsForEvent = !step.WaitForEventIDs.empty();
    const Ref<Ear> ear = New<Ear>(step);
    auto isDone = [&] { return waitsForEvent ? ear->hasHeard : ear->isPressed; };
    const UIPanel* screen = nullptr; // on which the arrow was last; null: in the place itself
    bool isFirst = true;
    // Until his deed it waits below any screen, and else below what he reads over its own.
    const std::function<bool()> isCovered = [&]
    {
        return waitsForEvent ? !isFirst && Doorman::IsAnythingOpen()
                             : screen && screen->IsOpen() && Doorman::IsCovered(screen->GetObject());
    };
    for (; !isDone(); isFirst = false)
    {
        const bool isAnswered = co_await WaitForTargets(step, *ear, patience, isCovered);
        if (!isAnswered)
            co_return false;
        if (isDone() || (!waitsForEvent && !PNL_Darkenator::Get().HasButton()))
            break;
        screen = Doorman::ScreenOf(PNL_Darkenator::DarkenatorTargets().front()->GetObject());
        if (step.PauseCurrentScene)
            ear->KeepFightStill();
        const std::vector<Task<>> fades = Pulse(step);
        Whereabouts whereabouts(step, *ear);
        const ShownOverlay shown{&PNL_Darkenator::Get()};
        shown.overlay->OnClick = {ear.Get(), &Ear::OnClick};
        co_await shown.overlay->EnableMultiple(step.DarkenatorType);
        // What he says of the city would hang over whatever the player has opened since.
        const SpokenWords words(isFirst || !Doorman::IsAnythingOpen() ? WordsOf(step) : nullptr);
        whenSeen();
        auto isOver = [&] { return isDone() || whereabouts.HaveChanged(); };
        co_await WaitUntil(isOver);
        ear->LetFightGo();
    }
    co_return true;
}

Task<> Steps::Show_HighlightObject(const Step& step)
{
    auto* target = Steps::FindTarget<UIHighlightTarget>(step);
    if (!target)
    {
        Log::Error("There was no darkenator target");
        co_return;
    }
    const Ref<Ear> ear = New<Ear>(step);
    const std::vector<Task<>> fades = Pulse(step);
    const ShownOverlay shown{&PNL_Darkenator::Get()};
    PNL_Darkenator::SetDarkenatorTargets({&target->GetObject()}, EPointerPosition::Top);
    co_await shown.overlay->EnableMultiple(EDarkenatorType::Point);
    const SpokenWords words(WordsOf(step));
    co_await WaitFor(*ear);
}

Task<> Steps::Show_WorldSpaceArrow(const Step& step)
{
    auto* target = Steps::FindTarget<UIDarkenatorTarget>(step);
    if (!target)
    {
        Log::Error("There was no darkenator target");
        co_return;
    }
    struct Arrow
    {
        ~Arrow()
        {
            if (object)
                object->Destroy();
        }
        Ref<SceneObject> object;
    };
    const std::string& own = step.WorldSpaceArrowOverride;
    const Arrow arrow{&Instantiate(own.empty() ? "tutorial/world_arrow" : own)};
    arrow.object->SetPosition(target->GetObject().Position());
    const Ref<Ear> ear = New<Ear>(step);
    co_await WaitFor(*ear);
}

Task<> Steps::Show_Dialogue(const Step& step)
{
    auto isSilent = [] { return !Steps::Panels().PanelIsActive(UIPanelIds::Narrative); };
    co_await WaitUntil(isSilent);
    if (step.shouldWaitForScreenClear && FlyoutService::FlyoutsActive())
    {
        const ShownOverlay cover{&PNL_Darkenator::Get()};
        cover.overlay->EnableFullscreenBlocker();
        auto isClear = [] { return !FlyoutService::FlyoutsActive(); };
        co_await WaitUntil(isClear);
    }
    const SpokenWords words(WordsOf(step));
    auto isOver = [&] { return !words.IsSpoken() && isSilent(); };
    co_await WaitUntil(isOver);
}

Task<> Steps::Show_FireEventID(const Step& step)
{
    const Ref<Ear> ear = New<Ear>(step);
    PNL_Darkenator::SetDarkenatorTargets({}); // it may be a question
    for (const std::string& event : step.FireEventID_EventID)
        EventManager::FireGuarded(event, "a lesson");
    if (!step.WaitForEventIDs.empty())
        co_await WaitFor(*ear);
}

Task<> Steps::Show_ShowImage(const Step& step)
{
    struct OpenPages
    {
        ~OpenPages()
        {
            RunGuarded("the end of a lesson", [] { Panels().Hide(UIPanelIds::TutorialImages); });
        }
        PNL_FTUE_Images& panel = dynamic_cast<PNL_FTUE_Images&>(Panels().Show(UIPanelIds::TutorialImages));
    };
    const OpenPages pages;
    co_await pages.panel.ShowImages(step.ImageDatas);
}

Task<> Steps::Show_WaitForEventID(const Step& step)
{
    const Ref<Ear> ear = New<Ear>(step);
    co_await WaitFor(*ear);
}
