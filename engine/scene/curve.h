#pragma once

#include "engine/core/value_type.h"

#include <limits>
#include <vector>

struct CurveKey
{
    static constexpr float straight = std::numeric_limits<float>::quiet_NaN(); // towards the neighbour

    float time = 0;
    float value = 0;
    float inSlope = straight; // just before the key, and just after it
    float outSlope = straight;
};

// A value that designers draw over time. Content lists its keys: [time, value] with straight lines between them,
// [time, value, slope] where the curve is smooth, or [time, value, slope before, slope after].
class Curve
{
public:
    Curve() = default;
    explicit Curve(std::vector<CurveKey> keys);

    float Evaluate(float time) const; // before the first and after the last key it stands still; 0 without keys
    float LastTime() const { return keys.empty() ? 0 : keys.back().time; }
    const std::vector<CurveKey>& Keys() const { return keys; }

private:
    std::vector<CurveKey> keys; // in order of their times, all slopes as numbers
};

template <>
struct ValueTypeFor<Curve> : AssignableType<Curve>
{
    std::string Name() const override { return "a curve"; }
    Json Write(const void* value) const override;
    void Read(void* value, const Json& json, ValueReader& reader) const override;
};
