#include "engine/device/app_focus.h"

namespace AppFocus
{
static bool here = true;

bool IsHere()
{
    return here;
}

Signal<bool>& Changed()
{
    static Signal<bool> changed;
    return changed;
}

void Set(bool isHere)
{
    if (here == isHere)
        return;
    here = isHere;
    Changed()(isHere);
}
} // namespace AppFocus
