/*
 * Makes a pair of recipes for each business, a greeting and a loop. A greeting is a list of waves
 * with their times; a loop is a function that fills a track of loopSeconds, mostly with AddGuests
 * for a steady murmur and AddNowAndThen for scattered single sounds. Greeting and Loop create the
 * track, have it filled and put the echo on last. The small functions between them supply the
 * waves, and many take an index so that repeats differ.
 */
#include "tools/sounds/instruments.h"
#include "tools/sounds/recipes.h"

#include <cmath>

// What a business sounds like: a short greeting when it is chosen, and a loop that goes on while the player looks at
// it.

static constexpr double loopSeconds = 8;

// Many people, none of whom can be understood.
static void AddGuests(Track& track, double volume, double pitch = 420)
{
    // Two separate noises, one for each side, so the murmur has width.
    for (double side : {-0.6, 0.6})
    {
        const Curve talk = [=](double time)
        {
            // Stays between 0.2 and 1. The factors 5 and 19 are whole numbers so that the swell is
            // back at its start when the loop comes round; 5.5 would leave a jump there. Adding
            // the side shifts one murmur against the other.
            return 0.6 + 0.25 * std::sin(turn * 5 * time / loopSeconds + side) +
                   0.15 * std::sin(turn * 19 * time / loopSeconds);
        };
        track.Add(EndlessNoise(loopSeconds, [=](Wave wave) { return Band(std::move(wave), Always(pitch), 1.2); }) *
                      talk,
                  0, volume, side);
    }
}

// The same thing every now and then, never quite in time.
static void AddNowAndThen(Track& track, int times, const std::function<Wave(int)>& sound, double volume)
{
    // Sounds are pushed back by 0, 0.69, 0.46 and 0.23 of their slot in turn. With 4 of them in 8
    // seconds they fall at 0, 3.38, 4.92 and 6.46. The push stays below one slot, so they keep
    // their order. Time, volume and side repeat after 4, 3 and 5 sounds, so the whole pattern
    // repeats only after 60.
    for (int i = 0; i < times; ++i)
        track.Add(sound(i), std::fmod(loopSeconds * (i + 0.23 * ((i * 7) % 4)) / times, loopSeconds),
                  volume * (0.6 + 0.2 * ((i * 5) % 3)), 0.3 * ((i * 3) % 5 - 2));
}

static Wave Cup(int i)
{
    // The remainders by 4 and by 3 give twelve different cups before one returns.
    return Ring(0.25, 2150 + 170 * (i % 4), 0.03) + Ring(0.2, 3420 + 90 * (i % 3), 0.02) * 0.5;
}

static Wave Steam(double seconds)
{
    // The last argument grows with the length, so a long hiss and a short one have the same shape:
    // 0.84 for 1.4 seconds, 0.3 for 0.5.
    return Band(Noise(seconds), Always(3600), 1.2) * Swell(seconds, 0.1, seconds * 0.6);
}

// The index is ignored but must be accepted, because AddNowAndThen passes one.
static Wave Chop(int)
{
    return Thud(420, 0.03);
}

static Wave Wrench(int i)
{
    return Ring(0.3, 870 + 60 * (i % 3), 0.04) + Ring(0.2, 2310, 0.02) * 0.5 + Thud(200, 0.05) * 0.5;
}

static Wave DeskBell()
{
    const double pitch = Pitch("Eb7");
    // The second ring is an octave higher, quieter and shorter, so the bell starts bright and ends
    // on its plain note.
    return Ring(1.1, pitch, 0.22) + Ring(0.6, pitch * 2, 0.08) * 0.4;
}

static Wave Crackle(int i)
{
    return HighPass(Noise(0.004), 1500 + 300 * (i % 4));
}

static Wave Chip(int i)
{
    return Ring(0.06, 1500 + 210 * (i % 4), 0.01) + Thud(500, 0.01) * 0.6;
}

static Track Greeting(double seconds, const std::vector<std::pair<double, Wave>>& sounds)
{
    Track track(seconds);
    for (const auto& [at, wave] : sounds)
        track.Add(wave, at);
    track.Echo(0.7, 0.1);
    return track;
}

static Track Loop(const std::function<void(Track&)>& fill)
{
    Track track(loopSeconds, true);
    fill(track);
    // After fill, so that whatever the loop added is echoed with it.
    track.Echo(0.8, 0.1);
    return track;
}

// Music from behind a door.
static Wave Muffled(double pitch, double seconds)
{
    // Takes a pitch and a length like an instrument, which lets Try play notes through it. The low
    // cut at 260 leaves little but the boom.
    return LowPass(Bass(pitch, seconds), 260);
}

static Wave FarPiano(double pitch, double seconds)
{
    return LowPass(Piano(pitch, seconds), 1500);
}

std::vector<Recipe> Trades()
{
    // The list is copied into the returned function, which is called after Trades has returned; a
    // reference would dangle. The waves in it are made at once, when Trades runs, while a loop's
    // waves are made only when its recipe is called.
    const auto greeting = [](double seconds, std::vector<std::pair<double, Wave>> sounds)
    { return [=] { return Greeting(seconds, sounds); }; };
    const auto loop = [](std::function<void(Track&)> fill) { return [=] { return Loop(fill); }; };
    return {
        {"cafe", -25, greeting(0.8, {{0, Cup(0)}, {0.12, Cup(2)}, {0.2, Steam(0.5) * 0.2}})},
        {"cafe_loop", -35,
         loop(
             [](Track& t)
             {
                 AddGuests(t, 0.5);
                 AddNowAndThen(t, 7, Cup, 0.25);
                 t.Add(Steam(1.4), 5, 0.08);
             })},
        {"kitchen", -25,
         greeting(0.9, {{0, Thud(300, 0.05)}, {0.08, Ring(0.5, 640, 0.08)}, {0.15, Steam(0.7) * 0.35}})},
        {"kitchen_loop", -35,
         loop(
             [](Track& t)
             {
                 // The same noise as the murmur elsewhere, but centred on 2600 and not 420, so it
                 // hisses like a pan.
                 AddGuests(t, 0.3, 2600);
                 AddNowAndThen(t, 26, Chop, 0.5);
                 AddNowAndThen(t, 4, Cup, 0.2);
             })},
        {"pharmacy", -25, greeting(1.1, {{0, Vibraphone(Pitch("Eb5"), 0.5)}, {0.18, Vibraphone(Pitch("C5"), 0.8)}})},
        {"pharmacy_loop", -35,
         loop(
             [](Track& t)
             {
                 AddGuests(t, 0.3);
                 AddNowAndThen(
                     t, 3, [](int) { return Paper(0.12); }, 0.7);
             })},
        {"garage", -25, greeting(0.9, {{0, Wrench(0)}, {0.16, Wrench(1)}, {0.28, Wrench(2)}})},
        {"garage_loop", -35,
         loop(
             [](Track& t)
             {
                 // Eleven sounds in 8 seconds are 0.73 seconds apart on average, and the index
                 // moves the wrench through 870, 930 and 990.
                 AddNowAndThen(t, 11, Wrench, 0.4);
                 AddGuests(t, 0.2, 180);
             })},
        {"inn", -25, greeting(1.2, {{0, DeskBell()}})},
        {"inn_loop", -35,
         loop(
             [](Track& t)
             {
                 AddGuests(t, 0.4, 330);
                 AddNowAndThen(t, 60, Crackle, 0.4);
             })},
        {"records", -25,
         greeting(
             1, {{0, Whoosh(0.16, 700, 2600)}, {0.18, Whoosh(0.14, 2400, 800)}, {0.4, Vibraphone(Pitch("G4"), 0.5)}})},
        {"records_loop", -35,
         loop(
             [](Track& t)
             {
                 Try(t, {{0.6, "G4", 1.1}, {1.9, "C5", 0.5}, {2.6, "Bb4", 1.8}, {5.4, "Eb4", 1.9}}, FarPiano, 0.8);
                 AddNowAndThen(t, 70, Crackle, 0.12);
             })},
        {"theatre", -25, greeting(1.1, {{0, Thud(140, 0.08)}, {0.22, Thud(140, 0.08)}, {0.44, Thud(120, 0.12)}})},
        {"theatre_loop", -35,
         loop(
             [](Track& t)
             {
                 AddGuests(t, 0.6, 500);
                 AddNowAndThen(
                     t, 5, [](int i) { return FarPiano(Pitch(i % 2 ? "G4" : "D4"), 0.7); }, 0.3);
             })},
        {"club", -25,
         greeting(0.9, {{0, Bass(Pitch("Eb2"), 0.3)}, {0.25, Bass(Pitch("G2"), 0.3)}, {0.25, Brush(0.2)}})},
        {"club_loop", -35,
         loop(
             [](Track& t)
             {
                 Try(t, {{0.4, "C2", 1.5}, {1.5, "G2", 1.3}, {3.7, "Eb2", 1.9}, {6.2, "G2", 0.7}}, Muffled);
                 AddGuests(t, 0.2);
             })},
        {"motel", -25,
         greeting(0.7, {{0, Ring(0.2, 3100, 0.03)}, {0.07, Ring(0.2, 3900, 0.03)}, {0.15, Ring(0.2, 3400, 0.03)}})},
        {"motel_loop", -35,
         loop(
             [](Track& t)
             {
                 // At 120 a second the hum makes exactly 960 turns in 8 seconds, so its end meets
                 // its beginning. A pitch that gives no whole number would click at the seam.
                 t.Add(Tone(loopSeconds, Always(120), {0.6, 0.4, 0.3, 0.2}), 0, 0.25);
                 AddNowAndThen(
                     t, 24, [](int) { return Ring(0.05, 4300, 0.012); }, 0.2);
             })},
        {"pumps", -25, greeting(1.6, {{0, DeskBell() * 0.8}, {0.2, DeskBell()}})},
        {"pumps_loop", -35,
         loop(
             [](Track& t)
             {
                 AddGuests(t, 0.3, 150);
                 AddNowAndThen(
                     t, 30, [](int i) { return Thud(230 + 30 * (i % 3), 0.03); }, 0.3);
             })},
        {"lounge", -25,
         greeting(1.3, {{0, Piano(Pitch("C4"), 1)}, {0.05, Piano(Pitch("Eb4"), 1)}, {0.1, Piano(Pitch("Bb4"), 1)}})},
        {"lounge_loop", -35,
         loop(
             [](Track& t)
             {
                 Try(t, {{0.9, "C4", 1.9}, {1.3, "G4", 1.5}, {4.2, "Eb4", 2.2}, {6.7, "D4", 1.1}}, FarPiano, 0.8);
                 AddGuests(t, 0.2, 350);
             })},
        {"casino", -25,
         greeting(1, {{0, Chip(0)}, {0.07, Chip(1)}, {0.13, Chip(2)}, {0.2, Coin(1900)}, {0.32, Coin(2300)}})},
        {"casino_loop", -35,
         loop(
             [](Track& t)
             {
                 AddGuests(t, 0.5);
                 AddNowAndThen(t, 34, Chip, 0.25);
                 // The index climbs from 0 to 2, so the coins ring at 1800, 2000 and 2200.
                 AddNowAndThen(
                     t, 3, [](int i) { return Coin(1800 + 200 * i); }, 0.3);
             })},
    };
}
