#include "game/ui/motion/tween_entry.h"

#include "engine/scene/scene_value_types.h"
#include "game/ui/motion/tween_data.h"

DESCRIBE(TweenSettings)
{
    c.Field("targetPath", &TweenSettings::targetPath);
    c.Field("animationType", &TweenSettings::animationType);
    c.Field("duration", &TweenSettings::duration);
    c.Field("delay", &TweenSettings::delay);
    c.Field("easing", &TweenSettings::easing);
    c.Field("easingCurve", &TweenSettings::easingCurve);
    c.Field("from", &TweenSettings::from);
    c.Field("to", &TweenSettings::to);
    c.Field("childTweens", &TweenSettings::childTweens);
    c.Field("loop", &TweenSettings::loop);
}

DESCRIBE(TweenEntry)
{
    c.Extends<TweenSettings>();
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
    c.Extends<Component, TweenSettings>();
}

TweenData& TweenEntry::Tween()
{
    if (!currentTween)
    {
        currentTween = New<TweenData>(preset ? static_cast<const TweenSettings&>(*preset) : *this);
        if (!overrideTarget.empty())
            currentTween->targetPath = overrideTarget == "__THIS" ? "" : overrideTarget;
        if (overrideDuration >= 0)
            currentTween->duration = overrideDuration;
        if (overrideDelay >= 0)
            currentTween->delay = overrideDelay;
    }
    return *currentTween;
}
