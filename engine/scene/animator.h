#pragma once

#include "engine/scene/animation_controller.h"
#include "engine/scene/live_component.h"

// A state that a layer is in.
struct PlayedState
{
    const AnimationState* state = nullptr; // none while nothing is animated
    double time = 0;                       // in seconds of its clip
    double eventsFiredUntil = -1;          // up to where events were called

    bool Is(AnimationName name) const { return state && state->hash == name.hash; }
    bool HasTag(std::string_view tag) const { return state && state->tag == tag; }
    float NormalizedTime() const; // how often the clip has played; a state without a clip is over at once: 1
};

// Plays the animations of a controller on its object and what is below it, in game time, with and without a window.
// Parameters decide which state comes next; they and the states are asked for by name, or faster by
// AnimationHash(name). Disabled it stands still; when its object is switched off it goes back to the beginning.
class Animator : public LiveComponent<Animator>
{
public:
    static void Describe(Class<Animator>& c);

    const std::shared_ptr<const AnimationController>& Controller() const { return controller; }
    void SetController(std::shared_ptr<const AnimationController> newController); // begins anew
    void Rebind(); // back to the beginning, with the objects that are there now

    void SetBool(AnimationName parameter, bool on) { Set(parameter, on); }
    void SetInt(AnimationName parameter, int value) { Set(parameter, float(value)); }
    void SetFloat(AnimationName parameter, float value) { Set(parameter, value); }
    void SetTrigger(AnimationName parameter) { Set(parameter, 1); }
    void Trigger(std::string parameter) { SetTrigger(parameter); } // for buttons and events
    float Get(AnimationName parameter);                            // flags and triggers are 0 or 1
    AnimationParameterType ParameterType(AnimationName parameter) const;

    void Play(AnimationName state, int layer = 0, float normalizedTime = 0); // goes into the state at once
    PlayedState CurrentState(int layer = 0);
    PlayedState NextState(int layer = 0); // while it goes over into another one
    bool IsInTransition(int layer = 0) { return NextState(layer).state != nullptr; }

    void Evaluate(float seconds = 0); // moves on now, without waiting for its turn in the frame

    // Where nobody looks, decorative controllers go through the same states and events, but move nothing until somebody
    // looks again.
    static void SetSeen(bool seen);

    float speed = 1;
    bool warns = true; // of parameters, states and objects that are not there

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class AnimatorUpdater;
    struct LayerRun
    {
        const AnimationLayer* layer;
        int number;
        PlayedState current;
        PlayedState next;
        double blended = 0; // seconds of the blend that have passed
        double blend = 0;
    };

    void Reset();
    void Bind();
    void ApplyNow();
    void Wake();
    void Set(AnimationName parameter, float value);
    LayerRun* FindLayer(int number);

    void Step(LayerRun& run, double seconds);
    void Move(PlayedState& played, double seconds);
    void Enter(LayerRun& run, const AnimationTransition& transition);
    const AnimationTransition* FindTransition(const LayerRun& run, double seconds, double& wait) const;
    bool IsMet(const AnimationTransition& transition) const;
    bool UsesTrigger(const AnimationTransition& transition) const;
    bool IsSettled(const LayerRun& run) const;
    void MarkKeyedDirty(const PlayedState& played);
    bool MovesThings() const { return isSeen || !controller->decorative; }
    void ApplyValues();

    static inline bool isSeen = true;
    std::shared_ptr<const AnimationController> controller;
    const AnimationController* preparedController = nullptr;
    std::vector<float> values; // of the parameters
    std::vector<LayerRun> layers;

    std::shared_ptr<const AnimationController> boundController;
    std::vector<BoundProperty> bound; // by the number of the property

    std::vector<BoundOperation> dueCalls;
    bool awake = false;
    bool listed = false;
};
