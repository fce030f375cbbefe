#include "tools/sounds/instruments.h"
#include "tools/sounds/recipes.h"

#include <cmath>
#include <sstream>

// A small band in a cellar: upright bass, electric piano, brushes and a muted horn. A bar has eight steps.
struct Score
{
    int beatsPerMinute;
    int bars;
    double swing;        // see Line
    const char* brushes; // one bar: "x" is a tap, "o" a soft one
    double hornVolume;
    double hornBrightness;
    const char* bass;
    const char* chords; // struck together; "/" waits for the middle of the bar
    const char* horn;

    double Bar() const { return 240.0 / beatsPerMinute; }
    double Seconds() const { return Bar() * bars; }
};

static Track Horns(const Score& score)
{
    // A little behind the beat.
    Track track(score.Seconds(), true);
    const auto horn = [&](double pitch, double seconds) { return Horn(pitch, seconds + 0.04, score.hornBrightness); };
    Play(track, {score.horn, score.Bar() / 8, score.swing}, horn, 0.03);
    track.Echo(1.8, 0.22);
    return track;
}

static Track Chords(const Score& score)
{
    Track track(score.Seconds(), true);
    std::istringstream notes(score.chords);
    double at = 0;
    int bar = 0, voice = 0;
    for (std::string note; notes >> note;)
    {
        if (note == "|")
            at = score.Bar() * ++bar;
        else if (note == "/")
            at += score.Bar() / 2;
        else
        {
            // Rolled a little, as by a hand.
            voice = (voice + 1) % 4;
            track.Add(Piano(Pitch(note), score.Bar() * 0.95), at + 0.014 * voice, 1, 0.1 + 0.15 * voice);
        }
    }
    return track;
}

static Track Brushes(const Score& score)
{
    // One hand stirs, the other taps.
    Track track(score.Seconds(), true);
    const double beat = score.Bar() / 4;
    const Curve stir = [=](double time) { return 0.6 + 0.4 * std::sin(turn * time / beat); };
    const auto wires = [](Wave wave) { return Band(std::move(wave), Always(2900), 1.1); };
    track.Add(EndlessNoise(score.Seconds(), wires) * stir, 0, 0.12, -0.3);
    for (int bar = 0; bar < score.bars; ++bar)
        for (int i = 0; i < 8; ++i)
        {
            const double at = score.Bar() * (bar + (i % 2 ? i - 1 + 2 * score.swing : i) / 8);
            if (score.brushes[i] == 'x')
                track.Add(Brush(0.13, 0.8) + Ring(0.08, 190, 0.02) * 0.25, at, 1, -0.2);
            else if (score.brushes[i] == 'o')
                track.Add(Brush(0.07, 1.1), at, 0.45, -0.4);
        }
    return track;
}

static Track Perform(const Score& score)
{
    Track track(score.Seconds(), true);
    track.Add(Horns(score), 0, score.hornVolume);
    track.Add(Chords(score), 0, 0.22);
    track.Add(Brushes(score), 0, 0.6);
    Play(track, {score.bass, score.Bar() / 8, score.swing}, Bass, 0, 0.32, -0.1);
    track.Echo(0.9, 0.08);
    return track;
}

// Late, slow, and in no need of an audience.
static const Score evening{
    .beatsPerMinute = 74,
    .bars = 16,
    .swing = 0.63,
    .brushes = "o.xoo.xo",
    .hornVolume = 0.15,
    .hornBrightness = 0.9,
    .bass = "C2 - - - G1 - - Bb1 | Ab1 - - - Eb2 - - - | D2 - - - Ab1 - - -  | G1 - - - D2 - B1 - | "
            "C2 - - - Eb2 - - E2 | F2 - - - C2 - - -   | Bb1 - - - F2 - - D2 | Eb2 - - - Bb1 - G1 - | "
            "Ab1 - - - Eb2 - - - | D2 - - - F2 - Ab2 - | G2 - - - D2 - B1 -  | C2 - - - G1 - C2 - | "
            "F1 - - - C2 - - -   | Ab1 - - - G1 - - -  | C2 - - - G1 - - -   | D2 - - - G1 - B1 -",
    .chords = "Eb3 G3 Bb3 D4 | Gb3 C4 F4             | F3 Ab3 C4     | F3 B3 Eb4 | "
              "Eb3 G3 Bb3 D4 | Eb3 Ab3 C4 G4         | D3 Ab3 C4 G4  | D3 G3 Bb3 F4 | "
              "C3 G3 Bb3 Eb4 | F3 Ab3 C4             | F3 Ab3 B3 Eb4 | Eb3 G3 Bb3 D4 | "
              "Eb3 Ab3 C4 G4 | Gb3 C4 F4 / F3 B3 Eb4 | Eb3 G3 A3 D4  | F3 Ab3 C4 / F3 Ab3 B3",
    .horn = ". . G4 Bb4 D5 - - C5   | Bb4 - - - C5 - - .   | . . F4 Ab4 C5 - - Bb4 | Ab4 - G4 - - - - . | "
            ". . G4 Bb4 D5 - F5 Eb5 | C5 - - - - . Ab4 C5  | D5 - C5 - Bb4 - G4 -  | F4 - G4 - - - - - | "
            ". . . . . . . .        | . . . . C5 - Ab4 F4  | G4 - - - Ab4 - B4 -   | D5 - - Eb5 C5 - - - | "
            ". . G4 Ab4 C5 - - Eb5  | D5 - C5 - B4 - Ab4 - | G4 - - - - - - .      | . . . . . . . .",
};

// The same people, out of breath.
static const Score fight{
    .beatsPerMinute = 138,
    .bars = 12,
    .swing = 0.6,
    .brushes = "x.xox.xo",
    .hornVolume = 0.2,
    .hornBrightness = 1.6,
    .bass = "C2 - Eb2 F2 - Gb2 F2 Eb2  | C2 - Eb2 F2 - Gb2 G2 - | C2 - Eb2 F2 - Gb2 F2 Eb2 | C2 - Bb1 C2 - Eb2 E2 - | "
            "F2 - Ab2 Bb2 - B2 Bb2 Ab2 | F2 - Ab2 Bb2 - B2 C3 - | C2 - Eb2 F2 - Gb2 F2 Eb2 | C2 - Bb1 C2 - G1 Ab1 - | "
            "Ab1 - Ab1 C2 - Eb2 C2 -   | G1 - G1 B1 - D2 F2 -   | C2 - Eb2 F2 - Gb2 F2 Eb2 | C2 - G1 - Ab1 - B1 -",
    .chords = "Eb3 G3 Bb3 | / Eb3 G3 Bb3 | Eb3 G3 Bb3 | / E3 Bb3 D4 | "
              "Ab3 C4 Eb4 | / Ab3 C4 Eb4 | Eb3 G3 Bb3 | / Eb3 G3 Bb3 | "
              "Gb3 C4 Eb4 | F3 B3 Eb4    | Eb3 G3 Bb3 | F3 Ab3 B3 / F3 B3 Eb4",
    .horn = ". . . . . . . .      | . . . G4 . Bb4 . C5 | - . . . . . . .  | . . . . . . . . | "
            ". . . Ab4 . C5 . Eb5 | - . D5 C5 - . . .   | . . . . . . . .  | . . . . . . . . | "
            "Gb5 - Eb5 - C5 - . . | F5 - D5 - B4 - . .  | C5 - . . . . . . | . . . . . . . .",
};

// When the smoke has cleared.
static const Score aftermath{
    .beatsPerMinute = 60,
    .bars = 8,
    .swing = 0.6,
    .brushes = "o...x...",
    .hornVolume = 0.14,
    .hornBrightness = 0.7,
    .bass = "C2 - - - - - - - | Ab1 - - - - - G1 - | F1 - - - - - - -  | G1 - - - - - B1 - | "
            "C2 - - - - - - - | Ab1 - - - - - - -  | D2 - - - G1 - - - | C2 - - - - - G1 -",
    .chords = "Eb3 G3 D4 | C3 G3 Eb4 | Eb3 Ab3 G4            | F3 B3 Eb4 | "
              "Eb3 G3 D4 | C3 G3 Eb4 | F3 Ab3 C4 / F3 B3 Eb4 | Eb3 G3 A3 D4",
    .horn = ". . . . . . . . | . . . . Eb5 - D5 C5 | G4 - - - - - - .  | . . . . . . . . | "
            ". . . . . . . . | . . C5 - Bb4 - G4 - | F4 - - - D4 - - - | Eb4 - - - - - - .",
};

// The curtain goes up: one chord without a beat, since the city's music begins while it still sounds.
static Track Title()
{
    Track track(6);
    track.Add(Bass(Pitch("C2"), 5), 0, 0.5);
    double at = 0;
    for (const char* note : {"Eb3", "G3", "Bb3", "D4", "G4"})
        track.Add(Piano(Pitch(note), 4.5), at += 0.09, 0.16, at - 0.2);
    track.Add(Horn(Pitch("C4"), 3, 0.8), 0.5, 0.2, 0.1);
    track.Add(Brush(1.6, 1.5), 0.1, 0.16, -0.3);
    track.Echo(2.2, 0.2);
    return track;
}

std::vector<Recipe> Music()
{
    return {
        {"music_evening", 0.40, [] { return Perform(evening); }},
        {"music_fight", 0.42, [] { return Perform(fight); }},
        {"music_aftermath", 0.34, [] { return Perform(aftermath); }},
        {"music_title", 0.45, Title},
    };
}
