#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>

// What one file holds, as the device takes it: 44100 times a second a 16-bit number for the left and the right.
// Nothing of it is copied. The file is mapped: the system reads of it what is just played, and has the memory back
// whenever it is short of it. So a long piece begins as quickly as a click.
class SoundClip
{
public:
    static constexpr int rate = 44100;
    using Frame = std::array<std::int16_t, 2>;

    // None, with an error in the log, when there is no such file or it is of another kind. Opened once and kept.
    static const SoundClip* Find(const std::string& name);

    explicit SoundClip(const std::string& file); // throws what is wrong with it
    ~SoundClip();
    SoundClip(const SoundClip&) = delete;
    SoundClip& operator=(const SoundClip&) = delete;

    double Length() const { return double(frames.size()) / rate; }
    std::span<const Frame> Frames() const { return frames; }
    void Unload() const; // from memory: what is still to be played is read again

private:
    void* mapped = nullptr;
    size_t mappedSize = 0;
    std::span<const Frame> frames;
};
