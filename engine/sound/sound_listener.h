#pragma once

#include "engine/scene/scene_object.h"

// The ears of the player: placed sounds are heard from its object. The one that was switched on last listens.
class SoundListener : public Component
{
public:
    static void Describe(Class<SoundListener>& c);

    static SoundListener* Current();

    // How loud a sound from there is on the left and on the right, 0 to 1.
    glm::vec2 Hear(glm::vec3 position, float reach) const;

protected:
    void OnEnable() override;
    void OnDisable() override;
};
