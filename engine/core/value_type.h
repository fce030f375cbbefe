#pragma once

#include "engine/core/json.h"
#include "engine/core/object.h"

#include <functional>
#include <string>
#include <string_view>

// Reads values out of JSON and says what is wrong with it: each problem is an error in the log that names file and
// line, and the value keeps its default.
// Defined in class_info.cpp.
class ValueReader
{
public:
    virtual ~ValueReader() = default;

    void Problem(const Json& where, std::string_view text);
    int Problems() const { return problems; }

    // A field that refers to an object names it by a path. What that means is the business of who builds the objects;
    // assign says whether the object is of the wanted kind.
    virtual void Reference(const Json& where, std::function<bool(Object*)> assign, std::string_view wanted);

    // Saved records of newer versions may hold members that we don't know; designers' files may not.
    bool unknownMembersAreProblems = true;
    std::string subject; // named in problems of values that stand in no file

private:
    int problems = 0;
};

// For texts from elsewhere: saves, servers. Unknown members are ignored.
class LenientReader : public ValueReader
{
public:
    LenientReader() { unknownMembersAreProblems = false; }
};

// While a tree of objects is copied: which copy stands for which source.
class ObjectCopies
{
public:
    virtual ~ObjectCopies() = default;
    virtual Object* CopyOf(Object* source) const { return source; }
};

// How the values of one type are written, read and copied (serialisation), for code that doesn't know the type.
class ValueType
{
public:
    virtual ~ValueType() = default;
    virtual std::string Name() const = 0;
    virtual Json Write(const void* value) const = 0;
    virtual void Read(void* value, const Json& json, ValueReader& reader) const = 0;
    virtual void Copy(void* to, const void* from, const ObjectCopies& copies) const = 0;
    virtual void ClearReferences(void*) const {}
};

// Of values that are copied by plain assignment.
template <class T>
class AssignableType : public ValueType
{
public:
    void Copy(void* to, const void* from, const ObjectCopies&) const override
    {
        *static_cast<T*>(to) = *static_cast<const T*>(from);
    }
};

// Specialise this for a type that reads or writes itself in a way of its own; value_types.h has the common ones.
template <class T>
struct ValueTypeFor;

template <class T>
const ValueType& TypeOf()
{
    static const ValueTypeFor<T> type;
    return type;
}

template <class T>
Json ToJson(const T& value)
{
    return TypeOf<T>().Write(&value);
}

template <class T>
void FromJson(T& value, const Json& json, ValueReader& reader)
{
    TypeOf<T>().Read(&value, json, reader);
}

// Reads a value that came from outside; what does not fit keeps its default and is logged.
template <class T>
T FromJson(const Json& json)
{
    T value{};
    LenientReader reader;
    FromJson(value, json, reader);
    return value;
}
