/*
 * Finds the button that carries an operation, checks whether a tap on its middle would get there,
 * and taps it. Reach repeats that check each frame, turning the wheel over a list if need be,
 * until the control is free or patience runs out. Tap and Hold wait for Reach, act, and then rest
 * in LookAround; TapAtOnce does without both waits. While the finger looks or presses,
 * FingerGoesThrough keeps the developers' tools from catching it.
 */
#include "game/devtools/balance_bot/finger.h"

#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/rect.h"
#include "engine/ui/screen.h"
#include "engine/ui/scroll_view.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

static constexpr double patience = 10; // seconds

// A control and what it is called in an error
struct Wanted
{
    std::function<SceneObject*()> find;
    std::string name;
};

// Past the developers

DESCRIBE(FingerGoesThrough)
{
    c.Extends<Component>();
}

void FingerGoesThrough::OnEnable()
{
    all.push_back(this);
    // A tool may be opened in the middle of a tap, when the count is already above zero, so it
    // takes on the present state at once.
    Apply();
}

void FingerGoesThrough::Apply()
{
    // Counted, not switched, because the moments overlap: when one of two ends, the count is still
    // 1 and the tools still let taps through.
    GetObject().Need<CanvasGroup>().blocksTaps = count == 0;
}

void FingerGoesThrough::Count(int more)
{
    count += more;
    for (FingerGoesThrough* tool : all)
        tool->Apply();
}

// What he does in this frame comes to the game in the next ones.
static void GoThroughForAMoment()
{
    // The lambda owns the Now, so the tools let taps through for as long as the poll keeps it. A
    // shared pointer makes the lambda copyable, which Now itself isn't. Begun in frame 100, the
    // condition comes true in frame 103.
    FrameLoop::Current().Poll(Phase::EndOfFrame, [now = std::make_shared<FingerGoesThrough::Now>(),
                                                  end = Time::Frame() + 3] { return Time::Frame() >= end; });
}

// Looking

static bool Names(const BoundOperation& bound, std::string_view operation, const Json& with)
{
    if (bound.Name() != operation)
        return false;
    const Json written = ToJson(bound); // a name, or a name with its argument
    // Without an argument asked for, the name alone decides. Otherwise the content must have one
    // too, and both are compared as JSON text: 3 matches a 3, but not "3".
    return with.IsNull() || (written.IsArray() && written.Elements()[1].Dump() == with.Dump());
}

static bool Offers(const SceneObject& object, std::string_view operation, const Json& with)
{
    const auto* button = object.Find<Button>();
    const auto* held = object.Find<PressEvents>();
    return (button && Names(button->click, operation, with)) || (held && Names(held->press, operation, with));
}

SceneObject* Finger::Find(const SceneObject& below, std::string_view operation, const Json& with)
{
    SceneObject* seen = nullptr;
    for (PointerListener* listener : below.FindAll<PointerListener>(false))
    {
        // A listener isn't a Component by its own type, hence the cast across; it throws for one
        // that is no Component.
        SceneObject& object = dynamic_cast<Component&>(*listener).GetObject();
        if (!Offers(object, operation, with))
            continue;
        if (CanReach(object))
            return &object;
        // The first match is kept even though it can't be reached, so that Reach has something to
        // scroll to and can say what is in the way.
        seen = seen ? seen : &object;
    }
    return seen;
}

static glm::vec2 MiddleOf(const SceneObject& control)
{
    return control.Need<Rect>().ScreenArea().Middle();
}

std::string Finger::WhatKeepsFrom(const SceneObject& control)
{
    if (!control.IsActiveInTree())
        return "is hidden";
    const auto listeners = control.FindAll<PointerListener>(false);
    if (!CanvasGroup::AllowsInteraction(control) || (!listeners.empty() && !listeners.front()->CanBePressed()))
        return "is switched off";
    const glm::vec2 middle = MiddleOf(control);
    const glm::vec2 size = Screen::Size();
    // The far edges are already outside: in a picture 1920 wide the last column is 1919.
    if (middle.x < 0 || middle.y < 0 || middle.x >= size.x || middle.y >= size.y)
        return "lies outside of the picture";
    // Has to live before the ray is cast, or a developer's window over the button would count as
    // what covers it.
    const FingerGoesThrough::Now now;
    const std::vector<Pointer::Hit> hits = Pointer::Raycast(middle);
    if (hits.empty())
        return "is not to be seen";
    if (Pointer::ListenerOf(hits) != &control)
        return Format("is covered by '{0}'", hits.front().object->Path());
    return "";
}

bool Finger::CanReach(const SceneObject& control)
{
    return WhatKeepsFrom(control).empty();
}

// Tapping

// Turns the wheel over a list until the card is in its middle, or the list at its end.
static void ScrollTowards(const SceneObject& control)
{
    const auto* list = control.FindInParents<ScrollView>();
    if (!list || !control.IsActiveInTree())
        return;
    const Area view = Rect::Of(list->GetObject())->ScreenArea();
    const glm::vec2 way = MiddleOf(control) - view.Middle();
    // The distance from the list's middle as a share of its size: 300 in a list 600 high is 0.5
    // and brings one turn of the wheel, while up to 150 is near enough. Reach comes back each
    // frame, so the turns add up.
    const float far = list->vertical ? way.y / view.Size().y : -way.x / view.Size().x;
    if (std::abs(far) > 0.25f)
    {
        Input::Wheel(view.Middle(), far > 0 ? 1 : -1);
        GoThroughForAMoment();
    }
}

static Task<Ref<SceneObject>> Reach(Wanted wanted)
{
    const double start = Time::Unscaled();
    while (true)
    {
        // Looked up anew each frame, since the button may appear, vanish or give way to another
        // that can be reached.
        const Ref<SceneObject> control(wanted.find());
        std::string obstacle = control ? Finger::WhatKeepsFrom(*control) : "is hidden";
        if (obstacle.empty() && Pointer::IsTooSoon(MiddleOf(*control), *control))
            obstacle = "lies where he has just tapped";
        if (obstacle.empty() && !Input::Touches().empty()) // a developer's: both would use the same mouse
            obstacle = "has to wait for another finger";
        // Comes before the look at the clock, so a control that gets free in the very last frame
        // is still taken.
        if (obstacle.empty())
            co_return control;
        if (Time::Unscaled() - start > patience)
            throw Finger::OutOfReachError(Format("The button {0} {1}", wanted.name, obstacle));
        if (control)
            ScrollTowards(*control);
        co_await NextFrame();
    }
}

void Finger::TapAtOnce(const SceneObject& control)
{
    TapAtOnce(MiddleOf(control));
}

void Finger::TapAtOnce(glm::vec2 pixel)
{
    Pointer::Tap(pixel);
    GoThroughForAMoment(); // until it has gone up again
}

// However fast the game or long its frames: the next tap shall not count as a double click.
static Task<> LookAround()
{
    static constexpr int frames = 7;
    static constexpr double seconds = 0.45; // of real time
    const double end = Time::Now() + Finger::secondsBetweenTaps, realEnd = Time::Unscaled() + seconds;
    const int lastFrame = Time::Frame() + frames;
    // All three must have passed. If Time::Now runs ten times as fast as real time, its one second
    // is over after 0.1, and the 0.45 real seconds decide; with frames of 0.2 seconds the seven
    // frames decide, at 1.4.
    return WaitUntil([=] { return Time::Now() >= end && Time::Unscaled() >= realEnd && Time::Frame() >= lastFrame; });
}

static Task<> TapWhenReached(Wanted wanted)
{
    Task<Ref<SceneObject>> reached = Reach(std::move(wanted));
    const Ref<SceneObject> control = co_await reached;
    Finger::TapAtOnce(*control);
    co_await LookAround();
}

static Wanted ByOperation(Ref<SceneObject> below, std::string operation, Json with)
{
    // Put together now, because the object may be destroyed during the wait and the error still
    // has to name it. Once it is destroyed, the search yields null, which Reach takes for hidden.
    const std::string name = Format("'{0}' of {1}", operation, below->name);
    return {[=] { return below->IsDestroyed() ? nullptr : Finger::Find(*below, operation, with); }, name};
}

SceneObject& Finger::ObjectOf(PanelID panel)
{
    return Service::Get<DunmarrowUIPanelService>().GetPanel(panel).GetObject();
}

Task<> Finger::Tap(Ref<SceneObject> below, std::string operation, Json with)
{
    return TapWhenReached(ByOperation(std::move(below), std::move(operation), std::move(with)));
}

Task<> Finger::Tap(PanelID panel, std::string operation, Json with)
{
    return Tap(&ObjectOf(panel), std::move(operation), std::move(with));
}

Task<> Finger::Tap(glm::vec2 pixel)
{
    TapAtOnce(pixel);
    return LookAround();
}

Task<> Finger::Tap(Ref<SceneObject> control)
{
    // The path has to be read before the next line moves the reference away.
    const std::string name = Format("'{0}'", control->Path());
    return TapWhenReached({[control = std::move(control)] { return control.Get(); }, name});
}

// Lets go of the button in any case.
struct HeldFinger
{
    explicit HeldFinger(glm::vec2 place) { Input::TouchDown(Input::mouse, place); }
    HeldFinger(const HeldFinger&) = delete;
    ~HeldFinger() { Input::TouchUp(Input::mouse); }

    // Members are set up before the constructor's body and torn down after the destructor's, so
    // the tools let the finger through from before it goes down until after it has gone up.
    const FingerGoesThrough::Now now;
};

Task<> Finger::Hold(PanelID panel, std::string operation, std::function<bool()> isEnough)
{
    Task<Ref<SceneObject>> reached = Reach(ByOperation(&ObjectOf(panel), std::move(operation), {}));
    const Ref<SceneObject> button = co_await reached;
    {
        const HeldFinger finger(MiddleOf(*button));
        // No time limit applies here: either the condition comes true or the whole task is
        // stopped. The block ends before LookAround, so he rests with the button released.
        Task<> held = WaitUntil(std::move(isEnough));
        co_await held;
    }
    co_await LookAround();
}
