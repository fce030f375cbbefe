#pragma once

#include "engine/core/enum_names.h"
#include "game/ui/panels/hud.h"
#include "game/ui/panels/panel_id.h"

class Button;
class CanvasGroup;
class HUD_Navigation;
class Label;
struct StorePageShownEvent;

// Bundles are the store's second page.
ENUM(NavigationTarget, Store, Bundles, City, Mansion, Inventory);

// A tab of the bar.
class UI_NavButton : public Component
{
public:
    static void Describe(Class<UI_NavButton>& c);

    void UI_BtnClicked();
    void Select(bool selected);
    void SetLocked(bool locked);

    NavigationTarget Target() const { return NavTarget; }
    bool IsSelected() const { return Selected; }
    bool IsLocked() const { return locked; }

private:
    void ShowState();

    NavigationTarget NavTarget = NavigationTarget::Store;
    Ref<CanvasGroup> idleCanvasGroup;
    Ref<SceneObject> selectedContent;
    Ref<SceneObject> lockedContent;
    bool Selected = false;
    bool locked = false;
};

// Leads to the store, to the player's things, and from the city to the mansion and back. What is still locked tells
// which city opens it.
class HUD_Navigation : public HUD_Element
{
public:
    static void Describe(Class<HUD_Navigation>& c);

    void Navigate(UI_NavButton& button);
    void ShowNavButtonAsSelected(NavigationTarget target);
    // All but the mansion's tab, which has a city of its own. For whoever has no lessons none is locked.
    void SetHUDLocked(bool locked);

    void UI_NavigateToStore(NavigationTarget page = NavigationTarget::Store);
    void UI_NavigateToCity();
    void UI_NavigateToMansion();
    void UI_NavigateToInventory();
    void UI_NavigateToHospital();
    void UI_NavigateToMap();
    void UI_NavigateToMissions();
    bool Open(PanelID screen, bool pushNavigationState = true); // false when he looks at it already

    void Init() override;
    void Show() override;

protected:
    void OnUpdate() override;

private:
    void OnPanelsModified();
    void OnStorePageShown(const StorePageShownEvent& shown);
    void TellOfNewCapo();
    void RefreshHospitalButton();
    void ListenToLessons();
    void PointAt(NavigationTarget target) const; // unless he is there already
    UI_NavButton* FindButton(NavigationTarget target) const;
    int CityThatOpens(NavigationTarget target) const;

    std::vector<Ref<UI_NavButton>> navigationButtons;
    Ref<SceneObject> mapButton;
    Ref<Button> cityPlate; // leads to the list of cities
    Ref<SceneObject> hospitalButtonObj;
    Ref<Label> hospitalNotifierNumTxt;
    Ref<UI_NavButton> lastNavButton;
    bool hasNewCapoCome = false; // the player hasn't been told yet
};
