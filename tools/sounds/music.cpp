/*
 * Turns short strings of note names into the finished tracks of the game's music. Six scores hold
 * a tempo, a length in bars, a swing and a list of choruses; Perform lays the choruses end to end,
 * hands each voice to Play, and mixes in what Chords and Brushes have rendered as tracks one
 * chorus long. Echo comes last, over the whole mix. Win, Lose and Title build their tracks
 * directly, without tempo or bars. Music lists them as recipes, and no piece is rendered until its
 * make is called.
 */
#include "tools/sounds/instruments.h"
#include "tools/sounds/recipes.h"

#include <cmath>
#include <sstream>

// One voice of the band: "G4 Bb4 D5 -", see Line.
struct Voice
{
    // Called with a pitch and a length in seconds. Plain functions such as Bass fit here, and so
    // do closures such as the one Horns returns.
    Instrument instrument;
    double volume;
    // Not owned, so the text must outlive the score. The scores below point to string literals,
    // which last as long as the program.
    const char* notes;
    double side = 0;
    // Perform adds this to the start of the chorus, so the whole line shifts and its rhythm stays
    // as written. The horns use 0.03.
    double late = 0; // seconds behind the beat
};

// Once through the form. A bar has eight steps.
struct Chorus
{
    std::vector<Voice> voices;
    // Perform looks at the first character to see whether there are chords, so this may be empty
    // but not null.
    const char* chords = "";  // struck together on the piano; "/" waits for the middle of the bar
    // Repeated for each bar of the chorus. Brushes reads characters 0 to 7 without a check, so a
    // pattern that is not empty needs at least eight.
    const char* brushes = ""; // one bar: "x" is a tap, "o" a soft one
};

// A small band in a cellar. All its pieces stand in C minor and know the same three notes, G Bb D, so that one may fade
// into the other.
struct Score
{
    int beatsPerMinute;
    // This alone sets how long a chorus lasts, whatever the strings hold: at eight steps a bar, a
    // line needs 128 steps to fill 16 bars.
    int bars;     // of a chorus
    // The share of a pair of steps that goes to the first, as Brushes reckons it: 0.5 is even, and
    // 0.63 makes the first 1.26 steps long and the second 0.74.
    double swing; // see Line
    std::vector<Chorus> choruses;

    // Four beats of 60 / beatsPerMinute seconds each. At 80 beats a minute a bar takes 3 seconds
    // and a step 0.375. The 240.0 keeps the fraction: 74 beats give 3.243 seconds, where whole
    // numbers would give 3.
    double Bar() const { return 240.0 / beatsPerMinute; }
    double Seconds() const { return Bar() * bars; }
};

// Binds a brightness to Horn, so that the result takes just a pitch and a length. Each note sounds
// 0.04 seconds longer than asked and so runs a little into one that follows at once. The
// brightness is captured by value, since the closure is called after this function has returned.
static Instrument Horns(double brightness)
{
    return [=](double pitch, double seconds) { return Horn(pitch, seconds + 0.04, brightness); };
}

// Each rings until the next.
static Track Chords(const Score& score, const char* chords)
{
    // The time is in seconds from the start of the chorus. An entry without notes is a rest, yet
    // it still ends the chord before it.
    struct Chord
    {
        double at;
        std::vector<std::string> notes;
    };
    // Starts with one empty chord at 0, so that back() is valid from the first token on and the
    // first bar needs no "|" before it.
    std::vector<Chord> struck(1);
    std::istringstream notes(chords);
    int bar = 0;
    for (std::string note; notes >> note;)
    {
        // A bar line is placed by counting bars from the start, so a "/" before it cannot shift
        // it. With bars of 3 seconds, chords written as "Eb3 | F3 / G3" fall at 0, 3 and 4.5. When
        // "/" comes first in a bar, the empty entry at the bar line cuts off the previous chord
        // and half a bar of rest follows.
        if (note == "|")
            struck.push_back({score.Bar() * ++bar, {}});
        else if (note == "/")
            struck.push_back({struck.back().at + score.Bar() / 2, {}});
        else
            struck.back().notes.push_back(note);
    }
    // An end mark that is not struck itself: the loop below stops one short of it and reads its
    // time to learn how long the last chord may ring.
    struck.push_back({score.Seconds(), {}});

    Track track(score.Seconds(), true);
    // Runs on from chord to chord and is not reset, so after a chord of three notes the next one
    // enters the cycle at another place.
    int voice = 0;
    for (size_t i = 0; i + 1 < struck.size(); ++i)
        for (const std::string& note : struck[i].notes)
        {
            // Rolled a little, as by a hand.
            voice = (voice + 1) % 4;
            // The counter goes 1, 2, 3, 0, so the first chord, if it has four notes, strikes them
            // 0.014, 0.028, 0.042 and 0 seconds after its time, at sides 0.25, 0.4, 0.55 and 0.1.
            // A note lasts 0.95 of the way to the next chord: 2.85 seconds in a bar of 3.
            track.Add(Piano(Pitch(note), (struck[i + 1].at - struck[i].at) * 0.95), struck[i].at + 0.014 * voice, 1,
                      0.1 + 0.15 * voice);
        }
    return track;
}

static Track Brushes(const Score& score, std::string_view taps)
{
    // One hand stirs, the other taps.
    Track track(score.Seconds(), true);
    const double beat = score.Bar() / 4;
    // Moves between 0.2 and 1, one swell to a beat, so the stirring never falls silent. A chorus
    // holds whole beats, so the swell ends where it began.
    const Curve stir = [=](double time) { return 0.6 + 0.4 * std::sin(turn * time / beat); };
    const auto wires = [](Wave wave) { return Band(std::move(wave), Always(2900), 1.1); };
    track.Add(EndlessNoise(score.Seconds(), wires) * stir, 0, 0.12, -0.3);
    for (int bar = 0; bar < score.bars; ++bar)
        for (int i = 0; i < 8; ++i)
        {
            // Even steps stay on the grid and odd ones move to i - 1 + 2 * swing: with a swing of
            // 0.63, step 1 falls at 1.26 eighths of the bar. That arm is a double, which makes the
            // other one a double too, so the division by 8 drops nothing.
            const double at = score.Bar() * (bar + (i % 2 ? i - 1 + 2 * score.swing : i) / 8);
            // Characters other than "x" and "o" are rests. The full tap has a faint low ring under
            // the brush; the soft one is shorter, quieter and without it.
            if (taps[size_t(i)] == 'x')
                track.Add(Brush(0.13, 0.8) + Ring(0.08, 190, 0.02) * 0.25, at, 1, -0.2);
            else if (taps[size_t(i)] == 'o')
                track.Add(Brush(0.07, 1.1), at, 0.45, -0.4);
        }
    return track;
}

static Track Perform(const Score& score)
{
    // Three choruses of 16 bars at 74 beats a minute take 51.9 seconds each, 155.7 together.
    Track track(score.Seconds() * double(score.choruses.size()), true);
    double at = 0;
    for (const Chorus& chorus : score.choruses)
    {
        // Play gets the same swing as Brushes, and the two must treat it alike for odd notes and
        // taps to fall together.
        for (const Voice& voice : chorus.voices)
            Play(track, {voice.notes, score.Bar() / 8, score.swing}, voice.instrument, at + voice.late, voice.volume,
                 voice.side);
        // Chords adds its notes at volume 1, so 0.22 is the one place that sets how loud the piano
        // lies under the voices.
        if (*chorus.chords)
            track.Add(Chords(score, chorus.chords), at, 0.22);
        if (*chorus.brushes)
            track.Add(Brushes(score, chorus.brushes), at, 0.6);
        // Moves on by the full chorus, even if a line in it was shorter.
        at += score.Seconds();
    }
    // Applied once, after the loop. Inside it, the earlier choruses would be echoed again with
    // each new one.
    track.Echo(1.4, 0.1);
    return track;
}

// Late, slow, and in no need of an audience: a horn, then a vibraphone, then bass and brushes alone.
static Score EveningMusic()
{
    // Bass, walk, chords, horn and vibraphone are written over the same sixteen bars, so a change
    // of harmony in one bar touches that bar in each of them.
    const char* bass = "C2 - - - G1 - - Bb1 | Ab1 - - - Eb2 - - - | D2 - - - Ab1 - - -  | G1 - - - D2 - B1 - | "
                       "C2 - - - Eb2 - - E2 | F2 - - - C2 - - -   | Bb1 - - - F2 - - D2 | Eb2 - - - Bb1 - G1 - | "
                       "Ab1 - - - Eb2 - - - | D2 - - - F2 - Ab2 - | G2 - - - D2 - B1 -  | C2 - - - G1 - C2 - | "
                       "F1 - - - C2 - - -   | Ab1 - - - G1 - - -  | C2 - - - G1 - - -   | D2 - - - G1 - B1 -";
    const char* walk =
        "C2 - Eb2 - G2 - Bb2 A2 | Ab2 - Eb2 - C2 - Eb2 - | D2 - F2 - Ab2 - C3 -  | B2 - G2 - D2 - B1 - | "
        "C2 - - G2 - - Eb2 -    | F2 - Ab2 - C3 - Ab2 -  | Bb2 - F2 - D2 - Bb1 - | Eb2 - - - Bb2 - G2 - | "
        "Ab1 - Eb2 - C3 - Bb2 - | Ab2 - F2 - D2 - - -    | G1 - D2 - F2 - B2 -   | C3 - G2 - Eb2 - C2 - | "
        "F1 - C2 - Ab2 - - -    | Ab1 - - - G1 - - -     | C2 - G2 - A2 - - -    | D2 - Ab1 - G1 - B1 -";
    const char* chords = "Eb3 G3 Bb3 D4 | Gb3 C4 F4             | F3 Ab3 C4     | F3 B3 Eb4 | "
                         "Eb3 G3 Bb3 D4 | Eb3 Ab3 C4 G4         | D3 Ab3 C4 G4  | D3 G3 Bb3 F4 | "
                         "C3 G3 Bb3 Eb4 | F3 Ab3 C4             | F3 B3 Eb4     | Eb3 G3 Bb3 D4 | "
                         "Eb3 Ab3 C4 G4 | Gb3 C4 F4 / F3 B3 Eb4 | Eb3 G3 A3 D4  | F3 Ab3 C4 / F3 Ab3 B3";
    const char* horn = ". . G4 Bb4 D5 - - C5   | Bb4 - - - C5 - - .   | . . F4 Ab4 C5 - - Bb4 | Ab4 - G4 - - - - . | "
                       ". . G4 Bb4 D5 - F5 Eb5 | C5 - - - - . Ab4 C5  | D5 - C5 - Bb4 - G4 -  | F4 - G4 - - - - - | "
                       ". . . . . . . .        | . . . . C5 - Ab4 F4  | G4 - - - Ab4 - B4 -   | D5 - - Eb5 C5 - - - | "
                       ". . G4 Ab4 C5 - - Eb5  | D5 - C5 - B4 - Ab4 - | G4 - - - - - - .      | . . . . . . . .";
    const char* vibraphone = "G4 Bb4 D5 - - - . .  | . . . . C5 - F5 -   | Ab4 - C5 - - - . . | . . Eb5 - B4 - - - | "
                             "G4 Bb4 D5 - G5 - - - | . . . . . . Ab4 C5  | G5 - - - D5 - C5 - | Bb4 - - - F4 - - - | "
                             ". . Eb5 - - - C5 Bb4 | Ab4 - - - - - . .   | . . B4 - Eb5 - - - | D5 - - - - - G4 - | "
                             ". . C5 - Eb5 - G5 -  | F5 - - - Eb5 - B4 - | D5 - - - - - - -   | . . . . . . . .";
    const char* brushes = "o.xoo.xo";
    // The braces fill Score and Chorus by position. The last chorus has no chords but needs the ""
    // for them, because the brushes come after.
    return {74,
            16,
            0.63,
            {{{{Bass, 0.32, bass, -0.1}, {Horns(0.9), 0.15, horn, 0, 0.03}}, chords, brushes},
             {{{Bass, 0.32, bass, -0.1}, {Vibraphone, 0.16, vibraphone, 0.3}}, chords, brushes},
             {{{Bass, 0.36, walk, -0.1}}, "", brushes}}};
}

// The table in the corner that is always taken: a piano has the blues, and a vibraphone and a horn know it.
static Score CornerTable()
{
    const char* bass = "C2 - - - G1 - Bb1 - | F1 - - - C2 - - -   | C2 - - Eb2 - - G2 - | C2 - - - Bb1 - E2 -  | "
                       "F2 - - - C2 - - -   | F1 - - - Ab1 - B1 - | C2 - - - G1 - - -   | Eb2 - - - C2 - Bb1 - | "
                       "Ab1 - - - Eb2 - - - | G1 - - - D2 - B1 -  | C2 - - - G1 - Ab1 - | D2 - - - G1 - B1 -";
    const char* walk =
        "C2 - Eb2 - G2 - Bb2 -  | Ab2 - F2 - C2 - F2 -  | G2 - Eb2 - C2 - D2 - | E2 - G2 - Bb2 - E2 - | "
        "F2 - Ab2 - C3 - Ab2 -  | F2 - Eb2 - D2 - Db2 - | C2 - G2 - Eb2 - C2 - | Bb1 - C2 - Eb2 - G2 - | "
        "Ab2 - Gb2 - Eb2 - C2 - | G2 - F2 - D2 - B1 -   | C2 - Eb2 - G2 - A2 - | D2 - Ab1 - G1 - B1 -";
    // The last bar holds two chords: C4 gives way to B3 after half a bar, 1.76 seconds at this
    // tempo. The bass ends on B1 as well, which leads back to the C2 that opens the next chorus.
    const char* chords = "Eb3 G3 Bb3 D4 | Eb3 Ab3 C4 G4 | Eb3 G3 Bb3 D4 | E3 Bb3 Db4 G4 | "
                         "Eb3 Ab3 C4 G4 | Eb3 Ab3 C4 F4 | Eb3 G3 Bb3 D4 | Eb3 G3 Bb3 F4 | "
                         "Gb3 C4 Eb4    | F3 B3 Eb4     | Eb3 G3 A3 D4  | F3 Ab3 C4 / F3 Ab3 B3";
    const char* piano =
        ". . G4 Bb4 D5 - Eb5 D5   | C5 - - - - . . .   | . . Bb4 C5 Eb5 - D5 Bb4 | G4 - - - - . . Bb4 | "
        "C5 - Eb5 - F5 - Eb5 C5   | Ab4 - - - C5 - . . | . . G4 Bb4 D5 - C5 Bb4  | G4 - - - - - . .  | "
        ". . C5 Eb5 Gb5 - F5 Eb5  | D5 - - B4 - - Ab4 - | G4 - - - - - - .       | . . . . . . . .";
    const char* vibraphone = "D5 - - - G5 - - -   | Eb5 - - - C5 - - -  | D5 - Bb4 - G4 - - - | . . . . Bb4 - Db5 - | "
                             "C5 - - - Ab5 - G5 - | F5 - - - Eb5 - - -  | D5 - - - - - Bb4 -  | G4 - - - . . . .    | "
                             "Gb5 - - - Eb5 - C5 - | B4 - - - Eb5 - D5 - | C5 - - - A4 - G4 - | - - - - . . . .";
    const char* horn = ". . . . . . G4 Bb4  | C5 - - - - - - .  | . . . . . . Bb4 G4 | Bb4 - - - - - . . | "
                       "G4 - - - C5 - - -   | Eb5 - - - - - C5 - | D5 - - - - - - -  | Bb4 - - - - - . . | "
                       "C5 - - - Eb5 - - -  | D5 - - - B4 - - -  | C5 - - - - - - -  | . . . . . . . .";
    const char* brushes = "o.x.o.xo";
    // The three choruses share one chord string, so the walking bass has to fit it just as the
    // plain one does. They last 42.4 seconds each, about 127 in all.
    return {68,
            12,
            0.64,
            {{{{Bass, 0.32, bass, -0.1}, {Piano, 0.3, piano, 0.2}}, chords, brushes},
             {{{Bass, 0.32, bass, -0.1}, {Vibraphone, 0.16, vibraphone, 0.3}}, chords, brushes},
             {{{Bass, 0.34, walk, -0.1}, {Horns(0.8), 0.14, horn, 0, 0.03}}, chords, brushes}}};
}

// Rain drips from an awning, and nobody minds waiting.
static Score UnderTheAwning()
{
    const char* bass = "C2 - - G2 C2 - - -   | C2 - - G2 Bb1 - - - | F1 - - C2 F2 - - -    | Bb1 - - F2 D2 - - -  | "
                       "Eb2 - - Bb2 Eb2 - - - | Ab1 - - Eb2 Ab1 - - - | D2 - - Ab2 D2 - - - | G1 - - D2 B1 - - -   | "
                       "C2 - - G2 C2 - - -   | G1 - - D2 G2 - - -  | Ab1 - - Eb2 C2 - - -  | G1 - - Bb1 Eb2 - - - | "
                       "F1 - - C2 F2 - - -   | D2 - - Ab1 G1 - - - | C2 - - G1 A1 - - -    | D2 - - - G1 - B1 -";
    const char* chords = "Eb3 G3 Bb3 D4 | Eb3 G3 Bb3 D4          | Eb3 Ab3 C4 G4  | D3 Ab3 C4 G4  | "
                         "D3 G3 Bb3 F4  | C3 G3 Bb3 Eb4          | F3 Ab3 C4      | F3 Ab3 B3 Eb4 | "
                         "Eb3 G3 Bb3 D4 | F3 Bb3 D4              | C3 G3 Bb3 Eb4  | D3 G3 Bb3 F4  | "
                         "Eb3 Ab3 C4 G4 | F3 Ab3 C4 / F3 B3 Eb4  | Eb3 G3 A3 D4   | F3 Ab3 B3";
    // Used twice, by the vibraphone in the first chorus and by the low piano in the last, so an
    // edit is heard in both.
    const char* tune = "G4 - Bb4 D5 - - - - | - - C5 - Bb4 - G4 -  | F4 - - C5 - - G5 -   | F5 - - - D5 - - -    | "
                       "G5 - - F5 - Eb5 D5 - | C5 - - - - - Eb5 -  | D5 - C5 - Ab4 - F4 - | Eb5 - - - B4 - - -   | "
                       "G4 - Bb4 D5 - - F5 - | D5 - - - Bb4 - - -  | C5 - - Eb5 - - G5 -  | F5 - Eb5 - Bb4 - - - | "
                       "Ab4 - C5 - Eb5 - G5 - | F5 - - - Eb5 - B4 - | D5 - - - - - - -    | . . . . . . . .";
    const char* horn = ". . . . G4 - Bb4 -  | D5 - - - - - - .    | . . . . C5 - Ab4 -  | Bb4 - - - - - . . | "
                       ". . G4 Bb4 Eb5 - D5 - | C5 - - - Bb4 - - - | Ab4 - - - F4 - Ab4 - | G4 - - - - - . .  | "
                       ". . . . D5 - F5 -   | D5 - - - Bb4 - G4 - | C5 - - - - - Bb4 -  | G4 - - - - - . .  | "
                       ". . Ab4 C5 Eb5 - - - | D5 - C5 - B4 - Ab4 - | G4 - - - - - - -   | - - - . . . . .";
    // Half the pitch is an octave lower: the G4 that opens the tune sounds as G3.
    const auto lowPiano = [](double pitch, double seconds) { return Piano(pitch / 2, seconds); };
    const char* brushes = "x.oxo.xo";
    // The last chorus goes without chords. The lowered tune moves between F3 and G4, where the
    // chords would otherwise lie.
    return {80,
            16,
            0.56,
            {{{{Bass, 0.32, bass, -0.1}, {Vibraphone, 0.17, tune, 0.3}}, chords, brushes},
             {{{Bass, 0.32, bass, -0.1}, {Horns(0.8), 0.14, horn, 0, 0.03}}, chords, brushes},
             {{{Bass, 0.34, bass, -0.1}, {lowPiano, 0.32, tune, 0.1}}, "", brushes}}};
}

// By the fire: a vibraphone and a piano answer each other.
static Score Mansion()
{
    const char* leftHand = "C2 - - - G2 - - -  | Ab1 - - - Eb2 - - - | F2 - - - C3 - - -   | G1 - - - D2 - - - | "
                           "C2 - - - G2 - - -  | Bb1 - - - F2 - - -  | Eb2 - - - Bb2 - - - | Ab1 - - - Eb2 - - - | "
                           "F2 - - - Ab2 - - - | D2 - - - G1 - - -   | C2 - - - G2 - - -   | C2 - - - G1 - - -";
    const char* chords = "Eb3 G3 D4     | C3 G3 Bb3 Eb4         | Eb3 Ab3 C4    | F3 B3 D4  | "
                         "Eb3 Bb3 D4    | D3 Ab3 C4             | D3 G3 Bb3 F4  | C3 G3 Eb4 | "
                         "Eb3 Ab3 C4    | F3 Ab3 C4 / F3 B3 Eb4 | Eb3 G3 Bb3 D4 | Eb3 G3 A3 D4";
    const char* vibraphone = "G4 - Bb4 - D5 - - -  | - - C5 - Bb4 - - -  | Ab4 - - - G4 - - - | . . . . . . . . | "
                             "G4 - Bb4 - D5 - - F5 | - - Eb5 - D5 - C5 - | Bb4 - - - - - . .  | . . Eb5 - C5 - G4 - | "
                             "Ab4 - - - C5 - - -   | D5 - C5 - B4 - - -  | G4 - - - - - - -   | . . . . . . . .";
    const char* piano = ". . . . . . . .      | . . Eb4 - G4 - C5 - | Bb4 - Ab4 - G4 - - - | F4 - - - D4 - - - | "
                        "Eb4 - G4 - Bb4 - - - | D5 - - - C5 - - -   | Bb4 - G4 - F4 - - -  | Eb4 - - - - - . . | "
                        ". . C5 - Ab4 - G4 -  | F4 - - - Eb4 - D4 - | C4 - - - - - - -     | . . . . . . G4 -";
    // The brushes are left out and keep their default "", so Perform adds none. There is no Bass
    // voice either: the piano's left hand carries the low notes, on the other side from the
    // melody.
    return {64,
            12,
            0.56,
            {{{{Piano, 0.3, leftHand, -0.3}, {Vibraphone, 0.2, vibraphone, 0.3}}, chords},
             {{{Piano, 0.3, leftHand, -0.3}, {Piano, 0.3, piano, 0.2}}, chords}}};
}

// The same people, out of breath: the bass walks, the brass comes in, and then nobody lets go.
static Score Fight()
{
    const char* walk =
        "C2 - Eb2 F2 - Gb2 F2 Eb2  | C2 - Eb2 F2 - Gb2 G2 - | C2 - Eb2 F2 - Gb2 F2 Eb2 | C2 - Bb1 C2 - Eb2 E2 - | "
        "F2 - Ab2 Bb2 - B2 Bb2 Ab2 | F2 - Ab2 Bb2 - B2 C3 - | C2 - Eb2 F2 - Gb2 F2 Eb2 | C2 - Bb1 C2 - G1 Ab1 - | "
        "Ab1 - Ab1 C2 - Eb2 C2 -   | G1 - G1 B1 - D2 F2 -   | C2 - Eb2 F2 - Gb2 F2 Eb2 | C2 - G1 - Ab1 - B1 -";
    const char* pedal = "C2 - - C2 - - - -   | C2 - - C2 - - G1 - | C2 - - C2 - - - - | C2 - - C2 - - E2 - | "
                        "F2 - - F2 - - - -   | F2 - - F2 - - C2 - | C2 - - C2 - - - - | C2 - - C2 - - G1 - | "
                        "Ab1 - - Ab1 - - - - | G1 - - G1 - - - -  | C2 - - C2 - - - - | C2 - G1 - Ab1 - B1 -";
    // Bars 2, 4, 6 and 8 open with "/", so their chord comes 0.87 seconds into a bar of 1.74,
    // after a rest.
    const char* chords = "Eb3 G3 Bb3 | / Eb3 G3 Bb3 | Eb3 G3 Bb3 | / E3 Bb3 D4 | "
                         "Ab3 C4 Eb4 | / Ab3 C4 Eb4 | Eb3 G3 Bb3 | / Eb3 G3 Bb3 | "
                         "Gb3 C4 Eb4 | F3 B3 Eb4    | Eb3 G3 Bb3 | F3 Ab3 B3 / F3 B3 Eb4";
    const char* call = ". . . . . . . .      | . . . G4 . Bb4 . D5 | - . . . . . . .  | . . . . . . . . | "
                       ". . . Ab4 . C5 . Eb5 | - . D5 C5 - . . .   | . . . . . . . .  | . . . . . . . . | "
                       "Gb5 - Eb5 - C5 - . . | F5 - D5 - B4 - . .  | C5 - . . . . . . | . . . . . . . .";
    const char* chase = "G4 Bb4 D5 - . . . .    | . . . G4 . Bb4 . C5  | Eb5 - D5 C5 - . . . | . . . . . . . . | "
                        "Ab4 C5 Eb5 - . . . .   | . . . Ab4 . C5 . Eb5 | G5 - F5 Eb5 - . . . | . . G4 - Bb4 - C5 - | "
                        "Gb5 - Eb5 - C5 - Gb5 - | F5 - D5 - B4 - F5 -  | G5 - - - Eb5 - C5 - | B4 - D5 - F5 - . .";
    // The choruses tighten step by step: full taps rise from two to four to five a bar, and the
    // horns' brightness goes from 1.4 to 1.7.
    return {138,
            12,
            0.6,
            {{{{Bass, 0.34, walk, -0.1}}, "", "o.xoo.xo"},
             {{{Bass, 0.32, pedal, -0.1}, {Horns(1.4), 0.2, call, 0, 0.03}}, chords, "x.xox.xo"},
             {{{Bass, 0.34, walk, -0.1}, {Horns(1.7), 0.2, chase, 0, 0.03}}, chords, "x.xoxoxx"}}};
}

// When the smoke has cleared.
static Score Aftermath()
{
    const char* bass = "C2 - - - - - - - | Ab1 - - - - - G1 - | F1 - - - - - - -  | G1 - - - - - B1 - | "
                       "C2 - - - - - - - | Ab1 - - - - - - -  | D2 - - - G1 - - - | C2 - - - - - G1 -";
    const char* chords = "Eb3 G3 D4 | C3 G3 Eb4 | Eb3 Ab3 G4            | F3 B3 Eb4 | "
                         "Eb3 G3 D4 | C3 G3 Eb4 | F3 Ab3 C4 / F3 B3 D4 | Eb3 G3 Bb3";
    const char* horn = ". . . . . . . . | . . . . Eb5 - D5 C5 | G4 - - - - - - .  | . . . . . . . . | "
                       ". . . . . . . . | . . C5 - Bb4 - G4 - | F4 - - - D4 - - - | Eb4 - - - - - - .";
    // A single chorus of 32 seconds. The brushes tap twice in a bar of 4 seconds, softly at 0 and
    // fully at 2; both are even steps, which swing does not move.
    return {60, 8, 0.6, {{{{Bass, 0.32, bass, -0.1}, {Horns(0.7), 0.14, horn, 0, 0.03}}, chords, "o...x..."}}};
}

// What leads over to it: up for a win…
static Track Win()
{
    Track track(3.2);
    // G5 here, Bb4 in the second horn and Eb2 in the bass stand on step 4, and 4 * 0.13 is the
    // 0.52 at which the piano chord is struck. A new step length must go into the three lines and
    // that number together.
    Play(track, {"G4 Bb4 D5 - G5 - - - - -", 0.13}, Horns(1.5), 0, 0.4, 0.1);
    Play(track, {". . . . Bb4 - - - - -", 0.13}, Horns(1.3), 0, 0.3, -0.1);
    Play(track, {"C2 - G2 - Eb2 - - - - -", 0.13}, Bass, 0, 0.5);
    for (const char* note : {"G3", "Bb3", "D4"})
        track.Add(Piano(Pitch(note), 2.4), 0.52, 0.16, 0.2);
    track.Echo(1.4, 0.15);
    return track;
}

// …and down for a defeat.
static Track Lose()
{
    Track track(4);
    // Horn and bass both have 14 steps and end at 2.66 seconds, with their last notes starting
    // together on step 10, at 1.9. The rest of the 4 seconds is left for the echo.
    Play(track, {"D5 - Bb4 - G4 - Gb4 - F4 - Eb4 - - -", 0.19}, Horns(0.8), 0, 0.4, 0.1);
    Play(track, {"C3 - - - Bb2 - - - Ab2 - G2 - - -", 0.19}, Bass, 0, 0.5);
    track.Echo(1.6, 0.15);
    return track;
}

// The curtain goes up: one chord without a beat, since the city's music begins while it still sounds.
static Track Title()
{
    Track track(6);
    track.Add(Bass(Pitch("C2"), 5), 0, 0.5);
    double at = 0;
    for (const char* note : {"Eb3", "G3", "Bb3", "D4", "G4"})
    {
        // Added before use, so the notes fall from 0.09 to 0.45, after the bass at 0 and before
        // the horn at 0.5.
        at += 0.09; // rolled
        // The side follows the time, from -0.11 for the first note to 0.25 for the last. That last
        // note ends at 4.95, close to the bass at 5, which leaves a second of the track for the
        // echo.
        track.Add(Piano(Pitch(note), 4.5), at, 0.16, at - 0.2);
    }
    track.Add(Horn(Pitch("C4"), 3, 0.8), 0.5, 0.2, 0.1);
    track.Add(Brush(1.6, 1.5), 0.1, 0.16, -0.3);
    track.Echo(2.2, 0.2);
    return track;
}

std::vector<Recipe> Music()
{
    // Perform needs a score and make takes no argument, hence the lambdas. Win, Lose and Title
    // already have the right shape.
    return {
        {"music_evening", -31, [] { return Perform(EveningMusic()); }},
        {"music_corner", -31, [] { return Perform(CornerTable()); }},
        {"music_awning", -31, [] { return Perform(UnderTheAwning()); }},
        {"music_mansion", -30, [] { return Perform(Mansion()); }},
        {"music_fight", -30, [] { return Perform(Fight()); }},
        {"music_aftermath", -30, [] { return Perform(Aftermath()); }},
        {"music_win", -21, Win},
        {"music_lose", -26, Lose},
        {"music_title", -26, Title},
    };
}
