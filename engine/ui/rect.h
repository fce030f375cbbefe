#pragma once

#include "engine/scene/scene_object.h"
#include "engine/ui/paint.h"

#include <optional>

class Canvas;
class CanvasGroup;
class Clip;
class Graphic;
class LayoutElement;
class LayoutGroup;
class SizeFitter;
struct Ray;

// Anchors, pivot, offset and size of a rectangle in its parent, in canvas units.
struct RectPlace
{
    glm::vec2 anchorMin{0}; // the part of the parent that it holds on to: 0 to 1 from the lower left corner
    glm::vec2 anchorMax{1};
    glm::vec2 pivot{0.5f}; // the point that it stands on, and turns and grows around
    glm::vec2 offset{0};
    glm::vec2 size{0};  // more than the part it holds on to
    glm::vec2 at{0.5f}; // where content wants it, should it fill its parent no longer

    bool operator==(const RectPlace&) const = default;
};

// The room that something asks for along one axis.
struct LayoutSize
{
    float min = 0;
    float preferred = 0;
    float share = 0; // of what others leave over
};

// What the components of an object have to do with its rectangle.
struct RectParts
{
    Graphic* graphic = nullptr; // the first
    Canvas* canvas = nullptr;
    CanvasGroup* group = nullptr;
    Clip* clip = nullptr;
    LayoutGroup* layout = nullptr;
    LayoutElement* element = nullptr;
    SizeFitter* fitter = nullptr;
};

// The rectangle of an object on a canvas. Without further words it fills its parent's; content says
//     "rect": { "at": "top right", "size": [300, 64], "offset": [-12, -12] }
//     "rect": { "at": "top", "size": ["100%-40", 64] }
//     "rect": { "margin": 12 }        also [sides, top and bottom] and [left, top, right, bottom]
// "at" is a place in the parent, and the same place of its own; write another "pivot" after it.
// Layout moves the object to where the rectangle's pivot is. Whoever moves the object moves the rectangle.
// How it finds its place stands in rect_layout.cpp.
class Rect final : public Component, private RectPlace
{
public:
    static void Describe(Class<Rect>& c);
    static Rect* Of(const SceneObject& object); // none where it has none

    const RectPlace& Place() const;
    void SetPlace(const RectPlace& place);
    void SetAnchors(glm::vec2 min, glm::vec2 max);
    void SetPivot(glm::vec2 pivot);
    glm::vec2 Offset() const { return Place().offset; }
    void SetOffset(glm::vec2 offset);
    void SetSize(glm::vec2 size); // whatever it holds on to

    // As laid out with all that has changed up to now, in the object's own space: its pivot is at 0, 0.
    Area LocalArea() const;
    glm::vec2 Size() const { return LocalArea().Size(); }

    // Where it is seen, in pixels. None where no camera shows it.
    std::optional<glm::vec2> ScreenToLocal(glm::vec2 pixel) const;
    std::optional<glm::vec2> Raycast(const Ray& ray) const; // where a ray through the world meets it, in its own space
    std::optional<glm::vec2> LocalToScreen(glm::vec2 local) const;
    Area ScreenArea() const; // around all its corners

    Rect* Parent() const;
    Canvas* GetCanvas() const;

    // Lays out now what has changed, also what is switched off. Otherwise this happens at the end of the frame.
    void UpdateLayout() const;
    void ContentChanged(); // it may want another size

    void OnFieldsChanged() override;
    bool OnTreeChanged() override;

private:
    friend class Canvas;
    friend class DisplayList;
    friend class LayoutGroup;

    struct CachedSize
    {
        bool isValid = false;
        float width = 0; // that it was asked for
        LayoutSize size;
    };

    void CacheChildren(); // its parts and children
    bool IsMoved() const;
    void FollowObject();
    void MarkDirty();
    void Arrange();
    void PlaceIn(const Rect& parent);
    void SetBox(glm::vec2 at, glm::vec2 newSize);
    glm::vec2 AnchorIn(const Rect& parent) const;
    glm::vec2 Low() const { return -pivot * laidOutSize; }
    LayoutSize Measure(int axis, float width); // of what it shows; the width matters to a height

    glm::vec2 laidOutSize{0};
    int positionVersion = 0;  // the object, when layout last did it
    glm::vec2 anchor{0};      // the place from which its offset counted then,
    WeakRef anchoredIn;       // in this parent; none: the next move says where it is
    bool isClean = false;     // its children are laid out
    bool isTreeClean = false; // so has everything below
    bool childrenCached = false;
    std::vector<Rect*> children;
    RectParts parts;
    CachedSize cachedSizes[2];
};

// A component that has a say in how its object's rectangle is laid out or shown.
class RectPart : public Component
{
public:
    static void Describe(Class<RectPart>& c);

    Rect& GetRect() const; // an object without one gets one that fills its parent's
    void OnFieldsChanged() override;

protected:
    friend class Rect;
    virtual void Register(RectParts& parts) = 0; // enters itself there
};
