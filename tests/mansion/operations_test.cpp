/*
 * Plays the operations of the war room, by their buttons and by direct calls to the service: staff
 * go out, time passes or is bought off, the reward is claimed, and restarts, kills, a clock set
 * back and exchanged tables come in between. The first fixture supplies a player with plenty of
 * people and things, and helpers that find the parts of a panel by path and tap them. Late states
 * are reached by marking quests as claimed in the save or by editing the cached settings, often
 * followed by a login or table event with which the service takes the change in. The second
 * fixture adds the arrival of other tables in the middle of a game.
 */
#include "engine/ui/form.h"
#include "engine/ui/input.h"
#include "engine/ui/label.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/people/capo_service.h"
#include "game/family/things/belongings.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/events/event_manager.h"
#include "game/mansion/house/ws_mansion_room_operation.h"
#include "game/mansion/operation_service.h"
#include "game/records/game_events.h"
#include "game/state/remote_settings_service.h"
#include "game/ui/lessons.h"
#include "tests/mansion/mansion_test.h"
#include "tests/program/refusals.h"

class OperationsTest : public MansionTest
{
protected:
    // The ids run from CapoData_001 to CapoData_032, hence the extra zero below 10. All of them
    // get level 20, which the tests on weak staff exceed by asking for 21.
    OperationsTest()
    {
        // Whoever and whatever there is
        for (int i = 1; i <= 32; ++i)
            Service::Get<CapoService>()
                .GenerateCapoFromId(Format("CapoData_0{0}{1}", i < 10 ? "0" : "", i), true, true)
                ->Level = 20;
        auto& inventory = Service::Get<InventoryService>();
        for (const auto& weapon : WeaponService::All())
            inventory.Craft<WeaponData>(weapon->Key(), 0);
        for (const auto& perk : PerkService::All())
            inventory.Craft<PerkData>(perk->Key(), 0);
        // The index counts from 0, so 8 is shown as level 9.
        for (const auto& weapon : Save().weapons)
            weapon->levelIndex = 8;
        // Whoever or whatever is queued here would be presented in a panel of its own, in front of
        // the ones that the tests use.
        Save().CapoRevealQueue.clear();
        Save().WeaponRevealQueue.clear();
        Save().PerkRevealQueueById.clear();
        Mansion().UnlockRoom(Room(MansionRoomType::WarRoom));
    }

    static OperationService& Operations() { return Service::Get<OperationService>(); }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    // Nothing is checked on the way: the panel has to be there, and the path, which begins below
    // Window/Content, has to exist.
    static SceneObject& Part(PanelID panel, std::string_view path)
    {
        return *Panels().GetPanel(panel).GetObject().FindChild("Window/Content")->FindChild(path);
    }
    void Press(SceneObject& part) { TapControl(part); }
    // Opens the list only if it isn't open yet, so it can be called again and again. The position
    // in the list is the number of the operation, counted from 0.
    SceneObject& Entry(int operation)
    {
        if (!Panels().PanelIsActive(UIPanelIds::Mansion_OperationsList))
            Mansion().ShowPanelOfRoom(Room(MansionRoomType::WarRoom));
        Run(0.3);
        return *Part(UIPanelIds::Mansion_OperationsList, "List").Children()[size_t(operation)];
    }
    // By the buttons: the operation, each place and the first card for it, and "Go".
    void Send(int operation)
    {
        static constexpr PanelID briefing = UIPanelIds::Mansion_Operations;
        Press(Entry(operation));
        EXPECT_EQ(Part(briefing, "Briefing/Number").Need<Label>().Text(),
                  Operations().IsRepeating(operation) ? "" : Format("{0}/3", Operations().GetQuestNumber(operation)));
        const size_t places = Operations().GetQuest(operation).QuestRequirements.size();
        for (size_t place = 0; place < places; ++place)
        {
            // As long as one place is empty nobody can go; this is asked again before each place
            // is filled.
            EXPECT_FALSE(Part(briefing, "Go/Launch").Need<Button>().IsInteractable());
            Press(*Part(briefing, "Places").Children()[place]);
            const auto cards = Part(briefing, "Cards/View/Content").Children();
            // The list also holds cards that are switched off, so its first child need not be one
            // that can be tapped.
            const auto best = std::ranges::find_if(cards, [](const auto& card) { return card->IsActive(); });
            // A failure here leaves only Send; the test that called it goes on.
            ASSERT_NE(best, cards.end());
            Press(**best);
        }
        Press(Part(briefing, "Go/Launch"));
        Run(0.5);
        EXPECT_EQ(Operations().GetState(operation), OperationState::InProgress);
    }
    // A new start reads the settings again, so the levels have to be opened once more.
    void Restart()
    {
        Run(0.1);
        Start();
        RunUntil([&] { return IsInCity(); });
        OpenAll();
    }
    void PressEscape()
    {
        Input::KeyDown("Escape");
        Run(0.1);
        Input::KeyUp("Escape");
    }
    static int CardsOf(const std::string& capo) { return InventoryService::GetCardCount<CharacterData>(capo); }
};

// With a tenth of a gold coin for each minute, 300 minutes cost 30 and the half of them 15. For
// 149.9 the plain product is 14.99, which becomes 15. Time below 0 costs nothing, and gives
// nothing back.
TEST(OperationSkipCostTest, ASkipCostsWhatIsLeftAndNeverPays)
{
    OperationQuestSkipCost cost{.discountInterval_Minutes = 1, .costPerInterval = 0.1};
    EXPECT_EQ(cost.GetCostAtTime(300, 300), 30);
    EXPECT_EQ(cost.GetCostAtTime(300, 150), 15);
    EXPECT_EQ(cost.GetCostAtTime(300, 149.9), 15) << "gold is whole";
    EXPECT_EQ(cost.GetCostAtTime(300, 0), 0);
    EXPECT_EQ(cost.GetCostAtTime(300, -1), 0) << "it has ended, and nobody has said so yet";
    cost.discountInterval_Minutes = 0.5;
    EXPECT_EQ(cost.GetCostAtTime(300, 100), 0);
    cost.discountInterval_Minutes = 1.5;
    EXPECT_DOUBLE_EQ(cost.GetFullCost(300), 45);
}

// Three quests of each operation one after the other, by taps, and then ten repeating rounds of
// each by the service, which is quicker.
TEST_F(OperationsTest, AllFourArePlayedByTheirButtons)
{
    Give(CurrencyTypes::Hard, 1000);
    std::vector<std::string> reports;
    EventManager::Listen<OperationEvent>(
        [&](const OperationEvent& event)
        {
            // Only what the player does is kept. Each entry is the action, the number of the
            // operation and that of the quest, both counted from 1: "Started12" is the second
            // quest of the first operation.
            if (event.ActionType != OperationEvent::Action::Initialised)
                reports.push_back(Format("{0}{1}{2}", event.ActionType, event.OperationNumber, event.QuestNumber));
        });
    std::vector<std::string> told;
    EventManager::Listen<TextNotificationData>([&](const TextNotificationData& message)
                                               { told.push_back(message.SubString.SubString()); });
    for (int operation = 0; operation < 4; ++operation)
        for (int quest = 1; quest <= 3; ++quest)
        {
            // The next operation is open as soon as the third quest of the one before it has been
            // claimed.
            ASSERT_EQ(Operations().GetState(operation), OperationState::Unlocked);
            EXPECT_EQ(Operations().GetQuestNumber(operation), quest);
            Send(operation);
            // The second quest is bought off, the others are waited for; both ways must lead to
            // the same state and the same reports.
            if (quest == 2)
            {
                const double gold = Balance(CurrencyTypes::Hard);
                Press(*Entry(operation).FindChild("Open/Out/Skip"));
                EXPECT_EQ(gold - Balance(CurrencyTypes::Hard), 60);
            }
            else
                Wait(1201);
            Mansion().UpdateScene();
            EXPECT_EQ(Operations().GetState(operation), OperationState::Completed);
            // One who hasn't been presented yet is put in the queue, so that the claim below has
            // to open his dossier.
            if (operation == 0 && quest == 1)
                Save().CapoRevealQueue = {"CapoData_004"};
            Press(Entry(operation));
            if (operation == 0 && quest == 1)
            {
                EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::Mansion_Dossier)) << "whoever is new doesn't wait";
                EXPECT_EQ(Entry(0).FindChild("Open/Quest")->Need<Label>().Text(), "Lost property") << "it comes next";
                EXPECT_EQ(Entry(0).FindChild("Open/Rewards/Reward/Name")->Need<Label>().Text(), "Ladyfinger");
            }
            // A claim may have opened either of them, and the next tap on the list needs both out
            // of the way.
            for (PanelID reveal : {UIPanelIds::Mansion_Dossier, UIPanelIds::Mansion_NewCapo})
            {
                Run(0.2);
                Panels().Hide(reveal);
            }
        }
    EXPECT_EQ(std::vector(reports.begin(), reports.begin() + 4),
              (std::vector<std::string>{"Started11", "Completed11", "Claimed11", "Started12"}));
    // Four operations, three quests and three reports for each: started, completed, claimed.
    EXPECT_EQ(reports.size(), 36u);
    EXPECT_EQ(Record(MansionRoomType::WarRoom).level, 8);
    EXPECT_GE(CardsOf("CapoData_004"), 20) << "for his stars";
    EXPECT_EQ(std::ranges::count(told, "Gus Hollow: 20 cards"), 1);

    // For ever
    for (int operation = 0; operation < 4; ++operation)
        for (int round = 1; round <= 10; ++round)
        {
            EXPECT_TRUE(Operations().IsRepeating(operation));
            EXPECT_EQ(Operations().GetPromise(operation).size(), 1u);
            Send(operation);
            // A repeating quest takes 300 minutes.
            Wait(301);
            EXPECT_EQ(Operations().Claim(operation).size(), 1u);
            // The count of the repeating quests starts at 1 and rises with each claim, so after
            // round 10 it is 11.
            EXPECT_EQ(Save().mansionOperationProgress[size_t(operation)].repeatingQuestNumber, round + 1);
        }
    EXPECT_EQ(log.Errors(), "");
}

// The first Return picks the focused card, and the focus goes back to the place. The second one
// then falls on that place and keeps the focus there. Had the focus moved on to the launch button,
// the second press would have sent somebody off.
TEST_F(OperationsTest, WhoeverChoosesByKeysSendsNobodyOffByAccident)
{
    Press(Entry(0));
    const auto places = Part(UIPanelIds::Mansion_Operations, "Places").Children();
    Press(*places[0]);
    for (const Ref<SceneObject>& card : Part(UIPanelIds::Mansion_Operations, "Cards/View/Content").Children())
        if (card->IsActive())
        {
            Form::Focus(card->Need<Control>());
            break;
        }
    for (int i = 0; i < 2; ++i)
    {
        Input::KeyDown("Return");
        Run(0.05);
        Input::KeyUp("Return");
        Run(0.05);
        EXPECT_EQ(Form::Focused(), &places[0]->Need<Control>());
    }
    EXPECT_EQ(Operations().GetState(0), OperationState::Unlocked);
}

TEST_F(OperationsTest, ALockedOneRefusesATap)
{
    // The fixture has opened it at level 1; this puts it out of the player's reach again.
    SettingsAssets::Get<MansionOperationSettings>()->mansionOperations[1].CityLevel = 5;
    ASSERT_EQ(Operations().GetState(1), OperationState::Locked);
    // Has to exist before the tap in order to notice the refusal.
    const Refusals refusals;
    Press(Entry(1));
    EXPECT_EQ(refusals.By(), std::vector{&Entry(1)});
}

TEST_F(OperationsTest, WhatIsShownIsWhatHeGetsAlsoAfterARestart)
{
    // Once the main quests are claimed, the operation repeats, and its quest and reward are drawn.
    // The login event lets the service do that now.
    for (MansionOperationQuestProgress& quest : *Save().mansionOperationProgress[0].mainQuests)
        quest.questClaimed = true;
    EventManager::Fire(UserLoggedInEvent{}, &Operations());
    // The name of the quest, the rarity of the card and the number of cards are what the player is
    // promised; the claim at the end is held against the last two.
    auto seen = [&]
    {
        const RewardObject reward = Operations().GetPromise(0).at(0);
        return std::tuple(Operations().GetQuest(0).QuestName, reward.CardDetails->CardRarity(), reward.Quantity);
    };
    const auto shown = seen();
    Restart();
    EXPECT_EQ(seen(), shown);
    Send(0);
    Restart();
    EXPECT_EQ(Operations().GetState(0), OperationState::InProgress);
    EXPECT_EQ(seen(), shown);
    EXPECT_TRUE(Operations().GetStaff(0).at(0));
    // The quest ends at this very moment and the save is written, so the next start must find it
    // completed without having seen the end.
    Save().mansionOperationProgress[0].activeQuest()->questEndTime_Ticks = Now().ticks;
    SaveGameService::SaveGame();
    Restart();
    EXPECT_EQ(Operations().GetState(0), OperationState::Completed);
    const std::vector<RewardObject> granted = Operations().Claim(0);
    ASSERT_EQ(granted.size(), 1u);
    EXPECT_EQ(granted[0].Quantity, std::get<2>(shown));
    EXPECT_EQ(granted[0].CardDetails->CardRarity(), std::get<1>(shown));
    EXPECT_TRUE(Operations().Claim(0).empty()) << "the second of two fast taps";
}

// The reward drawn for a repeating quest is shown long before it is paid. So need is looked at
// when the next one is drawn, and a promise already made isn't changed.
TEST_F(OperationsTest, CardsGoToWhoeverStillNeedsThem)
{
    const CapoSettings& settings = Service::Get<CapoService>().Settings();
    // Everybody but one gets the highest rank, after which cards are of no use to him. He is told
    // apart by his address, not by his id.
    auto complete = [&](const Capo& left)
    {
        for (const auto& capo : CapoService::HiredCapos())
            if (capo.get() != &left)
                capo->rankIndex = settings.GetMaxRankUpgrades(capo->GetCharacterData().rarity);
    };
    auto isLast = [](const auto& capo) { return capo->characterDataId == "CapoData_020"; }; // an epic one
    Capo& last = **std::ranges::find_if(CapoService::HiredCapos(), isLast);
    for (MansionOperationQuestProgress& quest : *Save().mansionOperationProgress[0].mainQuests)
        quest.questClaimed = true;
    EventManager::Fire(UserLoggedInEvent{}, &Operations());
    int& drawn = Save().mansionOperationProgress[0].repeatingRewardIndex_CapoCard;
    // The first entry of the table, a common card, is made the promise.
    drawn = 0;
    auto promised = [] { return Operations().GetPromise(0).at(0).CardDetails->CardRarity(); };
    auto claim = [this]
    {
        Operations().Launch(0, Operations().FindStaff(0));
        Wait(1201);
        return Operations().Claim(0).at(0).CardDetails;
    };

    complete(last);
    // Now only an epic one lacks cards, but the common card has been shown and must stay.
    EventManager::Fire(UserLoggedInEvent{}, &Operations());
    EXPECT_EQ(promised(), Rarity::Common) << "he has seen it";
    // Pays the common card; what is drawn next follows the need.
    claim();
    // Repeated, because a single hit could be luck.
    for (int i = 0; i < 10; ++i)
    {
        EXPECT_EQ(promised(), Rarity::Epic) << "nobody else lacks cards";
        EXPECT_EQ(dynamic_cast<const CharacterData&>(*claim()).id, last.characterDataId);
        // Collected cards would in time be enough for him, and he would no longer be the one who
        // needs them.
        Save().CapoCards.clear();
    }
    // A temporary Capo has an address that nobody in the list has, so this time all of them are
    // complete.
    complete({});
    // Still pays what was drawn while one of them was in need. Only the claim after it comes from
    // a draw in which nobody was.
    claim();
    EXPECT_TRUE(claim()) << "somebody gets them, though nobody needs them";
}

// The 20 cards and the step to the second quest must be found in the save together. One without
// the other would mean a reward paid twice or not at all.
TEST_F(OperationsTest, WheneverTheGameIsKilledTheRewardIsPaidOnce)
{
    Operations().Launch(0, {CapoService::HiredCapos().front()});
    SaveGameService::SaveGame();
    Run(0.5);
    const int before = CardsOf("CapoData_004");
    Wait(61);
    Operations().Claim(0);
    KillAtEachFrame(
        [&]
        {
            // The game may have started anew since the last look, with the shipped levels.
            OpenAll();
            const bool isNext = Operations().GetQuestNumber(0) == 2;
            EXPECT_EQ(CardsOf("CapoData_004"), before + (isNext ? 20 : 0));
            return isNext;
        });
}

// Follows one person through going out, coming back and jail. Being out only bars him from other
// operations; it is no job, so his own work isn't interrupted.
TEST_F(OperationsTest, OnlyAnotherOperationCantHaveWhoIsOut)
{
    const OperationRequirement place{.Level = 5, .capoStats = Capo::Stats::Enforcer};
    const CardRef best = Operations().GetCandidates(place).front().card;
    Operations().Launch(0, {best});
    const std::vector<OperationCandidate> left = Operations().GetCandidates(place);
    // Whoever is busy isn't taken off the list but put at its end, with a mark.
    EXPECT_TRUE(left.back().isBusy && left.back().card->Equals(best.get()));
    EXPECT_EQ(std::dynamic_pointer_cast<const Capo>(best)->Job, Capo::JobType::None) << "he works on";
    // With the clock set back by 1000 minutes, 1060 would be left of a quest of 60. The update has
    // to cut that down to the full length of the quest.
    Wait(-1000);
    Mansion().UpdateScene();
    EXPECT_NEAR(Operations().GetMinutesLeft(0), 60, 0.1) << "the clock was ahead when he left";
    Wait(61);
    Mansion().UpdateScene();
    EXPECT_FALSE(Operations().GetCandidates(place).back().isBusy);
    EXPECT_EQ(Mansion().CountWaiting(), 7) << "five rooms to open, the office, and whoever is back";
    // Candidates are handed out as const, while the test has to change his job.
    const auto prisoner = std::const_pointer_cast<Capo>(std::dynamic_pointer_cast<const Capo>(best));
    prisoner->Job = Capo::JobType::Jail;
    // The place stays the same, but now it is jail that makes him busy, though no quest holds him.
    EXPECT_TRUE(Operations().GetCandidates(place).back().isBusy);
    EXPECT_FALSE(Operations().FindStaff(0).front()->Equals(best.get()));
}

// Nobody can go, but the player learns why, and finds the dossier in which he can change it.
TEST_F(OperationsTest, WhoIsTooWeakCanBeTrainedFromTheBriefing)
{
    static constexpr PanelID briefing = UIPanelIds::Mansion_Operations;
    // One level above what the fixture gives everybody, so that nobody fits.
    for (MansionOperationQuest& quest :
         SettingsAssets::Get<MansionOperationSettings>()->mansionOperations[0].MainQuestData)
        quest.QuestRequirements.front().Level = 21;
    auto cards = [&] { return Part(briefing, "Cards/View/Content").FindAll<UI_InventoryItem>(false); };
    auto isAnyFramed = [&]
    {
        return std::ranges::any_of(cards(),
                                   [](auto* card) { return card->GetObject().FindChild("Selection")->IsActive(); });
    };
    Press(Entry(0));
    Press(*Part(briefing, "Places").Children().front());
    EXPECT_EQ(Part(briefing, "Go/Hint").Need<Label>().Text(),
              "Nobody has reached level 21 yet. Tap a face to train them.");
    const std::shared_ptr<Capo> capo = cards().front()->GetCapo();
    // A tap on somebody too weak doesn't choose him but opens his details.
    Press(cards().front()->GetObject());
    Run(0.5);
    EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::Mansion_CapoDetails));
    // Stands for the training. When the details close, the briefing has to judge its cards again
    // by itself: the hint changes, but nobody has been chosen by that.
    capo->Level = 21;
    Panels().Hide(UIPanelIds::Mansion_CapoDetails);
    Run(0.5);
    EXPECT_FALSE(isAnyFramed());
    EXPECT_EQ(Part(briefing, "Go/Hint").Need<Label>().Text(), "They go on working meanwhile");
    Press(cards().front()->GetObject());
    EXPECT_FALSE(isAnyFramed()) << "whoever takes the card of the chosen one isn't chosen";
    EXPECT_TRUE(Part(briefing, "Go/Launch").Need<Button>().IsInteractable());
}

TEST_F(OperationsTest, WhoIsChosenHasANameAndALevel)
{
    static constexpr PanelID briefing = UIPanelIds::Mansion_Operations;
    // One place of each kind; the empty braces ask for a person, without further demands.
    for (MansionOperationQuest& quest :
         SettingsAssets::Get<MansionOperationSettings>()->mansionOperations[0].MainQuestData)
        quest.QuestRequirements = {{}, {.kind = CardRewardType::Weapon}, {.kind = CardRewardType::Perk}};
    const auto poppy = Service::Get<CapoService>().GetCapoOfCharacter("CapoData_003");
    // One level above the others, which puts her on the first card.
    poppy->Level = 21; // the first card
    // What the place says about its choice, or nothing while its part for the chosen one is
    // hidden.
    auto chosen = [&](size_t place)
    {
        const SceneObject& card = *Part(briefing, "Places").Children()[place]->FindChild("Chosen");
        return card.IsActive() ? card.FindChild("Name/Text")->Need<Label>().Text() + " " +
                                     card.FindChild("Level/Text")->Need<Label>().Text()
                               : "";
    };
    Press(Entry(0));
    for (size_t place = 0; place < 3; ++place)
    {
        EXPECT_EQ(chosen(place), "");
        Press(*Part(briefing, "Places").Children()[place]);
        Press(Part(briefing, "Cards/View/Content").FindAll<UI_InventoryItem>(false).front()->GetObject());
    }
    EXPECT_EQ(chosen(0), "Poppy Rusk 21");
    EXPECT_EQ(chosen(1), "The Typewriter 9");
    EXPECT_EQ(chosen(2), "Regenerate 1");

    // Another panel lies over the briefing while she gains a level; the place must show the new
    // level as soon as the briefing is back.
    Panels().Show(UIPanelIds::Inventory);
    Run(0.5);
    poppy->Level = 22;
    Panels().Hide(UIPanelIds::Inventory);
    Run(0.5);
    EXPECT_EQ(chosen(0), "Poppy Rusk 22") << "he has trained her meanwhile";
    Press(Part(briefing, "Go/Launch"));
    Run(0.5);
    // The same place now shows who has been sent, not a choice still to be made.
    Press(Entry(0));
    EXPECT_EQ(chosen(0), "Poppy Rusk 22") << "she is out";
}

TEST_F(OperationsTest, WhatIsTooWeakGetsBetterInItsOwnSheet)
{
    static constexpr PanelID briefing = UIPanelIds::Mansion_Operations, sheet = UIPanelIds::ItemOverview;
    // The fixture's weapons stand at level 9, so one step in their own sheet is enough.
    const OperationRequirement wanted{.kind = CardRewardType::Weapon, .Rarity = Rarity::Rare, .Level = 10};
    for (MansionOperationQuest& quest :
         SettingsAssets::Get<MansionOperationSettings>()->mansionOperations[0].MainQuestData)
        quest.QuestRequirements = {wanted};
    Give(CurrencyTypes::Weapon, 1e6);
    Press(Entry(0));
    Press(*Part(briefing, "Places").Children().front());
    EXPECT_EQ(Part(briefing, "Go/Hint").Need<Label>().Text(),
              "None of these has reached level 10 yet. Tap one to improve it.");
    // Looks for the card afresh at each call, because the list may be ordered anew after the sheet
    // has closed.
    auto first = [&]() -> SceneObject&
    { return Part(briefing, "Cards/View/Content").FindAll<UI_InventoryItem>(false).front()->GetObject(); };
    Press(first());
    Run(0.5);
    ASSERT_TRUE(Panels().PanelIsActive(sheet));
    // From 9 to 10, paid from the million above. Closing the sheet must be enough for the weapon
    // to fit.
    Press(Part(sheet, "Foot/Grow/LevelUp"));
    Panels().Hide(sheet);
    Run(0.5);
    EXPECT_EQ(Part(briefing, "Go/Hint").Need<Label>().Text(), "They go on working meanwhile");
    Press(first());
    EXPECT_TRUE(Part(briefing, "Go/Launch").Need<Button>().IsInteractable());
}

// The sign over the room sums up all operations: nobody out, somebody out, somebody back, and the
// last two at the same time.
TEST_F(OperationsTest, TheWarRoomTellsFromAfarWhoIsOutAndWhoIsBack)
{
    Save().hudEnabled = true;
    Run(1); // the greeting is gone
    // The fixture leaves the player in the city; from there Escape leads into the house.
    PressEscape();
    RunUntil([&] { return StatePath() == "Mansion.Mansion"; });
    // Joins the names of the parts that can be seen, in this fixed order, so "GearsBack" means
    // both at once.
    auto sign = [&]
    {
        Run(0.1);
        const SceneObject& bubble = World::Current().Find<WS_MansionRoomOperation>()->GetObject();
        std::string seen;
        for (const char* part : {"Icon", "Gears", "Back"})
            seen += bubble.FindChild(std::string("Disc/") + part)->IsActiveInTree() ? part : "";
        return seen;
    };
    EXPECT_EQ(sign(), "Icon");
    for (MansionOperationQuestProgress& quest : *Save().mansionOperationProgress[0].mainQuests)
        quest.questClaimed = true;
    EventManager::Fire(UserLoggedInEvent{}, &Operations());
    Operations().Launch(0, {CapoService::HiredCapos()[0]});
    EXPECT_EQ(sign(), "Gears");
    // The first one needs 300 minutes. He has 250 behind him when the second leaves, and after 51
    // more he is back while the other is still away.
    Wait(250);
    Operations().Launch(1, {CapoService::HiredCapos()[1]});
    Wait(51);
    EXPECT_EQ(sign(), "GearsBack") << "while the other one is still out";
    // Five rooms to open, the office, and the one who is back; the one still out doesn't count.
    EXPECT_EQ(Mansion().CountWaiting(), 7);
    // In the house itself Escape leads nowhere else.
    PressEscape();
    Run(1);
    EXPECT_EQ(StatePath(), "Mansion.Mansion");
}

TEST_F(OperationsTest, AQuestOfALaterVersionIsThereInOldSaves)
{
    // Makes the save look like one from a time with a single operation of a single quest. The
    // login has to add the rest; without that, the question about operation 3 below would have no
    // record to go by.
    Save().mansionOperationProgress.resize(1);
    Save().mansionOperationProgress[0].mainQuests->resize(1);
    Save().mansionOperationProgress[0].mainQuests->front().questClaimed = true;
    EventManager::Fire(UserLoggedInEvent{}, &Operations());
    EXPECT_EQ(Operations().GetQuestNumber(0), 2);
    EXPECT_EQ(Operations().GetState(3), OperationState::Locked);
}

// The first operation is out on a repeating quest and the second on its first quest when the
// tables bring back a third quest for the first. Both are paid for what they did before the new
// order counts.
TEST_F(OperationsTest, WhoIsOutWhenALaterVersionAddsAQuestIsPaidFirst)
{
    auto claimAll = [](int operation)
    {
        for (MansionOperationQuestProgress& quest : *Save().mansionOperationProgress[size_t(operation)].mainQuests)
            quest.questClaimed = true;
    };
    std::vector<MansionOperationQuest>& quests =
        SettingsAssets::Get<MansionOperationSettings>()->mansionOperations[0].MainQuestData;
    // A copy, since the entry itself is removed in the next step.
    const MansionOperationQuest added = quests.back();
    quests.pop_back();
    EventManager::Fire(UserLoggedInEvent{}, &Operations());
    claimAll(0);
    EventManager::Fire(UserLoggedInEvent{}, &Operations());
    // With its two quests claimed the first operation repeats, which also lets the second one
    // begin.
    Operations().Launch(0, {CapoService::HiredCapos()[0]});
    Operations().Launch(1, {CapoService::HiredCapos()[1]});
    Wait(1201);

    quests.push_back(added);
    EventManager::Fire(UserLoggedInEvent{}, &Operations());
    EXPECT_EQ(Operations().CountIn(OperationState::Completed), 2);
    EXPECT_EQ(Operations().Claim(0).size(), 1u);
    // The repeating reward has been paid, and only now does the third quest take its turn.
    EXPECT_FALSE(Operations().IsRepeating(0));
    EXPECT_EQ(Operations().GetState(0), OperationState::Unlocked);
    EXPECT_EQ(Operations().GetQuestNumber(0), 3);
    EXPECT_FALSE(Operations().Claim(1).empty()) << "though the first operation comes before it again";
}

TEST_F(OperationsTest, TheBriefingCountsDownToTheFirstWhoFitsWhenAllAreOut)
{
    // These two repeat, so each of them takes 300 minutes and keeps one of the epic people away.
    for (int operation : {0, 1})
        for (MansionOperationQuestProgress& quest : *Save().mansionOperationProgress[size_t(operation)].mainQuests)
            quest.questClaimed = true;
    EventManager::Fire(UserLoggedInEvent{}, &Operations());
    SettingsAssets::Get<MansionOperationSettings>()->mansionOperations[2].MainQuestData[0].QuestRequirements = {
        {.Rarity = Rarity::Epic, .Level = 5}};
    std::vector<std::shared_ptr<Capo>> epic = CapoService::HiredCapos();
    std::erase_if(epic, [](const auto& capo) { return capo->CardRarity() != Rarity::Epic; });
    ASSERT_GE(epic.size(), 3u);
    epic.resize(3);
    // Too weak by one level, so he must not count as somebody worth waiting for.
    epic[2]->Level = 4;
    Save().hiredCapos = epic;
    Operations().Launch(0, {epic[0]});
    // Puts 100 minutes between the two. The first has 200 left when the second leaves with 300,
    // and the hint names the sooner one: 3 h 20 min.
    Wait(100);
    Operations().Launch(1, {epic[1]});

    auto hint = [] { return Part(UIPanelIds::Mansion_Operations, "Go/Hint").Need<Label>().Text(); };
    Press(Entry(2));
    EXPECT_EQ(hint(), "They go on working meanwhile");
    Press(*Part(UIPanelIds::Mansion_Operations, "Places").Children().front());
    EXPECT_EQ(hint(), "Back in 3 h 20 min");
    Wait(30);
    EXPECT_EQ(hint(), "Back in 2 h 50 min");
    Wait(171);
    EXPECT_EQ(hint(), "They go on working meanwhile") << "he can go again";
    // Both are at home again, but in jail, and no waiting brings them back: the hint has to give
    // another reason than the time.
    epic[0]->Job = epic[1]->Job = Capo::JobType::Jail;
    Press(*Part(UIPanelIds::Mansion_Operations, "Places").Children().front());
    EXPECT_EQ(hint(), "Whoever could go is in jail. Tap a face to get them out.");
}

// Two places ask for the same rarity and only one person has it. As soon as he is chosen for the
// first, the second has nobody.
TEST_F(OperationsTest, TheBriefingSaysWhereNobodyIsLeft)
{
    for (MansionOperationQuest& quest :
         SettingsAssets::Get<MansionOperationSettings>()->mansionOperations[0].MainQuestData)
        quest.QuestRequirements = {{.Rarity = Rarity::Epic}, {.Rarity = Rarity::Epic}};
    std::erase_if(Save().hiredCapos, [](const auto& capo) { return capo->CardRarity() != Rarity::Epic; });
    Save().hiredCapos.resize(1);
    Press(Entry(0));
    SceneObject& words = Part(UIPanelIds::Mansion_Operations, "Instructions");
    auto places = [] { return Part(UIPanelIds::Mansion_Operations, "Places").Children(); };
    Press(*places()[0]);
    Press(Part(UIPanelIds::Mansion_Operations, "Cards/View/Content").FindAll<UI_InventoryItem>(false)[0]->GetObject());
    EXPECT_FALSE(words.IsActive()) << "he stands above it";
    Press(*places()[1]);
    EXPECT_TRUE(words.IsActive());
    EXPECT_EQ(words.Need<Label>().Text(), "Nobody fits yet");
}

// Other tables arrive in the middle of the game, and are withdrawn again.
class OtherOperationsTest : public OperationsTest
{
protected:
    // The cached tables themselves, so changes count at once for whoever reads them; Arrive then
    // tells the game about them.
    static std::vector<MansionOperation>& Tables()
    {
        return SettingsAssets::Get<MansionOperationSettings>()->mansionOperations;
    }
    void Arrive()
    {
        EventManager::Fire(RemoteTablesEvent{{"mansionoperationsettings.json"}}, std::string("test"));
        Run(0.1);
    }
    // Only marks the main quests. A login or Arrive has to follow before the service draws a
    // repeating one.
    static void FinishAll(int operation)
    {
        for (MansionOperationQuestProgress& quest : *Save().mansionOperationProgress[size_t(operation)].mainQuests)
            quest.questClaimed = true;
    }
    // Set after the constructor of the base has hired everybody; before that there would be nobody
    // in front.
    const CardRef whoGoes = CapoService::HiredCapos().front();
    // Asks for the card's own rarity so that it is among the candidates; the search result is used
    // unchecked. Cards are compared as pointers, not by what they stand for.
    static bool IsBusy(const CardRef& card)
    {
        const auto candidates = Operations().GetCandidates({.Rarity = card->CardRarity()});
        return std::ranges::find_if(candidates, [&](const auto& one) { return one.card == card; })->isBusy;
    }
};

// A fourth quest arrives, somebody leaves for it, and it is withdrawn while he is out.
TEST_F(OtherOperationsTest, WhoIsOutOnALostQuestIsPaidOnceLikeForTheLastOne)
{
    MansionOperationQuest added = Tables()[0].MainQuestData.back();
    // Longer than the other quests, so the time left shows which length he is held to.
    added.QuestDuration = 3000;
    for (int operation = 0; operation < 4; ++operation)
        FinishAll(operation);
    Record(MansionRoomType::WarRoom).level = 8;
    Tables()[0].MainQuestData.push_back(added);
    Arrive();
    ASSERT_EQ(Operations().GetQuestNumber(0), 4);
    Operations().Launch(0, {whoGoes});

    Tables()[0].MainQuestData.pop_back();
    Arrive();
    Wait(2900);
    Mansion().UpdateScene();
    // 3000 - 2900: he stays out as long as he was sent for, although the tables no longer know the
    // quest.
    EXPECT_NEAR(Operations().GetMinutesLeft(0), 100, 0.1);
    Wait(101);
    EXPECT_EQ(Operations().Claim(0).size(), 1u);
    // The lost quest pays a reward but doesn't raise the room.
    EXPECT_EQ(Record(MansionRoomType::WarRoom).level, 8);
    EXPECT_TRUE(Operations().IsRepeating(0));

    Tables()[0].MainQuestData.push_back(added);
    Arrive();
    // The claim was kept, so the returned quest isn't offered a second time.
    EXPECT_TRUE(Operations().IsRepeating(0)) << "it is done";
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(OtherOperationsTest, CardsOfALostEntryArePaidLikeTheLastOneAndTokensMayBeNone)
{
    // Draws the last entry and then takes it away, in this order, so that the index points one
    // past the end of what remains.
    const auto lose = [](auto& cards, int& drawn)
    {
        drawn = int(cards.size()) - 1;
        cards.pop_back();
    };
    for (int operation = 0; operation < 3; ++operation)
        FinishAll(operation);
    Tables()[0].RepeatingRewardData[0].capoTokens = {{.Probability = 1, .reward = {}}};
    Arrive();
    auto& records = Save().mansionOperationProgress;
    records[0].repeatingRewardIndex_CapoToken = 1; // none
    lose(Tables()[0].RepeatingRewardData[0].capoCards, records[0].repeatingRewardIndex_CapoCard);
    lose(Tables()[1].RepeatingRewardData[0].weaponCards, records[1].repeatingRewardIndex_WeaponCard);
    lose(Tables()[2].RepeatingRewardData[0].perkCards, records[2].repeatingRewardIndex_PerkCard);
    Arrive();
    for (int operation = 0; operation < 3; ++operation)
    {
        // Just the card: the drawn token is none and must not show up as an empty second reward.
        EXPECT_EQ(Operations().GetPromise(operation).size(), 1u) << operation;
        Operations().Launch(operation, Operations().FindStaff(operation));
        Wait(1201);
        EXPECT_EQ(Operations().Claim(operation).size(), 1u) << operation;
    }
}

// A fifth operation comes, somebody leaves for it, and then the whole operation disappears and
// returns.
TEST_F(OtherOperationsTest, WhoIsOutForALostOperationIsFreeInTimeAndPaidWhenItIsBack)
{
    for (int operation = 0; operation < 4; ++operation)
        FinishAll(operation);
    Entry(0); // the list is open
    // A copy, because the same operation is added again after it has been removed from the tables.
    const MansionOperation added = Tables()[0];
    Tables().push_back(added);
    Arrive();
    Operations().Launch(4, {whoGoes});
    Press(Entry(4));
    EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::Mansion_Operations));

    Tables().pop_back();
    Arrive();
    Run(0.5);
    // The briefing can't stay open for an operation that is gone, and its entry in the list is
    // hidden too.
    EXPECT_FALSE(Panels().PanelIsActive(UIPanelIds::Mansion_Operations));
    EXPECT_FALSE(Entry(4).IsActive());
    EXPECT_TRUE(IsBusy(whoGoes));
    Wait(61);
    // He is free when his 60 minutes are over, though there is nothing at which the reward could
    // be claimed.
    EXPECT_FALSE(IsBusy(whoGoes));
    // The record of the lost operation has to live through a save and a start, or there would be
    // nothing to pay when it returns.
    Restart();
    Wait(61);

    Tables().push_back(added);
    Arrive();
    EXPECT_EQ(Operations().GetState(4), OperationState::Completed);
    EXPECT_FALSE(Operations().Claim(4).empty());
    EXPECT_EQ(log.Errors(), "");
}

// Four operations share three clients, so one of them has to ask twice; but none may be left out
// for that.
TEST_F(OtherOperationsTest, NoClientAsksTwiceWhileAnotherAsksForNothing)
{
    for (int operation = 0; operation < 4; ++operation)
        FinishAll(operation);
    Arrive();
    // A set drops the double, so it equals the full list exactly when each client asks at least
    // once.
    auto clients = []
    {
        std::set<std::string> names;
        for (int operation = 0; operation < 4; ++operation)
            names.insert(LocSubstring(Operations().GetQuest(operation).QuestName).SubString());
        return names;
    };
    const std::set<std::string> all = {"Something for sale", "Something heavy", "Something to discuss"};
    for (int round = 0; round < 40; ++round)
    {
        EXPECT_EQ(clients(), all) << round;
        // The rounds go through the operations in turn, ten for each, and each claim draws a new
        // client for that one.
        Operations().Launch(round % 4, {whoGoes});
        Wait(301);
        Operations().Claim(round % 4);
    }

    for (int round = 0; round < 12; ++round)
    {
        // The indices are 0 to 2, so 3 lies beyond the end. Arrive has to replace it by a draw
        // that still leaves nobody out.
        Save().mansionOperationProgress[size_t(round % 4)].repeatingQuestIndex = 3;
        Arrive();
        EXPECT_EQ(clients(), all) << "the tables had a fourth one, who has gone";
    }
}

TEST_F(OperationsTest, TheFirstSkipIsFreeWhereverItIs)
{
    // Registers itself as the active lessons for as long as it lives, so the rest of the test runs
    // with them and the next test without.
    struct Lessons : ILessons
    {
        Lessons() { Active = this; }
        ~Lessons() override { Active = nullptr; }
    };
    Operations().Launch(0, {CapoService::HiredCapos().front()});
    // The first quest takes 60 minutes, at a tenth of a gold coin each.
    EXPECT_NEAR(Operations().GetSkipCost(0), 6, 0.1);
    EXPECT_FALSE(Operations().Skip(0)) << "he has no gold";
    // The refused skip brings up a notice that would be in the way of the taps.
    Panels().Hide(UIPanelIds::Info);
    const Lessons lessons;
    // The skip button exists in the briefing and in the list; each gets the free skip once.
    for (const bool isInBriefing : {true, false})
    {
        // Makes the free skip due again, for the second pass too.
        Save().ftueFlags = {};
        Panels().Hide(UIPanelIds::Mansion_Operations);
        SceneObject& entry = Entry(0);
        if (isInBriefing)
            Press(entry);
        Press(isInBriefing ? Part(UIPanelIds::Mansion_Operations, "Out/Skip") : *entry.FindChild("Open/Out/Skip"));
        EXPECT_EQ(Operations().GetState(0), OperationState::Completed) << isInBriefing;
        Operations().Claim(0);
        // The next quest is longer and shows that the price is back: the free skip is good for one
        // use.
        Operations().Launch(0, {CapoService::HiredCapos().front()});
        EXPECT_GE(Operations().GetSkipCost(0), 59) << "once, " << isInBriefing;
    }
    const double minutes = Operations().GetMinutesLeft(0);
    Operations().SkipByAd(0);
    // An advertisement takes an hour off the time left and doesn't end the quest.
    EXPECT_NEAR(minutes - Operations().GetMinutesLeft(0), 60, 0.1);
}
