#pragma once

#include "engine/scene/scene_object.h"

// Turns its object for as long as it is seen, also while the game stands still: something is being loaded.
class Spinner : public Component
{
public:
    static void Describe(Class<Spinner>& c);

    float speed = -360; // degrees a second; below 0 like a clock
    int steps = 10;     // positions of a turn; 0 is smooth

protected:
    void OnUpdate() override;

private:
    float angle = 0;
};
