#pragma once

#include "game/records/city_data.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class Button;
class Label;
class PNL_VehicleSelect;
class PriceLabel;
class UI_IconElement;
class UILocLabelTextMesh;

// A car of the garage: what it brings, where it works, and what makes it better.
class UI_CarItem : public Component
{
public:
    static void Describe(Class<UI_CarItem>& c);

    void Init(PNL_VehicleSelect& newPanel, std::shared_ptr<CarData> car, int buildingGUID);
    void UI_VehicleOnClicked();
    void UI_UpgradeClicked();

protected:
    void OnUpdate() override;

private:
    void Refresh();
    bool IsHere() const { return currentCar->AssignedBuildingGUID == buildingGUID; }

    Ref<UI_IconElement> icon;
    Ref<UILocLabelTextMesh> vehicleNameLabel;
    Ref<UILocLabelTextMesh> levelLabel;
    Ref<Label> attributeLabel;
    Ref<SceneObject> nextContent; // with what an upgrade makes of it
    Ref<Label> nextAttributeLabel;
    Ref<UILocLabelTextMesh> placeLabel;
    Ref<SceneObject> assignedContent;
    Ref<Button> upgradeButton;
    Ref<PriceLabel> upgradePriceTxt;

    Ref<PNL_VehicleSelect> panel;
    std::shared_ptr<CarData> currentCar;
    int buildingGUID = 0; // for which the player chooses
};

// "VehicleSelect": the player chooses a car for the selected business. Tapped again, the one that works there is given
// up; one that works elsewhere moves, if he confirms.
class PNL_VehicleSelect : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_VehicleSelect>& c);

    using OnConfirmed = Callback<void(std::shared_ptr<CarData> car)>; // none: the business goes without
    void SetOnConfirmedCallback(OnConfirmed callback);
    void Confirm(const std::shared_ptr<CarData>& car);

protected:
    void OnShowCalled() override;
    void OnHidden() override;

private:
    void ShowAvailableVehicles();

    Ref<UI_CarItem> carTemplate;
    Ref<SceneObject> carRoot;
    Ref<SceneObject> helpsLaterText; // while the business doesn't run by itself
    OnConfirmed onConfirmedCallback;
};
