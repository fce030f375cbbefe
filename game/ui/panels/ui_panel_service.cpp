/*
 * Loads every panel at the start, puts each on a canvas for its layer, and from then on opens and
 * closes them by id. InitEssentials loads them all and initialises the early ones, and InitFinal
 * initialises the rest. Show and Hide keep activePanels in step, which the history copies. Popup
 * requests wait in popupQueue, and the late update shows the next one once no other is open. The
 * same update tells panels that something above them has closed.
 */
#include "game/ui/panels/ui_panel_service.h"

#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/draw/camera.h"
#include "engine/loop/guard.h"
#include "engine/loop/time.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/input.h"
#include "game/framework/events/event_manager.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/safe_region_fitter.h"
#include "game/ui/panels/ui_canvas_settings.h"
#include "game/ui/panels/ui_panel_popup.h"
#include "game/ui/panels/ui_panel_settings.h"

#include <algorithm>
#include <chrono>
#include <climits>
#include <filesystem>
#include <ranges>

DESCRIBE(UIPanelService)
{
    c.Extends<Component, IServiceStandard>();
    FIELDS(settings, panelContainer, safeArea);
}

// Start

// Every template below content/templates/panels that has a UIPanel, by its path there.
static std::map<std::string, Ref<SceneObject>> FindPanelTemplates()
{
    // The map sorts by id, which gives loadedPanels its order and decides which panel GetPanel by
    // class returns first.
    std::map<std::string, Ref<SceneObject>> found;
    for (const std::string& path : Content::List("templates/panels", ".json"))
    {
        // For example, "templates/panels/City/Settings.json" becomes "City/Settings".
        const std::string id = std::filesystem::path(path).lexically_relative("templates/panels").replace_extension();
        // Templates without a UIPanel are passed over, so parts of panels can lie in the same
        // folders.
        if (Ref<SceneObject> source = Templates::Get("panels/" + id); source->Find<UIPanel>())
            found.emplace(id, source);
    }
    return found;
}

// What floats over a scene is seen as the panels are, from the scene's first picture on: one frame without a camera,
// and it lies over them.
static void LendCamera(const Ref<Camera>& uiCamera)
{
    for (Canvas* canvas : World::Current().FindAll<Canvas>())
        if (canvas->mode == CanvasMode::Camera && !canvas->camera)
        {
            // A canvas that already has a camera keeps it. The layout is updated at once, as it
            // was made without this camera.
            canvas->camera = uiCamera;
            canvas->GetRect().UpdateLayout();
        }
}

void UIPanelService::InitEssentials()
{
    if (!settings)
        throw InvalidOperationError("UIPanelSettings have not been set on panel manager (" + GetObject().name + ")");
    if (!panelContainer)
        throw InvalidOperationError("panelContainer has not been set on UIPanelService");
    if (!settings->DefaultCanvas)
        throw InvalidOperationError("DefaultCanvas has not been set on UIPanelSettings");
    if (settings->SpawnUICamera)
        uiCamera = settings->CreateUICamera(*panelContainer);
    // The lambda reads uiCamera when a scene loads, not now, since FollowMainCamera may have
    // replaced it by then.
    World::Current().sceneLoaded.Add({this, [this] { LendCamera(uiCamera); }});

    // A list in the settings takes the place of the search through the templates.
    for (const auto& [id, source] : settings->Panels.empty() ? FindPanelTemplates() : settings->Panels)
        LoadPanel(PanelID(id), *source);

    // Comes after loading, because MakeCanvas adds canvases to the safe area as the panels need
    // them.
    if (safeArea)
        safeArea->Refresh();

    // Runs when all panels are loaded, so that an Init can find any other panel. The startup panel
    // counts as early because it is shown right below.
    for (const Ref<UIPanel>& panel : loadedPanels)
        if (StartsEarly(*panel))
            panel->Init();
    if (!settings->StartupPanel.IsNone())
        Show(settings->StartupPanel);
    Input::BackRequested().Add(this, &UIPanelService::GoBack);
    // The card that slides in over the panels pays, too.
    auto onPaidAbove = [this]
    {
        for (const UIPanel* panel : OpenPanels())
            haveAboveClosed.Add(panel->panelId);
    };
    EventManager::Listen("Mission_Claim", {this, onPaidAbove});
}

void UIPanelService::InitFinal()
{
    // The exact opposite of the test in InitEssentials, so no panel is initialised twice or left
    // out.
    for (const Ref<UIPanel>& panel : loadedPanels)
        if (!StartsEarly(*panel))
            panel->Init();
    // Gives the history a first state, so that a state pushed later has one below it to return to.
    if (settings->PushInitialState)
        PushNavigationState();
}

bool UIPanelService::StartsEarly(const UIPanel& panel) const
{
    return panel.initialiseImmediately || panel.panelId == settings->StartupPanel;
}

void UIPanelService::LoadPanel(PanelID id, const SceneObject& source)
{
    const auto start = std::chrono::steady_clock::now();
    // The panel goes under the first child of the canvas, the same child that MakeCanvas gives to
    // the safe area.
    SceneObject& offset = *CanvasFor(source.Need<UIPanel>()).Children()[0];
    UIPanel& panel = Instantiate(source, &offset, false).Need<UIPanel>();
    panel.panelId = id;
    loadedPanels.push_back(&panel);
    if (settings->LogInstantiationTimes)
    {
        auto took = std::chrono::steady_clock::now() - start;
        Log::Info(Format("UIPanelService@ Finished instantiating panel {0}, took {1}ms", id,
                         std::chrono::duration_cast<std::chrono::milliseconds>(took).count()));
    }
}

SceneObject& UIPanelService::CanvasFor(const UIPanel& source)
{
    const Ref<UICanvasSettings>& layer = source.customCanvas ? source.customCanvas : settings->DefaultCanvas;
    // The lookup adds a null entry for a layer seen for the first time, and the canvas made below
    // fills it.
    SceneObject* shared = source.useOwnCanvas ? nullptr : canvases[layer.Get()];
    if (shared)
        return *shared;

    SceneObject& made = MakeCanvas(*layer);
    if (!source.useOwnCanvas)
        return *(canvases[layer.Get()] = &made);
    // An own canvas is never put in the map, so no other panel can land on it.
    made.name += " - " + source.GetObject().name;
    made.Need<Canvas>().order = source.sortingOrder;
    return made;
}

SceneObject& UIPanelService::MakeCanvas(const UICanvasSettings& layer)
{
    SceneObject& made = layer.CreateCanvas(*panelContainer, uiCamera, *settings);
    if (safeArea && layer.AffectedBySafeArea())
        safeArea->AddCanvas(made.Need<Canvas>(), made.Children()[0]->Need<Rect>());
    return made;
}

// Finding

UIPanel* UIPanelService::FindPanel(PanelID id) const
{
    auto found = std::ranges::find_if(loadedPanels, [id](const auto& panel) { return panel->panelId == id; });
    return found == loadedPanels.end() ? nullptr : found->Get();
}

UIPanel& UIPanelService::GetPanel(PanelID id) const
{
    if (UIPanel* panel = FindPanel(id))
        return *panel;
    throw InvalidOperationError(Format("No panel found with id: {0}", id));
}

std::vector<UIPanel*> UIPanelService::GetPanels(const std::vector<PanelTag>& anyOfThese) const
{
    std::vector<UIPanel*> tagged = GetPanels<UIPanel>();
    // Erasing keeps the order of the ids.
    std::erase_if(tagged, [&](const UIPanel* panel) { return !panel->HasTag(anyOfThese); });
    return tagged;
}

UIPanel_Popup& UIPanelService::GetPopup(PanelID id) const
{
    // The pointer cast gives null for another class, which allows an error that names the panel.
    if (auto popup = dynamic_cast<UIPanel_Popup*>(&GetPanel(id)))
        return *popup;
    throw InvalidOperationError(Format("Panel {0} is not of type {1}", id, "UIPanel_Popup"));
}

bool UIPanelService::PanelsAnimating() const
{
    return std::ranges::any_of(loadedPanels, [](const auto& panel) { return panel->IsAnimating(); });
}

// Showing and hiding

UIPanel& UIPanelService::Show(PanelID id, bool pushNavigationState)
{
    UIPanel& panel = GetPanel(id);
    panel.GetObject().SetSiblingIndex(INT_MAX); // over those of its layer that are open already
    panel.Show();
    if (panel.IsOpen()) // it may have closed at once
        activePanels.Add(id);
    // Pushed after the id was added, so that the state includes this panel.
    if (pushNavigationState)
        PushNavigationState();
    return panel;
}

UIPanel& UIPanelService::ShowOnly(PanelID id, bool pushNavigationState)
{
    HideOthers([id](const UIPanel& panel) { return panel.panelId == id; });
    return Show(id, pushNavigationState);
}

void UIPanelService::HideOthers(const std::function<bool(const UIPanel&)>& isKept)
{
    // Walks over a copy, as Hide removes ids from activePanels.
    for (PanelID id : PanelSet(activePanels))
        if (const UIPanel& panel = GetPanel(id); !panel.ignoreAutoHide && !isKept(panel))
            Hide(id);
}

void UIPanelService::Hide(PanelID id, const std::string& closeResult)
{
    if (IsDestroyed())
        return;
    UIPanel& panel = GetPanel(id);
    // Must come before the panel hides, while it still counts as open and has its place among the
    // others.
    NoteAboveClosed(panel);
    // Removed first, so that code run by the closing no longer finds it among the active ones.
    activePanels.Remove(id);
    panel.Hide(closeResult);
}

// Those below it hear of it at the end of the frame, when all that it was closed for has happened.
void UIPanelService::NoteAboveClosed(const UIPanel& closing)
{
    // A panel that isn't open, or that isn't a screen to the Doorman, uncovers nothing.
    if (!closing.IsOpen() || !Doorman::IsScreen(closing.panelId))
        return;
    bool isBelow = false;
    for (const UIPanel* panel : OpenPanels())
    {
        if (isBelow)
            haveAboveClosed.Add(panel->panelId);
        // Set after the check above, so the closing panel isn't noted itself. With A over B over
        // C, closing B notes C alone.
        isBelow |= panel == &closing;
    }
}

void UIPanelService::TellAboveClosed()
{
    // It has closed by itself, and he may be about to tap there.
    if (haveAboveClosed.size() > 0 && Input::IsUntouchedFor(1))
        for (UIPanel* panel : OpenPanels())
            panel->ComeByItself(0.45);
    // The set is emptied first: a hook that closes another panel notes it for the next update,
    // without changing the set being walked. Some may have closed since they were noted, hence the
    // test.
    for (PanelID id : std::exchange(haveAboveClosed, {}))
        if (UIPanel& panel = GetPanel(id); panel.IsOpen())
            panel.CallHook("OnAboveClosed", &UIPanel::OnAboveClosed);
}

std::vector<UIPanel*> UIPanelService::OpenPanels() const
{
    std::vector<UIPanel*> open;
    const std::vector<Canvas*> layers = Canvas::All();
    // Canvases and the panels in them are both walked backwards, since the last one lies on top.
    for (Canvas* layer : layers | std::views::reverse)
        for (UIPanel* panel : layer->GetObject().FindAll<UIPanel>(false) | std::views::reverse)
            if (panel->IsOpen())
                open.push_back(panel);
    return open;
}

// Where the player goes back, the uppermost panel decides what that means.
UIPanel* UIPanelService::PanelToLeave() const
{
    const std::vector<UIPanel*> open = OpenPanels();
    // Finds the first open panel whose ignoreNavBack is false, which is the uppermost that takes
    // part in going back.
    const auto found = std::ranges::find(open, false, &UIPanel::ignoreNavBack);
    return found == open.end() ? nullptr : *found;
}

void UIPanelService::GoBack()
{
    static constexpr double doublePress = 0.4; // seconds
    // Stores this press and compares it with the one before: after a press at 10.0, one at 10.3 is
    // hurried and one at 10.5 is not. The initial -1 keeps the first press from counting as
    // hurried.
    const bool isHurried = Time::Unscaled() < std::exchange(wentBackAt, Time::Unscaled()) + doublePress;
    // The second press of a hurried one is for the panel that is just closing.
    if (std::ranges::any_of(loadedPanels, [](const Ref<UIPanel>& panel)
                            { return panel->state == PanelState::TurningOff && !panel->ignoreNavBack; }))
        return;
    if (UIPanel* panel = PanelToLeave())
        return panel->OnNavBack();
    // With nothing left to close, a hurried press is dropped, so a double press that closed the
    // last panel doesn't also fire the event.
    if (!isHurried)
        EventManager::FireGuarded(NavBackEvent{}, this);
}

void UIPanelService::GoBackFromAll()
{
    while (UIPanel* panel = PanelToLeave())
    {
        panel->OnNavBack();
        // A panel that stays open would be found again and again, so the loop ends here.
        if (panel->IsOpen())
            return;
    }
}

// Popups

void UIPanelService::ShowPopup(PanelID id, bool clearQueue)
{
    if (clearQueue)
    {
        popupQueue.clear();
        // The asking panel keeps its last request, which ShowPopupAsync queued just before this
        // call; the others lose all of theirs. The copy keeps the loop valid whatever the
        // cancelled callers do.
        for (const Ref<UIPanel>& panel : std::vector(loadedPanels))
            panel->ClearPopupQueue(panel->panelId != id);
    }
    popupQueue.push_back(id);
    // With clearQueue the popup doesn't wait, even if another is open.
    if (clearQueue || !IsPopupOpen())
        ShowNextPopup();
}

void UIPanelService::RemovePanelFromPopupQueue(PanelID id)
{
    // Does nothing for a panel that isn't queued. Its visible popup is left alone in either case.
    if (std::erase(popupQueue, id))
        GetPanel(id).ClearPopupQueue(true);
}

// Each scene brings another main camera.
void UIPanelService::FollowMainCamera()
{
    Camera* main = Camera::Main();
    // Without a camera of their own, the panels are seen through the main one, and all canvases
    // must switch when it changes.
    if (!settings->SpawnUICamera && uiCamera.Raw() != main)
    {
        uiCamera = main;
        for (Canvas* canvas : panelContainer->FindAll<Canvas>())
            canvas->camera = uiCamera;
    }
    if (!settings->SpawnUICamera || !settings->LockUICameraToMainCameraPos || !main || !uiCamera)
        return;
    // The panels' own camera copies place and lens, so that both show the world alike.
    uiCamera->GetObject().SetPosition(main->GetObject().Position());
    uiCamera->GetObject().SetRotation(main->GetObject().Rotation());
    uiCamera->fieldOfView = main->fieldOfView;
    uiCamera->size = main->size;
}

// Whoever waits for his turn gets it here, whatever became of those before him.
void UIPanelService::OnLateUpdate()
{
    FollowMainCamera();
    TellAboveClosed();
    // Closing a popup doesn't start the next one; this check does, one popup per update.
    if (!popupQueue.empty() && !IsPopupOpen())
        ShowNextPopup();
}

bool UIPanelService::IsPopupOpen() const
{
    // Reads the front of popupQueue, so callers must make sure that it isn't empty.
    auto isOpen = [this](const Ref<UIPanel>& panel)
    {
        bool isNext = panel->panelId == popupQueue.front(); // it closes before it opens with another text
        // A popup that is closing holds up the queue only if the same panel is next. Another panel
        // may open meanwhile.
        return (panel->visiblePopupSettings.IsWaiting() && panel->IsOpen()) || (isNext && !panel->IsPanelClosed());
    };
    return std::ranges::any_of(loadedPanels, isOpen);
}

void UIPanelService::ShowNextPopup()
{
    UIPanel& panel = GetPanel(popupQueue.front());
    // Taken out first, so that the queue no longer holds it if showing it leads back here.
    popupQueue.pop_front();
    RunGuarded("a popup", [&] { Show(panel.panelId); });
    // Guarded apart from Show, and after it, so that the request finds its panel already shown.
    RunGuarded("a popup", [&] { panel.ApplyQueuedPopupSettings(); });
    if (!panel.IsOpen() && panel.visiblePopupSettings.IsWaiting())
        panel.visiblePopupSettings.PopupCompletionSource->TryCancel(); // it is locked, or can't be shown yet
}
