#pragma once

#include "game/ui/lessons.h"

#include <set>
#include <string>

// Notes what a lesson would be shown, and lights what the test wants.
class FakeLessons : public ILessons
{
public:
    FakeLessons() { Active = this; }

    bool HasCompletedFTUEByTag(std::string_view) const override { return false; }
    bool IsRunningFTUEByTag(std::string_view tag) const override { return tag == running; }
    bool IsTapAllowed(const SceneObject& inWorld) const override { return lit.empty() || lit.contains(&inWorld); }
    void PointAt(std::vector<SceneObject*> next, EPointerPosition) override { pointedAt = std::move(next); }
    void Light(SceneObject& thing) override { lit = {&thing}; }
    void PutOut() override { lit.clear(); }

    std::string running;
    std::vector<SceneObject*> pointedAt;
    std::set<const SceneObject*> lit; // none: nothing is dark
};
