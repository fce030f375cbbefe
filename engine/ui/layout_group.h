#pragma once

#include "engine/ui/rect.h"

// Gives the rectangles right below it their places, one after the other. Children that are switched off take no room.
// A child keeps a size that its rectangle has in units; where it fills its parent, it gets what its content asks for,
// or what its LayoutElement says.
class LayoutGroup : public RectPart
{
public:
    static void Describe(Class<LayoutGroup>& c);

    glm::vec4 padding{0};  // left, top, right, bottom
    glm::vec2 align{0, 1}; // of what it holds in the room it has: "center", "top left"…

    void OnFieldsChanged() override;

protected:
    void OnEnable() override { OnFieldsChanged(); }
    void OnDisable() override { OnFieldsChanged(); }
    void Join(Rect& rect) override;

    // Of the content, without padding; for a height the width is given.
    virtual SizeWish Measure(Rect& rect, int axis, float width) const = 0;
    virtual void Arrange(Rect& rect, const Area& inside) const = 0;

    static std::vector<Rect*> Members(Rect& rect);
    static SizeWish WishOf(Rect& child, int axis, float width);
    static bool Fills(const Rect& child, int axis);
    static void SetBox(Rect& child, const Area& box);

private:
    friend class Rect;
};

// Side by side, or one under the other.
class LineLayout : public LayoutGroup
{
public:
    static void Describe(Class<LineLayout>& c);

    float spacing = 0;
    bool spread = false;  // all share what is left over
    bool reverse = false; // starts at the other end

protected:
    explicit LineLayout(int along) : along(along) {}
    SizeWish Measure(Rect& rect, int axis, float width) const override;
    void Arrange(Rect& rect, const Area& inside) const override;

private:
    std::vector<float> Lengths(const std::vector<Rect*>& members, float room, float width) const;
    float Across(Rect& child, float room, float width) const;
    const int along;
};

class RowLayout : public LineLayout
{
public:
    static void Describe(Class<RowLayout>& c);
    RowLayout() : LineLayout(0) {}
};

class ColumnLayout : public LineLayout
{
public:
    static void Describe(Class<ColumnLayout>& c);
    ColumnLayout() : LineLayout(1) {}
};

// Equal cells, row by row. With a number of rows instead of columns it grows to the right, column by column.
class GridLayout : public LayoutGroup
{
public:
    static void Describe(Class<GridLayout>& c);

    glm::vec2 cellSize{100}; // 0 shares out the room there is
    glm::vec2 spacing{0};
    int columns = 0; // as many as fit
    int rows = 0;

protected:
    SizeWish Measure(Rect& rect, int axis, float width) const override;
    void Arrange(Rect& rect, const Area& inside) const override;
};

// What a rectangle asks of the group it stands in, instead of what its content does. Below 0 says nothing.
class LayoutElement : public RectPart
{
public:
    static void Describe(Class<LayoutElement>& c);

    glm::vec2 min{-1};
    glm::vec2 preferred{-1};
    glm::vec2 share{-1};  // of what others leave over
    bool ignored = false; // keeps its own place

protected:
    void Join(Rect& rect) override;
};

ENUM(Fit, Unconstrained, Min, Preferred);

// Makes a rectangle as large as what it holds.
class SizeFitter : public RectPart
{
public:
    static void Describe(Class<SizeFitter>& c);

    Fit width = Fit::Unconstrained;
    Fit height = Fit::Unconstrained;

protected:
    void Join(Rect& rect) override;
};
