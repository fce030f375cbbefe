/*
 * Fills a panel with one card for each collected car and passes the chosen car to whoever opened
 * it. The cards are made when the panel is shown and destroyed when it is hidden. A tap ends in
 * Confirm, which calls the stored callback and hides the panel; a car that works elsewhere is
 * asked about first. The callback gets null when the business gives its car up. Assigning is left
 * to the callback, while upgrades are made right on the card.
 */
#include "game/city/panels/pnl_vehicle_select.h"

#include "engine/core/value_types.h"
#include "engine/scene/templates.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/garage_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/state/currency_service.h"
#include "game/state/price_label.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/ui_icon_element.h"

#include <algorithm>

// A car

DESCRIBE(UI_CarItem)
{
    using T = UI_CarItem;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(icon, vehicleNameLabel, levelLabel, attributeLabel, nextContent, nextAttributeLabel, placeLabel,
           assignedContent, upgradeButton, upgradePriceTxt);
    c.Operation("UI_VehicleOnClicked", &T::UI_VehicleOnClicked);
    c.Operation("UI_UpgradeClicked", &T::UI_UpgradeClicked);
}

void UI_CarItem::Init(PNL_VehicleSelect& newPanel, std::shared_ptr<CarData> car, int forBuilding)
{
    panel = &newPanel;
    currentCar = std::move(car);
    buildingGUID = forBuilding;
    Refresh();
}

// Draws what depends on level and workplace, so it runs after Init and after an upgrade. The price
// is left to OnUpdate.
void UI_CarItem::Refresh()
{
    const CarModel& model = Service::Get<GarageService>().FindModel(currentCar->Level);
    icon->SetIconDirectly(model.iconAddress);
    vehicleNameLabel->Set(model.nameLocId);
    levelLabel->Set({"Level_TD4pbY", {ToText(currentCar->Level)}});
    auto bonusAt = [](int level)
    { return UvUtils::ToBonusString(Service::Get<GarageService>().GetIncomeBoostPct(level)); };
    attributeLabel->SetText(bonusAt(currentCar->Level));
    // At the highest level this still asks for one more: with a maximum of 10, GetIncomeBoostPct
    // gets 11.
    nextAttributeLabel->SetText(bonusAt(currentCar->Level + 1));
    // A car without work has an empty optional, which equals no building number, not even the 0
    // that stands for no selection.
    assignedContent->SetActive(IsHere());
    if (currentCar->AssignedBuildingGUID)
        placeLabel->Set(
            Service::Get<CityOverviewService>().GetBuildingMetadata(*currentCar->AssignedBuildingGUID).NameLocId);
    else
        placeLabel->Set(LocID("Car_Move_Title"));
    const bool canGrow = currentCar->Level < Service::Get<GarageService>().MaxCarLevel();
    nextContent->SetActive(canGrow);
    upgradeButton->GetObject().SetActive(canGrow);
}

// The price follows his income.
void UI_CarItem::OnUpdate()
{
    // Show writes the price and its result switches the button, so both stay in step.
    if (currentCar)
        upgradeButton->SetInteractable(
            upgradePriceTxt->Show(CurrencyTypes::Soft, Service::Get<GarageService>().GetCarUpgradeCost(*currentCar)));
}

void UI_CarItem::UI_UpgradeClicked()
{
    if (Service::Get<GarageService>().Upgrade(*currentCar))
        Refresh();
}

// With building 7 selected, a car at 7 confirms null, a free one confirms itself, and one at 3
// asks first.
void UI_CarItem::UI_VehicleOnClicked()
{
    if (IsHere())
    {
        panel->Confirm(nullptr);
        return EventManager::FireGuarded(Au_Vehicle_OnAssignedClicked{}, this);
    }
    if (!currentCar->AssignedBuildingGUID)
    {
        panel->Confirm(currentCar);
        return EventManager::FireGuarded(Au_Vehicle_OnUnassignedClicked{}, this);
    }
    const LocID elsewhere =
        Service::Get<CityOverviewService>().GetBuildingMetadata(*currentCar->AssignedBuildingGUID).NameLocId;
    // The answer comes later, when this card may be gone, so it keeps the panel and the car
    // instead of the card.
    auto answer = [panel = panel, car = currentCar](bool confirmed)
    {
        // After a no the panel stays open and the callback isn't called.
        if (!confirmed)
            return EventManager::FireGuarded(Au_Vehicle_OnUnavailableClicked{}, panel);
        panel->Confirm(car);
        EventManager::FireGuarded(Au_Vehicle_OnUnassignedClicked{}, panel);
    };
    Service::Get<DunmarrowUIPanelService>().ShowConfirmation("Car_Move_Title", {"Car_Move_Body", {elsewhere}}, answer);
}

// The panel

DESCRIBE(PNL_VehicleSelect)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.City");
    FIELDS(carTemplate, carRoot, helpsLaterText);
}

void PNL_VehicleSelect::SetOnConfirmedCallback(OnConfirmed callback)
{
    // Tested before the assignment, so a refused call leaves the earlier callback in place.
    if (!callback)
        throw InvalidOperationError("[PNL_VehicleSelect] Somebody asks for a car without a callback");
    onConfirmedCallback = std::move(callback);
}

void PNL_VehicleSelect::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    EventManager::FireGuarded(Au_VehiclesAvailablePanelShow{}, this);
    ShowAvailableVehicles();
    // Scrolled only once the cards are there, so that the position applies to the new list.
    GetObject().FindInChildren<ScrollView>()->SetNormalizedPosition({0, 1});
}

// Those that work come first.
void PNL_VehicleSelect::ShowAvailableVehicles()
{
    const CityOverviewScene* scene = CityOverviewService::CityScene();
    const CityBuilding* building = scene ? scene->SelectedBuilding() : nullptr;
    const auto* business = dynamic_cast<const CityBuilding_Purchasable*>(building);
    helpsLaterText->SetActive(business && !business->IsCapoLevelRequirementMet());
    // The list is a copy, so sorting leaves the saved order alone, but its pointers lead to the
    // same cars, and upgrades reach the save data.
    std::vector<std::shared_ptr<CarData>> cars = SaveGameService::SaveData().collectedCars;
    // Stable: with B and D at work, A B C D becomes B D A C.
    std::ranges::stable_partition(cars, [](const auto& car) { return car->AssignedBuildingGUID.has_value(); });
    for (const std::shared_ptr<CarData>& car : cars)
        Instantiate(carTemplate, carRoot.Get()).Init(*this, car, building ? building->InstanceGUID() : 0);
}

void PNL_VehicleSelect::OnHidden()
{
    // Without this the next showing would add its cards to the old ones.
    for (const Ref<SceneObject>& card : carRoot->Children())
        card->Destroy();
}

void PNL_VehicleSelect::Confirm(const std::shared_ptr<CarData>& car)
{
    if (onConfirmedCallback)
        onConfirmedCallback(car);
    GetPanelService().Hide(PanelId());
}
