/*
 * Hands out copies of a template and instantiates one only when none is stored. GetNew moves a
 * copy to the live list, Release switches it off and moves it to the stored one. CleanUp releases
 * the live copies first, so that one pass over the stored list destroys both kinds.
 */
#include "game/framework/helpers/scene_object_recycler.h"

#include "engine/scene/templates.h"
#include "game/framework/helpers/collections.h"

#include <limits>

SceneObjectRecycler::SceneObjectRecycler(Ref<SceneObject> _template, SceneObject& _parent)
    : source(std::move(_template)), parent(&_parent)
{
}

Ref<SceneObject> SceneObjectRecycler::GetNew()
{
    Ref<SceneObject> copy;
    if (storedSceneObjects.empty())
        copy = &Instantiate(*source, parent.Get());
    else
    {
        copy = storedSceneObjects.back();
        storedSceneObjects.pop_back();
    }
    // A destroyed copy has already left the stored list, so the next call moves on to another one.
    if (!copy)
        return nullptr;
    copy->SetSiblingIndex(std::numeric_limits<int>::max());
    copy->SetActive(true);
    liveSceneObjects.push_back(copy);
    return copy;
}

Ref<SceneObject> SceneObjectRecycler::GetNew(glm::vec3 position, glm::quat rotation, SceneObject& otherParent)
{
    Ref<SceneObject> copy = GetNew();
    if (!copy)
        return nullptr;
    copy->SetParent(&otherParent);
    copy->SetPosition(position);
    copy->SetRotation(rotation);
    return copy;
}

void SceneObjectRecycler::Release(SceneObject& _sceneObject)
{
    _sceneObject.SetActive(false);
    std::erase(liveSceneObjects, &_sceneObject);
    // A second release of the same object must not store it twice, or two calls of GetNew would
    // hand out the same copy.
    if (!UvUtils::Contains(storedSceneObjects, &_sceneObject))
        storedSceneObjects.push_back(&_sceneObject);
}

void SceneObjectRecycler::ReleaseAll()
{
    // Release erases from the live list, so the loop walks over a list that was moved out of it.
    for (const Ref<SceneObject>& copy : std::exchange(liveSceneObjects, {}))
        if (copy)
            Release(*copy);
}

void SceneObjectRecycler::CleanUp()
{
    ReleaseAll();
    for (const Ref<SceneObject>& copy : std::exchange(storedSceneObjects, {}))
        if (copy)
            copy->Destroy();
}
