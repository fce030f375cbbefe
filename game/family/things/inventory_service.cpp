/*
 * Keeps the player's collection in the save: capos, weapons, perks, tokens and briefcases. A login
 * brings old saves up to date in an order that matters: weapon names first, then starting cards,
 * then old duplicates turned into cards. Rewards go through AddCards, which counts the cards and
 * crafts the item once CanCraft allows it. The specialisations for CharacterData stand in for the
 * catalogue that things come from. The counts of missing cards decide whom a random reward
 * prefers.
 */
#include "game/family/things/inventory_service.h"

#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/upgrade_materials.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"

#include <limits>

DESCRIBE(InventorySettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(startingCapos, startingWeapons, startingPerks);
}

DESCRIBE(InventoryService)
{
    c.Extends<IServiceStandard, IServiceLoadingMessage>();
    c.DependsOn<CapoService>(); // it hears of a login first
    c.DependsOn<CharacterDataService>();
}

// People and things keep their stock in different places, so each kind is asked in its own way.
// The pointer in the result does not keep its object alive.
std::optional<InventoryService::CardStock> InventoryService::StockOf(const ICardDetails& card)
{
    if (auto character = dynamic_cast<const CharacterData*>(&card))
    {
        const std::shared_ptr<Capo> hired = FindInstance<CharacterData>(character->id);
        // Somebody whom FindCard doesn't know gets zeros for cards and cost.
        const CraftingInfo info = GetCraftingInfo<CharacterData>(character->id).value_or(CraftingInfo());
        return CardStock{hired.get(), info.owned, info.cost, hired ? hired->CurrentUpgradeCardsRequired() : 0};
    }
    if (auto thing = dynamic_cast<const CraftableObject*>(&card))
    {
        const CraftableObject::Holding holding = thing->PlayersHolding();
        // At level index 2, the next cost is the one for index 3.
        return CardStock{holding.instance, holding.cards.value_or(0), thing->InitialCraftCost(),
                         thing->LevelUpCostAtLevelIndex(thing->LevelIndex() + 1)};
    }
    return std::nullopt;
}

void InventoryService::InitEssentials()
{
    EventManager::Listen<UserLoggedInEvent>({this, [this] { OnUserLoggedIn(); }});
}

// Logins

// Old saves have weapons' names as they are shown.
static void NormaliseWeaponNames(UserCoreData& save)
{
    for (const auto& weapon : save.weapons)
        weapon->name = WeaponData::NormalKey(weapon->name);
    for (const auto* capos : {&save.hiredCapos, &save.unhiredCapos})
        for (const auto& capo : *capos)
            if (capo->EquippedWeapon)
                capo->EquippedWeapon->name = WeaponData::NormalKey(capo->EquippedWeapon->name);
    // Two old spellings can lead to the same key, so the counts are added up in a new map: 3 cards
    // under one and 4 under the other become 7. Renaming in place would disturb the loop over the
    // old map.
    OrderedMap<std::string, int> cards;
    for (const auto& [name, count] : save.WeaponCards)
        cards[WeaponData::NormalKey(name)] += count;
    save.WeaponCards = std::move(cards);
}

void InventoryService::OnUserLoggedIn()
{
    UserCoreData& save = SaveGameService::SaveData();
    // This comes first because the steps below look weapons up by name and count cards under the
    // normal key.
    NormaliseWeaponNames(save);
    // One weapon or one perk is enough to count as a player who has begun.
    if (save.weapons.empty() && save.perks.empty())
        GrantStartingCards();
    if (!save.hasCardsPatchBeenApplied)
        PatchDuplicatesToCards();
}

void InventoryService::GrantStartingCards()
{
    const Ref<InventorySettings> settings = SettingsAssets::Get<InventorySettings>();
    // Capos have a check of their own: somebody without weapons and perks may still have hired
    // people, and then gets no starting capos.
    if (SaveGameService::SaveData().hiredCapos.empty())
    {
        for (const CapoCardReward& capo : settings->startingCapos)
            AddCards(capo);
        SaveGameService::SaveData().CapoRevealQueue.clear(); // he knows those with whom he begins
    }
    for (const WeaponCardReward& weapon : settings->startingWeapons)
        AddCards(weapon);
    for (const PerkCardReward& perk : settings->startingPerks)
        AddCards(perk);
}

// Runs once for a save, guarded by hasCardsPatchBeenApplied. Weapons' duplicates become cards,
// while those of perks are just dropped.
void InventoryService::PatchDuplicatesToCards()
{
    UserCoreData& save = SaveGameService::SaveData();
    for (const auto& instance : save.weapons)
    {
        // Read and set to 0 in one step, so the same duplicates can't be converted twice.
        const int duplicates = std::exchange(instance->quantity, 0);
        // AddCards can craft, which would append to save.weapons during this loop. Craft refuses
        // what is already owned, and these weapons are.
        if (WeaponService::ItemRef weapon = WeaponService::TryGet(instance->name))
            AddCards<WeaponData>(instance->name, weapon->GetDuplicatesToCardsPatchAmount(*instance, duplicates));
    }
    for (const auto& instance : save.perks)
        instance->quantity = 0; // they are worth nothing
    // Set before saving, so that the flag and the converted counts are stored together.
    save.hasCardsPatchBeenApplied = true;
    SaveGameService::SaveGame();
}

// People

template <>
CharacterRef InventoryService::FindCard<CharacterData>(const std::string& id)
{
    return Service::Get<CharacterDataService>().FindInTables(id);
}

template <>
std::vector<CharacterRef> InventoryService::AllOf<CharacterData>(Rarity rarity)
{
    // Only characters of the Player type, so a random reward never picks anybody else.
    return Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player, rarity);
}

int InventoryService::CraftCost(const CharacterData& character)
{
    const CapoSettings::CapoRarity* ofRarity =
        Service::Get<CapoService>().Settings().GetSettingsForRarity(character.rarity);
    // A rarity without settings costs 0, and Craft takes no cards for a cost of 0.
    return ofRarity ? ofRarity->craftingCost : 0;
}

bool InventoryService::CanCraft(const CharacterData& character)
{
    return Service::Get<CapoService>().CanCraftCapo(character.id).canCraft;
}

// Whoever waits at the door is hired from there.
void InventoryService::MakeOwn(const CharacterData& character)
{
    auto isHim = [&](const auto& capo) { return capo->characterDataId == character.id; };
    const auto* waiting = UvUtils::Find(CapoService::UnhiredCapos(), isHim);
    // Holds its own shared pointer, so he stays alive whatever hiring does to the list that
    // waiting points into.
    const std::shared_ptr<Capo> capo =
        waiting ? *waiting : Service::Get<CapoService>().MakeCapo(character.rarity, 1, character.id);
    CapoService::Introduce(*capo);
    Service::Get<CapoService>().HireCapo(capo);
}

// Rewards

InventoryService::Reward InventoryService::AddCards(const CapoCardReward& reward)
{
    // A blank id counts as none, even one made of spaces. Then the rarity decides, and capos
    // already hired can be picked, too.
    if (!reward.isRandom && !Trim(reward.capoId).empty())
        return AddCards<CharacterData>(reward.capoId, reward.quantity);
    return AddCardsOfAny<CharacterData>(reward.rarity, reward.quantity);
}

InventoryService::Reward InventoryService::AddCards(const WeaponCardReward& reward)
{
    if (!reward.isRandom && !Trim(reward.weaponId).empty())
        return AddCards<WeaponData>(reward.weaponId, reward.quantity);
    // With onlyNew set, a player who has all weapons of the rarity gets no cards, and the result
    // is empty.
    return AddCardsOfAny<WeaponData>(reward.rarity, reward.quantity, true);
}

InventoryService::Reward InventoryService::AddCards(const PerkCardReward& reward)
{
    // PerkId::None does here what a blank id does for capos and weapons.
    if (!reward.isRandom && reward.id != PerkId::None)
        return AddCards<PerkData>(reward.id, reward.quantity);
    return AddCardsOfAny<PerkData>(reward.rarity, reward.quantity, true);
}

// Tokens

RewardObject InventoryService::AddCharacterShard(Rarity rarity, int quantity)
{
    int& held = SaveGameService::SaveData().characterShards[rarity];
    // Must be read before the change, as held refers to the count in the save. From 0, adding 5 is
    // new; from 5, adding 5 more is not.
    const bool isNew = held == 0;
    held += quantity;
    (quantity > 0 ? FireCue<Au_AddCharacterCard> : FireCue<Au_RemoveCharacterCard>)(this);
    return {std::make_shared<CapoToken>(rarity), double(quantity), false, isNew};
}

int InventoryService::GetCapoUpgradeShardCount(Rarity rarity)
{
    return UvUtils::GetOrDefault(SaveGameService::SaveData().characterShards, rarity);
}

// What he has of a card

std::optional<int> InventoryService::GetItemInstanceDetails(const ICardDetails* card)
{
    // A null card passes all the casts as null and ends with no result.
    if (auto item = dynamic_cast<const CraftableObject*>(card))
    {
        const InventoryItemInstance* owned = item->PlayersHolding().instance;
        return owned ? std::optional(owned->levelIndex) : std::nullopt;
    }
    auto capo = dynamic_cast<const Capo*>(card);
    auto character = dynamic_cast<const CharacterData*>(card);
    if (!capo && !character)
        return std::nullopt;
    // A Capo is looked up by his character, too, so the level is that of the hired one and not of
    // the object passed in.
    std::shared_ptr<Capo> hired = FindInstance<CharacterData>(capo ? capo->characterDataId : character->id);
    return hired ? std::optional(hired->Level) : std::nullopt;
}

bool InventoryService::IsItemCrafted(const ICardDetails& card)
{
    const bool canBeMade = dynamic_cast<const CraftableObject*>(&card) || dynamic_cast<const Capo*>(&card) ||
                           dynamic_cast<const CharacterData*>(&card);
    // What counts is whether there is a level, not its value: a thing at level index 0 is crafted.
    return !canBeMade || GetItemInstanceDetails(&card);
}

// What all the stars that he still lacks take together
static UpgradeMaterial CostOfMissingStars(const CharacterData& character)
{
    const std::vector<UpgradeMaterial>& steps = GetUpgradeMaterials(character.id);
    const auto hired = FindInstance<CharacterData>(character.id);
    const int lastStar = Service::Get<CapoService>().Settings().GetMaxRankUpgrades(character.rarity);
    UpgradeMaterial whole;
    // Starts after the star he has, or at star 0 when he isn't hired. With rankIndex 2 and a last
    // star of 5, it adds up stars 3, 4 and 5. Without steps the sum stays 0, and the index below
    // is never taken from an empty list.
    for (int star = hired ? hired->rankIndex + 1 : 0; star <= lastStar && !steps.empty(); ++star)
    {
        // Stars beyond the list repeat its last step: with 4 steps, star 5 reads index 3.
        const UpgradeMaterial& step = steps[std::min(size_t(star), steps.size() - 1)];
        whole.cards += step.cards;
        whole.tokens += step.tokens;
    }
    return whole;
}

int InventoryService::MissingTokens(Rarity rarity)
{
    // Starts with what he holds as a negative number. With 10 tokens, and two characters who need
    // 6 and 8, the result is 4.
    int missing = -GetCapoUpgradeShardCount(rarity);
    for (const CharacterRef& character : AllOf<CharacterData>(rarity))
        missing += CostOfMissingStars(*character).tokens;
    return missing;
}

static int MissingCardsOf(const CharacterData& character)
{
    return CostOfMissingStars(character).cards - InventoryService::GetCardCount<CharacterData>(character.id);
}

static int MissingCardsOf(const CraftableObject& item)
{
    const CraftableObject::Holding holding = item.PlayersHolding();
    int missing = -holding.cards.value_or(0);
    // A thing that he doesn't own starts at index 0, so the cost of that first level is counted as
    // well.
    for (int level = holding.instance ? holding.instance->levelIndex + 1 : 0; level < item.GetMaxLevel(); ++level)
        missing += item.LevelUpCostAtLevelIndex(level);
    return missing;
}

int InventoryService::MissingCards(const ICardDetails& card)
{
    if (const auto* character = dynamic_cast<const CharacterData*>(&card))
        return MissingCardsOf(*character);
    const auto* item = dynamic_cast<const CraftableObject*>(&card);
    // The largest int keeps a card that isn't collected from ever looking complete.
    return item ? MissingCardsOf(*item) : std::numeric_limits<int>::max();
}

// Cases

std::vector<RewardObject> InventoryService::AddBriefcase(const Briefcases& briefcases)
{
    UserCoreData& save = SaveGameService::SaveData();
    std::vector<RewardObject> rewards;
    for (const auto& briefcase : briefcases)
    {
        ++save.briefcasesTotal[briefcase->Type];
        ++save.CityData.CurrentCity().briefcasesObtained[briefcase->Type];
        auto card = std::make_shared<BriefcaseRewardData>(briefcase->Type);
        auto isSame = [&](const RewardObject& reward) { return reward.CardDetails->Equals(card.get()); };
        if (RewardObject* known = UvUtils::Find(rewards, isSame))
            ++known->Quantity;
        else
        {
            auto isOfType = [&](const auto& held) { return held->Type == briefcase->Type; };
            // New means that the save held none of this type before the call.
            rewards.push_back({card, 1, false, !UvUtils::Exists(save.briefcases, isOfType)});
        }
    }
    // Added only after the loop, or else each type would find itself in the save and nothing would
    // be new.
    save.briefcases.insert(save.briefcases.end(), briefcases.begin(), briefcases.end());
    EventManager::FireGuarded(Au_BriefcaseAdd{}, this);
    return rewards;
}

// The reference is taken by value, so Type can still be read after both lists have let go of the
// case.
void InventoryService::RemoveBriefcase(BriefcaseDataRef briefcase)
{
    UserCoreData& save = SaveGameService::SaveData();
    std::erase(save.briefcases, briefcase);
    std::erase(save.pendingBriefcasesToOpen, briefcase);
    ++save.CityData.CurrentCity().briefcasesOpened[briefcase->Type];
}

// For developers

void InventoryService::DEBUG_ClearInventory()
{
    // With weapons, perks and hired capos gone, the next login grants the starting cards again,
    // capos included.
    UserCoreData& save = SaveGameService::SaveData();
    save.hiredCapos.clear();
    save.perks.clear();
    save.weapons.clear();
    save.briefcases.clear();
    save.characterShards.clear();
}
