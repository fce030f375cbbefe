#include "tools/sounds/instruments.h"
#include "tools/sounds/recipes.h"

// A word from our sponsors: cheerful, short, and a little too sure of itself.

static Wave Bell(double pitch, double)
{
    return Vibraphone(pitch, 1.2);
}

static Wave Brass(double pitch, double seconds)
{
    return Horn(pitch, seconds * 0.9, 1.7);
}

// A melody with its second voice, and a bass below.
static Track Jingle(const char* melody, const char* second, const char* bass, double step)
{
    Track track(2.6);
    Play(track, {melody, step}, Bell, 0, 0.6, 0.2);
    Play(track, {second, step}, Brass, 0, 0.35, -0.25);
    Play(track, {bass, step}, Bass, 0, 0.6);
    track.Echo(0.9, 0.1);
    return track;
}

static Track Drum(double pitch, double skin)
{
    Track track(0.7);
    track.Add(Thud(pitch, 0.22), 0, 1);
    track.Add(Brush(0.12, 1.2), 0, skin);
    track.Echo(0.4, 0.05);
    return track;
}

// Bronze: its partials stand apart from each other, and the low ones outlast the high.
static Track Gong()
{
    Track track(5.5);
    track.Add(Ring(4.5, 98, 0.8) + Ring(3.6, 98 * 1.52, 0.6) * 0.7 + Ring(2.6, 98 * 2.41, 0.4) * 0.6 +
              Ring(1.8, 98 * 3.93, 0.35) * 0.4 + Ring(1, 98 * 6.2, 0.15) * 0.25);
    track.Add(Brush(0.5, 0.5), 0, 0.25);
    track.Echo(1.8, 0.2);
    return track;
}

std::vector<Recipe> Commercials()
{
    return {
        {"jingle1", -22,
         [] {
             return Jingle("C5 Eb5 G5 C6 . Bb5 C6 - - -", ". . . Eb4 . D4 Eb4 - - -", "C3 . G2 C3 . G2 C3 - - -", 0.13);
         }},
        {"jingle2", -22,
         [] {
             return Jingle("G5 . G5 F5 Eb5 . D5 . C5 - -", "Eb4 . . D4 . . Bb3 . C4 - -", "C3 . . G2 . . G2 . C3 - -",
                           0.12);
         }},
        {"jingle3", -22,
         [] {
             return Jingle("Eb5 D5 Eb5 G5 . G5 . C6 - - -", ". . C4 . . Bb3 . Eb4 - - -", "Ab2 . . Bb2 . . . C3 - - -",
                           0.12);
         }},
        {"drum", -23, [] { return Drum(72, 0.5); }},
        {"drum_small", -28, [] { return Drum(130, 0.9); }},
        {"gong", -21, Gong},
    };
}
