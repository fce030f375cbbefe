/*
 * Maps WAV files into memory, checks the header and offers the frames behind it as a span into the
 * mapping. Find keeps the clips by name until the program ends, and turns what the constructor
 * throws into a log entry. The span is good only as long as its clip, whose destructor removes the
 * mapping.
 */
#include "engine/sound/sound_clip.h"

#include "engine/core/errors.h"
#include "engine/core/log.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <map>
#include <memory>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

// The beginning of a WAV file with nothing but sound in it.
struct WavHeader
{
    char riff[4];
    std::uint32_t rest;
    char wave[4];
    char format[4];
    std::uint32_t formatSize;
    std::uint16_t encoding, channels;
    std::uint32_t rate, bytesPerSecond;
    std::uint16_t bytesPerFrame, bits;
    char data[4];
    std::uint32_t size;
};
// The struct is laid right over the bytes of the file, so any padding would shift the fields.
static_assert(sizeof(WavHeader) == 44);

const SoundClip* SoundClip::Find(const std::string& name)
{
    static std::map<std::string, std::unique_ptr<SoundClip>> clips;
    auto [clip, isNew] = clips.try_emplace(name);
    // A file that failed leaves an empty entry behind: it is neither tried nor logged again.
    if (isNew)
    {
        try
        {
            clip->second = std::make_unique<SoundClip>(CLIP_FOLDER "/" + name + ".wav");
        }
        catch (const Error& error)
        {
            Log::Error(error.what());
        }
    }
    return clip->second.get();
}

SoundClip::SoundClip(const std::string& file)
{
    const int opened = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (opened < 0)
        throw Error(file + ": " + std::strerror(errno));
    struct stat info
    {
    };
    fstat(opened, &info);
    mappedSize = size_t(info.st_size);
    void* start =
        mappedSize > sizeof(WavHeader) ? mmap(nullptr, mappedSize, PROT_READ, MAP_PRIVATE, opened, 0) : nullptr;
    // The mapping stays valid without the descriptor.
    close(opened);
    if (!start || start == MAP_FAILED)
        throw Error(file + ": is no sound");
    mapped = start;

    const auto& header = *static_cast<const WavHeader*>(mapped);
    const auto says = [](const char* field, const char* text) { return std::memcmp(field, text, 4) == 0; };
    // The subtraction can't wrap, as only files longer than the header are mapped. A file cut
    // short is refused here, before anything reads past its end.
    const bool fits = says(header.riff, "RIFF") && says(header.wave, "WAVE") && says(header.data, "data") &&
                      header.encoding == 1 && header.channels == 2 && header.rate == rate && header.bits == 16 &&
                      header.size <= mappedSize - sizeof header;
    if (!fits)
    {
        // By hand, since no destructor runs for an object whose constructor throws.
        munmap(mapped, mappedSize);
        throw Error(file + ": must be a plain WAV file, 16-bit stereo with 44100 samples a second");
    }
    // Whole frames only: 10 bytes of sound give 2 frames of 4 bytes.
    frames = {reinterpret_cast<const Frame*>(&header + 1), header.size / sizeof(Frame)};
    // The beginning is there when it is needed, and so all of a short one.
    madvise(mapped, std::min<size_t>(mappedSize, 1 << 18), MADV_WILLNEED);
}

void SoundClip::Unload() const
{
    madvise(mapped, mappedSize, MADV_DONTNEED);
}

SoundClip::~SoundClip()
{
    munmap(mapped, mappedSize);
}
