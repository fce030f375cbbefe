/*
 * Turns what the program reports at any moment into the touches, keys and events of one frame. The
 * functions in Input put events into a queue; Run takes this frame's share of them through Apply,
 * then works out the first finger and when the player was last there. What Apply refuses goes back
 * to the head of the queue for the next frame, so that a press and its release are seen in
 * separate frames. Since nothing is queued without the focus, ReleaseAll has to clear what was
 * held when it goes.
 */
#include "engine/ui/input.h"

#include "engine/device/app_focus.h"
#include "engine/loop/per_loop.h"
#include "engine/ui/input_state.h"
#include "engine/ui/pointer_state.h"

#include <algorithm>
#include <span>

using Event = InputState::Event;

InputState& InputState::Current()
{
    PointerState::Current(); // makes both
    return PerLoop<InputState, Phase::Input>();
}

// Keys such as Alt do nothing by themselves: he may want another window, or quit.
static bool DoesSomething(const Event& event)
{
    switch (event.kind)
    {
    case Event::Kind::Move:
    case Event::Kind::Up:
    case Event::Kind::KeyUp:
        return false;
    case Event::Kind::KeyDown:
        // The space matters: "Left Shift" is left out, but the arrow key "Left" counts.
        return !event.text.starts_with("Left ") && !event.text.starts_with("Right ");
    default:
        return true;
    }
}

void InputState::Run()
{
    keysPressed.clear();
    events.clear();
    // An ended touch stays in the list for one frame, so that others can see it end; it goes at
    // the start of the next. The rest are taken to be still until Apply hears of a move.
    std::erase_if(touches, [](const Touch& touch) { return touch.phase == TouchPhase::Ended; });
    for (Touch& touch : touches)
    {
        touch.phase = TouchPhase::Stationary;
        touch.delta = glm::vec2(0);
    }

    const size_t heard = CountDue();
    bool isTouched = false;
    std::vector<Event> waiting;
    for (Event& event : std::span(queue).first(heard))
    {
        isTouched |= DoesSomething(event);
        auto isSameFinger = [&](const Event& other) { return other.finger == event.finger; };
        bool isTouch = event.kind <= Event::Kind::Up;
        // Once an event of a finger waits, its later ones wait as well, or they would overtake it.
        // With Down, Up, Down in one share, the Up has to wait for the next frame, and so the
        // second Down does too.
        if ((isTouch && std::ranges::any_of(waiting, isSameFinger)) || !Apply(event))
            waiting.push_back(std::move(event));
    }
    queue.erase(queue.begin(), queue.begin() + std::ptrdiff_t(heard));
    // In front of those not heard yet, which came later.
    queue.insert(queue.begin(), std::make_move_iterator(waiting.begin()), std::make_move_iterator(waiting.end()));

    // When the first finger has gone, the next in the list takes its place: held, but not pressed,
    // since it began earlier. Without any, the position stays as it was.
    const Touch* first = touches.empty() ? nullptr : &touches.front();
    primary.pressed = first && first->phase == TouchPhase::Began;
    primary.released = first && first->phase == TouchPhase::Ended;
    primary.held = first && !primary.released;
    if (first)
        primary.position = first->position;
    const bool letsGo = std::ranges::find(touches, TouchPhase::Ended, &Touch::phase) != touches.end();
    touchCount += isTouched || letsGo; // what he held may have earned something until now
    // True in the one frame in which the focus comes back: exchange gives the old value and stores
    // the new one, which the right side then reads.
    const bool looksAgain = !std::exchange(hadFocus, AppFocus::HasFocus()) && hadFocus;
    if (isTouched || looksAgain)
        NotePresence();
    else if (letsGo)
        NoteRelease();
}

// How many events this frame hears. He did all that in the time since the last picture, so each frame until the next
// one has its part of it. Whoever lets go meanwhile moved as fast as before until then.
size_t InputState::CountDue()
{
    // Rounded up, so that the last frame leaves nothing over: 7 events with 2 frames to come are
    // heard as 3, 2 and 2.
    const size_t others = size_t(Time::FramesToCome()), part = (queue.size() + others) / (others + 1);
    const bool hasLetGo = !queue.empty() && queue.back().kind == Event::Kind::Up;
    if (!hasLetGo)
        usualPart = part;
    // After the finger has gone up the queue isn't refilled by its moves, and an even share would
    // slow down its end. The earlier share goes on instead, but no less than the even one and no
    // more than there is: with a usual part of 3, a part of 1 and 2 in the queue, it is 2.
    return std::clamp(usualPart, part, queue.size());
}

// Without the focus, or while the computer sleeps, no frames pass, but the device's clock goes on. One that follows the
// game tells nothing about the player.
bool InputState::IsUntouchedFor(double seconds) const
{
    const TimeSpan passed{Time::FollowsGame() ? 0 : Time::DeviceUtc() - touchedAtUtc};
    // The longer of the two times counts, and after LeaveAlone any number of seconds has passed.
    return isLeftAlone || std::max(Time::Unscaled() - touchedAt, passed.TotalSeconds()) > seconds;
}

void InputState::NotePresence()
{
    constexpr double longEnough = 10; // to do something elsewhere
    // Asked before the times below are renewed, which would make the answer false. The signal
    // comes last, so that its listeners find the player present.
    const bool mayHaveBeenAway = IsUntouchedFor(longEnough);
    touchedAt = Time::Unscaled();
    touchedAtUtc = Time::DeviceUtc();
    isLeftAlone = false;
    if (mayHaveBeenAway)
        cameBack();
}

// He was there as long as he held something down, but for the time that the computer slept.
void InputState::NoteRelease()
{
    const double held = Time::Unscaled() - std::exchange(touchedAt, Time::Unscaled());
    // Moves on by the time that the loop has seen, not to the present. After 5 seconds of holding
    // and an hour of sleep, the mark moves by 5 seconds, and the hour still counts as absence.
    touchedAtUtc += TimeSpan::FromSeconds(held).ticks;
}

Modifiers InputState::HeldModifiers() const
{
    return {.shift = keysDown.contains("Left Shift") || keysDown.contains("Right Shift"),
            .ctrl = keysDown.contains("Left Ctrl") || keysDown.contains("Right Ctrl")};
}

bool InputState::Apply(Event& event)
{
    // Taken when the event is heard, not when it was queued, so it fits the keys heard before it.
    // An event that waited gets it anew.
    event.held = HeldModifiers();
    auto touch = std::ranges::find(touches, event.finger, &Touch::finger);
    bool isThere = touch != touches.end();
    switch (event.kind)
    {
    case Event::Kind::Down:
        // If the finger's last touch has just ended, this one waits until that has left the list.
        // A second Down of a finger that is still there is dropped.
        if (isThere)
            return touch->phase != TouchPhase::Ended;
        if (event.finger == Input::mouse && !LetRestingFingersGo())
            return false;
        touches.push_back({event.finger, TouchPhase::Began, event.position, {0, 0}, event.position, event.held});
        return true;
    case Event::Kind::Move:
        // Several moves in a frame add up in delta. A finger that has just come down stays Began,
        // or nobody would see the press.
        if (isThere && touch->phase != TouchPhase::Ended && touch->position != event.position)
        {
            touch->delta += event.position - touch->position;
            touch->position = event.position;
            touch->phase = touch->phase == TouchPhase::Began ? TouchPhase::Began : TouchPhase::Moved;
        }
        return true;
    case Event::Kind::Up:
        // Waits a frame, so that Began is seen before Ended.
        if (isThere && touch->phase == TouchPhase::Began)
            return false;
        if (isThere)
            touch->phase = TouchPhase::Ended;
        return true;
    case Event::Kind::KeyDown:
        keysDown.insert(event.text);
        // A repeat isn't a new press, but it still goes to the events below, so holding a key can
        // go on deleting in a field.
        if (!event.repeat)
            keysPressed.insert_or_assign(event.text, event.held);
        break;
    case Event::Kind::KeyUp:
        keysDown.erase(event.text);
        return true;
    case Event::Kind::Wheel:
        wheelTurnedAt = Time::Unscaled();
        break;
    default:
        break;
    }
    events.push_back(event);
    return true;
}

// An X server never tells that a finger has gone which rested on the screen during a click. False while one taps.
bool InputState::LetRestingFingersGo()
{
    auto isTapping = [](const Touch& touch)
    { return touch.phase == TouchPhase::Began || touch.phase == TouchPhase::Ended; };
    if (std::ranges::any_of(touches, isTapping))
        return false;
    // The touches vanish without an Ended phase, so the pointer has to be told itself.
    PointerState::Current().LetGo();
    touches.clear();
    return true;
}

void InputState::Clear()
{
    queue.clear();
    events.clear();
    touches.clear();
    keysDown.clear();
    keysPressed.clear();
    // The touch count and the times of the player's last presence stay too.
    primary = {.position = primary.position};
}

void InputState::MoveFingersUp(float pixels)
{
    // The start moves along with the position and delta stays, so the shift doesn't look like a
    // drag.
    for (Touch& touch : touches)
        for (glm::vec2* place : {&touch.position, &touch.start})
            place->y += pixels;
    primary.position.y += pixels;
}

namespace Input
{
const std::vector<Touch>& Touches()
{
    return InputState::Current().touches;
}
const PrimaryPointer& Primary()
{
    return InputState::Current().primary;
}
bool IsTouched()
{
    constexpr double pause = 0.3; // between two notches
    // The wheel makes no touch, so its last turn has to be remembered by time.
    return !Touches().empty() || Time::Unscaled() - InputState::Current().wheelTurnedAt < pause;
}
glm::vec3 Acceleration()
{
    return InputState::Current().acceleration;
}
int TouchCount()
{
    return InputState::Current().touchCount;
}
bool IsUntouchedFor(double seconds)
{
    return InputState::Current().IsUntouchedFor(seconds);
}
bool IsLeftAlone()
{
    return IsUntouchedFor(120);
}

void LeaveAlone()
{
    InputState::Current().LeaveAlone();
}
Signal<>& CameBack()
{
    return InputState::Current().cameBack;
}
bool WasKeyPressed(std::string_view key)
{
    return InputState::Current().keysPressed.contains(key);
}
bool WasPressedWithShift(std::string_view key)
{
    const auto& pressed = InputState::Current().keysPressed;
    const auto found = pressed.find(key);
    return found != pressed.end() && found->second.shift;
}
Signal<>& BackRequested()
{
    return InputState::Current().backRequested;
}

// What happens while the player looks at another window isn't meant for this one.
static void Enqueue(Event event)
{
    // Releases are dropped as well: a key let go elsewhere would stay down here but for
    // ReleaseAll.
    if (AppFocus::HasFocus())
        InputState::Current().queue.push_back(std::move(event));
}

void TouchDown(int finger, glm::vec2 position)
{
    Enqueue({Event::Kind::Down, finger, position});
}
void TouchMove(int finger, glm::vec2 position)
{
    Enqueue({Event::Kind::Move, finger, position});
}
void TouchUp(int finger)
{
    Enqueue({Event::Kind::Up, finger});
}
void Wheel(glm::vec2 position, float steps)
{
    Enqueue({Event::Kind::Wheel, mouse, position, steps});
}
void KeyDown(std::string_view key, bool repeat)
{
    Enqueue({.kind = Event::Kind::KeyDown, .text = std::string(key), .repeat = repeat});
}
void KeyUp(std::string_view key)
{
    Enqueue({.kind = Event::Kind::KeyUp, .text = std::string(key)});
}
void Type(std::string_view text)
{
    Enqueue({.kind = Event::Kind::Text, .text = std::string(text)});
}
void Compose(std::string_view text)
{
    Enqueue({.kind = Event::Kind::Composition, .text = std::string(text)});
}

void Accelerate(glm::vec3 acceleration)
{
    // Goes past the queue, so it holds at once, with or without the focus.
    InputState::Current().acceleration = acceleration;
}

void ReleaseAll()
{
    PointerState::Current().LetGo();
    PointerState::Current().lastClick = {};
    InputState::Current().Clear();
}
} // namespace Input
