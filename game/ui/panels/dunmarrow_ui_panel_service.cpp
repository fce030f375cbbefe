/*
 * Extends the panel service with the HUD, the loading screen, shared popups and a way back from an
 * excursion into panels. Show and Hide raise a flag that OnLateUpdate turns into one event per
 * frame. The first Show of an excursion also remembers what was open, and CloseNonPanelSetPanels
 * returns to that. RefreshHUD derives the HUD from the open screens, the place and the covers, and
 * is held back by hidesMore while many panels close at once.
 */
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/scene/templates.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/framework/states/load_scene_state.h"
#include "game/records/city_data.h"
#include "game/records/global_state.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/panels/hud.h"
#include "game/ui/panels/ui_canvas_settings.h"
#include "game/ui/screens/message_popups.h"
#include "game/ui/screens/pnl_loading.h"
#include "game/ui/texts/loc_struct.h"

DESCRIBE(DunmarrowUIPanelService)
{
    c.Extends<UIPanelService>();
    FIELDS(purchaseButtonText);
}

void DunmarrowUIPanelService::InitEssentials()
{
    if (!safeArea)
        Log::Error(Format("Safe area not assigned to {0}", GetObject().name));
    UIPanelService::InitEssentials();
    // Flyouts use the first child of this canvas as their root, so the template needs at least
    // one.
    flyoutRoot = MakeCanvas(Templates::Get("canvases/Flyouts")->Need<UICanvasSettings>()).Children()[0].Get();

    LoadSceneState::showLoadingScreen = {this, &DunmarrowUIPanelService::ShowSceneLoading};
    LoadSceneState::hideLoadingScreen = {this, &DunmarrowUIPanelService::HideSceneLoading};
}

UIPanel& DunmarrowUIPanelService::Show(PanelID id, bool pushNavigationState)
{
    if (PanelIsActive(id))
        return GetPanel(id);
    // Taken before the panel opens, so the set doesn't contain it. With only the HUD open, showing
    // one panel and then another leaves the set at the HUD alone.
    if (!panelSet)
        panelSet = ActivePanels();
    panelsModifiedActionQueued = true;
    return UIPanelService::Show(id, pushNavigationState);
}

UIPanel& DunmarrowUIPanelService::ShowExplicit(PanelID id)
{
    // Calls the base class directly, past the override above: no set is remembered here and no
    // OnPanelsModified is queued.
    return PanelIsActive(id) ? GetPanel(id) : UIPanelService::Show(id);
}

void DunmarrowUIPanelService::Hide(PanelID id, const std::string& closeResult)
{
    panelsModifiedActionQueued = true;
    UIPanelService::Hide(id, closeResult);
}

void DunmarrowUIPanelService::HideAllExcept(const PanelSet& except)
{
    // The former value is kept for nested calls: an inner one leaves the flag raised until the
    // outermost has finished.
    const bool hidMoreBefore = std::exchange(hidesMore, true);
    UIPanelService::HideAllExcept(except);
    // Has to come before the refreshes below, as both return at once while the flag is up.
    hidesMore = hidMoreBefore;
    // Without this condition RefreshHUD could open the HUD again right after it was hidden.
    if (except.Contains(UIPanelIds::HUD))
        RefreshHUD();
    DunmarrowUIPanel::RefreshCameraInputs();
}

void DunmarrowUIPanelService::OnLateUpdate()
{
    UIPanelService::OnLateUpdate();
    // Lowered before firing, so a listener that shows or hides a panel causes another event in a
    // later late update instead of losing it.
    if (std::exchange(panelsModifiedActionQueued, false))
        EventManager::FireGuarded(OnPanelsModified{ActivePanels()}, this);
}

void DunmarrowUIPanelService::CloseNonPanelSetPanels(bool bypassFTUE)
{
    // Returns before the set is touched, so the same excursion can still be closed once the screen
    // is no longer dark.
    if (!bypassFTUE && GameFrameworkBootstrapper::FrameworkInitialised() && TutorialState::IsScreenDark)
        return;
    if (!panelSet)
        return;
    // Emptied here, so a later Show can begin a new excursion. A loading screen that was open back
    // then is not kept.
    PanelSet before = *std::exchange(panelSet, {});
    before.Remove(UIPanelIds::Loading);
    // These stay if they are open now, even if they came during the excursion. The loop below
    // keeps them from being opened anew.
    for (PanelID inAnyCase :
         {UIPanelIds::Vignette, UIPanelIds::Darkenator, UIPanelIds::Narrative, UIPanelIds::CityOverview_DebugSettings})
        before.Add(inAnyCase);
    PanelSet kept; // what has closed meanwhile stays closed
    for (PanelID id : ActivePanels())
        if (before.Contains(id))
            kept.Add(id);
    // The HUD is kept whether it was open or not. If HUD and Ledger were open before, and HUD,
    // Info and Vignette are now, Vignette and HUD remain.
    kept.Add(UIPanelIds::HUD);
    ShowPanelSetOnly(kept);
}

// Loading

void DunmarrowUIPanelService::ShowLoadingScreen(ScreenType theme)
{
    // If the panel is of another class it is still shown, but its theme isn't switched.
    if (auto screen = dynamic_cast<PNL_Loading*>(&Show(UIPanelIds::Loading)))
        screen->SwitchScreen(theme);
}

// Until the first city is there, the splash covers everything.
void DunmarrowUIPanelService::ShowSceneLoading(ScreenType theme)
{
    if (!CitySceneState::HasLoadedCityAtLeastOnce)
        return;
    ShowLoadingScreen(theme);
}

void DunmarrowUIPanelService::HideSceneLoading()
{
    Hide(UIPanelIds::Splash);
    Hide(UIPanelIds::Loading);
}

// HUD

static std::vector<HUDCurrencyState> CountersOf(HUDElements place)
{
    // In the mansion its own currency takes the place of the soft one; the other two counters are
    // the same everywhere.
    if ((place & HUDElements::Mansion) == HUDElements::NONE)
        return DunmarrowUIPanel::AllCounters();
    return {{CurrencyTypes::Mansion, true}, {CurrencyTypes::Capo, true}, {CurrencyTypes::Hard, true}};
}

void DunmarrowUIPanelService::ShowHUD(HUDElements ofPlace)
{
    hudOfPlace = ofPlace;
    RefreshHUD();
}

void DunmarrowUIPanelService::CoverHUD(bool covered)
{
    // A count, as several may cover it at once: after two covers and one uncovering it is 1, and
    // the HUD stays hidden. Each true therefore needs exactly one false.
    coversOfHUD += covered ? 1 : -1;
    // Whoever covers it may come before the HUD exists; the count is then used at the next
    // refresh.
    if (FindPanel(UIPanelIds::HUD))
        RefreshHUD();
}

void DunmarrowUIPanelService::RefreshHUD()
{
    if (hidesMore)
        return;
    // The place is only the fallback. The loop replaces it with the wishes of the first open
    // screen that isn't IGNORE: a popup with IGNORE above a screen with Currency leaves Currency
    // showing.
    HUDElements shown = hudOfPlace;
    std::vector<HUDCurrencyState> counters = CountersOf(hudOfPlace);
    for (UIPanel* panel : OpenPanels())
    {
        auto* screen = dynamic_cast<DunmarrowUIPanel*>(panel);
        if (!screen || screen->hudElementsToShow == HUDElements::IGNORE)
            continue;
        shown = screen->hudElementsToShow;
        counters = screen->HUDCurrencyToShow;
        break;
    }
    // Checked after the loop, so that a cover outweighs any screen.
    if (coversOfHUD > 0)
        shown = HUDElements::NONE;
    // A closed HUD isn't opened just to show nothing. One that is open goes on, so that its
    // elements are switched off.
    if (shown == HUDElements::NONE && !PanelIsActive(UIPanelIds::HUD))
        return;
    auto* hud = dynamic_cast<IHud*>(&Show(UIPanelIds::HUD));
    if (!hud)
        return;
    hud->SetHeaderObjectEnabled(shown);
    if ((shown & HUDElements::Currency) != HUDElements::NONE)
        hud->ShowCurrency(counters);
}

bool DunmarrowUIPanelService::IsHUDActive(HUDElements all) const
{
    return PanelIsActive(UIPanelIds::HUD) && GetPanel<IHud>(UIPanelIds::HUD).IsHUDElementVisible(all);
}

// Popups

template <class T>
T* DunmarrowUIPanelService::FindClosed(PanelID popup) const
{
    return PanelIsActive(popup) ? nullptr : dynamic_cast<T*>(&GetPanel(popup));
}

PNL_Confirmation* DunmarrowUIPanelService::ShowConfirmation(LocStruct header, LocStruct body,
                                                            Callback<void(bool)> callback, bool clearQueue)
{
    auto popup = FindClosed<PNL_Confirmation>(UIPanelIds::YesNo);
    if (!popup)
        return nullptr;
    // Another question may be asked before this one, and has an answer of its own.
    popup->OnPopupShown([popup, callback](UIPanel&) { popup->callback = callback; });
    // Comes after OnPopupShown, so that the callback is in place by the time this question
    // appears.
    popup->ShowPopup(std::move(header), std::move(body), {}, clearQueue);
    return popup;
}

UIPanel_Popup* DunmarrowUIPanelService::ShowInfoPopup(LocStruct title, LocStruct body,
                                                      Callback<void(const std::string&)> onClosed, bool clearQueue)
{
    auto popup = FindClosed<UIPanel_Popup>(UIPanelIds::Info);
    if (popup)
        popup->ShowPopup(std::move(title), std::move(body), std::move(onClosed), clearQueue);
    return popup;
}

PNL_PopupDefault* DunmarrowUIPanelService::ShowDefaultPopup(const LocStruct& header, const LocStruct& body,
                                                            const LocStruct& button, Callback<void()> onAccepted)
{
    return ShowAcceptPopup(UIPanelIds::Default, header, body, button, std::move(onAccepted));
}

PNL_PopupDefault* DunmarrowUIPanelService::ShowPurchasePopup_HardCurrency(const LocStruct& header,
                                                                          const LocStruct& body, double cost,
                                                                          Callback<void()> onAccepted)
{
    // The price is shortened for the button text only; charging it is up to onAccepted.
    LocStruct button(purchaseButtonText, {UvUtils::AbbreviatedString(cost)});
    return ShowAcceptPopup(UIPanelIds::Purchase, header, body, button, std::move(onAccepted));
}

PNL_PopupDefault* DunmarrowUIPanelService::ShowAcceptPopup(PanelID id, const LocStruct& header, const LocStruct& body,
                                                           const LocStruct& button, Callback<void()> onAccepted)
{
    // Has to be asked before Show: afterwards the popup is active, and FindClosed would return
    // none.
    auto popup = FindClosed<PNL_PopupDefault>(id);
    if (!popup)
        return nullptr;
    Show(id);
    popup->Refresh(header, body, button, std::move(onAccepted));
    return popup;
}
