#pragma once

#include "engine/sound/playback.h"

// A sound that belongs to an object and is silent without it.
//     "SoundSource": { "item": "AMB_City", "playOnStart": true }
class SoundSource : public Component
{
public:
    static void Describe(Class<SoundSource>& c);

    std::string item;
    float volume = 1; // may be changed while it plays
    bool playOnStart = false;
    float fade = 0.5f; // seconds that it takes to fall silent

    void Play();
    void Stop();

protected:
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    Ref<Playback> playback;
};
