/*
 * Makes the instruments and things out of rings, tones and filtered noise, and turns written notes
 * into pitches and times. Play reads a line word by word, asks Pitch for the frequency and the
 * instrument for a wave of the note's length, and adds that to the track; Try does the same with
 * times given outright. An instrument may ignore the length, as Marimba does. Nothing is kept
 * between calls.
 */
#include "tools/sounds/instruments.h"

#include <cmath>
#include <sstream>
#include <stdexcept>

double Pitch(std::string_view note)
{
    // The place of a letter is its number of semitones above C, so the gaps matter. For Eb4, E is
    // at 4, less 1 for the flat and 9 for A: -6 semitones from 440, about 311.
    static constexpr std::string_view names = "C D EF G A B";
    const size_t tone = note.empty() ? std::string_view::npos : names.find(note[0]);
    if (tone == std::string_view::npos || note.size() < 2)
        throw std::invalid_argument("no note: " + std::string(note));
    const int raised = note[1] == '#' ? 1 : note[1] == 'b' ? -1 : 0;
    const int octave = note.back() - '0';
    return 440 * std::pow(2, (int(tone) + raised - 9) / 12.0 + octave - 4);
}

Wave Marimba(double pitch, double)
{
    const Wave knock = LowPass(Noise(0.012), 1800) * Swell(0.012, 0, 0.012);
    return Ring(0.5, pitch, 0.045) + Ring(0.3, pitch * 3.93, 0.012) * 0.25 + Ring(0.2, pitch * 9.6, 0.005) * 0.08 +
           knock * 0.6;
}

Wave Vibraphone(double pitch, double seconds)
{
    const Curve motor = [](double time) { return 1 - 0.18 * std::sin(time * turn * 4.3); };
    const Wave bar =
        Ring(seconds, pitch, 0.6) + Ring(seconds, pitch * 4, 0.12) * 0.16 + Ring(0.2, pitch * 10, 0.02) * 0.05;
    return bar * motor * Swell(seconds, 0.004, 0.15);
}

Wave Piano(double pitch, double seconds)
{
    const Wave tine = Ring(seconds, pitch * 2.0, 0.25) * 0.22 + Ring(seconds, pitch * 3.0, 0.15) * 0.07 +
                      Ring(0.3, pitch * 7.1, 0.03) * 0.04;
    return (Ring(seconds, pitch, 0.9) + tine) * Swell(seconds, 0.006, 0.2);
}

Wave Bass(double pitch, double seconds)
{
    // Small loudspeakers only have the upper partials: the ear adds the tone itself.
    static constexpr double strengths[] = {0.7, 1, -0.8, 0.55, 0.42, -0.3, -0.2, 0.14, 0.1};
    Wave string(size_t(seconds * rate));
    for (int partial = 1; partial <= 9; ++partial)
    {
        // Stiffness pulls the upper partials sharp: the ninth lies at about 9.146 times the pitch
        // instead of 9. They also fade sooner.
        const double stiff = 1 + 0.0002 * partial * partial;
        string = string + Ring(seconds, pitch * partial * stiff, 0.7 / (1 + 0.35 * partial)) * strengths[partial - 1];
    }
    const Wave finger = LowPass(Noise(0.03), 900) * Swell(0.03, 0.002, 0.028);
    return LowPass(string, 1800) * Swell(seconds, 0.008, 0.06) + finger * 0.5;
}

Wave Horn(double pitch, double seconds, double brightness)
{
    const Curve sung = [pitch](double time)
    {
        // None for the first 0.25 s, then it grows to 0.6 percent by 0.65 s, so short notes stay
        // nearly straight.
        const double vibrato = 0.006 * std::min(1.0, std::max(0.0, time - 0.25) * 2.5);
        const double scoop = -0.03 * std::exp(-time * 28); // reaches its note from below
        return pitch * (1 + scoop + vibrato * std::sin(time * turn * 5.1));
    };
    std::vector<double> soft, bright;
    for (int partial = 1; partial <= 12; ++partial)
    {
        soft.push_back(std::pow(partial, -2.2));
        bright.push_back(std::pow(partial, -1.1));
    }
    const Wave breath = Band(Noise(seconds), Always(pitch * 2), 0.5) * 0.05;
    // The bright partials are strongest at the attack: with brightness 1 their share falls from
    // 0.55 towards 0.25.
    const Curve lips = [=](double time) { return brightness * (0.25 + 0.3 * std::exp(-time * 6)); };
    const Wave tone = Tone(seconds, sung, soft) + Tone(seconds, sung, bright) * lips;
    return LowPass(tone + breath, 2600) * Swell(seconds, 0.05, 0.09);
}

Wave Brush(double seconds, double brightness)
{
    return Band(Noise(seconds), Always(2600 * brightness), 1.2) * Swell(seconds, 0.008, seconds * 0.95);
}

Wave Whoosh(double seconds, double from, double to, double width)
{
    const Curve pitch = [=](double time) { return from * std::pow(to / from, time / seconds); };
    return Band(Noise(seconds), pitch, width) * Swell(seconds, seconds * 0.45, seconds * 0.55);
}

Wave Paper(double seconds)
{
    const Curve crackle = [](double time) { return 0.5 + 0.5 * std::sin(time * 170 + 3 * std::sin(time * 61)); };
    return HighPass(Whoosh(seconds, 1500, 4200, 1.4), 700) * crackle;
}

Wave Coin(double pitch)
{
    return Ring(0.35, pitch, 0.05) + Ring(0.3, pitch * 1.47, 0.035) * 0.7 + Ring(0.2, pitch * 2.09, 0.02) * 0.4 +
           HighPass(Noise(0.004), 2000) * 0.2;
}

Wave Thud(double pitch, double seconds)
{
    // Starts at 1.8 times the pitch and is within 4 percent of it after 0.05 s, which makes a
    // knock of it rather than a hum.
    const Curve fall = [=](double time) { return pitch * (1 + 0.8 * std::exp(-time * 60)); };
    return Tone(seconds, fall) * Swell(seconds, 0.002, seconds) + LowPass(Noise(0.04), 900) * Swell(0.04, 0, 0.04);
}

void Play(Track& track, const Line& line, const Instrument& instrument, double at, double volume, double side)
{
    std::istringstream words(line.notes);
    std::string note;
    double began = 0;
    int steps = 0;
    // Only odd steps move: with step 0.1 and swing 0.66 the second word begins at 0.132 s, the
    // third still at 0.2.
    auto now = [&] { return line.step * (steps % 2 ? steps - 1 + 2 * line.swing : steps); };
    // A note's length is known only when the next word that isn't "-" arrives, so the note is
    // added then. A dot ends the note before it and is itself skipped.
    auto finish = [&]
    {
        if (!note.empty() && note != ".")
            track.Add(instrument(Pitch(note), now() - began), at + began, volume, side);
    };
    for (std::string word; words >> word;)
    {
        if (word == "|")
            continue;
        if (word != "-")
        {
            // Must run before note and began are overwritten. In "G4 - C5" with step 0.1 and even
            // swing, reading C5 adds G4 with 0.2 s.
            finish();
            note = word;
            began = now();
        }
        ++steps;
    }
    // No word follows the last note, so it is ended here. An empty line adds nothing.
    finish();
}

void Try(Track& track, std::initializer_list<Tried> notes, const Instrument& instrument, double volume, double side)
{
    for (const Tried& tried : notes)
        track.Add(instrument(Pitch(tried.note), tried.seconds), tried.at, volume, side);
}
