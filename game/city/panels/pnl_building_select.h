#pragma once

#include "game/city/city_building.h"
#include "game/city/city_economy.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class Button;
class CapoElement;
class Image;
class Label;
class ParticleEffect;
class PriceLabel;
class Rect;
class TweenAnimator;
class UI_IconElement;
class UILocLabelTextMesh;

// "City/BuildingSelect": buys a business, makes it better, and says who works there.
class PNL_BuildingSelect : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_BuildingSelect>& c);

    void ShowSelected(); // also when another one was shown before

    void UI_PurchaseBuildingClicked();
    void UI_UpgradeBuildingClicked();
    void SetUpgradeButtonHeldDown(bool isHeld); // it goes on upgrading, faster and faster
    void UI_ToggleUpgradeType();                // a level at a time, or as many as the cash pays for
    void UI_ShowCapoSelectClicked();
    void UI_UnassignCapo(int slot);
    void UI_ToggleAutomationInfo(); // what their levels are good for
    void UI_ShowVehicle();
    void UI_CloseClicked();

protected:
    void OnInit() override;
    void OnShowCalled() override;
    void OnHidden() override;
    void OnAboveClosed() override;
    void OnUpdate() override;

private:
    void Refresh();
    void RefreshUpgradeValues();
    void RefreshCanAfford(double cost, PriceLabel& costText, Button& button);
    void RefreshCapos();
    void RefreshVehicle();
    void FtueSetMaxUpgrade();
    SceneObject* FindTino() const; // null: he doesn't work here
    void OnCaposAssigned(const std::vector<std::shared_ptr<Capo>>& capos);
    void NoteWhatIsSeen();
    void ShowWhatHasChanged(); // since he last saw it
    void PlayUpgradeNote();
    void PlaySparks(int levels);
    double Income() const;                    // of an interval; before it is his, at its first level
    double UnboostedPayout() const;           // boosts come and go by themselves
    int WantedLevels() const;                 // of the next upgrade,
    CityEconomy::Upgrade UpgradeCost() const; // which has no level when it can't be paid

    CityBuilding_Block& Selected() const; // throws when there is none

    Ref<CityBuilding_Block> selectedBuilding;

    Ref<Rect> window;
    float purchaseHeight = 0; // of the window, while there is only a price
    float fullHeight = 0;

    // Every business
    Ref<UILocLabelTextMesh> buildingNameText;
    Ref<UI_IconElement> buildingIcon;
    Ref<UI_IconElement> buildingCategoryIcon;
    Ref<Image> statIcon;
    Ref<Label> incomeText; // of an interval
    Ref<Label> upgradedIncomeText;
    Ref<UILocLabelTextMesh> payoutIntervalText;
    Ref<SceneObject> upgradedIncomeArrow;
    Ref<SceneObject> unownedContent;
    Ref<SceneObject> ownedContent;

    // One to buy
    Ref<PriceLabel> purchaseCostText;
    Ref<Button> purchaseButton;

    // One of his
    Ref<UILocLabelTextMesh> levelText;
    Ref<Image> levelFillBar_Current;
    Ref<Image> levelFillBar_Preview;
    Ref<PriceLabel> upgradeCostText;
    Ref<Label> upgradeLevelsText;
    Ref<Button> upgradeButton;
    Ref<SceneObject> singleUpgradeContent;
    Ref<SceneObject> maxUpgradeContent;
    Ref<Label> payoutDifference; // grows while he goes on, then it flies up
    glm::vec4 payoutTextColor_Up{1};
    Ref<ParticleEffect> upgradePfx;
    Ref<TweenAnimator> milestoneAnimator;
    Ref<Label> increasedIncomeText; // by skills
    Ref<Label> reducedTimeText;
    Ref<Label> reducedCostText;

    // The car that fetches the takings; seen once he has a car
    Ref<SceneObject> vehicleContent;
    Ref<UI_IconElement> vehicleIcon;
    Ref<Label> vehicleBoostText;

    // His people
    Ref<UILocLabelTextMesh> automationText;
    glm::vec4 automationTextColor_On{1};
    glm::vec4 automationTextColor_Off{1};
    Ref<UILocLabelTextMesh> capoLevelText; // of all together, and what it takes until the business runs by itself
    Ref<SceneObject> automationInfoContent;
    Ref<UILocLabelTextMesh> automationInfoText;
    std::vector<Ref<CapoElement>> capoElements;

    bool isUpgradeHeldDown = false;
    float secondsHeld = 0;
    float secondsToRepeat = 0;
    bool hasRepeated = false; // so letting go of the button is no further upgrade
    int upgradesInARow = 0;
    double lastUpgradeTime = -10;
    double shownBalance = 0;
    double shownIncome = 0;

    // As he last saw them
    double seenPayout = 0;
    bool seenFavour = false; // of a politician, for which he gets more
    bool buildingAutomationStatus = false;
    double payoutBeforeChanges = 0; // of those that payoutDifference tells
    double lastChangeTime = -10;
};
