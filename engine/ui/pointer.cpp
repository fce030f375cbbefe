/*
 * Turns the touches, wheel turns and keys of a frame into calls on the PointerListener components
 * of scene objects. PointerState::Run keeps a Finger for a touch from its press to its release:
 * HandlePress asks Pointer::Raycast what lies under it, HandleMove may hand it to a listener that
 * drags, and HandleRelease ends it, with a click where one is due. Text goes to the selected
 * object if that accepts it; keys that it leaves go to the back listeners or the uppermost form.
 * The functions in namespace Pointer are the way in for other code and work on the state of the
 * current loop.
 */
#include "engine/ui/pointer.h"

#include "engine/loop/guard.h"
#include "engine/loop/per_loop.h"
#include "engine/loop/time.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/display_list.h"
#include "engine/ui/form.h"
#include "engine/ui/graphic.h"
#include "engine/ui/input_state.h"
#include "engine/ui/pointer_state.h"
#include "engine/ui/screen.h"
#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <limits>

// Calls those components of an object that listen. An error in one ends only its own call.
template <class F>
static void CallListeners(SceneObject* object, F&& call, bool hiddenToo = false)
{
    // By index, with the list asked for anew in each round, because a listener may add or remove
    // components, which would invalidate an iterator.
    for (size_t i = 0; object && i < object->Components().size(); ++i)
    {
        Ref<Component> component = object->Components()[i];
        auto listener = dynamic_cast<PointerListener*>(component.Get());
        if (listener && (hiddenToo || component->IsRunning()))
            RunGuarded("a touch", *component, [&] { call(*listener); });
    }
}

template <class F>
static bool AnyListener(SceneObject* object, F&& question)
{
    // After the first yes no other listener is asked. That matters for OnKey and OnWheel, which
    // act as they answer: what one has taken doesn't reach the next.
    bool yes = false;
    CallListeners(object, [&](PointerListener& listener) { yes = yes || question(listener); });
    return yes;
}

template <class F>
static SceneObject* FindListenerAbove(SceneObject* object, F&& question)
{
    // Goes up from the object itself. With a question that is always true it finds the nearest
    // object that has a running listener.
    while (object && !AnyListener(object, question))
        object = object->Parent();
    return object;
}

static bool IsSwitchedOff(SceneObject* object)
{
    // One listener that refuses is enough to switch off the whole object.
    return AnyListener(object, [](auto& listener) { return !listener.CanBePressed(); });
}

static bool CanBePressed(SceneObject* object)
{
    return object && !IsSwitchedOff(object) && CanvasGroup::AllowsInteraction(*object);
}

PointerState& PointerState::Current()
{
    PerLoop<InputState, Phase::Input>(); // runs before it, whoever is asked for first
    return PerLoop<PointerState, Phase::Input>();
}

void PointerState::Run()
{
    InputState& input = InputState::Current();
    // Cleared before the events are read, so that WheelOnWorld tells of this frame alone.
    wheelOnWorld = {};
    for (const Touch& touch : std::vector(input.touches))
    {
        if (touch.phase == TouchPhase::Began)
            HandlePress(touch);
        // Only a press adds a finger. Once LetGo has emptied the list, the rest of a touch that is
        // still down finds no entry here and does nothing.
        if (auto finger = std::ranges::find(fingers, touch.finger, &Finger::number); finger != fingers.end())
        {
            HandleMove(*finger, touch);
            if (touch.phase == TouchPhase::Ended)
                HandleRelease(touch);
        }
    }
    // Events come after touches, so a tap that selects a field in this frame already decides who
    // gets the text of this frame.
    for (const InputState::Event& event : std::vector(input.events))
        if (event.kind == InputState::Event::Kind::Wheel)
            HandleWheel(event.position, event.steps);
        else
            HandleKeyboard(event);
}

// Something that hears nothing may lie above a control of its own form: an explanation, which the next tap hides.
static SceneObject* ControlBelow(const std::vector<Pointer::Hit>& hits)
{
    // Takes the first hit with a Control above it, if it belongs to the same form as the foremost
    // hit. Two hits without a form count as the same.
    for (const Pointer::Hit& hit : hits)
        if (Control* control = hit.object->FindInParents<Control>();
            control && hit.object->FindInParents<Form>() == hits.front().object->FindInParents<Form>())
            return &control->GetObject();
    return nullptr;
}

void PointerState::HandlePress(const Touch& touch)
{
    // The movement of all fingers counts from the last one that came down; JoinHands and
    // FingersOnWorld rely on it.
    for (Finger& other : fingers)
        other.moved = glm::vec2(0);
    std::vector<Pointer::Hit> hits = Pointer::Raycast(touch.start);
    Finger finger{.number = touch.finger, .isOnWorld = hits.empty() || hits.front().IsOnWorld()};
    const Ref<SceneObject> hit = hits.empty() ? nullptr : hits.front().object;
    SceneObject* pressed = Pointer::ListenerOf(hits);
    finger.isSecondPress = lastClick.Take(touch, pressed, finger.isOnWorld);
    // A second press is kept only to be known as one. It has no hit, so it presses, drags and
    // selects nothing until it is released.
    if (finger.isSecondPress)
        return fingers.push_back(finger);
    finger.hit = hit;
    finger.met = pressed;
    if (!pressed && !finger.isOnWorld)
    {
        SceneObject* row = lastClick.RowAt(touch.start);
        finger.met = row ? row : ControlBelow(hits);
    }
    // Everything from the hit upwards hears this, also what can't be pressed, and before the press
    // itself is heard.
    for (SceneObject* above = finger.hit.Get(); above; above = above->Parent())
        CallListeners(above, [&](auto& listener) { listener.OnPressBelow(touch); });
    // What has only just opened wasn't meant: it refuses nothing.
    if (pressed && IsSwitchedOff(pressed) && CanvasGroup::AllowsInteraction(*pressed) &&
        CanvasGroup::AllowsPaying(*pressed))
        finger.refusing = pressed;
    if (!CanBePressed(pressed))
        pressed = nullptr;
    LeaveComposition();
    Select(pressed && AnyListener(pressed, [](auto& listener) { return listener.CanBeSelected(); }) ? pressed
                                                                                                    : nullptr);
    // Has to follow Select, which clears it. A field that the form selects by itself keeps false,
    // and Escape then goes past it.
    hasAskedToWrite = true;
    finger.pressed = pressed;
    // The finger is in the list before OnPress, so that a listener which calls CancelPresses from
    // there also reaches this one.
    fingers.push_back(finger);
    CallListeners(pressed, [&](auto& listener) { listener.OnPress(touch); });
}

void PointerState::LetGo()
{
    LeaveComposition();
    // The list is emptied first: a listener that asks during these calls finds no finger held any
    // more.
    for (const Finger& finger : std::exchange(fingers, {}))
    {
        const auto& touches = InputState::Current().touches;
        const Touch touch = *std::ranges::find(touches, finger.number, &Touch::finger);
        CallListeners(finger.dragged.Get(), [&](auto& listener) { listener.OnDragEnd(touch); });
        CallListeners(finger.pressed.Get(), [&](auto& listener) { listener.OnRelease(touch); });
    }
}

void PointerState::CancelPresses(Presses which)
{
    // Goes through the touches, not the fingers, since OnRelease needs the Touch. Fingers that
    // drag are left alone.
    for (const Touch& touch : std::vector(InputState::Current().touches))
        if (auto finger = std::ranges::find(fingers, touch.finger, &Finger::number);
            finger != fingers.end() && !finger->dragged && (finger->isOnWorld || which == Presses::All))
        {
            finger->refusing = nullptr;
            // Taken out before the call, so HandleRelease finds nothing pressed later: it neither
            // releases a second time nor clicks.
            const Ref<SceneObject> pressed = std::exchange(finger->pressed, {});
            CallListeners(pressed.Get(), [&](auto& listener) { listener.OnRelease(touch); });
        }
}

std::vector<Touch> PointerState::FingersOnWorld() const
{
    auto holdsSign = [](const Finger& finger) { return finger.isOnWorld && (finger.pressed || finger.refusing); };
    const bool mayStillTap = std::ranges::any_of(fingers, holdsSign);
    // A lone finger on a sign may still become a tap, so the world mustn't follow it yet.
    // HandleMove ends this by cancelling the press once the finger has moved too far.
    if (mayStillTap && std::ranges::count(fingers, true, &Finger::isOnWorld) == 1)
        return {};
    std::vector<Touch> found;
    for (Touch touch : InputState::Current().touches)
    {
        const auto finger = std::ranges::find(fingers, touch.finger, &Finger::number);
        if (finger == fingers.end() || !finger->isOnWorld)
            continue;
        if (mayStillTap) // it rests
        {
            // Puts the finger back to where it was when the last one came down: at x = 310 after
            // moving 10, it is reported at 300.
            touch.position -= finger->moved;
            touch.delta = glm::vec2(0);
        }
        found.push_back(touch);
    }
    return found;
}

static bool IsNear(glm::vec2 a, glm::vec2 b)
{
    // The setting is in points. Scaled to pixels, it is the same distance to a hand on any screen
    // density.
    const float far = SettingsAssets::Get<UiSettings>()->dragDistance * Screen::PixelsPerPoint();
    return glm::distance(a, b) <= far;
}

bool PointerState::Finger::HasMoved() const
{
    // The sum of the steps with their direction, so trembling to and fro cancels out.
    return !IsNear(moved, glm::vec2(0));
}

bool PointerState::IsOverUi(int finger) const
{
    return std::ranges::any_of(fingers,
                               [&](const Finger& f) { return f.number == finger && (f.hit || f.isSecondPress); });
}

// Two fingers zoom from wherever they came down, as soon as both have moved and drag nothing else.
void PointerState::JoinHands()
{
    // A finger on a panel joins in only after it has moved farther than a tap trembles. With one
    // on the world and one such finger the count is 2, and both are then on the world for good.
    auto mayZoom = [](const Finger& finger) { return !finger.dragged && (finger.isOnWorld || finger.HasMoved()); };
    if (std::ranges::count_if(fingers, mayZoom) > 1)
        for (Finger& finger : fingers)
            finger.isOnWorld |= mayZoom(finger);
}

void PointerState::HandleMove(Finger& finger, const Touch& touch)
{
    // Tried again with every move until somebody takes the drag, since the direction from the
    // start may turn to one that a listener accepts.
    if (!finger.dragged && !IsNear(touch.position, touch.start))
    {
        const glm::vec2 direction = touch.position - touch.start;
        // The search starts at what was hit, not at what was pressed, so a scroll view can take
        // over a finger that came down on a button inside it.
        SceneObject* taker = FindListenerAbove(finger.hit.Get(), [&](auto& listener)
                                               { return listener.CanBePressed() && listener.CanDrag(direction); });
        if (taker && CanvasGroup::AllowsInteraction(*taker))
        {
            finger.dragged = taker;
            // A control that loses its finger to another is released now and gets no click. One
            // that takes the drag itself stays pressed until the finger goes.
            if (Ref<SceneObject> left = finger.pressed; left && left.Get() != taker)
            {
                finger.pressed = nullptr;
                CallListeners(left.Get(), [&](auto& listener) { listener.OnRelease(touch); });
            }
            CallListeners(taker, [&](auto& listener) { listener.OnDragStart(touch); });
        }
    }
    finger.moved += touch.delta;
    // Needs the movement just added, and the drag just decided, as a finger that drags doesn't
    // zoom. It may put this finger on the world, which the next condition asks for.
    JoinHands();
    if (finger.isOnWorld && finger.HasMoved())
        CancelPresses(Presses::OnWorld);
    if (touch.delta != glm::vec2(0))
        CallListeners(Ref<SceneObject>(finger.dragged).Get(), [&](auto& listener) { listener.OnDrag(touch); });
}

void PointerState::HandleRelease(const Touch& touch)
{
    auto found = std::ranges::find(fingers, touch.finger, &Finger::number);
    const Finger finger = *found;
    // Out of the list before its listeners are called, so a LetGo or CancelPresses from within
    // them doesn't release it twice.
    fingers.erase(found);
    CallListeners(finger.dragged.Get(), [&](auto& listener) { listener.OnDragEnd(touch); });
    CallListeners(finger.pressed.Get(), [&](auto& listener) { listener.OnRelease(touch); });
    const bool isClick = IsNear(touch.position, touch.start);
    // A tap is remembered even when nothing could be pressed, with the control it was meant for.
    // This comes before the refusal and the click, which may open or change things.
    if (isClick && !finger.dragged && !finger.isSecondPress)
        lastClick.Remember(touch, finger.met, finger.pressed || finger.refusing, finger.isOnWorld);
    if (isClick && !finger.dragged && finger.refusing)
        Pointer::Refuse(*finger.refusing);
    if (!finger.pressed || finger.dragged)
        return;
    // It may have trembled off the edge of what it pressed, or slid somewhere else.
    std::vector<Pointer::Hit> hits = Pointer::Raycast(touch.position);
    bool isStillOn = !hits.empty() && hits.front().object->IsDescendantOf(*finger.pressed);
    // Either the finger goes while over the control, however far it slid there, or it has hardly
    // moved. Whether the control can be pressed is asked again, as it may have been switched off
    // since the press.
    if ((isStillOn || isClick) && CanBePressed(finger.pressed.Get()))
        CallListeners(finger.pressed.Get(), [&](auto& listener) { listener.OnClick(touch); });
}

// Offers the turn to the foremost hit and then to each object above it until one takes it. What
// nobody takes goes to the world, even over a panel; several turns in a frame add up, at the
// position of the last.
void PointerState::HandleWheel(glm::vec2 position, float steps)
{
    std::vector<Pointer::Hit> hits = Pointer::Raycast(position);
    for (SceneObject* above = hits.empty() ? nullptr : hits.front().object.Get(); above; above = above->Parent())
        if (CanvasGroup::AllowsInteraction(*above) &&
            AnyListener(above, [&](auto& listener) { return listener.OnWheel(steps); }))
            return;
    wheelOnWorld = {position, wheelOnWorld.steps + steps};
}

void PointerState::Write(const InputState::Event& event)
{
    // Without a writer the text is heard by nobody, but the composition is still kept up to date.
    const Ref<SceneObject> writer = Pointer::WantsText() ? selected : nullptr;
    hasAskedToWrite |= !event.text.empty();
    const bool isFinished = event.kind == InputState::Event::Kind::Text;
    if (isFinished && composition.Finish(event.text))
        CallListeners(writer.Get(), [&](auto& listener) { listener.OnText(event.text); });
    else if (!isFinished && composition.Change(event.text))
        CallListeners(writer.Get(), [&](auto& listener) { listener.OnCompose(event.text); });
}

void PointerState::LeaveComposition()
{
    // Also tells a field that no longer runs, because it has to close what was begun in it.
    if (composition.Leave())
        CallListeners(
            selected.Get(), [](auto& listener) { listener.OnComposed(); }, true);
}

// Shift, Ctrl and their like, on either side: he may write on with them.
static bool IsModifier(std::string_view key)
{
    return key.starts_with("Left ") || key.starts_with("Right ");
}

void PointerState::HandleKeyboard(const InputState::Event& event)
{
    if (event.kind != InputState::Event::Kind::KeyDown)
        return Write(event);
    // Any other key ends the composition before it acts, so that OnKey meets text which is
    // settled.
    if (!IsModifier(event.text))
        LeaveComposition();
    Ref<SceneObject> writer = Pointer::WantsText() ? selected : nullptr;
    bool isBack = event.text == "Escape" || event.text == "AC Back";
    // Escape first leaves a field that the player tapped or wrote in, and only the next press goes
    // back. Where the form had selected the field, the first press already goes back.
    if (isBack && !hasAskedToWrite)
        writer = nullptr;
    if (isBack && writer)
        Select(nullptr);
    else if (AnyListener(writer.Get(), [&](auto& listener) { return listener.OnKey(event.text, event.held); }) ||
             event.repeat)
        return;
    else if (isBack)
        InputState::Current().backRequested.ForEach([](const auto& listener) { RunGuarded("the way back", listener); });
    else if (Form* form = Form::Uppermost())
        form->OnKey(event.text, event.held);
}

void PointerState::Select(SceneObject* object)
{
    if (selected == object)
        return;
    // Before selected changes, as OnComposed goes to whatever is selected at that moment.
    LeaveComposition();
    hasAskedToWrite = false;
    // Changed before either listener is called, so both see the new selection. The old one is told
    // even if it is hidden by now.
    Ref<SceneObject> before = std::exchange(selected, Ref<SceneObject>(object));
    CallListeners(
        before.Get(), [](auto& listener) { listener.OnSelected(false); }, true);
    CallListeners(object, [](auto& listener) { listener.OnSelected(true); });
}

// A control that is smaller than a fingertip, as most are in a window that is higher than wide, is also pressed by a
// finger that comes down beside it, where nothing else can be pressed.
struct NearMiss
{
    SceneObject* control = nullptr;
    float distance = std::numeric_limits<float>::max(); // pixels

    void Consider(const DisplayList& content, const DisplayList::Item& shown, glm::vec2 pixel, glm::vec2 point)
    {
        const float fingertip = 44 * Screen::PixelsPerPoint();
        // How far a finger may miss on each side. At 2 pixels per point a fingertip is 88: a
        // control of 40 x 100 gives (24, -6), so 24 pixels beside it and none above or below.
        const glm::vec2 reach = (fingertip - shown.rect->ScreenArea().Size()) * 0.5f;
        const glm::vec2 edge = glm::clamp(point, shown.area.low, shown.area.high);
        const std::optional<glm::vec2> seen = shown.rect->LocalToScreen(edge);
        // A point that can't be seen counts as a whole fingertip away, which is more than any
        // reach.
        const glm::vec2 missed = seen ? glm::abs(pixel - *seen) : glm::vec2(fingertip);
        if (missed.x > std::max(reach.x, 0.0f) || missed.y > std::max(reach.y, 0.0f) ||
            glm::length(missed) >= distance || content.IsClippedAt(shown, edge))
            return;
        // What is shown may be just the label of a button, so the control is looked for upwards
        // from it.
        SceneObject* listener = FindListenerAbove(&shown.rect->GetObject(), [](auto&) { return true; });
        if (listener && listener->Find<Control>() && CanBePressed(listener))
            *this = {listener, glm::length(missed)};
    }
};

static bool CanOnlyScroll(const std::vector<Pointer::Hit>& hits)
{
    const SceneObject* pressed = Pointer::ListenerOf(hits);
    // A scroll view fills the space between its controls; if it counted as pressed, a near miss
    // inside it would never help.
    return !pressed || pressed->Find<ScrollView>();
}

namespace Pointer
{
bool Hit::IsOnWorld() const
{
    return canvas->sortingLayer == "World";
}

static Hit HitOn(SceneObject& object)
{
    return {Ref<SceneObject>(&object), object.FindInParents<Canvas>()};
}

std::vector<Hit> Raycast(glm::vec2 pixel)
{
    std::vector<Hit> hits;
    NearMiss nearMiss;
    const Graphic* nearest = nullptr;
    std::vector<Canvas*> canvases = Canvas::All();
    DisplayList content;
    // Both loops run backwards, which puts the nearest graphic first in the list.
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas)
    {
        std::optional<Ray> ray = (*canvas)->takesTaps ? (*canvas)->ScreenToRay(pixel) : std::nullopt;
        if (!ray)
            continue;
        content.Collect(**canvas);
        for (auto shown = content.Graphics().rbegin(); shown != content.Graphics().rend(); ++shown)
        {
            if (!shown->blocksTaps || !shown->graphic->takesTaps)
                continue;
            std::optional<glm::vec2> point = shown->rect->Raycast(*ray);
            if (point && shown->area.Contains(*point) && !content.IsClippedAt(*shown, *point))
            {
                nearest = hits.empty() ? shown->graphic : nearest;
                hits.push_back(HitOn(shown->rect->GetObject()));
            }
            else if (point && hits.empty())
                nearMiss.Consider(content, *shown, pixel, *point);
        }
    }
    // Has to come before the near miss is inserted, or the control that it puts in front would be
    // the one erased.
    if (nearest && nearest->LetsThrough(hits.size() > 1 ? hits[1].object.Get() : nullptr, pixel))
        hits.erase(hits.begin());
    if (nearMiss.control && CanOnlyScroll(hits))
        hits.insert(hits.begin(), HitOn(*nearMiss.control));
    return hits;
}

SceneObject* ListenerOf(const std::vector<Hit>& hits)
{
    // Only the foremost hit and what is above it count, so a graphic without a listener shields
    // the controls behind it.
    return hits.empty() ? nullptr : FindListenerAbove(hits.front().object.Get(), [](auto&) { return true; });
}

bool IsOverUi(int finger)
{
    return PointerState::Current().IsOverUi(finger);
}

bool IsTooSoon(glm::vec2 pixel, const SceneObject& control)
{
    return PointerState::Current().lastClick.Takes(pixel, &control);
}

std::vector<Touch> FingersOnWorld()
{
    return PointerState::Current().FingersOnWorld();
}
WheelTurn WheelOnWorld()
{
    return PointerState::Current().wheelOnWorld;
}

SceneObject* Selected()
{
    return PointerState::Current().selected.Get();
}
void Select(SceneObject* object)
{
    PointerState::Current().Select(object);
}
bool WantsText()
{
    return AnyListener(Selected(), [](auto& listener) { return listener.AcceptsText(); });
}

Signal<SceneObject&>& Refused()
{
    return InputState::Current().refused;
}
void Refuse(SceneObject& control)
{
    Refused().ForEach([&](const auto& listener) { RunGuarded("a refusal", [&] { listener(control); }); });
}
void CancelPresses()
{
    PointerState::Current().CancelPresses();
}

void Tap(glm::vec2 pixel)
{
    Input::TouchDown(Input::mouse, pixel);
    Input::TouchUp(Input::mouse);
}
void Tap(const SceneObject& object)
{
    if (const Rect* rect = Rect::Of(object))
        Tap(rect->ScreenArea().Middle());
}
void Click(SceneObject& object)
{
    // A click may remove the object, while CallListeners goes on through its components.
    const Ref<SceneObject> keepAlive(&object);
    // The listeners get an empty Touch and mustn't rely on its position. Whether the control can
    // be pressed isn't asked.
    CallListeners(&object, [](auto& listener) { listener.OnClick({}); });
}
} // namespace Pointer
