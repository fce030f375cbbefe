/*
 * Tests the icons that fly to the currency counters. Requests go in as events, and the results are
 * read where a player would notice them: the active icons under the flyout root, the sounds played
 * and the texts of the HUD counters. The tests move time on themselves with Run, so many checks
 * sit just before or after a landing and depend on how long a flight takes.
 */
#include "game/state/flyout_service.h"

#include "engine/core/random.h"
#include "engine/sound/sound.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/picture_index.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/state/currency_service.h"
#include "game/state/flyout_target.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/loc_manager.h"
#include "tests/program/game_test.h"

#include <set>

using Request = FlyoutService::FlyoutEvent_RequestPlay;

class FlyoutServiceTest : public GameTest
{
protected:
    FlyoutServiceTest()
    {
        // The helpers below use the HUD and the flyout root without checking for them, so the city
        // has to be there before a test begins.
        RunUntil([&] { return IsInCity(); });
        Run(1);
    }

    // Takes the request by value, so a test can pass a braced list and leave out the fields whose
    // defaults will do.
    void Fly(Request request) { EventManager::Fire(request, &Service::Get<FlyoutService>()); }
    static int InTheAir()
    {
        auto& icons = Panels().FlyoutRoot().Children();
        // Icons that have landed stay as inactive children, so the number of children doesn't tell
        // how many are flying.
        return int(std::ranges::count_if(icons, [](const Ref<SceneObject>& icon) { return icon->IsActive(); }));
    }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static std::string Counter(std::string_view name)
    {
        SceneObject& hud = Panels().GetPanel(UIPanelIds::HUD).GetObject();
        return hud.FindChild(Format("Currencies/{0}/Amount", name))->Need<Label>().Text();
    }
};

TEST_F(FlyoutServiceTest, IconsFlyAndLand)
{
    // What is asked for, and what flies: 0 stands for the usual 15, 7 is taken as it is, 100 is
    // cut to 15, and a negative number sends none.
    for (const auto& [asked, fly] : {std::pair(0, 15), {7, 7}, {100, 15}, {-3, 0}})
    {
        Sound::Capture sounds;
        Fly({FlyoutTargets::Soft, asked});
        EXPECT_EQ(InTheAir(), fly);
        EXPECT_EQ(FlyoutService::FlyoutsActive(), fly > 0);
        Run(0.99);
        EXPECT_EQ(InTheAir(), fly); // the counters wait so long
        Run(0.7);
        EXPECT_EQ(InTheAir(), 0);
        EXPECT_FALSE(FlyoutService::FlyoutsActive());
        // Compares two truths: the landing is heard if something flew, and stays silent for -3.
        EXPECT_EQ(std::ranges::count(sounds.Played(), "CURRENCY_SoftCurrencyHitsHud") > 0, fly > 0);
    }
    // The rounds above sent 15 + 7 + 15 = 37 icons, yet no more than 15 objects were made.
    EXPECT_EQ(Panels().FlyoutRoot().Children().size(), 15u); // they are used again
    Fly({FlyoutTargets::Invalid, 1});
    EXPECT_TRUE(log.Has(Severity::Error, "[FlyoutService] Missing data for type Invalid"));
}

// As when he collects from all of a city: gold that passes all the time would flicker.
TEST_F(FlyoutServiceTest, EachOfManyBurstsIsSeenThoughFewFly)
{
    // No time passes in this loop, so nothing lands: 12 bursts of 8 ask for 96 icons. Each burst
    // must add at least one, and together they must stay below 40.
    for (int burst = 0; burst < 12; ++burst)
    {
        const int before = InTheAir();
        Fly({FlyoutTargets::Soft, 8});
        EXPECT_GT(InTheAir(), before);
    }
    EXPECT_LT(InTheAir(), 40);
}

// A currency whose row lacks something would be shown without a name, or as another one.
TEST_F(FlyoutServiceTest, EachCurrencyHasTextsAPictureAndAPlaceOfItsOwn)
{
    // Goes through the enum and not through the rows, so a currency added without a row is
    // noticed.
    for (const EnumTable::Member& member : EnumTableOf(CurrencyTypes()).Members())
    {
        const CurrencyKind& kind = CurrencyKind::Of(CurrencyTypes(member.value));
        SCOPED_TRACE(member.name);
        // If the row of another currency came back, the checks below would examine the wrong one,
        // so the test ends here.
        ASSERT_EQ(ToText(kind.type), member.name);
        if (kind.type == CurrencyTypes::Invalid)
            continue;
        EXPECT_TRUE(LocManager::Knows(LocID(kind.name)));
        EXPECT_TRUE(LocManager::Knows(LocID(kind.use)));
        EXPECT_TRUE(PictureIndex::Find(kind.picture));
    }
    std::set<FlyoutTargets> places;
    for (const CurrencyKind& kind : CurrencyKind::All())
    {
        // insert tells whether the place was new: two currencies that land on the same counter
        // fail here.
        EXPECT_TRUE(places.insert(kind.lands).second) << kind.name;
        // A new capture for each currency, so the sound of an earlier one can't count for this
        // one. Two seconds are enough for the single icon to land.
        Sound::Capture sounds;
        Fly({kind.lands, 1});
        Run(2);
        EXPECT_GT(std::ranges::count(sounds.Played(), kind.landed), 0) << kind.name;
        EXPECT_TRUE(Sound::Find(kind.landed)) << kind.landed;
    }
}

TEST_F(FlyoutServiceTest, WhatGoesWrongOnTheWayHoldsNobodyUp)
{
    Fly({FlyoutTargets::Hard, 5});
    Run(0.3);
    // At 0.3 seconds the icons are still under way. The one destroyed here never lands, and if it
    // stayed in the count, FlyoutsActive would remain true for good.
    Panels().FlyoutRoot().Children()[2]->Destroy();
    Fly({FlyoutTargets::Weapon, 3}); // nowhere to land
    Run(2);
    EXPECT_FALSE(FlyoutService::FlyoutsActive());
    Fly({FlyoutTargets::Hard, 5});
    EXPECT_EQ(InTheAir(), 5);
    // Neither a lost icon nor a target without a counter is an error, unlike the Invalid target
    // above.
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(FlyoutServiceTest, QueuedOnesWaitForTheirScreen)
{
    for (int i = 0; i < 3; ++i)
        Fly({.rewardType = FlyoutTargets::Soft, .amount = 2, .enqueue = true});
    Run(1);
    EXPECT_EQ(InTheAir(), 0);
    auto& service = Service::Get<FlyoutService>();
    // The second call comes while the first entry has only just started and must not start
    // another. The queue goes on by itself, two more icons with each 0.3 seconds: 2, 4, 6.
    service.TryRunFlyoutQueue();
    service.TryRunFlyoutQueue();
    EXPECT_EQ(InTheAir(), 2);
    Run(0.3);
    EXPECT_EQ(InTheAir(), 4);
    Run(0.3);
    EXPECT_EQ(InTheAir(), 6);
}

TEST_F(FlyoutServiceTest, EachCounterComesToRestAtTheBalance)
{
    auto& money = Service::Get<CurrencyService>();
    // A fixed seed, so a failure can be repeated.
    Random chance(7);
    for (int round = 0; round < 5; ++round)
    {
        for (int i = 0; i < 40; ++i)
        {
            const CurrencyTypes type = chance.Int(0, 2) ? CurrencyTypes::Soft : CurrencyTypes::Hard;
            // Icons are asked for without a gain, and gains come without icons, so counter and
            // balance drift apart in many ways. Once all is quiet they have to agree again.
            if (chance.Int(0, 3) == 0)
                Fly({GetCurrencyFlyoutTarget(type), 3});
            if (chance.Int(0, 2))
                money.AddCurrencyQuick(type, chance.Int(1, 700));
            else
                money.RemoveCurrency(type, chance.Int(0, int(money.GetCurrency(type)) + 1));
            // Far shorter than a flight, so the next change often meets icons in the air.
            Run(chance.Float(0, 0.2f));
        }
        Run(2.5);
        EXPECT_EQ(Counter("Soft"), UvUtils::AbbreviatedString(money.SoftCurrency()));
        EXPECT_EQ(Counter("Hard"), UvUtils::AbbreviatedString(money.HardCurrency()));
    }
}

TEST_F(FlyoutServiceTest, GainsAreCountedWhenTheyLandAndPaymentsAtOnce)
{
    auto& money = Service::Get<CurrencyService>();
    money.SetCurrency(CurrencyTypes::Soft, 500);
    Run(2);
    money.AddCurrencyQuick(CurrencyTypes::Soft, 300); // whoever pays may ask for the coins a moment later
    Fly({FlyoutTargets::Soft, 10});
    // The balance is 800 by now, but the 300 are still flying.
    Run(0.9);
    EXPECT_EQ(Counter("Soft"), "500");
    // A payment doesn't wait: the counter goes from 500 to 300, while the 300 in the air are still
    // to come.
    money.RemoveCurrency(CurrencyTypes::Soft, 200);
    EXPECT_EQ(Counter("Soft"), "300");
    money.AddCurrencyQuick(CurrencyTypes::Soft, 50); // lands on its own
    // The icons have landed after 1.7 seconds: 300 + 300 = 600. The 50 are still out.
    Run(0.8);
    EXPECT_EQ(Counter("Soft"), "600");
    // The balance is 650 - 640 = 10, but the counter has only 600 to take from and stops at 0
    // instead of showing -40. When the 50 arrive, it shows 10.
    money.RemoveCurrency(CurrencyTypes::Soft, 640); // with money that is still in the air
    EXPECT_EQ(Counter("Soft"), "0");
    Run(1.5);
    EXPECT_EQ(Counter("Soft"), "10");
}
