#include "engine/device/app_focus.h"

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
    Changed()(hasFocus);
}
} // namespace AppFocus
