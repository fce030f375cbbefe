#include "engine/loop/guard.h"

#include "engine/core/errors.h"
#include "engine/core/log.h"

#include <string>

bool RunGuarded(const char* what, const std::function<void()>& callback)
{
    try
    {
        callback();
        return true;
    }
    catch (const CancelledError&)
    {
    }
    catch (const std::exception& error)
    {
        Log::Error(std::string("Unhandled error in ") + what + ": " + error.what());
    }
    catch (...)
    {
        Log::Error(std::string("Unhandled error in ") + what);
    }
    return false;
}
