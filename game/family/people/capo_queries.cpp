/*
 * Answers questions about the player's capos by going through the lists in the save from front to
 * back; nothing is cached, so an answer holds until the lists change. The lookups for one person
 * share FindCapo, which returns the first match or null. On top of them stand the questions about
 * rooms, businesses, crafting and rank, which combine the capos with counts from the save and
 * costs from the settings.
 */
#include "game/family/people/capo_service.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/family/people/character_data_service.h"
#include "game/family/things/weapon_data.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/services/service.h"
#include "game/records/building_metadata.h"
#include "game/state/save_game_service.h"

// Who in the family is meant.

using CapoRef = CapoService::CapoRef;

// The condition gets a Capo&, not the pointer, so the lists must hold no null entries.
template <class Condition>
static CapoRef FindCapo(const std::vector<CapoRef>& capos, Condition condition)
{
    // Find points into the list; the shared_ptr is copied out, so the result stays valid when the
    // list changes later.
    const CapoRef* found = UvUtils::Find(capos, [&](const CapoRef& capo) { return condition(*capo); });
    return found ? *found : nullptr;
}

static CapoRef FindByGUID(const std::vector<CapoRef>& capos, int instanceGUID)
{
    // A capo who has no id yet matches no number, not even 0.
    CapoRef capo = FindCapo(capos, [&](const Capo& capo) { return capo.InstanceGUID == instanceGUID; });
    // An id is expected to lead to somebody, so a miss is logged here; the other lookups return
    // null silently.
    if (!capo)
        Log::Warning(Format("No capo can be found with GUID: {0}", instanceGUID));
    return capo;
}

CapoRef CapoService::GetHiredCapo(int instanceGUID) const
{
    return FindByGUID(HiredCapos(), instanceGUID);
}

CapoRef CapoService::GetUnhiredCapo(int instanceGUID) const
{
    return FindByGUID(UnhiredCapos(), instanceGUID);
}

CapoRef CapoService::TryGetCapoData(std::string_view name) const
{
    // Compares the name as Name() gives it, not an id. Two capos with one name can't be told apart
    // here: the first wins.
    auto hasName = [&](const Capo& capo) { return capo.Name() == name; };
    CapoRef hired = FindCapo(HiredCapos(), hasName);
    return hired ? hired : FindCapo(UnhiredCapos(), hasName);
}

CapoRef CapoService::GetCapoOfCharacter(std::string_view characterId) const
{
    return FindCapo(HiredCapos(), [&](const Capo& capo) { return capo.characterDataId == characterId; });
}

CapoRef CapoService::GetCapoThatOwnsWeapon(std::string_view weaponName) const
{
    // The comparison below is exact, so the name is brought to its normal key first.
    const std::string name = WeaponData::NormalKey(weaponName);
    return FindCapo(HiredCapos(),
                    [&](const Capo& capo) { return capo.EquippedWeapon && capo.EquippedWeapon->name == name; });
}

CapoRef CapoService::GetCapoThatOwnsPerk(PerkId perk) const
{
    // A perk slot may be empty, so it is tested before its perk is read.
    auto holdsIt = [perk](const auto& slot) { return slot && slot->perk == perk; };
    return FindCapo(HiredCapos(), [&](const Capo& capo) { return UvUtils::Exists(capo.EquippedPerks, holdsIt); });
}

CapoRef CapoService::GetCapoThatOwnsGear(std::string_view gearId) const
{
    return FindCapo(HiredCapos(), [&](const Capo& capo) { return capo.EquippedGearIdentifier == gearId; });
}

CapoRef CapoService::GetCapoThatOwnsGift(std::string_view giftId) const
{
    return FindCapo(HiredCapos(), [&](const Capo& capo) { return capo.EquippedGiftIdentifier == giftId; });
}

std::optional<DunmarrowCharacterData> CapoService::GetCapoForNarrative() const
{
    if (HiredCapos().empty())
        return std::nullopt;
    // The first in the list speaks, so the order of hiredCapos matters.
    return HiredCapos()[0]->ToCharacterData();
}

std::array<CapoRef, 4> CapoService::GetCaposAssignedToRoom(MansionRoomType room) const
{
    std::array<CapoRef, 4> slots;
    for (const CapoRef& capo : HiredCapos())
    {
        if (!capo->assignedMansionRoom || capo->assignedMansionRoom->type != room)
            continue;
        int slot = capo->assignedMansionRoom->slot;
        // The exchange puts him in and hands back whoever was there, so a second capo in the same
        // slot is noticed. A slot outside 0 to 3 makes at() throw. Slots without anybody stay
        // null.
        if (std::exchange(slots.at(slot), capo))
            throw GameException(Format("Multiple capos assigned to the {0} room, slot {1}", room, slot));
    }
    return slots;
}

static bool WorksAt(const Capo& capo, int buildingGUID)
{
    // The building alone isn't enough: a capo with another job doesn't count, even if the id still
    // stands in his record.
    return capo.Job == Capo::JobType::Patrol && capo.AssignedBuildingGUID == buildingGUID;
}

std::vector<CapoRef> CapoService::GetCaposAt(int buildingGUID)
{
    std::vector<CapoRef> capos;
    for (const CapoRef& capo : HiredCapos())
        if (WorksAt(*capo, buildingGUID))
            capos.push_back(capo);
    return capos;
}

int CapoService::GetLevelsAt(int buildingGUID)
{
    int levels = 0;
    for (const CapoRef& capo : HiredCapos())
        if (WorksAt(*capo, buildingGUID))
            levels += capo->Level;
    return levels;
}

bool CapoService::RunsByItself(const BuildingMetadata& building)
{
    const int levels = GetLevelsAt(building.Guid);
    // A requirement of 0 still needs somebody there, hence the first test. With a requirement of
    // 10, capos of levels 4 and 6 are enough together.
    return levels > 0 && levels >= building.AutomationLevelRequirement;
}

CapoService::CraftingInfo CapoService::CanCraftCapo(const std::string& characterId) const
{
    const CharacterRef character = Service::Get<CharacterDataService>().TryGetCharacterData(characterId);
    const auto& cards = SaveGameService::SaveData().CapoCards;
    auto owned = cards.find(characterId);
    // Nobody can be crafted twice: a hired capo gives the default answer, which is no and a cost
    // of -1, just like an unknown character or one without a card entry.
    if (!character || owned == cards.end() || GetCapoOfCharacter(characterId))
        return {};
    const CapoSettings::CapoRarity* ofRarity = settings->GetSettingsForRarity(character->rarity);
    if (!ofRarity)
        return {};
    // The cost is told even when the cards don't suffice: 30 cards at a cost of 50 give false and
    // 50.
    return {owned->second >= ofRarity->craftingCost, ofRarity->craftingCost};
}

std::optional<CapoService::RankUpInfo> CapoService::GetRankUpInfo(const std::string& characterId) const
{
    CapoRef capo = GetCapoOfCharacter(characterId);
    if (!capo)
        return std::nullopt;
    const UserCoreData& save = SaveGameService::SaveData();
    // Cards are counted for each character, but shards for each rarity, so capos of one rarity
    // draw on the same shards. A missing entry counts as the default value.
    return RankUpInfo{UvUtils::GetOrDefault(save.CapoCards, characterId),
                      UvUtils::GetOrDefault(save.characterShards, capo->CardRarity()),
                      capo->CurrentUpgradeCardsRequired(), capo->CurrentUpgradeTokensRequired()};
}
