// The window of the platform's store, pressed as players press it.
#include "engine/ui/form.h"
#include "engine/ui/input.h"
#include "engine/ui/label.h"
#include "game/ui/screens/ui_loading_overlay.h"
#include "tests/store/store_test.h"

class PlatformBillTest : public StoreTest
{
protected:
    // With no Buyer to answer for the player, the bill stays open until a test decides it.
    PlatformBillTest() { PlatformBill::Buyer = nullptr; }

    static PlatformBill* Bill() { return World::Current().Find<PlatformBill>(); }
    // A hidden part counts as missing: null comes back when there is no bill, no such child, or
    // one that isn't active in the tree.
    static SceneObject* Part(const std::string& path)
    {
        SceneObject* part = Bill() ? Bill()->GetObject().FindChild("Paper/" + path) : nullptr;
        return part && part->IsActiveInTree() ? part : nullptr;
    }
    static std::string Text(const std::string& path) { return Part(path) ? Part(path)->Need<Label>().Text() : ""; }
    // Returns as soon as a bill exists, with the purchase still undecided; the caller has to press
    // something and then wait for the task.
    Task<bool> Open(std::string_view id)
    {
        Task<bool> purchase = Manager().BuyProductAsync(Product(id));
        UILoadingOverlay::ShowLoadingOverlay(purchase);
        RunUntil([&] { return Bill() != nullptr; });
        return purchase;
    }
};

TEST_F(PlatformBillTest, ItTellsWhatIsLeftOrWhenItIsEnough)
{
    struct
    {
        // An empty string stands for a line that isn't shown. The purse holds 5 and one more comes
        // each day, so a price of 20 lacks 15 and is enough in 15 days.
        const char *id, *price, *rest, *tooLittle;
    } bills[] = {
        {"pocket_money", "¤1.00", "¤4.00", ""},
        {"flowerpot", "¤5.00", "¤0.00", ""},
        {"violin_case", "¤10.00", "", "Enough in 5 days"},
        {"piano", "¤20.00", "", "Enough in 15 days"},
    };
    for (const auto& [id, price, rest, tooLittle] : bills)
    {
        Task<bool> purchase = Open(id);
        EXPECT_NE(Text("What"), "");
        EXPECT_EQ(Text("Price/Amount"), price);
        EXPECT_EQ(Text("Purse/Amount"), "¤5.00");
        EXPECT_EQ(Text("Rest/Amount"), rest);
        EXPECT_EQ(Text("TooLittle"), tooLittle);
        // Looks at the first character: "¤0.00" still has a Pay button, as the exact price can be
        // paid, while "" begins with its terminating zero and has none.
        EXPECT_EQ(Part("Buttons/Pay") != nullptr, *rest != 0);
        Part("Buttons/NotToday")->Need<Button>().Click();
        RunUntil([&] { return purchase.IsDone(); });
        EXPECT_FALSE(purchase.Result());
        // The old bill has to be gone before the next turn, since Open would take it for the new
        // one.
        Run(0.1);
        EXPECT_FALSE(Bill());
    }
}

TEST_F(PlatformBillTest, WhatHeCanPaySinceMidnightHeCanPayAtOnce)
{
    FillPurse(4);
    Task<bool> purchase = Open("flowerpot");
    EXPECT_EQ(Text("TooLittle"), "Enough tomorrow");
    EXPECT_FALSE(Part("Buttons/Pay"));
    // The day passes while the bill lies open, so it has to renew its purse and its buttons by
    // itself.
    Time::SetDeviceUtc(Time::DeviceUtc() + TimeSpan::ticksPerDay);
    Run(1);
    EXPECT_EQ(Text("Purse/Amount"), "¤5.00");
    EXPECT_EQ(Text("TooLittle"), "");
    ASSERT_TRUE(Part("Buttons/Pay"));
    Part("Buttons/Pay")->Need<Button>().Click();
    RunUntil([&] { return purchase.IsDone(); });
    EXPECT_TRUE(purchase.Result());
    EXPECT_EQ(Text("Purse/Amount"), "¤5.00") << "as he read it when he paid";
}

TEST_F(PlatformBillTest, HePaysAndSeesTheStamp)
{
    Task<bool> purchase = Open("pocket_money");
    Run(0.5);
    Form::Uppermost()->OnKey("Return"); // it lies above the overlay
    EXPECT_TRUE(Part("Buttons")) << "nobody pays by a key that he hasn't aimed";
    // At most five tabs, so that the loop ends even if Pay can't be reached; the check after the
    // next Return then fails.
    for (int tabs = 0; tabs < 5 && Pointer::Selected() != Part("Buttons/Pay"); ++tabs)
        Form::Uppermost()->OnKey("Tab");
    Form::Uppermost()->OnKey("Return");
    EXPECT_FALSE(Part("Buttons"));
    Input::BackRequested()(); // too late
    RunUntil([&] { return purchase.IsDone(); });
    EXPECT_TRUE(purchase.Result());
    EXPECT_TRUE(Part("Stamp"));
    Run(1.5);
    EXPECT_FALSE(Bill());
    EXPECT_FALSE(DoNotDisturb::IsWished());
}

TEST_F(PlatformBillTest, ItGoesOnEveryWayOut)
{
    const std::function<void()> waysOut[] = {
        [] { Input::BackRequested()(); },
        [] { EventManager::Fire(UserLoggingOutEvent{}, &Manager()); },
        []
        {
            BackEnd::Break("BuyItem", {.seconds = -1});
            Part("Buttons/Pay")->Need<Button>().Click();
        },
        []
        {
            BackEnd::Break("BuyItem", {.code = "TitleDisabled"});
            Part("Buttons/Pay")->Need<Button>().Click();
        },
    };
    for (const auto& leave : waysOut)
    {
        // The way before may have logged him out or broken a call, so the store is asked again
        // before the next bill.
        AskAgain();
        Task<bool> purchase = Open("pocket_money");
        leave();
        RunUntil([&] { return purchase.IsDone(); });
        Run(0.5);
        EXPECT_FALSE(purchase.Result());
        EXPECT_FALSE(Bill());
        EXPECT_FALSE(Manager().IsProcessingAction());
        EXPECT_FALSE(Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::LoadingOverlay));
        Run(5);
    }
}

// Before he has decided, or while the stamp is on it.
TEST_F(PlatformBillTest, ABillThatGoesWithItsSceneLeavesTheStoreOpen)
{
    FillPurse(20);
    AskAgain();
    for (bool pays : {false, true})
    {
        Task<bool> purchase = Open("starter_basket"); // whose people come in a case
        if (pays)
        {
            Part("Buttons/Pay")->Need<Button>().Click();
            RunUntil([&] { return purchase.IsDone(); });
        }
        EventManager::Fire(BootBackToLoginEvent{}, std::string("the line"));
        // The old city has to be left first; otherwise isBack could be true before anything has
        // happened.
        RunUntil([&] { return !IsInCity(); });
        auto isBack = [&]
        {
            EXPECT_FALSE(Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::ItemOpening));
            return IsInCity() && Manager().IsStoreReady();
        };
        RunUntil(isBack);
        EXPECT_TRUE(purchase.IsDone());
        EXPECT_FALSE(Manager().IsProcessingAction());
        EXPECT_FALSE(DoNotDisturb::IsWished());
    }
    Task<bool> next = Open("pocket_money");
    Part("Buttons/Pay")->Need<Button>().Click();
    RunUntil([&] { return next.IsDone(); });
    EXPECT_TRUE(next.Result());
}

TEST_F(PlatformBillTest, TheStampBelongsToNobodyElsesBill)
{
    // Three seconds outlast the manager's patience, so the first task ends unanswered. Its answer
    // then comes while the second bill for the same product is open: it may deliver the goods but
    // not stamp that bill. Two payments of 1 leave 3 of the 5.
    BackEnd::Break("BuyItem", {.seconds = 3});
    Task<bool> late = Open("pocket_money");
    Part("Buttons/Pay")->Need<Button>().Click();
    RunUntil([&] { return late.IsDone(); });
    Task<bool> next = Open("pocket_money");
    Run(2);
    EXPECT_EQ(arrived, "pocket_money ");
    EXPECT_FALSE(Part("Stamp"));
    Part("Buttons/Pay")->Need<Button>().Click();
    RunUntil([&] { return next.IsDone(); });
    EXPECT_EQ(arrived, "pocket_money pocket_money ") << "he has agreed to a second one";
    EXPECT_EQ(Account().purse, 3);
}
