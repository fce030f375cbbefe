#pragma once

#include "engine/loop/task.h"

#include <functional>
#include <memory>

// Lets a wait be ended early. A cancelled wait throws CancelledError in the task that waits.
class CancelToken
{
public:
    CancelToken() = default;
    bool IsCancelled() const { return flag && *flag; }

private:
    friend class CancelSource;
    std::shared_ptr<bool> flag;
};

class CancelSource
{
public:
    CancelToken Token() const
    {
        CancelToken token;
        token.flag = flag;
        return token;
    }
    void Cancel() { *flag = true; }

private:
    std::shared_ptr<bool> flag = std::make_shared<bool>(false);
};

// Every wait takes at least one frame.
Task<> NextFrame(CancelToken token = {});
Task<> EndOfFrame();
Task<> Delay(double seconds, CancelToken token = {});                      // game time
Task<> RealDelay(double seconds, CancelToken token = {});                  // real time
Task<> WaitUntil(std::function<bool()> condition, CancelToken token = {}); // asked once a frame
