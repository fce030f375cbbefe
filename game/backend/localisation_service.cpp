#include "game/backend/localisation_service.h"

#include "engine/core/content.h"
#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "game/ui/texts/loc_manager.h"

DESCRIBE(LocalisationService)
{
    c.Extends<Component, IServiceAsync>();
    c.Namespace("Dunmarrow.Localisation");
    FIELDS(addressesForIndividualLocTables);
}

Task<> LocalisationService::InitEssentials()
{
    std::vector<LocTable> tables;
    for (const std::string& address : addressesForIndividualLocTables)
    {
        co_await NextFrame();
        if (std::optional<std::string> text = Content::ReadText(address))
            tables.emplace_back(address, *text);
    }
    LocManager::SetTables(std::move(tables));
    localisationInitialised = true;
}
