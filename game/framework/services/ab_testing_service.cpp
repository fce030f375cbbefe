/*
 * Names the fields of the group settings and of the service that holds them for the type
 * descriptions.
 */
#include "game/framework/services/ab_testing_service.h"

#include "engine/core/value_types.h"

DESCRIBE(ABGroupSettings::GroupParameter)
{
    FIELDS(DebugKey, Key, Value);
}

DESCRIBE(ABGroupSettings::ABGroup)
{
    FIELDS(Name, Parameters);
}

DESCRIBE(ABGroupSettings)
{
    FIELDS(ABGroups);
}

DESCRIBE(ABTestingService)
{
    c.Extends<Component, IServiceStandard>();
    c.Namespace("Dunmarrow");
    // The described name is given by hand because it differs from the member's.
    c.Field("ABGroupSettings", &ABTestingService::groupSettings);
}
