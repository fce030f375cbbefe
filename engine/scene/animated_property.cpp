#include "engine/scene/animated_property.h"

#include "engine/core/errors.h"
#include "engine/scene/scene_value_types.h"

#include <cstring>

static glm::vec4 ToNumbers(const glm::quat& rotation)
{
    return {rotation.x, rotation.y, rotation.z, rotation.w};
}

static glm::quat ToRotation(glm::vec4 numbers)
{
    return {numbers.w, numbers.x, numbers.y, numbers.z};
}

AnimatedProperty::AnimatedProperty(std::string fullName) : name(std::move(fullName))
{
    const size_t slash = name.rfind('/'), dot = name.rfind('.');
    const size_t start = slash == std::string::npos ? 0 : slash + 1;
    if (dot == std::string::npos || dot < start)
        throw Error(Format("'{0}' names no value, as \"Path/Component.field\" or \"Path/Object.position\" do", name));
    path = name.substr(0, start ? slash : 0);
    field = name.substr(dot + 1);

    const std::string owner = name.substr(start, dot - start);
    if (owner == "Object")
    {
        static constexpr std::string_view places[] = {"position", "rotation", "scale", "active"};
        auto found = std::find(std::begin(places), std::end(places), field);
        if (found == std::end(places))
            throw Error(Format("an object has no '{0}' that could be animated", field));
        place = Place(int(Place::Position) + int(found - places));
        type = place == Place::Active ? &TypeOf<bool>() : &TypeOf<glm::vec3>();
    }
    else
    {
        component = Catalogue::Find(owner);
        const FieldInfo* info = component && component->Is<Component>() ? component->FindField(field) : nullptr;
        if (!info || !info->type)
            throw Error(Format("there is no component '{0}' with a field '{1}'", owner, field));
        type = info->type;
    }
    turns = place == Place::Rotation || type == &TypeOf<glm::quat>();
    if (turns)
        type = &TypeOf<glm::vec3>();
    const ValueType* numeric[] = {&TypeOf<float>(), &TypeOf<glm::vec2>(), &TypeOf<glm::vec3>(), &TypeOf<glm::vec4>()};
    for (int i = 0; i < 4; ++i)
        if (type == numeric[i])
            numbers = i + 1;
}

AnimatedValue AnimatedProperty::ReadKey(const Json& json, ValueReader& reader) const
{
    AnimatedValue value;
    if (numbers)
        type->Read(&value.numbers, json, reader);
    else
        value.step = &json;
    return value;
}

AnimatedValue AnimatedProperty::BetweenKeys(const AnimatedValue& a, const AnimatedValue& b, float part) const
{
    if (!numbers)
        return part < 1 ? a : b;
    glm::vec4 between = a.numbers + (b.numbers - a.numbers) * part;
    return {turns ? ToNumbers(FromEuler(between)) : between};
}

AnimatedValue AnimatedProperty::Blend(const AnimatedValue& a, const AnimatedValue& b, float part) const
{
    if (!numbers)
        return b;
    return {turns ? ToNumbers(glm::slerp(ToRotation(a.numbers), ToRotation(b.numbers), part))
                  : a.numbers + (b.numbers - a.numbers) * part};
}

BoundProperty::BoundProperty(const AnimatedProperty& property, SceneObject& root) : property(&property)
{
    object = property.path.empty() ? &root : root.FindChild(property.path);
    if (!object)
        return;
    owner = WeakObject(object);
    if (property.place == AnimatedProperty::Place::Field)
    {
        component = object->FindComponent(*property.component);
        owner = WeakObject(component);
        if (!component)
            return;
        const FieldInfo* info = component->GetClass().FindField(property.field);
        field = static_cast<char*>(dynamic_cast<void*>(component)) + info->offset;
    }
    ReadRest();
}

void BoundProperty::ReadRest()
{
    switch (property->place)
    {
    case AnimatedProperty::Place::Position:
        restNumbers = glm::vec4(object->Local().position, 0);
        break;
    case AnimatedProperty::Place::Rotation:
        restNumbers = ToNumbers(object->Local().rotation);
        break;
    case AnimatedProperty::Place::Scale:
        restNumbers = glm::vec4(object->Local().scale, 0);
        break;
    case AnimatedProperty::Place::Active:
        restStep = object->IsActive();
        break;
    case AnimatedProperty::Place::Field:
        if (property->turns)
            restNumbers = ToNumbers(*static_cast<const glm::quat*>(field));
        else if (property->numbers)
            std::memcpy(&restNumbers, field, sizeof(float) * property->numbers);
        else
            restStep = property->type->Write(field);
    }
}

bool BoundProperty::IsSame(const BoundProperty& other) const
{
    return object == other.object && property->Name() == other.property->Name();
}

void BoundProperty::TakeRest(const BoundProperty& other)
{
    restNumbers = other.restNumbers;
    restStep = other.restStep;
}

void BoundProperty::Show(const AnimatedValue& value)
{
    if (!fresh && value == shown)
        return;
    fresh = false;
    shown = value;
    switch (property->place)
    {
    case AnimatedProperty::Place::Position:
        return object->SetLocalPosition(glm::vec3(value.numbers));
    case AnimatedProperty::Place::Rotation:
        return object->SetLocalRotation(ToRotation(value.numbers));
    case AnimatedProperty::Place::Scale:
        return object->SetLocalScale(glm::vec3(value.numbers));
    case AnimatedProperty::Place::Active:
        return object->SetActive(value.step->AsBool());
    case AnimatedProperty::Place::Field:
        if (property->turns)
            *static_cast<glm::quat*>(field) = ToRotation(value.numbers);
        else if (property->numbers)
            std::memcpy(field, &value.numbers, sizeof(float) * property->numbers);
        else
        {
            ValueReader reader;
            property->type->Read(field, *value.step, reader);
        }
        component->OnFieldsChanged();
    }
}
