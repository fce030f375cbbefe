#pragma once

#include "game/backend/remote_settings_asset.h"
#include "game/family/people/character_data.h"
#include "game/family/things/item_catalogue.h"
#include "game/framework/helpers/random_picks.h"
#include "game/framework/services/service_kinds.h"

// What a new player starts with.
class InventorySettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<InventorySettings>& c);

    std::vector<CapoCardReward> startingCapos;
    std::vector<WeaponCardReward> startingWeapons;
    std::vector<PerkCardReward> startingPerks;
};

// What the player collects: cards, and the people and things that are made of them. All of it stands in the save; ask
// for a save after a change, as anywhere.
//     inventory.AddCards<GearData>("Gear_HipFlask", 3);
// Item is CharacterData, WeaponData, PerkData, GearData or GiftData, and a key is what the save calls one of them.
class InventoryService : public Object, public IServiceStandard, public IServiceLoadingMessage
{
public:
    static void Describe(Class<InventoryService>& c);

    template <class Item>
    using KeyOf = typename decltype(Item::kind)::Key;
    using Reward = std::optional<RewardObject>; // for whoever shows it; none when there is nothing to show

    // As soon as there are enough cards of somebody or something, he joins the family, or the player has it. A quantity
    // below 0 takes cards away, as far as there are any. Cards of what nobody knows are counted, too.
    template <class Item>
    Reward AddCards(const KeyOf<Item>& anyKey, int quantity);
    template <class Item>
    static int GetCardCount(const KeyOf<Item>& anyKey);
    template <class Item>
    static std::shared_ptr<const Item> FindCard(const KeyOf<Item>& key); // null when nobody knows it

    // Cards of the one that is named, or else of any of the rarity: whatever capo, but only things that he lacks.
    Reward AddCards(const CapoCardReward& reward);
    Reward AddCards(const WeaponCardReward& reward);
    Reward AddCards(const PerkCardReward& reward);

    // Of one person or thing of the rarity, which he may have or not. Whoever still lacks cards comes first.
    template <class Item>
    Reward AddCardsOfAny(Rarity rarity, int quantity, bool onlyNew = false);

    struct CraftingInfo
    {
        int owned = 0; // cards
        int cost = 0;
    };
    template <class Item>
    static std::optional<CraftingInfo> GetCraftingInfo(const KeyOf<Item>& anyKey); // none when nobody knows it

    // The cards that he has of somebody or something, and what they are for.
    struct CardStock
    {
        const void* made = nullptr; // the capo or the thing that he has. Null: none so far
        int cards = 0;
        int craftingCost = 0;
        int nextCost = 0; // of the next star or level
    };
    static std::optional<CardStock> StockOf(const ICardDetails& card); // none: it isn't collected by cards

    // Makes it for this many cards. False when he has it, or nobody knows it.
    template <class Item>
    bool Craft(const KeyOf<Item>& anyKey, int cost);

    // By one level, which is paid for in money already.
    template <class Item>
    void LevelUp(const KeyOf<Item>& anyKey);

    // Tokens can fall below 0: look first whether he has them.
    RewardObject AddCharacterShard(Rarity rarity, int quantity);
    static int GetCapoUpgradeShardCount(Rarity rarity);
    static int MissingTokens(Rarity rarity); // for all stars of everybody; below 0 when some are left over

    static bool IsItemCrafted(const ICardDetails& card); // also true for what can't be made
    // The cards that are still missing for somebody's last star, or a thing's last level. Below 0 when some are left
    // over; one can always have more of what isn't collected for anything.
    static int MissingCards(const ICardDetails& card);
    template <class Item>
    static std::vector<KeyOf<Item>> WhoeverLacksCards(Rarity rarity);
    // The level of a capo, from 1, or the level index of a thing, from 0. None when he has no such thing.
    static std::optional<int> GetItemInstanceDetails(const ICardDetails* card);

    using Briefcases = std::vector<BriefcaseDataRef>;
    std::vector<RewardObject> AddBriefcase(const Briefcases& briefcases); // a reward a grade
    void RemoveBriefcase(BriefcaseDataRef briefcase);                     // it was opened
    static bool CanGetBriefcases() { return SaveGameService::SaveData().briefcases.size() < 4; }

    // How much is left of everything when each hired capo has what he carries. The counts are by level.
    template <class T, class CountEquipped>
    static OrderedMap<T, OrderedMap<int, int>> GetUnusedCardDict(const OrderedMap<T, OrderedMap<int, int>>& fullDict,
                                                                 CountEquipped countEquipped);

    void GrantStartingCards();   // what everybody begins with
    void DEBUG_ClearInventory(); // cards, gear, gifts and counters stay

    std::string EssentialsLoadingMessage() const override { return "Finding Items"; }
    std::string FinalLoadingMessage() const override { return "Opening Inventory"; }
    void InitEssentials() override;
    void InitFinal() override {}

private:
    void OnUserLoggedIn();
    void PatchDuplicatesToCards();

    // How people differ from things
    template <class Item>
    static std::vector<std::shared_ptr<const Item>> AllOf(Rarity rarity);
    static int CraftCost(const CraftableObject& item) { return item.InitialCraftCost(); }
    static int CraftCost(const CharacterData& character);
    static bool CanCraft(const CraftableObject& item) { return item.CanCraft(); }
    static bool CanCraft(const CharacterData& character);
    template <class Item>
    static void MakeOwn(const Item& item);
    static void MakeOwn(const CharacterData& character);

    template <class Item>
    static void ChangeCardCount(const KeyOf<Item>& key, int change);
    template <class Item>
    void Tell(const Item& item, int cardChange);
};

template <class Item>
std::shared_ptr<const Item> InventoryService::FindCard(const KeyOf<Item>& key)
{
    return ItemCatalogue<Item>::TryGet(key);
}
template <>
std::shared_ptr<const CharacterData> InventoryService::FindCard<CharacterData>(const std::string& id);

template <class Item>
std::vector<std::shared_ptr<const Item>> InventoryService::AllOf(Rarity rarity)
{
    return UvUtils::GetOrDefault(ItemCatalogue<Item>::AllByRarity(), rarity);
}
template <>
std::vector<std::shared_ptr<const CharacterData>> InventoryService::AllOf<CharacterData>(Rarity rarity);

template <class Item>
std::vector<InventoryService::KeyOf<Item>> InventoryService::WhoeverLacksCards(Rarity rarity)
{
    std::vector<KeyOf<Item>> keys;
    for (const auto& item : AllOf<Item>(rarity))
        if (MissingCards(*item) > 0)
            keys.push_back((*item).*Item::kind.key);
    return keys;
}

template <class Item>
void InventoryService::MakeOwn(const Item& item)
{
    UserCoreData& save = SaveGameService::SaveData();
    auto instance = std::make_shared<typename decltype(Item::kind)::Instance>();
    (*instance).*Item::kind.instanceKey = item.Key();
    (save.*Item::kind.instances).push_back(std::move(instance));
    ++(save.*Item::kind.total)[item.rarity];
    ++(save.CityData.CurrentCity().*Item::kind.cityTotal)[item.rarity];
}

template <class Item>
int InventoryService::GetCardCount(const KeyOf<Item>& anyKey)
{
    return UvUtils::GetOrDefault(SaveGameService::SaveData().*Item::kind.cards, Item::NormalKey(anyKey));
}

template <class Item>
void InventoryService::ChangeCardCount(const KeyOf<Item>& key, int change)
{
    int& count = (SaveGameService::SaveData().*Item::kind.cards)[key];
    count = int(std::clamp<std::int64_t>(std::int64_t(count) + change, 0, std::numeric_limits<int>::max()));
}

template <class Item>
void InventoryService::Tell(const Item& item, int cardChange)
{
    EventManager::FireGuarded(
        CardEvent{ToText(Item::kind.type), cardChange, ToText(item.rarity), ToText(item.*Item::kind.key)}, this);
}

template <class Item>
InventoryService::Reward InventoryService::AddCards(const KeyOf<Item>& anyKey, int quantity)
{
    if (quantity == 0)
        return std::nullopt;
    const KeyOf<Item>& key = Item::NormalKey(anyKey);
    const bool isNew = GetCardCount<Item>(key) < 1;
    ChangeCardCount<Item>(key, quantity);
    (quantity > 0 ? Item::kind.cardsAdded : Item::kind.cardsRemoved)(this);

    std::shared_ptr<const Item> item = FindCard<Item>(key);
    if (!item)
        return std::nullopt;
    if (CanCraft(*item))
        Craft<Item>(key, CraftCost(*item));
    Tell(*item, quantity);
    return RewardObject{item, double(quantity), true, isNew};
}

template <class Item>
InventoryService::Reward InventoryService::AddCardsOfAny(Rarity rarity, int quantity, bool onlyNew)
{
    auto items = AllOf<Item>(rarity);
    if (onlyNew)
        std::erase_if(items, [](const auto& item) { return IsItemCrafted(*item); });
    auto isComplete = [](const auto& item) { return MissingCards(*item) <= 0; };
    if (!std::ranges::all_of(items, isComplete))
        std::erase_if(items, isComplete);
    return items.empty() ? std::nullopt : AddCards<Item>((*UvUtils::GetRandom(items)).*Item::kind.key, quantity);
}

template <class Item>
std::optional<InventoryService::CraftingInfo> InventoryService::GetCraftingInfo(const KeyOf<Item>& anyKey)
{
    const KeyOf<Item>& key = Item::NormalKey(anyKey);
    std::shared_ptr<const Item> item = FindCard<Item>(key);
    return item ? std::optional(CraftingInfo{GetCardCount<Item>(key), CraftCost(*item)}) : std::nullopt;
}

template <class Item>
bool InventoryService::Craft(const KeyOf<Item>& anyKey, int cost)
{
    const KeyOf<Item>& key = Item::NormalKey(anyKey);
    std::shared_ptr<const Item> item = FindCard<Item>(key);
    if (!item || FindInstance<Item>(key))
        return false;
    // Nobody hears of it, and nothing is saved, before both have changed hands.
    if (cost > 0)
        ChangeCardCount<Item>(key, -cost);
    MakeOwn(*item);
    if (cost > 0)
    {
        Item::kind.cardsRemoved(this);
        Tell(*item, -cost);
    }
    Item::kind.crafted(this);
    EventManager::FireGuarded(CraftEvent{ToText(Item::kind.type), cost, ToText(item->rarity), ToText(key)}, this);
    return true;
}

template <class Item>
void InventoryService::LevelUp(const KeyOf<Item>& anyKey)
{
    const KeyOf<Item>& key = Item::NormalKey(anyKey);
    auto owned = FindInstance<Item>(key);
    if (!owned)
        return;
    ++owned->levelIndex;
    Item::kind.upgraded(this);
    Item::kind.tellCarrier(key, this);
}

template <class T, class CountEquipped>
OrderedMap<T, OrderedMap<int, int>>
InventoryService::GetUnusedCardDict(const OrderedMap<T, OrderedMap<int, int>>& fullDict, CountEquipped countEquipped)
{
    OrderedMap<T, OrderedMap<int, int>> unused = fullDict;
    for (auto& [key, counts] : unused)
        for (auto& [level, count] : counts)
            for (const auto& capo : SaveGameService::SaveData().hiredCapos)
                count -= countEquipped(*capo, key, level);
    return unused;
}
