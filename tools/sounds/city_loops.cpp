/*
 * Puts together background loops of 24 to 48 seconds from generated noise, tones and rings.
 * CityLoops lists one builder for each; a builder makes a track, lays endless noise under it and
 * adds single sounds at their times. Sounds that need an echo of their own go onto a separate
 * track first, which is then mixed in. Slow movements of the noise turn a whole number of times a
 * loop, so the end fits the start, and many small sounds are scattered by remainders of their
 * index, not by chance.
 */
#include "tools/sounds/instruments.h"
#include "tools/sounds/recipes.h"

#include <cmath>

// Long loops that lie under everything else: nothing in them asks for attention twice.

using Filter = std::function<Wave(Wave)>;

// Wind, rain, traffic: swells so many times a loop, on the left and on the right at other moments.
static void AddNoise(Track& track, double seconds, const Filter& filter, double volume, int swells, double depth)
{
    for (double side : {-0.7, 0.7})
    {
        // Moves between 1 - depth and 1: with a depth of 0.4 between 0.6 and 1, with a depth of 1
        // down to silence. The number of swells has to be whole, or the end of the loop wouldn't
        // meet its start. Taking the side off the turns puts the two sides 1.4 turns apart, which
        // sounds like 0.4 of a swell.
        const Curve swell = [=](double time)
        { return 1 - depth * (0.5 + 0.5 * std::cos(turn * (time * swells / seconds - side))); };
        track.Add(EndlessNoise(seconds, filter) * swell, 0, volume, side);
    }
}

// The city itself, a few streets away.
static void AddHum(Track& track, double seconds, double pitch, double volume)
{
    const Filter roar = [pitch](Wave wave) { return LowPass(HighPass(std::move(wave), 60), pitch); };
    AddNoise(track, seconds, roar, volume, 3, 0.4);
}

// Something far away, over the city's own hum
static Track OverHum(const Track& far, double volume, double seconds, double humPitch, double humVolume)
{
    // The far track brings its echo along, and the hum stays dry. Callers give seconds the length
    // that far has.
    Track track(seconds, true);
    AddHum(track, seconds, humPitch, humVolume);
    track.Add(far, 0, volume);
    return track;
}

// A car goes by from one side to the other; its engine sounds lower once it has passed.
static void AddCar(Track& track, double at, double volume, double direction)
{
    constexpr double seconds = 7, middle = 3.2;
    // 1 at the middle and about 0.31 a second before or after it. The loudness follows it, and so
    // does the noise of the wheels, from 260 far away up to 680 close by.
    const Curve nearness = [](double time) { return 1 / (1 + std::pow((time - middle) * 1.5, 2)); };
    const Curve turning = [](double time) { return 58 - 4 * std::atan((time - middle) * 3); };
    const Curve road = [=](double time) { return 260 + 420 * nearness(time); };
    const Wave engine = LowPass(Tone(seconds, turning, {1, 0.7, 0.5, 0.35, 0.2, 0.12}), 260);
    const Wave wheels = Band(Noise(seconds), road, 1.5);
    const Curve side = [=](double time) { return direction * 0.85 * std::tanh((time - middle) * 0.9); };
    // The car starts at this time but passes 3.2 seconds later: one added at 14 is nearest at
    // 17.2.
    track.Add((engine * 0.15 + wheels) * nearness * Swell(seconds, 1.5, 2), at, volume, side);
}

// Steps on stone; whoever walks there is in no hurry.
static void AddSteps(Track& track, double at, int count, double volume, double direction)
{
    for (int i = 0; i < count; ++i)
    {
        const double way = double(i) / count;
        const Wave heel =
            Ring(0.06, 180 + 25 * (i % 2), 0.01) + Band(Noise(0.05), Always(1100), 1) * Swell(0.05, 0.001, 0.05) * 0.8;
        // Half a sine over the way lets the steps come nearer and fade, and the 0.05 keeps the
        // first one from being silent. With more than 20 steps the last would go past the half
        // turn and get a negative volume. The extra 0, 0.02 or 0.04 seconds make the walk uneven.
        track.Add(heel, at + 0.56 * i + 0.02 * (i % 3), volume * std::sin(turn / 2 * (way + 0.05)),
                  direction * (1.4 * way - 0.7));
    }
}

// Somebody practises by an open window, far up.
static Wave FarHorn(double pitch, double seconds)
{
    return LowPass(Horn(pitch, seconds, 0.8), 900);
}

static Track Evening()
{
    constexpr double seconds = 48;
    // The horn has a track of its own, so its long echo doesn't touch the hum and the cars.
    Track horn(seconds, true);
    Play(horn, {"G4 - Bb4 C5 - - - . Eb5 - D5 - C5 - - - - - .", 0.42}, FarHorn, 6, 1, 0.35);
    Play(horn, {"C5 - Bb4 - G4 - - . F4 - G4 - - - - - .", 0.44}, FarHorn, 31, 0.9, 0.35);
    horn.Echo(3.5, 0.5);

    Track track(seconds, true);
    AddHum(track, seconds, 260, 0.9);
    AddCar(track, 14, 0.55, 1);
    AddCar(track, 39, 0.4, -1);
    track.Add(horn, 0, 0.03);
    track.Echo(1.2, 0.08);
    return track;
}

// Down in the street.
static Track Street()
{
    constexpr double seconds = 36;
    Track track(seconds, true);
    AddHum(track, seconds, 420, 0.35);
    // Cars and steps take turns: a car lasts 7 seconds, from 3 to 10 and from 20 to 27, and the
    // walkers start at 10 and at 27.
    AddCar(track, 3, 0.8, -1);
    AddCar(track, 20, 0.9, 1);
    AddSteps(track, 10, 16, 0.5, 1);
    AddSteps(track, 27, 13, 0.35, -1);
    track.Echo(0.9, 0.12);
    return track;
}

// Above the roofs there is little but the wind.
static Track Roofs()
{
    constexpr double seconds = 32;
    Track track(seconds, true);
    // Between 200 and 460, in three whole turns a loop.
    const Curve gusts = [](double time) { return 330 + 130 * std::sin(turn * 3 * time / seconds); };
    AddNoise(
        track, seconds, [&](Wave wave) { return Band(std::move(wave), gusts, 0.7); }, 0.5, 2, 0.6);
    AddHum(track, seconds, 200, 0.6);
    return track;
}

// What is heard in one city alone, besides all this.

static Track Harbour()
{
    constexpr double seconds = 40;
    Track far(seconds, true);
    const auto shipHorn = [](double pitch, double length)
    {
        const Wave horn = Tone(length, Always(pitch), {1, 0.8, 0.6, 0.45, 0.3, 0.2}) +
                          Tone(length, Always(pitch * 1.498), {0.7, 0.5, 0.35, 0.2});
        return LowPass(horn, 420) * Swell(length, 0.25, 0.7);
    };
    far.Add(shipHorn(87, 2.6), 9, 1, 0.6);
    far.Add(shipHorn(87, 1.3), 12.6, 0.9, 0.6);
    for (double at : {21.0, 21.5, 22.1, 33.0, 33.4}) // gulls
        far.Add(Tone(0.34, [](double time) { return 1750 - 1500 * time; }, {1, 0.5, 0.3}) * Swell(0.34, 0.05, 0.2), at,
                0.9, at < 30 ? -0.5 : 0.3);
    far.Echo(4, 0.6);

    Track track(seconds, true);
    const Filter water = [](Wave wave) { return LowPass(HighPass(std::move(wave), 180), 900); };
    AddNoise(track, seconds, water, 0.5, 9, 0.75);
    // 13 steps of 3.19 seconds go once around the loop and 1.47 seconds further, so the second 13
    // fall between the first.
    for (int i = 0; i < 26; ++i) // it laps at the quay
        track.Add(Band(
                      Noise(0.3), [=](double time) { return 500 + 900 * time + 60 * (i % 5); }, 1) *
                      Swell(0.3, 0.05, 0.2),
                  std::fmod(i * 3.19, seconds), 0.25 + 0.05 * ((i * 7) % 4), 0.2 * ((i * 3) % 7 - 3));
    track.Add(far, 0, 0.03);
    return track;
}

// Waves come in, break and run back over the sand; far out are gulls.
static Track Surf()
{
    constexpr double seconds = 42, rolls = 7;
    Track track(seconds, true);
    const Filter open = [](Wave wave) { return LowPass(HighPass(std::move(wave), 90), 420); };
    AddNoise(track, seconds, open, 0.5, 6, 0.5);
    // A wave lasts 9 seconds and a new one comes about every 7, so the retreat of one still sounds
    // under the rise of the next.
    for (int i = 0; i < int(seconds / rolls); ++i)
    {
        constexpr double length = 9, breaks = 3.2;
        const double side = 0.35 * ((i * 3) % 5 - 2), loud = 0.75 + 0.08 * ((i * 5) % 4);
        const Curve foam = [](double time) { return time < breaks ? 350 + 450 * time : 1800 + 260 * (time - breaks); };
        // Climbs to 1 at the break and falls from exactly 1 afterwards; a gap between the two
        // halves could be heard as a click.
        const Curve height = [](double time)
        { return time < breaks ? std::pow(time / breaks, 3) : std::exp(-0.62 * (time - breaks)); };
        track.Add(Band(Noise(length), foam, 1.3) * height * Swell(length, 0.8, 2.5), rolls * i + 0.6 * (i % 3), loud,
                  side);
    }
    for (double at : {16.0, 16.5, 17.1, 36.2, 36.6})
        track.Add(Tone(0.34, [](double time) { return 1750 - 1500 * time; }, {1, 0.5, 0.3}) * Swell(0.34, 0.05, 0.2),
                  at, 0.015, at < 30 ? 0.5 : -0.4);
    track.Echo(1.2, 0.08);
    return track;
}

static Track Square()
{
    constexpr double seconds = 40;
    Track far(seconds, true);
    // The upper rings lie at 2.01 and 2.76 times the pitch, which are no whole multiples, as in
    // struck metal, and they are shorter than the lowest.
    const auto bell = [](double pitch)
    { return Ring(5, pitch, 1.1) + Ring(4, pitch * 2.01, 0.7) * 0.5 + Ring(2, pitch * 2.76, 0.3) * 0.35; };
    for (int i = 0; i < 7; ++i)
        far.Add(bell(i % 2 ? 311 : 392), 6 + 1.4 * i, 1 - 0.08 * i, -0.4);
    far.Echo(4, 0.5);

    Track track(seconds, true);
    const Filter jet = [](Wave wave) { return LowPass(HighPass(std::move(wave), 900), 4500); };
    AddNoise(track, seconds, jet, 0.35, 5, 0.25);
    // 31 and 43 have no common factor, so all 43 pitches from 700 to 2422 come up before one
    // returns. The times wrap around at the end of the loop.
    for (int i = 0; i < 300; ++i) // drops in the basin
        track.Add(Ring(0.07, 700 + 41 * ((i * 31) % 43), 0.012), std::fmod(i * 5.83, seconds),
                  0.12 + 0.03 * ((i * 13) % 5), 0.15 * ((i * 17) % 9 - 4));
    track.Add(far, 0, 0.1);
    return track;
}

// A band rests in a cellar, and the bass is tuned. While the door stands open, the guests and a horn are heard as well.
static Track Cellar()
{
    constexpr double seconds = 32, opens = 18.4, closes = 25.7;
    const auto behindDoor = [](double pitch, double length) { return LowPass(Bass(pitch, length), 240); };
    const auto inDoor = [](double pitch, double length) { return LowPass(Horn(pitch, length, 0.8), 1900); };
    // A closed door lets a quarter of the talk through; from 18.4 to 25.7 Swell adds to it. The
    // bounds are tested first, because Swell is made for the length of the opening alone.
    const Curve door = [=](double time)
    { return time < opens || time > closes ? 0.25 : Swell(closes - opens, 0.4, 0.3)(time - opens) * 0.75 + 0.25; };
    Track track(seconds, true);
    for (int table = 0; table < 4; ++table) // each talks in its own voice, and now and then nobody does
    {
        const Curve talk = [=](double time)
        {
            // About 2.2 words a second at the first table and 3.4 at the last. The counts are
            // whole numbers, so the talk closes with the loop. The two factors below stay above 0,
            // at 0.3 and 0.5 or more.
            const double words = std::sin(turn * (71 + 13 * table) * time / seconds);
            return door(time) * (1.3 + words) * (1.5 + std::sin(turn * (3 + table) * time / seconds + table));
        };
        const Filter voice = [=](Wave wave) { return Band(std::move(wave), Always(280 + 90 * table), 0.5); };
        track.Add(EndlessNoise(seconds, voice) * talk, 0, 0.7, -0.5 + 0.15 * table);
    }
    Try(track,
        {{1.1, "G2", 2.2},
         {3.9, "D2", 2.6},
         {7.2, "G2", 1.4},
         {8.3, "D2", 3},
         {13.7, "C2", 2.8},
         {17, "G2", 3},
         {21.9, "C2", 2.4},
         {28.2, "D2", 2.9}},
        behindDoor, 0.5, -0.3);
    // These notes have to lie within the time the door is open: the last one ends at 24.8, before
    // it closes at 25.7.
    Try(track, {{19.3, "G4", 1.7}, {21.6, "D5", 0.6}, {22.5, "D5", 2.3}}, inDoor, 0.2, -0.3);
    for (double at : {opens, closes})
        track.Add(Thud(150, 0.1), at, 0.4, -0.3);
    track.Echo(1, 0.12);
    return track;
}

// A steam hammer far away, anvils that answer it, and the whistle of the next shift.
static Track Hammers()
{
    // The length is counted in beats, so the hammer keeps its time when the loop begins again.
    constexpr double beat = 2.5, seconds = 16 * beat;
    Track far(seconds, true);
    for (int i = 0; i < 16; ++i)
    {
        if (i % 8 == 7) // somebody turns the piece
            continue;
        far.Add(Thud(52, 0.5) + LowPass(Noise(0.4), 300) * Swell(0.4, 0.005, 0.38) * 0.5, beat * i, 1, -0.3);
        const Wave steam = Band(
            Noise(0.9), [](double time) { return 2600 - 900 * time; }, 1.2);
        far.Add(steam * Swell(0.9, 0.05, 0.8), beat * i + 0.5, 0.1, -0.3);
    }
    const auto anvil = [](double pitch) { return Ring(0.9, pitch, 0.12) + Ring(0.6, pitch * 2.73, 0.06) * 0.6; };
    for (double start : {3.1, 13.1, 26.9})
        for (int i = 0; i < 9; ++i) // two smiths: one strikes, the other one lets his hammer dance
            far.Add(anvil(i % 3 ? 1130 : 890), start + 0.42 * i, i % 3 ? 0.12 : 0.22, start < 20 ? 0.7 : -0.8);
    const Wave whistle = Tone(2.2, [](double time) { return 590 - 40 * std::exp(-6 * time); }, {1, 0.4, 0.25, 0.1});
    far.Add(LowPass(whistle, 1500) * Swell(2.2, 0.2, 0.5), 34.5, 0.25, 0.4);
    far.Echo(3, 0.35);
    return OverHum(far, 0.5, seconds, 150, 0.8);
}

// It finds every gap in the shutters, and a sign that nobody has oiled.
static Track Wind()
{
    constexpr double seconds = 40;
    Track track(seconds, true);
    for (int i = 0; i < 3; ++i) // each gap has its note, and its own gusts
    {
        // Notes around 430, 640 and 850, each swaying by 16 percent. They turn 2, 3 and 4 times a
        // loop and start at different points, so they don't sway together, yet all of them close
        // with the loop.
        const Curve note = [=](double time)
        { return (430 + 210 * i) * (1 + 0.16 * std::sin(turn * (2 + i) * time / seconds + i)); };
        AddNoise(
            track, seconds, [&](Wave wave) { return Band(std::move(wave), note, 0.08); }, 0.5 - 0.12 * i, 3 + 2 * i, 1);
    }
    const Filter snow = [](Wave wave) { return LowPass(HighPass(std::move(wave), 250), 1100); };
    AddNoise(track, seconds, snow, 0.3, 4, 0.7);
    for (double at : {7.0, 8.3, 23.5, 24.9, 26.2})
    {
        // Climbs from 640 to 900 and sinks to about 800 within the half second. The tone below
        // offers it sixteen equally strong overtones of 47, up to 752, to pick from.
        const Curve creak = [](double time) { return 640 + 260 * std::sin(5 * time); };
        track.Add(Band(Tone(0.5, Always(47), {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}), creak, 0.3) *
                      Swell(0.5, 0.15, 0.3),
                  at, 0.06, at < 20 ? 0.6 : -0.5);
    }
    track.Echo(1.5, 0.2);
    return track;
}

// A train comes, whistles and goes, all of it far away.
static Track Railway()
{
    constexpr double seconds = 48, comes = 8, goes = 38, middle = (comes + goes) / 2;
    const Curve side = [=](double time) { return 1.4 * (time - middle) / (goes - comes); };
    // 0 when the train comes and when it goes, 1 in the middle at 23 seconds. Outside of that time
    // it would rise again, so it may only be asked for moments between the two.
    const Curve nearness = [=](double time) { return std::pow(std::cos(turn / 4 * side(time) / 0.7), 2); };
    Track far(seconds, true);
    for (auto [at, length] : {std::pair(10.0, 1.3), {11.7, 0.5}, {12.5, 1.9}})
        for (double pitch : {392.0, 466.2, 587.3})
            far.Add(Tone(length, [=](double time) { return pitch * (1 - 0.012 * time); }, {1, 0.3, 0.12}) *
                        Swell(length, 0.08, 0.4),
                    at, 0.6, side(at));
    const Wave joint = LowPass(Ring(0.2, 92, 0.04) + Band(Noise(0.06), Always(700), 1) * Swell(0.06, 0.002, 0.05), 800);
    // Four wheels in two pairs, 0.14 seconds apart within a pair, then a rest until the next
    // joint.
    for (double at = comes; at < goes; at += 0.98)
        for (double wheel : {0.0, 0.14, 0.42, 0.56})
            far.Add(joint, at + wheel, 4 * nearness(at), side(at));
    far.Echo(3, 0.4);
    return OverHum(far, 0.05, seconds, 240, 0.6);
}

// An orchestra tunes up behind tall windows: an oboe gives the note, and one after the other finds it. Then whoever
// leads it comes in, and gloves clap.
static Track Orchestra()
{
    constexpr double seconds = 48, comes = 30, bows = 8;
    const auto oboe = [](double pitch, double length) {
        return LowPass(Tone(length, Always(pitch), {0.6, 1, 0.8, 0.5, 0.3}), 1400) * Swell(length, 0.2, 0.4);
    };
    const auto strings = [](double pitch, double length)
    {
        // Starts 2.5 percent flat and creeps up to the note, trembling 5.5 times a second. The
        // second tone of the section stands 0.4 percent sharp all the time, so the two rub against
        // each other.
        const Curve found = [=](double time)
        { return pitch * (1 - 0.025 * std::exp(-time * 2) + 0.003 * std::sin(turn * 5.5 * time)); };
        const Wave section =
            Tone(length, found, {1, 0.6, 0.45, 0.3, 0.2}) + Tone(length, Always(pitch * 1.004), {1, 0.5, 0.35, 0.2});
        return LowPass(section, 850) * Swell(length, 0.5, 0.9);
    };
    Track hall(seconds, true);
    Try(hall, {{2.3, "D5", 4.4}, {11.9, "D5", 3.1}}, oboe, 0.2, 0.1);
    Try(hall,
        {{4.6, "D4", 4.9}, {6.5, "G4", 5.2}, {10.1, "D5", 3.7}, {13.4, "G4", 6.1}, {15.2, "D4", 5}, {20.9, "G4", 4.3}},
        strings, 0.3, -0.4);
    Try(hall,
        {{5.7, "D3", 5.8},
         {8.8, "G3", 4.7},
         {12.6, "C3", 5.5},
         {16.8, "G3", 6.2},
         {19.1, "D3", 5.9},
         {22.3, "G2", 4.6}},
        strings, 0.35, 0.4);
    // Steps of the golden ratio spread the claps evenly but without a beat. The root moves the
    // loudest moment to a quarter of the 8 seconds, at 32, so the applause swells fast and dies
    // away slowly.
    for (int i = 0; i < 560; ++i)
    {
        const double way = std::fmod(i * 0.618034, 1.0);
        hall.Add(Band(Noise(0.03), Always(700 + 30 * ((i * 17) % 23)), 1) * Swell(0.03, 0.001, 0.03),
                 comes + bows * way, 4 * std::sin(turn / 2 * std::sqrt(way)), 0.2 * ((i * 7) % 9 - 4));
    }
    hall.Echo(2.2, 0.35);
    return OverHum(hall, 0.08, seconds, 260, 0.5);
}

static Track Rain()
{
    constexpr double seconds = 24;
    Track track(seconds, true);
    const Filter fall = [](Wave wave) { return LowPass(HighPass(std::move(wave), 500), 3800); };
    AddNoise(track, seconds, fall, 0.5, 2, 0.2);
    for (int i = 0; i < 260; ++i)
    {
        // One of 61 pitches from 900 to 3120, each of which comes up before one returns.
        const double pitch = 900 + 37 * ((i * 29) % 61);
        track.Add(Ring(0.05, pitch, 0.006), std::fmod(i * 7.31, seconds), 0.1 + 0.02 * ((i * 13) % 7),
                  ((i * 17) % 9 - 4) * 0.2);
    }
    track.Echo(0.5, 0.1);
    return track;
}

// A fire in the hall of the mansion, and a tall clock beside it.
static Track Hearth()
{
    constexpr double seconds = 32;
    Track track(seconds, true);
    const Filter draught = [](Wave wave) { return LowPass(LowPass(std::move(wave), 240), 400); };
    AddNoise(track, seconds, draught, 2.2, 5, 0.5);
    for (int i = 0; i < 130; ++i)
    {
        // The cube keeps most crackles faint and a few loud: 26 of 53 gives 0.12, 52 of 53 gives
        // 0.94.
        const double loud = std::pow(((i * 37) % 53) / 53.0, 3);
        track.Add(Band(Noise(0.02), Always(900 + 50 * ((i * 11) % 40)), 0.8) * Swell(0.02, 0.0005, 0.02),
                  std::fmod(i * 5.177, seconds), 0.15 + loud, ((i * 7) % 5 - 2) * 0.15);
    }
    // One tick a second, high and low in turn. The length has to stay an even number of seconds,
    // or two high ticks would meet where the loop begins again.
    for (int i = 0; i < int(seconds); ++i)
        track.Add(Ring(0.15, i % 2 ? 410 : 520, 0.012) + Ring(0.05, 1900, 0.004) * 0.4, i, 0.16, 0.5);
    track.Echo(1.4, 0.15);
    return track;
}

// The functions are handed over uncalled, so making this list works out no sound. They are static,
// so a new loop can be reached from elsewhere only through an entry here.
std::vector<Recipe> CityLoops()
{
    return {
        {"evening", -37, Evening},     {"street", -40, Street},   {"roofs", -40, Roofs}, {"rain", -40, Rain},
        {"hearth", -40, Hearth},       {"harbour", -41, Harbour}, {"surf", -41, Surf},   {"square", -42, Square},
        {"cellar", -44, Cellar},       {"hammers", -42, Hammers}, {"wind", -41, Wind},   {"railway", -41, Railway},
        {"orchestra", -42, Orchestra},
    };
}
