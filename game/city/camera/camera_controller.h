#pragma once

#include "engine/draw/camera.h"
#include "game/city/camera/camera_geometry.h"
#include "game/city/camera/camera_hand.h"
#include "game/city/camera/camera_settings.h"
#include "game/framework/helpers/any_value.h"

#include <vector>

class Animator;
class AnimationController;
class CityBuilding;
class CityOverviewScene;

// How the camera looks at something. What is left out, the settings say.
struct CameraFocus
{
    std::optional<float> zoom; // a level; else what the object needs
    std::optional<CameraSettings::CameraPositionType> position;
    float speed = 1;
};

// The player's view of a city or of the mansion. Its object is the rig: it stands on the ground in the middle of the
// picture, and the camera flies above it. Pose() says what it looks at (camera_pose.cpp), and the controller glides
// there. The way into a city stands in camera_transition.cpp.
class CameraController final : public Component
{
public:
    static void Describe(Class<CameraController>& c);

    struct Event_RequestCameraShake
    {
        float Duration = 0; // seconds; 0 is as long as the settings say, and so for the intensity
        float Intensity = 0;
    };
    struct Event_RequestFocus
    {
        Ref<SceneObject> Target;
    };
    struct Event_ClearFocus
    {
    };

    Camera& GameCamera() const { return *sceneCamera; }
    Camera* WorldSpaceUICamera() const; // for canvases with what floats over houses
    void SetCameraInputsActive(bool active) { isActive = active; }
    bool IsActive() const { return isActive; }

    // Before it is initialised: a file of content/settings that names what is different from the usual settings.
    void SetCustomCameraSettings(const std::string& name);
    void InitialiseCamera_City(const CityOverviewScene& city);
    void LookAtObject(const SceneObject& object); // at once
    // At once, too: all of these are in the free part of the picture, from as near as that allows. From farther away
    // the player never looks, and whenever he goes so far he sees them all.
    void LookAtAll(std::vector<glm::vec3> points);

    // Looks at something until the focus is cleared. Then the zoom comes back, and the object stays in the middle.
    void SetFocus(SceneObject& object, const CameraFocus& how = {});
    void SetFocus_Building(const CityBuilding& building, const CameraFocus& how = {}); // beside its panel
    void ClearFocus();
    bool HasFocus() const { return !!focus.object; }
    // Glides no farther than needed to free these houses and their badges from counters, missions and tabs. Where there
    // isn't room for all, the badges are seen, and above all the last one. What stands above the badges has room of its
    // own, in parts of the picture's height.
    void BringIntoSight(const std::vector<const SceneObject*>& houses, float roomAbove = 0);
    // The same, but only as far as what it has last shown him stays in the picture.
    void BringNearer(const SceneObject& house, float roomAbove);
    // Where a house's badge is in the picture, in pixels, once the view stands still.
    Area BadgeOnScreen(const SceneObject& house) const;
    bool WasMoved() const { return !shown; } // by the player, since it has last shown him something

    // The way into a city that the player has not seen: a flight, if there is an animation, then he may begin.
    void CameraTransition_CityEnter(std::shared_ptr<const AnimationController> flight);

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    const CameraSettings& Settings() const;
    void InitialiseCamera();

    // Where the camera goes, and how fast.
    struct CameraPose
    {
        glm::vec3 place; // of the rig: on the ground in the middle of the picture
        glm::vec3 zoom;  // of the camera, seen from the rig
        float angle;     // of the rig, in degrees
        float speed;     // of the rig
        float zoomSpeed; // of the camera, and of the angle
        float sizeSpeed; // of what an orthographic camera sees
    };
    // A focus comes first, then what the game shows, then wherever his hand has moved the view.
    CameraPose Pose() const;
    CameraPose PoseOfFocus() const;

    void FitToWindow();
    void GlideZoom(const CameraPose& pose);
    void MoveRig(glm::vec3 place, float part); // of the way
    void PlaceListener();

    Task<> Shake(float duration, float intensity);
    void OnRequestCameraShake(const Event_RequestCameraShake& request);
    void OnRequestFocus(const Event_RequestFocus& request);
    void OnConnectionInterupt() { isActive = false; }

    Task<> Transition_CityEnter(std::shared_ptr<const AnimationController> flight);
    Task<> Transition_CityEnter_Routine(std::shared_ptr<const AnimationController> flight);
    Task<> Fly(std::shared_ptr<const AnimationController> flight);
    float FlownLevel() const;
    void OnCityLoaded();

    Ref<CameraSettings> cameraSettings;
    Ref<Camera> sceneCamera;
    Ref<Camera> worldSpaceUICamera; // none: the one that sees the panels
    Ref<SceneObject> audioListenerObject;
    Ref<Animator> introAnimator;
    float rivalOffset = 1; // of the zoom's height, where a house is looked at from nearer
    float buildingOffset = 0.8f;

    CameraGeometry geometry;
    CameraHand hand;

    struct Focus
    {
        Ref<SceneObject> object; // none: the camera has no focus
        glm::vec3 offset{0};     // from it to the middle of the picture
        glm::vec3 zoom{0};       // in a wide window
        float speed = 1;
    };
    Focus focus;

    // What the game has last shown him. Whenever no finger is down, the view goes there and stays there, in a window of
    // any shape. Only his hand ends that: then there is none.
    struct Shown
    {
        std::vector<const SceneObject*> houses; // that are in sight
        float roomAbove = 0;
        std::optional<glm::vec3> place; // in the middle of the picture, if the houses allow it; none: all is seen
    };
    std::optional<Shown> shown = Shown{};
    bool IsShowing() const { return !focus.object && shown && !hand.IsDown(); }
    glm::vec3 PlaceShown() const; // or, where nothing is shown, the one that he has chosen
    void Show(const SceneObject& house);
    std::vector<glm::vec3> overview; // what the farthest view shows,
    glm::vec3 overviewPosition{0};   // and from where
    glm::vec2 window{0};             // that this was found for

    bool isActive = true;
};
