#pragma once

#include "engine/ui/input.h"
#include "game/city/camera/camera_bounds.h"
#include "game/city/camera/camera_geometry.h"

#include <optional>

// What the player's hand does with the view of a city or of the mansion: it drags the ground and throws it, and zooms,
// with two fingers or the wheel. At the edge of what he may see the ground gives, and comes back once he lets go.
class CameraHand
{
public:
    CameraHand() = default;
    CameraHand(Ref<CameraSettings> settings, CameraGeometry geometry);

    glm::vec3 Place() const { return place; } // to which it has moved the middle of the picture,
    float Speed() const { return speed; }     // and how fast that gets there
    bool IsDown() const { return !fingers.empty(); }

    // Once a frame, before anything moves. True if he moves the view.
    bool Read();
    void Pull(); // the ground, once the zoom has moved
    void LetGo() { fingers.clear(); }
    void GoOnFrom(glm::vec3 newPlace) { place = newPlace; } // wherever the view is led

    // How far away he looks from. Whoever changes the farthest level fits the zoom to it.
    float Level() const { return level; }
    float Farthest() const { return farthest; }
    void SetFarthest(float newFarthest) { farthest = newFarthest; }
    void FitZoom() { ZoomTo(zoomShare * farthest); }
    void ZoomTo(float newLevel);
    void ZoomOut() { zoomShare = 1; }
    bool HasZoomedOut() const; // by two fingers or the wheel

    // The edge. From everywhere he comes to every house, and where the game or his wheel has led him he may stay.
    void SetCity(glm::vec2 size, std::vector<Ref<SceneObject>> all);
    glm::vec3 NearestPlace(glm::vec3 point) const { return Reach().NearestPoint(point); }
    void LeadTo(glm::vec3 newPlace, bool isOwn); // his own place is one to which he comes back
    void StayInPlace();                          // in a new window, unless he is pulling at the edge

private:
    CameraBounds Reach() const; // where the middle of the picture may be
    bool Zoom();
    void StartDrag();
    void KeepBelow(glm::vec2 pixel, glm::vec3 point);
    void Drag(const Touch& finger);
    void Throw(glm::vec2 pixel);
    void GiveAtEdge();

    Ref<CameraSettings> settings;
    CameraGeometry geometry;
    glm::vec3 place{0};
    float speed = 0;

    std::vector<Touch> fingers;   // that hold the ground
    glm::vec2 dragStartPixel{0};  // their middle when the last of them came or went,
    glm::vec3 dragStartGround{0}; // and the ground there
    glm::vec3 dragSpeed{0};       // of the middle of the picture, a second

    float level = 0;
    float farthest = 0;  // level: where the window is higher than wide, he goes farther away
    float zoomShare = 1; // of it, at which he looks

    glm::vec2 citySize{1};
    std::vector<Ref<SceneObject>> houses;
    std::optional<CameraBounds> aroundHouses;
    glm::vec3 ledTo{0};               // where the middle of the picture was when his hand came
    std::optional<glm::vec3> closeUp; // to where he has turned the wheel. The edge lets him, until he zooms out
    float tension = 1;                // what is left of a drag
};
