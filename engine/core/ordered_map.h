#pragma once

#include <concepts>
#include <functional>
#include <initializer_list>
#include <list>
#include <string_view>
#include <unordered_set>
#include <utility>

// A map in the order in which its keys were added (insertion order). Used like the standard maps; texts are looked up
// without making a string. An entry stays in its place, and references to it stay valid, until it is removed, so
// entries may be added during a walk, and all but the current one removed. A key that is added again goes to the end.
template <class Key, class Value>
class OrderedMap
{
    using Entries = std::list<std::pair<const Key, Value>>;

public:
    using key_type = Key;
    using mapped_type = Value;
    using value_type = typename Entries::value_type;
    using iterator = typename Entries::iterator;
    using const_iterator = typename Entries::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> values) : OrderedMap(values.begin(), values.end()) {}
    template <class Iterator>
    OrderedMap(Iterator first, Iterator end)
    {
        for (; first != end; ++first)
            try_emplace(first->first, first->second);
    }
    OrderedMap(const OrderedMap& other) : OrderedMap(other.begin(), other.end()) {}
    OrderedMap(OrderedMap&& other) noexcept { swap(other); }
    OrderedMap& operator=(OrderedMap other) noexcept
    {
        swap(other);
        return *this;
    }

    void swap(OrderedMap& other) noexcept
    {
        entries.swap(other.entries);
        index.swap(other.index);
    }

    iterator begin() { return entries.begin(); }
    iterator end() { return entries.end(); }
    const_iterator begin() const { return entries.begin(); }
    const_iterator end() const { return entries.end(); }
    size_t size() const { return entries.size(); }
    bool empty() const { return entries.empty(); }

    template <class K = Key>
    iterator find(const K& key)
    {
        auto found = index.find(key);
        return found == index.end() ? entries.end() : *found;
    }
    template <class K = Key>
    const_iterator find(const K& key) const
    {
        auto found = index.find(key);
        return found == index.end() ? entries.end() : const_iterator(*found);
    }
    template <class K = Key>
    bool contains(const K& key) const
    {
        return index.contains(key);
    }

    // Adds an entry at the end, or leaves the one that is there as it is.
    template <class... Args>
    std::pair<iterator, bool> try_emplace(const Key& key, Args&&... args)
    {
        if (auto found = find(key); found != end())
            return {found, false};
        entries.emplace_back(std::piecewise_construct, std::forward_as_tuple(key),
                             std::forward_as_tuple(std::forward<Args>(args)...));
        auto added = std::prev(entries.end());
        index.insert(added);
        return {added, true};
    }

    Value& operator[](const Key& key) { return try_emplace(key).first->second; }

    iterator erase(iterator entry)
    {
        index.erase(entry);
        return entries.erase(entry);
    }
    template <class K = Key>
    size_t erase(const K& key)
    {
        auto found = find(key);
        if (found == end())
            return 0;
        erase(found);
        return 1;
    }
    void clear()
    {
        index.clear();
        entries.clear();
    }

    // Equal keys and values in the same order.
    friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.entries == b.entries; }

private:
    // The index holds places in the list and is asked for keys.
    static const Key& KeyOf(const iterator& entry) { return entry->first; }
    template <class K>
    static const K& KeyOf(const K& key)
    {
        return key;
    }

    struct Hash
    {
        using is_transparent = void;
        size_t operator()(const auto& key) const
        {
            if constexpr (std::convertible_to<Key, std::string_view>)
                return std::hash<std::string_view>()(KeyOf(key));
            else
                return std::hash<Key>()(KeyOf(key));
        }
    };

    struct Equal
    {
        using is_transparent = void;
        bool operator()(const auto& a, const auto& b) const { return KeyOf(a) == KeyOf(b); }
    };

    Entries entries;
    std::unordered_set<iterator, Hash, Equal> index;
};
