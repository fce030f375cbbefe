/*
 * Builds the sounds of buttons, panels, cards, coins and rewards, and lists them as recipes. The
 * smaller functions take a pitch, a speed or a line of notes, so that one of them serves several
 * recipes; the large ones are composed by hand. Melodies go through Play, single noises straight
 * into the track, and Echo is called last over everything. Where noises must meet a melody, their
 * times are written out in seconds, so a change of step has to be carried over to them.
 */
#include "tools/sounds/instruments.h"
#include "tools/sounds/recipes.h"

#include <cmath>

// Wood, felt, paper and small change, tuned to the key of the music. What is heard a thousand times is short and low.

static Track Knock(const char* notes, double step = 0.07)
{
    Track track(0.5);
    Play(track, {notes, step}, Marimba);
    track.Echo(0.4, 0.03);
    return track;
}

static Track Coins(int count, double seconds)
{
    Track track(seconds + 0.4);
    for (int i = 0; i < count; ++i)
    {
        const double place = double(i) / count;
        // An exponent below 1 makes the coins come faster towards the end: with 9 in 0.45 s, the
        // first gap is about 0.078 s and the last about 0.042 s. They also grow louder, from 0.5
        // to almost 1. Remainders deal out five pitches from 2900 to 4900 and five sides from -0.4
        // to 0.4.
        track.Add(Coin(2900 + 500 * ((i * 7) % 5)), seconds * std::pow(place, 0.8), 0.5 + 0.5 * place,
                  (i * 3) % 5 * 0.2 - 0.4);
    }
    track.Echo(0.4, 0.05);
    return track;
}

// The air rises when the panel opens and falls when it closes, and the thud marks its stop. Only
// opening has the two notes, so closing stays plainer.
static Track Panel(bool opens)
{
    Track track(0.7);
    track.Add(opens ? Whoosh(0.3, 350, 1300) : Whoosh(0.26, 1100, 300), 0, 0.5);
    track.Add(Thud(opens ? 120 : 90, 0.12), opens ? 0.16 : 0.18, 0.35);
    if (opens)
        for (const char* note : {"C4", "G4"})
            track.Add(Vibraphone(Pitch(note), 0.5), 0.14, 0.16);
    track.Echo(0.5, 0.05);
    return track;
}

// The drawer of an old till jumps open, and its bell rings.
static Track Purchase()
{
    Track track(1.3);
    track.Add(Thud(150, 0.1), 0, 0.8);
    track.Add(HighPass(Brush(0.07, 1.4), 900), 0.05, 0.8);
    for (const auto& [note, at] : {std::pair("G6", 0.12), std::pair("C7", 0.19)})
        track.Add(Ring(1, Pitch(note), 0.16) + Ring(0.6, Pitch(note) * 2.76, 0.05) * 0.3, at, 0.4);
    track.Add(Thud(95, 0.15), 0.2, 0.5);
    track.Echo(0.7, 0.08);
    return track;
}

// Ignores the length that Play asks for, so that quick notes ring over each other. In Reward the
// fifth note starts at 0.34 s and ends at 2.14 s, within the track's 2.4 s.
static Wave LongVibraphone(double pitch, double)
{
    return Vibraphone(pitch, 1.8);
}

static Track Reward(const char* notes)
{
    Track track(2.4);
    Play(track, {notes, 0.085}, LongVibraphone);
    track.Echo(1.4, 0.12);
    return track;
}

// Two horns and a bass drum: somebody has moved up.
static Track Fanfare(const char* upper, const char* lower)
{
    Track track(1.8);
    const auto horn = [](double pitch, double seconds) { return Horn(pitch, seconds * 0.95, 1.5); };
    Play(track, {upper, 0.11}, horn, 0, 0.5, 0.2);
    Play(track, {lower, 0.11}, horn, 0, 0.4, -0.2);
    track.Add(Thud(75, 0.25), 0, 0.6);
    track.Add(Brush(0.25, 1.3), 0, 0.3);
    track.Echo(0.9, 0.1);
    return track;
}

// It comes down with a bell on top, and glitters for a while.
static Track NewStar()
{
    Track track(3);
    Play(track, {"C5 D5 Eb5 G5 Bb5 C6 D6 G6", 0.055}, LongVibraphone, 0, 0.6);
    const auto horn = [](double pitch, double seconds) { return Horn(pitch, seconds, 1.6); };
    // The run of eight notes takes 0.44 s, so chord, drum and bell strike together just after it,
    // at 0.45 s. A line of one word with step 1.1 is a single held note.
    for (const char* note : {"Eb4", "G4", "C5"})
        Play(track, {note, 1.1}, horn, 0.45, 0.4);
    track.Add(Thud(80, 0.3), 0.45, 0.7);
    track.Add(Ring(1.8, Pitch("G6"), 0.4) + Ring(1.2, Pitch("G6") * 2.76, 0.12) * 0.3, 0.45, 0.4);
    track.Echo(1.6, 0.16);
    return track;
}

// The whole band plays under the balcony.
static Track CityComplete()
{
    Track track(4);
    // Sounding for 95 percent of its time leaves a small gap after each note, which keeps the
    // repeated G4 apart.
    const auto horn = [](double pitch, double seconds) { return Horn(pitch, seconds * 0.95, 1.6); };
    // This line and the two below have 18 words each and must keep the same count and step to stay
    // together. The last note starts at step 10, which is 1.25 s.
    Play(track, {"G4 G4 G4 C5 - - Eb5 - F5 - G5 - - - - - - -", 0.125}, horn, 0, 0.5, 0.25);
    Play(track, {"Eb4 Eb4 Eb4 G4 - - C5 - D5 - Eb5 - - - - - - -", 0.125}, horn, 0, 0.4, -0.25);
    Play(track, {"C3 . C3 C3 . . Ab2 . Bb2 . C3 - - - - - - -", 0.125}, Bass, 0, 0.6);
    // Steps 0, 3, 6 and 10 of the lines above, in seconds: the drum meets the horns on the first
    // note, on C5, on Eb5 and on the final G5.
    for (const double beat : {0.0, 0.375, 0.75, 1.25})
        track.Add(Thud(75, 0.25) + Brush(0.2, 1.3) * 0.4, beat, 0.7);
    Play(track, {"C6 Eb6 G6 C7", 0.07}, LongVibraphone, 1.3, 0.4);
    for (const double at : {1.3, 1.8, 2.3})
        track.Add(Ring(1.5, Pitch("C5"), 0.5) + Ring(1, Pitch("C5") * 2.76, 0.2) * 0.3, at, 0.3);
    track.Echo(1.6, 0.16);
    return track;
}

// Speed shortens the times and raises the thud: at 1.15 the paper lasts about 0.113 s, and the
// thud comes at 0.087 s with a pitch of 241.5. It must be above zero.
static Track Card(double speed)
{
    Track track(0.35);
    track.Add(Paper(0.13 / speed), 0, 0.6);
    track.Add(Thud(210 * speed, 0.05), 0.1 / speed, 0.5);
    track.Echo(0.3, 0.03);
    return track;
}

static Track PageTurn()
{
    Track track(0.6);
    // The paper crosses from one side to the other, 0.5 to -0.52 in its 0.34 s, and the thud falls
    // just before it ends.
    track.Add(Paper(0.34), 0, 1, [](double time) { return 0.5 - time * 3; });
    track.Add(Thud(170, 0.05), 0.3, 0.12);
    track.Echo(0.4, 0.04);
    return track;
}

// A thick file is thrown onto a table.
static Track FileLands()
{
    Track track(0.7);
    track.Add(Paper(0.12), 0.02, 0.5);
    track.Add(Thud(105, 0.13) + LowPass(Noise(0.1), 1300) * Swell(0.1, 0.002, 0.098) * 0.6);
    track.Echo(0.5, 0.05);
    return track;
}

static Track Wind(double seconds, double from, double to)
{
    Track track(seconds + 0.3);
    // Dividing by seconds makes the way the same for each length: from -0.6 through the middle to
    // 0.6.
    track.Add(Whoosh(seconds, from, to), 0, 1, [=](double time) { return 1.2 * time / seconds - 0.6; });
    track.Echo(0.6, 0.05);
    return track;
}

static Track SmallCoin(double pitch)
{
    Track track(0.45);
    track.Add(Coin(pitch));
    track.Echo(0.3, 0.04);
    return track;
}

// While a reward lies on the table.
static Track Shimmer()
{
    // The line has 32 words of 0.3 s, which is exactly 9.6 s; change one and the other must
    // follow. The last note starts at 7.5 s and rings until 9.3 s, so it ends inside the track.
    Track track(9.6, true);
    Play(track, {"G5 . . Eb6 . . D6 . . Bb5 . . . . . . F5 . . Eb6 . . C6 . . G5 . . . . . .", 0.3}, LongVibraphone);
    track.Echo(2.5, 0.4);
    return track;
}

std::vector<Recipe> InterfaceSounds()
{
    return {
        {"tap1", -27, [] { return Knock("G4"); }},
        {"tap2", -27, [] { return Knock("Ab4"); }},
        {"tap3", -27, [] { return Knock("F4"); }},
        {"confirm", -25, [] { return Knock("C5 G5"); }},
        {"close", -27, [] { return Knock("G4 C4"); }},
        {"bubble_up", -31, [] { return Knock("D5 G5 D6", 0.045); }},
        {"bubble_down", -33, [] { return Knock("G5 D5", 0.045); }},
        {"bubble_tap", -27, [] { return Knock("G5"); }},
        {"switch_on", -27, [] { return Knock("G4 D5", 0.05); }},
        {"switch_off", -27, [] { return Knock("D5 G4", 0.05); }},
        {"refuse", -25, [] { return Knock("A3 . Ab3"); }},
        {"panel_up", -25, [] { return Panel(true); }},
        {"panel_down", -29, [] { return Panel(false); }},
        {"page", -27, PageTurn},
        {"card1", -27, [] { return Card(1); }},
        {"card2", -27, [] { return Card(1.15); }},
        {"file_lands", -25, FileLands},
        {"whoosh", -27, [] { return Wind(0.42, 300, 1500); }},
        {"whoosh_back", -27, [] { return Wind(0.4, 1300, 260); }},
        {"breath", -36, [] { return Wind(0.8, 700, 260); }},
        {"coin1", -27, [] { return SmallCoin(3140); }},
        {"coin2", -27, [] { return SmallCoin(3520); }},
        {"coin3", -27, [] { return SmallCoin(2790); }},
        {"coins", -23, [] { return Coins(9, 0.45); }},
        {"purchase", -23, Purchase},
        {"reward", -21, [] { return Reward("C5 Eb5 G5 Bb5 D6"); }},
        {"reward_small", -21, [] { return Reward("G5 C6"); }},
        {"upgrade", -21, [] { return Fanfare("G4 - C5 - - - -", "Eb4 - G4 - - - -"); }},
        {"new_star", -20, NewStar},
        {"city_complete", -20, CityComplete},
        {"reward_loop", -30, Shimmer},
    };
}
