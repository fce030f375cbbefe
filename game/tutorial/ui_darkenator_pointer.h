#pragma once

#include "engine/core/callback.h"
#include "game/tutorial/ui_darkenator_target.h"

class Rect;

// Marks a part of the HUD that no arrow covers as long as it has room elsewhere: a counter, or a mission's card.
class NeverCovered : public Component
{
public:
    static void Describe(Class<NeverCovered>& c);
};

// The arrow at one target of a lesson. It follows it over the screen, on the side that the target names, or on another
// one where it would leave the screen or cover something that matters more.
class UI_DarkenatorPointer : public Component
{
public:
    static void Describe(Class<UI_DarkenatorPointer>& c);

    void Point(UIDarkenatorTarget& newTarget, Callback<void()> whenTapped);
    void Hide(); // it points at nothing, and says so in Follow

    bool IsVisible() const;
    bool IsInUpperHalf() const;                // of the screen
    bool PointsInto(const Area& pixels) const; // it or its target lies there

    // Once a frame, when everything has its place. False once its target is gone, or has been hidden for 5 seconds. For
    // one that the player has only moved away it waits, unless the screen is dark: then he can't move it back.
    bool Follow(const std::vector<Area>& keptFree); // of these pixels

private:
    void SetVisible(bool visible);
    void MoveTo(const Area& pixels, const std::vector<Area>& keptFree);
    void Hop();

    Ref<Rect> arrow;        // what is seen of it. It hops within this one's rectangle, whose lower edge is the tip
    BounceOverrideData hop; // at most targets

    Ref<UIDarkenatorTarget> target;
    Ref<Control> control; // of the target: its clicks are heard
    Callback<void()> onTapped;
    float hiddenSeconds = 0;
    UIDarkenatorTarget::Sight sight{}; // when it looked last
    double looksAgainAt = 0;
};
