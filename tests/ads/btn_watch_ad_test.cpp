// The purple button on a screen of its own.
#include "engine/scene/templates.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "game/ads/ad_service.h"
#include "game/ads/btn_watch_ad.h"
#include "game/ads/commercial_adapter.h"
#include "game/state/time_service.h"
#include "tests/program/game_test.h"

// Stands in for whatever a button pays out: "click": "Pay" in the screen's description names the
// operation registered below, and the tests read the counter.
class TestOffer : public Component
{
public:
    static void Describe(Class<TestOffer>& c);
    void Pay() { ++paid; }
    int paid = 0;
};
DESCRIBE(TestOffer)
{
    c.Extends<Component>();
    c.Operation("Pay", &TestOffer::Pay);
}

class WatchAdButtonTest : public GameTest
{
protected:
    WatchAdButtonTest()
    {
        RunUntil([&] { return IsInCity(); });
        screen = Templates::Build(Json::Parse(R"({
            "Canvas": {}, "TestOffer": {},
            "children": { "Amount": { "Label": { "text": "+5" } },
                          "Ad": { "use": "widgets/ad_button", "placement": "CITY_FREE_CASH", "click": "Pay",
                                  "lockedKey": "Claim", "amount": "Amount" } } })"),
                                  "Screen");
        SceneObject& shown = Instantiate(*screen);
        offer = &shown.Need<TestOffer>();
        object = shown.FindChild("Ad");
    }

    Button& TheButton() { return object->Need<Button>(); }
    // Joins the names of the active parts, then the dots, then " off" if it can't be pressed.
    // "Watch..." is the part Watch with three views left, "Locked off" a dead button without dots.
    std::string Shown() // what stands on it, and a dot for each that is left
    {
        std::string parts;
        for (const Ref<SceneObject>& part : object->Children())
            if (part->IsActive() && part->name != "Dots")
                parts += part->name;
        for (const Ref<SceneObject>& dot : object->FindChild("Dots")->Children())
            parts += dot->IsActive() ? "." : "";
        return parts + (TheButton().IsInteractable() ? "" : " off");
    }
    // Ten seconds are enough for a commercial to run to its end and pay. The callers expect one
    // payment per call, so the second tap must add nothing.
    void Watch()
    {
        TheButton().Click();
        TheButton().Click(); // two fast taps
        Run(10);
    }

    Ref<SceneObject> screen;
    Ref<TestOffer> offer;
    Ref<SceneObject> object;
};

TEST_F(WatchAdButtonTest, SaysWhatItWaitsFor)
{
    CommercialAdapter::Fault = CommercialFault::Missing;
    Step();
    EXPECT_EQ(Shown(), "Spinner... off");
    CommercialAdapter::Fault = CommercialFault::None;
    // The button doesn't recover in the very next step, so it gets a second and a half to find a
    // commercial.
    Run(1.5);
    EXPECT_EQ(Shown(), "Watch...");
    object->Need<BTN_WatchAd>().SetLocked(true);
    Step();
    EXPECT_EQ(Shown(), "Locked off");
    // Waits as long as a commercial would take, so a late payment would show as well.
    TheButton().Click();
    Run(10);
    EXPECT_EQ(offer->paid, 0);
    object->Need<BTN_WatchAd>().SetLocked(false);
    for (int i = 1; i <= 3; ++i)
    {
        Watch();
        EXPECT_EQ(offer->paid, i);
    }
    EXPECT_EQ(Shown(), "UsedUp off");
    auto& time = Service::Get<TimeService>();
    // Goes to 59 seconds before midnight. After the step slightly less is left, and the label
    // shows 58.
    time.SkipTime(time.TimeUntilMidnight() + TimeSpan::FromSeconds(-59), false);
    Step();
    EXPECT_EQ(object->FindChild("UsedUp")->Need<Label>().Text(), "New ones in 00:00:58");
    Watch();
    EXPECT_EQ(offer->paid, 3);
    // Carries the clock past midnight, where the count starts again with three.
    time.SkipTime(TimeSpan::FromSeconds(60), false);
    Step();
    EXPECT_EQ(Shown(), "Watch...");
}

TEST_F(WatchAdButtonTest, WhoHasBoughtNoCommercialsIsPaidAtOnceWithinTheSameLimits)
{
    SaveGameService::SaveData().IAP_FreeRewardedAds = true;
    Step();
    EXPECT_EQ(Shown(), "Free...");
    // No step lies between the clicks, so the limit has to hold at the click itself and not
    // through the button's refreshed look.
    for (int i = 0; i < 5; ++i)
        TheButton().Click();
    EXPECT_EQ(offer->paid, 3);
    Step();
    EXPECT_EQ(Shown(), "UsedUp off");
}

// A tile shows another thing by then: the player gets what he was promised.
TEST_F(WatchAdButtonTest, PaysWhatItOfferedAtTheTap)
{
    Run(1.5);
    auto& button = object->Need<BTN_WatchAd>();
    std::string paid;
    // Replaces the placement and the action that came with the screen's description.
    button.Init("First", PlacementId::EQUIPMENT_CASE_GEAR, [&] { paid += "first"; });
    Step();
    TheButton().Click();
    // Two seconds in the commercial is still running, and the present it names is the text of the
    // label "Amount".
    Run(2);
    EXPECT_EQ(Service::Get<AdService>().PresentOfShow().text, "+5");
    // The button gets another offer and is then switched off in the middle of the show. Payment
    // and count must still go to what was tapped, so GEAR has 1 and PERKS 0.
    button.Init("Second", PlacementId::EQUIPMENT_CASE_PERKS, [&] { paid += "second"; });
    object->SetActive(false);
    Run(9);
    EXPECT_EQ(paid, "first");
    EXPECT_EQ(AdService::DailyRewardedVideoWatchCount(PlacementId::EQUIPMENT_CASE_GEAR), 1);
    EXPECT_EQ(AdService::DailyRewardedVideoWatchCount(PlacementId::EQUIPMENT_CASE_PERKS), 0);
}
