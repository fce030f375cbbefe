#pragma once

#include "engine/ui/composition.h"
#include "engine/ui/input_state.h"
#include "engine/ui/last_click.h"
#include "engine/ui/pointer.h"

// Follows each finger from its press to its release.
class PointerState : public Object
{
public:
    static PointerState& Current();

    void Run();
    void Select(SceneObject* object);
    void LetGo(); // all fingers, without a click
    enum class Presses
    {
        All,
        OnWorld
    };
    void CancelPresses(Presses which = Presses::All);

    Ref<SceneObject> selected;
    bool IsOverUi(int finger) const;
    std::vector<Touch> FingersOnWorld() const;
    Pointer::WheelTurn wheelOnWorld;
    LastClick lastClick;
    Composition composition;

private:
    struct Finger
    {
        int number;
        Ref<SceneObject> hit; // what it came down on
        Ref<SceneObject> met; // the control that a tap there would be for, whether it can be pressed yet or not
        Ref<SceneObject> pressed;
        Ref<SceneObject> dragged;
        Ref<SceneObject> refusing;  // a control that is switched off
        bool isSecondPress = false; // of a double click
        bool isOnWorld = false;
        glm::vec2 moved{0};    // since the last finger came down
        bool HasMoved() const; // farther than a tap trembles
    };

    void HandlePress(const Touch& touch);
    void HandleMove(Finger& finger, const Touch& touch);
    void JoinHands();
    void HandleRelease(const Touch& touch);
    void HandleWheel(glm::vec2 position, float steps);
    void HandleKeyboard(const InputState::Event& event);
    void Write(const InputState::Event& event);
    void LeaveComposition();

    std::vector<Finger> fingers;
    bool hasAskedToWrite = false; // he has tapped the selected field, or written there: else the form selected it
};
