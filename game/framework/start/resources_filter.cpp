/*
 * Registers the fields of the filter and of its entries, each under its own name.
 */
#include "game/framework/start/resources_filter.h"

#include "engine/core/value_types.h"

DESCRIBE(ResourcesFilter::FilterData)
{
    c.Field("group", &FilterData::group);
    c.Field("filters", &FilterData::filters);
}

DESCRIBE(ResourcesFilter)
{
    c.Field("filters", &ResourcesFilter::filters);
}
