#pragma once

#include "game/ui/lessons.h"

#include <set>

// Notes what a lesson would be shown, and lights what the test wants.
class FakeLessons : public ILessons
{
public:
    FakeLessons() { Active = this; }

    bool IsTapAllowed(const SceneObject& inWorld) const override { return lit.empty() || lit.contains(&inWorld); }
    void PointAt(std::vector<SceneObject*> next, EPointerPosition) override { pointedAt = std::move(next); }
    void Light(SceneObject& thing) override { lit = {&thing}; }
    void PutOut() override { lit.clear(); }

    std::vector<SceneObject*> pointedAt;
    std::set<const SceneObject*> lit; // none: nothing is dark
};
