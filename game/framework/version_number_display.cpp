/*
 * Fills the label once at start: 2 and 5 give "v2.5" with SSH_ID below; without a label nothing
 * happens.
 */
#include "game/framework/version_number_display.h"

#include "engine/core/value_types.h"
#include "engine/ui/label.h"
#include "game/records/current_bundle_version.h"

DESCRIBE(VersionNumber_Display)
{
    c.Extends<Component>();
}

void VersionNumber_Display::OnStart()
{
    using namespace VersionNumber;
    if (Label* label = GetObject().Find<Label>())
        label->SetText(Format("v{0}.{1}\n{2}", Version_Major, Version_Minor, SSH_ID));
}
