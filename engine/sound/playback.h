#pragma once

#include "engine/scene/scene_object.h"
#include "engine/sound/sound_item.h"

class SoundClip;

// One time that an item plays. Whoever started it may look after it; nobody has to.
class Playback final : public Object
{
public:
    float volume = 1; // a factor on that of the item

    const SoundItem& Item() const { return *item; }
    bool IsPlaying() const { return !over && fadePerSecond == 0; } // what fades out no longer counts
    void Stop(float fade = 0);

private:
    friend class SoundPlayer;

    const SoundItem* item = nullptr;
    const SoundClip* clip = nullptr; // none: its file is missing
    double startTime = 0;
    double begins = 0;
    double ends = 0;
    Ref<SceneObject> place; // none: heard everywhere
    glm::vec3 position{0};  // where it was last
    float level = 1;
    float fadePerSecond = 0;
    int channel = -1; // of the device
    bool begun = false;
    bool over = false;
};
