#pragma once

#include "game/records/mansion_records.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

#include <optional>

class Button;
class Image;
class Label;
class PriceLabel;
class UI_IconElement;
class UILocLabelTextMesh;
struct MansionRoomSettings;

// What a room makes, and its furniture: the windows "Mansion/RoomCurrency", "Mansion/DonsOffice" and "Mansion/Room". It
// counts along while it is open.
class PNL_MansionRoomCurrency : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_MansionRoomCurrency>& c);

    void Refresh(const MansionRoomSettings& shown);

    void UI_UpgradeBtn();
    void UI_SkipBtn();
    void UI_CloseBtn();

protected:
    void OnInit() override;
    void OnUpdate() override;

private:
    void PointAtFirstFurniture() const;
    void ShowAmounts(const MansionRoomSettings& room);
    void ShowLevel(const MansionRoomSettings& room);
    void ShowWork(const MansionRoomSettings& room);

    std::optional<MansionRoomType> room;

    Ref<UILocLabelTextMesh> nameLabel;
    Ref<UI_IconElement> currencyIcon;
    Ref<Label> amountTxt; // what waits there, and how much there is room for
    Ref<UILocLabelTextMesh> fullInLabel;
    Ref<Image> progressImage;
    Ref<Label> currentRateLabel; // all rates are of an hour

    // Only where there are levels
    Ref<UILocLabelTextMesh> levelLabel;
    Ref<SceneObject> nextLevelObj;
    Ref<UILocLabelTextMesh> nextLevelLabel;
    Ref<Label> nextRateLabel;
    Ref<Label> nextRateIncreaseLabel;
    Ref<SceneObject> capacityObj;
    Ref<UILocLabelTextMesh> totalCaposLabel;
    Ref<UILocLabelTextMesh> maxGenerationTimeLabel;
    Ref<SceneObject> useObj; // what he can do with it
    Ref<Image> useIcon;
    Ref<UILocLabelTextMesh> useLabel;

    // Only where furniture can be bought
    Ref<SceneObject> upgradeTimeObj;
    Ref<UILocLabelTextMesh> upgradeTimeLabel; // says which:
    Ref<UILocLabelTextMesh> upgradeTimerTxt;  // of the next work, or what is left of this one
    Ref<Button> upgradeButton;
    Ref<PriceLabel> upgradeCostTxt;
    Ref<Button> skipButton;
    Ref<PriceLabel> skipCostTxt;
};
