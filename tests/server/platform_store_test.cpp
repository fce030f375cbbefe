/*
 * Checks the store's purse and its orders, with the clock moved about, answers lost and the game
 * killed at each change to the disk. A purchase goes out under an order from OrderFor, which stays
 * the same until the store has listed it, so sending it again can't cost twice. Open reports
 * purse, prices and purchases, and Confirm marks one of these as received.
 */
#include "engine/core/date_time.h"
#include "game/server/platform_store.h"
#include "tests/server/back_end_test.h"

class PlatformStoreTest : public BackEndTest
{
protected:
    PlatformStore::Answer Open() { return Await(PlatformStore::Open(ticket)); }

    // The purse afterwards, or the code of the refusal.
    std::string Buy(const std::string& product, const std::string& order)
    {
        try
        {
            return PlatformStore::PriceText(Await(PlatformStore::Buy(product, order, ticket)).purse);
        }
        catch (const BackEndError& error)
        {
            return error.code;
        }
    }

    const std::string ticket = TicketOf("desk");
    // Open needs the ticket, so this member has to stay below it. It also gives the account its
    // first purse of 5.
    const std::string account = Open().accountId;
};

TEST_F(PlatformStoreTest, ThePurseFillsOnceADayWhateverTheClockSays)
{
    const std::int64_t firstDay = DateTime::From(2030, 5, 10, 23, 59).ticks;
    // Each day since the last adds one, up to 30: from day 1 to day 4 the purse goes from 6 to 9,
    // and 85 days after day 5 fill it. On day 5 it is 9 + 1 - 5 for the flowerpot; the piano costs
    // 20. Set back from day 91 to 60, the purse waits for day 92, 32 days off. At day 59 the later
    // date is dropped, so day 60 pays again.
    struct
    {
        int day;
        const char* bought;
        int purse, daysToNext;
    } visits[] = {
        {0, "", 5, 1},   {0, "", 5, 1},          {1, "", 6, 1},
        {4, "", 9, 1},   {2, "", 9, 3}, // set back: nothing twice,
        {4, "", 9, 1},   {5, "flowerpot", 5, 1}, {90, "", 30, 1},
        {91, "", 30, 1}, {91, "piano", 10, 1},   {60, "", 10, 32}, // as long as it can have been a mistake
        {59, "", 10, 1},                                           // more than a month ahead is forgotten
        {60, "", 11, 1},
    };
    // The clock is set before the newcomer first opens the store, so that its count starts on day
    // 0. The fixture's own account was opened under another time.
    Time::SetDeviceUtc(firstDay);
    const std::string newcomer = TicketOf("couch");
    int order = 0;
    for (const auto& [day, bought, purse, daysToNext] : visits)
    {
        Time::SetDeviceUtc(firstDay + day * TimeSpan::ticksPerDay);
        if (*bought)
            Await(PlatformStore::Buy(bought, "order " + std::to_string(++order), newcomer));
        const PlatformStore::Answer answer = Await(PlatformStore::Open(newcomer));
        EXPECT_EQ(answer.purse, purse) << "on day " << day;
        EXPECT_EQ(answer.daysToNext, daysToNext) << "on day " << day;
        EXPECT_EQ(answer.DaysUntil(purse), 0);
        // The first of the three comes at the next payment and the other two a day apart, hence +
        // 2. The count goes on past 30, where the purse itself stops.
        EXPECT_EQ(answer.DaysUntil(purse + 3), daysToNext + 2);
    }
}

TEST_F(PlatformStoreTest, AnOrderIsPaidOnceHoweverOftenItIsSent)
{
    const std::string order = PlatformStore::OrderFor(account, "pocket_money");
    // The purchase is made and only the answer is lost, so the game can't tell whether it has
    // paid.
    BackEnd::Break("BuyItem", {.losesAnswer = true});
    EXPECT_EQ(Buy("pocket_money", order), "ServiceUnavailable");
    Preferences::Reload(); // the game was killed meanwhile
    // The order has to come back from the stored preferences: a fresh one would pay a second time
    // for the same thing.
    EXPECT_EQ(PlatformStore::OrderFor(account, "pocket_money"), order);
    EXPECT_NE(PlatformStore::OrderFor(account, "sock"), order);
    // 5 - 1 for the pocket money, and the same again for the repeat, as the store knows the order.
    EXPECT_EQ(Buy("pocket_money", order), "¤4.00");
    EXPECT_EQ(Buy("pocket_money", order), "¤4.00");

    const PlatformStore::Answer answer = Open();
    ASSERT_EQ(answer.purchases.size(), 1u);
    EXPECT_EQ(answer.purchases[0].order, order);
    EXPECT_FALSE(answer.purchases[0].isConfirmed);
    const std::string next = PlatformStore::OrderFor(account, "pocket_money");
    EXPECT_NE(next, order) << "the store has told of it";
    EXPECT_EQ(Buy("pocket_money", next), "¤3.00");

    EXPECT_TRUE(Await(PlatformStore::Confirm(order, ticket)).purchases[0].isConfirmed);
    EXPECT_FALSE(Open().purchases[1].isConfirmed);
}

TEST_F(PlatformStoreTest, WhatIsRefusedCostsNothing)
{
    // The piano costs more than the 5 in the purse. The cigar box belongs to the other catalogue,
    // the one BuyItem sells from for game currencies.
    struct
    {
        const char *product, *outcome;
    } orders[] = {{"piano", "InsufficientFunds"}, {"cigar_box", "ItemNotFound"}, {"moon", "ItemNotFound"}};
    for (const auto& [product, outcome] : orders)
        EXPECT_EQ(Buy(product, product), outcome);
    BackEnd::Break("BuyItem", {.code = "TitleDisabled"});
    EXPECT_EQ(Buy("sock", "a"), "TitleDisabled");
    // This parses as JSON but isn't the object Open expects, and has to end as a BackEndError like
    // other failures.
    BackEnd::Break("OpenStore", {.text = "[]"});
    EXPECT_THROW(Open(), BackEndError);
    EXPECT_EQ(Open().purse, 5);
    EXPECT_TRUE(Open().purchases.empty());
    EXPECT_EQ(Open().prices["sock"], 3);
    EXPECT_FALSE(Open().prices.contains("cigar_box"));
}

TEST_F(PlatformStoreTest, WheneverTheGameIsKilledTheThingIsPaidOrTheMoneyThere)
{
    const std::string killed = data.path + "-killed"; // the disk as it was right before one of its changes
    int kills = 0, bought = 0;
    // Round n buys with a new account and copies the folder right before change n of that
    // purchase. It then goes on from the copy, as a game started again after the kill would.
    for (;; ++kills)
    {
        const std::string buyer = TicketOf("device " + std::to_string(kills));
        const std::string id = Await(PlatformStore::Open(buyer)).accountId;
        auto buy = [&] { Await(PlatformStore::Buy("sock", PlatformStore::OrderFor(id, "sock"), buyer)); };
        Files::SetStepHook(
            [&, step = kills](Files::Step, const std::string&) mutable
            {
                // The counter passes zero once, so there is one copy a round. Returning 0 lets the
                // change itself go ahead.
                if (step-- == 0)
                    std::filesystem::copy(data.path, killed, std::filesystem::copy_options::recursive);
                return 0;
            });
        buy();
        Files::SetStepHook(nullptr);
        if (!std::filesystem::exists(killed))
            break; // it has no more changes

        Files::SetDataFolder(killed);
        // The preferences in memory are from after the purchase; without reloading, the order
        // wouldn't be the one the killed game knew.
        Preferences::Reload();
        const PlatformStore::Answer answer = Await(PlatformStore::Open(buyer));
        // A sock costs 3, so 5 without a purchase or 2 with one; anything else is money lost or a
        // thing for nothing.
        EXPECT_EQ(answer.purse, answer.purchases.empty() ? 5 : 2);
        bought += int(answer.purchases.size());
        if (answer.purchases.empty())
            buy();
        EXPECT_EQ(Await(PlatformStore::Open(buyer)).purse, 2);
        Files::SetDataFolder(data.path);
        Preferences::Reload();
        std::filesystem::remove_all(killed);
    }
    // Guards against a loop that proves nothing: the hook must have seen several changes, and some
    // copy must already hold the purchase.
    EXPECT_GT(kills, 3);
    EXPECT_GT(bought, 0);
}
