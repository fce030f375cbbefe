/*
 * Builds the noises of a fight as recipes: a name, a loudness and a function that makes a Track
 * when it is called. Apart from Steps and Rumble, the sound functions layer short waves at chosen
 * times and then call Echo once, last, over the whole. FightSounds writes part of the list by hand
 * and derives the rest from tables. The functions run after it has returned, so whatever they
 * capture must outlive its loops.
 */
#include "tools/sounds/instruments.h"
#include "tools/sounds/recipes.h"

#include <algorithm>
#include <cmath>

// Fights on a stage of card: shots pop, nobody speaks, and shoes are made of leather.

struct Gun
{
    const char* name;
    double pitch; // of its body
    double crack; // how bright it is
    double tail;  // seconds in which the street answers
    int bullets = 1;
    double pause = 0; // between them
};
static constexpr Gun guns[] = {
    {"handgun", 170, 1700, 0.16}, {"smg", 210, 2100, 0.08, 3, 0.075}, {"shotgun", 95, 1100, 0.34},
    {"rifle", 130, 1500, 0.28},   {"sniper_rifle", 115, 2400, 0.5},   {"assault_rifle", 150, 1600, 0.12, 3, 0.095},
};

// The better the gun, the more there is below and above the pop. Enemies shoot behind a curtain.
static Track Shot(const Gun& gun, int rarity, bool isEnemy)
{
    Track track(0.75 + gun.tail);
    for (int i = 0; i < gun.bullets; ++i)
    {
        // Three layers: a bright crack, the body and a dull tail. Rarity makes the body longer and
        // louder: 0.1 s at 0.8 for rarity 0, 0.16 s at 1.16 for rarity 3.
        Wave shot = Band(Noise(0.05), Always(gun.crack), 1.2) * Swell(0.05, 0.001, 0.049) +
                    Thud(gun.pitch, 0.1 + 0.02 * rarity) * (0.8 + 0.12 * rarity) +
                    LowPass(Noise(gun.tail), 700) * Swell(gun.tail, 0.003, gun.tail) * 0.5;
        if (rarity > 0)
            shot = shot + Thud(gun.pitch / 2, 0.16) * (0.25 * rarity);
        if (rarity > 1)
            shot = shot + Ring(0.2, gun.pitch * 9.3, 0.03) * (0.06 * rarity);
        // Bullets may overlap: the smg fires at 0, 0.075 and 0.15 s, while each tail lasts 0.08 s.
        track.Add(isEnemy ? LowPass(shot, 900) : shot, gun.pause * i, i == 0 ? 1 : 0.85);
    }
    track.Echo(0.6 + 0.1 * rarity, 0.08);
    return track;
}

// Somebody growls into a muted horn: the hand before it opens and closes again.
static Track Growl(double seconds, double from, double to, double openness)
{
    // Glides by equal ratios, as the ear measures pitch: from 218.4 to 84, half the time gives
    // about 135, not 151. Both ends must be above zero.
    const Curve pitch = [=](double time) { return from * std::pow(to / from, time / seconds); };
    const Curve throat = [](double time) { return 0.7 + 0.3 * std::sin(turn * 27 * time); };
    // Half a turn over the whole growl, so the filter starts at 420, peaks halfway and comes back.
    // The peak is 1320 for openness 1 and 960 for 0.6.
    const Curve hand = [=](double time) { return 420 + 900 * openness * std::sin(turn / 2 * time / seconds); };
    std::vector<double> partials;
    for (int partial = 1; partial <= 14; ++partial)
        partials.push_back(std::pow(partial, -0.9));
    const Wave voice = Tone(seconds, pitch, partials) * throat + Noise(seconds) * 0.08;
    Track track(seconds + 0.3);
    track.Add(Band(voice, hand, 0.7) * Swell(seconds, 0.03, seconds * 0.6));
    track.Echo(0.4, 0.05);
    return track;
}

// The scuff is filtered at nine times the thud's pitch, so one number moves the whole shoe: 150
// gives 1350, and 112 a heavier foot at 1008.
static Track Step(double pitch)
{
    Track track(0.3);
    track.Add(Thud(pitch, 0.045) + Band(Noise(0.05), Always(pitch * 9), 1.2) * Swell(0.05, 0.004, 0.045) * 0.5);
    track.Add(Thud(pitch * 1.3, 0.03), 0.055, 0.4); // heel, then toe
    track.Echo(0.25, 0.04);
    return track;
}

// The slide goes back, and home.
static Track CockedGun()
{
    Track track(0.6);
    // The pitch also decides the time: above 2000 it sounds at once, otherwise at 0.16 s. Keep the
    // two on different sides of that number, or both clicks fall together.
    for (double pitch : {2100.0, 1500.0})
        track.Add(Band(Noise(0.06), Always(pitch), 1.2) * Swell(0.06, 0.002, 0.055) +
                      Ring(0.12, pitch * 1.7, 0.02) * 0.3 + Thud(pitch / 9, 0.04) * 0.5,
                  pitch > 2000 ? 0 : 0.16);
    track.Echo(0.3, 0.05);
    return track;
}

static Track Steps()
{
    Track track(1);
    int foot = 0;
    // Feet land at 0, 0.17, 0.34 and 0.51 s. Step brings its own echo, so none is added here.
    for (double pitch : {150.0, 170.0, 145.0, 165.0})
        track.Add(Step(pitch), 0.17 * foot++);
    return track;
}

// A heap of coat, hat and shoes.
static Track Knockdown()
{
    Track track(0.8);
    track.Add(Paper(0.2), 0, 0.4);
    track.Add(Thud(90, 0.16), 0.12);
    track.Add(Thud(140, 0.08), 0.27, 0.5);
    track.Echo(0.5, 0.06);
    return track;
}

static Track Ricochet()
{
    const Curve fall = [](double time) { return 2600 * std::exp(-time * 3.2); };
    Track track(0.6);
    track.Add(Tone(0.4, fall, {1, 0.3}) * Swell(0.4, 0.004, 0.39) + Ring(0.1, 3900, 0.012) * 0.5);
    track.Echo(0.5, 0.08);
    return track;
}

// A blow that tells: the drum, and above it the horns.
static Track Hit(double pitch, std::initializer_list<const char*> notes)
{
    Track track(0.9);
    track.Add(Thud(pitch, 0.14));
    for (const char* note : notes)
        track.Add(Horn(Pitch(note), 0.3, 1.8), 0.01, 0.3);
    track.Echo(0.6, 0.08);
    return track;
}

static Track Boss()
{
    Track track(2.6);
    // C with a tritone and a major seventh above it: a chord that doesn't come to rest.
    for (const char* note : {"C3", "Gb3", "B3"})
        track.Add(Horn(Pitch(note), 1.7, 1.3), 0.1, 0.35);
    track.Add(Bass(Pitch("C2"), 2), 0.1, 0.6);
    track.Add(Thud(60, 0.4), 0.1, 0.8);
    track.Echo(1.2, 0.12);
    return track;
}

// The clock runs faster, by one tick more each.
static Track Ticks(int count)
{
    Track track(0.5);
    // Each tick is three semitones above the last: G5, Bb5, Db6 for a count of 3. Dividing by 12.0
    // keeps the fraction, which whole numbers would drop.
    for (int i = 0; i < count; ++i)
        track.Add(Marimba(Pitch("G5") * std::pow(2, i * 3 / 12.0)), 0.06 * i);
    track.Echo(0.3, 0.04);
    return track;
}

// A burning fuse flies past.
static Track DynamiteThrown()
{
    constexpr double seconds = 0.6;
    const Curve sputter = [](double time) { return 0.6 + 0.4 * std::sin(turn * 31 * time + 5 * std::sin(time * 47)); };
    Track track(0.9);
    track.Add(Whoosh(0.4, 350, 1300), 0, 0.7);
    track.Add(HighPass(Noise(seconds), 2500) * sputter * Swell(seconds, 0.1, 0.15), 0, 0.25,
              [](double time) { return 0.5 - 1.6 * time; });
    track.Echo(0.4, 0.05);
    return track;
}

// The whole stage trembles, and splinters come down.
static Track DynamiteBursts()
{
    Track track(2.4);
    track.Add(Thud(48, 0.7) + Band(Noise(0.09), Always(1300), 1.3) * Swell(0.09, 0.001, 0.088) * 0.9);
    track.Add(LowPass(Noise(1.5), 420) * Swell(1.5, 0.01, 1.48), 0, 1.6);
    // Remainders scatter the splinters without chance, so the pattern is the same in each run.
    // Multiplying by 5 modulo 7 visits seven different pitches, 260 to 542, before one returns,
    // and the sides run from -0.8 to 0.8. The volume falls from 0.12 to 0.029 at the last splinter
    // and would drop below zero from a nineteenth on.
    for (int i = 0; i < 14; ++i)
        track.Add(Thud(260 + 47 * ((i * 5) % 7), 0.03) + Band(Noise(0.03), Always(1500), 1) * Swell(0.03, 0.001, 0.028),
                  0.45 + 0.09 * i + 0.03 * ((i * 3) % 4), 0.12 - 0.007 * i, 0.2 * ((i * 4) % 9 - 4));
    track.Echo(1.3, 0.14);
    return track;
}

// Fireworks over a roof far away
static Track RocketsRise()
{
    Track track(1.2);
    for (double start : {0.0, 0.09, 0.22}) // nobody lights them all at once
    {
        const Curve climb = [=](double time) { return 900 + 1500 * time + 220 * start; };
        track.Add((Tone(0.7, climb, {1, 0.2}) * 0.25 + Band(Noise(0.7), climb, 0.8)) * Swell(0.7, 0.06, 0.6), start,
                  0.6, 3 * start - 0.3);
    }
    track.Echo(0.9, 0.12);
    return track;
}

static Track RocketBursts(double pitch)
{
    Track track(1.7);
    track.Add(Thud(pitch, 0.2) + LowPass(Noise(0.4), 600) * Swell(0.4, 0.002, 0.39) * 0.7);
    // Scattered like the splinters, over 11 pitches from 2300 to 3600. Losing 0.009 each time, the
    // thirtieth crackle still has 0.039.
    for (int i = 0; i < 30; ++i) // it crackles
        track.Add(Band(Noise(0.012), Always(2300 + 130 * ((i * 7) % 11)), 0.8), 0.25 + 0.03 * i + 0.011 * ((i * 5) % 3),
                  0.3 - 0.009 * i, 0.2 * ((i * 4) % 9 - 4));
    track.Echo(1.2, 0.15);
    return track;
}

// The floor under a hit.
static Track Rumble()
{
    Track track(0.5);
    track.Add(LowPass(Noise(0.35), 160) * Swell(0.35, 0.01, 0.34));
    return track;
}

// What a perk or a skill does is heard before it is seen: good things rise, and harm falls.
struct SkillSound
{
    const char* name;
    const char* notes;
    double step;
    Instrument instrument;
    double drum = 0; // its pitch; 0: none
};
// Horn takes a third number, so it has to be wrapped to fit Instrument. The recipes refer to these
// rows later, so the table must stay static.
static const SkillSound skillSounds[] = {
    {"healing", "C5 Eb5 G5 C6", 0.07, Vibraphone},
    {"damage", "G3 C4 | G4", 0.06, [](double pitch, double seconds) { return Horn(pitch, seconds, 2.2); }, 80},
    {"defence", "C3 G3 C4", 0.05, Piano, 120},
    {"luck", "Eb5 Ab5 C6 Eb6 Ab6", 0.045, [](double pitch, double seconds) { return Marimba(pitch, seconds); }},
    {"energy", "A3 D4 G4 C5 F5", 0.05, Piano},
    {"harm", "Eb4 D4 | Ab3", 0.08, [](double pitch, double seconds) { return Horn(pitch, seconds, 1.6); }, 65},
};

static Track Skill(const SkillSound& sound)
{
    Track track(1.1);
    // Notes are held 0.35 s beyond their step and ring into each other: a healing note of 0.07 s
    // is asked to last 0.42 s.
    const Instrument lasting = [&](double pitch, double seconds) { return sound.instrument(pitch, seconds + 0.35); };
    Play(track, {sound.notes, sound.step}, lasting);
    if (sound.drum > 0)
        track.Add(Thud(sound.drum, 0.18), 0, 0.9);
    track.Add(Whoosh(0.35, 500, 2400), 0, 0.25);
    track.Echo(0.6, 0.1);
    return track;
}

std::vector<Recipe> FightSounds()
{
    std::vector<Recipe> recipes{
        {"step1", -33, [] { return Step(150); }},
        {"step2", -33, [] { return Step(170); }},
        {"step3", -33, [] { return Step(138); }},
        {"step4", -33, [] { return Step(160); }},
        {"steps", -33, Steps},
        {"foot_down", -27, [] { return Step(112); }},
        {"cocked_gun", -25, CockedGun},
        {"knockdown", -25, Knockdown},
        {"ricochet", -29, Ricochet},
        {"critical_hit", -23,
         [] {
             return Hit(110, {"G4", "D5"});
         }},
        {"strong_hit", -23,
         [] {
             return Hit(90, {"C4", "Eb4"});
         }},
        {"boss", -23, Boss},
        {"faster0", -28, [] { return Ticks(1); }},
        {"faster1", -28, [] { return Ticks(2); }},
        {"faster2", -28, [] { return Ticks(3); }},
        {"rumble", -33, Rumble},
        {"dynamite_thrown", -27, DynamiteThrown},
        {"dynamite_bursts", -22, DynamiteBursts},
        {"rockets_rise", -29, RocketsRise},
        {"rocket_bursts1", -27, [] { return RocketBursts(92); }},
        {"rocket_bursts2", -27, [] { return RocketBursts(76); }},
    };
    // sound can be caught by reference because it stands for a row of the static table, which is
    // still there when the recipe runs after the loop.
    for (const SkillSound& sound : skillSounds)
        recipes.push_back({"skill_" + std::string(sound.name), -25, [&] { return Skill(sound); }});
    // Six guns, four rarities and two sides make 48 recipes, named like smg2 and smg2_enemy. Here
    // everything is copied, since rarity and isEnemy end with the loops.
    for (const Gun& gun : guns)
        for (int rarity = 0; rarity < 4; ++rarity)
            for (bool isEnemy : {false, true})
                recipes.push_back({std::string(gun.name) + std::to_string(rarity) + (isEnemy ? "_enemy" : ""),
                                   isEnemy ? -28.0 : -26.0, [=] { return Shot(gun, rarity, isEnemy); }});
    struct Voices
    {
        const char* name;
        double pitch;
        double openness;
    };
    // Only the first entry names its type, and the others follow it. The list is gone after the
    // loop, so pitch and openness are copied into locals for the recipes to capture.
    for (const Voices& voices :
         {Voices{"capo", 150, 1}, {"capo_woman", 262, 1.5}, {"enemy", 105, 0.6}, {"enemy_woman", 196, 0.9}})
        for (int variant = 1; variant <= 3; ++variant)
        {
            // Variants lie 12, 24 and 36 percent above the voice's pitch. capo1 is at 168, so its
            // hurt glides from 210 to 168 and its fall from 218.4 to 84.
            const double pitch = voices.pitch * (1 + 0.12 * variant), openness = voices.openness;
            const std::string who = voices.name + std::to_string(variant);
            recipes.push_back({who + "_hurt", -28, [=] { return Growl(0.28, pitch * 1.25, pitch, openness); }});
            recipes.push_back({who + "_falls", -26, [=] { return Growl(0.75, pitch * 1.3, pitch / 2, openness); }});
        }
    return recipes;
}
