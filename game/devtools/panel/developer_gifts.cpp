/*
 * Gives or takes people and things for developers, working on the player's own save. Giving
 * everything first crafts and then sets levels, because a level can only be set on what is owned.
 * Taking everything moves the hired people back among the unhired and empties the lists of things.
 * Both end by clearing the reward queue.
 */
#include "game/devtools/panel/developer_gifts.h"

#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"

void DeveloperGifts::SetLevel(Capo& capo, int level)
{
    capo.Level = std::clamp(level, 1, Service::Get<CapoService>().Settings().GetMaxLevel(capo.rankIndex));
}

void DeveloperGifts::RaiseTo(Capo& capo, int level)
{
    const CapoSettings& settings = Service::Get<CapoService>().Settings();
    const CapoSettings::CapoRarity* ofRarity = settings.GetSettingsForRarity(capo.CardRarity());
    // Ranks count from 0, so a MaxRank of 5 allows index 4. Without settings for the rarity the
    // rank is not raised.
    const int highest = ofRarity ? ofRarity->MaxRank() - 1 : 0;
    // If ranks 0, 1 and 2 allow levels 10, 20 and 30, level 25 lifts rank 0 to 2. When the ranks
    // run out, SetLevel cuts the level instead.
    while (settings.GetMaxLevel(capo.rankIndex) < level && capo.rankIndex < highest)
        ++capo.rankIndex;
    SetLevel(capo, level);
}

void DeveloperGifts::AddTokens(Rarity rarity, int count)
{
    const int held = InventoryService::GetCapoUpgradeShardCount(rarity);
    // Summed in 64 bits so that a large count cannot overflow. Holding 5 and adding -8 gives 0, so
    // -5 is passed on.
    const std::int64_t wanted = std::clamp<std::int64_t>(std::int64_t(held) + count, 0, 1'000'000'000);
    Service::Get<InventoryService>().AddCharacterShard(rarity, int(wanted - held));
}

template <class Item>
static void GiveAll(int level)
{
    for (const auto& item : ItemCatalogue<Item>::All())
    {
        Service::Get<InventoryService>().Craft<Item>(item->Key(), 0);
        DeveloperGifts::SetLevel<Item>(item->Key(), level);
    }
}

void DeveloperGifts::GiveEverything(int level)
{
    for (const CharacterRef& person :
         Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player))
        Service::Get<InventoryService>().Craft<CharacterData>(person->id, 0);
    for (const std::shared_ptr<Capo>& capo : CapoService::HiredCapos())
        RaiseTo(*capo, level);
    GiveAll<WeaponData>(level);
    GiveAll<PerkData>(level);
    GiveAll<GearData>(level);
    GiveAll<GiftData>(level);
    RewardService::ClearRewardQueue();
}

// Whoever comes back begins with empty hands, and wherever he worked is free.
static void Dismiss(const std::shared_ptr<Capo>& capo)
{
    capo->ClearJobType();
    capo->assignedMansionRoom.reset();
    capo->EquippedWeapon.reset();
    capo->EquippedPerks = {};
    capo->UnequipGear();
    capo->UnequipGift();
    capo->ValidateWeapon();
    Service::Get<CapoService>().MakeCandidate(*capo);
    CapoService::UnhiredCapos().push_back(capo);
}

void DeveloperGifts::TakeEverything()
{
    UserCoreData& save = SaveGameService::SaveData();
    // The hired list is emptied before the loop, which walks its old contents.
    for (const std::shared_ptr<Capo>& capo : std::exchange(save.hiredCapos, {}))
        Dismiss(capo);
    save.weapons.clear();
    save.perks.clear();
    save.gear.clear();
    save.gifts.clear();
    RewardService::ClearRewardQueue();
}
