/*
 * Turns exceptions into log entries so that one failing callback doesn't end the frame: both
 * RunGuarded overloads go through Run, which catches whatever is thrown and leaves LogUnhandled to
 * sort it.
 */
#include "engine/loop/guard.h"

#include "engine/core/errors.h"
#include "engine/core/log.h"
#include "engine/core/object.h"

#include <string>

void LogUnhandled(const char* what, const Object* object)
{
    auto log = [&](const std::string& reason)
    { Log::Error(std::string("Unhandled error in ") + what + (object ? " of " + object->NameForLog() : "") + reason); };
    try
    {
        // Throws the error in flight again just to sort it by type; outside a catch block this
        // would terminate the program.
        throw;
    }
    catch (const CancelledError&)
    {
    }
    catch (const std::exception& error)
    {
        log(std::string(": ") + error.what());
    }
    catch (...)
    {
        log("");
    }
}

static bool Run(const char* what, const Object* object, const std::function<void()>& callback)
{
    try
    {
        callback();
        return true;
    }
    catch (...)
    {
        // A cancellation logs nothing, but still gives false.
        LogUnhandled(what, object);
        return false;
    }
}

bool RunGuarded(const char* what, const std::function<void()>& callback)
{
    return Run(what, nullptr, callback);
}

bool RunGuarded(const char* what, const Object& object, const std::function<void()>& callback)
{
    return Run(what, &object, callback);
}
