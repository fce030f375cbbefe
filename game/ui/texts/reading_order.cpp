/*
 * Mirrors the neighbouring RowLayout when the direction of the current language differs from the
 * row's.
 */
#include "game/ui/texts/reading_order.h"

#include "engine/core/value_types.h"
#include "engine/ui/layout_group.h"
#include "game/ui/texts/loc_manager.h"

#include <utility>

DESCRIBE(ReadingOrder)
{
    c.Extends<Component>();
    FIELDS(isRightToLeft); // a copy of a turned row is turned
}

void ReadingOrder::Refresh()
{
    const bool wanted = IsLanguageRightToLeft(LocManager::CurrentLanguage());
    // The flips below are relative, so a repeated call must stop here.
    if (std::exchange(isRightToLeft, wanted) == wanted)
        return;
    auto& row = GetObject().Need<RowLayout>();
    row.reverse = !row.reverse;
    row.align.x = 1 - row.align.x;
    row.OnFieldsChanged();
}
