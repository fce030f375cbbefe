/*
 * Checks the fights that developers start at will, and the balance bot, which plays the game by
 * itself. Both are started from the panel and both must leave the developer's own game alone: a
 * trial adds no wins and changes no levels at home, and the bot has a save and an account of its
 * own. The bot's switches are static and outlive the program of one test, so Forget() clears them
 * before another game begins.
 */
#include "engine/loop/time.h"
#include "engine/ui/label.h"
#include "game/backend/server_service.h"
#include "game/city/city_overview_service.h"
#include "game/devtools/balance_bot/balance_bot_service.h"
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/devtools/panel/developer_gifts.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/people/capo_service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/fsm_shootout.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"
#include "game/state/time_service.h"
#include "tests/devtools/debug_panel.h"

class DebugFightsAndPlayerTest : public DebugPanelTest
{
protected:
    // The program goes first, while the switches still say whose game it is, and only then are
    // they cleared for the next test.
    ~DebugFightsAndPlayerTest() override
    {
        program.reset();
        Forget();
    }
    static void Forget()
    {
        BalanceBot::IsBalanceBotRunning = BalanceBot::UseExistingSave = BalanceBot::UseAutoSave =
            BalanceBot::TakesPresents = false;
        ServerService::SignInAs("");
    }

    // As the list calls it; both are counted from 0.
    static std::string FightOf(size_t city, size_t index)
    {
        std::vector<std::string> fights;
        // Blocks without a fight are skipped, so the index counts fights and not houses. at()
        // throws if the city has fewer.
        for (const BuildingMetadata& block : Service::Get<CityOverviewService>().AllCitySettings()[city].Buildings)
            if (block.HasShootout())
                fights.push_back(block.ShootoutCsvId);
        return fights.at(index);
    }
};

// Whoever names nobody sends his best; what he wins in another city changes nothing.
TEST_F(DebugFightsAndPlayerTest, AnyFightBeginsAndEnds)
{
    auto& capos = Service::Get<CapoService>();
    // Six are more than the four who fight, so somebody has to be chosen.
    for (int i = 0; i < 6; ++i)
        capos.HireCapo(capos.MakeCapo(Rarity::Common));
    OpenTab("Fights");
    Press("Fight", {FightOf(4, 3)});
    RunUntil([] { return GameFSM::FSM().CurrentStatePath() == "ShootOut.Gameplay_Main"; });
    const auto& service = Service::Get<ShootoutService>();
    EXPECT_EQ(service.GetAllActorsOnTeam(ShootoutTeam::PlayersTeam).size(), 4);

    const int wins = SaveGameService::SaveData().shootoutWinsTotal;
    // The victory is declared and not fought out. A fight that counted would now add to the wins.
    service.ActiveShootoutScene->OnWon();
    service.ActiveShootoutScene->OnDecided(true);
    Run(2);
    FSM_Shootout::FSM().ChangeState("Gameplay_Outro");
    RunUntil([this] { return IsInCity(); });
    EXPECT_EQ(SaveGameService::SaveData().shootoutWinsTotal, wins);
    EXPECT_EQ(log.Errors(), "");
}

// The story is for when he gets there himself.
TEST_F(DebugFightsAndPlayerTest, ATrialTellsNothingOfThePlayersOwnCity)
{
    auto& capos = Service::Get<CapoService>();
    capos.HireCapo(capos.MakeCapo(Rarity::Common));
    std::vector<int>& told = SaveGameService::SaveData().viewedNarrativeHashList;
    // The story has to be untold, or its silence would prove nothing. The count is taken after
    // this, so a story told during the trial would make the list longer.
    std::erase(told, NarrativeService::IdOf(0, "secondFight"));
    hearsStories = true;
    const size_t count = told.size();
    OpenTab("Fights");
    Press("Fight", {FightOf(0, 1)});
    RunUntil([] { return GameFSM::FSM().CurrentStatePath() == "ShootOut.Gameplay_Main"; });
    Run(5);
    EXPECT_FALSE(Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Narrative));
    EXPECT_EQ(SaveGameService::SaveData().viewedNarrativeHashList.size(), count);
}

// How strong they are in a fight of a developer's changes nothing at home.
TEST_F(DebugFightsAndPlayerTest, ATeamFightsAtOtherLevels)
{
    auto& capos = Service::Get<CapoService>();
    const std::shared_ptr<Capo> capo = capos.MakeCapo(Rarity::Common);
    capos.HireCapo(capo);
    capo->ValidateWeapon();
    OpenTab("Fights");
    EXPECT_FALSE(Row("CustomStats").GetObject().IsActive());
    Press("Team", {ToText(*capo->InstanceGUID), ""});
    auto title = [this] { return Row("Team").GetObject().FindChild("Name")->Need<Label>().Text(); };
    const std::string power = title();
    Press("Custom", {"1"});
    EXPECT_EQ(title(), power) << "without a level he is as he is";
    // 500 is beyond the levels that exist, so the check below only asks for more than 20, while
    // the gun takes its 12 as it is.
    Press("CustomStats", {"500", "12", "words"});
    EXPECT_NE(title(), power);
    Press("Fight", {Row("Fight").Choices(0).front()});
    RunUntil([] { return GameFSM::FSM().CurrentStatePath() == "ShootOut.Gameplay_Main"; });

    const Actor_Shootout& fighter =
        *Service::Get<ShootoutService>().GetAllActorsOnTeam(ShootoutTeam::PlayersTeam).front();
    EXPECT_GT(fighter.CapoData().Level, 20);
    EXPECT_EQ(fighter.CapoData().EquippedWeapon->level, 12);
    // The fighter carries the changed levels in data of his own, and the capo at home keeps his.
    EXPECT_EQ(capo->Level, 1);
    EXPECT_EQ(capo->EquippedWeapon->level, 1);
    EXPECT_TRUE(Service::Get<ShootoutService>().ActiveShootoutScene->Info().IsTrial());
}

TEST_F(DebugFightsAndPlayerTest, AnyDebtIsNext)
{
    OpenTab("Fights");
    Press("Debt", {"56"});
    EXPECT_EQ(SaveGameService::SaveData().DebtCollectorIndex, 56);
    EXPECT_EQ(Row("Debt").Values().Text(0), "56");
}

TEST_F(DebugFightsAndPlayerTest, SlidersThatShareAWholeKeepToAHundred)
{
    OpenTab("Player");
    auto move = [&](const std::string& row, size_t slider, const char* to)
    {
        Row(row).SetValue(slider, to);
        Row(row).UI_PressRow();
        return Join(Row(row).Values().fields, " ", std::identity());
    };
    // The other sliders share the rest by what they had. From 40 0 60, a second slider at 50
    // leaves 50 for the other two, split as 40 to 60: 20 and 30. When both had 0, they get equal
    // halves.
    EXPECT_EQ(move("Debts", 0, "40"), "40 0 60") << "of 0 0 100";
    EXPECT_EQ(move("Debts", 1, "50"), "20 50 30");
    EXPECT_EQ(move("Debts", 1, "100"), "0 100 0");
    EXPECT_EQ(move("Debts", 1, "0"), "50 0 50") << "nobody knows what they had";
    EXPECT_EQ(move("Boost", 0, "33"), "33 67");
    // Cases and Shelf are two rows of one whole: 0 + 33 + 34 + 33 makes 100, and the odd one goes
    // to the first slider of Shelf.
    EXPECT_EQ(move("Cases", 0, "0"), "0 33") << "cards and tokens have the rest";
    EXPECT_EQ(Row("Shelf").Values().fields, (std::vector<std::string>{"34", "33"}));
    EXPECT_EQ(move("Habits", 0, "100"), "100 0") << "each of these is a yes or a no";
}

// What can't be played with leaves the figures of his profile as they were, and his save is his own.
TEST_F(DebugFightsAndPlayerTest, HePlaysAsTheFieldsSay)
{
    const BalaceBotSettingsData usual = BalaceBotSettingsData::Load("usual");
    // A mark in the developer's save. The bot's game must come up without it.
    SaveGameService::SaveData().cityArea = "Harbour";
    SaveGameService::SaveGame();
    Run(1);
    OpenTab("Player");
    Press("Debts", {"50"});
    EXPECT_EQ(Row("Debts").Values().fields, (std::vector<std::string>{"50", "0", "50"}));
    // These are set but not pressed, because Run reads the fields itself. Words and -1 fall back
    // to the usual profile, 2 is taken, and a speed of 1e300 ends as 1.
    Row("Visit").SetValue(0, "a while");
    Row("Visit").SetValue(1, "-1");
    Row("Visit").SetValue(2, "2");
    Row("Speed").SetValue(0, "1e300");
    Press("Run");
    const BalaceBotSettingsData& run = BalanceBotService::Run();
    EXPECT_EQ(run.GameSessionLength_Seconds, usual.GameSessionLength_Seconds);
    EXPECT_EQ(run.GameSessionTimeSkip_Seconds, usual.GameSessionTimeSkip_Seconds);
    EXPECT_EQ(run.ActionInterval, 2);
    EXPECT_EQ(run.TimeScale, 1);
    EXPECT_EQ(run.InstantShootoutFreeProbability, 50);
    EXPECT_EQ(run.Takes, PresentsToTake::Commercials);
    EXPECT_TRUE(run.HasPurchaseBoosts);

    // He plays behind the panel, which stays open.
    RunUntil([] { return CityOverviewService::cityData().PurchasedBuildingsCount() > 0; });
    EXPECT_EQ(SaveGameService::SaveData().cityArea, "");
    OpenTab("Player");
    // A copy, because the history moves on. Its front has to get another name while the panel is
    // open.
    const std::string deed = FSM_BalanceBot::AsyncActionHistory.front().TaskName;
    RunUntil([&] { return FSM_BalanceBot::AsyncActionHistory.front().TaskName != deed; });
    EXPECT_TRUE(Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::CityOverview_DebugSettings));

    // After Kept the bot has a save, and after Stored it is gone again.
    Press("Kept");
    EXPECT_TRUE(SaveGameService::HasSaveGame_BalanceBot());
    Press("Stored");
    EXPECT_FALSE(SaveGameService::HasSaveGame_BalanceBot());
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(DebugFightsAndPlayerTest, ANewGameBeginsWhereNewGamesBeginAlsoInTheMiddleOfAJourney)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    // He is on his way to the next city, with the map open, when the run starts. The run must
    // still begin in city 0.
    Service::Get<CityOverviewService>().PurchaseNextCity();
    RunUntil([&] { return panels.PanelIsActive(UIPanelIds::CityOverview_SagaMap); });
    OpenTab("Player");
    Press("Run");
    RunUntil([] { return CityOverviewService::cityData().PurchasedBuildingsCount() > 0; });
    EXPECT_EQ(CityOverviewService::CityIndex(), 0);
}

// Panels take their time, and a till fills in a moment: he gets into his houses all the same.
TEST_F(DebugFightsAndPlayerTest, HePlaysAsFastAsTheRunSays)
{
    OpenTab("Player");
    Row("Speed").SetValue(0, "32");
    Press("Run");
    RunUntil([] { return Time::Scale() == 32; });
    // Asks for normal speed, which must not win over the speed of the run.
    Service::Get<TimeService>().SetShootoutTimeScale(1); // as at the end of a fight
    EXPECT_EQ(Time::Scale(), 32);
    RunUntil(
        []
        {
            const auto& records = CityOverviewService::cityData().BuildingData;
            // Asks for at least two houses above level 2, so one lucky visit is not enough.
            return std::ranges::count_if(records, [](const auto& r) { return r.second.Level > 2; }) > 1;
        });
    EXPECT_EQ(log.Errors(), "");
}

// The panel lies over the inventory, and he has no coffee for another level.
TEST_F(DebugFightsAndPlayerTest, HeFindsTheLastCardBehindThePanelAndTheWayOut)
{
    auto does = [this](const Task<>& errand)
    {
        // Each errand is a temporary that lives until the call is over, so the reference holds
        // through the frames run here.
        RunUntil([&] { return errand.IsDone(); });
        errand.Result();
    };
    DeveloperGifts::GiveEverything(1);
    OpenTab("Player");
    does(Errands::OpenInventory(CardRewardType::Perk));
    const auto cards = Finger::ObjectOf(UIPanelIds::Inventory).FindAll<UI_InventoryItem>(false);
    does(Errands::TapCard(UIPanelIds::Inventory, cards.back()->GetCardDetails()));
    does(Finger::Tap(UIPanelIds::Inventory, "UI_ShowOverview"));
    // The overview was opened from the inventory, so it is answered first.
    for (PanelID panel : {UIPanelIds::ItemOverview, UIPanelIds::Inventory})
    {
        does(Errands::Answer(panel));
        EXPECT_FALSE(Service::Get<DunmarrowUIPanelService>().PanelIsActive(panel)) << ToText(panel);
    }
    EXPECT_TRUE(Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::CityOverview_DebugSettings));
}

// He spends nothing of the developer's, and each game that he begins has a purse as new as itself.
TEST_F(DebugFightsAndPlayerTest, HePlaysWithAnAccountOfHisOwn)
{
    auto account = [] { return ServerService::UserLoggedIn() ? ServerService::User().UserData.UserMasterId : ""; };
    const std::string developer = account();
    std::vector<std::string> accounts;
    // A new game, the same one continued, then another new one. The earlier rounds leave a save,
    // so the third has to ask before a new game takes its place.
    for (const char* goesOn : {"0", "1", "0"})
    {
        OpenTab("Player");
        const bool hasSave = SaveGameService::HasSaveGame_BalanceBot();
        // The field for going on is preset by whether there is a save to go on with.
        EXPECT_EQ(Row("Run").Values().IsOn(0), hasSave);
        Press("Run", {goesOn, "0"});
        UIPanel& question = Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::YesNo);
        EXPECT_EQ(question.IsOpen(), hasSave && std::string_view(goesOn) == "0");
        if (question.IsOpen())
            Finger::Find(question.GetObject(), "UI_Confirm")->Need<Button>().Click();
        // The city of the game before may still be there, so the change of account is waited for
        // too.
        RunUntil([&] { return IsInCity() && account() != developer; });
        accounts.push_back(account());
        // Saved before the switches are cleared, so that the next round finds it.
        SaveGameService::SaveGame_BalanceBot();
        Forget();
        // A fresh start without the bot has to bring back the developer's account.
        Start();
        RunUntil([this] { return IsInCity(); });
        EXPECT_EQ(account(), developer);
    }
    EXPECT_EQ(accounts[1], accounts[0]);
    EXPECT_NE(accounts[2], accounts[0]);
}
