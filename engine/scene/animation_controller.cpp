/*
 * Loads animation controllers from content and links their parts, so that states, clips and
 * parameters needn't be looked up by name while they play. Get shares one controller for each
 * name; Build reads the plain fields first, then Prepare resolves what was kept as JSON.
 * Transitions end up with pointers to states and conditions with indices of parameters. These
 * pointers lead into the controller itself, so it must not be copied, nor its states or clips
 * changed, once it is prepared.
 */
#include "engine/scene/animation_controller.h"

#include "engine/core/content.h"
#include "engine/core/errors.h"
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"

DESCRIBE(AnimationTransition)
{
    // Kept as JSON, because a condition can be resolved only when the parameters are known.
    c.Field("when", &AnimationTransition::whenJson);
    FIELDS(after, blend);
}

DESCRIBE(AnimationState)
{
    c.Field("clip", &AnimationState::clipJson);
    FIELDS(speed, tag);
    c.Field("to", &AnimationState::toJson);
}

DESCRIBE(AnimationLayer)
{
    FIELDS(states);
    c.Field("any", &AnimationLayer::anyJson);
}

DESCRIBE(AnimationController)
{
    c.Extends<AnimationLayer>();
    FIELDS(decorative);
    c.Field("parameters", &AnimationController::parametersJson);
    FIELDS(clips, layers);
}

// Takes the current values in the order of the controller's parameters, since the condition holds
// an index. Equality is exact, also for fractions.
bool AnimationCondition::IsMet(const std::vector<float>& parameters) const
{
    float actual = parameters[parameter];
    switch (test)
    {
    case '=':
        return actual == value;
    case '<':
        return actual < value;
    case '>':
        return actual > value;
    default:
        return actual != value;
    }
}

std::shared_ptr<const AnimationController> AnimationController::Get(const std::string& name)
{
    // Weak pointers let a controller go with its last user; the next Get then builds it again.
    // When Build throws, the entry stays empty and a later call tries once more.
    static std::map<std::string, std::weak_ptr<const AnimationController>> inUse;
    std::shared_ptr<const AnimationController> controller = inUse[name].lock();
    if (!controller)
        inUse[name] = controller = Build(Content::ReadJson("animations/" + name + ".json"), name);
    return controller;
}

std::shared_ptr<const AnimationController> AnimationController::Build(const Json& json, std::string name)
{
    auto made = std::make_shared<AnimationController>();
    made->name = std::move(name);
    ValueReader reader;
    FromJson(*made, json, reader);
    made->Prepare(reader);
    return made;
}

void AnimationController::Prepare(ValueReader& reader)
{
    // Parameters come first, because the conditions of all layers are looked up among them.
    for (const auto& [parameterName, json] : parametersJson)
    {
        using enum AnimationParameterType;
        // Integers are asked for before numbers in general, so 3 makes an Int and 3.5 a Float.
        AnimationParameterType type = json.IsBool()                ? Bool
                                      : json.IsInteger()           ? Int
                                      : json.IsNumber()            ? Float
                                      : json.AsText() == "trigger" ? Trigger
                                                                   : Missing;
        if (type == Missing)
            reader.Problem(json, "expected where the parameter begins: a flag, a number or \"trigger\"");
        float value = json.IsBool() ? json.AsBool() : float(json.AsDouble());
        parameters.push_back({parameterName, AnimationHash(parameterName), type, value});
    }
    for (auto& [clipName, clip] : clips)
        clip.Prepare(properties, reader);
    // The controller is a layer itself, with states of its own beside those in layers.
    Prepare(*this, reader);
    for (auto& [number, layer] : layers)
        Prepare(layer, reader);
}

void AnimationController::Prepare(AnimationLayer& layer, ValueReader& reader)
{
    for (auto& [stateName, state] : layer.states)
    {
        state.name = stateName;
        state.hash = AnimationHash(stateName);
        // Without "clip" a state plays the clip of its own name, and may have none at all. Only a
        // clip that is named but missing is a problem.
        auto clip = clips.find(state.clipJson.IsNull() ? stateName : state.clipJson.AsText());
        if (clip != clips.end())
            state.clip = &clip->second;
        else if (!state.clipJson.IsNull())
            reader.Problem(state.clipJson, Format("there is no clip '{0}'", state.clipJson.AsText()));
        // The fields of the whole layer have been read by now, so a transition can lead to a state
        // further down in the content.
        state.transitions = ReadTransitions(state.toJson, layer, reader);
    }
    layer.transitions = ReadTransitions(layer.anyJson, layer, reader);
}

std::vector<AnimationTransition> AnimationController::ReadTransitions(const OrderedMap<std::string, Json>& to,
                                                                      const AnimationLayer& layer,
                                                                      ValueReader& reader) const
{
    std::vector<AnimationTransition> transitions;
    for (const auto& [stateName, json] : to)
    {
        // Looked up in the same layer only; a transition can't lead into another one.
        auto target = layer.states.find(stateName);
        if (target == layer.states.end())
        {
            reader.Problem(json, Format("there is no state '{0}'", stateName));
            continue;
        }
        AnimationTransition transition;
        transition.target = &target->second;
        // The short form gives just the condition, as in "Run": "speed>0.5"; the object form can
        // add "after" and "blend".
        if (json.IsObject())
            ClassOf<AnimationTransition>().ReadFields(&transition, json, reader);
        else
            transition.whenJson = json;

        const Json& when = transition.whenJson;
        bool understood = true;
        // A list gives a condition for each of its texts, a single text gives one. Without "when"
        // there are none, and the transition is kept.
        for (const Json& text : when.IsNull() || when.IsArray() ? when.Elements() : Json::Array{when})
        {
            std::optional<AnimationCondition> condition = ReadCondition(text.AsText());
            if (condition)
                transition.conditions.push_back(*condition);
            else
                reader.Problem(text, Format("'{0}' is no condition on a parameter", text.AsText()));
            understood &= condition.has_value();
        }
        // One unreadable condition drops the whole transition, which would otherwise happen under
        // fewer conditions than content asks for.
        if (understood)
            transitions.push_back(std::move(transition));
    }
    return transitions;
}

// "speed>0.5" becomes the test '>' with 0.5 on the parameter "speed". "!open" tests '=' against
// the default value, and a bare name keeps the default test as well. Nothing comes back when the
// number can't be read or the parameter is unknown.
std::optional<AnimationCondition> AnimationController::ReadCondition(std::string_view text) const
{
    AnimationCondition condition;
    if (text.starts_with('!'))
    {
        condition.test = '=';
        text.remove_prefix(1);
    }
    else if (size_t test = text.find_first_of("=!<>"); test != std::string_view::npos)
    {
        condition.test = text[test];
        // "!=" takes two characters, the other tests one: in "count!=3" the test is at 5 and the
        // number begins at 7.
        std::string_view number = text.substr(test + (text.substr(test).starts_with("!=") ? 2 : 1));
        if (!TryParseInvariantCulture::Float(number, condition.value))
            return std::nullopt;
        text = text.substr(0, test);
    }
    // Trimmed, so that "speed > 0.5" finds "speed" too.
    condition.parameter = FindParameter(AnimationHash(Trim(text)));
    return condition.parameter >= 0 ? std::optional(condition) : std::nullopt;
}

// The index is also the place of the value in the list that IsMet gets; -1 when no parameter has
// this hash.
int AnimationController::FindParameter(int hash) const
{
    for (size_t i = 0; i < parameters.size(); ++i)
        if (parameters[i].hash == hash)
            return int(i);
    return -1;
}

using ControllerType = ValueTypeFor<std::shared_ptr<const AnimationController>>;
using ControllerRef = std::shared_ptr<const AnimationController>;

// Only the name is written, which is enough for Read to get the shared controller again.
Json ControllerType::Write(const void* value) const
{
    auto& controller = *static_cast<const ControllerRef*>(value);
    return controller ? Json(controller->name) : Json();
}

void ControllerType::Read(void* value, const Json& json, ValueReader& reader) const
{
    auto& controller = *static_cast<ControllerRef*>(value);
    // Cleared first, so that a failed read leaves no controller instead of the former one.
    controller = nullptr;
    if (json.IsNull())
        return;
    if (!json.IsText())
        return reader.Problem(json, Format("expected the name of {0}, found {1}", Name(), json.KindName()));
    try
    {
        controller = AnimationController::Get(json.AsText());
    }
    catch (const Error& error)
    {
        // An error while loading is reported at the JSON that named the controller, and reading
        // goes on.
        reader.Problem(json, error.what());
    }
}
