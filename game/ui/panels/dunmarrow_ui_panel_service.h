#pragma once

#include "game/ui/panels/hud.h"
#include "game/ui/panels/ui_panel_ids.h"
#include "game/ui/panels/ui_panel_service.h"

enum class ScreenType : std::int32_t;

class PNL_CapoSelect;
class PNL_Confirmation;
class PNL_PopupDefault;
class PNL_VehicleSelect;

// The panels of the game, with the HUD over them and the popups that everybody uses.
class DunmarrowUIPanelService : public UIPanelService
{
public:
    static void Describe(Class<DunmarrowUIPanelService>& c);

    // Fired once after a frame in which panels were shown or hidden.
    struct OnPanelsModified
    {
        const PanelSet& ActivePanels;
    };

    using UIPanelService::Hide;
    using UIPanelService::Show;
    UIPanel& Show(PanelID id, bool pushNavigationState = false) override; // one that is open stays as it is
    void Hide(PanelID id, const std::string& closeResult = UIPanel::PopupResult_Cancel) override;
    void HideAllExcept(const PanelSet& except) override;
    UIPanel& ShowExplicit(PanelID id); // what lies over everything and counts as no step of the player's

    // Back to what was open before the player went off into panels. A tutorial keeps its own open, unless bypassed.
    void CloseNonPanelSetPanels(bool bypassFTUE = false);

    void ShowLoadingScreen(ScreenType theme);

    // The HUD shows what the uppermost open screen wants that wants anything, and where there is none what belongs to
    // the place: the city, the fight.
    void ShowHUD(HUDElements ofPlace);
    void HideHUD() { ShowHUD(HUDElements::NONE); }
    void RefreshHUD(); // another screen is open
    // It is out of sight, whoever wants what of it meanwhile, until everybody who covers it has uncovered it again.
    void CoverHUD(bool covered);
    bool IsHUDActive(HUDElements all) const;
    bool HidesMorePanels() const { return hidesMore; } // in this moment

    // Popups. While one is open, another request for it is dropped, and none is returned. The first two wait for their
    // turn among all popups.
    PNL_Confirmation* ShowConfirmation(LocStruct header, LocStruct body, Callback<void(bool confirmed)> callback,
                                       bool clearQueue = false);
    UIPanel_Popup* ShowInfoPopup(LocStruct title, LocStruct body,
                                 Callback<void(const std::string& closeResult)> onClosed = {}, bool clearQueue = false);
    PNL_PopupDefault* ShowDefaultPopup(const LocStruct& header, const LocStruct& body = {},
                                       const LocStruct& button = {}, Callback<void()> onAccepted = {});
    PNL_PopupDefault* ShowPurchasePopup_HardCurrency(const LocStruct& header, const LocStruct& body, double cost,
                                                     Callback<void()> onAccepted = {});

    // The player chooses capos or a car for whoever asks: the callback, and how many it takes. None is returned when
    // the panel is of another class.
    template <class Panel = PNL_CapoSelect, class... Request>
    Panel* ShowCapoSelect(Request... request)
    {
        return ShowPicker<Panel>(UIPanelIds::CapoSelect, std::move(request)...);
    }
    template <class Panel = PNL_VehicleSelect, class... Request>
    Panel* ShowVehicleSelect(Request... request)
    {
        return ShowPicker<Panel>(UIPanelIds::VehicleSelect, std::move(request)...);
    }

    SceneObject& FlyoutRoot() const { return *flyoutRoot; } // what rewards fly across

    void InitEssentials() override;

protected:
    void OnLateUpdate() override;

private:
    template <class Panel, class... Request>
    Panel* ShowPicker(PanelID id, Request... request)
    {
        auto picker = dynamic_cast<Panel*>(&Show(id));
        if (picker)
            picker->SetOnConfirmedCallback(std::move(request)...);
        return picker;
    }
    template <class T>
    T* FindClosed(PanelID popup) const; // none while it is open, or of another class
    PNL_PopupDefault* ShowAcceptPopup(PanelID id, const LocStruct& header, const LocStruct& body,
                                      const LocStruct& button, Callback<void()> onAccepted);
    void ShowSceneLoading(ScreenType theme);
    void HideSceneLoading();

    LocID purchaseButtonText = "Popup_Purchase_Button"; // takes the price
    HUDElements hudOfPlace = HUDElements::NONE;
    int coversOfHUD = 0;
    std::optional<PanelSet> panelSet; // open before the first panel of this excursion
    SceneObject* flyoutRoot = nullptr;
    bool panelsModifiedActionQueued = false;
    bool hidesMore = false; // HUD and camera follow once all are hidden
};
