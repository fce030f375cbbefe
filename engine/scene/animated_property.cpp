/*
 * Finds a value in a scene by its written name, reads and mixes its keys, and writes the result
 * into a live object. An AnimatedProperty is resolved once, from the classes alone; a
 * BoundProperty ties it to one object, remembers the rest value and takes results through Apply.
 * Numbers travel in a vec4: a rotation is three angles in its keys but a quaternion from
 * Interpolate on, which is what Blend and Apply expect. Values without numbers travel as pointers
 * to JSON.
 */
#include "engine/scene/animated_property.h"

#include "engine/core/errors.h"
#include "engine/scene/scene_value_types.h"

#include <algorithm>
#include <cstring>

static glm::vec4 ToNumbers(const glm::quat& rotation)
{
    return {rotation.x, rotation.y, rotation.z, rotation.w};
}

// The constructor of glm::quat takes w first, while the vec4 keeps it last.
static glm::quat ToRotation(glm::vec4 numbers)
{
    return {numbers.w, numbers.x, numbers.y, numbers.z};
}

// "Card/Image.color.a" gives the path "Card", the component Image, the field "color" and the
// single number "a". Without a slash the path stays empty and means the animated object itself.
AnimatedProperty::AnimatedProperty(std::string fullName) : name(std::move(fullName))
{
    const size_t start = name.rfind('/') + 1; // 0 without a slash
    const std::vector<std::string_view> parts = Split(std::string_view(name).substr(start), '.');
    if (parts.size() < 2 || parts.size() > 3)
        throw Error(Format("'{0}' names no value, as \"Path/Component.field\" or \"Path/Object.position\" do", name));
    path = name.substr(0, start ? start - 1 : 0);
    field = parts[1];
    if (parts[0] == "Object")
    {
        static constexpr std::string_view places[] = {"position", "rotation", "scale", "active"};
        auto found = std::find(std::begin(places), std::end(places), field);
        if (found == std::end(places))
            throw Error(Format("an object has no '{0}' that could be animated", field));
        // The names above must stand in the order of the enum after Field: "scale" is found at 2,
        // and Position + 2 is Scale.
        place = Place(int(Place::Position) + int(found - places));
        type = place == Place::Active ? &TypeOf<bool>() : &TypeOf<glm::vec3>();
    }
    else
    {
        component = ClassRegistry::Find(parts[0]);
        const FieldInfo* info = component && component->Is<Component>() ? component->FindField(field) : nullptr;
        if (!info || !info->type)
            throw Error(Format("there is no component '{0}' with a field '{1}'", parts[0], field));
        type = info->type;
    }
    // Keys of a rotation are read as three angles, so numbers becomes 3 although four are stored.
    // That is why ReadRest and Apply ask for isRotation before they look at numbers.
    isRotation = place == Place::Rotation || type == &TypeOf<glm::quat>();
    if (isRotation)
        type = &TypeOf<glm::vec3>();
    const ValueType* numeric[] = {&TypeOf<float>(), &TypeOf<glm::vec2>(), &TypeOf<glm::vec3>(), &TypeOf<glm::vec4>()};
    // Other types leave numbers at 0, which marks the value as discrete.
    for (int i = 0; i < 4; ++i)
        if (type == numeric[i])
            numbers = i + 1;
    if (parts.size() == 3)
        SelectNumber(parts[2]);
}

void AnimatedProperty::SelectNumber(std::string_view letter)
{
    // Colour letters stand for the same places as xyzw: "b" is found at 6, and 6 % 4 is 2, as for
    // "z". With three numbers "a" is refused, since 7 % 4 is 3.
    constexpr std::string_view letters = "xyzwrgba";
    size_t found = letter.size() == 1 ? letters.find(letter) : std::string_view::npos;
    if (isRotation || numbers < 2 || found == std::string_view::npos || int(found % 4) >= numbers)
        throw Error(Format("'{0}' has no number '{1}'", field, letter));
    first = int(found % 4);
    numbers = 1;
    type = &TypeOf<float>();
}

glm::vec4 AnimatedProperty::ReadNumbers(const void* place) const
{
    // Selected numbers move to the front: for "color.a" the fourth float lands in x. The unused
    // ones stay 0, so that Apply can compare whole vectors.
    glm::vec4 result(0);
    std::memcpy(&result, static_cast<const float*>(place) + first, sizeof(float) * numbers);
    return result;
}

void AnimatedProperty::WriteNumbers(glm::vec4 from, void* place) const
{
    std::memcpy(static_cast<float*>(place) + first, &from, sizeof(float) * numbers);
}

AnimatedValue AnimatedProperty::ReadKey(const Json& json, ValueReader& reader) const
{
    AnimatedValue value;
    if (numbers)
        type->Read(&value.numbers, json, reader);
    else
        value.discrete = &json;
    return value;
}

AnimatedValue AnimatedProperty::Interpolate(const AnimatedValue& a, const AnimatedValue& b, float part) const
{
    // A discrete value holds until the next key is reached.
    if (!numbers)
        return part < 1 ? a : b;
    // Mixing angles instead of quaternions keeps full turns: halfway from 0 to 720 is 360, while
    // both ends as quaternions would be the same rotation.
    glm::vec4 between = a.numbers + (b.numbers - a.numbers) * part;
    return {isRotation ? ToNumbers(FromEuler(between)) : between};
}

AnimatedValue AnimatedProperty::Blend(const AnimatedValue& a, const AnimatedValue& b, float part) const
{
    // Nothing in between here either, so the new value counts from the start of a blend.
    if (!numbers)
        return b;
    return {isRotation ? ToNumbers(glm::slerp(ToRotation(a.numbers), ToRotation(b.numbers), part))
                       : a.numbers + (b.numbers - a.numbers) * part};
}

// Keeps a pointer to the property, which must stay where it is as long as this lives. When the
// object isn't found, it stays unbound.
BoundProperty::BoundProperty(const AnimatedProperty& property, SceneObject& root) : property(&property)
{
    object = property.path.empty() ? &root : root.FindChild(property.path);
    if (!object)
        return;
    owner = WeakRef(object);
    if (property.place == AnimatedProperty::Place::Field)
    {
        component = object->FindComponent(*property.component);
        // From here on the component decides whether this is bound, as it can go while its object
        // stays.
        owner = WeakRef(component);
        if (!component)
            return;
        const FieldInfo* info = component->GetClass().FindField(property.field);
        // The cast to void* gives the start of the whole object, whatever base the pointer refers
        // to; the field's offset is added to that.
        field = static_cast<char*>(dynamic_cast<void*>(component)) + info->offset;
    }
    ReadRest();
}

void BoundProperty::ReadRest()
{
    const Transform& local = object->Local();
    switch (property->place)
    {
    case AnimatedProperty::Place::Position:
        restNumbers = property->ReadNumbers(&local.position);
        return;
    case AnimatedProperty::Place::Scale:
        restNumbers = property->ReadNumbers(&local.scale);
        return;
    case AnimatedProperty::Place::Rotation:
        restNumbers = ToNumbers(local.rotation);
        return;
    case AnimatedProperty::Place::Active:
        restDiscrete = object->IsActive();
        return;
    case AnimatedProperty::Place::Field:
        if (property->isRotation)
            restNumbers = ToNumbers(*static_cast<const glm::quat*>(field));
        else if (property->numbers)
            restNumbers = property->ReadNumbers(field);
        else
            restDiscrete = property->type->Write(field);
    }
}

bool BoundProperty::IsSame(const BoundProperty& other) const
{
    // Names are compared, not pointers, so that properties of different controllers can match.
    return object == other.object && property->Name() == other.property->Name();
}

// A binding made after another has written to the same property would take the animated value for
// its rest. Copying the rest of the earlier one prevents that.
void BoundProperty::CopyRest(const BoundProperty& other)
{
    restNumbers = other.restNumbers;
    restDiscrete = other.restDiscrete;
}

// Uses plain pointers to the object and its field, so it may be called only while IsBound.
// Discrete values are compared by address: equal JSON in another place is written again.
void BoundProperty::Apply(const AnimatedValue& value)
{
    if (!isDirty && value == applied)
        return;
    isDirty = false;
    applied = value;
    // Starts from the current transform, so that "position.x" leaves y and z as they are now.
    Transform local = object->Local();
    switch (property->place)
    {
    case AnimatedProperty::Place::Position:
        property->WriteNumbers(value.numbers, &local.position);
        return object->SetLocalPosition(local.position);
    case AnimatedProperty::Place::Scale:
        property->WriteNumbers(value.numbers, &local.scale);
        return object->SetLocalScale(local.scale);
    case AnimatedProperty::Place::Rotation:
        return object->SetLocalRotation(ToRotation(value.numbers));
    case AnimatedProperty::Place::Active:
        return object->SetActive(value.discrete->AsBool());
    case AnimatedProperty::Place::Field:
        if (property->isRotation)
            *static_cast<glm::quat*>(field) = ToRotation(value.numbers);
        else if (property->numbers)
            property->WriteNumbers(value.numbers, field);
        else
        {
            ValueReader reader;
            property->type->Read(field, *value.discrete, reader);
        }
        // The field was written directly in memory, so the component has to be told.
        component->OnFieldsChanged();
    }
}
