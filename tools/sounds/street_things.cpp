/*
 * Builds short effects by laying thuds, rings, tones and filtered noise at fixed times on a track;
 * all but the pencil end with an echo over the whole. The functions share no state and can run in
 * any order, and StreetThings lists them as recipes. Where strokes repeat, their small
 * irregularities come from remainders of the loop index, so the pattern is the same on each run.
 */
#include "tools/sounds/instruments.h"
#include "tools/sounds/recipes.h"

#include <cmath>

// What the family handles: papers, doors, cars.

static Track Stamp()
{
    Track track(0.5);
    // Comes 0.02 seconds after the paper, so the sheet is heard just before the blow.
    track.Add(Thud(105, 0.13), 0.02, 1);
    track.Add(Paper(0.09), 0, 0.35);
    track.Echo(0.4, 0.05);
    return track;
}

// A stamp with a note to it, for many of them one after the other.
static Track StampNote(const char* note)
{
    Track track(0.5);
    track.Add(Marimba(Pitch(note), 0.35), 0, 1);
    track.Add(Thud(120, 0.05), 0, 0.3);
    track.Echo(0.3, 0.06);
    return track;
}

// Somebody writes down what is being said.
static Track Typewriter()
{
    Track track(1.2, true);
    for (int i = 0; i < 14; ++i)
    {
        // Strokes are 0.086 seconds apart, pushed back by 0, 0.024 and 0.012 in turn. The last one
        // starts at 1.138 and still fits into the 1.2 seconds.
        const double at = 1.2 * i / 14 + 0.012 * ((i * 5) % 3);
        // The side goes from 0.2 to -0.19 over the line. The click below uses the same formula, so
        // both halves of a stroke stay in one place.
        track.Add(Thud(300 + 40 * ((i * 3) % 4), 0.03), at, 0.4 + 0.1 * ((i * 7) % 3), 0.2 - 0.03 * i);
        track.Add(HighPass(Noise(0.006), 2500), at, 0.15, 0.2 - 0.03 * i);
    }
    track.Echo(0.3, 0.03);
    return track;
}

// A route is drawn on the map.
static Track Pencil()
{
    Track track(1.6, true);
    for (int i = 0; i < 5; ++i)
    {
        // Even strokes start at -0.25 and move up, odd ones start at 0.25 and move down, as a hand
        // going back and forth.
        const Curve side = [i](double time) { return (i % 2 ? 0.25 : -0.25) + (i % 2 ? -1 : 1) * time; };
        // Strokes of 0.28 seconds start 0.32 apart, which leaves a short lift between them; the
        // last ends at 1.56 of 1.6.
        track.Add(Band(Noise(0.28), Always(2300 + 250 * (i % 3)), 0.9) * Swell(0.28, 0.09, 0.16), 0.32 * i, 1, side);
    }
    return track;
}

static Track Door()
{
    Track track(1.4);
    track.Add(Thud(340, 0.04), 0, 0.6);
    // Over the 0.6 seconds the slow sine rises and falls back once, from 160 to about 220 and down
    // again, while the fast one makes it creak.
    const Curve hinge = [](double time) { return 160 + 60 * std::sin(time * 5) + 25 * std::sin(time * 31); };
    track.Add(LowPass(Tone(0.6, hinge, {0.3, 0.5, 0.8, 0.6, 0.5, 0.3, 0.2}), 1500) * Swell(0.6, 0.2, 0.4), 0.1, 0.12);
    // Falls shut at 0.62, just before the creak runs out at 0.7.
    track.Add(Thud(80, 0.2), 0.62, 0.9);
    track.Echo(1.2, 0.15);
    return track;
}

// A cell is shut.
static Track Bars()
{
    Track track(1.8);
    // The pitches are not whole multiples of 415, so they clang like metal and do not blend into
    // one note. The first entry names std::pair because the list's type cannot be deduced from
    // bare braces.
    for (const auto& [pitch, volume] : {std::pair(415.0, 0.6), {691.0, 0.5}, {1187.0, 0.35}, {1730.0, 0.2}})
        track.Add(Ring(1.4, pitch, 0.1), 0, volume);
    track.Add(Thud(110, 0.15), 0, 1.2);
    track.Add(Thud(260, 0.05), 0.3, 0.7);
    track.Echo(1.8, 0.2);
    return track;
}

static Track Engine()
{
    constexpr double seconds = 1.9;
    Track track(seconds + 0.3);
    // Until 0.55 seconds the starter turns at about 17. Then the engine catches and jumps to about
    // 52, peaks at 79 at 0.85 and settles to 34.
    const Curve turns = [](double time)
    { return time < 0.55 ? 17 + 3 * std::sin(time * 40) : 34 + 45 * std::exp(-std::pow((time - 0.85) * 3.2, 2)); };
    // Must switch at the same 0.55 as the turns, or the loudness would jump before or after the
    // pitch.
    const Curve load = [](double time) { return time < 0.55 ? 0.35 : 1.0; };
    const std::vector<double> cylinders{0.5, 1, 0.5, 0.9, 0.4, 0.6, 0.3, 0.4, 0.2, 0.25};
    track.Add(LowPass(Tone(seconds, turns, cylinders), 800) * load * Swell(seconds, 0.05, 1.1));
    track.Add(Band(Noise(seconds), Always(700), 1) * load * Swell(seconds, 0.05, 1.2), 0, 0.25);
    track.Echo(0.6, 0.1);
    return track;
}

// A car stops at the kerb, and a door opens.
static Track Brakes()
{
    Track track(0.9);
    const Curve squeal = [](double time) { return 1250 - 500 * time + 40 * std::sin(time * 90); };
    track.Add(LowPass(Tone(0.4, squeal, {0.5, 0.3, 0.15}), 2200) * Swell(0.4, 0.12, 0.25), 0, 0.35);
    track.Add(LowPass(Noise(0.45), 700) * Swell(0.45, 0.05, 0.35), 0, 0.5);
    // Waits until the squeal has ended at 0.4 and the tyre noise at 0.45.
    track.Add(Thud(150, 0.09), 0.5, 0.9);
    track.Echo(0.4, 0.06);
    return track;
}

// Its blocks rub on the rims, and its stand snaps down.
static Track BicycleStops()
{
    Track track(0.8);
    const Curve rub = [](double time) { return 1700 - 900 * time; };
    track.Add(Band(Noise(0.35), rub, 0.5) * Swell(0.35, 0.06, 0.25), 0, 0.6);
    track.Add(Ring(0.15, 1450, 0.015) + Thud(310, 0.03), 0.45, 0.5);
    track.Echo(0.3, 0.05);
    return track;
}

// Two turns of the thumb on a handlebar.
static Track BicycleBell()
{
    Track track(0.9);
    // Strokes 0 to 2 fall at 0, 0.045 and 0.09; the extra 0.12 puts the second turn at 0.255, 0.3
    // and 0.345.
    for (int i = 0; i < 6; ++i)
        track.Add(Ring(0.4, i % 2 ? 2350 : 2490, 0.07), 0.045 * i + (i < 3 ? 0 : 0.12), 0.5);
    track.Echo(0.4, 0.05);
    return track;
}

static Track CarHorn()
{
    Track track(0.9);
    for (double at : {0.0, 0.19})
        for (double pitch : {349.0, 440.0})
        {
            // A short toot, then a long one, with 0.07 seconds between them. Comparing with 0 is
            // exact here, as the value comes straight from the list.
            const double seconds = at == 0 ? 0.12 : 0.3;
            track.Add(LowPass(Tone(seconds, Always(pitch), {1, 0.9, 0.8, 0.6, 0.5, 0.35, 0.2}), 1900) *
                          Swell(seconds, 0.012, 0.05),
                      at);
        }
    track.Echo(0.8, 0.12);
    return track;
}

std::vector<Recipe> StreetThings()
{
    // The numbered stamps rise with their number, from G4 to C6, so playing them in order climbs.
    return {
        {"stamp_note1", -29, [] { return StampNote("G4"); }},
        {"stamp_note2", -29, [] { return StampNote("Bb4"); }},
        {"stamp_note3", -29, [] { return StampNote("C5"); }},
        {"stamp_note4", -29, [] { return StampNote("D5"); }},
        {"stamp_note5", -29, [] { return StampNote("Eb5"); }},
        {"stamp_note6", -29, [] { return StampNote("G5"); }},
        {"stamp_note7", -29, [] { return StampNote("Bb5"); }},
        {"stamp_note8", -29, [] { return StampNote("C6"); }},
        {"stamp", -25, Stamp},
        {"typewriter", -36, Typewriter},
        {"pencil", -29, Pencil},
        {"door", -25, Door},
        {"bars", -25, Bars},
        {"engine", -23, Engine},
        {"car_horn", -25, CarHorn},
        {"brakes", -29, Brakes},
        {"bicycle_bell", -27, BicycleBell},
        {"bicycle_stops", -29, BicycleStops},
    };
}
