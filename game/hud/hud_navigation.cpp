/*
 * Runs the bar of tabs and carries out what is pressed on it. A press goes from the tab to
 * Navigate, which tells which city opens a locked tab or passes on to the method for its target.
 * Panels are shown through Open, while city and mansion are asked for by events.
 * ShowNavButtonAsSelected moves the light from the tab in lastNavButton to the new one. The events
 * for changed panels and store pages end there too, so the light also follows moves that didn't
 * begin at a tab.
 */
#include "game/hud/hud_navigation.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_service.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/hud/pnl_hud.h"
#include "game/mansion/mansion_service.h"
#include "game/records/audio_cues.h"
#include "game/records/capo_events.h"
#include "game/records/global_state.h"
#include "game/state/openings.h"
#include "game/state/save_game_service.h"
#include "game/store/store_pages.h"
#include "game/ui/lessons.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

using enum NavigationTarget;

// A tab

DESCRIBE(UI_NavButton)
{
    c.Extends<Component>();
    FIELDS(NavTarget, idleCanvasGroup, selectedContent, lockedContent);
    c.Operation("UI_BtnClicked", &UI_NavButton::UI_BtnClicked);
}

void UI_NavButton::UI_BtnClicked()
{
    if (Selected)
        return;
    // There is no return here: a locked tab still reports to the bar, since Navigate is what tells
    // the player which city opens it.
    if (locked)
        Pointer::Refuse(*lockedContent);
    GetObject().FindInParents<HUD_Navigation>()->Navigate(*this);
}

void UI_NavButton::Select(bool selected)
{
    Selected = selected;
    ShowState();
}

void UI_NavButton::SetLocked(bool isLocked)
{
    locked = isLocked;
    ShowState();
}

void UI_NavButton::ShowState()
{
    // Being selected outweighs being locked: the idle look vanishes even if the lock is set.
    // Otherwise a locked tab is seen at half strength.
    idleCanvasGroup->alpha = Selected ? 0.0f : locked ? 0.5f : 1.0f;
    selectedContent->SetActive(Selected);
    lockedContent->SetActive(locked);
}

// The bar

DESCRIBE(HUD_Navigation)
{
    c.Extends<HUD_Element>();
    FIELDS(navigationButtons, mapButton, cityPlate, hospitalButtonObj, hospitalNotifierNumTxt);
    c.Operation("UI_NavigateToHospital", &HUD_Navigation::UI_NavigateToHospital);
    c.Operation("UI_NavigateToMap", &HUD_Navigation::UI_NavigateToMap);
    c.Operation("UI_NavigateToMissions", &HUD_Navigation::UI_NavigateToMissions);
}

void HUD_Navigation::Init()
{
    EventManager::Listen<DunmarrowUIPanelService::OnPanelsModified>({this, &HUD_Navigation::OnPanelsModified});
    EventManager::Listen<Au_SpawnUnhiredCapo>({this, [this] { hasNewCapoCome = true; }});
    EventManager::Listen<StorePageShownEvent>({this, &HUD_Navigation::OnStorePageShown});
    ShowNavButtonAsSelected(City);
    ListenToLessons();
}

static NavigationTarget CurrentPlace()
{
    return MansionService::SceneActive() ? Mansion : City;
}

// Only the other one of city and mansion can be gone to.
void HUD_Navigation::Show()
{
    // Both tabs must be in navigationButtons, as the result of FindButton is used unasked.
    for (NavigationTarget place : {City, Mansion})
        FindButton(place)->GetObject().SetActive(place != CurrentPlace());
    // The light follows the scene only if it was on one of these two. On a tab of the store or the
    // inventory it stays.
    if (lastNavButton && (lastNavButton->Target() == City || lastNavButton->Target() == Mansion))
        ShowNavButtonAsSelected(CurrentPlace());
    SetHUDLocked(!SaveGameService::SaveData().hudEnabled);
}

void HUD_Navigation::SetHUDLocked(bool locked)
{
    const bool isMansionOpen = SaveGameService::SaveData().hudEnabled && Openings::IsOpen(Feature::Mansion);
    // The bypass frees the tabs only. The map button and the city plate below go by the plain
    // value of locked.
    const bool areOthersLocked = locked && !TutorialState::BypassFTUE;
    // The mansion's tab doesn't heed the argument: it goes by the save and by its own opening, so
    // SetHUDLocked(false) alone doesn't unlock it.
    for (const Ref<UI_NavButton>& button : navigationButtons)
        button->SetLocked(button->Target() == Mansion ? !isMansionOpen : areOthersLocked);
    mapButton->SetActive(!locked && CurrentPlace() == City);
    cityPlate->SetEnabled(!locked && CurrentPlace() == City);
}

// Only while the bar is seen: neither in the middle of a fight nor over another screen.
void HUD_Navigation::OnUpdate()
{
    RefreshHospitalButton();
    TellOfNewCapo();
}

void HUD_Navigation::TellOfNewCapo()
{
    // The flag is cleared before the list is looked at. If nobody is left to hire by then, the
    // message is dropped and not kept for later.
    if (std::exchange(hasNewCapoCome, false) && !CapoService::UnhiredCapos().empty())
        EventManager::FireGuarded(TextNotificationData{.locId = "Navigation_NewCapo_09MoNXQ", .Duration = 5}, this);
}

void HUD_Navigation::RefreshHospitalButton()
{
    auto isInHospital = [](const auto& capo) { return capo->Job == Capo::JobType::Hospitalised; };
    const auto patients = std::ranges::count_if(CapoService::HiredCapos(), isInHospital);
    hospitalButtonObj->SetActive(patients > 0);
    hospitalNotifierNumTxt->SetText(ToText(patients));
}

// The chosen tab

UI_NavButton* HUD_Navigation::FindButton(NavigationTarget target) const
{
    auto* found = UvUtils::Find(navigationButtons, [&](const auto& button) { return button->Target() == target; });
    return found ? found->Get() : nullptr;
}

void HUD_Navigation::ShowNavButtonAsSelected(NavigationTarget target)
{
    UI_NavButton* button = FindButton(target);
    // A target without a tab leaves the light where it is. One that is lit already must stop here
    // too, or it would be put out and lit again.
    if (!button || button->IsSelected())
        return;
    if (lastNavButton)
        lastNavButton->Select(false);
    button->Select(true);
    lastNavButton = button;
}

// City and mansion are scenes and have no panel, so they give an empty id, which OnPanelsModified
// takes as nothing to close.
static PanelID ScreenOf(NavigationTarget target)
{
    switch (target)
    {
    case Store:
    case Bundles:
        return UIPanelIds::Store;
    case Inventory:
        return UIPanelIds::Inventory;
    default:
        return {};
    }
}

// Who closes a screen is back where he came from: the store may lie over another one.
void HUD_Navigation::OnPanelsModified()
{
    const PanelID screen = lastNavButton ? ScreenOf(lastNavButton->Target()) : PanelID();
    // If the store was opened over the inventory and is closed, the inventory is still active and
    // its tab lights up. With neither of them left, it is the tab of the city or the mansion.
    if (!screen.IsNone() && !Service::Get<DunmarrowUIPanelService>().GetPanel(screen).IsOpen())
        ShowNavButtonAsSelected(
            Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Inventory) ? Inventory : CurrentPlace());
}

// He also gets there past the tabs.
void HUD_Navigation::OnStorePageShown(const StorePageShownEvent& shown)
{
    ShowNavButtonAsSelected(shown.page == StorePages::IAP ? Bundles : Store);
}

// Lessons ask for what somebody can do. Here they hear which tab leads to it.

static bool IsTinoFree() // at work he is found in the city
{
    return UvUtils::Exists(CapoService::HiredCapos(), [](const auto& capo)
                           { return CapoService::IsTino(*capo) && capo->Job == Capo::JobType::None; });
}

void HUD_Navigation::ListenToLessons()
{
    auto lead = [this](const char* question, NavigationTarget target, bool (*isThere)())
    {
        // Copies target and isThere, because the arguments of lead are gone by the time a question
        // comes.
        auto onQuestion = [=, this]
        {
            // Asked when the question comes and not when the listener is set up, so the answer
            // fits what the player has at that moment.
            if (isThere())
                PointAt(target);
        };
        EventManager::Listen(question, {this, onQuestion});
    };
    lead("ftue_worker", Inventory, &IsTinoFree);
    lead("ftue_waiting_case", Store, [] { return !CaseReveal::Waiting().empty(); });
    lead("ftue_free_pack", Store, [] { return BriefcaseService::NewestFreePack() != EBriefcaseTypes::None; });
}

void HUD_Navigation::PointAt(NavigationTarget target) const
{
    // Each target handed to lead needs a tab on the bar, as a missing one isn't caught here.
    const UI_NavButton& button = *FindButton(target);
    if (GetObject().IsActiveInTree() && !button.IsLocked() &&
        !Service::Get<DunmarrowUIPanelService>().PanelIsActive(ScreenOf(target)))
        ILessons::Answer(&button.GetObject());
}

// Going there

int HUD_Navigation::CityThatOpens(NavigationTarget target) const
{
    return Openings::CityOf(target == Mansion ? Feature::Mansion : Feature::Tabs);
}

void HUD_Navigation::Navigate(UI_NavButton& button)
{
    const NavigationTarget target = button.Target();
    // The city's tab works even while locked, so there is a way back from the mansion at any time.
    // For the others the message names the city: the mansion has one of its own, the rest share
    // that of the tabs.
    if (button.IsLocked() && target != City)
        return EventManager::FireGuarded(
            TextNotificationData{"Navigation_Locked_HZZ1Gt", ToText(CityThatOpens(target))}, this);
    switch (target)
    {
    case Store:
    case Bundles:
        return UI_NavigateToStore(target);
    case City:
        return UI_NavigateToCity();
    case Mansion:
        return UI_NavigateToMansion();
    case Inventory:
        return UI_NavigateToInventory();
    }
}

static bool IsUppermost(const DunmarrowUIPanelService& panels, PanelID screen)
{
    // The first DunmarrowUIPanel in the list decides, whether it is the one asked for or not.
    // Panels of other kinds are passed over, and if there are no others the answer is false.
    for (const UIPanel* panel : panels.OpenPanels())
        if (dynamic_cast<const DunmarrowUIPanel*>(panel))
            return panel->PanelId() == screen;
    return false;
}

bool HUD_Navigation::Open(PanelID screen, bool pushNavigationState)
{
    if (IsUppermost(Service::Get<DunmarrowUIPanelService>(), screen))
        return false;
    // The city's focus is cleared only while its scene is there; the mansion's is cleared either
    // way.
    if (CityOverviewService::CityScene())
        Service::Get<CityOverviewService>().ClearCameraFocus();
    Service::Get<MansionService>().ClearCameraFocus();
    Service::Get<DunmarrowUIPanelService>().CloseNonPanelSetPanels();
    Service::Get<DunmarrowUIPanelService>().Show(screen, pushNavigationState);
    return true;
}

void HUD_Navigation::UI_NavigateToStore(NavigationTarget page)
{
    // Going from one store page to the other leaves the panel open and only turns the page. No tab
    // is lit here: OnStorePageShown does that when the page is reported, so it also works for
    // pages turned inside the store.
    if (!Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Store))
        Open(UIPanelIds::Store);
    IStorePages::Active->OpenAt(page == Bundles ? StorePages::IAP : StorePages::Gold);
}

// The developers' panel is no screen of the game.
static void CloseScreens()
{
    Service::Get<DunmarrowUIPanelService>().HideAllExcept(
        {UIPanelIds::Vignette, UIPanelIds::CityOverview_DebugSettings});
}

void HUD_Navigation::UI_NavigateToCity()
{
    // With the city's scene there, it is enough to close what lies over it. Coming from elsewhere,
    // all screens go but the two that CloseScreens spares.
    if (CityOverviewService::CityScene())
        Service::Get<DunmarrowUIPanelService>().CloseNonPanelSetPanels(true);
    else
        CloseScreens();
    ShowNavButtonAsSelected(City);
    EventManager::FireGuarded(LoadCityEvent{}, this);
    EventManager::FireGuarded(Au_NavigateToCity{}, this);
}

void HUD_Navigation::UI_NavigateToMansion()
{
    CloseScreens();
    ShowNavButtonAsSelected(Mansion);
    EventManager::FireGuarded(LoadMansionEvent{}, this);
    EventManager::FireGuarded(Au_NavigateToMansion{}, this);
}

void HUD_Navigation::UI_NavigateToInventory()
{
    ShowNavButtonAsSelected(Inventory);
    // The tab is lit in any case, but the sound event is fired only if the panel wasn't uppermost
    // already.
    if (Open(UIPanelIds::Inventory))
        EventManager::FireGuarded(Au_FamilyPanelOpen{}, this);
}

void HUD_Navigation::UI_NavigateToHospital()
{
    Open(UIPanelIds::CapoHospital);
}

void HUD_Navigation::UI_NavigateToMap()
{
    Open(UIPanelIds::CityOverview_CitySelect);
}

void HUD_Navigation::UI_NavigateToMissions()
{
    Open(UIPanelIds::Missions, false);
}
