#pragma once

#include "engine/core/callback.h"
#include "engine/core/enum_names.h"
#include "engine/loop/task.h"
#include "engine/scene/bound_operation.h"
#include "game/ui/panels/panel_id.h"
#include "game/ui/texts/loc_struct.h"

#include <deque>
#include <optional>

class UIPanel;

// One request to show a panel as a popup.
struct PopupSettings
{
    std::optional<CompletionSource<std::string>> PopupCompletionSource; // of how it was closed
    std::optional<LocStruct> TitleLocStruct;
    std::optional<LocStruct> BodyTextLocStruct;
    Callback<void(UIPanel&)> OnShown; // with this request

    bool IsWaiting() const { return PopupCompletionSource && !PopupCompletionSource->IsDone(); }
};

class CanvasGroup;
class IPanelAnimationHandler;
class UICanvasSettings;
class UIPanelService;

ENUM(PanelState, Off, TurningOn, On, TurningOff);

// A screen or a popup of the game: the component of a template in content/templates/panels. The panel service shows and
// hides it, whoever wants that; a panel shows itself as a popup when its turn has come.
// ui_panel_as_popup.cpp has its part in the queue of popups.
class UIPanel : public Component
{
public:
    static void Describe(Class<UIPanel>& c);

    // How a panel was closed: one of these, or a word of its own.
    static constexpr const char* PopupResult_Cancel = "Cancel";
    static constexpr const char* PopupResult_Confirm = "Confirm";

    PanelID PanelId() const { return panelId; }
    const std::vector<PanelTag>& PanelTags() const { return panelTags; }
    bool HasTag(const std::vector<PanelTag>& anyOfThese) const;

    // State
    PanelState CurrentState() const { return state; }
    bool IsOpen() const;      // and not closing
    bool IsAnimating() const; // opening or closing
    bool IsPanelClosed() const { return state == PanelState::Off; }
    Task<> WaitClosed();
    void SetInteractable(bool on);
    void ComeByItself(double seconds = 1); // nobody has asked for it: so long it takes no tap on what costs something
    bool Locked = false;                   // it stays as it is, whatever is asked

    // When it is hidden next time, or when a task is done.
    UIPanel& ThenShow(PanelID next, bool pushNavigationState = false);
    UIPanel& ThenShowOnly(PanelID next, bool pushNavigationState = false);
    UIPanel& HideWhen(Task<> done);

    // As a popup. What the request needs is set first; it is shown once all popups before it have closed, or at once
    // when it clears the queue. Then the requests that had to give way are cancelled, and nobody calls back.
    UIPanel& OnPopupShown(Callback<void(UIPanel&)> callback);
    Task<std::string> ShowPopupAsync(bool clearQueue = false);
    void ShowPopup(Callback<void(const std::string& closeResult)> onClosed = {}, bool clearQueue = false);
    Task<std::string> WaitPopupAsync() const; // until the one that is shown closes; without one the result is empty

    // For buttons
    void UI_ClosePopup_Cancel() { UI_ClosePopup_Custom(PopupResult_Cancel); }
    void UI_ClosePopup_Confirm() { UI_ClosePopup_Custom(PopupResult_Confirm); }
    void UI_ClosePopup_Custom(std::string closeResult);

protected:
    // In the order of a panel's life. Without an opening movement it is shown before OnShowCalled, with one after it.
    // An error in one of them is logged, and the panel opens, closes and answers all the same; only OnInit must
    // succeed.
    virtual void OnInit() {}
    virtual void OnTurnOn() {}
    virtual void OnShown() {}
    // What lay over it may have changed what it shows, and so may a mission that was claimed there. Never called for an
    // arrow.
    virtual void OnAboveClosed() {}
    virtual void OnTurnOff() {}
    virtual void OnHidden() {}
    virtual void OnShowCalled() {} // with every request, whatever its state
    virtual void OnHideCalled() {}
    virtual void ApplyPopupSettings(const PopupSettings&) {}
    virtual void Init(); // called once by the panel service; an override calls this one

    // The player wants to go back, and nothing lies above this panel: as if he pressed its button tagged "Back".
    virtual void OnNavBack();

    static UIPanelService& GetPanelService();
    PopupSettings CurrentPopupSettings; // of the request that is being prepared
    bool ignoreNavBack = false;         // keys are not for it: the player goes back past it, to what lies below

private:
    friend class UIPanelService;

    // For the panel service
    void Show();
    void Hide(const std::string& closeResult);
    void ApplyQueuedPopupSettings();
    void ClearPopupQueue(bool clearLastEntry);

    Task<> TurnOn();
    Task<> TurnOff();
    Task<> Move(Task<> (IPanelAnimationHandler::*way)());
    void EnterOff();
    void CallHook(const char* name, void (UIPanel::*hook)());
    void RaiseEvent(const BoundOperation& event);
    Task<> HideAfter(Task<> done);

    PanelID panelId; // where its template lies below content/templates/panels
    std::vector<PanelTag> panelTags;
    bool ignoreAutoHide = false;        // stays when a panel is shown alone
    Ref<UICanvasSettings> customCanvas; // its layer, in place of the default one
    bool useOwnCanvas = false;          // it shares its canvas with nobody
    int sortingOrder = 0;               // of its own canvas
    bool initialiseImmediately = false; // can be shown while the services start
    bool disableInputDuringTurnOnTransitions = true;
    bool disableInputDuringTurnOffTransitions = true;
    BoundOperation OnPanelShown;
    BoundOperation OnPanelHidden;
    BoundOperation OnPanelOff;

    bool initialised = false;
    PanelState state = PanelState::Off;
    int turns = 0; // a movement that was overtaken by another ends nothing
    CanvasGroup* panelCanvasGroup = nullptr;
    IPanelAnimationHandler* animationHandler = nullptr;
    std::vector<std::function<void()>> whenHidden;
    std::optional<CompletionSource<>> waitClosedCompletionSource;
    std::deque<PopupSettings> QueuedPopupSettings;
    PopupSettings visiblePopupSettings;
};
