#pragma once

#include "engine/scene/animation_clip.h"

#include <map>
#include <memory>
#include <optional>

// The name of a parameter or a state as a number, which is faster to ask for. The same on every run; 0 is none.
constexpr int AnimationHash(std::string_view name)
{
    std::uint32_t hash = 2166136261u;
    for (char letter : name)
        hash = (hash ^ std::uint8_t(letter)) * 16777619u;
    return name.empty() ? 0 : int(hash);
}

// A parameter or a state, by its name or by its hash.
struct AnimationName
{
    AnimationName(int hash) : hash(hash) {}
    AnimationName(std::string_view name) : hash(AnimationHash(name)), name(name) {}
    AnimationName(const std::string& name) : AnimationName(std::string_view(name)) {}
    AnimationName(const char* name) : AnimationName(std::string_view(name)) {}

    int hash;
    std::string_view name; // empty when it came as a hash

    std::string ToText() const { return name.empty() ? std::to_string(hash) : std::string(name); }
};

enum class AnimationParameterType
{
    Missing = -1,
    Float,
    Int,
    Bool,
    Trigger // on until a transition has used it
};

struct AnimationParameter
{
    std::string name;
    int hash = 0;
    AnimationParameterType type = AnimationParameterType::Missing;
    float value = 0; // at the beginning
};

// "Enabled", "!Enabled", "Level = 3", "Level != 3", "Speed > 0.1", "Speed < 0.1"
struct AnimationCondition
{
    int parameter = 0;
    char test = '!'; // =, ! (not equal), < or >
    float value = 0;

    bool IsMet(const std::vector<float>& parameters) const;
};

struct AnimationState;

struct AnimationTransition
{
    static void Describe(Class<AnimationTransition>& c);

    float RequiredLoops() const { return after.value_or(conditions.empty() ? 1 : 0); }

    Json whenJson;              // a condition, or a list of which all must hold
    std::optional<float> after; // how often the clip must have played; once where there is no condition
    float blend = 0;            // seconds in which the one state goes over into the other, whatever happens

    const AnimationState* target = nullptr;
    std::vector<AnimationCondition> conditions;
};

struct AnimationState
{
    static void Describe(Class<AnimationState>& c);

    Json clipJson; // the name of another clip than that of the state's own name
    float speed = 1;
    std::string tag;
    OrderedMap<std::string, Json> toJson;

    std::string name;
    int hash = 0;
    const AnimationClip* clip = nullptr; // without one it is over at once
    std::vector<AnimationTransition> transitions;
};

struct AnimationLayer
{
    static void Describe(Class<AnimationLayer>& c);

    OrderedMap<std::string, AnimationState> states; // it begins in the first
    OrderedMap<std::string, Json> anyJson;

    std::vector<AnimationTransition> transitions; // from every state
};

// A state machine of animations, read from content/animations/NAME.json: states, the clip that each of them plays, and
// the transitions between them.
//
//     { "parameters": { "Enabled": false, "Speed": 0.0, "Level": 1, "Hit": "trigger" },
//       "clips": {
//         "On": { "keys": { "CanvasGroup.alpha": [[0, 0], [0.2, 1]],
//                           "Frame/Object.scale": [[0, 0.9], [0.3, 1, "OutBack"]] },
//                 "events": [{ "at": 0.1, "call": ["PlayAudio", "PANEL_Open"] }] } },
//       "states": {
//         "Off":   { "to": { "On": "Enabled" } },
//         "On":    { "to": { "Off": { "when": ["!Enabled", "Level < 3"], "blend": 0.1 } } },
//         "Shake": { "to": { "On": {} } } },
//       "any": { "Shake": "Hit" } }
//
// A value that a state's clip doesn't key stands as it stood before the object was animated. More layers, with states
// of their own, lie above this one: "layers": { "7": { "states": … } }. The uppermost that keys a value decides.
// One that is "decorative" moves only limbs, lights and flags: where nobody looks, they keep still.
class AnimationController : public AnimationLayer
{
public:
    static void Describe(Class<AnimationController>& c);

    // Read once for all who use it. Faults are logged with file and line, and what they concern is left out.
    static std::shared_ptr<const AnimationController> Get(const std::string& name);
    static std::shared_ptr<const AnimationController> Build(const Json& json, std::string name);

    int FindParameter(int hash) const; // its place among them, or -1

    std::string name;
    bool decorative = false; // see Animator::SetSeen
    std::vector<AnimationParameter> parameters;
    OrderedMap<std::string, AnimationClip> clips;
    std::map<int, AnimationLayer> layers;    // above its own states, which are layer 0
    std::deque<AnimatedProperty> properties; // all that the clips move

private:
    void Prepare(ValueReader& reader);
    void Prepare(AnimationLayer& layer, ValueReader& reader);
    std::vector<AnimationTransition> ReadTransitions(const OrderedMap<std::string, Json>& to,
                                                     const AnimationLayer& layer, ValueReader& reader) const;
    std::optional<AnimationCondition> ReadCondition(std::string_view text) const;

    OrderedMap<std::string, Json> parametersJson;
};

// Fields of templates and settings name a controller.
template <>
struct ValueTypeFor<std::shared_ptr<const AnimationController>>
    : AssignableType<std::shared_ptr<const AnimationController>>
{
    std::string Name() const override { return "an animation controller"; }
    Json Write(const void* value) const override;
    void Read(void* value, const Json& json, ValueReader& reader) const override;
};
