#pragma once

#include "engine/core/log.h"
#include "game/family/things/craftable_object.h"
#include "game/framework/helpers/collections.h"

// All items of one kind, in the order of their list: GearService::TryGet("Gear_HipFlask"). Entries are shared and never
// change; whoever keeps one over a change of the tables keeps the old one.
template <class Item>
class ItemCatalogue
{
public:
    using ItemRef = std::shared_ptr<const Item>;
    using Key = typename decltype(Item::kind)::Key;

    static const std::vector<ItemRef>& All()
    {
        if (version != CSVLoader::Version())
            Load();
        return items;
    }

    // What everybody has without owning it: the default weapon. It is not among the others; other kinds have none.
    static const ItemRef& Default()
    {
        All();
        return defaultItem;
    }

    // Null when there is no such item. An empty key means the default.
    static ItemRef TryGet(const Key& anyKey)
    {
        const Key& key = Item::NormalKey(anyKey);
        const std::vector<ItemRef>& all = All();
        if (defaultItem && (key == Key() || key == defaultItem->Key()))
            return defaultItem;
        auto found = UvUtils::Find(all, [&](const ItemRef& item) { return item->Key() == key; });
        return found ? *found : nullptr;
    }

    // A copy as it is at a level, whatever the player owns. An index past the last level reads the last one.
    static ItemRef TryGetAtLevel(const Key& key, int levelIndex)
    {
        ItemRef item = TryGet(key);
        if (!item)
            return nullptr;
        auto copy = std::make_shared<Item>(*item);
        copy->InstanceLevelIndex = std::clamp(levelIndex, 0, item->GetMaxLevel());
        return copy;
    }

    // Only rarities that have any.
    static OrderedMap<Rarity, std::vector<ItemRef>> AllByRarity()
    {
        OrderedMap<Rarity, std::vector<ItemRef>> groups;
        for (const ItemRef& item : All())
            groups[item->rarity].push_back(item);
        return groups;
    }

    // While the game starts, so that no frame waits for them later.
    static void ReadAllTables()
    {
        for (const ItemRef& item : All())
            item->GetMaxLevel();
    }

private:
    // A list that has lost all its items, or the default one, changes nothing.
    static void Load()
    {
        version = CSVLoader::Version();
        std::vector<ItemRef> newItems;
        ItemRef newDefault;
        ItemListReader list(Item::kind.list);
        while (list.NextRow())
        {
            auto item = std::make_shared<Item>();
            if (!item->Read(list))
                continue;
            if (item->isDefault && !newDefault)
                newDefault = item;
            else
                newItems.push_back(item);
        }
        if (newItems.empty() || (defaultItem && !newDefault))
            return Log::Error(Format("{0} lacks items that the game needs", Item::kind.list));
        items = std::move(newItems);
        defaultItem = std::move(newDefault);
    }

    static inline std::vector<ItemRef> items;
    static inline ItemRef defaultItem;
    static inline int version = 0;
};
