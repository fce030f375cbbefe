#pragma once

#include "engine/core/object.h"
#include "engine/ui/input.h"

#include <set>

// Turns what was told into one state a frame.
class InputState : public Object
{
public:
    static InputState& Current();

    void Run();

    struct Told
    {
        enum class Kind
        {
            Down,
            Move,
            Up,
            Wheel,
            KeyDown,
            KeyUp,
            Text
        };
        Kind kind;
        int finger = 0;
        glm::vec2 position{0};
        float steps = 0;
        std::string text;
        bool repeat = false;
    };
    std::vector<Told> told;

    std::vector<Touch> touches;
    Input::PrimaryPointer primary;
    std::set<std::string, std::less<>> keysDown;
    std::set<std::string, std::less<>> keysPressed;
    std::vector<Told> typed; // keys, texts and the wheel, for the widgets of this frame
    Signal<> backAsked;

    void Pinch(glm::vec2 middle, float steps);

private:
    bool Take(const Told& event); // false: a finger does one thing a frame, this waits for the next
    void MovePinch();

    glm::vec2 pinchMiddle{0};
    float pinchReach = 0; // from the middle to each finger; 0 when there is none
    float pinchLeft = 0;  // that it still has to grow
};
