#pragma once

#include "engine/core/class_info.h"
#include "engine/scene/scene_object.h"

#include <glm/vec4.hpp>

// An animated value at one moment: up to four numbers, a rotation as a quaternion; or, for flags, texts and whatever
// else has nothing in between, the JSON it is written as.
struct AnimatedValue
{
    glm::vec4 numbers{0};
    const Json* step = nullptr;

    friend bool operator==(const AnimatedValue&, const AnimatedValue&) = default;
};

// What a clip can move, named from the animated object down: a described field of a component, "Card/Image.color", or
// an object's own position, rotation, scale or active flag, "Card/Object.scale".
class AnimatedProperty
{
public:
    explicit AnimatedProperty(std::string name); // throws an error that says what there is none of

    const std::string& Name() const { return name; }

    // A key's value as content writes it. Between keys a rotation is three angles, so that it can turn round and round.
    AnimatedValue ReadKey(const Json& json, ValueReader& reader) const;
    AnimatedValue BetweenKeys(const AnimatedValue& a, const AnimatedValue& b, float part) const;
    AnimatedValue Blend(const AnimatedValue& a, const AnimatedValue& b, float part) const;

private:
    friend class BoundProperty;
    void PickNumber(std::string_view letter);
    glm::vec4 NumbersIn(const void* place) const;
    void PutNumbers(glm::vec4 from, void* place) const;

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
    bool turns = false;
};

// That property of one live object.
class BoundProperty
{
public:
    BoundProperty(const AnimatedProperty& property, SceneObject& root);

    bool IsThere() const { return owner.Get() != nullptr; }
    bool IsSame(const BoundProperty& other) const;
    AnimatedValue Rest() const { return {restNumbers, property->numbers ? nullptr : &restStep}; } // before animations
    void TakeRest(const BoundProperty& other);

    void Show(const AnimatedValue& value); // writes it when it is another one than last time
    void Refresh() { fresh = true; }       // or in any case

private:
    void ReadRest();

    const AnimatedProperty* property;
    WeakObject owner; // the object or its component
    SceneObject* object = nullptr;
    Component* component = nullptr;
    void* field = nullptr;

    glm::vec4 restNumbers{0};
    Json restStep;
    AnimatedValue shown;
    bool fresh = true;
};
