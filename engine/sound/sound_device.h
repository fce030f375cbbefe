#pragma once

#include <memory>
#include <vector>

class SoundClip;

// Mixes clips and plays them on the machine's loudspeakers; pauses them while the window has no focus.
class SoundDevice
{
public:
    // None on a machine that has none.
    static std::unique_ptr<SoundDevice> Open();
    ~SoundDevice();
    SoundDevice(const SoundDevice&) = delete;
    SoundDevice& operator=(const SoundDevice&) = delete;

    static SoundDevice* Current();

    // Begins so many seconds into the clip; above speed 1 it is shorter and higher. Returns the channel that it has
    // until it is stopped; -1 when all are taken.
    int Start(const SoundClip& clip, double startTime, bool loop, float left, float right, float speed = 1);
    void SetVolume(int channel, float left, float right);
    void Stop(int channel);

private:
    struct Channel;
    SoundDevice();
    void OnFocus(bool isHere);

    std::vector<Channel> channels;
};
