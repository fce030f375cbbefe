/*
 * Reads the listed tables of texts from content while the game starts, one per frame, and hands
 * them to LocManager together once the last is read.
 */
#include "engine/core/content.h"
#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/scene/component.h"
#include "game/framework/services/service_kinds.h"
#include "game/ui/texts/loc_manager.h"

// Loads the tables of texts that this release has, in place of the one that the program came with.
class LocalisationService : public Component, public IServiceAsync
{
public:
    static void Describe(Class<LocalisationService>& c);

    // True once the tables are handed over, even if some addresses had no text.
    bool LocalisationInitialised() const { return localisationInitialised; }

    Task<> InitEssentials() override;
    Task<> InitFinal() override { co_return; }
    std::string EssentialsLoadingMessage() const override { return "Pre-Downloading Required Localisation Resources."; }
    std::string FinalLoadingMessage() const override { return ""; }

private:
    std::vector<std::string> addressesForIndividualLocTables; // below content; earlier tables go before later ones
    bool localisationInitialised = false;
};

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
        // Spreads the reading over frames, so that a long list doesn't hold up the loading screen.
        co_await NextFrame();
        // An address without text is skipped, and the others keep their order, which decides which
        // table goes first.
        if (std::optional<std::string> text = Content::ReadText(address))
            tables.emplace_back(address, *text);
    }
    // Set in one step after the loop: frames pass in between, and nobody should look texts up in
    // half a list.
    LocManager::SetTables(std::move(tables));
    localisationInitialised = true;
}
