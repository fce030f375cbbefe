#pragma once

#include "engine/scene/component.h"

// Lets buttons and animations play a sound by its name.
class BasicAudioPlay : public Component
{
public:
    static void Describe(Class<BasicAudioPlay>& c);

    void PlayAudio(std::string audioToPlay);
};
