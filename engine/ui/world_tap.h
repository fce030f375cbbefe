#pragma once

#include "engine/ui/input.h"

#include <optional>

// Taps on the world below all canvases: one finger comes there, hardly moves, and goes.
class WorldTap
{
public:
    static float Trembling(); // so many pixels a finger may move that drags nothing

    void Update();                // once a frame
    void Forget() { start = {}; } // the finger that is down taps nothing any more

    // In this frame:
    const Touch* Begun() const { return begun ? &finger : nullptr; }
    const Touch* Ended() const { return ended ? &finger : nullptr; } // he lets go, or takes a second finger
    const Touch* Tapped() const { return tapped ? &finger : nullptr; }

private:
    Touch finger;
    std::optional<glm::vec2> start; // of a finger that may become a tap
    bool isDown = false;            // the only finger, wherever it came from
    bool begun = false;
    bool ended = false;
    bool tapped = false;
};
