#pragma once

#include "game/records/card_details.h"
#include "game/records/item_kinds.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

struct BundleRevealData;
struct OnInstantFightComplete;
class Label;
class PriceLabel;
class RewardItem;
class UI_PowerLevelDisplay;
class UILocLabelTextMesh;

// "Mansion/DebtCollectors/InstantFight": what a round of debts costs today, what it brings at least, and how strong the
// next debtor is.
class PNL_DebtCollectionInstantFight : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_DebtCollectionInstantFight>& c);

    void UI_RunHardCurrencyFights();
    void OnWatchRewardedAdFight(); // he has watched it

protected:
    void OnInit() override;
    void OnShowCalled() override;
    void OnUpdate() override;
    void OnAboveClosed() override { ShowPowers(); } // he may have bought a better gun

private:
    void Refresh();
    void ShowPowers();

    Ref<PriceLabel> hardCurrencyCostText; // whoever lacks gold may press its button, and is asked
    Ref<Label> hardCurrencyRoseRewardText;
    Ref<UILocLabelTextMesh> resetCountdownText;
    Ref<Label> rewardedAdRoseRewardText;
    Ref<UI_PowerLevelDisplay> playerPowerLevelDisplay;
    Ref<UI_PowerLevelDisplay> rivalPowerLevelDisplay;
};

// "Mansion/DebtCollectors/InstantFightRewards": who has paid, who hasn't, and what there is to show for it. It opens by
// itself after each round.
class PNL_DebtCollectionInstantFightRewards : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_DebtCollectionInstantFightRewards>& c);

    void UI_ClaimInstantFightWin();

protected:
    void OnInit() override;
    void OnHideCalled() override;

private:
    void ShowRound(const OnInstantFightComplete& round);
    void ShowDebts(const OnInstantFightComplete& round);

    void Show(const BundleRevealData& reward, SceneObject& place);

    Ref<SceneObject> winContent;  // when anybody has paid
    Ref<SceneObject> loseContent; // when nobody has
    Ref<SceneObject> debtsParent;
    Ref<SceneObject> winElement; // templates
    Ref<SceneObject> loseElement;
    Ref<SceneObject> roseGenerationRoot; // grows nowhere without a Garden
    Ref<Label> previousRoseGenerationText;
    Ref<Label> newRoseGenerationText;
    Ref<SceneObject> bonusRewardTitleObj;
    Ref<SceneObject> baseRewardParent;
    Ref<SceneObject> bonusRewardsParent;
    Ref<RewardItem> rewardTemplate;
};
