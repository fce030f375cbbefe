/*
 * Describes each service kind with its base, so that class checks can climb to IService.
 */
#include "game/framework/services/service_kinds.h"

#include "engine/core/class_info.h"

DESCRIBE(IServiceStandard)
{
    c.Extends<IService>();
}

DESCRIBE(IServiceLoadingMessage)
{
    c.Extends<IService>();
}

DESCRIBE(IServiceAsync)
{
    c.Extends<IServiceLoadingMessage>();
}
