/*
 * Lays out children in a line, with the same code for rows and columns: "along" is the axis of the
 * line, 0 or 1. Measure adds up the children along it and takes the largest across it. Arrange
 * gets the lengths from Lengths, then walks from the first child to the last and sets each box.
 * Widths are settled before heights, since a height may depend on the width.
 */
#include "engine/core/value_types.h"
#include "engine/ui/layout_group.h"

#include <algorithm>

DESCRIBE(LineLayout)
{
    c.Extends<LayoutGroup>();
    FIELDS(spacing, spread, reverse);
}

DESCRIBE(RowLayout)
{
    c.Extends<LineLayout>();
}

DESCRIBE(ColumnLayout)
{
    c.Extends<LineLayout>();
}

LayoutSize LineLayout::Measure(const Members& members, int axis, float width) const
{
    LayoutSize all;
    if (axis == along)
    {
        all.min = all.preferred = Gaps(members);
        for (Rect* child : members)
        {
            // The width comes first, as the height of a child in a column is measured for it. The
            // share is the largest one, not the sum, so a group doesn't claim more for having more
            // children.
            LayoutSize measured = MeasureChild(*child, axis, LengthIn(*child, 0, width, width));
            all.min += measured.min;
            all.preferred += measured.preferred;
            all.share = std::max(all.share, measured.share);
        }
        return all;
    }
    // In a row the height of each child depends on the width that it gets.
    std::vector<float> widths = axis == 1 ? Lengths(members, {width, 0}) : std::vector<float>(members.size());
    for (size_t i = 0; i < members.size(); ++i)
    {
        LayoutSize measured = MeasureChild(*members[i], axis, widths[i]);
        all.min = std::max(all.min, measured.min);
        all.preferred = std::max(all.preferred, measured.preferred);
        all.share = std::max(all.share, measured.share);
    }
    return all;
}

std::vector<float> LineLayout::Lengths(const Members& members, glm::vec2 room) const
{
    std::vector<LayoutSize> sizes;
    sizes.reserve(members.size());
    LayoutSize all;
    for (Rect* child : members)
    {
        LayoutSize measured = MeasureChild(*child, along, along == 1 ? LengthIn(*child, 0, room.x, room.x) : 0);
        // Children with a larger share of their own keep it.
        if (spread)
            measured.share = std::max(measured.share, 1.0f);
        all.min += measured.min;
        all.preferred += measured.preferred;
        all.share += measured.share;
        sizes.push_back(measured);
    }

    // Two children with minimum 50 and preferred 100 in a length of 150: given is (150 - 100) /
    // (200 - 100) = 0.5, so both get 75. In a length of 300, with shares 0 and 1, they get 100 and
    // 200. Below 100 both stay at 50 and stand out of the room.
    const float length = room[along] - Gaps(members);
    const float leftOver = std::max(length - all.preferred, 0.0f);
    // Where there isn't enough, all give in as far as they can.
    const float given =
        all.preferred > all.min ? std::clamp((length - all.min) / (all.preferred - all.min), 0.0f, 1.0f) : 1.0f;
    std::vector<float> lengths;
    lengths.reserve(members.size());
    for (const LayoutSize& measured : sizes)
        lengths.push_back(measured.min + (measured.preferred - measured.min) * given +
                          (all.share > 0 ? leftOver * measured.share / all.share : 0));
    return lengths;
}

void LineLayout::Arrange(const Members& members, const Area& inside) const
{
    const int across = 1 - along;
    const glm::vec2 room = inside.Size();
    std::vector<float> lengths = Lengths(members, room);
    // What the children leave over, for align to shift them by; below 0 where they don't fit.
    float free = room[along] - Gaps(members);
    for (float length : lengths)
        free -= length;

    // Rows go to the right, columns down.
    float at = along == 0 ? inside.low.x + free * align.x : inside.high.y - free * (1 - align.y);
    for (size_t i = 0; i < members.size(); ++i)
    {
        // Lengths are in the order of the members, so a reversed line must look them up by
        // "which", not by i.
        size_t which = reverse ? members.size() - 1 - i : i;
        Rect& child = *members[which];
        glm::vec2 size, low;
        size[along] = lengths[which];
        // Needs the length set just above: in a row, size.x is the final width that the height is
        // measured for.
        size[across] = LengthIn(child, across, room[across], size.x);
        low[across] = inside.low[across] + (room[across] - size[across]) * align[across];
        // In a column "at" is the upper edge of the child, and its low corner lies one height
        // below.
        low[along] = along == 0 ? at : at - size.y;
        SetBox(child, low, size);
        at += (along == 0 ? 1.0f : -1.0f) * (size[along] + spacing);
    }
}
