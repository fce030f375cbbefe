#pragma once

#include "game/framework/helpers/scene_object_recycler.h"
#include "game/mansion/operation_service.h"
#include "game/mansion/panels/operation_widgets.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class Button;
class Label;
class PriceLabel;
class UILocLabelTextMesh;

// "Mansion/Operations": the briefing of one quest. The player sends people and things from here, brings them back
// early, or takes what they have earned.
class PNL_MansionOperations : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_MansionOperations>& c);

    void RefreshOperation(int operation);

    void UI_LaunchOperation();
    void UI_AcceptBriefing(); // brings them back, or takes the reward

protected:
    void OnInit() override;
    void OnUpdate() override;
    void OnAboveClosed() override;

private:
    void ShowQuest();
    void ShowPlaces(const std::vector<OperationRequirement>& places);
    void ShowStaff();
    void SelectPlace(int place);
    void ShowCandidates();
    bool IsChosen(const CardRef& card) const;
    void ShowHint(const OperationRequirement& wanted, std::vector<OperationCandidate> candidates);
    void HideCandidates();
    void FtueSelectCapo() const;
    void Choose(int place, CardRef card); // null: nobody
    void ShowProgress();

    Ref<UILocLabelTextMesh> operationNameText;
    Ref<Label> questNumberText;
    Ref<UILocLabelTextMesh> operationDescriptionText;
    Ref<UILocLabelTextMesh> operationTypeText;
    Ref<Image> operationQuestTypeIcon;
    Ref<UILocLabelTextMesh> operationDurationText;
    Ref<Image> characterIcon;
    Ref<OperationRewardRow> rewards;

    std::vector<Ref<UI_MansionOperationRequirementEntry>> requirements; // the first one is the template of the others
    Ref<UILocLabelTextMesh> instructionsText;
    Ref<SceneObject> cardTemplate;
    Ref<SceneObject> cardParent;

    Ref<SceneObject> notStartedContent;
    Ref<Button> launchButton;
    Ref<UILocLabelTextMesh> hintText; // beside it
    Ref<SceneObject> inProgressContent;
    Ref<UILocLabelTextMesh> inProgressDurationText;
    Ref<PriceLabel> skipCostText;
    Ref<SceneObject> completedContent;

    int operation = 0;
    OperationService::Staff staff; // by place
    int selectedPlace = -1;
    Ref<SceneObject> firstWhoCanGo; // his card, or that of what is wanted there
    std::optional<int> firstBack;   // the operation that is waited for, when all who fit are out
    SceneObjectRecycler cards;
};
