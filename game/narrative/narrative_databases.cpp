/*
 * Looks up what dialogues refer to by id: characters, backgrounds, flags and items. Most lookups
 * return the stored entry, or null when there is none. Characters need a further step, because an
 * entry may stand for whoever is the player's capo or the city's boss at the moment;
 * GetCharacterData then asks the running services. The Knows methods let ids be checked while
 * content is read, without any of those services.
 */
#include "game/narrative/narrative_databases.h"

#include "game/city/city_overview_service.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/shootout_service.h"

void NarrativeCharacter::Describe(Class<NarrativeCharacter>& c)
{
    FIELDS(characterId, characterName, characterNameOverride, portraitAddress, type, side);
}

LocSubstring NarrativeCharacter::CharacterName() const
{
    return characterNameOverride.empty() ? LocSubstring(characterName) : LocSubstring(characterNameOverride);
}

DESCRIBE(NarrativeActorDatabase)
{
    FIELDS(narrativeCharacters);
}

const NarrativeCharacter* NarrativeActorDatabase::FindEntry(std::string_view characterId) const
{
    return UvUtils::Find(narrativeCharacters, [&](const auto& entry) { return entry.characterId == characterId; });
}

// Empty in two cases: the id is unknown, or the entry stands for a capo or rival and there is
// nobody to fill the part just now. It returns a copy, as such a character is put together on each
// call.
std::optional<NarrativeCharacter> NarrativeActorDatabase::GetCharacterData(std::string_view characterId) const
{
    const NarrativeCharacter* entry = FindEntry(characterId);
    if (!entry)
        return std::nullopt;
    switch (entry->type)
    {
    case NarrativeCharacterType::Capo:
        return PlayerCharacter();
    case NarrativeCharacterType::Rival:
        return RivalCharacter();
    default:
        return *entry;
    }
}

// The id of an entry of type Capo, or an empty string if the database has none.
std::string NarrativeActorDatabase::PlayerId() const
{
    const auto* entry =
        UvUtils::Find(narrativeCharacters, [](const auto& one) { return one.type == NarrativeCharacterType::Capo; });
    return entry ? entry->characterId : "";
}

std::optional<NarrativeCharacter> NarrativeActorDatabase::PlayerCharacter() const
{
    // In a shootout the first living fighter of the player's team speaks. If there is no shootout,
    // or nobody on the team is alive, the choice falls to CapoService. Either service may be
    // absent.
    if (const auto* fights = Service::TryGet<ShootoutService>())
        for (const Actor_Shootout* fighter : fights->GetLivingActorsOnTeam(ShootoutTeam::PlayersTeam))
            return NarrativeCharacter{fighter->CapoData().ToCharacterData()};
    const auto* capos = Service::TryGet<CapoService>();
    const auto capo = capos ? capos->GetCapoForNarrative() : std::nullopt;
    return capo ? std::optional(NarrativeCharacter{*capo}) : std::nullopt;
}

std::optional<NarrativeCharacter> NarrativeActorDatabase::RivalCharacter() const
{
    // Unlike PlayerCharacter, this uses Get rather than TryGet, so it is meant for times when a
    // city is there.
    const CitySettings& city = Service::Get<CityOverviewService>().CurrentCitySettings();
    const CharacterRef boss =
        city.HasBossData() ? Service::Get<CharacterDataService>().GetBossCharacterData(city.BossId) : nullptr;
    return boss ? std::optional(NarrativeCharacter{boss->ForNarrative()}) : std::nullopt;
}

void NarrativeEnvironment::Describe(Class<NarrativeEnvironment>& c)
{
    FIELDS(environmentId, environmentBackground2D);
}

DESCRIBE(NarrativeEnvironmentsDatabase)
{
    FIELDS(narrativeEnvironments);
}

const NarrativeEnvironment* NarrativeEnvironmentsDatabase::GetEnvironmentData(std::string_view environmentId) const
{
    return UvUtils::Find(narrativeEnvironments,
                         [&](const auto& entry) { return entry.environmentId == environmentId; });
}

DESCRIBE(NarrativeEventsDatabase)
{
    FIELDS(narrativeEvents);
}

bool NarrativeEventsDatabase::Knows(std::string_view eventId) const
{
    return UvUtils::Contains(narrativeEvents, eventId);
}

void NarrativeItem::Describe(Class<NarrativeItem>& c)
{
    FIELDS(itemId, itemName, itemIcon, itemType);
}

DESCRIBE(NarrativeItemsDatabase)
{
    FIELDS(narrativeItems);
}

const NarrativeItem* NarrativeItemsDatabase::GetItemData(std::string_view itemId) const
{
    return UvUtils::Find(narrativeItems, [&](const auto& entry) { return entry.itemId == itemId; });
}
