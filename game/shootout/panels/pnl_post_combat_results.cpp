/*
 * Presents the end of a fight in timed steps, then lets the player leave. ApplyShootoutResults()
 * stores the fight and the team and starts EOR_Sequence(), which brings up the people, the
 * winnings or some advice, and the buttons at last. A tap on the skipper ends only the wait that
 * is running. Two flags guard the end: areCounted marks that the counters have run up, and
 * isLeaving lets a single way out be taken. The variant for debts can go straight on to another
 * fight.
 */
#include "game/shootout/panels/pnl_post_combat_results.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/templates.h"
#include "game/ads/ad_service.h"
#include "game/backend/remote_config_service.h"
#include "game/family/cards/reward_widgets.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/belongings.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/weapon_data.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/records/bundle_reveal_data.h"
#include "game/shootout/fsm_shootout.h"
#include "game/state/currency_service.h"
#include "game/state/openings.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/interstitials.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/ui_button_audio_trigger.h"

#include <algorithm>
#include <limits>

DESCRIBE(PNL_PostCombatResults)
{
    using T = PNL_PostCombatResults;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(victoryScreen, defeatScreen, adviceText, teamMemberElements, healingGlows, rewardsParent, rewardTemplate,
           claimButton, rewardedVideoButton, nextFightButton, skipper, victoryScreenDelay, capoDelayTime);
    c.Operation("OnClaim", &T::OnClaim);
    c.Operation("OnRewardedVideo", &T::OnRewardedVideo);
    c.Operation("UI_TapSkip", &T::UI_TapSkip);
}

void PNL_PostCombatResults::ApplyShootoutResults(SettledFight newFight, Team newTeam)
{
    fight = std::move(newFight);
    // The panel can be used for one fight after another, so both flags must start anew.
    areCounted = isLeaving = false;
    // Advice() relies on this order when it takes the last one for the weakest.
    team = PowerLevelService::StrongestFirst(std::move(newTeam));
    if (Victory())
        EventManager::FireGuarded(Au_ShootoutResultsWin{}, this);
    else
        EventManager::FireGuarded(Au_ShootoutResultsLose{}, this);
    // Comes last, because the sequence reads the fight and the team.
    sequence = EOR_Sequence();
}

void PNL_PostCombatResults::OnHideCalled()
{
    // Otherwise a sequence cut short by hiding would go on to bring up cards and buttons.
    sequence.Stop();
    DunmarrowUIPanel::OnHideCalled();
}

// They recover while he looks.
void PNL_PostCombatResults::OnUpdate()
{
    // Where shootouts reset health, there is nothing to recover from, and no glow is shown.
    const bool hasWounds = !RemoteConfigService::City_Shootouts_Reset_Health();
    // There must be a card for each glow. A glow waits for its card to appear, and i is checked
    // against the team before team[i] is read.
    for (size_t i = 0; i < healingGlows.size(); ++i)
        healingGlows[i]->SetActive(hasWounds && teamMemberElements[i]->GetObject().IsActive() && i < team.size() &&
                                   team[i]->GetCurrentHealthNormalised() < 1);
}

// Step by step

Task<> PNL_PostCombatResults::WaitOrSkip(double seconds)
{
    // Forgets an earlier tap, so that one tap skips one wait and not the following ones too.
    skipped = false;
    const double end = Time::Now() + seconds;
    Task<> wait = WaitUntil([this, end] { return skipped || Time::Now() >= end; });
    co_await wait;
    // EOR_Sequence() waits for this moment before it brings up the buttons. After a skip at 10.0
    // they come no earlier than 10.8; if the sequence gets to its end at 10.3, it waits another
    // 0.5.
    if (skipped)
        beginsToListen = Time::Now() + 0.8;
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
    // Clears away what an earlier fight has left here.
    HideRewards();
    rewardedVideoButton->SetActive(false);
    claimButton->SetActive(false);
    NameClaimButton(Victory());
    nextFightButton->SetActive(false);
    skipper->SetActive(true);
    co_await WaitOrSkip(victoryScreenDelay);

    // If the team is larger than the row of cards, the strongest are shown.
    for (size_t i = 0; i < std::min(team.size(), teamMemberElements.size()); ++i)
    {
        teamMemberElements[i]->GetObject().SetActive(true);
        teamMemberElements[i]->Refresh(team[i]).Forget();
        EventManager::FireGuarded(Au_ShootoutComplete{}, this); // a stamp
        co_await WaitOrSkip(capoDelayTime);
    }
    if (Victory())
        ShowRewards();
    co_await WaitOrSkip(capoDelayTime);
    // Quick taps that have hurried it don't press what comes up below the finger.
    const double rest = beginsToListen - Time::Now();
    co_await Delay(rest);
    skipper->SetActive(false);
    claimButton->SetActive(true);
    nextFightButton->SetActive(HasMore());
    // Offered only if there is something to repeat, so a fight without winnings has no such
    // button.
    rewardedVideoButton->SetActive(!fight.winnings.empty() && Openings::IsOpen(Feature::DoubleWinnings));
    EventManager::FireGuarded("FTUE_Results", this);
}

void PNL_PostCombatResults::NameClaimButton(bool hasWinnings)
{
    claimButton->FindInChildren<UILocLabelTextMesh>()->Set(hasWinnings ? "Claim" : "Button_Continue");
    claimButton->Need<UI_Button_AudioTrigger>().uISoundType = hasWinnings ? UISoundType::UI_Claim : UISoundType::UI_In;
}

void PNL_PostCombatResults::HideRewards()
{
    for (const Ref<SceneObject>& reward : rewardsParent->Children())
        reward->Destroy();
}

void PNL_PostCombatResults::ShowRewards()
{
    // A rewarded video calls this a second time, and the old cards would otherwise stay beside the
    // new ones.
    HideRewards();
    for (const RewardObject& reward : fight.winnings)
        Instantiate(rewardTemplate, rewardsParent.Get()).Show(reward);
}

// Advice after a defeat: the one thing that helps most

// Somebody who could have come along, and how strong he is.
struct Reserve
{
    std::shared_ptr<Capo> capo; // null when nobody could
    double power = 0;
};

static Reserve FindReserve(const PNL_PostCombatResults::Team& team, double (*powerOf)(Capo&))
{
    Reserve strongest;
    // The measure of strength is passed in, so the same search serves for today's power and for
    // the power after training. The first one found is taken whatever his power, even 0; after
    // that only a stronger one replaces him.
    for (const std::shared_ptr<Capo>& capo : CapoService::HiredCapos())
        if (capo->CanFight() && !UvUtils::Contains(team, capo))
            if (const double power = powerOf(*capo); !strongest.capo || power > strongest.power)
                strongest = {capo, power};
    return strongest;
}

// If he got all the roses that the player has.
static double PowerWithRoses(Capo& capo)
{
    // A copy is trained, so neither the real capo nor the player's currency is touched.
    Capo later = capo;
    double roses = CurrencyService::GetCurrency(CurrencyTypes::Capo);
    const int highest = Service::Get<CapoService>().Settings().GetMaxLevel(capo.rankIndex);
    // Buys levels while the money lasts and the rank allows. With 100 roses and costs of 30, 40
    // and 50 he gains two levels: 70 are left, then 30, which is less than 50.
    for (double cost = 0; later.Level < highest && (cost = later.CurrentLevelUpCost()) <= roses; ++later.Level)
        roses -= cost;
    return PowerLevelService::GetCapoPowerLevel(later);
}

// A gun that nobody carries, and that is better than one of theirs.
static ThingRef FindSpareGun(const PNL_PostCombatResults::Team& team)
{
    // Starts at the largest number, so that no gun is suggested for an empty team.
    int power = std::numeric_limits<int>::max();
    for (const std::shared_ptr<Capo>& capo : team)
        power = std::min(power, capo->GetWeaponData()->PowerAtLevel(capo->EquippedWeapon->level));
    ThingRef best;
    // The bar rises with each find, so the best spare gun remains. If the team's weakest gun has
    // 40, spares of 45 and 60 lead to the one of 60, and a spare of exactly 40 isn't suggested.
    for (const ThingRef& gun : Belongings::All(CardRewardType::Weapon))
        if (Belongings::IsOwned(*gun) && !Belongings::CarrierOf(*gun) && Belongings::PowerOf(*gun) > power)
        {
            best = gun;
            power = Belongings::PowerOf(*gun);
        }
    return best;
}

// "Vera Lanza, Tino Marrow"
static LocSubstring Listed(std::vector<LocSubstring> names)
{
    // Builds only a pattern, such as \"[0], [1]\" for two names. The names go along as its
    // parameters, so that the whole list can itself fill one gap in the advice.
    std::vector<std::string> places;
    for (size_t i = 0; i < names.size(); ++i)
        places.push_back(Format("[{0}]", i));
    return {Join(places, ", ", std::identity()), std::move(names)};
}

static LocStruct Advice(const PNL_PostCombatResults::Team& team, int places)
{
    // The checks run from the simplest help to the slowest, and the first that applies is the
    // answer: a free place, a spare gun, somebody stronger at home, and only then training.
    const Reserve reserve = FindReserve(team, &PowerLevelService::GetCapoPowerLevel);
    if (reserve.capo && int(team.size()) < places)
        return {"Results_FreePlace", {NameOf(*reserve.capo)}};
    if (const ThingRef gun = FindSpareGun(team))
        return {"Results_FreeGun", {gun->NameLocId()}};
    // The last of the team is the weakest, thanks to the sorting in ApplyShootoutResults().
    // Without a team, anybody with power above 0 is better.
    const double weakest = team.empty() ? 0 : PowerLevelService::GetCapoPowerLevel(*team.back());
    if (reserve.power > weakest)
        return {"Results_StrongerAtHome", {NameOf(*reserve.capo)}};
    std::vector<LocSubstring> names;
    for (const std::shared_ptr<Capo>& capo : team)
        if (capo->CanLevelUp() || capo->CanRankUp())
            names.push_back(NameOf(*capo));
    // He is no stronger than the weakest today, or the check above would have returned, but he
    // would be after training.
    if (const Reserve trained = FindReserve(team, &PowerWithRoses); trained.power > weakest)
        names.push_back(NameOf(*trained.capo));
    if (names.empty())
        return "Results_Defeat_Body";
    return {"Results_CanImprove", {Listed(std::move(names))}};
}

void PNL_PostCombatResults::ShowAdvice()
{
    adviceText->Set(Advice(team, fight.places));
}

void PNL_PostCombatResults::OnRewardedVideo()
{
    // Counts from 1 because the winnings have been paid once already: a multiplier of 3 pays twice
    // more, and 1 pays nothing.
    for (int times = 1; times < AdService::Settings().rewardedVideoCurrencyMultiplier; ++times)
        fight.PayAgain();
    rewardedVideoButton->SetActive(false);
    ShowRewards();
    // If the counters have run up before the video, nobody else would show the new gain. Otherwise
    // OnClaim() does it later.
    if (areCounted) // he couldn't wait
        Service::Get<CurrencyService>().ShowUnseenGains();
}

// Claiming

bool PNL_PostCombatResults::CountWinnings()
{
    // Runs at each call, so gains since the last one are shown too. Only the answer tells the
    // first call from later ones.
    Service::Get<CurrencyService>().ShowUnseenGains();
    return !std::exchange(areCounted, true);
}

bool PNL_PostCombatResults::BeginLeaving()
{
    return !std::exchange(isLeaving, true);
}

void PNL_PostCombatResults::OnClaim()
{
    // The flag is set before any waiting begins, so taps during LeaveLater() do nothing.
    if (!BeginLeaving())
        return;
    // After a defeat there is nothing to count. After UI_NextShootout() it has been done. Both
    // ways leave at once, without flying rewards or LeaveVictory().
    if (!Victory() || !CountWinnings())
        return Leave();
    for (const RewardItem* reward : rewardsParent->FindAll<RewardItem>())
        reward->Fly();
    Run(LeaveLater());
}

// Once the money has arrived.
Task<> PNL_PostCombatResults::LeaveLater()
{
    claimButton->SetActive(false);
    nextFightButton->SetActive(false);
    rewardedVideoButton->SetActive(false);
    // Time for the rewards to fly, which a tap on the skipper can cut short; without winnings
    // there is no wait.
    const double seconds = fight.winnings.empty() ? 0 : 1.4;
    skipper->SetActive(true);
    co_await WaitOrSkip(seconds);
    LeaveVictory();
}

void PNL_PostCombatResults::LeaveVictory()
{
    // Leave() is handed over to be called back, so the panel stays until then.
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
    if (!HasMore())
        return;
    CountWinnings(); // he may train somebody first
    // The winnings have been counted, so the button no longer offers a claim.
    NameClaimButton(false);
    // isLeaving isn't set yet: if he closes the choice of a team without a fight, he can still
    // leave by the claim button.
    FSM_Shootout::ChooseTeam(IDebtLadder::Active->GetShootout(SaveGameService::SaveData().DebtCollectorIndex),
                             {this, &PNL_PostCombatResults_DC::OnNextFight});
}

void PNL_PostCombatResults_DC::OnNextFight(const ShootoutInfo& next)
{
    // If he has begun to leave in the meantime, the next fight doesn't start.
    if (!BeginLeaving())
        return;
    GetPanelService().Hide(PanelId());
    FSM_Shootout::FSM().ChangeState("Gameplay_StartNext", next);
    EventManager::FireGuarded(Au_StartShootout{}, this);
}
