#pragma once

#include "engine/core/callback.h"
#include "game/records/card_details.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/texts/loc_struct.h"

class Image;
class UILocLabelBase;

// How the next city greets the player: its income, what he got for the last one, and what the store sells from now on.
// One tap each. All of that is his already.
class PNL_ClaimReward : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_ClaimReward>& c);

    static Task<> GreetInNewCity(); // done when he has seen all of it
    static void ShowOfferwallGold();
    void UI_ClaimReward();

private:
    struct Step
    {
        LocID headline;
        std::string picture;
        LocSubstring text;
        LocStruct explanation; // if it needs one
    };
    void Begin(std::vector<Step> newSteps);
    void RefreshReward();
    void AllRewardsClaimed();

    Ref<UILocLabelBase> headlineText;
    Ref<Image> picture;
    Ref<UILocLabelBase> nameText;
    Ref<UILocLabelBase> explanationText;
    Ref<SceneObject> window; // lands anew with each step

    std::vector<Step> steps;
    size_t rewardIndex = 0;
    std::vector<RewardObject> rewardObjects; // fly to their places in the end
    Callback<void()> onRewardsClaimed;
};
