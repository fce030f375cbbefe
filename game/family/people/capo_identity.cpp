/*
 * Looks up who a capo is through his characterDataId, so class, rarity and icon come from the
 * shared character data and not from his own record. What does stand in his record changes here by
 * small steps: an id that is set once, a reveal that is announced once, and a job. A new job also
 * rewrites the lists of workers that the saved buildings keep.
 */
#include "game/records/capo.h"

#include "engine/core/log.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/rewards/reward_cards.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/capo_events.h"
#include "game/state/save_game_service.h"

// Who a capo is and what he does.

const CharacterData& Capo::GetCharacterData() const
{
    // Stands in for a character that isn't found, so callers get a valid reference and empty data.
    // It is static because the reference has to outlive the call.
    static const CharacterData nobody;
    const CharacterRef character = Service::Get<CharacterDataService>().TryGetCharacterData(characterDataId);
    return character ? *character : nobody;
}

Capo::Stats Capo::UnitClass() const
{
    return GetCharacterData().unitClass;
}

std::string Capo::Name() const
{
    return NameOf(*this).SubString();
}

void Capo::SetInstanceGUID(int instanceGUID)
{
    // The first id stays, as buildings refer to him by it; later calls change nothing.
    if (!InstanceGUID)
        InstanceGUID = instanceGUID;
}

void Capo::SetRevealed()
{
    // The flag is set before the event goes out, so a listener that comes back here returns at
    // once.
    if (std::exchange(IsRevealed, true))
        return;
    // Gives null where shared_from_this would throw, when no shared_ptr holds him.
    std::shared_ptr<Capo> self = weak_from_this().lock();
    EventManager::FireGuarded(CapoRevealedEvent{self}, self);
}

Capo::LoyaltyStatus Capo::CurrentLoyalty() const
{
    // The product is cut to a whole step: 0.5 gives 2.5 and so step 2. The clamp keeps values
    // outside the range on the first or last status.
    return LoyaltyStatus(std::clamp(int(Loyalty * 5), 0, int(LoyaltyStatus::VeryLoyal)));
}

DunmarrowCharacterData Capo::ToCharacterData() const
{
    return GetCharacterData().ForNarrative();
}

// His card

std::string Capo::IconAddress() const
{
    return GetCharacterData().iconAddress;
}

LocID Capo::NameLocId() const
{
    return titleLocId;
}

LocID Capo::DescriptionLocId() const
{
    return titleLocId;
}

Rarity Capo::CardRarity() const
{
    return GetCharacterData().rarity;
}

bool Capo::Equals(const ICardDetails* other) const
{
    auto capo = dynamic_cast<const Capo*>(other);
    // Two capos with the same character count as the same card, whatever their level. Null or
    // another kind of card gives false.
    return capo && capo->characterDataId == characterDataId;
}

// His job

// The record of a business has a copy of who works there, for whoever reads the save. The game asks the CapoService.
static void NoteWhoWorksAt(int buildingGUID)
{
    auto& records = SaveGameService::SaveData().CityData.CurrentCity().BuildingData;
    const auto record = records.find(buildingGUID);
    if (record == records.end())
        return;
    // Starts from an empty list, so whoever has left drops out. A capo without an id is entered as
    // 0.
    std::vector<int>& ids = record->second.Capos.emplace();
    for (const std::shared_ptr<Capo>& capo : CapoService::GetCaposAt(buildingGUID))
        ids.push_back(capo->InstanceGUID.value_or(0));
}

void Capo::AssignJobType(JobType jobType, std::optional<int> buildingGUID)
{
    Log::Info(Format("Assigning Capo: {0} to Job: {1}", InstanceGUID ? ToText(*InstanceGUID) : "", jobType));
    Job = jobType;
    // The braces are evaluated from left to right: the old building comes out as the new one goes
    // in. Both are noted after the job is set, because GetCaposAt reads it. On a move from 7 to 9,
    // he vanishes from the list of 7 and appears in that of 9.
    for (std::optional<int> building : {std::exchange(AssignedBuildingGUID, buildingGUID), buildingGUID})
        if (building)
            NoteWhoWorksAt(*building);
}
