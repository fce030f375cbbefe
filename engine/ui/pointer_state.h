#pragma once

#include "engine/ui/input_state.h"
#include "engine/ui/pointer.h"

// Follows each finger from its press to its release.
class PointerState : public Object
{
public:
    static PointerState& Current();

    void Run();
    void Select(SceneObject* object);

    Ref<SceneObject> selected;

private:
    struct Finger
    {
        int number;
        Ref<SceneObject> on; // what it came down on
        Ref<SceneObject> pressed;
        Ref<SceneObject> dragged;
    };

    void Press(const Touch& touch);
    void Move(Finger& finger, const Touch& touch);
    void Release(const Touch& touch);
    void Turn(glm::vec2 position, float steps);
    void Write(const InputState::Told& event);

    std::vector<Finger> fingers;
};
