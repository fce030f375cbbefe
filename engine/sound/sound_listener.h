#pragma once

#include "engine/scene/live_component.h"

// Placed sounds are heard from the position of its object, usually the camera. Of several, the one that was switched on
// last counts.
class SoundListener : public LiveComponent<SoundListener>
{
public:
    static void Describe(Class<SoundListener>& c);

    static SoundListener* Current();

    // How loud a sound from there is in the left and the right ear, 0 to 1.
    glm::vec2 Volumes(glm::vec3 position, float maxDistance) const;
};
