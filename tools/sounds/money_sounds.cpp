#include "tools/sounds/instruments.h"
#include "tools/sounds/recipes.h"

// What comes in and goes out. With closed eyes the player knows which counter has grown; ten of a kind in a row are a
// rattle, so each is over in a moment.

static Track Closely(const Wave& wave)
{
    Track track(0.4);
    track.Add(wave);
    track.Echo(0.25, 0.03);
    return track;
}

static Track Gold(double pitch)
{
    return Closely(Ring(0.35, pitch, 0.045) + Ring(0.3, pitch * 1.49, 0.03) * 0.6 + Thud(190, 0.05) * 0.8);
}

static Track Silver(double pitch)
{
    return Closely(Ring(0.3, pitch, 0.03) + Ring(0.2, pitch * 1.62, 0.015) * 0.5);
}

static Track Roses(double speed)
{
    return Closely(HighPass(Paper(0.12 / speed), 1800) + Brush(0.06, 1.5) * 0.3);
}

// A spoon would be too much: two cups touch.
static Track Cups(double pitch)
{
    return Closely(Ring(0.25, pitch, 0.022) + Ring(0.2, pitch * 2.33, 0.012) * 0.5 + Thud(420, 0.02) * 0.3);
}

static Track Components(double pitch)
{
    Track track(0.4);
    for (const auto& [at, higher] : {std::pair(0.0, 1.0), {0.028, 1.31}, {0.05, 0.87}})
        track.Add(Ring(0.12, pitch * higher, 0.009) + Thud(520 * higher, 0.015) * 0.5, at, 1 - at * 8);
    track.Echo(0.25, 0.03);
    return track;
}

// The bell of the till, without its drawer.
static Track Till()
{
    Track track(0.9);
    track.Add(Thud(170, 0.06), 0, 0.5);
    track.Add(Ring(0.8, Pitch("C7"), 0.11) + Ring(0.4, Pitch("C7") * 2.76, 0.035) * 0.3, 0.03, 0.6);
    track.Echo(0.5, 0.06);
    return track;
}

// Money on a counter, under a flat hand.
static Track Payment()
{
    return Closely(Thud(240, 0.045) + Coin(2500) * 0.25);
}

std::vector<Recipe> MoneySounds()
{
    return {
        {"gold1", -29, [] { return Gold(1480); }},
        {"gold2", -29, [] { return Gold(1320); }},
        {"silver1", -29, [] { return Silver(4180); }},
        {"silver2", -29, [] { return Silver(4700); }},
        {"roses1", -29, [] { return Roses(1); }},
        {"roses2", -29, [] { return Roses(1.25); }},
        {"cups1", -29, [] { return Cups(1980); }},
        {"cups2", -29, [] { return Cups(2220); }},
        {"components1", -29, [] { return Components(2350); }},
        {"components2", -29, [] { return Components(2750); }},
        {"till", -25, Till},
        {"payment", -29, Payment},
    };
}
