#include "game/framework/services/ab_testing_service.h"

#include "engine/core/value_types.h"

DESCRIBE(ABGroupSettings::GroupParameter)
{
    c.Field("DebugKey", &GroupParameter::DebugKey);
    c.Field("Key", &GroupParameter::Key);
    c.Field("Value", &GroupParameter::Value);
}

DESCRIBE(ABGroupSettings::ABGroup)
{
    c.Field("Name", &ABGroup::Name);
    c.Field("Parameters", &ABGroup::Parameters);
}

DESCRIBE(ABGroupSettings)
{
    c.Field("ABGroups", &ABGroupSettings::ABGroups);
}

DESCRIBE(ABTestingService)
{
    c.Extends<Component, IServiceStandard>();
    c.Namespace("Dunmarrow");
    c.Field("ABGroupSettings", &ABTestingService::groupSettings);
}
