#include "game/ui/lessons.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/scroll_view.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>

static bool IsScreen(const UIPanel* panel)
{
    return Doorman::IsScreen(panel->PanelId());
}

// It is on a screen that is closed, or lies below another one.
static bool IsCovered(const SceneObject& thing)
{
    const UIPanel* own = Doorman::ScreenOf(thing);
    if (!own)
        return false;
    const std::vector<UIPanel*> open = Service::Get<DunmarrowUIPanelService>().OpenPanels();
    const auto uppermost = std::ranges::find_if(open, &IsScreen);
    return uppermost == open.end() || *uppermost != own;
}

// Parts of the HUD are still there while they fade, and nobody can tap them any more.
void ILessons::Answer(SceneObject* next, EPointerPosition side)
{
    if (!Active || !next || IsCovered(*next) || !CanvasGroup::AllowsInteraction(*next))
        return;
    if (auto* list = next->FindInParents<ScrollView>()) // it may lie farther down
        list->ScrollTo(*Rect::Of(*next));
    Active->PointAt({next}, side);
}
