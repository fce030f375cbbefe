#pragma once

#include "engine/core/enum_names.h"
#include "engine/scene/curve.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/paint.h"
#include "game/ui/lessons.h"

#include <optional>

class Control;

// Something that a lesson can point at. Content gives it a name, by which lessons know it:
//     "UIDarkenatorTarget": { "LookupString": "Fight/Speed" }
class UITargetBase : public Component
{
public:
    static void Describe(Class<UITargetBase>& c);

    std::string LookupString;
    bool registerGuid = true; // lessons find it by its name

    int GUID() const; // the name's hash; 0 without one
    static int HashOf(std::string_view lookupString);
    // Panels that share a template share its names, too: the one that is open counts, then one that is switched off.
    static UITargetBase* Find(int guid);

    void LockUIElement(bool locked) { GetObject().SetActive(!locked); }

protected:
    void OnCreate() override;
    void OnDestroy() override;
};

// How the arrow hops at a target, where it does so in a way of its own.
struct BounceOverrideData
{
    static void Describe(Class<BounceOverrideData>& c);

    bool AnimationOverride = false;
    Curve curve;        // how far away it is, in canvas units
    float Duration = 1; // seconds of a hop
};

// A control, or a thing in the world: then all models below its object are lit.
class UIDarkenatorTarget : public UITargetBase
{
public:
    static void Describe(Class<UIDarkenatorTarget>& c);

    EPointerPosition PointerType = EPointerPosition::Top;
    bool ShouldBounce = true;
    BounceOverrideData bounceOverride;

    bool IsInWorld() const;      // it has no rectangle
    Control* GetControl() const; // a button or a toggle on its object; null when there is none

    std::optional<Area> ScreenArea() const; // in pixels; none where it isn't seen
    bool CanBeTapped() const { return FindSight() == Sight::Free; }

    // Of its middle. The player may have moved it away: out of the picture, behind a counter or the end of a list.
    enum class Sight
    {
        Free,
        MovedAway,
        Hidden
    };
    Sight FindSight() const;
};

// One whose material pulses.
class UIHighlightTarget : public UIDarkenatorTarget
{
public:
    static void Describe(Class<UIHighlightTarget>& c);
};
