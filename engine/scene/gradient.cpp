/*
 * Blends colour and alpha from two independent lists of keys and joins them in Evaluate. JSON has
 * a single list for both: Read puts every key into both lists, and Write samples the gradient at
 * all times that occur in either.
 */
#include "engine/scene/gradient.h"

#include "engine/core/text.h"
#include "engine/scene/keys.h"
#include "engine/scene/scene_value_types.h"

#include <set>

template <class T>
static T ValueAt(const std::vector<Gradient::Key<T>>& keys, float time)
{
    // KeysAround needs at least one key. T(1) is white for colours and opaque for alphas.
    if (keys.empty())
        return T(1);
    auto [a, b, part] = KeysAround(keys, time);
    return a.value + (b.value - a.value) * part;
}

glm::vec4 Gradient::Evaluate(float time) const
{
    return {ValueAt(colors, time), ValueAt(alphas, time)};
}

Json ValueTypeFor<Gradient>::Write(const void* value) const
{
    auto& gradient = *static_cast<const Gradient*>(value);
    // The set sorts the times and merges shared ones. Colours at 0 and 1 with alphas at 0 and 0.5
    // give three keys; the one at 0.5 gets the blended colour.
    std::set<float> times;
    for (const auto& key : gradient.colors)
        times.insert(key.time);
    for (const auto& key : gradient.alphas)
        times.insert(key.time);
    Json list = Json::NewArray();
    for (float time : times)
        list.Add(Json(Json::Array{time, ToJson(gradient.Evaluate(time))}));
    return list;
}

void ValueTypeFor<Gradient>::Read(void* value, const Json& json, ValueReader& reader) const
{
    if (!json.IsArray() && !json.IsNull())
        return reader.Problem(json, Format("expected the colours of a gradient, found {0}", json.KindName()));
    // Filled aside, so that a malformed key returns before the old gradient is touched.
    Gradient gradient;
    for (const Json& key : json.Elements())
    {
        if (key.Elements().size() != 2 || !key.Elements()[0].IsNumber())
            return reader.Problem(key, "expected a key of a gradient: [time, colour]");
        float time = float(key.Elements()[0].AsDouble());
        glm::vec4 color(1);
        FromJson(color, key.Elements()[1], reader);
        gradient.colors.push_back({time, color});
        gradient.alphas.push_back({time, color.a});
    }
    SortKeys(gradient.colors);
    SortKeys(gradient.alphas);
    *static_cast<Gradient*>(value) = std::move(gradient);
}
