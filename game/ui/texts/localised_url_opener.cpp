/*
 * Opens the address that the base looked up for the current language, or the fallback when that is
 * empty.
 */
#include "game/ui/texts/localised_url_opener.h"

#include "engine/core/value_types.h"
#include "engine/device/web_browser.h"

DESCRIBE(LocalisedURLOpener)
{
    c.Extends<UILocLabelBase>();
    FIELDS(fallbackUrlToOpen);
    c.Operation("OpenURL", &LocalisedURLOpener::OpenURL);
}

void LocalisedURLOpener::OpenURL()
{
    WebBrowser::Open(AssignedText().empty() ? fallbackUrlToOpen : AssignedText());
}
