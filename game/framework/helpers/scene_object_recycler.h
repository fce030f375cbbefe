#pragma once

#include "engine/scene/scene_object.h"

// Copies of one object that are taken back and handed out again: cards of a list, flying coins, shells. They come back
// as they were left. Of a template that goes by its name:
//     shells = SceneObjectRecycler(Templates::Get("effects/shell"), GetObject());
class SceneObjectRecycler
{
public:
    SceneObjectRecycler() = default; // of nothing yet
    SceneObjectRecycler(Ref<SceneObject> _template, SceneObject& _parent);

    // An active copy, the last of its siblings; none when it is the turn of a stored one that somebody has destroyed.
    Ref<SceneObject> GetNew();
    Ref<SceneObject> GetNew(glm::vec3 position, glm::quat rotation, SceneObject& otherParent); // its place in the world

    void Release(SceneObject& _sceneObject);
    void ReleaseAll();
    void CleanUp(); // destroys all copies, wherever they are

private:
    Ref<SceneObject> source;
    Ref<SceneObject> parent;
    std::vector<Ref<SceneObject>> storedSceneObjects; // the last one goes first
    std::vector<Ref<SceneObject>> liveSceneObjects;
};
