#pragma once

#include "engine/core/errors.h"
#include "game/framework/services/service_kinds.h"
#include "game/ui/panels/ui_panel.h"

#include <map>

class Camera;
class SafeRegionFitter;
class UICanvasSettings;
class UIPanel_Popup;
class UIPanelSettings;

// The player wants to go back, and no panel is open that would take it: each has its own OnNavBack.
struct NavBackEvent
{
};

// Makes every panel of the game when the services start, and shows and hides them from then on. An id that no panel has
// is an error everywhere here.
// ui_panel_groups.cpp has those that are shown together, and the way back to them.
class UIPanelService : public Component, public IServiceStandard
{
public:
    static void Describe(Class<UIPanelService>& c);

    // Finding. A class stands for whatever extends it too; of several panels the first by id counts.
    UIPanel& GetPanel(PanelID id) const;
    UIPanel_Popup& GetPopup(PanelID id) const;
    template <class T>
    T& GetPanel(PanelID id) const
    {
        return dynamic_cast<T&>(GetPanel(id));
    }
    template <class T>
    T& GetPanel() const;
    template <class T>
    std::vector<T*> GetPanels() const;
    std::vector<UIPanel*> GetPanels(const std::vector<PanelTag>& anyOfThese) const;

    // State. A panel that is closing is no longer active.
    const PanelSet& ActivePanels() const { return activePanels; }
    bool PanelIsActive(PanelID id) const { return GetPanel(id).IsOpen(); }
    template <class T>
    bool PanelIsActive() const
    {
        return GetPanel<T>().IsOpen();
    }
    template <class T>
    bool AnyPanelIsActive() const
    {
        return std::ranges::any_of(GetPanels<T>(), &UIPanel::IsOpen);
    }
    bool PanelsAnimating() const;
    std::vector<UIPanel*> OpenPanels() const;                // the uppermost first
    const Ref<Camera>& UICamera() const { return uiCamera; } // the panels are seen through it

    // Showing and hiding one panel. What is open then can be pushed, so that the player comes back to it.
    virtual UIPanel& Show(PanelID id, bool pushNavigationState = false);
    virtual void Hide(PanelID id, const std::string& closeResult = UIPanel::PopupResult_Cancel);
    UIPanel& ShowOnly(PanelID id, bool pushNavigationState = false);

    // Several
    void Show(const std::vector<PanelTag>& allOfThese, bool pushNavigationState = false);
    void ShowOnly(const std::vector<PanelTag>& allOfThese, bool pushNavigationState = false);
    void Hide(const std::vector<PanelTag>& allOfThese);
    void HideTaggedExcept(PanelTag tag, PanelID except);
    void HideAll() { HideAllExcept({}); }
    virtual void HideAllExcept(const PanelSet& except); // the closed ones are asked as well
    void ShowPanelSetOnly(const PanelSet& panels);
    void TransitionMultiple(const PanelSet& toShow, const PanelSet& toHide, bool pushNavigationState = false);

    // Going back
    void PushNavigationState() { navHistory.push_back(activePanels); }
    PanelSet PopNavigationState();
    const PanelSet& PeekNavigationState() const;
    void NavigateBack();
    void NavigateBackTo(PanelID id); // to the oldest state, if none has it
    void ClearNavHistory() { navHistory.clear(); }
    void GoBackFromAll(); // as by the key, until nothing is open, or until a panel keeps the player

    // Popups wait for one another. A panel asks here to be shown as one.
    void ShowPopup(PanelID id, bool clearQueue);
    void RemovePanelFromPopupQueue(PanelID id);

    void InitEssentials() override;
    void InitFinal() override;

protected:
    void OnLateUpdate() override;

    SceneObject& MakeCanvas(const UICanvasSettings& layer);
    UIPanel* FindPanel(PanelID id) const; // null when there is none, as while the game closes

    Ref<SafeRegionFitter> safeArea;

private:
    void LoadPanel(PanelID id, const SceneObject& source);
    SceneObject& CanvasFor(const UIPanel& source);
    bool StartsEarly(const UIPanel& panel) const;
    void HideOthers(const std::function<bool(const UIPanel&)>& isKept);
    bool IsPopupOpen() const;
    void ShowNextPopup();
    void NoteAboveClosed(const UIPanel& closing);
    void TellAboveClosed();
    UIPanel* PanelToLeave() const;
    void GoBack();
    void FollowMainCamera();

    Ref<UIPanelSettings> settings;
    Ref<SceneObject> panelContainer;

    Ref<Camera> uiCamera;
    std::map<const UICanvasSettings*, SceneObject*> canvases;
    std::vector<Ref<UIPanel>> loadedPanels; // in the order of their ids
    PanelSet activePanels;
    PanelSet haveAboveClosed; // in this frame
    std::vector<PanelSet> navHistory;
    double wentBackAt = -1; // by the key
    std::deque<PanelID> popupQueue;
};

template <class T>
T& UIPanelService::GetPanel() const
{
    std::vector<T*> all = GetPanels<T>();
    if (all.empty())
        throw InvalidOperationError("No panel found that has exact type: " + TypeName<T>());
    return *all.front();
}

template <class T>
std::vector<T*> UIPanelService::GetPanels() const
{
    std::vector<T*> all;
    for (const Ref<UIPanel>& panel : loadedPanels)
        if (T* match = dynamic_cast<T*>(panel.Get()))
            all.push_back(match);
    return all;
}
