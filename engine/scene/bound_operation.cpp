/*
 * Finds the component that offers an operation named in content, and calls it. The search climbs
 * from a starting object through its parents at each call, so it follows changes in the tree.
 * Below that stand the ways in which content writes, reads and copies such an operation.
 */
#include "engine/scene/bound_operation.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"

Component* BoundOperation::FindTarget(const Component& holder) const
{
    // An object given by "on" is only where the climb begins; its parents are asked too. On one
    // object, the first component that offers the name wins.
    for (SceneObject* object = on ? on.Get() : &holder.GetObject(); object; object = object->Parent())
        for (const Ref<Component>& component : object->Components())
            if (component->GetClass().FindOperation(name))
                return component.Raw();
    Log::Error(Format("{0}: nobody at '{1}' offers the operation '{2}'", where, holder.GetObject().Path(), name));
    return nullptr;
}

bool BoundOperation::Check(const Component& holder) const
{
    // No operation at all is fine; a missing target has been logged by FindTarget.
    return !IsSet() || FindTarget(holder);
}

void BoundOperation::Call(const Component& holder, const Json& with) const
{
    if (!IsSet())
        return;
    // The Ref holds the target while its operation runs, which may remove it from the scene. A
    // null argument counts as none, so the caller's value is used.
    if (Ref<Component> target{FindTarget(holder)})
        target->GetClass().FindOperation(name)->Call(*target, argument.IsNull() ? with : argument);
}

Json ValueTypeFor<BoundOperation>::Write(const void* value) const
{
    auto& operation = *static_cast<const BoundOperation*>(value);
    return operation.argument.IsNull() ? Json(operation.name) : Json(Json::Array{operation.name, operation.argument});
}

void ValueTypeFor<BoundOperation>::Read(void* value, const Json& json, ValueReader& reader) const
{
    auto& operation = *static_cast<BoundOperation*>(value);
    // Nothing of an earlier value may remain, as not every form sets the argument and "on".
    operation = BoundOperation();
    operation.where = json.Location();
    if (json.IsText())
        operation.name = json.AsText();
    else if (json.Elements().size() == 2)
    {
        operation.name = json.Elements()[0].AsText();
        operation.argument = json.Elements()[1];
    }
    else if (json.IsObject())
    {
        operation.name = json["call"].AsText();
        operation.argument = json["with"];
        if (const Json* on = json.Find("on"))
            FromJson(operation.on, *on, reader);
    }
    // Null and empty text mean no operation and pass without complaint.
    if (!operation.IsSet() && !json.IsNull() && !json.IsText())
        reader.Problem(json, "expected an operation");
}

void ValueTypeFor<BoundOperation>::Copy(void* to, const void* from, const ObjectCopies& copies) const
{
    auto& source = *static_cast<const BoundOperation*>(from);
    auto& target = *static_cast<BoundOperation*>(to);
    target = source;
    // The assignment leaves "on" at the source's object; its own type gets the copies to set it
    // right.
    TypeOf<Ref<SceneObject>>().Copy(&target.on, &source.on, copies);
}

void ValueTypeFor<BoundOperation>::ClearReferences(void* value) const
{
    static_cast<BoundOperation*>(value)->on = nullptr;
}
