#pragma once

#include "engine/scene/component.h"

class TweenAnimator;

// One of the stars that somebody has or can still get.
class UI_RankStar : public Component
{
public:
    static void Describe(Class<UI_RankStar>& c);

    void Refresh(bool available, bool on, bool animate); // his rarity has it; he has it; he gets it just now

private:
    Ref<TweenAnimator> anim; // the lit star
    Ref<SceneObject> empty;  // may be left out
};

// One step of somebody's loyalty.
class UI_LoyaltyPip : public Component
{
public:
    static void Describe(Class<UI_LoyaltyPip>& c);

    void Refresh(int loyaltyDelta); // how many steps he is away from it; below 0 he is past it

private:
    Ref<SceneObject> unlockedObject;
    Ref<SceneObject> currentObject;
    Ref<SceneObject> lockedObject;
};
