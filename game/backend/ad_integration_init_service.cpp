/*
 * Gives the installation a random id and reports the start of attribution. The id is made only
 * while none is stored, so later starts find the first one again.
 */
#include "game/backend/ad_integration_init_service.h"

#include "engine/core/value_types.h"
#include "engine/device/bytes.h"
#include "engine/device/preferences.h"
#include "engine/outside/reports.h"

static constexpr const char* attributionKey = "AttributionId";

DESCRIBE(AdIntegrationInitService)
{
    c.Extends<IServiceAsync>();
    c.Namespace("Dunmarrow.Ads");
}

std::string AdIntegrationInitService::AttributionId()
{
    return Preferences::GetText(attributionKey);
}

Task<> AdIntegrationInitService::InitEssentials()
{
    // Twelve random bytes become 16 characters of Base64, with no padding.
    if (AttributionId().empty())
        Preferences::SetText(attributionKey, Bytes::ToBase64(Bytes::Random(12)));
    Reports::Write(ReportServices::Attribution, "start", {{"environment", "production"}});
    co_return;
}
