#pragma once

#include "engine/sound/playback.h"

#include <string>
#include <string_view>
#include <vector>

// How a sound is played, where it differs from its item.
struct SoundOptions
{
    float volume = 1;      // a factor; what would be louder than the clip is as loud as the clip
    double delay = 0;      // seconds until it starts
    double startTime = 0;  // seconds of the clip that are left out
    std::string requester; // who asks, for the record
};

// The sounds of the game by name. They play on the frame loop's real time, so that everything behaves the same on a
// machine without loudspeakers. A name that nobody knows is harmless: playing it is a warning, once.
namespace Sound
{
// None when there is no such item. Equal sounds at one moment are one.
Ref<Playback> Play(std::string_view item, const SoundOptions& options = {});
// Goes with its place. Without a place it is right in front of the listener; without a listener there it is none.
Ref<Playback> PlayAt(std::string_view item, SceneObject* place, const SoundOptions& options = {});
void Stop(std::string_view item, float fade = 0);
bool IsPlaying(std::string_view item); // waiting for its delay counts, fading out doesn't

SoundItem* Find(std::string_view item); // to change its volume, for instance

void StopCategory(std::string_view category, float fade = 0);
int CountPlaying(std::string_view category);
float CategoryVolume(std::string_view category); // 1 until it is set
void SetCategoryVolume(std::string_view category, float volume);
// It fades out of hearing and plays on, and comes back once nobody wants that any more.
void Hush(std::string_view category, const Object& by, bool hushed);

// Collects what is asked for while it lives: for tests.
class Capture
{
public:
    Capture();
    ~Capture();
    Capture(const Capture&) = delete;
    Capture& operator=(const Capture&) = delete;

    const std::vector<std::string>& Requests() const { return requests; } // "Play Music_City, volume 3"
    const std::vector<std::string>& Played() const { return played; }     // only the names: "Music_City"
    void Clear();

private:
    friend void Record(std::string operation, std::string_view name, const std::string& arguments);
    std::vector<std::string> requests;
    std::vector<std::string> played;
    Capture* outer;
};
} // namespace Sound
