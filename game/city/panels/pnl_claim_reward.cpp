/*
 * Walks the player through a list of steps, one tap for each, and finishes with the rewards flying
 * off. Two static entries, one for arriving in a city and one for offerwall gold, open the panel,
 * fill rewardObjects and onRewardsClaimed, and only then call Begin with their steps. Taps move
 * rewardIndex on; the tap after the last step closes the panel, runs the callback and requests the
 * flyouts. Both entries write to the same panel, so each has to set the callback and the reward
 * list itself.
 */
#include "game/city/panels/pnl_claim_reward.h"

#include "engine/core/value_types.h"
#include "engine/scene/tween.h"
#include "engine/ui/image.h"
#include "game/city/city_missions.h"
#include "game/city/city_overview_service.h"
#include "game/city/offerwall_gold.h"
#include "game/family/cases/briefcase_service.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"

DESCRIBE(PNL_ClaimReward)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(headlineText, picture, nameText, explanationText, window);
    c.Operation("UI_ClaimReward", &PNL_ClaimReward::UI_ClaimReward);
}

// Money becomes a signed, abbreviated amount. Anything else gives its name, with the number in
// front only when there are several: 3 of a thing pass "3" and the name to the text, 1 gives the
// name alone.
static LocSubstring TextOf(const RewardObject& reward)
{
    if (dynamic_cast<const CurrencyCard*>(reward.CardDetails.get()))
        return "+" + UvUtils::AbbreviatedString(reward.Quantity);
    const LocSubstring name = reward.CardDetails->NameLocId();
    const bool areSeveral = reward.Quantity > 1 && !reward.IsCard; // cards are those of one person or thing
    return areSeveral ? LocSubstring(LocID("Mission_Reward_Money"), {ToText(reward.Quantity), name}) : name;
}

// The first city has index 0 and gets no greeting, which also keeps the index - 1 below from
// leaving the list. The task ends when the panel closes, not when its first step appears.
Task<> PNL_ClaimReward::GreetInNewCity()
{
    auto& cities = Service::Get<CityOverviewService>();
    const int index = CityOverviewService::CityIndex();
    auto* panel =
        index > 0 ? dynamic_cast<PNL_ClaimReward*>(&GetPanelService().Show(UIPanelIds::ClaimReward)) : nullptr;
    if (!panel)
        co_return;

    const CitySettings& city = cities.CurrentCitySettings();
    const std::string income = ToText(city.CashMultiplier);
    std::vector<Step> steps{{"Greeting_Income",
                             city.Buildings.front().BuildingTypeIconAddress,
                             "×" + income,
                             {"City_Multiplier", {income}}}};
    // A callback left from ShowOfferwallGold would otherwise run at the end of this greeting.
    panel->onRewardsClaimed = {};
    // A copy, because Merge adds to it and the city's settings must stay as they are. The reward
    // is that of the city before: at index 2 it is read from entry 1.
    BundleRevealData paid = cities.AllCitySettings()[size_t(index - 1)].Reward;
    RewardBundles::Merge(paid, ICityMissions::Active->PaidInLastCity());
    panel->rewardObjects = CaseReveal::Consolidate(RewardService::Promise(paid));
    for (const RewardObject& reward : panel->rewardObjects)
    {
        steps.push_back({"Greeting_Reward", reward.CardDetails->IconAddress(), TextOf(reward)});
        if (auto money = dynamic_cast<const CurrencyCard*>(reward.CardDetails.get()))
            Service::Get<CurrencyService>().CountLater(money->CurrencyType(), reward.Quantity);
    }
    // The types are flags, so one city can unlock several cases; each match gets a step of its
    // own, in the order of EquipmentCases.
    const EBriefcaseTypes unlocked = BriefcaseService::GetBriefcasesUnlockedAtCityIndex(index);
    for (EBriefcaseTypes type : BriefcaseService::EquipmentCases)
        if ((unlocked & type) != EBriefcaseTypes::None)
        {
            const BriefcaseRef briefcase = BriefcaseService::TryGetBriefcase(type);
            steps.push_back({"Greeting_Unlocked", briefcase->IconAddress, briefcase->NameLocId});
        }
    panel->Begin(std::move(steps));
    Task<> closed = panel->WaitClosed();
    co_await closed;
}

void ClaimOfferwallGold()
{
    PNL_ClaimReward::ShowOfferwallGold();
}

// The queue is checked before Show, so nothing opens when there is no gold. It is reduced only by
// the callback, so gold whose last tap never came stays queued.
void PNL_ClaimReward::ShowOfferwallGold()
{
    const int gold = SaveGameService::SaveData().Offerwall_Rewards_Queue;
    auto* panel = gold > 0 ? dynamic_cast<PNL_ClaimReward*>(&GetPanelService().Show(UIPanelIds::ClaimReward)) : nullptr;
    if (!panel)
        return;
    const CardRef card = Service::Get<CurrencyService>().GetCurrencyCard(CurrencyTypes::Hard);
    panel->rewardObjects = {{card, double(gold)}};
    // Holds the amount that was shown. If 50 were shown and the queue has grown to 70 by the tap,
    // 50 are paid and 20 remain for another time.
    panel->onRewardsClaimed = [gold]
    {
        SaveGameService::SaveData().Offerwall_Rewards_Queue -= gold; // more may have come meanwhile
        Service::Get<RewardService>().Pay(RewardBundles::Money(CurrencyTypes::Hard, gold), {.name = "Offerwall"});
    };
    panel->Begin({{card->NameLocId(), card->IconAddress(), "+" + UvUtils::AbbreviatedString(gold)}});
}

// Needs at least one step, since RefreshReward reads steps[0] without a check.
void PNL_ClaimReward::Begin(std::vector<Step> newSteps)
{
    steps = std::move(newSteps);
    rewardIndex = 0;
    EventManager::FireGuarded(Au_PnlClaimReward{}, this);
    RefreshReward();
}

void PNL_ClaimReward::RefreshReward()
{
    const Step& step = steps[rewardIndex];
    headlineText->Set(step.headline);
    picture->SetPicture(step.picture);
    nameText->Set(step.text);
    // An empty LocStruct means no explanation; the label is hidden then, or the words of an
    // earlier step would stay.
    const bool isExplained = step.explanation != LocStruct();
    explanationText->GetObject().SetActive(isExplained);
    if (isExplained)
        explanationText->Set(step.explanation);
    // Starting from 0.8 again makes the window spring up at each step, slightly past its full size
    // and back.
    window->SetLocalScale(glm::vec3(0.8f));
    Tweens::Scale(*window, glm::vec3(1), 0.25f).SetEase(Easing::OutBack).Start();
}

void PNL_ClaimReward::UI_ClaimReward()
{
    // A tap that arrives after closing would otherwise claim a second time.
    if (!IsOpen())
        return;
    // With 3 steps the first two taps lead to indexes 1 and 2; the third makes it 3, which is the
    // end.
    if (++rewardIndex < steps.size())
        return RefreshReward();
    UI_ClosePopup_Cancel();
    AllRewardsClaimed();
}

void PNL_ClaimReward::AllRewardsClaimed()
{
    // The callback is taken out before it runs, so it runs once, and one that is set during the
    // call is not wiped afterwards.
    if (onRewardsClaimed)
        std::exchange(onRewardsClaimed, {})();
    Service::Get<RewardService>().SendRewardFlyoutRequests(rewardObjects, false);
    EventManager::FireGuarded("OnCityRewardsClaimed", this);
}
