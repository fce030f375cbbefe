#pragma once

#include "engine/core/signal.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/input.h"

class Canvas;

// A component that wants to know what fingers do on its object. From what a finger is on, the nearest object upwards
// that has a listener hears it.
class PointerListener
{
public:
    virtual ~PointerListener() = default;

    virtual bool CanBePressed() const { return true; } // else it hears nothing, and nobody above it does
    virtual void OnPress(const Touch&) {}
    virtual void OnRelease(const Touch&) {} // follows every press, also when the finger goes on to drag something else
    virtual void OnClick(const Touch&) {}
    virtual void OnPressBelow(const Touch&) {} // a finger comes down on it or on something below

    // A finger that has moved far enough belongs to the nearest listener that takes its drag.
    virtual bool CanDrag(glm::vec2 /*direction*/) const { return false; }
    virtual void OnDragStart(const Touch&) {}
    virtual void OnDrag(const Touch&) {}
    virtual void OnDragEnd(const Touch&) {}

    virtual bool OnWheel(float /*steps*/) { return false; } // true: taken

    // While it is selected: it was pressed last.
    virtual bool CanBeSelected() const { return false; }
    virtual void OnSelected(bool /*selected*/) {}
    virtual bool AcceptsText() const { return false; }
    virtual bool OnKey(std::string_view /*key*/, Modifiers) { return false; } // true: taken; else it is for the form
    virtual void OnText(std::string_view /*text*/) {}
    virtual void OnCompose(std::string_view /*text*/) {} // an input method may still change it, until the next text
    virtual void OnComposed() {}                         // it stays as it is
};

// Fingers on canvases. The second press of a double click is for the same control as the first, or for nobody. However
// long a row of quick taps is, it buys nothing that it didn't begin with.
namespace Pointer
{
struct Hit
{
    Ref<SceneObject> object;
    const Canvas* canvas; // the nearest one above it

    bool IsOnWorld() const; // a sign over a house, say, is a part of it
};

// Everything that can be touched at a place on the screen, the nearest first.
std::vector<Hit> Raycast(glm::vec2 pixel);
SceneObject* ListenerOf(const std::vector<Hit>& hits); // who hears a finger there, if anybody does
bool IsOverUi(int finger);                             // it came down there, or is the second press of a double click
bool IsTooSoon(glm::vec2 pixel, const SceneObject& control); // a press there would still belong to the last click

// What moves the world behind all panels: fingers that came down there, or on a sign over it. While one may still press
// a sign, several rest, and a lone one is none of them. As soon as one drags, they press nothing any more.
std::vector<Touch> FingersOnWorld();

struct WheelTurn
{
    glm::vec2 position{0};
    float steps = 0; // away from the player is up
};
WheelTurn WheelOnWorld(); // in this frame, unless a widget has taken it

// The control that was pressed last, until the player presses something else.
SceneObject* Selected();
void Select(SceneObject* object);
bool WantsText(); // the player is writing: a device shows its keyboard

// Somebody has tapped a control that is grey or switched off. One whose whole group is off says nothing.
Signal<SceneObject&>& Refused();
void Refuse(SceneObject& control); // by whoever can't do what it was pressed for

// Whatever other fingers hold right now is no click any more: something has opened that they weren't meant for.
void CancelPresses();

// A finger comes down in the next frame and goes in the one after.
void Tap(glm::vec2 pixel);
void Tap(const SceneObject& object); // on its middle
void Click(SceneObject& object);     // at once, without a finger
} // namespace Pointer
