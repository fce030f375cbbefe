/*
 * Stores a curve as keyframes and evaluates it with cubic pieces. The constructor sorts the keys
 * and turns missing slopes into numbers, so Evaluate needs just the two keys around a time. Read
 * goes through the same constructor and assigns the result last, so a bad key leaves the old curve
 * as it was.
 */
#include "engine/scene/curve.h"

#include "engine/core/text.h"
#include "engine/scene/keys.h"

#include <cmath>

Curve::Curve(std::vector<CurveKey> unsorted) : keys(std::move(unsorted))
{
    SortKeys(keys);
    for (size_t i = 0; i < keys.size(); ++i)
    {
        CurveKey& key = keys[i];
        auto slopeTo = [&key](const CurveKey& other)
        { return other.time == key.time ? 0 : (other.value - key.value) / (other.time - key.time); };
        // NaN marks a slope that was left out. Keys (0, 1) and (2, 5) give each other slope 2,
        // which makes the piece between them a straight line.
        if (std::isnan(key.inSlope))
            key.inSlope = i > 0 ? slopeTo(keys[i - 1]) : 0;
        if (std::isnan(key.outSlope))
            key.outSlope = i + 1 < keys.size() ? slopeTo(keys[i + 1]) : 0;
    }
}

float Curve::Evaluate(float time) const
{
    if (keys.empty())
        return 0;
    auto [a, b, t] = KeysAround(keys, time);
    float u = 1 - t;
    // A Hermite cubic. Slopes are per unit of time, hence the factor of the span's length. Beyond
    // the ends that length and t are 0, which leaves the key's value.
    return u * u * (1 + 2 * t) * a.value + t * t * (3 - 2 * t) * b.value +
           t * u * (b.time - a.time) * (u * a.outSlope - t * b.inSlope);
}

Json ValueTypeFor<Curve>::Write(const void* value) const
{
    Json list = Json::NewArray();
    for (const CurveKey& key : static_cast<const Curve*>(value)->Keys())
        list.Add(Json(Json::Array{key.time, key.value, key.inSlope, key.outSlope}));
    return list;
}

void ValueTypeFor<Curve>::Read(void* value, const Json& json, ValueReader& reader) const
{
    if (!json.IsArray() && !json.IsNull())
        return reader.Problem(json, Format("expected the keys of a curve, found {0}", json.KindName()));
    std::vector<CurveKey> keys;
    for (const Json& element : json.Elements())
    {
        std::vector<float> numbers;
        for (const Json& number : element.Elements())
            if (number.IsNumber())
                numbers.push_back(float(number.AsDouble()));
        // The last test catches elements that aren't numbers, as the loop skipped them.
        if (numbers.size() < 2 || numbers.size() > 4 || numbers.size() != element.Elements().size())
            return reader.Problem(element,
                                  "expected a key of a curve: [time, value], with its slopes where it is smooth");
        CurveKey key{numbers[0], numbers[1]};
        // With three numbers back() is numbers[2], so one slope serves both sides.
        if (numbers.size() > 2)
            key.inSlope = numbers[2], key.outSlope = numbers.back();
        keys.push_back(key);
    }
    *static_cast<Curve*>(value) = Curve(std::move(keys));
}
