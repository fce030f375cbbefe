/*
 * Turns a panel into a popup request: settings gather on the panel, move into its queue when it is
 * shown, and come out again when the service gives the panel its turn. A task made from each
 * queued request tells the caller how it ended.
 */
#include "game/ui/panels/ui_panel.h"
#include "game/ui/panels/ui_panel_service.h"

// The requests of a panel wait on the panel, and their order among all popups in the service.

UIPanel& UIPanel::OnPopupShown(Callback<void(UIPanel&)> callback)
{
    CurrentPopupSettings.OnShown = std::move(callback);
    return *this;
}

Task<std::string> UIPanel::ShowPopupAsync(bool clearQueue)
{
    // The task is taken first, as the next line moves the settings away.
    Task<std::string> closed = CurrentPopupSettings.PopupCompletionSource.emplace().GetTask();
    // Must be queued before the service is called, which may show it at once.
    QueuedPopupSettings.push_back(std::exchange(CurrentPopupSettings, {}));
    GetPanelService().ShowPopup(panelId, clearQueue);
    return closed;
}

static Task<> CallBack(Task<std::string> popup, Callback<void(const std::string&)> onClosed)
{
    std::string closeResult = co_await popup;
    onClosed(closeResult);
}

void UIPanel::ShowPopup(Callback<void(const std::string&)> onClosed, bool clearQueue)
{
    CallBack(ShowPopupAsync(clearQueue), std::move(onClosed)).Forget();
}

Task<std::string> UIPanel::WaitPopupAsync() const
{
    // With no popup waiting, the caller gets a finished task.
    if (visiblePopupSettings.IsWaiting())
        return visiblePopupSettings.PopupCompletionSource->GetTask();
    CompletionSource<std::string> none;
    none.TrySet("");
    return none.GetTask();
}

void UIPanel::UI_ClosePopup_Custom(std::string closeResult)
{
    GetPanelService().Hide(panelId, closeResult);
}

void UIPanel::ApplyQueuedPopupSettings()
{
    if (QueuedPopupSettings.empty())
        return;
    if (visiblePopupSettings.IsWaiting())
        visiblePopupSettings.PopupCompletionSource->TryCancel(); // it gives way to this one
    visiblePopupSettings = std::move(QueuedPopupSettings.front());
    QueuedPopupSettings.pop_front();
    ApplyPopupSettings(visiblePopupSettings);
    // Comes last, so that the callback finds the texts already set.
    visiblePopupSettings.OnShown(*this);
}

void UIPanel::ClearPopupQueue(bool clearLastEntry)
{
    // With three requests and clearLastEntry false, two are cancelled and the newest stays.
    while (QueuedPopupSettings.size() > (clearLastEntry ? 0 : 1))
    {
        PopupSettings request = std::move(QueuedPopupSettings.front());
        QueuedPopupSettings.pop_front();
        request.PopupCompletionSource->TryCancel();
    }
}
