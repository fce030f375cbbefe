/*
 * Keeps a tree of objects with places and components, and works out from it which components run.
 * Places are stored relative to the parent; world matrices are cached, and setting a place marks
 * those of the object and all below it as stale. A change of flag, parent or world ends in
 * UpdateActivity, which settles the flags of the whole subtree before it calls a component.
 * Destroy queues an object with its world; DestroyNow stops its components, runs the hooks,
 * detaches it and marks everything destroyed, in that order.
 */
#include "engine/scene/scene_object.h"

#include "engine/core/errors.h"
#include "engine/core/text.h"
#include "engine/loop/guard.h"
#include "engine/scene/world.h"

#include <algorithm>
#include <glm/gtc/matrix_inverse.hpp>
#include <glm/gtc/matrix_transform.hpp>

glm::mat4 Transform::Matrix() const
{
    // Equals translation × rotation × scale: the scale stretches the columns, which are the
    // object's axes.
    glm::mat4 matrix = glm::mat4_cast(rotation);
    matrix[0] *= scale.x;
    matrix[1] *= scale.y;
    matrix[2] *= scale.z;
    matrix[3] = glm::vec4(position, 1);
    return matrix;
}

glm::quat FromEuler(glm::vec3 degrees)
{
    glm::vec3 radians = glm::radians(degrees);
    return glm::angleAxis(radians.y, glm::vec3(0, 1, 0)) * glm::angleAxis(radians.x, glm::vec3(1, 0, 0)) *
           glm::angleAxis(radians.z, glm::vec3(0, 0, 1));
}

// Undoes FromEuler. In its product m[2][1] is minus the sine of x, while y and z come from ratios
// that share the cosine of x. Near 90 degrees that cosine vanishes, so z becomes 0 and y takes the
// whole turn. The clamp keeps a sine rounded beyond 1 from giving NaN.
glm::vec3 ToEuler(const glm::quat& rotation)
{
    glm::mat3 m = glm::mat3_cast(rotation);
    float x = std::asin(glm::clamp(-m[2][1], -1.0f, 1.0f));
    if (std::abs(m[2][1]) > 0.99999f) // looking straight up or down: y and z turn the same way
        return glm::degrees(glm::vec3(x, std::atan2(-m[0][2], m[0][0]), 0));
    return glm::degrees(glm::vec3(x, std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1])));
}

SceneObject::SceneObject(std::string name) : name(std::move(name)) {}

SceneObject::~SceneObject()
{
    // Others may still hold children or components, whose plain pointers must not lead to an
    // object that is gone.
    for (const Ref<SceneObject>& child : children)
        child->parent = nullptr;
    for (Ref<Component>& component : components)
        component->object = nullptr;
}

void SceneObject::SetActive(bool on)
{
    if (active == on)
        return;
    active = on;
    if (parent)
        parent->TreeChanged();
    UpdateActivity();
}

// Climbs from this object to the root. The first component that answers true ends the climb, and
// nobody above hears of the change.
void SceneObject::TreeChanged()
{
    for (SceneObject* object = this; object; object = object->parent)
        for (const Ref<Component>& component : object->components)
            if (component->OnTreeChanged())
                return;
}

void SceneObject::UpdateActivity()
{
    // The list holds references of its own, so that code run by the components can change the tree
    // during the loops.
    std::vector<Ref<Component>> changed;
    CollectActivity(world && active && !destroyBegun && (!parent || parent->activeInTree), changed);
    // All are created before the first is enabled, so that they find one another.
    for (Ref<Component>& component : changed)
        component->Create();
    for (Ref<Component>& component : changed)
        component->UpdateRunning();
}

void SceneObject::CollectActivity(bool nowActive, std::vector<Ref<Component>>& changed)
{
    // A child's state follows from its parent's and its own flag, so where nothing changes here,
    // nothing changes below.
    if (activeInTree == nowActive)
        return;
    activeInTree = nowActive;
    changed.insert(changed.end(), components.begin(), components.end());
    for (const Ref<SceneObject>& child : children)
        child->CollectActivity(nowActive && child->active, changed);
}

void SceneObject::SetLocal(const Transform& transform)
{
    local = transform;
    ++positionVersion;
    InvalidateWorldMatrix();
}

void SceneObject::SetLocalPosition(glm::vec3 position)
{
    local.position = position;
    // Counts each time the local position is set, even to the same value. A parent that moves
    // doesn't raise it, though the world position changes.
    ++positionVersion;
    InvalidateWorldMatrix();
}

void SceneObject::SetLocalRotation(glm::quat rotation)
{
    local.rotation = rotation;
    InvalidateWorldMatrix();
}

void SceneObject::SetLocalScale(glm::vec3 scale)
{
    local.scale = scale;
    InvalidateWorldMatrix();
}

void SceneObject::InvalidateWorldMatrix()
{
    if (!worldMatrixValid)
        return; // then nothing below has a valid one either
    worldMatrixValid = false;
    for (const Ref<SceneObject>& child : children)
        child->InvalidateWorldMatrix();
}

// Asks the parents first, so a valid matrix here means valid ones all the way up.
// InvalidateWorldMatrix relies on that when it stops early.
const glm::mat4& SceneObject::WorldMatrix() const
{
    if (!worldMatrixValid)
    {
        worldMatrix = parent ? parent->WorldMatrix() * local.Matrix() : local.Matrix();
        worldMatrixValid = true;
    }
    return worldMatrix;
}

// Multiplied up the parents and not read from the matrix, whose columns carry the scale too.
glm::quat SceneObject::Rotation() const
{
    return parent ? parent->Rotation() * local.rotation : local.rotation;
}

void SceneObject::SetPosition(glm::vec3 position)
{
    SetLocalPosition(parent ? glm::vec3(glm::inverse(parent->WorldMatrix()) * glm::vec4(position, 1)) : position);
}

void SceneObject::SetRotation(glm::quat rotation)
{
    // Takes the parent's turn out: under a parent turned by 90 degrees, a wanted 90 about the same
    // axis leaves no local rotation.
    SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * rotation : rotation);
}

void SceneObject::LookAt(glm::vec3 target)
{
    glm::vec3 direction = target - Position();
    if (glm::dot(direction, direction) < 1e-12f)
        return;
    glm::vec3 forward = glm::normalize(direction);
    // Up must not be parallel to forward, or no sideways axis could be found; z stands in when
    // looking straight up or down.
    glm::vec3 up = std::abs(forward.y) > 0.9999f ? glm::vec3(0, 0, 1) : glm::vec3(0, 1, 0);
    SetRotation(glm::quatLookAtLH(forward, up));
}

SceneObject& SceneObject::Root()
{
    SceneObject* object = this;
    while (object->parent)
        object = object->parent;
    return *object;
}

void SceneObject::SetParent(SceneObject* newParent, bool keepWorldPlace)
{
    // All refusals come before the first change, so an error leaves the tree as it was.
    if (destroyBegun)
        throw InvalidOperationError(Format("'{0}' is destroyed and can't move", Path()));
    if (newParent && newParent->destroyBegun)
        throw InvalidOperationError(Format("'{0}' can't go below '{1}', which is destroyed", name, newParent->Path()));
    // IsDescendantOf counts the object itself, so this catches both itself and everything below
    // it. Either would close a ring that Root and Path never leave.
    if (newParent && newParent->IsDescendantOf(*this))
        throw InvalidOperationError(Format("'{0}' can't go below itself", name));
    // Detach drops the reference that the parent or the scene holds; this one keeps the object
    // alive until its new place takes it.
    Ref<SceneObject> self(this);
    // Read while the old parent is still there, since Detach cuts the link.
    glm::mat4 place = WorldMatrix();
    glm::quat rotation = Rotation();
    World* newWorld = newParent ? newParent->world : world;
    Detach();
    parent = newParent;
    if (parent)
    {
        parent->children.push_back(self);
        parent->TreeChanged();
    }
    else if (newWorld)
        newWorld->scene.roots.push_back(self);
    worldMatrixValid = true; // whatever it was, let everything below work it out anew
    InvalidateWorldMatrix();
    if (keepWorldPlace)
    {
        // The length of a matrix column is the scale along that axis. Under a parent of scale 2,
        // an object of size 3 gets a local scale of 1.5. The lower bound on the divisor avoids
        // dividing by 0 below a parent squeezed flat.
        glm::vec3 above = parent ? glm::vec3(glm::length(glm::vec3(parent->WorldMatrix()[0])),
                                             glm::length(glm::vec3(parent->WorldMatrix()[1])),
                                             glm::length(glm::vec3(parent->WorldMatrix()[2])))
                                 : glm::vec3(1);
        glm::vec3 size(glm::length(glm::vec3(place[0])), glm::length(glm::vec3(place[1])),
                       glm::length(glm::vec3(place[2])));
        SetPosition(glm::vec3(place[3]));
        SetRotation(rotation);
        SetLocalScale(size / glm::max(above, 1e-6f));
    }
    // Comes last, so that components created or enabled by it find the object at its final place.
    EnterWorld(newWorld);
}

void SceneObject::Detach()
{
    // Leaves world and activity alone. SetParent settles them at the end, so a move between two
    // active parents of one world doesn't switch the components off and on.
    if (parent)
    {
        parent->children.Remove(*this);
        parent->TreeChanged();
    }
    else if (world)
        world->RemoveRoot(*this);
    parent = nullptr;
}

void SceneObject::EnterWorld(World* newWorld)
{
    // Takes itself as an argument, as a lambda has no name to call itself by. The whole subtree
    // knows its world before UpdateActivity wakes a component.
    auto setWorld = [newWorld](auto&& self, SceneObject& object) -> void
    {
        object.world = newWorld;
        for (const Ref<SceneObject>& child : object.children)
            self(self, *child);
    };
    if (world != newWorld)
        setWorld(setWorld, *this);
    UpdateActivity();
}

ObjectList* SceneObject::Siblings() const
{
    return parent ? &parent->children : world ? &world->RootsBeside(*this) : nullptr;
}

void SceneObject::SetSiblingIndex(int index)
{
    ObjectList* siblings = Siblings();
    const int from = siblings ? siblings->IndexOf(*this) : -1;
    if (from < 0 || (parent && parent->destroyBegun))
        return;
    // Among 4 siblings, index 9 becomes 3 and -1 becomes 0.
    siblings->Move(from, std::clamp(index, 0, int(siblings->size()) - 1));
    if (parent)
        parent->TreeChanged();
}

bool SceneObject::IsDescendantOf(const SceneObject& other) const
{
    const SceneObject* object = this;
    while (object && object != &other)
        object = object->parent;
    return object != nullptr;
}

// For "Card/Reward" it looks for a child "Card" and asks that one for "Reward". Only the first
// child of a name is followed: if it lacks the rest, a second "Card" isn't tried.
SceneObject* SceneObject::FindChild(std::string_view path) const
{
    size_t slash = std::min(path.find('/'), path.size());
    std::string_view first = path.substr(0, slash);
    for (const Ref<SceneObject>& child : children)
        if (child->name == first)
            return slash == path.size() ? child.Raw() : child->FindChild(path.substr(slash + 1));
    return nullptr;
}

SceneObject* SceneObject::FindInChildren(std::string_view searchedName)
{
    if (name == searchedName)
        return this;
    for (const Ref<SceneObject>& child : children)
        if (SceneObject* found = child->FindInChildren(searchedName))
            return found;
    return nullptr;
}

std::string SceneObject::Path() const
{
    return parent ? parent->Path() + "/" + name : name;
}

void SceneObject::SetLayerRecursive(int layer)
{
    ownLayer = layer;
    for (const Ref<SceneObject>& child : children)
        child->SetLayerRecursive(layer);
}

Component& SceneObject::AddComponent(const ClassInfo& type)
{
    Ref<Component> component = type.Create().As<Component>();
    if (!component)
        throw InvalidOperationError(type.FullName() + " is no component");
    component->object = this;
    components.push_back(component);
    // All components here hear of it, the new one included, whatever they answer; the climb from
    // the parent can be ended by an answer.
    for (const Ref<Component>& other : components)
        other->OnTreeChanged();
    if (parent)
        parent->TreeChanged();
    // In an inactive object the component waits: UpdateActivity creates and starts it once the
    // object becomes active.
    if (activeInTree)
    {
        component->Create();
        component->UpdateRunning();
    }
    return *component;
}

Component* SceneObject::FindComponent(const ClassInfo& type) const
{
    for (const Ref<Component>& component : components)
        if (component->GetClass().Is(type))
            return component.Raw();
    return nullptr;
}

void SceneObject::MissingComponent(const char* type) const
{
    throw InvalidOperationError(Format("'{0}' has no {1}", Path(), CleanTypeName(type)));
}

void SceneObject::Destroy()
{
    // Without a world there is no queue to wait in, so it happens at once.
    if (!world)
        return DestroyNow();
    if (destroyAsked)
        return;
    destroyAsked = true;
    world->destroyQueue.push_back(this);
}

void SceneObject::DestroyNow()
{
    if (destroyBegun)
        return;
    // Set here too, so that a Destroy called from one of the hooks doesn't queue the object again.
    destroyAsked = true;
    Ref<SceneObject> self(this);
    std::vector<Ref<Component>> stopped;
    // Components are stopped while parent and world are still in place, before any OnDestroy runs.
    CollectActivity(false, stopped);
    for (Ref<Component>& component : stopped)
        component->UpdateRunning();
    RunDestroyHooks();
    // Needs the parent, so it must come before Detach. Nothing is worked out again as long as the
    // cached matrix stays valid.
    WorldMatrix(); // stays readable
    Detach();
    MarkAllDestroyed();
}

void SceneObject::RunDestroyHooks()
{
    // Set before the first hook, because SetParent refuses a move of this object, or one below it,
    // from here on.
    destroyBegun = true;
    // By index and with a reference held, since a hook may add components and so move the vector's
    // contents. One that was never created gets no OnDestroy.
    for (size_t i = 0; i < components.size(); ++i)
        if (Ref<Component> component = components[i]; component->created)
            RunGuarded("OnDestroy", *component, [&] { component->OnDestroy(); });
    for (size_t i = 0; i < children.size(); ++i)
        Ref<SceneObject>(children[i])->RunDestroyHooks(); // only those behind it can still leave
}

void SceneObject::MarkAllDestroyed()
{
    // Empties the list first and walks the one taken out. Each child works out its matrix while it
    // still has its parent, and loses the parent only after everything below it is done.
    for (const Ref<SceneObject>& child : std::exchange(children, {}))
    {
        child->WorldMatrix();
        child->MarkAllDestroyed();
        child->parent = nullptr;
    }
    MarkDestroyed();
    // What others still hold of it stays readable, and finds its object.
    for (Ref<Component>& component : std::exchange(components, {}))
    {
        component->MarkDestroyed();
        // Whoever holds the component now keeps this object alive too.
        component->destroyedObject = Ref<Object>(this);
        // In a world the component is handed over to the world's list; without one its references
        // are cleared here. The cast to void* gives the address of the complete object, whatever
        // class it has.
        if (world)
            world->destroyedComponents.emplace_back(component.Raw());
        else
            component->GetClass().ClearReferences(dynamic_cast<void*>(component.Raw()));
    }
}
