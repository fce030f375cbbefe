#pragma once

#include <functional>
#include <numbers>
#include <string>
#include <vector>

// One voice: numbers around 0, 44100 a second.
using Wave = std::vector<float>;
inline constexpr int rate = 44100;
inline constexpr double turn = 2 * std::numbers::pi;

// Values that change while a wave lasts: asked with the seconds since its beginning.
using Curve = std::function<double(double)>;

// Sources.
Wave Tone(double seconds, const Curve& pitch, const std::vector<double>& partials = {1}); // strengths of 1, 2, 3…
Wave Ring(double seconds, double pitch, double halfLife);                   // what was struck, and dies away
Wave Noise(double seconds);                                                 // never the same twice
Wave EndlessNoise(double seconds, const std::function<Wave(Wave)>& filter); // its end leads into its beginning

// What they are made of.
Wave operator*(Wave wave, double volume);
Wave operator*(Wave wave, const Curve& volume);
Wave operator+(Wave a, const Wave& b);
Wave LowPass(Wave wave, double pitch);
Wave HighPass(Wave wave, double pitch);
Wave Band(Wave wave, const Curve& pitch, double width); // keeps what lies around the pitch; 1 is an octave or so

// Rises, stays and falls in time for the end of the wave.
Curve Swell(double seconds, double rise, double fall);
Curve Always(double value);

// Stereo sound that waves are mixed into. What sounds past the end of a loop is heard at its beginning.
class Track
{
public:
    explicit Track(double seconds, bool loop = false);

    void Add(const Wave& wave, double at = 0, double volume = 1, double side = 0); // side: -1 is left, 1 is right
    void Add(const Wave& wave, double at, double volume, const Curve& side);
    void Add(const Track& other, double at = 0, double volume = 1);
    void Echo(double seconds, double volume); // the room around it; the seconds until it is quiet

    // As a file. The loudness is in decibels: a button has -27, an event that the player has waited for -21.
    void Save(const std::string& file, double loudness) const;

private:
    double Loudness() const;

    Wave left;
    Wave right;
    bool loop;
};
