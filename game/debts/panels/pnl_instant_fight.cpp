/*
 * Offers rounds of instant fights and then shows how one went. The first panel keeps price and
 * roses current in OnUpdate and starts a round for gold or after an advertisement; InstantFights
 * decides it, pays and fires OnInstantFightComplete. The second panel listens for that event,
 * opens itself and fills its content from the round. The rewards are paid by then: claiming lets
 * them fly, closes the panel and fires OnInstantFightWin.
 */
#include "game/debts/panels/pnl_instant_fight.h"

#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/templates.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/debts/debt_collector_service.h"
#include "game/debts/instant_fights.h"
#include "game/family/cards/reward_widgets.h"
#include "game/family/people/power_level_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/cue.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/shootout/settled_fight.h"
#include "game/state/currency_service.h"
#include "game/state/flyout_service.h"
#include "game/state/price_label.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/ui_constant_settings.h"
#include "game/ui/widgets/ui_power_level_display.h"

DESCRIBE(PNL_DebtCollectionInstantFight)
{
    using T = PNL_DebtCollectionInstantFight;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(hardCurrencyCostText, hardCurrencyRoseRewardText, resetCountdownText, rewardedAdRoseRewardText,
           playerPowerLevelDisplay, rivalPowerLevelDisplay);
    c.Operation("UI_RunHardCurrencyFights", &T::UI_RunHardCurrencyFights);
    c.Operation("OnWatchRewardedAdFight", &T::OnWatchRewardedAdFight);
}

void PNL_DebtCollectionInstantFight::OnInit()
{
    DunmarrowUIPanel::OnInit();
    auto follow = [this]
    {
        // A closed panel can skip this, since OnShowCalled works out the powers anew.
        if (IsOpen())
            ShowPowers();
    };
    EventManager::Listen("OnDebtCollectorMoved", {this, follow});
}

void PNL_DebtCollectionInstantFight::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    Refresh();
    ShowPowers();
}

static std::string TimeUntilNewPrices()
{
    // Padded to two digits: 5 hours, 7 minutes and 9 seconds read 05:07:09.
    const TimeSpan rest = Service::Get<TimeService>().TimeUntilMidnight();
    return Format("{0}:{1}:{2}", ToText(rest.Hours(), "00"), ToText(rest.Minutes(), "00"),
                  ToText(rest.Seconds(), "00"));
}

// His gold may change while he looks, and a new day begin.
void PNL_DebtCollectionInstantFight::OnUpdate()
{
    resetCountdownText->Set({"Debts_NewPrices", {TimeUntilNewPrices()}});
    Refresh();
}

static std::string RosesOf(int minutes)
{
    // The same product that InstantFights pays as BaseReward, so label and payment agree while
    // rate and debt stay the same.
    return UvUtils::AbbreviatedString(RewardService::GetShootoutRewards_Roses_DC() * minutes);
}

void PNL_DebtCollectionInstantFight::Refresh()
{
    hardCurrencyCostText->Show(CurrencyTypes::Hard, InstantFights::HardCurrencyCost());
    hardCurrencyRoseRewardText->SetText("+" + RosesOf(InstantFights::HARD_CURRENCY_ROSE_REWARD_MINUTES));
    rewardedAdRoseRewardText->SetText("+" + RosesOf(InstantFights::REWARDED_AD_ROSE_REWARD_MINUTES));
}

// What decides the next fight of a round
void PNL_DebtCollectionInstantFight::ShowPowers()
{
    // Takes the same team and fight that RunInstantFight begins with. Later fights of the round
    // have rivals of their own, so these powers speak for the first alone.
    const int nextDebt = SaveGameService::SaveData().DebtCollectorIndex;
    const double ours = PowerLevelService::GetBestPossiblePowerLevel().powerLevel;
    const double theirs =
        ShootoutInfo::ForDebt(Service::Get<DebtCollectorService>().GetShootout(nextDebt)).RivalPowerLevel();
    playerPowerLevelDisplay->UpdateDisplay(ours, theirs);
    rivalPowerLevelDisplay->UpdateDisplay(theirs, ours);
}

void PNL_DebtCollectionInstantFight::UI_RunHardCurrencyFights()
{
    // Without a payment the panel stays open. After one, OnInstantFightComplete has been fired
    // before the panel hides.
    if (IsOpen() && InstantFights::RunHardCurrencyFights()) // a second fast tap finds it closed
        GetPanelService().Hide(PanelId());
}

void PNL_DebtCollectionInstantFight::OnWatchRewardedAdFight()
{
    // Takes no gold and leaves the day's count of gold rounds alone, so the next price doesn't
    // rise.
    InstantFights::RunRewardedAdFights();
    GetPanelService().Hide(PanelId());
}

// What has come of it

DESCRIBE(PNL_DebtCollectionInstantFightRewards)
{
    using T = PNL_DebtCollectionInstantFightRewards;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(winContent, loseContent, debtsParent, winElement, loseElement, roseGenerationRoot,
           previousRoseGenerationText, newRoseGenerationText, bonusRewardTitleObj, baseRewardParent, bonusRewardsParent,
           rewardTemplate);
    c.Operation("UI_ClaimInstantFightWin", &T::UI_ClaimInstantFightWin);
}

void PNL_DebtCollectionInstantFightRewards::OnInit()
{
    DunmarrowUIPanel::OnInit();
    auto onInstantFightComplete = [this](const OnInstantFightComplete& round)
    {
        // The event opens the panel, so a round for gold and one for an advertisement both end
        // here.
        GetPanelService().Show(PanelId());
        ShowRound(round);
    };
    EventManager::Listen<OnInstantFightComplete>({this, onInstantFightComplete});
}

static void Empty(const SceneObject& parent)
{
    for (const Ref<SceneObject>& child : parent.Children())
        child->Destroy();
}

void PNL_DebtCollectionInstantFightRewards::ShowRound(const OnInstantFightComplete& round)
{
    const bool hasWon = round.Wins > 0;
    winContent->SetActive(hasWon);
    loseContent->SetActive(!hasWon);
    (hasWon ? FireCue<Au_PnlClaimReward> : FireCue<Au_PanelDefeatUp>)(this);
    ShowDebts(round);

    static constexpr double minutes = 60;
    auto rateAt = [](int settledDebts)
    { return UvUtils::AbbreviatedString(RewardService::GetShootoutRewards_Roses_DC(settledDebts) * minutes); };
    roseGenerationRoot->SetActive(hasWon && SaveGameService::SaveData().mansionRooms.contains(MansionRoomType::Garden));
    // Counted from the round, because the saved index has already moved on: with firstDebt 12 and
    // 4 wins, the rates at 12 and 16 are compared.
    previousRoseGenerationText->SetText(rateAt(round.firstDebt));
    newRoseGenerationText->SetText(rateAt(round.firstDebt + round.Wins));

    // BaseReward is paid after a defeat too, so it is shown either way, while WinReward holds
    // nothing without a win.
    Show(round.BaseReward, *baseRewardParent);
    Show(round.WinReward, *bonusRewardsParent);
    bonusRewardTitleObj->SetActive(hasWon);
}

// All who have paid, and whoever hasn't.
void PNL_DebtCollectionInstantFightRewards::ShowDebts(const OnInstantFightComplete& round)
{
    Empty(*debtsParent);
    // One row more than the wins, for the debt that ended the round: 4 wins of 10 give 5 rows, the
    // last a loseElement. With 10 of 10 no debt is left unpaid, and the min takes that row away.
    for (int i = 0; i < std::min(round.Wins + 1, round.TotalFights); ++i)
        Instantiate(i < round.Wins ? *winElement : *loseElement, debtsParent.Get())
            .FindInChildren<Label>()
            ->SetText(Service::Get<DebtCollectorService>().NameOf(round.firstDebt + i));
}

void PNL_DebtCollectionInstantFightRewards::Show(const BundleRevealData& reward, SceneObject& place)
{
    // The panel serves one round after another, so the rewards of the last one must go first.
    Empty(place);
    for (const RewardObject& part : RewardService::Promise(reward))
        Instantiate(rewardTemplate, &place).Show(part);
}

void PNL_DebtCollectionInstantFightRewards::UI_ClaimInstantFightWin()
{
    // A tap after closing would let the rewards fly and fire the event once more.
    if (!IsOpen())
        return;
    for (const Ref<SceneObject>& place : {baseRewardParent, bonusRewardsParent})
        for (const RewardItem* reward : place->FindAll<RewardItem>())
            reward->Fly();
    UI_ClosePopup_Confirm();
    EventManager::FireGuarded("OnInstantFightWin", this);
}

// His counters run up, however he leaves.
void PNL_DebtCollectionInstantFightRewards::OnHideCalled()
{
    // InstantFights pays with countersWait set, and the gains are shown here, also when he leaves
    // without claiming.
    Service::Get<CurrencyService>().ShowUnseenGains();
    DunmarrowUIPanel::OnHideCalled();
}
