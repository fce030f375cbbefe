#pragma once

#include "engine/scene/component.h"

#include <glm/gtc/quaternion.hpp>
#include <vector>

// Shakes whatever refuses a tap for a moment: a lock, a grey button, a perk that is still charging. Several may shake.
class RefusalShake : public Component
{
public:
    static void Describe(Class<RefusalShake>& c);

protected:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    void Begin(SceneObject& control);

    struct Shaken
    {
        Ref<SceneObject> control;
        glm::quat straight;
        float clock = 0;
    };
    std::vector<Shaken> shaken;
};
