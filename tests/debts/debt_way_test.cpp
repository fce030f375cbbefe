/*
 * Plays debts through the screens as a player would and compares what the panels show with what
 * the save holds. GoToTheBook leads from the tabs to the garden's panel; its fight button opens
 * the choice of the team, and Fight goes from there to the results. There Next leads to the choice
 * for the following debt, and Claim leads home. Tests that need no garden start at
 * FSM_Shootout::ChooseTeam or call InstantFights directly. Save().DebtCollectorIndex ties them
 * together: it counts the settled debts and so, from zero, is also the number of the one due.
 */
#include "engine/core/content.h"
#include "engine/core/random.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/debts/debt_collector_service.h"
#include "game/debts/instant_fights.h"
#include "game/debts/panels/ui_debt_collection_node.h"
#include "game/family/cards/reward_widgets.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/hud/hud_navigation.h"
#include "game/mansion/house/mansion_art.h"
#include "game/mansion/house/mansion_room_art.h"
#include "game/mansion/house/mansion_scene.h"
#include "game/missions/mission_service.h"
#include "game/records/game_events.h"
#include "game/shootout/fsm_shootout.h"
#include "game/shootout/panels/pnl_post_combat_results.h"
#include "game/shootout/panels/pnl_pre_shootout.h"
#include "game/state/csv_loader.h"
#include "game/state/flyout_service.h"
#include "game/ui/panels/interstitials.h"
#include "game/ui/widgets/ui_icon_element.h"
#include "tests/mansion/mansion_test.h"
#include "tests/shootout/fight_player.h"

// A player with a strong family, whose mansion is open.
class DebtWayTest : public FightPlayer<MansionTest>
{
protected:
    DebtWayTest()
    {
        Save().hudEnabled = true;
        auto& capos = Service::Get<CapoService>();
        for (const char* who : {"CapoData_017", "CapoData_018", "CapoData_019", "CapoData_020"})
        {
            capos.HireCapo(capos.MakeCapo(Rarity::Epic, 1, who));
            // HireCapo has just put the newcomer at the end of the list, so back() is he; the
            // level must be raised before the next one is hired.
            Save().hiredCapos.back()->Level = 40;
        }
        Run(0.5);
    }

    static DebtCollectorService& Ladder() { return Service::Get<DebtCollectorService>(); }
    static bool IsOpen(PanelID panel) { return Panel(panel).IsOpen(); }
    // Both halves are needed: while the loading panel is open, the state path alone does not count
    // as having arrived.
    bool IsAtHome() const { return StatePath() == "Mansion.Mansion" && !IsOpen(UIPanelIds::Loading); }

    // Ends with the debts panel open and half a second of play behind it. On a save without
    // HasSeenDebtCollector the introductory pages lie over the panel as well, so such a test has
    // to press through them first.
    void GoToTheBook()
    {
        auto tabs = World::Current().Find<HUD_Navigation>(true);
        tabs->SetHUDLocked(false);
        tabs->GetObject().FindChild("Mansion")->Need<Button>().Click();
        RunUntil([&] { return IsAtHome(); });
        Mansion().UnlockRoom(Room(MansionRoomType::Garden));
        World::Current().Find<MansionArt>()->Room(MansionRoomType::Garden).OnSelect();
        RunUntil([&] { return IsOpen(UIPanelIds::Mansion_DebtCollectors); });
        Run(0.5);
    }

    // From the choice of the team to the results, tapping on whatever moves.
    void Fight(ShootoutTeam loser)
    {
        // The choice must already be open with a team in it, since Fight is pressed at once. The
        // team outlasts a fight: the long ladder test presses Strongest once and then comes here
        // 86 times.
        Press(UIPanelIds::Mansion_PreShootout_DC, "Window/Buttons/Fight");
        WaitFor("Gameplay_Main");
        Run(0.3);
        KnockOut(loser);
        // Only a defeat has a screen of its own before the results, and its Lose button has to be
        // pressed to reach them. After that both outcomes take the same way.
        if (loser == ShootoutTeam::PlayersTeam)
        {
            WaitFor("Gameplay_DefeatScreen");
            Run(3.5);
            Press(UIPanelIds::Shootout_Defeat, "Window/Content/Buttons/Lose");
        }
        WaitFor("Gameplay_PostCombatResults");
        auto& results = dynamic_cast<PNL_PostCombatResults&>(Panel(UIPanelIds::Shootout_PostCombatResults_DC));
        // Each check taps once more, so the rewards are skipped forward until Claim appears.
        // Callers can therefore press Claim or Next as soon as Fight returns.
        RunUntil(
            [&]
            {
                results.UI_TapSkip();
                return results.GetObject().FindChild("Window/Buttons/Claim")->IsActive();
            });
    }
};

// "icon_rose 50": what a screen shows of a reward, once the figures have run up.
static std::vector<std::string> ShownRewards(PanelID panel)
{
    std::vector<std::string> shown;
    // Items under a hidden parent are left out. Two screens compare equal only if they show the
    // same pictures with the same amounts in the same order.
    for (const RewardItem* item :
         Service::Get<DunmarrowUIPanelService>().GetPanel(panel).GetObject().FindAll<RewardItem>())
        if (item->GetObject().IsActiveInTree())
            shown.push_back(
                item->GetObject().FindInChildren<UI_IconElement>()->GetObject().FindInChildren<Image>()->PictureName() +
                " " + item->GetObject().FindInChildren<Label>()->Text());
    return shown;
}

TEST_F(DebtWayTest, TheBookPromisesWhatAVictoryBrings)
{
    // Debt 4 pays 10 * (4 + 1) = 50 roses and brings a case, hence the two rewards expected below.
    Save().DebtCollectorIndex = 4; // with a case
    Save().HasSeenDebtCollector = true;
    GoToTheBook();
    Run(2);
    const std::vector<std::string> promised = ShownRewards(UIPanelIds::Mansion_DebtCollectors);
    EXPECT_EQ(promised.size(), 2u);
    Press(UIPanelIds::Mansion_DebtCollectors, "Window/Content/Side/Fight");
    Run(0.3);
    Press(UIPanelIds::Mansion_PreShootout_DC, "Window/Buttons/Strongest");
    Fight(ShootoutTeam::EnemyTeam_1);
    Run(2);
    EXPECT_EQ(ShownRewards(UIPanelIds::Shootout_PostCombatResults_DC), promised);

    struct Commercials : IInterstitials
    {
        // From here to the end of the test, a request for an interstitial lands in this object and
        // fails the test, on the claim as well as on the way home.
        Commercials() { Active = this; }
        void ShowInterstitial(PlacementId, Callback<void()>) override { ADD_FAILURE() << "debts have none"; }
    } commercials;
    Press(UIPanelIds::Shootout_PostCombatResults_DC, "Window/Buttons/Claim");
    RunUntil([&] { return IsAtHome(); });
}

TEST_F(DebtWayTest, HoweverFarHeIsHeFindsHisOwnDebtAgainAfterALookAtAnother)
{
    Save().HasSeenDebtCollector = true;
    Save().DebtCollectorIndex = 43;
    GoToTheBook();
    const SceneObject& book = Panel(UIPanelIds::Mansion_DebtCollectors).GetObject();
    // Finds a card by the name it shows, not by its position, because the cards on view change
    // with the debt. The first match is clicked and ends the search; without a match the test
    // fails.
    auto tap = [&](int debt)
    {
        for (UI_DebtCollectionNode* node : book.FindAll<UI_DebtCollectionNode>())
            if (node->GetObject().FindChild("Area")->Need<Label>().Text() == Ladder().NameOf(debt))
                return node->GetObject().Need<Button>().Click();
        ADD_FAILURE() << "no card of " << debt;
    };
    const Button& fight = book.FindChild("Window/Content/Side/Fight")->Need<Button>();
    // The list takes in the start of the repeating stretch at 80 and the step from 89 to 90. At
    // each stop the card of the following debt must exist too, as it is tapped first.
    for (int debt : {43, 80, 84, 89, 90, 195})
    {
        Ladder().MovePlayerTo(debt);
        Run(0.2);
        tap(debt + 1);
        // Only the debt that is due can be fought: a look at the next one locks the button, and
        // going back to his own must unlock it.
        EXPECT_FALSE(fight.IsInteractable()) << debt;
        tap(debt);
        EXPECT_TRUE(fight.IsInteractable()) << debt;
    }
}

TEST_F(DebtWayTest, FromTheTabThroughThePagesUpTheWholeLadderAndOnForGold)
{
    GoToTheBook();
    // HasSeenDebtCollector was not set here, so the pages come up over the panel and have to be
    // read to the end.
    ASSERT_TRUE(IsOpen(UIPanelIds::Mansion_DebtCollectors_FTUE));
    for (const char* button : {"Next", "Next", "Confirm"})
        Press(UIPanelIds::Mansion_DebtCollectors_FTUE, Format("Window/Content/{0}", button));
    Run(0.5);
    EXPECT_FALSE(IsOpen(UIPanelIds::Mansion_DebtCollectors_FTUE));

    Press(UIPanelIds::Mansion_DebtCollectors, "Window/Close");
    EXPECT_FALSE(World::Current().Find<MansionScene>()->SelectedRoom()) << "he has left the garden";
    Run(0.5);
    World::Current().Find<MansionArt>()->Room(MansionRoomType::Garden).OnSelect();
    Run(0.5);
    Press(UIPanelIds::Mansion_DebtCollectors, "Window/Content/Side/Fight");
    Run(0.3);
    Press(UIPanelIds::Mansion_PreShootout_DC, "Window/Buttons/Strongest");
    // Holds the balance that is expected, not the one that is read; it grows with each debt in the
    // loop and is still the yardstick after the defeat.
    double roses = Balance(CurrencyTypes::Capo);
    // Covers the eighty debts of the fixed stages and the first five of the repeating ones. It
    // stops at the first failure, since a wrong screen would make each later debt fail too.
    for (int debt = 0; debt < 85 && !HasFailure(); ++debt)
    {
        const ShootoutInfo expected = ShootoutInfo::ForDebt(Ladder().GetShootout(debt));
        const auto& choice = dynamic_cast<PNL_PreShootout&>(
            Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::Mansion_PreShootout_DC));
        EXPECT_EQ(choice.Fight().RivalPowerLevel(), expected.RivalPowerLevel()) << debt;
        Fight(ShootoutTeam::EnemyTeam_1);
        EXPECT_EQ(Save().DebtCollectorIndex, debt + 1);
        // The comparison also moves the expected sum on: 10 for debt 0, 20 for debt 1, up to 850
        // for debt 84. GoogleTest evaluates the argument once, so nothing is added twice.
        EXPECT_EQ(Balance(CurrencyTypes::Capo), roses += 10 * (debt + 1));
        Press(UIPanelIds::Shootout_PostCombatResults_DC, "Window/Buttons/Next");
        // No time passes between the two taps. If the second one counted, the next pass would find
        // the wrong rival or the wrong index.
        Pointer::Tap(*Service::Get<DunmarrowUIPanelService>()
                          .GetPanel(UIPanelIds::Shootout_PostCombatResults_DC)
                          .GetObject()
                          .FindChild("Window/Buttons/Next")); // a second fast tap
        Run(0.3);
    }
    // Debts 0 to 79 bring a case at each number ending in 4 or 9, which makes 16, and debt 84
    // brings the seventeenth.
    EXPECT_EQ(Save().briefcases.size(), 17u);

    // The last Next has already opened the choice for debt 85. Losing it must leave the index, the
    // roses and everybody's health as they were.
    Fight(ShootoutTeam::PlayersTeam);
    EXPECT_EQ(Save().DebtCollectorIndex, 85);
    EXPECT_EQ(Balance(CurrencyTypes::Capo), roses);
    for (const auto& capo : Save().hiredCapos)
        EXPECT_EQ(capo->GetCurrentHealthNormalised(), 1) << "a debt hurts nobody";
    Press(UIPanelIds::Shootout_PostCombatResults_DC, "Window/Buttons/Claim");
    // Since the way began at the panel in the garden, it has to end there again; the rounds for
    // gold below are started from it.
    RunUntil([&] { return IsAtHome() && IsOpen(UIPanelIds::Mansion_DebtCollectors); });
    Run(1);

    Give(CurrencyTypes::Hard, 500);
    // A draw of 1 is the worst there is, so no fight against a stronger rival is won by luck while
    // this object lives.
    const FixedRandom neverLucky({1});
    // What is left of the 500 after each round: the price is 40, then 80, then 120 for each later
    // one. The fifth round leaves 20, too little for a sixth.
    for (double gold : {460, 380, 260, 140, 20})
    {
        Press(UIPanelIds::Mansion_DebtCollectors, "Window/Content/Side/Instant");
        Run(0.5);
        Press(UIPanelIds::Mansion_DebtCollectors_InstantFight, "Window/Content/Run");
        EXPECT_EQ(Balance(CurrencyTypes::Hard), gold);
        Run(0.5);
        ASSERT_TRUE(IsOpen(UIPanelIds::Mansion_DebtCollectors_InstantFightRewards));
        Press(UIPanelIds::Mansion_DebtCollectors_InstantFightRewards, "Window/Content/Claim");
        Run(0.5);
    }
    // Taken before the refused round, to show that asking for gold neither settles a debt nor
    // counts as a round of the day.
    const int debts = Save().DebtCollectorIndex;
    Press(UIPanelIds::Mansion_DebtCollectors, "Window/Content/Side/Instant");
    Run(0.5);
    Press(UIPanelIds::Mansion_DebtCollectors_InstantFight, "Window/Content/Run");
    Run(0.5);
    EXPECT_TRUE(IsOpen(UIPanelIds::YesNo)) << "he lacks gold, and is asked";
    EXPECT_EQ(Balance(CurrencyTypes::Hard), 20);
    EXPECT_EQ(Save().DebtCollectorIndex, debts);
    EXPECT_EQ(Save().DebtCollectorInstantFightPremiumToday, 5);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(DebtWayTest, BetweenTwoDebtsHeSeesWhatHeHasWonAndClaimsItOnce)
{
    FSM_Shootout::ChooseTeam(Ladder().GetShootout(0));
    Run(0.5);
    Press(UIPanelIds::Mansion_PreShootout_DC, "Window/Buttons/Strongest");
    Fight(ShootoutTeam::EnemyTeam_1);
    const SceneObject& claim =
        *Panel(UIPanelIds::Shootout_PostCombatResults_DC).GetObject().FindChild("Window/Buttons/Claim");
    EXPECT_EQ(claim.FindInChildren<Label>()->Text(), "Claim");
    const double roses = Balance(CurrencyTypes::Capo);
    // The balance already holds the 10 roses of debt 0, while the seen amount still lags behind by
    // them, because nothing has been claimed yet.
    EXPECT_EQ(CurrencyService::GetSeenCurrency(CurrencyTypes::Capo), roses - 10);
    Press(UIPanelIds::Shootout_PostCombatResults_DC, "Window/Buttons/Next");
    Run(0.5);
    EXPECT_EQ(CurrencyService::GetSeenCurrency(CurrencyTypes::Capo), roses) << "he may train somebody with them";

    Press(UIPanelIds::Mansion_PreShootout_DC, "Window/Close");
    Run(0.5);
    // Closing the choice leads back to the same results. Their reward was taken with Next, so the
    // button only offers to go on, and pressing it must start no second flyout.
    EXPECT_EQ(claim.FindInChildren<Label>()->Text(), "Continue");
    Press(UIPanelIds::Shootout_PostCombatResults_DC, "Window/Buttons/Claim");
    EXPECT_FALSE(FlyoutService::FlyoutsActive());
    RunUntil([&] { return IsAtHome(); });
    EXPECT_EQ(Balance(CurrencyTypes::Capo), roses);
}

TEST_F(DebtWayTest, WhatIsOpenFollowsADeveloperToAnotherDebt)
{
    const PanelID instant = UIPanelIds::Mansion_DebtCollectors_InstantFight;
    Service::Get<DunmarrowUIPanelService>().Show(instant);
    // The panel is open during the move and no time passes before the check, so the new rival has
    // to be shown at once, without reopening.
    Ladder().MovePlayerTo(20);
    EXPECT_EQ(Panel(instant).GetObject().FindChild("Window/Content/Powers/Theirs/Power")->Need<Label>().Text(),
              UvUtils::AbbreviatedString(ShootoutInfo::ForDebt(Ladder().GetShootout(20)).RivalPowerLevel()));
    Service::Get<DunmarrowUIPanelService>().Hide(instant);

    FSM_Shootout::ChooseTeam(Ladder().GetShootout(0));
    Run(0.5);
    Press(UIPanelIds::Mansion_PreShootout_DC, "Window/Buttons/Strongest");
    Fight(ShootoutTeam::EnemyTeam_1);
    Ladder().MovePlayerTo(43);
    const auto nodes = Panel(UIPanelIds::Shootout_PostCombatResults_DC).GetObject().FindAll<UI_DebtCollectionNode>();
    // The debt that is due stands in the middle of the row, with others on both sides of it.
    EXPECT_EQ(nodes.at(nodes.size() / 2)->GetObject().FindChild("Area")->Need<Label>().Text(), Ladder().NameOf(43));
}

TEST_F(DebtWayTest, BetweenTwoDebtsAnEmptyPlaceLeadsNobodyOutOfTheFight)
{
    FSM_Shootout::ChooseTeam(Ladder().GetShootout(0));
    Run(0.5);
    Press(UIPanelIds::Mansion_PreShootout_DC, "Window/Buttons/Strongest");
    Fight(ShootoutTeam::EnemyTeam_1);
    Press(UIPanelIds::Shootout_PostCombatResults_DC, "Window/Buttons/Next");
    Run(0.5);
    // The index counts from zero, so 5 is the city 6 of the message below.
    Save().CityData.CityIndex = 5; // where cases of gear are sold
    Press(UIPanelIds::Mansion_PreShootout_DC, "Window/Team/Slot1");
    Run(0.5);
    Press(UIPanelIds::Mansion_CapoDetails, "Window/Content/Carries/Gear");
    Run(0.5);
    // With the store shut to him here, the empty place answers with a message instead, and he
    // stays in the choice between two fights.
    EXPECT_FALSE(IsOpen(UIPanelIds::Store)) << "its tabs lead elsewhere";
    EXPECT_EQ(Panel(UIPanelIds::Default).GetObject().FindChild("Window/Content/Text")->Need<Label>().Text(),
              "You have none yet. They come in cases, which are sold from city 6 on.");
    Save().CityData.CityIndex = 0;
}

TEST_F(DebtWayTest, WheneverTheGameIsKilledADebtIsSettledAndPaidOrNeither)
{
    Save().DebtCollectorIndex = 4;
    // Debt 4 has to be in the stored save before the fight, for that is the state a game killed
    // too early must come back to.
    SaveGameService::SaveGame();
    Run(0.1);
    const double roses = Balance(CurrencyTypes::Capo);
    FSM_Shootout::ChooseTeam(Ladder().GetShootout(4));
    Run(0.5);
    SendStrongest(UIPanelIds::Mansion_PreShootout_DC);
    Run(1);
    KnockOut(ShootoutTeam::EnemyTeam_1);
    const int settled = KillAtEachFrame(
        [&]
        {
            // Two states are allowed after a kill: index 4 with nothing paid, or index 5 with 50
            // roses and one case. Any mixture, such as roses without the index, fails here.
            const bool isSettled = Save().DebtCollectorIndex == 5;
            EXPECT_EQ(Balance(CurrencyTypes::Capo), roses + (isSettled ? 50 : 0));
            EXPECT_EQ(Save().briefcases.size(), isSettled ? 1u : 0u);
            return isSettled;
        });
    EXPECT_GE(settled, 4);
}

TEST_F(DebtWayTest, ARoundIsPaidForWonAndCountedInOneStep)
{
    Save().DebtCollectorIndex = 4;
    Give(CurrencyTypes::Hard, 100);
    SaveGameService::SaveGame();
    Run(0.1);
    const double roses = Balance(CurrencyTypes::Capo);
    // A listener that throws must neither stop the round nor undo it: the call still returns true
    // and everything below is paid.
    EventManager::Listen<OnInstantFightComplete>([] { throw InvalidOperationError("somebody is surprised"); });
    ASSERT_TRUE(InstantFights::RunHardCurrencyFights());
    EXPECT_EQ(Save().DebtCollectorIndex, 14);
    // 120 minutes of the rate there, and ten minutes of it for each debt
    EXPECT_EQ(Balance(CurrencyTypes::Capo), roses + 5 * 120 + 10 * (5 + 6 + 7 + 8 + 9 + 10 + 11 + 12 + 13 + 14));
    // Of the debts 4 to 13, only 4 and 9 bring a case.
    EXPECT_EQ(Save().briefcases.size(), 2u);
    const double after = Balance(CurrencyTypes::Capo);
    const int paid = KillAtEachFrame(
        [&]
        {
            // The price of 40 out of 100 tells which side of the step the save is on. Index, roses
            // and the day's count have to agree with it after each kill.
            const bool isPaid = Balance(CurrencyTypes::Hard) == 60;
            EXPECT_EQ(Save().DebtCollectorIndex, isPaid ? 14 : 4);
            EXPECT_EQ(Balance(CurrencyTypes::Capo), isPaid ? after : roses);
            EXPECT_EQ(Save().DebtCollectorInstantFightPremiumToday, isPaid);
            return isPaid;
        });
    EXPECT_GE(paid, 4);
}

TEST_F(DebtWayTest, AMissionThatAsksForVictoriesCountsThoseOfARound)
{
    std::string missions = *Content::ReadText("tables/Mission_City_01.csv");
    const std::string first = "101,Unlock_Building_X,0";
    // Turns the first mission into one that asks for 20 victories. Should the row ever change in
    // the table, find returns npos and replace throws, so the test cannot pass on an unchanged
    // table.
    missions.replace(missions.find(first), first.size(), "101,Win_Shootout,20");
    CSVLoader::AssignRemoteCSVs("Mission_City_01", missions);
    // Missions already handed out must go, so that the altered row is the one picked up after the
    // start.
    Save().CityData.CurrentCity().activeMissions.clear();
    Give(CurrencyTypes::Hard, 40);
    SaveGameService::SaveGame();
    Run(0.1);
    auto won = []
    {
        for (const MissionRef& mission : Service::Get<MissionService>().GetActiveMissions())
            if (mission->Id == "101")
                return Service::Get<MissionService>().GetProgress(*mission).current;
        // Tells a mission that is not active from one that stands at 0.
        return -1.0;
    };
    Start();
    RunUntil([&] { return IsInCity(); });
    EXPECT_EQ(won(), 0);
    InstantFights::RunHardCurrencyFights();
    EXPECT_EQ(won(), 10);
    // The comma runs the 0.1 seconds first and only then keeps the save, so the game starts again
    // from a save that already holds the round.
    StartFrom((Run(0.1), KeepSave()));
    EXPECT_EQ(won(), 10) << "in the same save";
    CSVLoader::ResetLoadedCSVs();
}

TEST_F(DebtWayTest, ARoundEndsWithTheFirstWhoStandsUpToThem)
{
    // Gives how many of three debts in a row are won from a given one on, with the same draw for
    // each fight: 0 is the best luck, 1 the worst. The random source is fixed until the lambda
    // returns.
    auto debtsWon = [](int debt, double luck)
    {
        Save().DebtCollectorIndex = debt;
        const FixedRandom random({luck});
        return Ladder().RunInstantFight(3);
    };
    const double power = PowerLevelService::GetBestPossiblePowerLevel().powerLevel;
    auto rivals = [](int debt) { return ShootoutInfo::ForDebt(Ladder().GetShootout(debt)).RivalPowerLevel(); };
    // The search ends because rivals grow stronger with the number. At least 2 is needed below,
    // where a round starts two debts earlier.
    int even = 0; // the first who is stronger than they
    while (rivals(even) <= power)
        ++even;
    ASSERT_GE(even, 2);
    EXPECT_EQ(debtsWon(0, 1), 3) << "whoever is stronger needs no luck";
    // The debts even - 2 and even - 1 are won by strength alone; the third, even, needs luck, and
    // a draw of 1 gives none.
    EXPECT_EQ(debtsWon(even - 2, 1), 2);
    EXPECT_EQ(debtsWon(even, 0), 3);
    // Below a quarter of the rival's power even the best draw loses, so the round ends with its
    // first fight.
    EXPECT_LT(power / rivals(110), 0.25);
    EXPECT_EQ(debtsWon(110, 0), 0) << "no luck helps against so many";

    auto shownAt = [](int debt)
    {
        // The index is written straight into the save, past MovePlayerTo, so the panel is shown
        // anew for each debt.
        Save().DebtCollectorIndex = debt;
        Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Mansion_DebtCollectors_InstantFight);
        std::string powers;
        for (const char* side : {"Ours", "Theirs"})
            powers += Panel(UIPanelIds::Mansion_DebtCollectors_InstantFight)
                          .GetObject()
                          .FindChild(Format("Window/Content/Powers/{0}/Power", side))
                          ->Need<Label>()
                          .Text() +
                      " ";
        Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::Mansion_DebtCollectors_InstantFight);
        return powers;
    };
    for (int debt : {0, 110})
        EXPECT_EQ(shownAt(debt),
                  Format("{0} {1} ", UvUtils::AbbreviatedString(power), UvUtils::AbbreviatedString(rivals(debt))));

    Save().DebtCollectorIndex = 110;
    // With nobody hired no debt can be won, which leaves only the part of the reward that is paid
    // for time.
    Save().hiredCapos.clear();
    const double roses = Balance(CurrencyTypes::Capo);
    for (int watched = 0; watched < 3; ++watched)
        InstantFights::RunRewardedAdFights();
    // At index 110 the rate is 111, and each of the three rounds pays 30 minutes of it: 3 * 30 *
    // 111 = 9990.
    EXPECT_EQ(Balance(CurrencyTypes::Capo), roses + 3 * 30 * 111) << "for the walk";
    EXPECT_EQ(Save().DebtCollectorIndex, 110);
    Save().DebtCollectorInstantFightPremiumToday = 7;
    // However many rounds were bought that day, the price stays at 120; the new day sets it back
    // to 40.
    EXPECT_EQ(InstantFights::HardCurrencyCost(), 120);
    EventManager::Fire(OnNewDayEvent{}, std::string("midnight"));
    EXPECT_EQ(InstantFights::HardCurrencyCost(), 40);
}
