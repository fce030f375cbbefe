#pragma once

#include "engine/core/object.h"

#include <any>
#include <string>

// A value of any type, or none. Who receives it asks for the type that he expects.
class AnyValue
{
public:
    AnyValue() = default;
    AnyValue(std::nullptr_t) {}
    AnyValue(const char* text) : value(std::string(text)) {}
    template <class T>
    AnyValue(T* target) : AnyValue(Ref<T>(target))
    {
    }
    template <class T>
    AnyValue(const Ref<T>& target) : object(target.RawObject())
    {
    }
    template <class T>
        requires(!std::same_as<T, AnyValue>)
    AnyValue(T value) : value(std::move(value)) {}

    // Whether anything was given, be it an object that is destroyed by now.
    explicit operator bool() const { return object.Raw() || value.has_value(); }

    // Null when it is no T. An object is all that its class extends, and missing once it is destroyed.
    template <class T>
    auto As() const
    {
        if constexpr (std::derived_from<T, Object>)
            return dynamic_cast<T*>(object.Get());
        else
            return std::any_cast<T>(&value);
    }

private:
    Ref<Object> object;
    std::any value;
};
