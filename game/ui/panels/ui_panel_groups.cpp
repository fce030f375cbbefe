/*
 * Shows and hides panels by tag or by set, and keeps the navigation history as a stack of sets
 * whose last entry is the state to return from. Single panels go through Show and Hide by id, so
 * activePanels stays right without being touched here. Going back pops states and then shows what
 * is left on top.
 */
#include "engine/core/text.h"
#include "game/ui/panels/ui_panel_service.h"

// Several panels at a time, and the way back to those that were open before.

static void CheckFound(const std::vector<UIPanel*>& panels, const std::vector<PanelTag>& tags)
{
    if (!panels.empty())
        return;
    throw InvalidOperationError(tags.size() == 1 ? Format("No panels found with the tag: {0}", tags[0])
                                                 : "No panels found with any of the given tags");
}

void UIPanelService::Show(const std::vector<PanelTag>& allOfThese, bool pushNavigationState)
{
    std::vector<UIPanel*> panels = GetPanels(allOfThese);
    CheckFound(panels, allOfThese);
    for (const UIPanel* panel : panels)
        Show(panel->PanelId());
    // Pushed once after the loop, so that one step back covers the whole group.
    if (pushNavigationState)
        PushNavigationState();
}

void UIPanelService::ShowOnly(const std::vector<PanelTag>& allOfThese, bool pushNavigationState)
{
    HideOthers([&](const UIPanel& panel) { return panel.HasTag(allOfThese); });
    Show(allOfThese, pushNavigationState);
}

void UIPanelService::Hide(const std::vector<PanelTag>& allOfThese)
{
    for (const UIPanel* panel : GetPanels(allOfThese))
        if (panel->IsOpen())
            Hide(panel->PanelId());
}

void UIPanelService::HideTaggedExcept(PanelTag tag, PanelID except)
{
    for (const UIPanel* panel : GetPanels({tag}))
        if (panel->PanelId() != except)
            Hide(panel->PanelId());
}

void UIPanelService::HideAllExcept(const PanelSet& except)
{
    for (const UIPanel* panel : GetPanels<UIPanel>())
        if (!except.Contains(panel->PanelId()))
            Hide(panel->PanelId());
}

void UIPanelService::ShowPanelSetOnly(const PanelSet& panels)
{
    // A copy, since NavigateBack passes a reference into navHistory, which must not change under
    // the loops.
    const PanelSet wanted = panels;
    // Copied too, because Hide removes ids from activePanels.
    for (PanelID id : PanelSet(activePanels))
        if (!wanted.Contains(id))
            Hide(id);
    for (PanelID id : wanted)
        Show(id);
}

void UIPanelService::TransitionMultiple(const PanelSet& toShow, const PanelSet& toHide, bool pushNavigationState)
{
    // A panel in both sets stays open without closing first.
    for (PanelID id : toHide)
        if (!toShow.Contains(id) && PanelIsActive(id))
            Hide(id);
    for (PanelID id : toShow)
        Show(id);
    if (pushNavigationState)
        PushNavigationState();
}

PanelSet UIPanelService::PopNavigationState()
{
    // Copied before pop_back destroys the entry.
    PanelSet newest = PeekNavigationState();
    navHistory.pop_back();
    return newest;
}

const PanelSet& UIPanelService::PeekNavigationState() const
{
    if (navHistory.empty())
        throw InvalidOperationError("No panel sets pushed to navigation");
    return navHistory.back();
}

void UIPanelService::NavigateBack()
{
    // Needs two states: from {A}, {A, B} it drops {A, B} and shows {A}, which stays in the
    // history.
    PopNavigationState();
    ShowPanelSetOnly(PeekNavigationState());
}

void UIPanelService::NavigateBackTo(PanelID id)
{
    if (navHistory.empty())
        throw InvalidOperationError(Format("No panel found in nav history with id: {0}", id));
    PanelSet last;
    do
        last = PopNavigationState();
    while (!last.Contains(id) && !navHistory.empty());
    // The state shown goes back on top, as NavigateBack leaves it. When none has the id, the
    // oldest is shown and the history ends empty.
    if (last.Contains(id))
        navHistory.push_back(last);
    ShowPanelSetOnly(last);
}
