#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <vector>

// A generator of random numbers. The same seed always gives the same numbers.
class Random
{
public:
    explicit Random(int seed) { Seed(seed); }
    virtual ~Random() = default;

    int Int(int from, int to);         // from ≤ number < to; `from` when there is none
    float Float(float from, float to); // both ends can come up
    glm::vec2 InUnitCircle();

    void Seed(int seed) { state = std::uint32_t(seed); }
    std::uint64_t State() const { return state; }
    void Restore(std::uint64_t saved) { state = saved; }

protected:
    // All 32-bit numbers are equally likely; every other draw is made from one or two of these.
    virtual std::uint32_t Next();

private:
    std::uint64_t state = 0;
};

// The generator that the whole game draws from, seeded anew each time the program starts.
Random& SharedRandom();

// Replaces the shared generator while it lives, for tests. Each number lies at the next of these places in its range,
// from 0 for the first possible one to 1 for the last, and over again.
class FixedRandom : public Random
{
public:
    explicit FixedRandom(std::vector<double> places);
    ~FixedRandom() override;
    FixedRandom(const FixedRandom&) = delete;
    FixedRandom& operator=(const FixedRandom&) = delete;

private:
    std::uint32_t Next() override;

    std::vector<double> places;
    size_t drawn = 0;
    Random* outer;
};
