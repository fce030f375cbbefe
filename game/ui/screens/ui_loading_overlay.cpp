/*
 * Keeps a panel over the screen until the last operation waiting on it has ended. Each
 * ShowLoadingOverlay call opens the panel and starts a CloseAfter coroutine, and these share the
 * panel's count of waits.
 */
#include "game/ui/screens/ui_loading_overlay.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/ui/image.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/ui_panel_ids.h"

DESCRIBE(UILoadingOverlay)
{
    c.Extends<UIPanel>();
    FIELDS(hiddenAlpha, overlayAlpha, backgroundImage);
}

UILoadingOverlay& UILoadingOverlay::Open(bool transparent)
{
    UIPanel& panel = Service::Get<DunmarrowUIPanelService>().ShowExplicit(UIPanelIds::LoadingOverlay);
    auto& overlay = dynamic_cast<UILoadingOverlay&>(panel);
    overlay.backgroundImage->color.a = transparent ? overlay.overlayAlpha : overlay.hiddenAlpha;
    return overlay;
}

Task<> UILoadingOverlay::CloseAfter(Task<> end, float additionalWait)
{
    ++awaitingResultsCount;
    // Polling, unlike awaiting the task, brings none of its errors in here, so a failed operation
    // still reaches the countdown below.
    while (!end.IsDone()) // well, with an error, or because it was stopped
        co_await NextFrame();
    if (additionalWait > 0)
        co_await Delay(additionalWait);
    // With two waits open, the first to end takes the count from 2 to 1 and the panel stays.
    if (--awaitingResultsCount == 0)
        GetPanelService().Hide(UIPanelIds::LoadingOverlay);
}
