#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// What one file holds, as the device takes it: 44100 times a second a 16-bit number for the left and the right.
class SoundClip
{
public:
    static constexpr int rate = 44100;
    using Frame = std::array<std::int16_t, 2>;

    // None, with an error in the log, when there is no such file or it is of another kind. Read once and kept.
    static const SoundClip* Find(const std::string& name);

    double Length() const { return double(frames.size()) / rate; }
    const std::vector<Frame>& Frames() const { return frames; }

private:
    bool Read(const std::string& file);
    std::vector<Frame> frames;
};
