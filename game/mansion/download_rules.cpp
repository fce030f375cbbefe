// Where the player may soon be and whom he may meet there, for whoever reads their art ahead.
#include "engine/core/value_types.h"
#include "game/backend/remote_asset_download_service.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/character_data_service.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_tables.h"

#include <algorithm>
#include <set>

// What the player sees there first: houses, the boss, and what is asked for.
static std::set<std::string> PicturesOf(int index, const CitySettings& city)
{
    // A set, since buildings may share an icon and each address is wanted once.
    std::set<std::string> pictures;
    for (const BuildingMetadata& building : city.Buildings)
        pictures.insert({building.BuildingTypeIconAddress, building.BuildingCategoryIconAddress});
    for (const MissionRef& mission : MissionTables::Read(index, city).missions)
        pictures.insert(mission->IconAddress);
    // The boss may not be found; then his picture is left out.
    if (const CharacterRef boss = Service::Get<CharacterDataService>().GetBossCharacterData(city.BossId))
        pictures.insert(boss->iconAddress);
    // Whatever has no picture brings an empty address, which names nothing to fetch. One erase is
    // enough, as a set holds it once at most.
    pictures.erase("");
    return pictures;
}

// Asks for the templates of the current city and the next, but for the pictures of the next alone.
// The list is worked out anew on each call, so it follows the player from city to city.
class CityDownloadRule : public Object, public IRemoteAssetDownloadRule
{
public:
    static void Describe(Class<CityDownloadRule>& c);

    std::string LoadingMessage() const override { return "Loading City..."; }
    std::vector<std::string> GetRequiredAssetResourceLocations() override
    {
        const auto& cities = Service::Get<CityOverviewService>();
        const CitySettings& next = cities.NextCityData();
        std::vector<std::string> addresses = {cities.CurrentCitySettings().TemplateAddress, next.TemplateAddress};
        // The index comes from where next lies in AllCitySettings, so next must stay a reference
        // into that very list. The third city gives 2; a copy would give a meaningless number.
        std::ranges::copy(PicturesOf(int(&next - cities.AllCitySettings().data()), next),
                          std::back_inserter(addresses));
        return addresses;
    }
};

// Asks for the address of each character of type Rival, whatever city the player is in.
class CapoDownloadRule : public Object, public IRemoteAssetDownloadRule
{
public:
    static void Describe(Class<CapoDownloadRule>& c);

    std::string LoadingMessage() const override { return "Loading Capos..."; }
    std::vector<std::string> GetRequiredAssetResourceLocations() override
    {
        std::vector<std::string> addresses;
        for (const CharacterRef& rival :
             Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Rival))
            addresses.push_back(rival->address);
        return addresses;
    }
};

// Asks for one fixed address, whatever the state of the game.
class MansionDownloadRule : public Object, public IRemoteAssetDownloadRule
{
public:
    static void Describe(Class<MansionDownloadRule>& c);

    std::string LoadingMessage() const override { return "Loading Mansion..."; }
    std::vector<std::string> GetRequiredAssetResourceLocations() override { return {"mansion/house"}; }
};

DESCRIBE(CityDownloadRule)
{
    c.Extends<IRemoteAssetDownloadRule>();
}
DESCRIBE(CapoDownloadRule)
{
    c.Extends<IRemoteAssetDownloadRule>();
}
DESCRIBE(MansionDownloadRule)
{
    c.Extends<IRemoteAssetDownloadRule>();
}
