/*
 * Shows the pictures that belong to a screen type, and renews the loading message in each frame.
 */
#include "game/ui/screens/pnl_loading.h"

#include "engine/core/value_types.h"
#include "game/framework/services/service_provider.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/texts/ui_loc_label_base.h"

DESCRIBE(PNL_Loading)
{
    c.Extends<UIPanel>();
    FIELDS(loadingMessage, screens);
}

DESCRIBE(PNL_Loading::ScreenDefinition)
{
    FIELDS(type, containerObj);
}

void PNL_Loading::SwitchScreen(ScreenType theme)
{
    // Each entry is set, not just the matching one, so that the picture before goes off. If two
    // entries share a container, the later one decides.
    for (const ScreenDefinition& screen : screens)
        screen.containerObj->SetActive(screen.type == theme);
}

void PNL_Loading::OnUpdate()
{
    if (loadingMessage)
        loadingMessage->SetTextDirectly(LocManager::TranslateMessage(ServiceProvider::LoadingServicesMessage()));
}
