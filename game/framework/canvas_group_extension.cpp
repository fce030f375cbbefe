/*
 * Passes the switch on to the group, or logs an error when the reference is empty, so the caller
 * can go on.
 */
#include "game/framework/canvas_group_extension.h"

#include "engine/core/log.h"

void CanvasGroupExtension::SetCanvasGroupActive(const Ref<CanvasGroup>& _canvasGroup, bool _active)
{
    if (_canvasGroup)
        _canvasGroup->SetActive(_active);
    else
        Log::Error("Trying to set active state of a canvas group that is unassigned!");
}
