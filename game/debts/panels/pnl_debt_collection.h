#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"

class Button;
class Image;
class Label;
class PooledScrollRect;
class RewardItem;
class StagePicture;
class UILocLabelTextMesh;

// "Mansion/DebtCollectors": the debts of the player's stage in a row, and above it all about one of them. That is the
// next one until he taps another. The last stage has no end: its row moves along with him.
class PNL_DebtCollection : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_DebtCollection>& c);

    MEMBER_ENUM(State, Completed, Current, Locked);

    void Refresh(); // all of it, with the player's own debt
    void PreviewShootoutInfo(int ladderIndex);

    void UI_StartShootout();
    void UI_Close();
    void UI_ShowInstantFightPopup();
    void UI_ShowRoomInfoPopup();

protected:
    void OnInit() override;
    void OnShowCalled() override;
    void OnShown() override;
    void OnHidden() override;
    void OnUpdate() override;

private:
    void RefreshRate();
    void RefreshRewards();
    void SetUpNode(SceneObject& node, int placement);
    State StateOfPreview() const;
    Task<> PlayVideo();

    Ref<PooledScrollRect> scroller; // of the stage's debts
    Ref<Image> progressSlider;      // behind all of them
    Ref<SceneObject> rateContent;   // grows nowhere without a Garden
    Ref<UILocLabelTextMesh> currentRateLabel;
    Ref<Label> nextRateIncreaseLabel;
    Ref<UILocLabelTextMesh> whenFullText;
    Ref<Label> areaText;
    Ref<UILocLabelTextMesh> debtorText;
    Ref<UILocLabelTextMesh> bookText;
    Ref<StagePicture> shootoutVideo;
    Ref<Image> shootoutVideoImage;
    Ref<Button> fightButton;
    Ref<SceneObject> instantButton;              // once he has settled a debt himself
    std::vector<Ref<SceneObject>> stateContents; // by State
    Ref<SceneObject> rewardsParent;
    Ref<RewardItem> rewardTemplate;

    int firstDebt = 0; // of the row
    int previewedDebt = 0;
    std::string currentVideoClipId;
};
