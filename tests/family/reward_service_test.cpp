/*
 * Checks what comes out of briefcases and rewards: cards, money, tokens, guns and people, and how
 * they are reported, revealed and sent flying. Most tests build a reward or a case, hand it to the
 * inventory or to Pay, and then compare the save with what was put in. A case has to be in the
 * save before it is opened, and opening takes it out again. The save, the random source and the
 * event listeners are shared by everything in a test, so the order of the steps matters.
 */
#include "game/family/rewards/reward_service.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/scene/settings_assets.h"
#include "game/city/city_overview_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/records/capo_events.h"
#include "game/records/card_events.h"
#include "game/records/global_state.h"
#include "game/state/currency_service.h"
#include "game/state/flyout_service.h"
#include "game/ui/panels/doorman.h"
#include "tests/family/capo_test.h"

class RewardTest : public NewPlayerTest
{
protected:
    static RewardService& Rewards() { return Service::Get<RewardService>(); }
    static InventoryService& Inventory() { return Service::Get<InventoryService>(); }
    static BriefcaseDataRef AddBriefcase(EBriefcaseType type)
    {
        // Making a case does not store it. It must be handed to the inventory, or a test that
        // looks for it in the save will not find it.
        auto briefcase = RewardService::GetShootoutReward_BriefCase(type);
        Inventory().AddBriefcase({briefcase});
        return briefcase;
    }
};

TEST_F(RewardTest, AThousandCommonCasesKeepToTheTableAndDisturbNoOtherDraw)
{
    // The first draw after this seed is noted, then the seed is set again. If that same number
    // still comes after a thousand openings, none of them has drawn from the shared source.
    SharedRandom().Seed(7);
    const int nextDraw = SharedRandom().Int(0, 1'000'000);
    SharedRandom().Seed(7);
    const BriefcaseSetting& setting = Rewards().GetBriefcaseSettings(EBriefcaseType::Common);
    std::map<std::pair<CardRewardType, Rarity>, int> cards;
    size_t luckyTokens = 0;
    for (int i = 0; i < 1000; ++i)
    {
        const double cash = CurrencyService::SoftCurrency();
        // The state is put back after the case is made, so whatever the making draws does not
        // count. The opening below lies outside this bracket and has to leave the source alone by
        // itself.
        const std::uint64_t random = SharedRandom().State();
        auto briefcase = RewardService::GetShootoutReward_BriefCase(EBriefcaseType::Common);
        SharedRandom().Restore(random);
        const RewardService::Rewards rewards = Rewards().OpenBriefcase(briefcase);
        // This must stop the test: the sizes are unsigned, and fewer than three entries would make
        // the subtraction below wrap to a huge number.
        ASSERT_GE(rewards.size(), 3u);
        EXPECT_TRUE(rewards.front().IsCard);
        const ICardDetails* card = rewards.front().CardDetails.get();
        // Whatever is neither a gun nor a perk is counted as a capo, so a card of another kind
        // would show up as too many capos in the comparison with the table.
        const CardRewardType kind = dynamic_cast<const WeaponData*>(card) ? CardRewardType::Weapon
                                    : dynamic_cast<const PerkData*>(card) ? CardRewardType::Perk
                                                                          : CardRewardType::Capo;
        ++cards[{kind, card->CardRarity()}];
        // Three entries are taken as given in each case; what comes beyond them is a lucky roll.
        luckyTokens += rewards.size() - 3;
        EXPECT_DOUBLE_EQ(CurrencyService::SoftCurrency() - cash,
                         CityIncome::CurrencyPerMinute_NonZero * setting.minsCashGranted);
    }
    // The table holds percentages, so a thousand cases should give ten times the number: 20
    // percent means about 200 cards. The 70 leaves room for chance.
    for (const RarityRewardTypeProbability& card : setting.cardRewards)
        EXPECT_NEAR(cards[std::pair(card.type, card.rarity)], card.probability * 10, 70);
    // Each kind of token is rolled on its own, so one case may bring several. The expected number
    // is therefore the sum of the odds: 10 and 20 percent make about 300 tokens in a thousand
    // cases.
    float luck = 0;
    for (const RarityRewardProbability& tokens : setting.tokenRewardsIndividuallyRolled)
        luck += tokens.probability;
    EXPECT_NEAR(luckyTokens, luck * 10, 80);
    EXPECT_EQ(SharedRandom().Int(0, 1'000'000), nextDraw);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(RewardTest, WheneverTheGameIsKilledThereIsTheCaseOrItsContent)
{
    AddBriefcase(EBriefcaseType::Gold);
    SaveGameService::SaveGame();
    Run(0.5);
    // The tokens serve as the sign that the content has arrived, so there must be none before the
    // opening.
    ASSERT_TRUE(Save().characterShards.empty());
    Rewards().OpenBriefcase(Save().briefcases.front());
    KillAtEachFrame(
        [&]
        {
            const bool hasContent = !Save().characterShards.empty();
            // Exactly one of the two must hold. Both at once would let a player open the case
            // twice, and neither would mean that he has lost it.
            EXPECT_NE(hasContent, !Save().briefcases.empty());
            return hasContent;
        });
}

TEST_F(RewardTest, ACaseWithNothingInItStaysClosedAndTheOthersOpen)
{
    // The empty case comes first in the list below, to show that its failure does not keep the
    // later ones from being opened.
    auto empty = RewardService::GetFixedReward_BriefCase({}, EBriefcaseType::Gold);
    Inventory().AddBriefcase({empty});
    auto pending = RewardService::GetShootoutReward_BriefCase(EBriefcaseType::Silver);
    // This one waits in the list of pending cases and never enters the inventory, so the opening
    // has to clear that list as well.
    Save().pendingBriefcasesToOpen.push_back(pending);
    int opened = 0;
    EventManager::Listen<BriefcaseOpenEvent>([&] { ++opened; });
    // The four entries come from two cases, as the empty one adds nothing and sends no event.
    EXPECT_EQ(Rewards().OpenBriefcases({empty, AddBriefcase(EBriefcaseType::Diamond), pending}).size(), 4u);
    EXPECT_EQ(opened, 2);
    EXPECT_EQ(Save().briefcases, std::vector{empty});
    EXPECT_TRUE(Save().pendingBriefcasesToOpen.empty());
    EXPECT_TRUE(log.Has(Severity::Error, "There is nothing in a Gold case: it stays closed"));
}

TEST_F(RewardTest, ACaseIsOpenThoughWhoeverHearsOfItFails)
{
    int failures = 0;
    // One listener serves three events and throws each time. The opening has to go on after each
    // failure, or the later part of the content would be lost.
    auto fail = [&]
    {
        ++failures;
        throw std::runtime_error("The pencil is broken");
    };
    EventManager::Listen<CardEvent>(fail);
    EventManager::Listen<CraftEvent>(fail);
    EventManager::Listen<CapoHireEvent>(fail);
    BundleRevealData content;
    content.newWeapons = {{"Castanets"}};
    content.capoCards = {CapoCardReward{{{40}, false}, "CapoData_005"}};
    auto briefcase = RewardService::GetFixedReward_BriefCase(content, EBriefcaseType::Diamond);
    Inventory().AddBriefcase({briefcase});
    EXPECT_EQ(Rewards().OpenBriefcase(briefcase).size(), 3u) << "the gun, the cards, and tokens";
    EXPECT_GE(failures, 4);
    EXPECT_TRUE(Save().briefcases.empty());
    EXPECT_TRUE(WeaponService::TryGet("Castanets")->PlayersHolding().instance);
    // The count shows that the 40 cards have become a man although the listeners failed on the
    // way.
    EXPECT_EQ(CapoService::NumHiredCapos(), 2);
}

TEST_F(RewardTest, AFixedCaseOpensIntoWhatWasPutIntoIt)
{
    BundleRevealData content;
    content.amountCurrencies = {{CurrencyTypes::Hard, 15}};
    // The unknown gun stands among good content on purpose: it may cost an error in the log, but
    // not the rest of the case.
    content.newWeapons = {{"Castanets"}, {"no such gun"}};
    content.capoTokens[Rarity::Epic] = 3;
    CapoCardReward capo;
    capo.quantity = 20;
    capo.capoId = "CapoData_002";
    content.capoCards = {capo};
    EXPECT_TRUE(content.ShowCapoReveal());

    auto briefcase = RewardService::GetFixedReward_BriefCase(content, EBriefcaseType::Diamond);
    Inventory().AddBriefcase({briefcase});
    // The case goes through a save and a new start before it is opened, so its fixed content has
    // to survive being written and read.
    SaveGameService::SaveGame();
    Run(0.5);
    Start();
    EnterCity();
    ASSERT_EQ(Save().briefcases.size(), 1u);
    const size_t people = Save().hiredCapos.size();
    // Taken from the save, as the pointer from before the restart belongs to the earlier game.
    Rewards().OpenBriefcase(Save().briefcases.front());
    EXPECT_EQ(CurrencyService::HardCurrency(), 15);
    EXPECT_EQ(Save().characterShards[Rarity::Epic], 3);
    // Twenty cards are enough to make the man, so he joins the family as a person.
    EXPECT_EQ(Save().hiredCapos.size(), people + 1);
    EXPECT_EQ(Save().weapons.size(), 1u);
    EXPECT_TRUE(log.Has(Severity::Error, "Nobody knows what no such gun is"));
    EXPECT_TRUE(RewardService::HasQueuedReveals());
}

// As the store says of each case of its make.
TEST_F(RewardTest, TheNewcomerOfAFinishedCityBringsTokensForStars)
{
    Rewards().Pay(Service::Get<CityOverviewService>().AllCitySettings()[1].Reward, {.name = "NewCity"});
    const RewardService::Rewards content = Rewards().OpenBriefcase(Save().briefcases.back());
    // Two entries, the man and then the tokens; the checks below rely on the tokens being last.
    ASSERT_EQ(content.size(), 2u);
    EXPECT_TRUE(Service::Get<CapoService>().GetCapoOfCharacter("CapoData_020"));
    EXPECT_TRUE(dynamic_cast<const CapoToken*>(content.back().CardDetails.get()));
    EXPECT_GE(content.back().Quantity, 5);
}

TEST_F(RewardTest, ReportsNameAllThatIsInAReward)
{
    std::string received;
    EventManager::Listen<RewardEvent>([&](const RewardEvent& reward) { received = reward.RewardRecieved; });
    BundleRevealData reward = RewardBundles::Money(CurrencyTypes::Hard, 5);
    reward.newBriefcases = {RewardBundles::MakeBriefcase(EBriefcaseType::Gold)};
    reward.capoTokens = {{Rarity::Epic, 3}};
    reward.randomCapoCard = {{{2}, Rarity::Rare}};
    reward.capoCards = {{{{4}}, "CapoData_002"}};
    reward.perkCards = {{{{6}}, PerkId::Perk_Common_Rage}};
    reward.weaponCards = {{{{7}}, "dooropener"}, {{{1}, true, Rarity::Legendary}, ""}};
    reward.gearCards = {{{{8}}, "Gear_HipFlask"}};
    reward.giftCards = {{{{9}}, "Gift_TiePin"}};
    reward.newSpecificCapos = {std::make_shared<Capo>()};
    reward.newSpecificCapos.front()->characterDataId = "CapoData_005";
    reward.newWeapons = {{"Castanets"}};
    reward.newPerks = {{PerkId::Perk_Common_Regenerate}};
    Rewards().Pay(reward, {.name = "Test"});
    // The order is fixed and does not follow the order of filling: money, new things, cards,
    // tokens, cases. Money carries its amount, in six decimals and a three-digit exponent. Cards
    // are named without their number, and a random one by its rarity.
    EXPECT_EQ(received, "Hard=5.000000E+000,weapon=Castanets,capo=CapoData_005,perk=Perk_Common_Regenerate,"
                        "capo=CapoData_002,capoCard=Rare,weapon=dooropener,weapon=Legendary,perk=Perk_Common_Rage,"
                        "gear=Gear_HipFlask,gift=Gift_TiePin,capoCard=Epic,briefcase=Gold");
}

TEST_F(RewardTest, OldPurchasesComeIntoTheSave)
{
    HashedSaveSync_1_4_0 purchases;
    LenientReader reader;
    FromJson(purchases, Json::Parse(R"({"c": [{"Item1": 2, "Item2": 50}],
        "p": [{"Item1": 0, "Item2": 30, "Item3": 1000}, {"Item1": 3, "Item2": 30, "Item3": 70}],
        "B": [{"Item1": 2, "Item2": 2}], "C": ["CapoData_005"], "CT": [{"Item1": 1, "Item2": 2.9}, {"Item1": 1, "Item2": 1}],
        "NI": true, "FRA": true, "BI": {"amount": 2, "minsDuration": 90}})"),
             reader);
    ASSERT_EQ(reader.Problems(), 0);
    // Set before Make, which turns minutes into money. Thirty minutes at 50 are 1500, more than
    // the 1000 that the purchase grants at least. The other entry stays at its least amount, 70.
    CityIncome::CurrencyPerMinute_NonZero = 50;
    const double cash = CurrencyService::SoftCurrency();
    Rewards().Pay(RewardBundles::Make(purchases), {.name = "Test"});
    EXPECT_EQ(CurrencyService::SoftCurrency() - cash, 1500);
    EXPECT_EQ(CurrencyService::HardCurrency(), 50);
    EXPECT_EQ(CurrencyService::CapoCurrency(), 70);
    ASSERT_EQ(Save().briefcases.size(), 2u);
    // Both cases come from one entry with a count of two, and still each needs a seed of its own.
    EXPECT_NE(Save().briefcases[0]->Seed, Save().briefcases[1]->Seed);
    // The fraction is cut off before adding: 2.9 becomes 2, and with the other 1 that makes 3.
    EXPECT_EQ(Save().characterShards[Rarity::Rare], 3);
    EXPECT_TRUE(Service::Get<CapoService>().GetCapoOfCharacter("CapoData_005"));
    // He came as a person, so no cards of his may lie in the inventory as well.
    EXPECT_EQ(Inventory().GetCardCount<CharacterData>("CapoData_005"), 0);
    EXPECT_TRUE(Save().IAP_NoInterstitials && Save().IAP_FreeRewardedAds);
}

TEST_F(RewardTest, WhoWasBoughtComesOnceFromTheDoorAndThenAsCards)
{
    // He already waits at the door. The purchase must take this man in and not make a second one.
    CapoService::UnhiredCapos() = {Service::Get<CapoService>().GenerateCapoFromId("CapoData_005", false, true)};
    HashedSaveSync_1_4_0 purchase;
    purchase.specificCapos = {"CapoData_005"};
    // The first round brings the man and no cards. The second finds him hired and pays the number
    // of cards that he would cost to make. That cost is read before the first round begins.
    for (int cards : {0, InventoryService::GetCraftingInfo<CharacterData>("CapoData_005")->cost})
    {
        Rewards().Pay(RewardBundles::Make(purchase), {.name = "Test"});
        EXPECT_EQ(std::ranges::count(Save().hiredCapos, "CapoData_005", &Capo::characterDataId), 1);
        EXPECT_EQ(InventoryService::GetCardCount<CharacterData>("CapoData_005"), cards);
    }
    EXPECT_TRUE(CapoService::UnhiredCapos().empty());
}

TEST_F(RewardTest, MinutesOfRosesAreThoseOfTheGarden)
{
    HashedSaveSync_1_4_0 purchase;
    purchase.instantCurrencies = {{CurrencyTypes::Capo, 30, 70}};
    Save().DebtCollectorIndex = 2;
    EXPECT_EQ(RewardBundles::Make(purchase).amountCurrencies.front().value, 70) << "there is none yet";
    Save().mansionRooms[MansionRoomType::Garden] = {};
    // Thirty minutes now bring 90, which is 3 a minute and more than the least amount of 70.
    EXPECT_EQ(RewardBundles::Make(purchase).amountCurrencies.front().value, 90);
}

TEST_F(RewardTest, WhatWasMadeOfItsCardsDoesNotFlyAndSmallChangeDoes)
{
    std::vector<int> amounts;
    EventManager::Listen<FlyoutService::FlyoutEvent_RequestPlay>(
        [&](const FlyoutService::FlyoutEvent_RequestPlay& request) { amounts.push_back(request.amount); });
    CapoCardReward capo;
    // Of the 23 cards 20 go into making the man, so 3 are left to fly.
    capo.quantity = 23;
    capo.capoId = "CapoData_002";
    RewardService::Rewards rewards{*Inventory().AddCards(capo)};
    auto& currency = Service::Get<CurrencyService>();
    // A flyout takes a whole number. 0.4 must not vanish and is shown as 1, while 1e12 does not
    // fit and stops at INT_MAX.
    for (double amount : {0.4, 1e12})
        rewards.push_back(currency.AddCurrency(CurrencyTypes::Soft, amount));
    // A reward with nothing in it must ask for no flyout, so it leaves no number in the list.
    rewards.push_back({});
    Rewards().SendRewardFlyoutRequests(rewards, false);
    EXPECT_EQ(amounts, (std::vector<int>{3, 1, INT_MAX}));
}

TEST_F(RewardTest, WhoeverIsNewIsRevealedOnceAlsoThoseWhoComeMeanwhile)
{
    // Stands in for the screen that shows new cards. It registers itself while it lives, notes
    // each name and takes 0.1 seconds for it, so the four names need 0.4 of the second that the
    // test runs.
    struct Reveal : ICardReveal
    {
        Reveal() { Active = this; }
        ~Reveal() override { Active = nullptr; }
        // The name is taken by value because the coroutine goes on after the caller's string may
        // be gone.
        Task<> Show(std::string name)
        {
            shown.push_back(std::move(name));
            co_await Delay(0.1);
        }
        Task<> RevealCapo(std::string characterId, bool) override
        {
            // True for the first reveal alone, so one more man joins the queue while it is being
            // worked through.
            if (shown.empty())
                Save().CapoRevealQueue.push_back("CapoData_003");
            return Show(characterId);
        }
        Task<> RevealWeapon(std::string name) override { return Show(name); }
        Task<> RevealPerk(PerkId perk) override { return Show(ToText(perk)); }

        std::vector<std::string> shown;
    };
    const DoNotDisturb nobodyElseShowsThem;
    ICardReveal::Active = nullptr;
    Save().CapoRevealQueue = {"CapoData_002"};
    Save().WeaponRevealQueue = {"dooropener"};
    Save().PerkRevealQueueById = {PerkId::Perk_Common_Rage};
    Rewards().ShowRewardQueue().Forget();
    Run(1);
    // A call without anybody to show the cards must leave the queues as they are, or these
    // newcomers would never be revealed.
    EXPECT_TRUE(RewardService::HasQueuedReveals()) << "nobody can show them yet";

    Reveal reveal;
    Rewards().ShowRewardQueue().Forget();
    Run(1);
    // All capos come first, the late one among them, then the guns, then the perks.
    EXPECT_EQ(reveal.shown,
              (std::vector<std::string>{"CapoData_002", "CapoData_003", "dooropener", "Perk_Common_Rage"}));
    EXPECT_FALSE(RewardService::HasQueuedReveals());
    EXPECT_TRUE(Save().WeaponRevealQueue.empty() && Save().PerkRevealQueueById.empty());
}
