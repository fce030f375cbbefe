// The road of a purchase: what goes wrong on it, and that all is paid once and had once.
#include "tests/store/store_test.h"

using StoreManagerTest = StoreTest;

// Each row breaks one call, buys, and compares the stages reported on the way; then the backend is
// mended and asked again, and only then is it settled what has arrived, been reported and been
// paid.
TEST_F(StoreManagerTest, WhateverHappensOnTheWayHePaysForWhatHeGets)
{
    using Fault = BackEnd::Fault;
    struct
    {
        const char* operation;
        Fault fault;
        bool pays;
        // The stages in the order they came, each followed by a space. Jammed after Delayed need
        // not be the end of it: where only the answer was lost, the goods still come later.
        const char* stages;
        bool isBoughtAtOnce, isBought; // or once the store has answered again
        const char* reports = "bought ";
    } purchases[] = {
        {"", {}, true, "Asking Paying Paid ", true, true},
        {"", {}, false, "Asking Cancelled ", false, false, ""},
        {"BuyItem", {.seconds = 1.5}, true, "Asking Paying Paid ", true, true},
        {"BuyItem", {.seconds = 3}, true, "Asking Paying Delayed Paid ", false, true},
        {"BuyItem", {.seconds = -1}, true, "Asking Paying Delayed Jammed ", false, false, ""},
        {"BuyItem", {.losesAnswer = true}, true, "Asking Paying Delayed Jammed ", false, true},
        {"BuyItem", {.code = "TitleDisabled"}, true, "Asking Paying Jammed ", false, false, "failed "},
        {"BuyItem", {.text = "<html>"}, true, "Asking Paying Jammed ", false, false, ""},
        {"OpenStore", {.code = "TitleDisabled"}, true, "Jammed ", false, false, ""},
        {"OpenStore", {.seconds = -1}, true, "Jammed ", false, false, ""},
        {"ConfirmItem", {.seconds = -1}, true, "Asking Paying Paid ", true, true},
    };
    // Carried from row to row. Five of the eleven rows end in a purchase at 1 each, so the 5 are
    // used up exactly; a further buying row needs a fuller purse.
    int purse = 5;
    for (const auto& purchase : purchases)
    {
        SCOPED_TRACE(std::string(purchase.operation) + " " + purchase.stages);
        stages.clear();
        arrived.clear();
        reports.clear();
        pays = purchase.pays;
        BackEnd::Break(purchase.operation, purchase.fault);
        EXPECT_EQ(Buy("pocket_money"), purchase.isBoughtAtOnce);
        Run(6);
        EXPECT_EQ(stages, purchase.stages);
        EXPECT_FALSE(Manager().IsProcessingAction());
        BackEnd::Mend();
        // A purchase whose answer was lost is found by this question, which is why arrivals are
        // checked only below it.
        AskAgain();
        EXPECT_EQ(arrived, purchase.isBought ? "pocket_money " : "");
        EXPECT_EQ(reports, purchase.reports);
        // isBought counts as 0 or 1, and the subtraction changes purse itself, so the next line
        // compares with the new value.
        EXPECT_EQ(Account().purse, purse -= purchase.isBought);
        EXPECT_EQ(Manager().Purse(), purse);
    }
    for (const PlatformStore::Purchase& purchase : Account().purchases)
        EXPECT_TRUE(purchase.isConfirmed);
}

TEST_F(StoreManagerTest, WhatWasPaidComesByItselfHoweverOftenNobodyAnswers)
{
    BackEnd::Break("BuyItem", {.losesAnswer = true});
    EXPECT_FALSE(Buy("pocket_money"));
    RunUntil([&] { return stages.ends_with("Jammed "); });
    BackEnd::Break("OpenStore", {.losesAnswer = true});
    auto pass = [](int seconds, auto step)
    {
        for (int second = 0; second < seconds; ++second)
            step();
    };
    BackEnd::ForgetCalls();
    pass(14, [&] { Step(1); });
    // Fourteen seconds bring one question, whose answer is lost too, so nothing has arrived; a
    // later one within the next 65 seconds brings it.
    EXPECT_EQ(std::ranges::count(BackEnd::Calls(), "OpenStore"), 1) << "after ten seconds";
    EXPECT_EQ(arrived, "");
    pass(65, [&] { Step(1); });
    Run(0.5);
    EXPECT_EQ(arrived, "pocket_money ");
    EXPECT_EQ(reports, "bought ");
    BackEnd::ForgetCalls();
    pass(300, [&] { Step(1); });
    EXPECT_LE(std::ranges::count(BackEnd::Calls(), "OpenStore"), 0) << "all is his";
}

TEST_F(StoreManagerTest, WhoBuysAgainWhileAnOrderIsOpenPaysOnce)
{
    // The first Buy gives up before the four seconds are over. The second succeeds on the same
    // order; when the late answer comes as well, it must neither charge nor deliver again: 5
    // becomes 4, once.
    BackEnd::Break("BuyItem", {.seconds = 4});
    EXPECT_FALSE(Buy("pocket_money"));
    EXPECT_TRUE(Buy("pocket_money")) << "the second question is the faster one";
    Run(4);
    EXPECT_EQ(Account().purse, 4);
    EXPECT_EQ(arrived, "pocket_money ");

    // Now the order is paid but its answer is lost. The next Buy settles that order without
    // showing a bill, so the two together cost 1.
    BackEnd::Break("BuyItem", {.losesAnswer = true});
    EXPECT_FALSE(Buy("pocket_money"));
    Run(4);
    stages.clear();
    EXPECT_TRUE(Buy("pocket_money"));
    EXPECT_EQ(stages, "Paid ") << "he has paid: nobody asks him again";
    EXPECT_EQ(Account().purse, 3);

    Task<bool> first = Manager().BuyProductAsync(Product("pocket_money"));
    Task<bool> second = Manager().BuyProductAsync(Product("pocket_money")); // a double tap
    RunUntil([&] { return first.IsDone(); });
    EXPECT_TRUE(first.Result());
    EXPECT_FALSE(second.Result());
    EXPECT_EQ(Account().purse, 2);
}

TEST_F(StoreManagerTest, APurchaseStaysOpenUntilItsContentsAreSaved)
{
    // The handler fails in both ways: the first try returns false, the second throws, the third
    // returns true. Buy makes the first, and each AskAgain in the loop makes one more.
    int tries = 0;
    Manager().OnPurchaseProcessing(
        [&](const StorePurchaseEventArgs& args) -> Task<bool>
        {
            EXPECT_EQ(args.receipt.priceAmountMicros, 1'000'000);
            if (++tries == 2)
                throw Error("The cellar is flooded");
            co_return tries > 2;
        });
    EXPECT_FALSE(Buy("pocket_money"));
    for (int answer = 1; answer < 3; ++answer)
    {
        EXPECT_EQ(arrived, "");
        EXPECT_FALSE(Account().purchases.at(0).isConfirmed);
        AskAgain();
    }
    EXPECT_EQ(arrived, "pocket_money ");
    EXPECT_TRUE(Account().purchases.at(0).isConfirmed);
    AskAgain();
    EXPECT_EQ(tries, 3);
}

TEST_F(StoreManagerTest, WhatComesByItselfEndsNobodyElsesPurchase)
{
    // The sock is ordered without the game hearing of it, so it turns up around the Buy of
    // something else. It must be delivered without making that Buy true or adding a stage to it.
    BuyUnheard("sock", "an order");
    pays = false;
    EXPECT_FALSE(Buy("pocket_money"));
    Run(0.2);
    EXPECT_EQ(arrived, "sock ");
    EXPECT_EQ(stages, "Asking Cancelled ");
}

TEST_F(StoreManagerTest, APaidProductThatNobodyListsWaitsForAGameThatDoes)
{
    // Paid for, but in no catalogue: the order must stay unconfirmed, for a confirmed one wouldn't
    // be handed out again.
    BuyUnheard("morning_paper", "an order");
    AskAgain();
    EXPECT_TRUE(log.Has(Severity::Error, "No matching product for the ID 'morning_paper' could be found. It is paid, "
                                         "and stays open"));
    EXPECT_FALSE(Account().purchases.at(0).isConfirmed);
    auto paper = std::make_shared<IAPProduct>();
    paper->generalProductId = "morning_paper";
    SettingsAssets::Get<ProductCatalogue>()->products.push_back(paper);
    EventManager::Fire(UserLoggingOutEvent{}, &Manager());
    AskAgain();
    EXPECT_EQ(arrived, "morning_paper ");
    EXPECT_TRUE(Account().purchases.at(0).isConfirmed);
}

TEST_F(StoreManagerTest, WithoutThePlatformsStoreTheGameGoesOnAndAsksAgain)
{
    // A thousand failures outlast the repeats, so the store stays unready until Mend. The city has
    // to be reached all the same.
    BackEnd::Break("OpenStore", {.times = 1000, .code = "ServiceUnavailable"});
    Start();
    RunUntil([&] { return IsInCity(); });
    Run(1);
    EXPECT_FALSE(Manager().IsStoreReady());
    EXPECT_FALSE(Buy("pocket_money"));
    BackEnd::Mend();
    AskAgain();
    EXPECT_TRUE(Manager().IsStoreReady());
    EXPECT_TRUE(Buy("pocket_money"));
}

// What stays bought

class Favour : public RewardBase
{
public:
    bool CanApplyReward() const override { return true; }
    bool CanRescindReward() const override { return true; }
    Task<bool> ApplyReward() override { return Grant(true); }
    Task<bool> RescindReward() override { return Grant(false); }
    // Applying and rescinding both end here and succeed at once, so isGranted tells which of them
    // was called last.
    Task<bool> Grant(bool value)
    {
        isGranted = value;
        co_return true;
    }
    bool isGranted = false;
};

TEST_F(StoreManagerTest, ASubscriptionEndsOnlyByAClearNo)
{
    auto favour = New<Favour>();
    auto subscribe = [&]
    {
        auto paper = std::make_shared<IAPProduct>();
        paper->generalProductId = "morning_paper";
        paper->productType = ProductType::Subscription;
        // The null entry must be stepped over, and the reward behind it still be applied.
        paper->rewards = {nullptr, favour};
        SettingsAssets::Get<ProductCatalogue>()->products.push_back(paper);
        EventManager::Fire(UserLoggingOutEvent{}, &Manager());
        AskAgain();
    };
    subscribe();
    EXPECT_TRUE(Buy("morning_paper"));
    EXPECT_TRUE(favour->isGranted);
    EXPECT_FALSE(Buy("morning_paper")) << "he has it";
    EXPECT_EQ(Account().purse, 3);
    Run(1);
    EXPECT_TRUE(favour->isGranted);

    // After 31 days the subscription has run out, but every question fails. An error isn't a no:
    // the reward stays through 310 seconds of failures and goes only when the store really
    // answers.
    Time::SetDeviceUtc(Time::DeviceUtc() + 31 * TimeSpan::ticksPerDay);
    BackEnd::Break("OpenStore", {.times = 1000, .code = "ServiceUnavailable"});
    auto pass = [&](int seconds)
    {
        for (int second = 0; second < seconds; ++second)
            Step(1);
    };
    pass(310);
    EXPECT_TRUE(favour->isGranted) << "nobody could tell";
    BackEnd::Mend();
    pass(310);
    EXPECT_FALSE(favour->isGranted);
    EXPECT_FALSE(Manager().HasProductBeenBought(*Product("morning_paper")));
}

// Products

TEST(IAPProductTest, TheIdOfAPlatformGoesBeforeTheGeneralOne)
{
    using enum PlatformFlags;
    IAPProduct product{.generalProductId = "sock"};
    product.platformProductId = {{Android | IPhone, "a"}, {Android, "b"}};
    struct
    {
        PlatformFlags set;
        const char *id, *onAndroid, *onIPhone;
    } changes[] = {
        {Desktop, "d", "a", "a"}, {Android, "c", "c", "a"}, {Android, "", "sock", "a"}, {IPhone, "", "sock", "sock"}};
    // The changes build on each other. Setting "c" gives Android its own ID and leaves "a" to
    // IPhone; an empty ID then leaves Android with neither "a" nor the old "b", so the general
    // "sock" shows. In the end only the Desktop entry remains.
    for (const auto& [platform, id, onAndroid, onIPhone] : changes)
    {
        product.SetProductIdForPlatform(platform, id);
        EXPECT_EQ(product.GetProductIdForPlatform(Android), onAndroid);
        EXPECT_EQ(product.GetProductIdForPlatform(IPhone), onIPhone);
    }
    EXPECT_EQ(product.platformProductId.size(), 1u);
    product.supportedPlatforms = IPhone;
    EXPECT_FALSE(product.IsProductEnabledForPlatform(Android));
    EXPECT_TRUE(product.IsProductEnabledForPlatform(IPhone));
}

TEST(IAPProductTest, ThePlatformTellsThePriceAndKeepsOurNames)
{
    IAPProduct product{.metaData = {.icon = "S_Icn_Currency_Hard", .title = "Store_Header", .priceString = "?"}};
    // With true, our icon and title are kept and the blank price text is passed over, while the
    // price of 5 is taken. With false, further down, the missing icon is taken as it is.
    product.SetOverrideMetaData({.price = 5, .priceString = " "}, true);
    EXPECT_EQ(product.GetOverridableMetaData().icon, "S_Icn_Currency_Hard");
    EXPECT_EQ(product.GetOverridableMetaData().title, LocID("Store_Header"));
    EXPECT_EQ(product.GetOverridableMetaData().priceString, "?");
    EXPECT_EQ(product.GetOverridableMetaData().price, 5);
    product.SetOverrideMetaData({.price = 7}, false);
    EXPECT_EQ(product.GetOverridableMetaData().icon, "");
    product.ResetData();
    EXPECT_EQ(product.GetOverridableMetaData().price, 0);
}

TEST(IAPProductTest, ReportsKeepTheirWayWithPrices)
{
    struct
    {
        float price;
        // What comes out when the receipt is blank: the digits of the price without its point, so
        // 4.99 gives 499 and 0.5 gives 5, while whole prices stay as they are. These aren't
        // micros.
        std::int64_t withoutReceipt;
    } prices[] = {{4.99f, 499}, {5, 5}, {0.5f, 5}, {12, 12}};
    for (const auto& [price, expected] : prices)
    {
        IAPProduct product{.metaData = {.price = price}};
        EXPECT_EQ(PlatformStoreAdapter::CreateStoreReceipt(" ", product).priceAmountMicros, expected);
        EXPECT_FLOAT_EQ(IAPEvent::Of(product, true).IAPProductPrice, price / 100);
    }
}

TEST(IAPProductTest, AReceiptIsReadOrSaysThatItIsNone)
{
    Log::Capture log;
    const IAPProduct product{.generalProductId = "sock"};
    const PlatformStore::Purchase purchase{
        .productId = "sock", .order = "7", .date = DateTime::From(2030, 1, 2, 3, 4, 5).ticks, .price = 3};
    const std::string raw = PlatformStoreAdapter::MakeReceipt(purchase);
    const StoreReceipt receipt = PlatformStoreAdapter::CreateStoreReceipt(raw, product);
    EXPECT_EQ(receipt.orderId, "7");
    EXPECT_EQ(receipt.productId, "sock");
    EXPECT_EQ(receipt.orderDate.ticks, purchase.date);
    EXPECT_EQ(receipt.priceAmountMicros, 3'000'000);
    EXPECT_EQ(receipt.priceCurrencyCode, "XTS");
    // Each fails differently: no JSON, no payload, an empty payload, a number where text belongs,
    // and a payload whose inner parts are empty. The unreadable text must still be found in the
    // receipt.
    for (const char* unreadable : {"<html>", "{}", R"({"Payload":"{}"})", R"({"Payload":7})",
                                   R"({"Payload":"{\"json\":\"{}\",\"skuDetails\":[]}"})"})
    {
        const StoreReceipt error = PlatformStoreAdapter::CreateStoreReceipt(unreadable, product);
        EXPECT_EQ(error.orderId, "ERROR") << unreadable;
        EXPECT_NE(error.rawReceipt.find(unreadable), std::string::npos);
    }
}
