#pragma once

#include "engine/draw/camera.h"

// People that a virtual camera follows together: it has all in the picture who are switched on.
//     "CameraTargetGroup": {}
class CameraTargetGroup final : public Component
{
public:
    static void Describe(Class<CameraTargetGroup>& c);

    // A weight below that of others lets somebody matter less, down to 0, which is not at all.
    void AddMember(SceneObject& object, float weight, float radius);
    void RemoveMember(SceneObject& object);

    Bounds BoundsFor(const glm::quat& eye) const; // along the axes of an eye that is turned like this

private:
    struct Member
    {
        Ref<SceneObject> object;
        float weight;
        float radius;
    };
    std::vector<Member> members;
};

// Says how the main camera should stand. The running one of the highest priority moves it, and takes over softly from
// the one before. It looks along the z axis of its object, or at somebody, and follows whom it is told to, softly too.
//     "VirtualCamera": { "follow": "Fighters", "size": 5, "paddingTop": 0.1, "noise": 1 }
class VirtualCamera final : public LiveComponent<VirtualCamera>
{
public:
    static void Describe(Class<VirtualCamera>& c);

    static VirtualCamera* Live(); // the one that moves the camera; null when there is none

    int priority = 0;
    Ref<SceneObject> follow; // if it has a CameraTargetGroup, all of them
    Ref<SceneObject> lookAt;
    float noise = 0; // how much it trembles: some pixels at 1

    float size = 5;               // half of the height that it sees around whom it follows, at least
    float distance = 50;          // of an orthographic one from whom it follows
    glm::vec3 offset{0};          // from the place of whom it follows to his middle
    float margin = 0;             // the room around them
    float paddingTop = 0;         // strips of the screen where they don't go, as parts of its height
    float paddingBottom = 0;      //
    float paddingSides = 0;       // and of its width, each
    float followSeconds = 0.4f;   // until it has made up for most of what they moved
    float takeOverSeconds = 0.5f; // from the camera before

protected:
    void OnLateUpdate() override;

private:
    struct View
    {
        glm::vec3 position{0};
        glm::quat rotation{1, 0, 0, 0};
        float size = 0; // of an orthographic camera
    };
    struct Frame // what the picture should hold
    {
        glm::vec3 middle{0};
        float size = 0;  // half of its height
        float depth = 0; // from the middle to whoever is nearest
    };

    glm::quat Rotation() const;
    Frame FrameOfAll(const glm::quat& rotation, float aspect) const;
    View ViewOf(const Camera& camera);
    void TakeOver(const Camera& camera);

    Frame frame;
    View before;         // when it took over
    float takenOver = 1; // how far
    int lastFrame = -1;  // in which it moved the camera
};
