/*
 * Registers the fields of tween descriptions and makes the TweenData that plays one. Tween()
 * copies the preset's settings, or else the entry's own, puts the overrides on that copy and keeps
 * it. Changes to the entry after the first call therefore don't reach it.
 */
#include "game/ui/motion/tween_entry.h"

#include "engine/scene/scene_value_types.h"
#include "game/ui/motion/tween_data.h"

DESCRIBE(TweenSettings)
{
    FIELDS(targetPath, animationType, duration, delay, easing, easingCurve, from, to, childTweens, loop);
}

DESCRIBE(TweenEntry)
{
    c.Extends<TweenSettings>();
    FIELDS(preset, overrideTarget, overrideDuration, overrideDelay);
}

DESCRIBE(ChildTween)
{
    c.Extends<TweenEntry>();
    FIELDS(StartTime);
}

DESCRIBE(TweenPreset)
{
    c.Extends<Component, TweenSettings>();
}

TweenData& TweenEntry::Tween()
{
    if (!currentTween)
    {
        currentTween = New<TweenData>(preset ? static_cast<const TweenSettings&>(*preset) : *this);
        // An empty override means none, so "__THIS" is needed to ask for the empty path.
        if (!overrideTarget.empty())
            currentTween->targetPath = overrideTarget == "__THIS" ? "" : overrideTarget;
        // Zero is an override too; only a negative number leaves the duration alone.
        if (overrideDuration >= 0)
            currentTween->duration = overrideDuration;
        if (overrideDelay >= 0)
            currentTween->delay = overrideDelay;
    }
    return *currentTween;
}
