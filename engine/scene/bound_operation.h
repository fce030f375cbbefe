#pragma once

#include "engine/core/value_type.h"
#include "engine/scene/scene_object.h"

// An operation of a component that content names: what a button does, what an animation calls. It belongs to the
// nearest component above the one that holds it (its own object first), or to the object that "on" names:
//     "UI_OnContinue"    ["UI_Navigate", 2]    { "call": "UI_Navigate", "with": 2, "on": "Pages" }
class BoundOperation
{
public:
    bool IsSet() const { return !name.empty(); }
    const std::string& Name() const { return name; }

    // An operation that nobody offers is an error in the log, with the place where content names it. What it is called
    // with counts where content fixes no argument.
    void Call(const Component& holder, const Json& with = {}) const;
    bool Check(const Component& holder) const;

private:
    friend struct ValueTypeFor<BoundOperation>;
    Component* FindTarget(const Component& holder) const; // none is an error in the log

    std::string name;
    Json argument;
    std::string where;
    Ref<SceneObject> on;
};

template <>
struct ValueTypeFor<BoundOperation> : ValueType
{
    std::string Name() const override { return "an operation"; }
    Json Write(const void* value) const override;
    void Read(void* value, const Json& json, ValueReader& reader) const override;
    void Copy(void* to, const void* from, const ObjectCopies& copies) const override;
    void ClearReferences(void* value) const override;
};
