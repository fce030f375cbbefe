#pragma once

#include "engine/core/date_time.h"
#include "engine/core/object.h"
#include "engine/loop/time.h"
#include "engine/ui/input.h"

#include <map>
#include <set>

class SceneObject;

// Turns the queued events into one state a frame.
class InputState : public Object
{
public:
    static InputState& Current();

    void Run();
    void Clear();                     // nothing is down any more, and nothing was pressed
    void MoveFingersUp(float pixels); // which drags nothing: the lower edge of the window has moved

    struct Event
    {
        enum class Kind
        {
            Down,
            Move,
            Up,
            Wheel,
            KeyDown,
            KeyUp,
            Text,
            Composition
        };
        Kind kind;
        int finger = 0;
        glm::vec2 position{0};
        float steps = 0;
        std::string text;
        bool repeat = false;
        Modifiers held{}; // once it is applied
    };
    std::vector<Event> queue;

    std::vector<Touch> touches;
    Input::PrimaryPointer primary;
    glm::vec3 acceleration{0, -1, 0};
    std::set<std::string, std::less<>> keysDown;
    std::map<std::string, Modifiers, std::less<>> keysPressed;
    std::vector<Event> events; // keys, texts and the wheel, for the widgets of this frame
    Signal<> backRequested;
    Signal<SceneObject&> refused; // a tap

    int touchCount = 0;
    Signal<> cameBack;
    double wheelTurnedAt = -1;
    bool IsUntouchedFor(double seconds) const; // or left alone
    void LeaveAlone() { isLeftAlone = true; }

private:
    size_t CountDue();
    bool Apply(Event& event); // false: a finger does one thing a frame, this waits for the next
    bool LetRestingFingersGo();
    void NotePresence(); // he touches the game, or looks at it again
    void NoteRelease();
    Modifiers HeldModifiers() const;

    size_t usualPart = 0; // of the events, for a frame
    bool hadFocus = true; // in the last one
    double touchedAt = Time::Unscaled();
    std::int64_t touchedAtUtc = Time::DeviceUtc();
    bool isLeftAlone = false; // until the next touch, however soon that comes
};
