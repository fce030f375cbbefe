#pragma once

#include "game/mansion/operation_service.h"
#include "game/mansion/panels/operation_widgets.h"
#include "game/ui/lessons.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class PriceLabel;

// One operation in the list. What it shows follows the operation in each frame.
class UI_MansionOperationsListEntry : public Component
{
public:
    static void Describe(Class<UI_MansionOperationsListEntry>& c);

    void InitOperation(int operation);
    SceneObject* ButtonOf(OperationState state) const; // what the player taps in this state; null: it is in another

    void UI_OpenOperation(); // or takes what waits there
    void UI_SkipOperation_Purchase();
    void SkipOperation_WatchAd();

protected:
    void OnUpdate() override;

private:
    void ShowState(OperationState state);
    void ShowRequirement();
    void ShowTime();
    void Claim();

    Ref<UILocLabelTextMesh> operationNameText;
    Ref<UILocLabelTextMesh> questNameText;
    Ref<Image> operationIcon;
    Ref<SceneObject> lockedContent;
    Ref<UILocLabelTextMesh> operationUnlockRequirementText;
    Ref<SceneObject> unlockedContent; // all that is seen of an open one
    Ref<Label> questNumberText;
    Ref<OperationRewardRow> rewardItems;
    Ref<SceneObject> readyContent; // to go
    Ref<SceneObject> inProgressContent;
    Ref<UILocLabelTextMesh> inProgressTimerText;
    Ref<PriceLabel> skipCostText;
    Ref<SceneObject> skipButton;
    std::vector<Ref<UILocLabelTextMesh>> adSkipTexts; // how much sooner he is back
    Ref<SceneObject> completedContent;
    Ref<SceneObject> claimButton;
    glm::vec4 lockedCapoColor{0, 0, 0, 1};

    int operationIndex = 0;
    OperationState shownState = OperationState::Locked;
};

// "Mansion/OperationsList": what people can be sent out for, in the order in which it opens.
class PNL_MansionOperationsList : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_MansionOperationsList>& c);

    void UI_Close();

protected:
    void OnInit() override;
    void OnShowCalled() override;

private:
    void ShowOperations();
    void PointAtFirst(OperationState state) const;

    std::vector<Ref<UI_MansionOperationsListEntry>> operationsPool; // the first one is the template of the others
};
