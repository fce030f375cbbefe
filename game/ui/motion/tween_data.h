#pragma once

#include "engine/core/signal.h"
#include "engine/loop/task.h"
#include "engine/scene/tween.h"
#include "game/ui/motion/tween_entry.h"

#include <optional>

// A designers' tween that plays. It is made by the entry that describes it, and kept there.
class TweenData final : public Object, public TweenSettings
{
public:
    explicit TweenData(const TweenSettings& design);

    // Below the root; from the beginning when it plays already. Throws when its target isn't there.
    void Play(SceneObject& root);
    void Stop();                   // where it is, and without OnComplete
    void Reset(SceneObject& root); // puts back what it has moved to where that was before
    bool IsAnimating() const { return currentTween.IsRunning(); }
    Signal<> OnComplete;
    Task<> Ended(); // played or stopped

    float Duration(); // with its delay
    void SetOverride_ToOffset(glm::vec3 offset) { to += offset; }

private:
    SceneObject* FindTarget(SceneObject& below) const;
    void ForgetStart();
    void Begin();
    void Complete();
    Tween MakeTween(SceneObject& target);
    Tween MakeSequence();

    WeakRef root;
    Tween currentTween;

    struct Start
    {
        glm::vec3 position;
        glm::quat rotation;
        glm::vec3 scale;
        std::optional<float> opacity;
    };
    std::optional<Start> start;
    bool isUnderway = false; // it has neither ended nor put things back, so it still knows best where they belong
};
