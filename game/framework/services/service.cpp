/*
 * Resets the cached look-ups on request and hands out the current provider, throwing if there is
 * none.
 */
#include "game/framework/services/service.h"

std::vector<void (*)()> Service::forget;

ServiceProvider& Service::Provider()
{
    if (!ServiceProvider::Instance())
        throw InvalidOperationError("No service provider has yet been created");
    return *ServiceProvider::Instance();
}

void Service::ForgetFound()
{
    for (auto forgetOne : std::exchange(forget, {}))
        forgetOne();
}
