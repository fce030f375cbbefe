#pragma once

#include "game/shootout/settled_fight.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class RewardItem;
class UI_InventoryItem;
class UILocLabelTextMesh;

// "Shootout/PostCombatResults": how a fight ended. A banner, the player's people one after the other, then what he has
// won; each tap skips one step. All of it is his already: when he claims it, his counters run up.
class PNL_PostCombatResults : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_PostCombatResults>& c);

    using Team = std::vector<std::shared_ptr<Capo>>;
    void ApplyShootoutResults(SettledFight newFight, Team newTeam);

    void OnClaim();
    void OnRewardedVideo(); // he has watched it, and wins the same once more
    void UI_TapSkip() { skipped = true; }

protected:
    void OnHideCalled() override;
    void OnUpdate() override;
    bool CountWinnings();                          // his counters run up; false when they have done so before
    bool BeginLeaving();                           // false when he is on his way already: a second fast tap
    void NameClaimButton(bool hasWinnings);        // or he just goes on
    virtual bool HasMore() const { return false; } // another fight may follow at once
    bool Victory() const { return fight.result.Result; }
    virtual void LeaveVictory(); // after a commercial
    void Leave();

private:
    Task<> EOR_Sequence();
    Task<> WaitOrSkip(double seconds);
    void HideRewards();
    void ShowRewards();
    void ShowAdvice();
    Task<> LeaveLater();

    Ref<SceneObject> victoryScreen;
    Ref<SceneObject> defeatScreen;
    Ref<UILocLabelTextMesh> adviceText; // after a defeat: what would help
    std::vector<Ref<UI_InventoryItem>> teamMemberElements;
    std::vector<Ref<SceneObject>> healingGlows; // behind them; none after debts, which hurt nobody
    Ref<SceneObject> rewardsParent;
    Ref<RewardItem> rewardTemplate;
    Ref<SceneObject> claimButton;
    Ref<SceneObject> rewardedVideoButton;
    Ref<SceneObject> nextFightButton; // of debts
    Ref<SceneObject> skipper;         // takes taps wherever there is no button
    float victoryScreenDelay = 1.2f;
    float capoDelayTime = 0.25f;

    SettledFight fight;
    Team team; // the strongest first
    bool skipped = false;
    double beginsToListen = 0; // from then on taps press buttons; before, they skip
    bool areCounted = false;
    bool isLeaving = false;
    Task<> sequence;
};

// "Shootout/PostCombatResults_DC": after a debt, the next one may follow without a way home.
class PNL_PostCombatResults_DC : public PNL_PostCombatResults
{
public:
    static void Describe(Class<PNL_PostCombatResults_DC>& c);

    void UI_NextShootout();

protected:
    bool HasMore() const override { return Victory() && IDebtLadder::Active; }
    void LeaveVictory() override { Leave(); }

private:
    void OnNextFight(const ShootoutInfo& next);
};
