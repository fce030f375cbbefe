/*
 * Supplies the ValueType for each common kind of value, so that code which doesn't know the type
 * can write, read and copy it through TypeOf<T>(). Containers and wrappers hand their contents on
 * to the element's own ValueType, so nested types work by recursion. Types based on PlainType are
 * copied by assignment and refuse wrong JSON by returning false, which becomes one logged problem.
 * The others do their own reading, and their copying can swap references for those of a copied
 * object tree through ObjectCopies.
 */
#pragma once

#include "engine/core/class_info.h"
#include "engine/core/enum_names.h"
#include "engine/core/text.h"

#include <array>
#include <charconv>
#include <map>
#include <memory>
#include <optional>
#include <set>

// How the common types are read, written and copied. A plain type needs only Write and Read.
template <class T>
class PlainType : public AssignableType<T>
{
public:
    std::string Name() const override { return TypeName<T>(); }
    Json Write(const void* value) const final { return WriteValue(*static_cast<const T*>(value)); }
    // Final, so that each plain type reports a mismatch in the same words, such as "expected a
    // whole number, found 'abc'". Texts are quoted in full, other values only named by their kind.
    void Read(void* value, const Json& json, ValueReader& reader) const final
    {
        if (!ReadValue(*static_cast<T*>(value), json, reader))
            reader.Problem(json, Format("expected {0}, found {1}", Name(),
                                        json.IsText() ? "'" + json.AsText() + "'" : json.KindName()));
    }

    virtual Json WriteValue(const T& value) const = 0;
    // Return true also when only an element inside was wrong: that element's own Read has reported
    // it, and false would add a second problem for the whole value.
    virtual bool ReadValue(T& value, const Json& json, ValueReader& reader) const = 0; // false: not of this type
};

// A bool is arithmetic too, but this full specialisation is chosen over the constrained one below,
// so that flags and numbers don't stand in for each other.
template <>
struct ValueTypeFor<bool> : PlainType<bool>
{
    std::string Name() const override { return "a flag"; }
    Json WriteValue(const bool& value) const override { return value; }
    bool ReadValue(bool& value, const Json& json, ValueReader&) const override
    {
        value = json.AsBool(value);
        return json.IsBool();
    }
};

template <class T>
    requires std::is_arithmetic_v<T>
struct ValueTypeFor<T> : PlainType<T>
{
    std::string Name() const override { return std::integral<T> ? "a whole number" : "a number"; }
    Json WriteValue(const T& value) const override { return value; }
    bool ReadValue(T& value, const Json& json, ValueReader&) const override
    {
        if constexpr (std::floating_point<T>)
        {
            // Not-a-number and infinity are written as texts.
            if (!json.IsNumber() && !json.IsText())
                return false;
            double wide = json.AsDouble(1.5);
            // Getting the fallback 1.5 back from a text means that it holds no number. Real JSON
            // numbers are exempt from this test, so 1.5 itself is read.
            if (json.IsText() && wide == 1.5)
                return false;
            value = T(wide);
            return true;
        }
        else
        {
            // A number beyond 64 bits reads as whatever it is asked for.
            std::int64_t wide = json.AsInt(0);
            std::uint64_t large = json.AsUnsigned();
            // Asking with two different fallbacks tells a real value from a fallback: equal
            // answers mean that the number fits in a signed 64-bit integer.
            bool isWide = wide == json.AsInt(1);
            // Numbers too large for that are tried as unsigned, where 0 means that there was none.
            // So 18446744073709551615 fits a 64-bit unsigned field but no int, and 300 is refused
            // for an 8-bit field, which keeps its value.
            bool fits = json.IsNumber() && (isWide ? std::in_range<T>(wide) : large && std::in_range<T>(large));
            if (fits)
                value = isWide ? T(wide) : T(large);
            return fits;
        }
    }
};

template <>
struct ValueTypeFor<std::string> : PlainType<std::string>
{
    std::string Name() const override { return "a text"; }
    Json WriteValue(const std::string& value) const override { return value; }
    bool ReadValue(std::string& value, const Json& json, ValueReader&) const override
    {
        // Null is accepted as well, so that what MissingText writes can be read back without a
        // problem.
        if (json.IsText() || json.IsNull())
            value = json.AsText();
        return json.IsText() || json.IsNull();
    }
};

// For a field whose text may be missing, which says the same as an empty one: it is written as null.
class MissingText : public ValueTypeFor<std::string>
{
public:
    Json WriteValue(const std::string& value) const override { return value.empty() ? Json() : Json(value); }
};
// TypeOf<std::string>() never yields this one; it takes effect only where it is named explicitly.
inline const MissingText nullWhenEmpty;

template <>
struct ValueTypeFor<Json> : PlainType<Json>
{
    Json WriteValue(const Json& value) const override { return value; }
    // Any JSON fits, so this never leads to a problem.
    bool ReadValue(Json& value, const Json& json, ValueReader&) const override
    {
        value = json;
        return true;
    }
};

// Enumerations are written as numbers and read as numbers or names; a list of names makes a set of flags.
template <class T>
    requires std::is_enum_v<T>
struct ValueTypeFor<T> : PlainType<T>
{
    Json WriteValue(const T& value) const override { return std::int64_t(value); }
    bool ReadValue(T& value, const Json& json, ValueReader& reader) const override
    {
        // An integer is taken as it is, whether or not an enumerator has that value.
        if (json.IsInteger())
        {
            value = T(json.AsInt());
            return true;
        }
        if constexpr (NamedEnum<T>)
        {
            if (json.IsArray())
            {
                std::int64_t flags = 0;
                for (const Json& element : json.Elements())
                {
                    // Each element goes through the full Read, so a wrong name is reported at its
                    // own place and adds no bits, since flag starts at zero. Names for 1 and 4
                    // together give 5.
                    T flag{};
                    this->Read(&flag, element, reader);
                    flags |= std::int64_t(flag);
                }
                value = T(flags);
                return true;
            }
            if (auto named = EnumFromText<T>(json.AsText()))
            {
                value = *named;
                return true;
            }
        }
        return false;
    }
};

// For records held by value. Classes based on Object are left out, as fields hold those through a
// Ref, which has its own type below.
template <DescribesItself T>
    requires(!std::derived_from<T, Object>)
struct ValueTypeFor<T> : ValueType
{
    std::string Name() const override { return TypeName<T>(); }
    Json Write(const void* value) const override { return ClassOf<T>().WriteFields(value); }
    void Read(void* value, const Json& json, ValueReader& reader) const override
    {
        // Null leaves the record as it is, unlike for optionals and shared pointers, which null
        // empties.
        if (!json.IsNull())
            ClassOf<T>().ReadFields(value, json, reader);
    }
    void Copy(void* to, const void* from, const ObjectCopies& copies) const override
    {
        ClassOf<T>().CopyFields(to, from, copies);
    }
    void ClearReferences(void* value) const override { ClassOf<T>().ClearReferences(value); }
};

// A reference is written by nobody and read as a path.
template <class T>
struct ValueTypeFor<Ref<T>> : ValueType
{
    std::string Name() const override { return TypeName<T>(); }
    Json Write(const void*) const override { return nullptr; }
    void Read(void* value, const Json& json, ValueReader& reader) const override
    {
        auto& ref = *static_cast<Ref<T>*>(value);
        // Cleared before anything else, so a path that leads nowhere or to the wrong kind of
        // object leaves the reference unset and not at its old target.
        ref = nullptr;
        if (json.IsNull())
            return;
        // The reader may keep the function and call it once all objects exist. It holds the
        // address of the Ref, so the Ref must not move or die before then; the containers below
        // have to respect that.
        reader.Reference(
            json,
            [&ref](Object* object)
            {
                auto target = dynamic_cast<T*>(object);
                // Both pointers are passed on, since T may be an interface whose address differs
                // from that of its Object. A failed cast returns false, which tells the reader
                // that the object is of the wrong kind.
                if (target)
                    ref = Ref<T>(target, object);
                return target != nullptr;
            },
            TypeName<T>());
    }
    void Copy(void* to, const void* from, const ObjectCopies& copies) const override
    {
        auto& source = *static_cast<const Ref<T>*>(from);
        // Asks for the raw object, so that a destroyed target is carried over too. If CopyOf
        // returns the source itself, as for targets outside the copied tree, the reference is
        // shared; otherwise the copy is cast to T anew.
        Object* copy = source.RawObject() ? copies.CopyOf(source.RawObject()) : nullptr;
        *static_cast<Ref<T>*>(to) = copy == source.RawObject() ? source : Ref<T>(dynamic_cast<T*>(copy), copy);
    }
    void ClearReferences(void* value) const override { *static_cast<Ref<T>*>(value) = nullptr; }
};

// Absent is null.
template <class T>
struct ValueTypeFor<std::optional<T>> : ValueType
{
    std::string Name() const override { return TypeOf<T>().Name(); }
    Json Write(const void* value) const override
    {
        auto& optional = *static_cast<const std::optional<T>*>(value);
        return optional ? ToJson(*optional) : Json();
    }
    void Read(void* value, const Json& json, ValueReader& reader) const override
    {
        auto& optional = *static_cast<std::optional<T>*>(value);
        if (json.IsNull())
            return optional.reset();
        // A value already there is read in place, so members that the JSON leaves out can keep
        // what they had; an absent one is first made with its defaults.
        FromJson(optional ? *optional : optional.emplace(), json, reader);
    }
    void Copy(void* to, const void* from, const ObjectCopies& copies) const override
    {
        auto& source = *static_cast<const std::optional<T>*>(from);
        auto& target = *static_cast<std::optional<T>*>(to);
        // Emptied first, so that the copy is written into a fresh value and nothing of the old
        // target remains.
        target.reset();
        if (source)
            TypeOf<T>().Copy(&target.emplace(), &*source, copies);
    }
};

template <class T>
inline constexpr bool isSharedPointer = false;
template <class T>
inline constexpr bool isSharedPointer<std::shared_ptr<T>> = true;

// A record that several hold: reading fills the one that is there, so that everybody sees it.
template <class T>
struct ValueTypeFor<std::shared_ptr<T>> : ValueType
{
    std::string Name() const override { return TypeOf<T>().Name(); }
    Json Write(const void* value) const override
    {
        auto& pointer = *static_cast<const std::shared_ptr<T>*>(value);
        return pointer ? ToJson(*pointer) : Json();
    }
    void Read(void* value, const Json& json, ValueReader& reader) const override
    {
        auto& pointer = *static_cast<std::shared_ptr<T>*>(value);
        if (json.IsNull())
            return pointer.reset();
        // The record is made only when there is none. Replacing an existing one would part this
        // holder from the others.
        if (!pointer)
            pointer = std::make_shared<T>();
        FromJson(*pointer, json, reader);
    }
    // Only the pointer is copied: source and copy then hold the same record, and a change through
    // one shows in the other. That is why the object copies are not asked.
    void Copy(void* to, const void* from, const ObjectCopies&) const override
    {
        *static_cast<std::shared_ptr<T>*>(to) = *static_cast<const std::shared_ptr<T>*>(from);
    }
};

template <class T>
struct ValueTypeFor<std::vector<T>> : ValueType
{
    std::string Name() const override { return "a list of " + TypeOf<T>().Name(); }
    Json Write(const void* value) const override
    {
        Json::Array elements;
        for (const T& element : *static_cast<const std::vector<T>*>(value))
            elements.push_back(ToJson<T>(element));
        return Json(std::move(elements));
    }
    void Read(void* value, const Json& json, ValueReader& reader) const override
    {
        auto& list = *static_cast<std::vector<T>*>(value);
        // Null passes as an empty list. With any other kind the old list stays, because this
        // returns before clearing.
        if (!json.IsArray() && !json.IsNull())
            return reader.Problem(json, Format("expected {0}, found {1}", Name(), json.KindName()));
        // Sized first: references are filled in later, at their final place.
        list.clear();
        // Growing the list one by one would move elements whose addresses Ref's Read has handed
        // out. Clearing before resizing makes each element start from its defaults. Dropping null
        // pointers at the end moves only the pointers, so references inside the records keep their
        // addresses.
        list.resize(json.Elements().size());
        for (size_t i = 0; i < list.size(); ++i)
        {
            // A std::vector<bool> packs its bits and has no bool that FromJson could bind to, so
            // its elements are set by value.
            if constexpr (std::same_as<T, bool>)
                list[i] = json.Elements()[i].AsBool();
            else
                FromJson(list[i], json.Elements()[i], reader);
        }
        // Nobody expects gaps among the records of a list.
        if constexpr (isSharedPointer<T>)
            std::erase(list, nullptr);
    }
    void Copy(void* to, const void* from, const ObjectCopies& copies) const override
    {
        auto& source = *static_cast<const std::vector<T>*>(from);
        auto& target = *static_cast<std::vector<T>*>(to);
        // Numbers and enumerations hold no references, so the whole list is assigned at once. This
        // also keeps std::vector<bool> out of the branch below, which needs the address of each
        // element.
        if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
            target = source;
        else
        {
            target.clear();
            target.resize(source.size());
            // Each element is copied by its own type, so that references inside it can be turned
            // towards the copied objects.
            for (size_t i = 0; i < source.size(); ++i)
                TypeOf<T>().Copy(&target[i], &source[i], copies);
        }
    }
    void ClearReferences(void* value) const override
    {
        // The same test as in Copy: plain elements have nothing to clear, and std::vector<bool>
        // could not be walked by reference.
        if constexpr (!std::is_arithmetic_v<T> && !std::is_enum_v<T>)
            for (T& element : *static_cast<std::vector<T>*>(value))
                TypeOf<T>().ClearReferences(&element);
    }
};

template <class T, size_t N>
struct ValueTypeFor<std::array<T, N>> : PlainType<std::array<T, N>>
{
    std::string Name() const override { return Format("a list of {0} times {1}", N, TypeOf<T>().Name()); }
    Json WriteValue(const std::array<T, N>& value) const override
    {
        Json::Array elements;
        for (const T& element : value)
            elements.push_back(ToJson(element));
        return Json(std::move(elements));
    }
    bool ReadValue(std::array<T, N>& value, const Json& json, ValueReader& reader) const override
    {
        // The count must match exactly: with N = 3 a list of two is refused before any element is
        // touched.
        if (json.Elements().size() != N)
            return false;
        for (size_t i = 0; i < N; ++i)
            FromJson(value[i], json.Elements()[i], reader);
        return true;
    }
};

template <class T>
struct ValueTypeFor<std::set<T>> : PlainType<std::set<T>>
{
    std::string Name() const override { return TypeOf<std::vector<T>>().Name(); }
    Json WriteValue(const std::set<T>& value) const override
    {
        // Goes through the list type, so the elements are written in the sorted order of the set.
        return ToJson(std::vector<T>(value.begin(), value.end()));
    }
    bool ReadValue(std::set<T>& value, const Json& json, ValueReader& reader) const override
    {
        std::vector<T> elements;
        FromJson(elements, json, reader);
        // Elements that are equal after reading become one: [2, 1, 2] gives 1 and 2.
        value = std::set<T>(elements.begin(), elements.end());
        // True even for wrong JSON, since the list's Read above has already reported it.
        return true;
    }
};

template <class A, class B>
struct ValueTypeFor<std::pair<A, B>> : PlainType<std::pair<A, B>>
{
    Json WriteValue(const std::pair<A, B>& value) const override
    {
        return Json(Json::Members{{"Item1", ToJson(value.first)}, {"Item2", ToJson(value.second)}});
    }
    bool ReadValue(std::pair<A, B>& value, const Json& json, ValueReader& reader) const override
    {
        // Each half is optional: a missing one keeps its value, and only JSON that is no object
        // counts as a mismatch.
        if (const Json* first = json.Find("Item1"))
            FromJson(value.first, *first, reader);
        if (const Json* second = json.Find("Item2"))
            FromJson(value.second, *second, reader);
        return json.IsObject();
    }
};

// Keys of maps are texts in JSON: numbers in decimal, enumerations by name.
template <class K>
std::string KeyToText(const K& key)
{
    return ToText(key);
}

template <class K>
std::optional<K> KeyFromText(const std::string& text)
{
    if constexpr (std::same_as<K, std::string>)
        return text;
    else
    {
        // Names are tried first; a text that is no name may still be the number of an enumerator.
        if constexpr (NamedEnum<K>)
            if (auto named = EnumFromText<K>(text))
                return named;
        std::int64_t number = 0;
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        // The number must use up the whole text: "12" is a key, while "12a", " 12" and an empty
        // text are not.
        return error == std::errc() && end == text.data() + text.size() ? std::optional(K(number)) : std::nullopt;
    }
}

// Goes by what a type can do, so both std::map and OrderedMap match. A std::set has no mapped_type
// and keeps its own specialisation.
template <class M>
concept MapLike = requires(M map, const typename M::key_type& key)
{
    typename M::mapped_type;
    map[key];
    map.clear();
};

template <MapLike M>
struct ValueTypeFor<M> : ValueType
{
    using K = typename M::key_type;
    using V = typename M::mapped_type;

    std::string Name() const override { return "a map of " + TypeOf<V>().Name(); }
    Json Write(const void* value) const override
    {
        Json::Members members;
        // Members follow the order of the map's walk: sorted for std::map, the order of insertion
        // for OrderedMap.
        for (const auto& [key, element] : *static_cast<const M*>(value))
            members.emplace_back(KeyToText(key), ToJson<V>(element));
        return Json(std::move(members));
    }
    void Read(void* value, const Json& json, ValueReader& reader) const override
    {
        auto& map = *static_cast<M*>(value);
        // As with lists, null empties the map, while any other wrong kind leaves it untouched.
        if (!json.IsObject() && !json.IsNull())
            return reader.Problem(json, Format("expected {0}, found {1}", Name(), json.KindName()));
        map.clear();
        for (const auto& [name, element] : json.All())
        {
            // A key that can't be read costs only its own entry; the rest are still read. Two
            // names may mean one key, such as "1" and "01" for whole numbers: the later one is
            // then read over the same entry.
            std::optional<K> key = KeyFromText<K>(name);
            // References inside the element rely on the entry staying where it is while others are
            // added, which std::map and OrderedMap both ensure.
            if (key)
                FromJson(map[*key], element, reader);
            else
                reader.Problem(element, Format("'{0}' is no key of {1}", name, Name()));
        }
    }
    void Copy(void* to, const void* from, const ObjectCopies& copies) const override
    {
        auto& target = *static_cast<M*>(to);
        target.clear();
        // target[key] makes a default value in the order of the source, and V's own type then
        // fills it, so that references inside are translated as well.
        for (const auto& [key, element] : *static_cast<const M*>(from))
            TypeOf<V>().Copy(&target[key], &element, copies);
    }
    void ClearReferences(void* value) const override
    {
        // Only the mapped values are visited; references in keys are not cleared.
        for (auto&& entry : *static_cast<M*>(value))
            TypeOf<V>().ClearReferences(const_cast<std::remove_const_t<V>*>(&entry.second));
    }
};
