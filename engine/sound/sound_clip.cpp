#include "engine/sound/sound_clip.h"

#include "engine/core/log.h"
#include "engine/core/text.h"

#include <SDL.h>
#include <cstring>
#include <map>
#include <memory>

const SoundClip* SoundClip::Find(const std::string& name)
{
    static std::map<std::string, std::unique_ptr<SoundClip>> clips;
    auto [clip, isNew] = clips.try_emplace(name);
    if (isNew)
    {
        auto read = std::make_unique<SoundClip>();
        if (read->Read(CLIP_FOLDER "/" + name + ".wav"))
            clip->second = std::move(read);
    }
    return clip->second.get();
}

bool SoundClip::Read(const std::string& file)
{
    SDL_AudioSpec format{};
    Uint8* bytes = nullptr;
    Uint32 size = 0;
    if (!SDL_LoadWAV(file.c_str(), &format, &bytes, &size))
    {
        Log::Error(Format("{0}: {1}", file, SDL_GetError()));
        return false;
    }
    const bool fits = format.freq == rate && format.channels == 2 && format.format == AUDIO_S16SYS;
    if (fits)
    {
        frames.resize(size / sizeof(Frame));
        std::memcpy(frames.data(), bytes, frames.size() * sizeof(Frame));
    }
    else
        Log::Error(file + ": must be 16-bit stereo with 44100 samples a second");
    SDL_FreeWAV(bytes);
    return fits;
}
