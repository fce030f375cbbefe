#include "game/shootout/panels/pnl_post_combat_results.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/templates.h"
#include "game/ads/ad_service.h"
#include "game/family/cards/reward_widgets.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/people/power_level_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/records/bundle_reveal_data.h"
#include "game/shootout/fsm_shootout.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/interstitials.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

#include <algorithm>

DESCRIBE(PNL_PostCombatResults)
{
    using T = PNL_PostCombatResults;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(victoryScreen, defeatScreen, adviceText, teamMemberElements, rewardsParent, rewardTemplate, claimButton,
           rewardedVideoButton, nextFightButton, skipper, victoryScreenDelay, capoDelayTime);
    c.Operation("OnClaim", &T::OnClaim);
    c.Operation("OnRewardedVideo", &T::OnRewardedVideo);
    c.Operation("UI_TapSkip", &T::UI_TapSkip);
}

void PNL_PostCombatResults::ApplyShootoutResults(SettledFight newFight, Team newTeam)
{
    fight = std::move(newFight);
    isClaimed = false;
    team = std::move(newTeam);
    std::ranges::stable_sort(team, std::greater(),
                             [](const auto& capo) { return PowerLevelService::GetCapoPowerLevel(*capo); });
    if (Victory())
        EventManager::Fire(Au_ShootoutResultsWin{}, this);
    else
        EventManager::Fire(Au_ShootoutResultsLose{}, this);
    sequence = EOR_Sequence();
}

void PNL_PostCombatResults::OnHideCalled()
{
    sequence.Stop();
    DunmarrowUIPanel::OnHideCalled();
}

// Step by step

Task<> PNL_PostCombatResults::WaitOrSkip(double seconds)
{
    skipped = false;
    const double end = Time::Now() + seconds;
    Task<> wait = WaitUntil([this, end] { return skipped || Time::Now() >= end; });
    co_await wait;
}

Task<> PNL_PostCombatResults::EOR_Sequence()
{
    victoryScreen->SetActive(Victory());
    defeatScreen->SetActive(!Victory());
    if (!Victory())
        ShowAdvice();
    for (size_t i = 0; i < teamMemberElements.size(); ++i)
    {
        SceneObject& card = teamMemberElements[i]->GetObject();
        card.SetActive(false);
        card.Parent()->SetActive(i < team.size()); // his place is kept
    }
    HideRewards();
    rewardedVideoButton->SetActive(false);
    claimButton->SetActive(false);
    claimButton->FindInChildren<UILocLabelTextMesh>()->Set(Victory() ? "Claim" : "Button_Continue");
    nextFightButton->SetActive(false);
    skipper->SetActive(true);
    co_await WaitOrSkip(victoryScreenDelay);

    for (size_t i = 0; i < std::min(team.size(), teamMemberElements.size()); ++i)
    {
        teamMemberElements[i]->GetObject().SetActive(true);
        teamMemberElements[i]->Refresh(team[i]).Forget();
        EventManager::Fire(Au_ShootoutComplete{}, this); // a stamp
        co_await WaitOrSkip(capoDelayTime);
    }
    if (Victory())
        ShowRewards();
    co_await WaitOrSkip(capoDelayTime);
    skipper->SetActive(false);
    claimButton->SetActive(true);
    nextFightButton->SetActive(HasMore());
    const bool isFirstCity = SaveGameService::SaveData().CityData.CityIndex == 0;
    rewardedVideoButton->SetActive(!fight.winnings.empty() && !isFirstCity);
    EventManager::Fire("FTUE_Results", this);
}

void PNL_PostCombatResults::HideRewards()
{
    for (const Ref<SceneObject>& reward : rewardsParent->Children())
        reward->Destroy();
}

void PNL_PostCombatResults::ShowRewards()
{
    HideRewards();
    for (const RewardObject& reward : fight.winnings)
        Instantiate(rewardTemplate, rewardsParent.Get()).Show(reward);
}

void PNL_PostCombatResults::ShowAdvice()
{
    std::vector<std::string> advice;
    auto add = [&](LocID text, auto&& applies)
    {
        std::vector<std::string> names;
        for (const std::shared_ptr<Capo>& capo : team)
            if (applies(*capo))
                names.push_back(capo->Name());
        LocSubstring line(text);
        line.locSubstringsForLocId = {Join(names, ", ", std::identity())};
        if (!names.empty())
            advice.push_back(line.SubString());
    };
    add("Results_NoGun", [](const Capo& capo) { return capo.HasDefaultWeapon(); });
    add("Results_CanImprove", [](const Capo& capo) { return capo.CanLevelUp() || capo.CanRankUp(); });
    if (advice.empty())
        adviceText->Set("Results_Defeat_Body");
    else
        adviceText->SetTextDirectly(Join(advice, "   ", std::identity()));
}

void PNL_PostCombatResults::OnRewardedVideo()
{
    for (int times = 1; times < AdService::Settings().rewardedVideoCurrencyMultiplier; ++times)
        fight.PayAgain();
    rewardedVideoButton->SetActive(false);
    ShowRewards();
    if (isClaimed) // he couldn't wait
        Service::Get<CurrencyService>().ShowUnseenGains();
}

// Claiming

bool PNL_PostCombatResults::ShowWinnings()
{
    if (std::exchange(isClaimed, true))
        return false;
    Service::Get<CurrencyService>().ShowUnseenGains();
    Service::Get<RewardService>().SendRewardFlyoutRequests(fight.winnings, false);
    return true;
}

void PNL_PostCombatResults::OnClaim()
{
    if (!ShowWinnings())
        return;
    if (Victory())
        Run(LeaveLater());
    else
        Leave();
}

// Once the money has arrived.
Task<> PNL_PostCombatResults::LeaveLater()
{
    claimButton->SetActive(false);
    nextFightButton->SetActive(false);
    rewardedVideoButton->SetActive(false);
    const double seconds = fight.winnings.empty() ? 0 : 1.4;
    co_await Delay(seconds);
    LeaveVictory();
}

void PNL_PostCombatResults::LeaveVictory()
{
    IInterstitials::Show(PlacementId::CITY_TRANSITION_SHOOTOUT_WIN, {this, &PNL_PostCombatResults::Leave});
}

void PNL_PostCombatResults::Leave()
{
    GetPanelService().Hide(PanelId());
    FSM_Shootout::FSM().ChangeState("Gameplay_Outro");
}

// Debts

DESCRIBE(PNL_PostCombatResults_DC)
{
    c.Extends<PNL_PostCombatResults>();
    c.Namespace("Dunmarrow.Shootout");
    c.Operation("UI_NextShootout", &PNL_PostCombatResults_DC::UI_NextShootout);
}

void PNL_PostCombatResults_DC::UI_NextShootout()
{
    if (HasMore())
        FSM_Shootout::ChooseTeam(IDebtLadder::Active->GetShootout(SaveGameService::SaveData().DebtCollectorIndex),
                                 {this, &PNL_PostCombatResults_DC::OnNextFight});
}

void PNL_PostCombatResults_DC::OnNextFight(const ShootoutInfo& next)
{
    if (!ShowWinnings())
        return;
    GetPanelService().Hide(PanelId());
    FSM_Shootout::FSM().ChangeState("Gameplay_StartNext", next);
    EventManager::Fire(Au_StartShootout{}, this);
}
