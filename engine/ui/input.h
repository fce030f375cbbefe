#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/signal.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <string>
#include <string_view>
#include <vector>

ENUM(TouchPhase, Began, Moved, Stationary, Ended);

// Keys that change what other keys and fingers mean, on either side of the keyboard: which were down at that moment.
struct Modifiers
{
    bool shift = false;
    bool ctrl = false;
};

// A finger on the screen during one frame. Pixels, from the lower left corner.
struct Touch
{
    int finger = 0;
    TouchPhase phase = TouchPhase::Began;
    glm::vec2 position{0};
    glm::vec2 delta{0}; // since the last frame
    glm::vec2 start{0}; // where it came down,
    Modifiers held{};   // and with which keys
};

// What the player does. The left button of the mouse is a finger; when it comes down, all others let go.
namespace Input
{
// Of this frame, in the order in which they came down.
const std::vector<Touch>& Touches();

// The first finger.
struct PrimaryPointer
{
    bool pressed = false; // in this frame
    bool held = false;
    bool released = false; // in this frame
    glm::vec2 position{0}; // where it was last seen
};
const PrimaryPointer& Primary();

// A finger is down, or the wheel has only just been turned: what would come by itself waits.
bool IsTouched();

// What the device feels, in units of gravity. A desktop's device is its window, which somebody may shake.
glm::vec3 Acceleration();

// Keys have the names that are printed on them: "D", "Left Shift", "Return", "Escape".
bool WasKeyPressed(std::string_view key); // in this frame,
bool WasPressedWithShift(std::string_view key);

// The player wants to go back: Escape, or the device's button. A field that he writes into takes it.
Signal<>& BackRequested();

// How often the player has done something since the program started: pressed, let go, turned the wheel or written. Keys
// that only change others, such as Alt, are nothing.
int TouchCount();

bool IsUntouchedFor(double seconds); // he hasn't

// He hasn't for two minutes, though the game may stand still meanwhile. A start counts as a touch, and so does a look
// at the game after one at another window.
bool IsLeftAlone();
void LeaveAlone();    // he doesn't from now on, whatever he did last: he is elsewhere
Signal<>& CameBack(); // after that, or a pause in which he may have done something elsewhere

// Said by the program as it happens, or by a test; it counts from the next frame on. A finger that comes and goes
// within one frame is there for two.
void TouchDown(int finger, glm::vec2 position);
void TouchMove(int finger, glm::vec2 position);
void TouchUp(int finger);
void Wheel(glm::vec2 position, float steps); // away from the player is up
void KeyDown(std::string_view key, bool repeat = false);
void KeyUp(std::string_view key);
void Type(std::string_view text);
void Compose(std::string_view text); // an input method may still change it
void Accelerate(glm::vec3 acceleration);
void ReleaseAll(); // and what was pressed counts for nothing: the player looks at another window

inline constexpr int mouse = 0; // its finger
} // namespace Input
