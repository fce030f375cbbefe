#pragma once

#include "engine/core/class_info.h"
#include "engine/scene/scene_object.h"

#include <glm/vec4.hpp>

// An animated value at one moment: up to four numbers, a rotation as a quaternion; or, for flags, texts and whatever
// else has nothing in between, the JSON it is written as.
struct AnimatedValue
{
    glm::vec4 numbers{0};
    const Json* discrete = nullptr;

    friend bool operator==(const AnimatedValue&, const AnimatedValue&) = default;
};

// What a clip can animate, by its path from the animated object down: a described field of a component,
// "Card/Image.color", or an object's own position, rotation, scale or active flag, "Card/Object.scale".
class AnimatedProperty
{
public:
    explicit AnimatedProperty(std::string name); // an error when there is no such property

    const std::string& Name() const { return name; }

    // A key's value as content writes it. Between keys a rotation is three angles, so that it can turn round and round.
    AnimatedValue ReadKey(const Json& json, ValueReader& reader) const;
    AnimatedValue Interpolate(const AnimatedValue& a, const AnimatedValue& b, float part) const;
    AnimatedValue Blend(const AnimatedValue& a, const AnimatedValue& b, float part) const;

private:
    friend class BoundProperty;
    void SelectNumber(std::string_view letter);
    glm::vec4 ReadNumbers(const void* place) const;
    void WriteNumbers(glm::vec4 from, void* place) const;

    enum class Place
    {
        Field,
        Position,
        Rotation,
        Scale,
        Active
    };

    std::string name;
    std::string path; // of the object
    Place place = Place::Field;
    const ClassInfo* component = nullptr;
    std::string field;
    const ValueType* type = nullptr; // of its keys
    int first = 0;                   // of its numbers
    int numbers = 0;                 // how many; without any there is nothing in between
    bool isRotation = false;
};

// An animated property of one live object. Its rest value is the one from before it was animated.
class BoundProperty
{
public:
    BoundProperty(const AnimatedProperty& property, SceneObject& root);

    bool IsBound() const { return owner.Get() != nullptr; }
    bool IsSame(const BoundProperty& other) const;
    AnimatedValue Rest() const { return {restNumbers, property->numbers ? nullptr : &restDiscrete}; }
    void CopyRest(const BoundProperty& other);

    void Apply(const AnimatedValue& value); // writes it when it is another one than last time
    void MarkDirty() { isDirty = true; }    // or in any case

private:
    void ReadRest();

    const AnimatedProperty* property;
    WeakRef owner; // the object or its component
    SceneObject* object = nullptr;
    Component* component = nullptr;
    void* field = nullptr;

    glm::vec4 restNumbers{0};
    Json restDiscrete;
    AnimatedValue applied;
    bool isDirty = true;
};
