#pragma once

#include "game/framework/helpers/generic_mapping.h"
#include "game/records/currency_types.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class RewardItem;
class UILocLabelTextMesh;

// "City/NextArea": what moving on to the next city brings.
class PNL_NextArea : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_NextArea>& c);

    void UI_ConfirmNextArea();

protected:
    void OnShowCalled() override;

private:
    Ref<UILocLabelTextMesh> cityNameText;
    Ref<UILocLabelTextMesh> completeText; // the city that he leaves
    Ref<RewardItem> multiplierReward;
    Ref<UILocLabelTextMesh> multiplierText; // what it says
    Ref<UILocLabelTextMesh> cashText;       // that his stays here, and what he begins there with
    std::vector<GenericMapping<CurrencyTypes, Ref<RewardItem>>> currencyRewardElements;
    Ref<RewardItem> briefcaseReward;
};
