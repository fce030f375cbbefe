/*
 * Runs state machines of animation and writes their values to an object and what is below it. The
 * shared controller stays unchanged; what changes while it plays stands in the animator: parameter
 * values, a run for each layer that has states, and the bound properties. The updater calls
 * Evaluate for animators that are awake: it steps the layers through their transitions, writes the
 * mix of them and then calls the events that came due. An animator in which nothing can change
 * falls asleep until something calls Wake. Reset must have filled values and layers, and Bind the
 * properties, before they are used.
 */
#include "engine/scene/animator.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/guard.h"
#include "engine/loop/per_loop.h"
#include "engine/loop/time.h"

#include <cmath>

DESCRIBE(Animator)
{
    c.Extends<Component>();
    FIELDS(controller, speed, warns);
    // Content can name it as an operation, as in ["Trigger", "Hit"].
    c.Operation("Trigger", &Animator::Trigger);
}

// The animators in which something moves. Others cost nothing until a parameter changes.
class AnimatorUpdater : public Object
{
public:
    void Run()
    {
        // Events can wake further animators while this runs, so the loop goes by index and asks
        // for the size anew; the copied Ref outlasts a vector that grows.
        for (size_t i = 0; i < animators.size(); ++i)
        {
            Ref<Animator> animator = animators[i];
            if (!animator->awake)
                continue;
            RunGuarded("an animation", *animator, [&] { animator->Evaluate(Time::Delta()); });
            const auto& layers = animator->layers;
            // This can only take awake away, so an animator that was disabled during Evaluate
            // stays asleep. One without layers counts as settled.
            animator->awake &=
                !std::all_of(layers.begin(), layers.end(), [&](const auto& run) { return animator->IsSettled(run); });
        }
        // One that was disabled leaves the list here, not in OnDisable. As listed follows awake,
        // Wake can add it again later, but not twice.
        std::erase_if(animators, [](const Ref<Animator>& animator) { return !(animator->listed = animator->awake); });
    }

    void Add(Animator& animator) { animators.push_back(&animator); }

private:
    std::vector<Ref<Animator>> animators;
};

float PlayedState::NormalizedTime() const
{
    // Runs on past 1 even where the clip doesn't loop: 5 seconds of a clip of 2 give 2.5.
    return state && state->clip && state->clip->length > 0 ? float(time / state->clip->length) : 1;
}

void Animator::SetSeen(bool seen)
{
    // Goes on only where unseen turns into seen.
    if (std::exchange(isSeen, seen) || !seen)
        return;
    // What they move may switch others on and off.
    for (const Ref<Animator>& animator : std::vector<Ref<Animator>>(All().begin(), All().end()))
        if (animator && animator->IsRunning() && animator->controller && animator->controller->decorative)
            animator->ApplyNow();
}

void Animator::OnEnable()
{
    LiveComponent::OnEnable();
    // The controller is also a plain field, so it can change without SetController. If Set or Play
    // came first, they have reset already, and what they did is kept.
    if (preparedController != controller.get())
        Reset();
    if (boundController != controller)
        Bind();
    ApplyNow();
}

void Animator::OnDisable()
{
    LiveComponent::OnDisable();
    awake = false;
    // If only the component was disabled, its states and parameters stay, and it goes on from
    // there.
    if (!GetObject().IsActiveInTree())
        Reset();
}

void Animator::SetController(std::shared_ptr<const AnimationController> newController)
{
    controller = std::move(newController);
    Rebind();
}

void Animator::Rebind()
{
    Reset();
    Bind();
    if (IsRunning())
        ApplyNow();
}

// Every layer to its first state, every parameter to its first value.
void Animator::Reset()
{
    preparedController = controller.get();
    values.clear();
    layers.clear();
    if (!controller)
        return;
    for (const AnimationParameter& parameter : controller->parameters)
        values.push_back(parameter.value);
    auto add = [this](const AnimationLayer& layer, int number)
    {
        // A layer without states gets no run, so each run begins with a current state, which Step
        // and IsSettled use without asking.
        if (!layer.states.empty())
            layers.push_back({&layer, number, {&layer.states.begin()->second}});
    };
    add(*controller, 0);
    // The map goes by rising number, and ApplyValues lets later runs cover earlier ones.
    for (const auto& [number, layer] : controller->layers)
        add(layer, number);
}

void Animator::Bind()
{
    std::vector<BoundProperty> earlier = std::exchange(bound, {});
    auto earlierController = std::exchange(boundController, controller); // its properties are still looked at
    if (!controller)
        return;
    for (const AnimatedProperty& property : controller->properties)
    {
        // One that finds nothing keeps its place too, because the index must fit the property and
        // its track in every clip.
        BoundProperty& made = bound.emplace_back(property, GetObject());
        // The object may be in the midst of an animation, so its values from before come from the
        // earlier binding, not from what stands there now.
        for (const BoundProperty& old : earlier)
            if (made.IsSame(old))
                made.CopyRest(old);
        if (!made.IsBound() && warns)
            Log::Warning(Format("'{0}' has no '{1}' that '{2}' could animate", GetObject().Path(), property.Name(),
                                controller->name));
    }
}

void Animator::ApplyNow()
{
    for (const LayerRun& run : layers)
        MarkKeyedDirty(run.current);
    ApplyValues();
    Wake();
}

void Animator::Wake()
{
    if (!IsRunning() || awake)
        return;
    awake = true;
    // An animator that fell asleep or was disabled may still be in the list; then awake alone is
    // enough.
    if (!std::exchange(listed, true))
        PerLoop<AnimatorUpdater, Phase::Animate>().Add(*this);
}

void Animator::Set(AnimationName parameter, float value)
{
    if (preparedController != controller.get())
        Reset();
    int place = controller ? controller->FindParameter(parameter.hash) : -1;
    if (place < 0)
    {
        if (warns)
            Log::Warning(Format("The animator of '{0}' has no parameter {1}", GetObject().Path(), parameter.ToText()));
        return;
    }
    // A trigger that is still on can't be set a second time: two calls before a transition uses it
    // begin one transition.
    if (values[place] == value)
        return;
    values[place] = value;
    Wake();
}

float Animator::Get(AnimationName parameter)
{
    if (preparedController != controller.get())
        Reset();
    int place = controller ? controller->FindParameter(parameter.hash) : -1;
    return place < 0 ? 0 : values[place];
}

AnimationParameterType Animator::ParameterType(AnimationName parameter) const
{
    int place = controller ? controller->FindParameter(parameter.hash) : -1;
    return place < 0 ? AnimationParameterType::Missing : controller->parameters[place].type;
}

// The pointer holds until the next Reset, which fills the layers anew.
Animator::LayerRun* Animator::FindLayer(int number)
{
    if (preparedController != controller.get())
        Reset();
    auto found = std::find_if(layers.begin(), layers.end(), [=](const LayerRun& run) { return run.number == number; });
    return found == layers.end() ? nullptr : &*found;
}

void Animator::Play(AnimationName name, int layer, float normalizedTime)
{
    LayerRun* run = FindLayer(layer);
    if (run)
        for (const auto& [stateName, state] : run->layer->states)
            if (state.hash == name.hash)
            {
                run->current = {&state};
                run->next = {};
                // Events up to the starting point count as called: 0.5 in a clip of 2 seconds
                // begins at 1, and an event at 0.4 is left out. From the beginning,
                // eventsFiredUntil stays -1, so that even an event at 0 is called.
                if (normalizedTime > 0 && state.clip)
                    run->current.time = run->current.eventsFiredUntil = normalizedTime * state.clip->length;
                MarkKeyedDirty(run->current);
                return Wake();
            }
    if (warns)
        Log::Warning(
            Format("The animator of '{0}' has no state {1} on layer {2}", GetObject().Path(), name.ToText(), layer));
}

PlayedState Animator::CurrentState(int layer)
{
    const LayerRun* run = FindLayer(layer);
    return run ? run->current : PlayedState();
}

PlayedState Animator::NextState(int layer)
{
    const LayerRun* run = FindLayer(layer);
    return run ? run->next : PlayedState();
}

void Animator::Evaluate(float seconds)
{
    if (!IsRunning())
        return;
    // An event may let go of the last other reference to this animator.
    Ref<Animator> self(this);
    // Stepping only collects the calls, so no event can change the layers during this loop.
    for (LayerRun& run : layers)
        Step(run, seconds * speed);
    if (!layers.empty() && MovesThings())
        ApplyValues();
    // The calls come last, so they find the new values in place. The list is emptied first, so
    // that an event which calls Evaluate itself doesn't repeat them.
    for (const BoundOperation& call : std::exchange(dueCalls, {}))
        if (!IsDestroyed())
            RunGuarded("an animation event", *this, [&] { call.Call(*this); });
}

// A long frame passes through the same states as short ones would.
void Animator::Step(LayerRun& run, double seconds)
{
    // The limit ends a circle of transitions that take no time; what is left of the seconds is
    // then dropped.
    for (int changes = 0; changes < 20; ++changes)
    {
        if (run.next.state)
        {
            // While a blend runs, both states move on and no transition is looked for. With a
            // blend of 0.1 and a frame of 0.25, both move by 0.1, and the new state goes on alone
            // with 0.15.
            const double left = run.blend - run.blended;
            const double part = std::min(seconds, left);
            Move(run.current, part);
            Move(run.next, part);
            run.blended += part;
            if (seconds < left)
                return;
            seconds -= part;
            run.current = std::exchange(run.next, {});
        }
        double wait = 0;
        const AnimationTransition* transition = FindTransition(run, seconds, wait);
        // The old state moves right up to the moment of the change, so that events at the end of
        // its clip still come.
        Move(run.current, transition ? wait : seconds);
        if (!transition)
            return;
        seconds -= wait;
        Enter(run, *transition);
    }
}

// Finds what happens first within these seconds.
const AnimationTransition* Animator::FindTransition(const LayerRun& run, double seconds, double& wait) const
{
    const AnimationTransition* first = nullptr;
    const AnimationState& state = *run.current.state;
    auto look = [&](const AnimationTransition& transition)
    {
        if (!IsMet(transition))
            return;
        // The wait is in seconds of the animator, not of the clip: with 1.5 of 2 seconds played at
        // speed 2, the missing 0.5 takes 0.25. At speed 0 it is infinite and never fits.
        double missing = state.clip ? transition.RequiredLoops() * state.clip->length - run.current.time : 0;
        double time = missing > 0 ? missing / state.speed : 0;
        // At equal times the one looked at first wins: those from every state before the state's
        // own, and then in their order.
        if (time <= seconds && (!first || time < wait))
        {
            first = &transition;
            wait = time;
        }
    };
    // From every state also means from itself, but only a trigger begins it again.
    for (const AnimationTransition& transition : run.layer->transitions)
        if (transition.target != &state || UsesTrigger(transition))
            look(transition);
    for (const AnimationTransition& transition : state.transitions)
        look(transition);
    return first;
}

bool Animator::IsMet(const AnimationTransition& transition) const
{
    return std::all_of(transition.conditions.begin(), transition.conditions.end(),
                       [this](const AnimationCondition& condition) { return condition.IsMet(values); });
}

bool Animator::UsesTrigger(const AnimationTransition& transition) const
{
    return std::any_of(transition.conditions.begin(), transition.conditions.end(),
                       [this](const auto& condition)
                       { return controller->parameters[condition.parameter].type == AnimationParameterType::Trigger; });
}

void Animator::Enter(LayerRun& run, const AnimationTransition& transition)
{
    // The trigger is used up for all layers, so those stepped after this one no longer see it in
    // the same Evaluate.
    for (const AnimationCondition& condition : transition.conditions)
        if (controller->parameters[condition.parameter].type == AnimationParameterType::Trigger)
            values[condition.parameter] = 0;
    run.blended = 0;
    // next is filled only where the blend is above 0, which ApplyValues relies on when it divides
    // by it.
    run.blend = transition.blend;
    (transition.blend > 0 ? run.next : run.current) = {transition.target};
    MarkKeyedDirty({transition.target});
}

void Animator::Move(PlayedState& played, double seconds)
{
    played.time += seconds * played.state->speed;
    const AnimationClip* clip = played.state->clip;
    if (!clip)
        return;
    // A state that is left at the end of its clip may be a rounding error short of it, and of an event that waits
    // there.
    const double now = played.time + 1e-6;
    for (const AnimationEvent& event : clip->events)
    {
        double latest = event.at; // in a loop the event comes round again
        // Moves to the last round that has come: an event at 0.5 in a loop of 2 seconds, with now
        // at 4.7, gives 4.5. However many rounds one step passes, it is called once.
        if (clip->loop && now > latest)
            latest += std::floor((now - latest) / clip->length) * clip->length;
        if (latest > played.eventsFiredUntil && latest <= now)
            dueCalls.push_back(event.call);
    }
    // Keeps the small addition, so that an event called slightly early doesn't come again in the
    // next step.
    played.eventsFiredUntil = now;
}

// Null also where the state has no clip or the clip no keys for this property. TimeInClip needs a
// clip, so ask here first.
static const AnimationTrack* TrackOf(const PlayedState& played, size_t property)
{
    const AnimationClip* clip = played.state ? played.state->clip : nullptr;
    return clip && property < clip->tracks.size() && !clip->tracks[property].keys.empty() ? &clip->tracks[property]
                                                                                          : nullptr;
}

static float TimeInClip(const PlayedState& played)
{
    const AnimationClip& clip = *played.state->clip;
    // At 4.7 seconds a loop of 2 stands at 0.7, while a clip that doesn't loop holds its end.
    return float(clip.loop ? std::fmod(played.time, clip.length) : std::min(played.time, double(clip.length)));
}

// What a new state keys is written even when it seems to be there already: others may have changed it meanwhile.
void Animator::MarkKeyedDirty(const PlayedState& played)
{
    for (size_t i = 0; i < bound.size(); ++i)
        if (TrackOf(played, i))
            bound[i].MarkDirty();
}

void Animator::ApplyValues()
{
    for (size_t i = 0; i < bound.size(); ++i)
    {
        if (!bound[i].IsBound())
            continue;
        // Each layer begins with what those below it made, and the lowest with the value from
        // before the animation.
        AnimatedValue value = bound[i].Rest();
        for (const LayerRun& run : layers)
        {
            const AnimationTrack* from = TrackOf(run.current, i);
            const AnimationTrack* to = TrackOf(run.next, i);
            const AnimatedValue below = value;
            if (from)
                value = from->At(TimeInClip(run.current));
            // A side that doesn't key the property stands for what lies below, so a layer can fade
            // in or out over the others. With 0.05 of 0.1 seconds blended, the part is 0.5.
            if (run.next.state && (from || to))
                value = controller->properties[i].Blend(value, to ? to->At(TimeInClip(run.next)) : below,
                                                        float(run.blended / run.blend));
        }
        bound[i].Apply(value);
    }
}

// Nothing will change unless a parameter does.
bool Animator::IsSettled(const LayerRun& run) const
{
    const AnimationState& state = *run.current.state;
    const bool isLoop = state.clip && state.clip->loop;
    // A loop may sleep only where it moves nothing and calls nothing; SetSeen wakes it through
    // ApplyNow.
    if (run.next.state || (isLoop && (MovesThings() || !state.clip->events.empty())))
        return false;
    // Time must run on until the longest wait is over, even if its condition isn't met yet: three
    // loops of 2 seconds keep it awake up to 6. After that a parameter alone decides.
    float loops = 1;
    for (const auto* transitions : {&run.layer->transitions, &state.transitions})
        for (const AnimationTransition& transition : *transitions)
            loops = std::max(loops, transition.RequiredLoops());
    double wait = 0;
    return (!state.clip || run.current.time >= loops * state.clip->length) && !FindTransition(run, 0, wait);
}
