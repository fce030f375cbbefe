/*
 * Plays the opening of cases, the store and the claiming of rewards from the outside: it presses
 * buttons found by their path in a panel, lets frames pass, and checks open panels, the save and
 * the error log. A reward is paid into the save first and shown afterwards. The reveal then deals
 * its cards, introduces newcomers in windows of their own, and is closed by a claim or a tap,
 * after which the flyouts start. Calls without a run between them fall into the same frame, which
 * is how double presses are tested.
 */
#include "engine/sound/sound.h"
#include "engine/ui/button.h"
#include "engine/ui/input.h"
#include "engine/ui/label.h"
#include "game/city/city_overview_service.h"
#include "game/city/offerwall_gold.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/panels/capo_panel.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/records/audio_cues.h"
#include "game/records/game_events.h"
#include "game/state/currency_service.h"
#include "game/state/flyout_service.h"
#include "game/store/panels/case_popups.h"
#include "game/store/panels/pnl_pack_contents.h"
#include "game/store/panels/pnl_store.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "tests/family/capo_test.h"

// Opens cases as a player does, by their buttons.
class CasesTest : public NewPlayerTest
{
protected:
    // Asked for anew at every call, since a test may replace the whole program and its services
    // with it.
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static bool IsOpen(PanelID id) { return Panels().PanelIsActive(id); }
    // An empty path presses the panel itself, which is how a tap anywhere on a reveal is made. The
    // button must be active along with its parents, or the player couldn't reach it. A missing
    // button ends this function but not the test that called it, because ASSERT returns from the
    // current function alone.
    static void Press(PanelID panel, const std::string& path)
    {
        SceneObject* button =
            path.empty() ? &Panels().GetPanel(panel).GetObject() : Panels().GetPanel(panel).GetObject().FindChild(path);
        ASSERT_TRUE(button) << path;
        EXPECT_TRUE(button->IsActiveInTree()) << path;
        button->Need<Button>().Click();
    }
    // The button is looked up once, before the first click can close its panel. Both clicks land
    // in the same frame, and callers check that the second one has no effect. Unlike Press it
    // doesn't ask whether the button is visible.
    static void PressTwice(PanelID panel, const std::string& path)
    {
        Ref<Button> button(&Panels().GetPanel(panel).GetObject().FindChild(path)->Need<Button>());
        button->Click();
        button->Click();
    }
    // Puts an unopened case into the inventory. What goes through RewardService::Pay and
    // CaseReveal::ShowBundle is shown without such a case.
    static void Give(EBriefcaseType type)
    {
        Service::Get<InventoryService>().AddBriefcase({RewardService::GetShootoutReward_BriefCase(type)});
    }
    // Sets the city without a purchase. The index counts from 0, so GoToCity(1) leads to the
    // second city.
    void GoToCity(int index)
    {
        Service::Get<CityOverviewService>().SetCity(index);
        RunUntil([&] { return IsInCity(); });
        Save().hudEnabled = true;
    }
    // The claim button appears when the cards are dealt, so it serves as the sign for it.
    static bool AreCardsDealt(PanelID panel)
    {
        return Panels().GetPanel(panel).GetObject().FindChild("Stage/Claim")->IsActive();
    }
    // Whoever is new introduces himself before.
    void GreetUntil(const std::function<bool()>& condition)
    {
        // The newcomer's window is hidden before the condition is asked, so this can't be used to
        // wait for that window itself; tests that do so call RunUntil. If another newcomer
        // follows, a later step closes his window as well.
        RunUntil(
            [&]
            {
                if (IsOpen(UIPanelIds::Mansion_NewCapo))
                    Panels().Hide(UIPanelIds::Mansion_NewCapo);
                return condition();
            });
    }
    void WaitForCards(PanelID panel)
    {
        GreetUntil([&] { return AreCardsDealt(panel); });
    }
};

TEST_F(CasesTest, InTheFirstCityACaseOpensByItselfAndNobodyTapsItAway)
{
    Give(EBriefcaseType::Silver);
    RunUntil([] { return IsOpen(UIPanelIds::ItemOpening); });
    EXPECT_TRUE(Save().briefcases.empty());
    EXPECT_GT(Save().characterShards.size(), 0u) << "all of it is his before he sees anything";
    // Times count from the opening of the panel: the tap at 0.5 is ignored, as the check at 0.8
    // shows, and the tap at 1.3 is taken. It speeds up the cards but must not close the panel.
    Run(0.5);
    Press(UIPanelIds::ItemOpening, "");
    Run(0.3);
    EXPECT_FALSE(AreCardsDealt(UIPanelIds::ItemOpening)) << "too early";
    Run(0.5);
    Press(UIPanelIds::ItemOpening, ""); // shows all cards
    Run(0.1);
    EXPECT_TRUE(IsOpen(UIPanelIds::ItemOpening));
    WaitForCards(UIPanelIds::ItemOpening);
    // The second case arrives while the first is still on show. The double press claims the first,
    // and its second click must not touch the next case, which opens by itself some frames later.
    Give(EBriefcaseType::Silver);
    PressTwice(UIPanelIds::ItemOpening, "Stage/Claim");
    EXPECT_FALSE(IsOpen(UIPanelIds::ItemOpening));
    GreetUntil([] { return IsOpen(UIPanelIds::ItemOpening); });
    EXPECT_TRUE(Save().briefcases.empty()) << "and so does the next one";
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(CasesTest, AfterASkipCardsAreSeenAtOnceAndCountedUpOnceMore)
{
    GoToCity(1);
    int cues = 0;
    EventManager::Listen<Au_BriefcaseItemReveal>([&] { ++cues; });
    for (bool skips : {false, true})
    {
        cues = 0;
        // A bundle of currencies alone is shown in ItemOpening_Equipment, one with character cards
        // in ItemOpening.
        CaseReveal::ShowBundle(Service::Get<RewardService>().Pay(
            {.amountCurrencies = {{CurrencyTypes::Soft, 5000}, {CurrencyTypes::Hard, 3}}}, {.name = "Test"}));
        Run(0.2);
        if (skips)
        {
            // With a skip the taps come at 0.2 and 0.6. The first deals the cards, and the second
            // is too soon to close the panel. At 0.9 the claim button is there, whereas without a
            // skip it is still missing at 0.5.
            Press(UIPanelIds::ItemOpening_Equipment, "");
            Run(0.4);
            Press(UIPanelIds::ItemOpening_Equipment, "");
            EXPECT_TRUE(IsOpen(UIPanelIds::ItemOpening_Equipment)) << "he has hardly seen them";
        }
        Run(0.3);
        EXPECT_EQ(AreCardsDealt(UIPanelIds::ItemOpening_Equipment), skips);
        Run(4);
        // Without a skip three cues are heard. A skip shows the cards at once and counts them up
        // again afterwards, so the three are heard twice, 2 * 3 = 6.
        EXPECT_EQ(cues, skips ? 6 : 3);
        EXPECT_GT(Sound::Find("BRIEFCASE_BriefcaseItemReveal")->volume, 0) << "of the second case, too";
        Press(UIPanelIds::ItemOpening_Equipment, "");
        EXPECT_FALSE(IsOpen(UIPanelIds::ItemOpening_Equipment));
    }
}

TEST_F(CasesTest, ACardTurnsOverBeforeItsFileOpens)
{
    GoToCity(1);
    // The second pass needs somebody else, because whoever was paid in the first is no newcomer
    // any more.
    for (auto [who, skips] : {std::pair("CapoData_005", false), {"CapoData_006", true}})
    {
        CapoCardReward cards;
        cards.capoId = who;
        cards.quantity = 20;
        CaseReveal::ShowBundle(Service::Get<RewardService>().Pay({.capoCards = {cards}}, {.name = "Test"}));
        Run(0.2);
        if (skips)
            Press(UIPanelIds::ItemOpening, "");
        RunUntil([] { return IsOpen(UIPanelIds::Mansion_Dossier); });
        // The file must not open before the cards are dealt, skipped or not. It is followed by the
        // newcomer's window, which is hidden before the tap on the reveal below.
        EXPECT_TRUE(AreCardsDealt(UIPanelIds::ItemOpening));
        RunUntil([] { return IsOpen(UIPanelIds::Mansion_NewCapo); });
        Panels().Hide(UIPanelIds::Mansion_NewCapo);
        Press(UIPanelIds::ItemOpening, "");
        Run(0.5);
        EXPECT_FALSE(IsOpen(UIPanelIds::ItemOpening));
    }
}

TEST_F(CasesTest, ACardTellsWhoIsNewAndWhoNeedsMoreCards)
{
    GoToCity(1);
    BundleRevealData content;
    for (const auto& [who, cards] : {std::pair("CapoData_001", 5), {"CapoData_003", 5}, {"CapoData_005", 20}})
        content.capoCards.push_back(CapoCardReward{{{cards}, false}, who});
    // Has to come before Pay, which puts the cards into the save at once; afterwards old and new
    // belongings couldn't be told apart.
    CaseReveal::NoteBelongings();
    CaseReveal::ShowBundle(Service::Get<RewardService>().Pay(content, {.name = "Test"}));
    RunUntil([] { return IsOpen(UIPanelIds::Mansion_Dossier); });
    // Marks are joined per name, so a card that showed both would read LockNewcomer and fail, and
    // a card without a mark leaves no entry. Of the three people one is known already, one gets 5
    // cards, too few to join, and one gets 20, which is enough.
    std::map<std::string, std::string> marks;
    for (const auto& card : Panels().GetPanel(UIPanelIds::ItemOpening).GetObject().FindChild("Stage/Cards")->Children())
        for (const char* mark : {"Lock", "Newcomer"})
            if (card->FindChild("Card")->FindChild(mark)->IsActiveInTree())
                marks[card->FindChild("Card/Name")->Need<Label>().Text()] += mark;
    const std::map<std::string, std::string> expected{{"Poppy Rusk", "Lock"}, {"Bruno Slate", "Newcomer"}};
    EXPECT_EQ(marks, expected) << "Tino has been there all along";
}

TEST_F(CasesTest, WhoeverLeavesACaseForTheStoreMeetsTheOtherNewcomersLaterAndThenHisThingsFly)
{
    GoToCity(2);
    const auto isSomebodyThere = []
    { return IsOpen(UIPanelIds::Mansion_Dossier) || IsOpen(UIPanelIds::Mansion_NewCapo); };
    for (const bool opensAnother : {false, true})
    {
        SCOPED_TRACE(opensAnother);
        // Two newcomers share a bundle, so that one is still waiting when the player walks off.
        // The second pass takes other people, since those of the first are known by then. The 15
        // of hard currency give the flyouts something to carry.
        BundleRevealData content{.amountCurrencies = {{CurrencyTypes::Hard, 15}}};
        for (const char* who :
             {opensAnother ? "CapoData_002" : "CapoData_005", opensAnother ? "CapoData_004" : "CapoData_006"})
            content.capoCards.push_back(CapoCardReward{{{20}, false}, who});
        // This case is for the store, where the second pass opens it.
        Give(EBriefcaseType::Silver);
        CaseReveal::ShowBundle(Service::Get<RewardService>().Pay(content, {.name = "Test"}));
        RunUntil([] { return IsOpen(UIPanelIds::Mansion_NewCapo); });
        Run(0.5);
        // The weapon leads to the store and so breaks off the introductions. The first newcomer
        // has left the queue by then, the other stays in it, and the flyouts hold back meanwhile.
        Press(UIPanelIds::Mansion_NewCapo, "Window/Content/Carries/Weapon");
        Run(3);
        EXPECT_TRUE(IsOpen(UIPanelIds::Store));
        EXPECT_FALSE(isSomebodyThere());
        EXPECT_FALSE(FlyoutService::FlyoutsActive());
        EXPECT_EQ(Save().CapoRevealQueue.size(), 1u);
        if (opensAnother)
        {
            Panels().GetPanel<PNL_Store>(UIPanelIds::Store).NavigateToBriefcase(EBriefcaseTypes::Leather);
            Press(UIPanelIds::Store, "Window/Content/Counter/Goods/Row/Silver/Open");
            WaitForCards(UIPanelIds::ItemOpening);
            // The newcomer who was left behind is met during the reveal of the new case. Even when
            // the queue is empty the flyouts wait for the claim.
            GreetUntil([&] { return Save().CapoRevealQueue.empty() && !isSomebodyThere(); });
            EXPECT_FALSE(FlyoutService::FlyoutsActive());
            Press(UIPanelIds::ItemOpening, "Stage/Claim");
        }
        else
        {
            // Without another case it is closing the store that brings the second newcomer, and
            // hiding his window lets the flyouts go.
            Panels().Hide(UIPanelIds::Store);
            RunUntil([] { return IsOpen(UIPanelIds::Mansion_NewCapo); });
            EXPECT_FALSE(FlyoutService::FlyoutsActive());
            Panels().Hide(UIPanelIds::Mansion_NewCapo);
        }
        Run(0.5);
        EXPECT_TRUE(FlyoutService::FlyoutsActive());
        // Time for the flyouts to end, as the next pass expects none at first.
        Run(3);
    }
    EXPECT_EQ(log.Errors(), "");
}

// He has left somebody's file for the store, and it stands open below.
TEST_F(CasesTest, AnOpenFileBelowTheStoreHidesNobodyWhoComesOutOfACase)
{
    GoToCity(2);
    // The 15 of hard currency are in the bundle whoever comes with it, so even a call without
    // people has something to show.
    const auto pay = [](const std::vector<std::string>& people)
    {
        BundleRevealData content{.amountCurrencies = {{CurrencyTypes::Hard, 15}}};
        for (const std::string& who : people)
            content.capoCards.push_back(CapoCardReward{{{20}, false}, who});
        return Service::Get<RewardService>().Pay(content, {.name = "Test"});
    };
    const auto waitForFile = [&](const std::string& who)
    {
        const auto& file = Panels().GetPanel<CapoPanel>(UIPanelIds::Mansion_NewCapo);
        // IsOpen wouldn't do here: the window counts as open while it lies under the store, with
        // somebody's file in it. It must be uncovered and show the person asked for.
        RunUntil([&] { return !Doorman::IsCovered(file.GetObject()) && file.CurrentCapo()->characterDataId == who; });
    };
    // Paid without ShowBundle, so the file has to open by itself, without a reveal before it.
    pay({"CapoData_002"});
    waitForFile("CapoData_002");
    Press(UIPanelIds::HUD, "Currencies/Hard/Plus");
    // This case opens above the file and introduces nobody. Once it is claimed and the store
    // closed, the same file must be in view again.
    CaseReveal::ShowBundle(pay({}));
    RunUntil([] { return AreCardsDealt(UIPanelIds::ItemOpening_Equipment); });
    Press(UIPanelIds::ItemOpening_Equipment, "Stage/Claim");
    Panels().Hide(UIPanelIds::Store);
    waitForFile("CapoData_002");

    Press(UIPanelIds::HUD, "Currencies/Hard/Plus");
    for (const std::vector<std::string>& people :
         {std::vector<std::string>{"CapoData_003", "CapoData_004"}, {"CapoData_005", "CapoData_006"}})
    {
        // From here the store stays open. The people of a bundle come in its order, and each
        // window is hidden before the next is waited for. The second bundle shows that a claim
        // leaves nothing behind that would hold up the following case.
        CaseReveal::ShowBundle(pay(people));
        for (const std::string& who : people)
        {
            waitForFile(who);
            Panels().Hide(UIPanelIds::Mansion_NewCapo);
        }
        Run(0.5);
        Press(UIPanelIds::ItemOpening, "Stage/Claim");
    }
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(CasesTest, AnOldSaveShowsTheGunsAndPerksThatItHasStillToShow)
{
    // Written straight into the save, as no reward is paid here that would fill the queues.
    Save().WeaponRevealQueue = {"dooropener"};
    Save().PerkRevealQueueById = {PerkId::Perk_Common_Rage};
    // For each thing CardCraftMoment comes first and NewItem after it, and the loop doesn't care
    // whether the gun or the perk is first. The run afterwards gives a third window time to
    // appear, which must not happen.
    for (int thing = 0; thing < 2; ++thing)
    {
        RunUntil([] { return IsOpen(UIPanelIds::CardCraftMoment); });
        RunUntil([] { return IsOpen(UIPanelIds::NewItem); });
        Panels().Hide(UIPanelIds::NewItem);
    }
    Run(3);
    EXPECT_FALSE(Panels().AnyPanelIsActive<DunmarrowUIPanel>());
    EXPECT_TRUE(Save().WeaponRevealQueue.empty() && Save().PerkRevealQueueById.empty());
}

TEST_F(CasesTest, AShimmeringRewardFallsSilentHoweverItGoes)
{
    // Set once for both passes, as neither of them presses Go and so claims the gold.
    Save().Offerwall_Rewards_Queue = 50;
    for (const bool isLineLost : {false, true})
    {
        ClaimOfferwallGold();
        Run(0.5);
        EXPECT_TRUE(Sound::IsPlaying("PNL_PnlClaimRewardLoop"));
        // The sound loops, so it would go on without end if one of these two ways out didn't stop
        // it.
        if (isLineLost)
            EventManager::Fire(BootBackToLoginEvent{}, std::string("the line"));
        else
            Panels().Hide(UIPanelIds::ClaimReward);
        Run(1);
        EXPECT_FALSE(Sound::IsPlaying("PNL_PnlClaimRewardLoop"));
    }
}

TEST_F(CasesTest, EarnedGoldIsHisOnceAtTheTap)
{
    Save().Offerwall_Rewards_Queue = 50;
    ClaimOfferwallGold();
    EXPECT_EQ(CurrencyService::HardCurrency(), 0);
    // The panel pays the amount it was opened with. With 7 more the queue holds 57, the tap pays
    // 50, and 57 - 50 = 7 remain for another time. The second click pays neither the 50 again nor
    // the 7.
    Save().Offerwall_Rewards_Queue += 7; // while he looks at it
    PressTwice(UIPanelIds::ClaimReward, "Go");
    EXPECT_EQ(CurrencyService::HardCurrency(), 50);
    EXPECT_EQ(Save().Offerwall_Rewards_Queue, 7);
}

TEST_F(CasesTest, APackShowsAllThatItBringsAndIsBoughtOnce)
{
    auto product = std::make_shared<IAPProduct>();
    RewardBundle& bundle = product->rewardBundle;
    // Six things go into the bundle and four cards come out: half a piece of gold and the weapon
    // card with the unknown id get none.
    bundle.goldToAward = 0.5;
    bundle.capoCurrency.amount = 250;
    bundle.CapoCards = {CapoCardReward{{{20}, false}, "CapoData_025"}};
    bundle.WeaponCards = {WeaponCardReward{{{5}, true, Rarity::Epic}, ""}, WeaponCardReward{{{5}, false}, "nonsense"}};
    bundle.CapoTokens = {RarityReward{{25}, Rarity::Rare}};
    int bought = 0;
    // A cast to a reference throws std::bad_cast if the panel is of another type, so the test ends
    // here and not at some later use.
    auto& pack = dynamic_cast<PNL_PackContents&>(Panels().Show(UIPanelIds::PackContents));
    // The panel is handed a callback for the purchase, which here just counts.
    pack.Refresh(product, [&] { ++bought; });
    auto countCards = [&](std::string_view path)
    {
        // Inactive children are left out, so what counts is the cards shown and not those that the
        // row may hold.
        return std::ranges::count_if(pack.GetObject().FindChild(path)->Children(),
                                     [](const auto& card) { return card->IsActive(); });
    };
    EXPECT_EQ(countCards("Window/Content/Cards"), 4) << "roses, tokens, somebody, a surprise";
    for (const auto& card : pack.GetObject().FindChild("Window/Content/Cards")->Children())
        EXPECT_FALSE(card->FindChild("Cards")->IsActive()) << "nothing to be filled";
    EXPECT_EQ(countCards("Window/Highlights"), 1) << "somebody";
    PressTwice(UIPanelIds::PackContents, "Window/Content/Buy");
    EXPECT_EQ(bought, 1);
}

TEST_F(CasesTest, InTheSecondCityCasesWaitInTheStoreAndGoldBuysMore)
{
    GoToCity(1);
    for (int i = 0; i < 2; ++i)
        Give(EBriefcaseType::Silver);
    Run(3);
    EXPECT_FALSE(IsOpen(UIPanelIds::ItemOpening));
    Panels().Show(UIPanelIds::Store);
    Run(0.5);
    // The Open button takes one of the two cases at once, and the second click must leave the
    // other alone.
    PressTwice(UIPanelIds::Store, "Window/Content/Counter/Goods/Row/Silver/Open");
    WaitForCards(UIPanelIds::ItemOpening);
    EXPECT_EQ(Save().briefcases.size(), 1u) << "one press opens one";
    Press(UIPanelIds::ItemOpening, "Stage/Claim");
    Run(0.5);
    // The row itself, without Open at the end of the path, leads to the details, where Claim opens
    // the remaining case.
    Press(UIPanelIds::Store, "Window/Content/Counter/Goods/Row/Silver");
    Run(0.5);
    PressTwice(UIPanelIds::ItemDetails, "Window/Content/Buttons/Claim");
    WaitForCards(UIPanelIds::ItemOpening);
    EXPECT_TRUE(Save().briefcases.empty());
    Press(UIPanelIds::ItemOpening, "Stage/Claim");
    Run(0.5);

    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Hard, 900);
    int opened = 0;
    // Adds up the number in the event, so it makes no difference whether ten cases come in one
    // event or in several.
    EventManager::Listen<BriefcaseOpenEvent>([&](const BriefcaseOpenEvent& event)
                                             { opened += event.TotalBriefcasesOpened; });
    Press(UIPanelIds::Store, "Window/Content/Counter/Goods/Row/Gold");
    Run(0.5);
    PressTwice(UIPanelIds::ItemDetails, "Window/Content/Buttons/Buy10");
    // Ten gold cases cost 720, as 900 - 720 = 180. The 180 left are too little for another ten,
    // and the second click must neither open nor charge anything.
    EXPECT_EQ(CurrencyService::HardCurrency(), 180);
    EXPECT_EQ(opened, 10) << "missions count them";
    EXPECT_EQ(Save().TotalCasesOpened[EBriefcaseTypes::Gold], 10);
    EXPECT_EQ(Save().EquipmentCaseOpenedItems[EBriefcaseTypes::Gold], 10);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(CasesTest, GunsAreSoldFromTheThirdCityOnAndTheFirstTenAreFree)
{
    GoToCity(2);
    Panels().Show(UIPanelIds::Store);
    Panels().GetPanel<PNL_Store>(UIPanelIds::Store).UI_NavigateToEquipmentStore();
    Run(1);
    // A look at the equipment store is enough to note the weapon case as seen.
    EXPECT_EQ(Save().EquipmentCasesSeenUnlocked, EBriefcaseTypes::Weapon);
    // The test has given him no money yet, so this opening has to be free. Two clicks must give 10
    // and not 20.
    PressTwice(UIPanelIds::Store, "Window/Content/Equipment/Row/Weapon/Open/Large");
    WaitForCards(UIPanelIds::ItemOpening_Equipment);
    EXPECT_EQ(Save().EquipmentCaseOpenedItems[EBriefcaseTypes::Weapon], 10);
    Press(UIPanelIds::ItemOpening_Equipment, "Stage/Claim");
    EXPECT_TRUE(IsOpen(UIPanelIds::EquipmentLevelUp)) << "ten guns are a level";
    // The windows come one after the other, first EquipmentLevelUp and then EquipmentLevelInfo,
    // and the flyouts start when the last is closed.
    RunUntil([] { return IsOpen(UIPanelIds::EquipmentLevelInfo); });
    EXPECT_FALSE(FlyoutService::FlyoutsActive());
    Press(UIPanelIds::EquipmentLevelInfo, "Window/Close");
    EXPECT_TRUE(FlyoutService::FlyoutsActive());
    Run(5);

    // The free ones are used up, so the next opening needs money. It brings no new level, and the
    // flyouts start right at the claim.
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Mansion, 1e6);
    Press(UIPanelIds::Store, "Window/Content/Equipment/Row/Weapon/Open/Small");
    WaitForCards(UIPanelIds::ItemOpening_Equipment);
    EXPECT_FALSE(FlyoutService::FlyoutsActive());
    Press(UIPanelIds::ItemOpening_Equipment, "Stage/Claim");
    EXPECT_FALSE(IsOpen(UIPanelIds::EquipmentLevelUp));
    EXPECT_TRUE(FlyoutService::FlyoutsActive());
    EXPECT_EQ(log.Errors(), "");
}

// By a tab, from either window.
TEST_F(CasesTest, ANewLevelFollowsNobodyAndHisThingsFlyAllTheSame)
{
    GoToCity(2);
    const BriefcaseRef guns = BriefcaseService::TryGetBriefcase(EBriefcaseTypes::Weapon);
    for (const PanelID left : {UIPanelIds::EquipmentLevelUp, UIPanelIds::EquipmentLevelInfo})
    {
        SCOPED_TRACE(ToText(left));
        // Flyouts of the previous pass must have ended, or the check below that none is active
        // would fail.
        RunUntil([] { return !FlyoutService::FlyoutsActive(); });
        // Taken before the count is raised, so that the callback can tell the new level from the
        // old one. Adding the current level's UnlockAmount is what reaches the next level, without
        // a case being opened.
        const Callback<void()> whenClaimed = PNL_EquipmentCaseLevelUp::WhenClaimed(guns);
        Save().EquipmentCaseOpenedItems[EBriefcaseTypes::Weapon] += guns->CurrentLevel().level->UnlockAmount;
        // Queues a flyout by hand in place of the winnings of a case. It has to wait while the
        // windows about the level are up.
        EventManager::Fire(FlyoutService::FlyoutEvent_RequestPlay{.rewardType = FlyoutTargets::Soft, .enqueue = true},
                           std::string("the case"));
        whenClaimed();
        RunUntil([&] { return IsOpen(left); });
        Run(0.5);
        EXPECT_FALSE(FlyoutService::FlyoutsActive());
        // ShowOnly closes the other windows, as a tab does. That must release the waiting flyout
        // and also keep the info window from following the level-up; the run of 4 gives it time to
        // show up if it still would.
        Panels().ShowOnly(UIPanelIds::Inventory);
        Run(0.1);
        EXPECT_TRUE(FlyoutService::FlyoutsActive());
        Run(4);
        EXPECT_FALSE(IsOpen(UIPanelIds::EquipmentLevelInfo));
        EXPECT_TRUE(IsOpen(UIPanelIds::Inventory));
        Panels().Hide(UIPanelIds::Inventory);
    }
}

TEST_F(CasesTest, ACaseOfEquipmentGetsBetterUntilItsLastLevel)
{
    const BriefcaseRef guns = BriefcaseService::TryGetBriefcase(EBriefcaseTypes::Weapon);
    // With 0 opened there are levels to come, and a million lies beyond the last one. There Max
    // takes the place of Text, so exactly one of the two is active.
    for (const auto& [opened, isLast] : {std::pair(0, false), {1000000, true}})
    {
        Save().EquipmentCaseOpenedItems[EBriefcaseTypes::Weapon] = opened;
        Popup_EquipmentCaseLevelInfo::ShowEquipmentLevelInfo(guns);
        const SceneObject& content =
            *Panels().GetPanel(UIPanelIds::EquipmentLevelInfo).GetObject().FindChild("Window/Content");
        EXPECT_EQ(content.FindChild("Max")->IsActive(), isLast);
        EXPECT_EQ(content.FindChild("Text")->IsActive(), !isLast);
    }
}

TEST_F(CasesTest, TheNextCityGreetsWithWhatIsHisAlready)
{
    Service::Get<CityOverviewService>().PurchaseNextCity();
    RunUntil([] { return CityOverviewService::CityIndex() == 1; });
    ASSERT_EQ(Save().briefcases.size(), 1u);
    SaveGameService::SaveGame();
    Run(0.5);
    KillAtEachFrame(
        [&]
        {
            const int city = CityOverviewService::CityIndex();
            // City and case belong together: no case in city 0, one in city 1. A game that comes
            // back with the city but without its case, or the other way round, fails here.
            EXPECT_EQ(Save().briefcases.size(), size_t(city));
            return city == 1;
        });
}

// Each button of tests/scenes/cases.json, by somebody who hits the keys as fast as he can.
TEST_F(CasesTest, EachRevealEndsHoweverFastOneTaps)
{
    // The order matters. The old program goes first, then its listeners, and the new one is built
    // afterwards; an Init after that would drop the listeners it has added.
    program.reset();
    EventManager::Init(); // nobody listens to the old game
    program = std::make_unique<Program>(ProgramOptions{
        .headless = true, .dataFolder = folder, .outsideFolder = folder, .scene = "tests/scenes/cases.json"});
    EnterCity();
    Run(1);
    RunUntil([&] { return IsInCity() && CityOverviewService::CityIndex() == 1; });
    const auto buttons = World::Current().FindObject("Buttons")->Children();
    // Each button is tried at three speeds, with a key every 2, 9 or 40 frames. At 60 frames a
    // second that is 30, about 7 and 1.5 keys a second.
    for (size_t i = 0; i < buttons.size(); ++i)
        for (int framesBetween : {2, 9, 40})
        {
            buttons[i]->Need<Button>().Click();
            Save().hudEnabled = false; // else Escape leads home in the end
            auto isOver = [&] { return IsInCity() && !Panels().AnyPanelIsActive<DunmarrowUIPanel>(); };
            // At least 20 frames pass, because right after the click no panel may be open yet and
            // isOver would be true too early. 3600 frames, a minute of play, are the limit for a
            // reveal that doesn't end.
            for (int frame = 0; frame < 3600 && (frame < 20 || !isOver()); ++frame)
            {
                // One Return is followed by three Escapes. With 9 frames between, frame 0 gives
                // Return, frames 9, 18 and 27 give Escape, and frame 36 gives Return again.
                const char* key = frame / framesBetween % 4 > 0 ? "Escape" : "Return";
                if (frame % framesBetween == 0)
                    Input::KeyDown(key);
                // A pressed key is down for exactly one step and released before the next, so the
                // following press counts as a new one.
                program->Step(1.0 / 60);
                Input::KeyUp(key);
            }
            EXPECT_TRUE(isOver()) << buttons[i]->name << " " << framesBetween;
        }
    EXPECT_EQ(log.Errors(), "");
}
