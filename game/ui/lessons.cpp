#include "game/ui/lessons.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/scroll_view.h"
#include "game/ui/panels/doorman.h"

// Parts of the HUD are still there while they fade, and nobody can tap them any more.
void ILessons::Answer(SceneObject* next, EPointerPosition side)
{
    if (!Active || !next || Doorman::IsCovered(*next) || !CanvasGroup::AllowsInteraction(*next))
        return;
    if (auto* list = next->FindInParents<ScrollView>()) // it may lie farther down
        list->ScrollTo(*Rect::Of(*next));
    Active->PointAt({next}, side);
}
