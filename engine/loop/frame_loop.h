#pragma once

#include "engine/core/signal.h"

#include <array>
#include <functional>
#include <vector>

// What happens in a frame, in this order.
enum class Phase
{
    Input,
    FixedStep, // as often as game time asks for
    Update,    // components; the game's state machines
    Tasks,     // waits that are over resume
    Animate,   // tweens and animation states
    LateUpdate,
    EndOfFrame, // destructions take effect
    Draw,
    Count
};

// Runs the frames of the program. There is one at a time; when it goes, every task that still waits is freed.
class FrameLoop
{
public:
    FrameLoop();
    ~FrameLoop();
    FrameLoop(const FrameLoop&) = delete;
    FrameLoop& operator=(const FrameLoop&) = delete;

    static FrameLoop& Current();

    // What is added runs in every frame. An error that it throws is logged and ends only this call.
    void Add(Phase phase, Callback<void()> callback);
    void Remove(Phase phase, const Callback<void()>& callback);

    // Calls this once a frame in its phase until it returns true; in the Tasks phase from the next frame on.
    void Poll(Phase phase, std::function<bool()> isDone);

    // One frame. So many more follow before anybody sees a picture.
    void Step(double realSeconds, int framesToCome = 0);
    // Steps frames of a sixtieth until the seconds have passed.
    void Run(double realSeconds);

    // Anybody may end the program: this frame is its last.
    void Quit() { isQuitting = true; }
    bool IsQuitting() const { return isQuitting; }

private:
    struct PolledCondition
    {
        std::function<bool()> isDone;
        int addedInFrame;
    };

    void RunPhase(Phase phase);

    std::array<std::vector<Callback<void()>>, size_t(Phase::Count)> callbacks;
    std::array<std::vector<PolledCondition>, size_t(Phase::Count)> polled;
    double fixedTimeOwed = 0;
    bool isQuitting = false;
};
