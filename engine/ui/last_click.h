#pragma once

#include "engine/scene/scene_object.h"
#include "engine/ui/input.h"
#include "engine/ui/rect.h"

#include <optional>

// What the player clicked last, and the row of quick taps that he may have begun with it. The row belongs to the
// control that it began on: however long it is, it pays for nothing that comes to light there, and opens nothing in the
// world behind. After a while it ends by itself where he may well mean what he taps: in a window that a tap on the
// world has opened below his finger, in the world behind a window where he bought nothing, and on the control that he
// bought with last.
class LastClick
{
public:
    // On the control that the finger met; none: the world, or something that hears nothing. One that didn't hear it,
    // since its panel still opened or an explanation lay above it, hears the player after a pause, though he taps on.
    void Remember(const Touch& touch, Ref<SceneObject> met, bool isHeard, bool isOnWorld);

    bool Takes(glm::vec2 pixel, const SceneObject* control) const; // a press there isn't for what is there now
    bool Take(const Touch& touch, const SceneObject* control, bool isOnWorld);
    SceneObject* RowAt(glm::vec2 pixel) const; // what a row belongs to that goes on there

private:
    bool IsOn(const SceneObject* control) const;
    bool IsStillThere() const;
    bool IsNear(glm::vec2 pixel, float points) const;
    bool IsInRow(glm::vec2 pixel) const;
    bool IsAt(glm::vec2 pixel, const SceneObject* control) const;
    bool IsWithin(double seconds) const;
    bool CanGoOn(const SceneObject* control, bool isOnWorld) const;
    void GoOn(glm::vec2 pixel);

    // The click
    Ref<SceneObject> on;
    bool wasHeard = false;
    bool wasOnWorld = false;
    bool isByFinger = false;
    double clickedAt = -1;
    Ref<SceneObject> boughtWith; // the last time that he bought something, until he clicks on the world

    // The row, and its last tap
    bool beganOnWorld = false;
    std::optional<Area> boughtAt; // the place of what he has bought with in it
    glm::vec2 position{0};
    double time = -1;
    int frame = -100;
};
