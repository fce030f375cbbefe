/*
 * Holds one focus flag for the process; listeners hear only of real changes, and a loss flushes
 * the preferences before they do.
 */
#include "engine/device/app_focus.h"

#include "engine/device/preferences.h"

namespace AppFocus
{
static bool focused = true;

bool HasFocus()
{
    return focused;
}

Signal<bool>& Changed()
{
    static Signal<bool> changed;
    return changed;
}

void Set(bool hasFocus)
{
    if (focused == hasFocus)
        return;
    focused = hasFocus;
    if (!hasFocus)
        Preferences::Flush(); // he may never come back
    Changed()(hasFocus);
}
} // namespace AppFocus
