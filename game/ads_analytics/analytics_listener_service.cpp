/*
 * Registers the listener as a standard service in the analytics namespace.
 */
#include "game/ads_analytics/analytics_listener_service.h"

#include "engine/core/value_types.h"

DESCRIBE(AnalyticsListenerService)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Dunmarrow.Analytics");
}
