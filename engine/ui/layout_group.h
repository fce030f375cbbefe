#pragma once

#include "engine/scene/component.h"
#include "engine/ui/rect.h"

// Gives the rectangles right below it their places, one after the other. Children that are switched off take no room.
// A child keeps a size that its rectangle has in units. Where it fills its parent, it gets what its content or its
// LayoutElement asks for.
class LayoutGroup : public RectPart
{
public:
    static void Describe(Class<LayoutGroup>& c);

    glm::vec4 padding{0};  // left, top, right, bottom
    glm::vec2 align{0, 1}; // of all children together, where there is more room than they take: "top left"

protected:
    friend class Rect;
    using Members = std::vector<Rect*>;

    void OnEnable() override { OnFieldsChanged(); }
    void Register(RectParts& parts) override { parts.layout = this; }

    // Without padding. A height may depend on the width.
    virtual LayoutSize Measure(const Members& members, int axis, float width) const = 0;
    virtual void Arrange(const Members& members, const Area& inside) const = 0;

    static bool Stretches(const Rect& child, int axis);
    static LayoutSize MeasureChild(Rect& child, int axis, float width);
    static float LengthIn(Rect& child, int axis, float room, float width); // of one that has the room for itself
    static void SetBox(Rect& child, glm::vec2 low, glm::vec2 size);

private:
    void Place(Rect& rect) const;
    LayoutSize Measure(Rect& rect, int axis, float width) const;
    Members FindMembers(const Rect& rect) const;
};

// Side by side, or one under the other.
class LineLayout : public LayoutGroup
{
public:
    static void Describe(Class<LineLayout>& c);

    float spacing = 0;
    bool spread = false;  // all grow to fill the room
    bool reverse = false; // the last child comes first

protected:
    explicit LineLayout(int along) : along(along) {}
    LayoutSize Measure(const Members& members, int axis, float width) const override;
    void Arrange(const Members& members, const Area& inside) const override;

private:
    float Gaps(const Members& members) const { return members.empty() ? 0 : spacing * float(members.size() - 1); }
    std::vector<float> Lengths(const Members& members, glm::vec2 room) const;
    const int along;
};

class RowLayout final : public LineLayout
{
public:
    static void Describe(Class<RowLayout>& c);
    RowLayout() : LineLayout(0) { align = {0, 0.5f}; }
};

class ColumnLayout final : public LineLayout
{
public:
    static void Describe(Class<ColumnLayout>& c);
    ColumnLayout() : LineLayout(1) { align = {0.5f, 1}; }
};

// Equal cells, row by row from the top. With a number of rows instead of columns they go down first, and the grid grows
// to the right.
class GridLayout final : public LayoutGroup
{
public:
    static void Describe(Class<GridLayout>& c);

    glm::vec2 cellSize{100}; // a width of 0 shares out the room among the columns
    glm::vec2 spacing{0};
    int columns = 0; // 0: as many as fit
    int rows = 0;

protected:
    LayoutSize Measure(const Members& members, int axis, float width) const override;
    void Arrange(const Members& members, const Area& inside) const override;

private:
    glm::ivec2 Counts(int members, float width) const;
};

// What a rectangle asks of the group it stands in, whatever its content does. Below 0 says nothing.
class LayoutElement final : public RectPart
{
public:
    static void Describe(Class<LayoutElement>& c);

    glm::vec2 min{-1};
    glm::vec2 preferred{-1};
    glm::vec2 share{-1};  // of the room that is left over
    bool ignored = false; // keeps a place of its own

    void Override(LayoutSize& measured, int axis) const;

protected:
    void Register(RectParts& parts) override { parts.element = this; }
};

ENUM(FitMode, Unconstrained, Min, Preferred);

// Makes a rectangle as large as its content wants to be.
class SizeFitter final : public RectPart
{
public:
    static void Describe(Class<SizeFitter>& c);

    FitMode width = FitMode::Unconstrained;
    FitMode height = FitMode::Unconstrained;

    FitMode Mode(int axis) const;

protected:
    void OnEnable() override { OnFieldsChanged(); }
    void OnDisable() override { OnFieldsChanged(); }
    void Register(RectParts& parts) override { parts.fitter = this; }
};

// Lets a screen that is wider or higher than its parent shrink until all of it can be seen, with whatever stands around
// it: the screen then lies on a larger canvas.
//     "ShrinkToFit": { "content": "Window" }
class ShrinkToFit : public Component
{
public:
    static void Describe(Class<ShrinkToFit>& c);

protected:
    void OnEnable() override { Fit(); }
    void OnLateUpdate() override { Fit(); }

private:
    void Fit();

    Ref<Rect> content;
};

// Keeps its object so large that it just covers its parent's rectangle, whatever the shape of the screen: for pictures,
// with all that moves in them.
//     "rect": { "size": [2400, 1080] }, "Image": { "picture": "splash" }, "Backdrop": {}
class Backdrop : public Component
{
public:
    static void Describe(Class<Backdrop>& c);

protected:
    void OnEnable() override { Cover(); }
    void OnLateUpdate() override { Cover(); }

private:
    void Cover();
};
