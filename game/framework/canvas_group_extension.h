#pragma once

#include "engine/ui/canvas_group.h"

namespace CanvasGroupExtension
{
// Shows a part of a screen and lets it be pressed, or neither. A part that no template has set is an error in the log.
void SetCanvasGroupActive(const Ref<CanvasGroup>& _canvasGroup, bool _active);
inline bool IsCanvasGroupActive(const CanvasGroup& _canvasGroup)
{
    return _canvasGroup.alpha > 0;
}
} // namespace CanvasGroupExtension
