#pragma once

#include "engine/scene/object_list.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class ClassInfo;
class Component;
class World;
struct TemplateOffers;

// Position, rotation and scale, relative to the parent.
struct Transform
{
    glm::vec3 position{0};
    glm::quat rotation{1, 0, 0, 0};
    glm::vec3 scale{1};

    glm::mat4 Matrix() const;
};

glm::quat FromEuler(glm::vec3 degrees); // around z, then x, then y
glm::vec3 ToEuler(const glm::quat& rotation);

// A named thing with a place, children and components. It belongs to its parent, or to a scene of the world; one that
// belongs to a template never runs.
class SceneObject : public Object
{
public:
    explicit SceneObject(std::string name = "");
    ~SceneObject() override;

    std::string name;
    std::string tag;

    // Cameras and raycasts leave out some layers, see layers.h. An object is on its parent's unless it has one of its
    // own.
    int Layer() const { return ownLayer >= 0 ? ownLayer : parent ? parent->Layer() : 0; }
    void SetLayer(int layer) { ownLayer = layer; }
    void SetLayerRecursive(int layer); // whatever those below it had of their own

    // Active: the own flag. ActiveInTree: that of all parents too, in a running world; only then components run.
    bool IsActive() const { return active; }
    bool IsActiveInTree() const { return activeInTree; }
    void SetActive(bool on);

    // Place. Setting a world value keeps the object under its parent.
    const Transform& Local() const { return local; }
    void SetLocal(const Transform& transform);
    void SetLocalPosition(glm::vec3 position);
    int PositionVersion() const { return positionVersion; } // changes whenever somebody sets its position
    void SetLocalRotation(glm::quat rotation);
    void SetLocalScale(glm::vec3 scale);
    const glm::mat4& WorldMatrix() const;
    glm::vec3 Position() const { return glm::vec3(WorldMatrix()[3]); }
    glm::quat Rotation() const;
    void SetPosition(glm::vec3 position);
    void SetRotation(glm::quat rotation);
    void LookAt(glm::vec3 target);
    glm::vec3 Forward() const { return Rotation() * glm::vec3(0, 0, 1); }

    // Hierarchy.
    SceneObject* Parent() const { return parent; }
    SceneObject& Root();
    const ObjectList& Children() const { return children; }
    // Null: a root of the scene. From its OnDestroy on an object can neither move nor take children.
    void SetParent(SceneObject* newParent, bool keepWorldPlace = true);
    void SetSiblingIndex(int index);                            // past the end means last
    bool IsDescendantOf(const SceneObject& other) const;        // itself included
    SceneObject* FindChild(std::string_view path) const;        // "Card/Reward", one name a level
    SceneObject* FindInChildren(std::string_view searchedName); // itself first, then depth first, inactive ones too
    std::string Path() const;

    // Components, in the order in which they were added.
    const std::vector<Ref<Component>>& Components() const { return components; }
    Component& AddComponent(const ClassInfo& type);
    Component* FindComponent(const ClassInfo& type) const; // of this very class, or of one that extends it
    template <class T>
    T& Add();
    template <class T>
    T* Find() const; // the first that is a T
    template <class T>
    T& Need() const; // or an error that names object and class
    template <class T>
    std::vector<T*> FindAll(bool inactiveToo = true) const; // depth first, itself included
    template <class T>
    T* FindInChildren(bool inactiveToo = true) const;
    template <class T>
    T* FindInParents() const; // itself first

    // Takes effect at the end of the frame, and then runs the hooks once.
    void Destroy();
    void DestroyNow();

    World* GetWorld() const { return world; }

private:
    friend class World;
    friend class Component;
    friend class TemplateCopy;
    friend class TemplateBuilder;

    void EnterWorld(World* newWorld);
    void UpdateActivity();
    void CollectActivity(bool nowActive, std::vector<Ref<Component>>& changed);
    void InvalidateWorldMatrix();
    void TreeChanged();
    void Detach();
    ObjectList* Siblings() const; // itself included; null while it stands alone
    void RunDestroyHooks();
    void MarkAllDestroyed();
    [[noreturn]] void MissingComponent(const char* type) const;
    template <class T, class F>
    static bool Visit(const SceneObject& object, bool inactiveToo, F&& visit);

    Transform local;
    mutable glm::mat4 worldMatrix{1};
    mutable bool worldMatrixValid = false;
    int positionVersion = 0;
    int ownLayer = -1;                            // below 0: none
    std::shared_ptr<const TemplateOffers> offers; // of the template that it was made from
    bool active = true;
    bool activeInTree = false;
    bool destroyAsked = false;
    bool destroyBegun = false; // its OnDestroy hooks run, or have run
    SceneObject* parent = nullptr;
    World* world = nullptr;
    ObjectList children;
    std::vector<Ref<Component>> components;
};

#include "engine/scene/component.h"

template <class T>
T& SceneObject::Add()
{
    return dynamic_cast<T&>(AddComponent(ClassOf<T>()));
}

template <class T>
T* SceneObject::Find() const
{
    for (const Ref<Component>& component : components)
        if (T* found = dynamic_cast<T*>(component.Raw()))
            return found;
    return nullptr;
}

template <class T>
T& SceneObject::Need() const
{
    if (T* found = Find<T>())
        return *found;
    MissingComponent(__PRETTY_FUNCTION__);
}

template <class T, class F>
bool SceneObject::Visit(const SceneObject& object, bool inactiveToo, F&& visit)
{
    if (!inactiveToo && !object.active)
        return false;
    for (const Ref<Component>& component : object.components)
        if (T* found = dynamic_cast<T*>(component.Raw()); found && visit(found))
            return true;
    for (const Ref<SceneObject>& child : object.children)
        if (Visit<T>(*child, inactiveToo, visit))
            return true;
    return false;
}

template <class T>
std::vector<T*> SceneObject::FindAll(bool inactiveToo) const
{
    std::vector<T*> all;
    Visit<T>(*this, inactiveToo,
             [&](T* found)
             {
                 all.push_back(found);
                 return false;
             });
    return all;
}

template <class T>
T* SceneObject::FindInChildren(bool inactiveToo) const
{
    T* first = nullptr;
    Visit<T>(*this, inactiveToo,
             [&](T* found)
             {
                 first = found;
                 return true;
             });
    return first;
}

template <class T>
T* SceneObject::FindInParents() const
{
    for (const SceneObject* object = this; object; object = object->parent)
        if (T* found = object->Find<T>())
            return found;
    return nullptr;
}
