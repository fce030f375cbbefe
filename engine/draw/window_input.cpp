/*
 * Turns what a window reports into calls on the game's input state and hands back the events that
 * are left over. Each round first renews the screen size, then feeds the window's own movement in
 * as acceleration, then brings text input into line with the selected field, and takes new events
 * last. A static function both carries out an event and tells whether it is used up, so it serves
 * as the filter of the list.
 */
#include "engine/draw/window_input.h"

#include "engine/device/app_focus.h"
#include "engine/loop/time.h"
#include "engine/ui/input_field.h"
#include "engine/ui/input_state.h"
#include "engine/ui/pointer_state.h"
#include "engine/ui/screen.h"

#include <utility>

using Kind = WindowEvent::Kind;

WindowInput::WindowInput(Window& window) : window(window)
{
    UpdateScreenSize();
    // Without this the first FeelMovement would take the way from 0 to the window's place for a
    // jerk.
    position = window.Position();
}

void WindowInput::UpdateScreenSize()
{
    Screen::SetSize(window.PixelSize(), window.PixelsPerPoint());
}

// Whoever shakes the window shakes the game.
void WindowInput::FeelMovement()
{
    // At 96 points an inch, gravity is about 37080 points per second squared. A window that goes
    // from rest to 618 points a second within 1/60 s thus feels 1 g.
    static constexpr float pointsPerMeter = 96 / 0.0254f, gravity = 9.81f * pointsPerMeter;
    const float passed = Time::PictureDelta();
    // Position and speed stay as they were, so the movement counts in the next frame in which time
    // passes.
    if (passed <= 0)
        return;
    const glm::vec2 newPosition = window.Position(), newSpeed = (newPosition - position) / passed;
    const glm::vec2 acceleration = (newSpeed - speed) / passed / gravity;
    // A window at rest gives (0, -1, 0). The sign of y turns because the desktop counts downwards.
    Input::Accelerate({acceleration.x, -acceleration.y - 1, 0});
    position = newPosition;
    speed = newSpeed;
}

// False when it is nothing that fingers, keys and the mouse do.
static bool HandleInput(const WindowEvent& event)
{
    // Fingers are numbered from just above the mouse, so finger 0 and the mouse stay apart.
    const int finger = event.finger + Input::mouse + 1;
    switch (event.kind)
    {
    case Kind::TouchDown:
        Input::TouchDown(finger, event.position);
        return true;
    case Kind::TouchMove:
        Input::TouchMove(finger, event.position);
        return true;
    case Kind::TouchUp:
        Input::TouchUp(finger);
        return true;
    case Kind::MouseDown:
        // Other buttons do nothing, yet count as handled and don't reach the caller.
        if (event.button == 0)
            Input::TouchDown(Input::mouse, event.position);
        return true;
    case Kind::MouseMove:
        Input::TouchMove(Input::mouse, event.position);
        return true;
    case Kind::MouseUp:
        if (event.button == 0)
            Input::TouchUp(Input::mouse);
        return true;
    case Kind::Wheel:
        Input::Wheel(event.position, event.wheel);
        return true;
    case Kind::KeyDown:
        Input::KeyDown(event.text, event.repeat);
        return true;
    case Kind::KeyUp:
        Input::KeyUp(event.text);
        return true;
    case Kind::Text:
        Input::Type(event.text);
        return true;
    case Kind::Composition:
        Input::Compose(event.text);
        return true;
    case Kind::FocusLost:
        Input::ReleaseAll();
        AppFocus::Set(false);
        return true;
    case Kind::FocusGained:
        AppFocus::Set(true);
        return true;
    default:
        return false;
    }
}

// An input method begins anew when the player has gone on, and shows its suggestions at the caret.
void WindowInput::FollowWriter()
{
    // Only switches off. If a field still wants text, the next step switches on again in the same
    // call, and that is the new beginning.
    if (PointerState::Current().composition.TakeLeft())
        window.SetTextInput(acceptsText = false);
    if (acceptsText != Pointer::WantsText())
        window.SetTextInput(acceptsText = !acceptsText);
    const auto* field = acceptsText ? Pointer::Selected()->Find<InputField>() : nullptr;
    if (!field || !field->caretBar)
        return;
    const Area bar = field->caretBar->GetRect().ScreenArea();
    if (std::exchange(caret, bar.low) != bar.low)
        window.PlaceTextInput(bar);
}

std::vector<WindowEvent> WindowInput::HandleEvents()
{
    const float height = Screen::Size().y;
    UpdateScreenSize();
    // Positions count from the lower edge: when the height goes from 720 to 800, fingers that are
    // down move by 80. Hence the old height is read before the update.
    InputState::Current().MoveFingersUp(Screen::Size().y - height);
    FeelMovement();
    FollowWriter();
    std::vector<WindowEvent> others = window.PollEvents();
    // The predicate acts on the game; erase_if applies it exactly once to each event.
    std::erase_if(others, HandleInput);
    return others;
}
