/*
 * Makes each draw from the 32-bit numbers of the virtual Next(), so FixedRandom steers Int, Float
 * and InUnitCircle by overriding that one method. SharedRandom() hands out the FixedRandom in
 * place, or else its own generator.
 */
#include "engine/core/random.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <random>

static constexpr std::uint32_t highest = std::numeric_limits<std::uint32_t>::max();

static Random* replacement = nullptr;

Random& SharedRandom()
{
    static Random random{int(std::random_device()())};
    return replacement ? *replacement : random;
}

// Splitmix64: one 64-bit counter, well mixed, so any seed is a good one.
std::uint32_t Random::Next()
{
    std::uint64_t mixed = state += 0x9E3779B97F4A7C15;
    mixed = (mixed ^ mixed >> 30) * 0xBF58476D1CE4E5B9;
    mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EB;
    return std::uint32_t((mixed ^ mixed >> 31) >> 32);
}

int Random::Int(int from, int to)
{
    if (to <= from)
        return from;
    std::uint64_t count = std::int64_t(to) - from;
    // The product fits in 64 bits: for Int(0, 6) a draw of 2147483648 gives 3.
    return int(from + std::int64_t(count * Next() >> 32));
}

float Random::Float(float from, float to)
{
    double place = double(Next()) / highest;
    return float(from + (double(to) - from) * place);
}

glm::vec2 Random::InUnitCircle()
{
    float angle = Float(0, 2 * std::numbers::pi_v<float>);
    float distance = std::sqrt(Float(0, 1)); // the outer rings are longer
    return {distance * std::cos(angle), distance * std::sin(angle)};
}

FixedRandom::FixedRandom(std::vector<double> places) : Random(0), places(std::move(places)), outer(replacement)
{
    replacement = this;
}

FixedRandom::~FixedRandom()
{
    // Nested replacements must end in reverse order, so that outer still lives here.
    replacement = outer;
}

std::uint32_t FixedRandom::Next()
{
    double place = places[drawn++ % places.size()];
    // Rounded up, so that place 1/3 in Int(0, 3) gives 1 and not 0; place 1 is capped at the
    // highest number.
    return std::uint32_t(std::min(std::ceil(place * 4294967296.0), double(highest)));
}
