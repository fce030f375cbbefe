#pragma once

#include "engine/draw/camera.h"
#include "engine/ui/input.h"
#include "game/city/camera/camera_bounds.h"
#include "game/city/camera/camera_geometry.h"
#include "game/city/camera/camera_settings.h"
#include "game/framework/helpers/any_value.h"

#include <vector>

class Animator;
class AnimationController;
class CityBuilding;
class CityOverviewScene;
struct ConnectionInteruptEvent;

// How the camera looks at something. What is left out, the settings say.
struct CameraFocus
{
    std::optional<float> zoom; // a level; else what the object needs
    std::optional<CameraSettings::CameraPositionType> position;
    float speed = 1;
};

// The player's view of a city or of the mansion. Its object is the rig: it stands on the ground in the middle of the
// picture, and the camera flies above it. The player drags the ground, throws it and zooms, with two fingers or the
// wheel. How it flies to a place and back stands in camera_focus.cpp, the way in and out in camera_transition.cpp.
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
    void SetFocus(SceneObject& object, const CameraFocus& focus = {});
    void SetFocus_Building(const CityBuilding& building, const CameraFocus& focus = {}); // beside its panel
    void ClearFocus();
    bool HasFocus() const { return !!focus.object; }
    // Glides no farther than needed to free these houses and their badges from counters, missions and tabs. Where there
    // isn't room for all, the badges are seen, and above all the last one. What stands above the badges has room of its
    // own, in parts of the picture's height.
    void BringIntoSight(const std::vector<const SceneObject*>& houses, float roomAbove = 0);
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
    CameraBounds Reach() const; // where the middle of the picture may be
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

    // The window
    void FitToWindow();
    void FindFarthestView();

    void ZoomTo(float level);

    // The hand
    void UpdateInput();
    bool ZoomByHand();
    void StartDrag();
    void KeepBelow(glm::vec2 pixel, glm::vec3 point);
    void PullGround();
    void Pull(const Touch& finger);
    void Throw(glm::vec2 pixel);
    void PullBack();

    // All go a part of the way to where they should be, by a speed of the settings.
    static float PartOfWay(float speed);
    void GlideZoom(const CameraPose& pose);
    void NoteWhereHeIsLed();
    void PlaceListener();

    Task<> Shake(float duration, float intensity);
    void OnRequestCameraShake(const AnyValue& sender, const Event_RequestCameraShake& request);
    void OnRequestFocus(const AnyValue& sender, const Event_RequestFocus& request);
    void OnClearFocus(const AnyValue&, const Event_ClearFocus&) { ClearFocus(); }
    void FtueOnClearFocus(const AnyValue&) { ClearFocus(); }
    void OnConnectionInterupt(const AnyValue&, const ConnectionInteruptEvent&) { isActive = false; }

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

    struct Focus
    {
        Ref<SceneObject> object;
        glm::vec3 offset{0}; // from it to the middle of the picture
        glm::vec3 zoom{0};   // in a wide window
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
    bool IsShowing() const { return !focus.object && shown && fingers.empty(); }
    glm::vec3 PlaceShown() const;
    std::vector<glm::vec3> overview; // what the farthest view shows,
    glm::vec3 overviewPosition{0};   // and from where
    glm::vec2 window{0};             // that this was found for

    bool isActive = true;
    glm::vec3 position{0}; // where his hand has moved the view, or goes on from
    float speed = 0;       // at which it does
    float level = 0;       // from which he looks when nothing is in focus
    float farthest = 0;    // where the window is higher than wide, the player goes farther away
    float zoomShare = 1;   // of it
    glm::vec2 movementLimit{0};
    std::vector<Ref<SceneObject>> houses; // the player can go to each
    std::optional<CameraBounds> aroundHouses;
    glm::vec3 ledTo{0};               // where the rig was when his hand came
    std::optional<glm::vec3> closeUp; // to where he has turned the wheel. The edge lets him, until he zooms out

    std::vector<Touch> fingers;   // that hold the ground
    glm::vec2 dragStartPixel{0};  // their middle when the last of them came or went,
    glm::vec3 dragStartGround{0}; // and the ground there
    glm::vec3 dragSpeed{0};       // of the rig, a second
    float movementTension = 1;
};
