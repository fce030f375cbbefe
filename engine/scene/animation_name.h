#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The number by which code can ask for a parameter or a state of an animation. It is the same on every run; 0 is none.
constexpr int AnimationHash(std::string_view name)
{
    std::uint32_t hash = 2166136261u;
    for (char letter : name)
        hash = (hash ^ std::uint8_t(letter)) * 16777619u;
    return name.empty() ? 0 : int(hash);
}

// A parameter or a state, by its name or by its hash.
struct AnimationName
{
    AnimationName(int hash) : hash(hash) {}
    AnimationName(std::string_view name) : hash(AnimationHash(name)), name(name) {}
    AnimationName(const std::string& name) : AnimationName(std::string_view(name)) {}
    AnimationName(const char* name) : AnimationName(std::string_view(name)) {}

    int hash;
    std::string_view name; // empty when it came as a hash

    std::string ToText() const { return name.empty() ? std::to_string(hash) : std::string(name); }
};
