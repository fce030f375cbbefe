/*
 * Checks the single consent object and how it gets an answer from storage or from a dialog. The
 * fixture gives each test an empty data folder, and the tests then set up the stored answer they
 * need. A fake dialog counts its showings and keeps the confirm callback, so a test can answer at
 * a moment of its choice while the polls wait in the frame loop.
 */
#include "engine/core/value_types.h"
#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "engine/loop/frame_loop.h"
#include "game/framework/start/tracking_consent.h"
#include "tests/framework/make_object.h"

#include <filesystem>
#include <gtest/gtest.h>

class ConsentDialog : public Component, public IConfirmationDialog
{
public:
    static void Describe(Class<ConsentDialog>& c);
    // Reports the dialog as shown but gives no answer; the test does that later by calling
    // confirm. The second callback is not kept.
    bool ShowDialog(Callback<void()> newConfirm, Callback<void()>) override
    {
        ++shown;
        confirm = newConfirm;
        return true;
    }
    int shown = 0;
    Callback<void()> confirm;
};
DESCRIBE(ConsentDialog)
{
    c.Extends<Component>();
}

class TrackingConsentTest : public testing::Test
{
protected:
    // The folder is removed before the reload, so that preferences saved by an earlier test are
    // not read again.
    TrackingConsentTest()
    {
        std::string folder = testing::TempDir() + "consent";
        std::filesystem::remove_all(folder);
        Files::SetDataFolder(folder);
        Preferences::Reload();
    }

    FrameLoop loop;
    World world;
    Log::Capture log;
};

TEST_F(TrackingConsentTest, ThereIsOneThatStays)
{
    EXPECT_FALSE(TrackingConsent::Instance());
    EXPECT_TRUE(log.Has(Severity::Error, "Found no instance of TrackingConsent in scene"));

    TrackingConsent& consent = MakeObject(R"({"TrackingConsent": {}})").Need<TrackingConsent>();
    // The reference turns null once its object is destroyed, which shows that the second copy goes
    // and the first stays.
    Ref<SceneObject> second = &MakeObject(R"({"TrackingConsent": {}})");
    loop.Step(0.1);
    EXPECT_FALSE(second);
    EXPECT_TRUE(log.Has(Severity::Error,
                        "Duplicate instance of the singleton class [Quillton.Privacy.TrackingConsent]. "
                        "Destroying additional copy..."));
    EXPECT_EQ(TrackingConsent::Instance(), &consent);
    EXPECT_TRUE(world.Roots().empty()) << "it stays when scenes change";

    // As after a restart of the game.
    consent.GetObject().DestroyNow();
    EXPECT_FALSE(TrackingConsent::HasInstance());
    MakeObject(R"({"TrackingConsent": {}})");
    EXPECT_TRUE(TrackingConsent::HasInstance());
}

TEST_F(TrackingConsentTest, NobodyIsAskedOnAFreshInstall)
{
    auto& object = MakeObject(R"({"TrackingConsent": {"inGamePrompt": "."}, "ConsentDialog": {}})");
    auto& consent = object.Need<TrackingConsent>();
    // With nothing stored the answer is Denied, and the dialog stays closed although there is one.
    EXPECT_EQ(consent.PollTrackingConsent().Result(), ConsentState::Denied);
    EXPECT_EQ(object.Need<ConsentDialog>().shown, 0);
    consent.ConfirmTracking();
    // Written out and read back, so that the second poll sees the saved answer and not just the
    // one in memory.
    Preferences::Flush();
    Preferences::Reload();
    EXPECT_EQ(consent.PollTrackingConsent().Result(), ConsentState::Authorized);
}

TEST_F(TrackingConsentTest, AnAnswerThatWasForgottenIsAskedForOnce)
{
    // A stored 0 differs from no entry at all: it makes the poll ask the player.
    Preferences::SetInt("Qn_PRIV_CONSENT_RESULT", 0);
    auto& object = MakeObject(R"({"TrackingConsent": {"inGamePrompt": "."}, "ConsentDialog": {}})");
    auto& consent = object.Need<TrackingConsent>();
    auto& dialog = object.Need<ConsentDialog>();
    // The second poll joins the question that is already open. One dialog is shown, and its answer
    // completes both tasks.
    Task<ConsentState> first = consent.PollTrackingConsent(), second = consent.PollTrackingConsent();
    loop.Run(1);
    EXPECT_FALSE(first.IsDone());
    EXPECT_EQ(dialog.shown, 1);
    dialog.confirm();
    loop.Run(0.1);
    EXPECT_EQ(first.Result(), ConsentState::Authorized);
    EXPECT_EQ(second.Result(), ConsentState::Authorized);

    // Without a dialog the answer is no.
    Preferences::SetInt("Qn_PRIV_CONSENT_RESULT", 0);
    // The old object has to go first, or the new one would be destroyed as a duplicate.
    object.DestroyNow();
    EXPECT_EQ(MakeObject(R"({"TrackingConsent": {}})").Need<TrackingConsent>().PollTrackingConsent().Result(),
              ConsentState::Denied);
    EXPECT_TRUE(log.Has(Severity::Error, "TrackingConsent is unable to request tracking permission from the player"));
}
