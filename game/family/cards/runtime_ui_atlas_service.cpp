/*
 * Draws one atlas for each kind of card while the game starts, and finds portraits in them by the
 * address of their icon. Kinds gathers addresses and rarities from the other services, and
 * InitFinal makes an atlas of each list, one in a frame.
 */
#include "game/family/cards/runtime_ui_atlas_service.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "game/family/people/character_data_service.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"

DESCRIBE(RuntimeUIAtlasService)
{
    c.Extends<DunmarrowAsyncServiceBase, IPortraits>();
    c.DependsOn<CharacterDataService>();
    // Kinds reads the lists of all these services, so a kind that is added there needs its service
    // here too.
    c.DependsOn<WeaponService, PerkService, GearService, GiftService>();
    FIELDS(cardTemplate);
}

template <class Items>
static std::vector<RuntimeUIAtlas::Element> Elements(const Items& items)
{
    std::vector<RuntimeUIAtlas::Element> elements;
    for (const auto& item : items)
        elements.push_back({item->IconAddress(), item->CardRarity()});
    return elements;
}

std::vector<std::vector<RuntimeUIAtlas::Element>> RuntimeUIAtlasService::Kinds()
{
    return {Elements(Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player)),
            Elements(WeaponService::All()), Elements(PerkService::All()), Elements(GearService::All()),
            Elements(GiftService::All())};
}

Task<> RuntimeUIAtlasService::InitFinal()
{
    const std::vector<std::vector<RuntimeUIAtlas::Element>> kinds = Kinds();
    for (const std::vector<RuntimeUIAtlas::Element>& kind : kinds)
    {
        atlases.emplace_back(*cardTemplate, kind);
        co_await NextFrame(); // the splash goes on moving
    }
    // The base has its turn last, when all atlases are made.
    Task<> base = DunmarrowAsyncServiceBase::InitFinal();
    co_await base;
}

PictureRef RuntimeUIAtlasService::GetPortrait(const std::string& iconAddress) const
{
    // The atlases are searched in the order of Kinds, and the first that has the address wins.
    // While they are still being made, those to come can't be found.
    for (const RuntimeUIAtlas& atlas : atlases)
        if (PictureRef portrait = atlas.Find(iconAddress))
            return portrait;
    return nullptr;
}
