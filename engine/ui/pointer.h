#pragma once

#include "engine/scene/scene_object.h"
#include "engine/ui/input.h"

// What a finger does to an object. The nearest one with a listener hears it, from what the finger is on upwards.
class PointerListener
{
public:
    virtual ~PointerListener() = default;

    virtual void OnPress(const Touch&) {}
    virtual void OnRelease(const Touch&) {} // follows every press, also when the finger goes on to drag something else
    virtual void OnClick(const Touch&) {}

    // A finger that moves far enough belongs to the nearest that takes its drag.
    virtual bool TakesDrag(glm::vec2 /*direction*/) const { return false; }
    virtual void OnDragStart(const Touch&) {}
    virtual void OnDrag(const Touch&) {}
    virtual void OnDragEnd(const Touch&) {}

    virtual bool OnWheel(float /*steps*/) { return false; } // true: taken

    // Keys and texts, while it is selected.
    virtual bool TakesText() const { return false; }
    virtual void OnKey(std::string_view /*key*/) {}
    virtual void OnText(std::string_view /*text*/) {}
    virtual void OnSelected(bool /*selected*/) {}
};

// The fingers on the canvases.
namespace Pointer
{
struct Hit
{
    Ref<SceneObject> object; // with its layer
    class Canvas* canvas;
};

// Everything that can be touched at a place on the screen, the topmost first.
std::vector<Hit> HitsAt(glm::vec2 pixel);
bool IsOverUi(int finger); // now

// The control that was pressed last, until something else is.
SceneObject* Selected();
void Select(SceneObject* object);

// A finger comes down on the middle of an object in the next frame, and goes in the one after.
void Tap(const SceneObject& object);
void Tap(glm::vec2 pixel);
} // namespace Pointer
