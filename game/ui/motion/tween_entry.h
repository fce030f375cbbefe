#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/object.h"
#include "engine/scene/component.h"
#include "engine/scene/curve.h"
#include "engine/scene/easing.h"

#include <glm/vec3.hpp>
#include <string>
#include <vector>

template <class T>
class Class;
class TweenData;
class TweenPreset;
struct ChildTween;

using Ease = Easing;

// "Uniform" and "Z" take the first number of "from" and "to" only. What ends with "From" leads from there to where the
// object belongs: it takes no "to".
ENUM(AnimationType, None, Sequence, Scale = 100, ScaleUniform, ScaleUniformTo, Translate = 200, TranslateLocal,
     TranslateRelative, TranslateTo, TranslateRelativeFrom, TranslateLocalFrom, TranslateAnchoredPosition, Rotate = 300,
     RotateLocal, RotateZ, RotateZLocal, RotateZRelative, Fade = 400, Custom = 999999);

// A small animation as designers describe it.
//     { "animationType": "Fade", "from": 0, "to": 1, "duration": 0.2 }
//     { "animationType": "Sequence", "childTweens": [
//         { "preset": "template:tweens/pop_in" },
//         { "StartTime": 0.1, "targetPath": "Title", "animationType": "Fade", "from": 0, "duration": 0.3 } ] }
struct TweenSettings
{
    static void Describe(Class<TweenSettings>& c);

    std::string targetPath; // below the object that plays it; empty is that object itself
    AnimationType animationType = AnimationType::None;
    float duration = 1;
    float delay = 0;
    Ease easing = Ease::InOutQuad;
    Curve easingCurve{{{0, 0}, {1, 1}}}; // for Ease::AnimationCurve
    glm::vec3 from{0};
    glm::vec3 to{1};

    std::vector<ChildTween> childTweens; // of a Sequence
    bool loop = false;                   // it begins anew when it ends
};

// Where a component keeps a tween: described right there, or by a preset that many share, with some of it changed.
struct TweenEntry : TweenSettings
{
    static void Describe(Class<TweenEntry>& c);

    TweenData& Tween(); // its own copy, which plays

    Ref<TweenPreset> preset;
    std::string overrideTarget; // "__THIS" is the object that plays it
    float overrideDuration = -1;
    float overrideDelay = -1;

private:
    Ref<TweenData> currentTween;
};

struct ChildTween : TweenEntry
{
    static void Describe(Class<ChildTween>& c);

    float StartTime = 0;
};

// A tween that many use, in a template of its own: "preset": "template:tweens/pop_in".
class TweenPreset : public Component, public TweenSettings
{
public:
    static void Describe(Class<TweenPreset>& c);
};
