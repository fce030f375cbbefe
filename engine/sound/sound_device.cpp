/*
 * Plays clips on the channels of SDL_mixer. Open yields a device or, when there is no audio, null.
 * Start finds a free channel and returns its number, which SetVolume and Stop take; the channel
 * stays taken until Stop, even if its sound has ended. The mixer reads straight from the clip's
 * memory unless speed or start time call for a changed copy, so the clip has to outlive the
 * playing.
 */
#include "engine/sound/sound_device.h"

#include "engine/core/log.h"
#include "engine/device/app_focus.h"
#include "engine/sound/sound_clip.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <algorithm>
#include <cmath>
#include <fcntl.h>
#include <unistd.h>

static constexpr int maxChannels = 48;
static constexpr int stopFade = 40; // milliseconds; a wave that is cut off clicks
static SoundDevice* current = nullptr;

struct SoundDevice::Channel
{
    bool taken = false;
    Mix_Chunk chunk{};
    std::vector<SoundClip::Frame> changed; // the clip, when it plays from elsewhere or at another speed
};

// The drivers of a machine without a sound card tell the terminal at length what they miss.
class StderrSilencer
{
public:
    // Keeps a second descriptor of the real stderr, from which the destructor restores it.
    StderrSilencer() : terminal(dup(STDERR_FILENO))
    {
        const int nowhere = open("/dev/null", O_WRONLY);
        dup2(nowhere, STDERR_FILENO);
        close(nowhere);
    }
    ~StderrSilencer()
    {
        dup2(terminal, STDERR_FILENO);
        close(terminal);
    }

private:
    int terminal;
};

std::unique_ptr<SoundDevice> SoundDevice::Open()
{
    int failed = SDL_InitSubSystem(SDL_INIT_AUDIO);
    if (!failed)
    {
        StderrSilencer quiet;
        failed = Mix_OpenAudioDevice(SoundClip::rate, AUDIO_S16SYS, 2, 1024, nullptr, 0);
        if (failed)
            SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    if (!failed)
        return std::unique_ptr<SoundDevice>(new SoundDevice);
    Log::Info(std::string("The game is silent: ") + SDL_GetError());
    return nullptr;
}

// Sized by what the mixer granted, so that an index here is also its channel number.
SoundDevice::SoundDevice() : channels(Mix_AllocateChannels(maxChannels))
{
    current = this;
    AppFocus::Changed().Add(this, &SoundDevice::OnFocus);
}

SoundDevice::~SoundDevice()
{
    AppFocus::Changed().Remove(this, &SoundDevice::OnFocus);
    current = nullptr;
    // Closed before the member channels goes, since the mixer reads from their buffers until then.
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

SoundDevice* SoundDevice::Current()
{
    return current;
}

void SoundDevice::OnFocus(bool hasFocus)
{
    if (hasFocus)
        Mix_Resume(-1);
    else
        Mix_Pause(-1);
}

static std::vector<SoundClip::Frame> AtSpeed(std::span<const SoundClip::Frame> frames, double speed)
{
    std::vector<SoundClip::Frame> changed(size_t(double(frames.size()) / speed));
    for (size_t i = 0; i < changed.size(); ++i)
    {
        // At speed 1.5, frame 3 lies at 4.5, halfway between frames 4 and 5. At speed 2, 1000
        // frames become 500.
        const double place = double(i) * speed;
        const size_t before = std::min(size_t(place), frames.size() - 1),
                     after = std::min(before + 1, frames.size() - 1);
        for (size_t side : {0, 1})
            changed[i][side] =
                std::int16_t(std::lerp(frames[before][side], frames[after][side], place - double(before)));
    }
    return changed;
}

int SoundDevice::Start(const SoundClip& clip, double startTime, bool loop, float left, float right, float speed)
{
    // Both are asked: a stopped channel is no longer taken but still fades out, and its buffer
    // must not change until then.
    auto isFree = [this](const Channel& c) { return !c.taken && !Mix_Playing(int(&c - channels.data())); };
    auto free = std::find_if(channels.begin(), channels.end(), isFree);
    // Without this check for an empty clip, size() - 1 below would wrap.
    if (free == channels.end() || clip.Frames().empty())
        return -1;

    std::span<const SoundClip::Frame> frames = clip.Frames();
    if (speed != 1)
        frames = free->changed = AtSpeed(frames, speed);
    // Counted in frames after the change of speed, and held so that at least one is left to play.
    const size_t skipped = std::min(size_t(std::max(startTime, 0.0) * SoundClip::rate), frames.size() - 1);
    if (skipped > 0)
    {
        // Frames 0 1 2 3 4 with 2 skipped become 2 3 4 0 1. A loop plays all five and so comes
        // round to the beginning; a single run plays the first three. A buffer of its own is
        // needed, as frames may point into changed.
        std::vector<SoundClip::Frame> shifted(frames.size());
        std::rotate_copy(frames.begin(), frames.begin() + skipped, frames.end(), shifted.begin());
        frames = free->changed = std::move(shifted);
    }
    const size_t length = frames.size() - (loop ? 0 : skipped);
    free->chunk.abuf = reinterpret_cast<Uint8*>(const_cast<SoundClip::Frame*>(frames.data())); // it only reads
    free->chunk.alen = Uint32(length * sizeof(SoundClip::Frame));
    free->chunk.volume = MIX_MAX_VOLUME;
    free->taken = true;

    const int channel = int(free - channels.begin());
    // Before it plays, so that it doesn't begin at the volume the channel had last.
    SetVolume(channel, left, right);
    Mix_PlayChannel(channel, &free->chunk, loop ? -1 : 0);
    return channel;
}

void SoundDevice::SetVolume(int channel, float left, float right)
{
    // The lower bound avoids dividing by zero. Left 0.5 and right 0.25 give volume 64 of 128 and
    // panning 255 and 127.
    const float louder = std::max({left, right, 0.001f});
    Mix_Volume(channel, int(louder * MIX_MAX_VOLUME + 0.5f));
    Mix_SetPanning(channel, Uint8(left / louder * 255), Uint8(right / louder * 255));
}

void SoundDevice::Stop(int channel)
{
    channels[channel].taken = false;
    // With -1 Mix_Volume only asks for the volume and sets nothing.
    if (Mix_Volume(channel, -1) > 0)
        Mix_FadeOutChannel(channel, stopFade);
    else // the mixer fades out nothing that is silent: a loop would keep its channel for ever
        Mix_HaltChannel(channel);
}
