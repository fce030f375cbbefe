/*
 * Makes sounds from arithmetic and writes them as WAV files. Sources such as Tone and Noise return
 * a Wave, filters and operators take one by value and hand back the changed one, so calls can
 * nest, and a Track mixes the results into two channels. Echo answers only what the Track already
 * holds, so waves added afterwards stay without a room. Save measures the loudness, scales both
 * channels by one factor and leaves the Track as it was.
 */
#include "tools/sounds/wave.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <cstdint>
#include <cstring>
#include <fstream>
#include <random>
#include <stdexcept>
#include <utility>

Wave Tone(double seconds, const Curve& pitch, const std::vector<double>& partials)
{
    Wave wave(size_t(seconds * rate));
    double phase = 0;
    for (size_t i = 0; i < wave.size(); ++i)
    {
        // Adding up turns, instead of multiplying pitch by time, lets the pitch change without a
        // jump in the wave. A pitch of 441 adds a hundredth of a turn per sample.
        phase += turn * pitch(double(i) / rate) / rate;
        // sin(n x) follows from the two before it.
        const double twice = 2 * std::cos(phase);
        double before = 0, sine = std::sin(phase);
        for (double strength : partials)
        {
            wave[i] += float(strength * sine);
            before = std::exchange(sine, twice * sine - before);
        }
    }
    return wave;
}

Wave Ring(double seconds, double pitch, double halfLife)
{
    Wave wave(size_t(seconds * rate));
    // The length of step is the loss per sample: with a halfLife of 0.1, 4410 steps multiply to
    // 0.5. Its angle is the pitch.
    const std::complex<double> step = std::polar(std::pow(0.5, 1 / (halfLife * rate)), turn * pitch / rate);
    std::complex<double> swing = 1;
    for (float& sample : wave)
    {
        sample = float(swing.imag());
        swing *= step;
    }
    return wave;
}

Wave Noise(double seconds)
{
    // Starts from the library's fixed seed and runs on from call to call, so the same calls in the
    // same order give the same noise in the next run.
    static std::minstd_rand random;
    Wave wave(size_t(seconds * rate));
    for (float& sample : wave)
        sample = float(random()) / float(std::minstd_rand::max()) * 2 - 1;
    return wave;
}

Wave EndlessNoise(double seconds, const std::function<Wave(Wave)>& filter)
{
    Wave wave = Noise(seconds);
    const size_t length = wave.size();
    wave.insert(wave.end(), wave.begin(), wave.begin() + length);
    wave = filter(std::move(wave));
    // The filter began this part from silence, so it is dropped. The filter has to keep the number
    // of samples, or the cut falls in the wrong place.
    wave.erase(wave.begin(), wave.begin() + length);
    return wave;
}

Wave operator*(Wave wave, double volume)
{
    for (float& sample : wave)
        sample *= float(volume);
    return wave;
}

Wave operator*(Wave wave, const Curve& volume)
{
    for (size_t i = 0; i < wave.size(); ++i)
        wave[i] *= float(volume(double(i) / rate));
    return wave;
}

Wave operator+(Wave a, const Wave& b)
{
    a.resize(std::max(a.size(), b.size()));
    for (size_t i = 0; i < b.size(); ++i)
        a[i] += b[i];
    return a;
}

// Follows the wave as fast as the pitch allows, twice over, and keeps either itself or what it misses.
static Wave Follow(Wave wave, double pitch, bool keepRest)
{
    // Stays below 1 for any pitch above 0, so level never overshoots. A pitch of 1000 gives about
    // 0.13.
    const float share = float(1 - std::exp(-turn * pitch / rate));
    for (int times = 0; times < 2; ++times)
    {
        float level = 0;
        for (float& sample : wave)
        {
            level += share * (sample - level);
            sample = keepRest ? sample - level : level;
        }
    }
    return wave;
}

Wave LowPass(Wave wave, double pitch)
{
    return Follow(std::move(wave), pitch, false);
}

Wave HighPass(Wave wave, double pitch)
{
    return Follow(std::move(wave), pitch, true);
}

Wave Band(Wave wave, const Curve& pitch, double width)
{
    // A state-variable filter: stays calm while its pitch moves.
    double low = 0, band = 0;
    for (size_t i = 0; i < wave.size(); ++i)
    {
        // The cap holds f to about 0.93, whatever the curve says. There, width has to stay under
        // about 1.7, or the values grow without end.
        const double f = 2 * std::sin(turn / 2 * std::min(pitch(double(i) / rate), rate / 6.5) / rate);
        low += f * band;
        // Uses the low of this very sample: with the one before, a narrow band would swell by
        // itself at high pitches.
        band += f * (wave[i] - low - width * band);
        wave[i] = float(band * width);
    }
    return wave;
}

Curve Swell(double seconds, double rise, double fall)
{
    return [=](double time)
    {
        const double up = rise > 0 ? std::clamp(time / rise, 0.0, 1.0) : 1;
        const double down = std::clamp((seconds - time) / fall, 0.0, 1.0);
        // The rise is half a cosine, flat at both ends. The fall is squared: halfway through it,
        // 0.25 is left.
        return (1 - std::cos(up * turn / 2)) / 2 * down * down;
    };
}

Curve Always(double value)
{
    return [value](double) { return value; };
}

// The size of right relies on left being declared first in the class.
Track::Track(double seconds, bool loop) : left(size_t(std::lround(seconds * rate))), right(left.size()), loop(loop) {}

void Track::Add(const Wave& wave, double at, double volume, double side)
{
    Add(wave, at, volume, Always(side));
}

void Track::Add(const Wave& wave, double at, double volume, const Curve& side)
{
    // Needs a Track that isn't empty and an at that isn't negative. In a loop of 2 seconds, 2.5
    // lands on sample 22050, half a second in.
    size_t place = size_t(std::lround(at * rate)) % left.size();
    float toLeft = 0, toRight = 0;
    for (size_t i = 0; i < wave.size(); ++i, ++place)
    {
        if (i % 64 == 0) // nothing moves faster than that
        {
            // Sides from -1 to 1 become angles from 0 to a quarter turn. The squares of cosine and
            // sine add up to 1, so a sound keeps its power as it moves; in the middle each ear
            // gets about 0.71.
            const double angle = (std::clamp(side(double(i) / rate), -1.0, 1.0) + 1) * turn / 8;
            toLeft = float(volume * std::cos(angle));
            toRight = float(volume * std::sin(angle));
        }
        if (place == left.size() && !loop)
            return;
        // A wave longer than the loop goes round again and lies over itself.
        place = place == left.size() ? 0 : place;
        left[place] += wave[i] * toLeft;
        right[place] += wave[i] * toRight;
    }
}

void Track::Add(const Track& other, double at, double volume)
{
    // The outermost sides keep each channel on its own ear at full volume.
    Add(other.left, at, volume, -1);
    Add(other.right, at, volume, 1);
}

// What went in comes out again a little later.
class Delay
{
public:
    explicit Delay(int length) : line(size_t(length)) {}
    // Hands out the oldest slot. The caller reads it first and then writes the new value through
    // the same reference, which comes back after as many calls as the line is long.
    float& Next() { return line[place = place + 1 == line.size() ? 0 : place + 1]; }

private:
    Wave line;
    size_t place = 0;
};

// As loud as a sound is on the average of the last moment.
class Power
{
public:
    float Follow(float power) { return level += (power - level) / (0.06f * rate); }

private:
    float level = 0;
};

// One ear of the room: eight walls that throw the sound back, each time a little darker, smeared by four more. In a
// loop the room is still full of its end when it begins: of that much it has heard before. Some notes fit between the
// walls and would ring out far above all others: none becomes louder than its reflections are when they are counted one
// by one.
static Wave Reflect(const Wave& wave, double seconds, int offset, size_t before)
{
    static constexpr int walls[] = {1557, 1617, 1491, 1422, 1277, 1356, 1188, 1116};
    static constexpr int smears[] = {225, 556, 441, 341};
    static constexpr float heardOfEach = 0.68f;
    const size_t length = wave.size() + before;
    // Puts the end of the wave in front of the whole: with 10 samples and a before of 4, the order
    // is 6 to 9, then 0 to 9. So before can't exceed the size of the wave.
    auto place = [&](size_t i) { return i < before ? i + wave.size() - before : i - before; };

    Wave sum(length), usual(length);
    for (int wall : walls)
    {
        Delay delay(wall + offset), power(wall + offset);
        // What is left after one trip, chosen so that all trips within the given seconds leave a
        // thousandth. For 1557 samples and 1 second that is about 0.78.
        const float kept = float(std::pow(0.001, double(wall + offset) / rate / seconds));
        float dark = 0;
        for (size_t i = 0; i < length; ++i)
        {
            const float in = wave[place(i)];
            float& back = delay.Next();
            dark += 0.55f * (back - dark);
            sum[i] += back * heardOfEach;
            back = in + dark * kept;
            float& counted = power.Next();
            usual[i] += counted * heardOfEach * heardOfEach;
            // Adds powers, not samples, so reflections that happen to swing together don't count
            // for more. That is why kept is squared here and heardOfEach above.
            counted = in * in + counted * kept * kept;
        }
    }
    for (int smear : smears)
    {
        Delay delay(smear + offset);
        for (float& sample : sum)
        {
            float& back = delay.Next();
            // An all-pass: it spreads each sound in time but leaves every pitch as strong as it
            // was, so the comparison with usual below still holds.
            const float out = back, in = sample + out / 2;
            sample = out - in / 2;
            back = in;
        }
    }
    Power heard, counted;
    for (size_t i = 0; i < length; ++i)
    {
        const float is = heard.Follow(sum[i] * sum[i]), may = counted.Follow(usual[i]);
        // Since may is never negative, is can't be 0 here. The root turns power into volume: four
        // times too much power halves the sample.
        if (is > may)
            sum[i] *= std::sqrt(may / is);
    }
    sum.erase(sum.begin(), sum.begin() + std::ptrdiff_t(before));
    return sum;
}

void Track::Echo(double seconds, double volume)
{
    // Twice the seconds lets the room fill up, but no more than one round of the loop is there to
    // be heard.
    const size_t before = loop ? std::min(left.size(), size_t(2 * seconds * rate)) : 0;
    const Wave fromLeft = Reflect(left, seconds, 0, before);
    const Wave fromRight = Reflect(right, seconds, 23, before);
    for (size_t i = 0; i < left.size(); ++i)
    {
        left[i] += float(volume) * (fromLeft[i] + 0.3f * fromRight[i]);
        right[i] += float(volume) * (fromRight[i] + 0.3f * fromLeft[i]);
    }
}

// In decibels, as an ear hears it: little of the depths, and the heights a little more. A loop is as loud as it is on
// the whole, anything else as its loudest moment.
double Track::Loudness() const
{
    const size_t moment = loop ? left.size() : std::min(left.size(), size_t(rate * 2 / 5));
    std::vector<double> power(left.size());
    for (const Wave& side : {left, right})
    {
        // The second part adds little below 1500 and lifts what is far above by about 3 decibels.
        const Wave heard = HighPass(side, 60) + HighPass(side, 1500) * 0.6;
        for (size_t i = 0; i < heard.size(); ++i)
            power[i] += double(heard[i]) * heard[i];
    }
    double sum = 0, loudest = 1e-12;
    for (size_t i = 0; i < power.size(); ++i)
    {
        // A sliding sum: each sample enters once and leaves a moment later, so no window is added
        // up anew.
        sum += power[i] - (i < moment ? 0 : power[i - moment]);
        loudest = std::max(loudest, sum);
    }
    return 10 * std::log10(loudest / double(moment));
}

void Track::Save(const std::string& file, double loudness) const
{
    float peak = 1e-9f;
    for (size_t i = 0; i < left.size(); ++i)
        peak = std::max({peak, std::abs(left[i]), std::abs(right[i])});
    // 6 decibels too quiet means a factor of about 2. The peak has the last word: no sample passes
    // 0.6 of the full range, so the 16 bits can't overflow, but a spiky sound may end up quieter
    // than asked.
    const double volume = std::min(std::pow(10, (loudness - Loudness()) / 20), 0.6 / peak);
    std::vector<std::int16_t> samples;
    for (size_t i = 0; i < left.size(); ++i)
        for (float sample : {left[i], right[i]})
            samples.push_back(std::int16_t(std::lround(sample * volume * 32767)));

    const std::uint32_t size = std::uint32_t(samples.size() * 2);
    struct
    {
        char riff[4] = {'R', 'I', 'F', 'F'};
        std::uint32_t rest;
        char kind[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
        std::uint32_t formatSize = 16;
        std::uint16_t plain = 1, channels = 2;
        std::uint32_t samplesPerSecond = rate, bytesPerSecond = rate * 4;
        std::uint16_t bytesPerFrame = 4, bits = 16;
        char data[4] = {'d', 'a', 't', 'a'};
        std::uint32_t size;
    } header{.rest = size + 36, .size = size};
    // The struct goes to the file byte for byte, so padding would spoil it. The 36 above is these
    // 44 bytes without the first 8, which rest doesn't count.
    static_assert(sizeof header == 44);

    std::ofstream out(file, std::ios::binary);
    out.write(reinterpret_cast<const char*>(&header), sizeof header);
    out.write(reinterpret_cast<const char*>(samples.data()), size);
    // A failed open or write stays noted in the stream, so one test at the end covers them all.
    if (!out.flush())
        throw std::runtime_error("could not write " + file);
}
