#include "engine/loop/guard.h"

#include "engine/core/errors.h"
#include "engine/core/log.h"

#include <string>

void LogUnhandled(const char* what)
{
    try
    {
        throw;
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
}

bool RunGuarded(const char* what, const std::function<void()>& callback)
{
    try
    {
        callback();
        return true;
    }
    catch (...)
    {
        LogUnhandled(what);
        return false;
    }
}
