/*
 * Puts members into cells of one size, row by row from the top, or column by column when rows is
 * set. Counts decides the grid for Measure and Arrange alike, so a height fits the arrangement if
 * both are given the same width.
 */
#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/layout_group.h"

#include <algorithm>
#include <cmath>

DESCRIBE(GridLayout)
{
    c.Extends<LayoutGroup>();
    FIELDS(cellSize, spacing, columns, rows);
}

// Columns and rows.
glm::ivec2 GridLayout::Counts(int members, float width) const
{
    // Rounds up: 7 members in 3 rows take (7 + 2) / 3 = 3 columns.
    if (rows > 0)
        return {(members + rows - 1) / rows, std::min(rows, members)};
    int across = columns;
    // Cells of 100 with spacing 10 in a width of 320 give 330.01 / 110, so 3. The 0.01 keeps a
    // rounding error from costing a column that just fits.
    if (across <= 0)
        across = cellSize.x > 0 ? int((width + spacing.x + 0.01f) / std::max(cellSize.x + spacing.x, 1.0f)) : members;
    // At least 1, since the next line divides by it.
    across = std::clamp(across, 1, std::max(members, columns > 0 ? columns : 1));
    return {across, (members + across - 1) / across};
}

LayoutSize GridLayout::Measure(const Members& members, int axis, float width) const
{
    int count = int(members.size());
    auto length = [&](int cells)
    { return cells ? float(cells) * (cellSize[axis] + spacing[axis]) - spacing[axis] : 0; };
    if (axis == 1)
    {
        float height = length(Counts(count, width).y);
        return {height, height, 0};
    }
    if (columns > 0 || rows > 0)
    {
        float wanted = length(Counts(count, width).x);
        return {wanted, wanted, 0};
    }
    return {length(std::min(count, 1)), length(int(std::ceil(std::sqrt(float(count))))), 0};
}

void GridLayout::Arrange(const Members& members, const Area& inside) const
{
    if (members.empty())
        return;
    const glm::ivec2 counts = Counts(int(members.size()), inside.Size().x);
    glm::vec2 cell = cellSize;
    // Without a width of their own, cells share the room: 320 for 3 columns with spacing 10 gives
    // 330 / 3 - 10 = 100.
    if (cell.x <= 0)
        cell.x = (inside.Size().x + spacing.x) / float(counts.x) - spacing.x;
    const glm::vec2 free = inside.Size() - (glm::vec2(counts) * (cell + spacing) - spacing);
    // The lower left corner of the top left cell; y grows upwards, so later rows are subtracted.
    const glm::vec2 first(inside.low.x + free.x * align.x, inside.high.y - free.y * (1 - align.y) - cell.y);
    for (int i = 0; i < int(members.size()); ++i)
    {
        glm::ivec2 at = rows > 0 ? glm::ivec2(i / counts.y, i % counts.y) : glm::ivec2(i % counts.x, i / counts.x);
        SetBox(*members[i], first + glm::vec2(at.x, -at.y) * (cell + spacing), cell);
    }
}
