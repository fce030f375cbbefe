#pragma once

#include "engine/core/enum_names.h"
#include "engine/scene/curve.h"
#include "engine/scene/scene_object.h"
#include "game/ui/lessons.h"

class Button;
class Control;
class PressEvents;
class Rect;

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
    void LockUIElement(bool locked) { GetObject().SetActive(!locked); }

protected:
    void OnStart() override;
    void OnDestroy() override;
};

// How the arrow's target hops, where it does so in a way of its own.
struct BounceOverrideData
{
    static void Describe(Class<BounceOverrideData>& c);

    bool AnimationOverride = false;
    Curve curve;
    float Duration = 0; // seconds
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
};

// One whose material pulses.
class UIHighlightTarget : public UIDarkenatorTarget
{
public:
    static void Describe(Class<UIHighlightTarget>& c);
};
