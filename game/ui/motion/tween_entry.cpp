#include "game/ui/motion/tween_entry.h"

#include "engine/scene/scene_value_types.h"
#include "game/ui/motion/tween_data.h"

DESCRIBE(TweenDesign)
{
    c.Field("targetPath", &TweenDesign::targetPath);
    c.Field("animationType", &TweenDesign::animationType);
    c.Field("duration", &TweenDesign::duration);
    c.Field("delay", &TweenDesign::delay);
    c.Field("easing", &TweenDesign::easing);
    c.Field("easingCurve", &TweenDesign::easingCurve);
    c.Field("from", &TweenDesign::from);
    c.Field("to", &TweenDesign::to);
    c.Field("childTweens", &TweenDesign::childTweens);
    c.Field("loop", &TweenDesign::loop);
}

DESCRIBE(TweenEntry)
{
    c.Extends<TweenDesign>();
    c.Field("preset", &TweenEntry::preset);
    c.Field("overrideTarget", &TweenEntry::overrideTarget);
    c.Field("overrideDuration", &TweenEntry::overrideDuration);
    c.Field("overrideDelay", &TweenEntry::overrideDelay);
}

DESCRIBE(ChildTween)
{
    c.Extends<TweenEntry>();
    c.Field("StartTime", &ChildTween::StartTime);
}

DESCRIBE(TweenPreset)
{
    c.Extends<Component, TweenDesign>();
}

TweenData& TweenEntry::Tween()
{
    if (!currentTween)
    {
        currentTween = New<TweenData>(preset ? static_cast<const TweenDesign&>(*preset) : *this);
        if (!overrideTarget.empty())
            currentTween->targetPath = overrideTarget == "__THIS" ? "" : overrideTarget;
        if (overrideDuration >= 0)
            currentTween->duration = overrideDuration;
        if (overrideDelay >= 0)
            currentTween->delay = overrideDelay;
    }
    return *currentTween;
}
