/*
 * Decides where the camera should stand, how far away and how fast it gets there. A focused object
 * comes first, then what is being shown, and last the player's hand. The methods below only set
 * focus and shown; Pose and PlaceShown work out the place from them at each call, so it follows
 * the current level. A focus lies on top of shown, which keeps the place to return to when it is
 * cleared.
 */
#include "engine/scene/scene_object.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_building.h"

#include <algorithm>

CameraController::CameraPose CameraController::Pose() const
{
    if (focus.object)
        return PoseOfFocus();
    const CameraSettings& settings = Settings();
    const glm::vec3 zoom = settings.zoomStep * hand.Level();
    if (IsShowing())
        return {.place = PlaceShown(),
                .zoom = zoom,
                .angle = settings.unfocusAngle,
                .speed = settings.unfocusZoomSpeed,
                .zoomSpeed = settings.unfocusZoomSpeed,
                .sizeSpeed = settings.focusZoomSpeed};
    return {.place = hand.Place(),
            .zoom = zoom,
            .angle = settings.unfocusAngle,
            .speed = hand.Speed(),
            .zoomSpeed = settings.zoomSpeed,
            .sizeSpeed = settings.zoomSpeed};
}

CameraController::CameraPose CameraController::PoseOfFocus() const
{
    const CameraSettings& settings = Settings();
    // A narrow window has less room beside a panel. It shows as much from side to side as a wide one.
    const float narrowness = std::max(1.0f, window.y / window.x * 16 / 9);
    return {.place = geometry.GroundBehind(CameraGeometry::BoundsOf(*focus.object).Center() + focus.offset),
            .zoom = focus.zoom * std::clamp(hand.Farthest() * settings.zoomStep.y / focus.zoom.y, 1.0f, narrowness),
            .angle = settings.focusAngle,
            .speed = settings.focusMovementSpeed * focus.speed,
            .zoomSpeed = settings.focusZoomSpeed,
            .sizeSpeed = settings.zoomSpeed};
}

glm::vec3 CameraController::PlaceShown() const
{
    // With nothing shown, this is the hand's place brought back inside the edge.
    if (!shown)
        return hand.NearestPlace(hand.Place());
    const glm::vec3 place = shown->place.value_or(overviewPosition);
    if (shown->houses.empty())
        return place;
    return geometry.PlaceToSee(shown->houses, shown->roomAbove, place, hand.Level());
}

// The height is dropped so that the place lies on the ground. The house is kept by its address and
// must live as long as it is shown.
void CameraController::Show(const SceneObject& house)
{
    const glm::vec3 ground = CameraGeometry::BoundsOf(house).Center() * glm::vec3(1, 0, 1);
    shown = Shown{.houses = {&house}, .place = hand.NearestPlace(ground)};
}

void CameraController::LookAtObject(const SceneObject& object)
{
    Show(object);
    MoveRig(PlaceShown(), 1);
}

void CameraController::SetFocus(SceneObject& object, const CameraFocus& how)
{
    const CameraSettings& settings = Settings();
    const glm::vec3 size = CameraGeometry::BoundsOf(object).Size();
    // A second focus on top of a first one leaves this place alone, so the way back still leads to
    // the start.
    if (!shown)
        shown = Shown{.place = PlaceShown()}; // where he comes back to
    hand.LetGo();
    // Ten levels for each unit of the longest side: with a padding of 25, an object 3 wide gets 25
    // + 30 = 55. A zoom that the caller gives is used without this limit.
    const float needed = settings.focusScreenPadding + 10 * std::max({size.x, size.y, size.z});
    focus = {&object, settings.focusOffset,
             settings.zoomStep * how.zoom.value_or(std::max(settings.zoomInLimit, needed)), how.speed};
    // Only the height shrinks, so the camera looks from lower down at the same distance behind.
    if (how.position.value_or(settings.cameraPosition) == CameraSettings::CameraPositionType::UpperCenter)
        focus.zoom.y -= std::max(size.x, size.z);
}

void CameraController::SetFocus_Building(const CityBuilding& building, const CameraFocus& how)
{
    // Which is to the right of the house.
    static constexpr glm::vec3 besidePanel(-17.5f, 0, 17.5f);
    // Has to come first, as it overwrites the whole focus, offset and zoom included.
    SetFocus(building.GetObject(), how);
    focus.offset = besidePanel;
    if (how.position.value_or(Settings().cameraPosition) != CameraSettings::CameraPositionType::UpperCenter)
        return;
    const auto* block = dynamic_cast<const CityBuilding_Block*>(&building);
    focus.zoom.y *= block && block->IsRivalOwned() ? rivalOffset : buildingOffset;
}

void CameraController::ClearFocus()
{
    if (!focus.object)
        return;
    // Focus is emptied before Show, and the reference taken out of it is what Show looks at.
    // Without a focus the method does nothing, so it may be called twice.
    const Ref<SceneObject> left = std::exchange(focus, {}).object;
    hand.FitZoom(); // the window may have changed
    if (!Settings().returnsFromFocus)
        Show(*left);
}

void CameraController::OnRequestFocus(const Event_RequestFocus& request)
{
    SetFocus(*request.Target, {.position = CameraSettings::CameraPositionType::UpperCenter});
}

void CameraController::BringIntoSight(const std::vector<const SceneObject*>& houses, float roomAbove)
{
    // PlaceShown is worked out before shown is replaced, so the new houses are approached from the
    // place shown until now.
    shown = Shown{houses, roomAbove, PlaceShown()};
}

void CameraController::BringNearer(const SceneObject& house, float roomAbove)
{
    // Moves only the starting place. The houses in shown stay, and PlaceShown still shifts the
    // view to fit them.
    if (shown)
        shown->place = geometry.PlaceToSee({&house}, roomAbove, PlaceShown(), hand.Level());
}

Area CameraController::BadgeOnScreen(const SceneObject& house) const
{
    // Measured from the place the view is heading for, not from where the rig is during the
    // flight.
    return geometry.BadgeOnScreen(house, PlaceShown(), hand.Level());
}

void CameraController::LookAtAll(std::vector<glm::vec3> points)
{
    overview = std::move(points);
    // Has neither place nor houses, so PlaceShown falls back on overviewPosition.
    shown = Shown{};
    hand.ZoomOut();
    FitToWindow();
}
