#pragma once

#include "engine/scene/scene_object.h"

#include <string>
#include <vector>

class SoundClip;

// A sound by its name. Content describes the items by category, in any file of content/sounds:
//     { "UI": { "UI_Out": { "clips": ["close"], "volume": 0.7 } } }
struct SoundItem
{
    static void Describe(Class<SoundItem>& c);

    std::string name;
    std::string category;
    std::vector<std::string> clips; // each time another one
    float volume = 1;               // what plays follows it
    bool loop = false;              // one with several clips goes on with another after each
    float rise = 0;                 // seconds until it is heard in full: what fades out meanwhile leads over to it
    float cooldown = 0.05f;         // seconds in which it plays only once, however often it is asked for
    float detune = 0;      // up to this share higher or lower, each time anew: 0.04; what plays a note has none
    float maxDistance = 0; // from the listener, where it falls silent; 0: equally loud everywhere
    std::string hushes;    // a category, for as long as it plays: a fanfare needs no music below it
};

// One time that an item plays. Whoever started it may look after it; nobody has to.
// The sound player (sound_player.cpp) plays them all.
class Playback final : public Object
{
public:
    float volume = 1; // a factor on that of the item

    const SoundItem& Item() const { return *item; }
    const SoundClip* Clip() const { return clip; }                 // that it plays now
    bool IsPlaying() const { return !over && fadePerSecond == 0; } // what fades out no longer counts
    void Stop(float fade = 0);

private:
    friend class SoundPlayer;

    const SoundItem* item = nullptr;
    const SoundClip* clip = nullptr; // none: its file is missing
    float speed = 1;                 // of the clip: above 1 it is higher
    double startTime = 0;
    double begins = 0;
    double ends = 0;
    Ref<SceneObject> place; // none: heard everywhere
    glm::vec3 position{0};  // where it was last
    float level = 1;        // falls to 0 while it fades out
    float fadePerSecond = 0;
    int channel = -1; // of the device
    bool begun = false;
    bool over = false;
};
