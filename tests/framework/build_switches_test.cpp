/*
 * Checks what decides whether an object stays in a build: the list of developers' devices from the
 * server, the environment and the platform. AnswerWith replaces the server with a fixed text and
 * counts the requests, and Search runs one lookup to its end. The lookup keeps its outcome in
 * static state, so the fixture resets that, along with the data folder and the preferences, before
 * each test.
 */
#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/device/device_info.h"
#include "engine/device/files.h"
#include "engine/device/http.h"
#include "engine/device/preferences.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"
#include "game/framework/start/game_settings.h"
#include "game/framework/start/tracking_consent.h"
#include "game/server/web_servers.h"
#include "tests/framework/make_object.h"

#include <filesystem>
#include <gtest/gtest.h>

class BuildSwitches : public testing::Test
{
protected:
    BuildSwitches()
    {
        std::string folder = testing::TempDir() + "build_switches";
        std::filesystem::remove_all(folder);
        Files::SetDataFolder(folder);
        Preferences::Reload();
        DebugAdID::HasCheckedForDebugUsers = false;
    }
    // The answer set by AnswerWith refers to this fixture, so the usual one has to be back before
    // the fixture is gone.
    ~BuildSwitches() override { Http::AnswerHere(DebugDeviceList::address, usual); }

    void AnswerWith(std::string text)
    {
        // Gives back a task that has already ended. The text is copied into the answer, since
        // requests come after AnswerWith has returned.
        auto answer = [this, text](Http::Message) -> Task<HttpResponse>
        {
            ++requests;
            HttpResponse response;
            response.text = text;
            CompletionSource<HttpResponse> source;
            source.TrySet(response);
            return source.GetTask();
        };
        Http::AnswerHere(DebugDeviceList::address, answer);
    }

    bool Search()
    {
        Task<bool> search = DebugAdID::SearchDebugUser();
        loop.Run(0.1);
        return search.Result();
    }

    FrameLoop loop;
    World world;
    Log::Capture log;
    // Filled before the constructor's body runs: AnswerHere returns the answer that it replaces,
    // which the destructor puts back.
    Http::LocalAnswer usual = Http::AnswerHere(DebugDeviceList::address, {});
    int requests = 0;
};

TEST_F(BuildSwitches, ADeviceKeepsItsId)
{
    std::string id = DeviceId();
    EXPECT_EQ(id.size(), 32u);
    // The id has to outlast a fresh reading of the preferences.
    Preferences::Reload();
    EXPECT_EQ(DeviceId(), id);
}

TEST_F(BuildSwitches, TheServerNamesTheDevelopersDevices)
{
    AnswerWith("<html>");
    EXPECT_FALSE(Search());
    // The flag is set even after a failed lookup, so it alone doesn't say that the server gave a
    // usable answer.
    EXPECT_TRUE(DebugAdID::HasCheckedForDebugUsers);
    EXPECT_TRUE(log.Has(Severity::Error, "[Debug Lookup] failed to lookup identifer with error "));

    AnswerWith(R"({"identifiers": ["somebody else's", ")" + DeviceId() + "\"]}");
    EXPECT_TRUE(Search()) << "after a failure it asks again";
    EXPECT_TRUE(Search());
    EXPECT_EQ(requests, 2) << "after an answer it doesn't";

    DebugAdID::HasCheckedForDebugUsers = false;
    // An empty text counts as an answer without devices, not as a failure: the second search sends
    // no request, and the count stops at 3.
    AnswerWith("");
    EXPECT_FALSE(Search()) << "nobody is listed";
    EXPECT_FALSE(Search());
    EXPECT_EQ(requests, 3);
}

TEST_F(BuildSwitches, ObjectsForDevelopersAreOffOnOtherDevices)
{
    auto make = [&]() -> SceneObject&
    {
        return MakeObject(R"({ "EnableOnlyForDeviceId": { "behaviour": "Tools" },
                         "children": { "Tools": { "DisableIfFinal": {} }, "Final": { "DisableIfFinal": {} } } })");
    };
    for (bool isDeveloper : {true, false})
    {
        DebugAdID::HasCheckedForDebugUsers = false;
        AnswerWith(isDeveloper ? R"({"identifiers": [")" + DeviceId() + "\"]}" : R"({"identifiers": []})");
        // The search has to end before the objects are made, because they are looked at straight
        // afterwards, without another frame.
        Search();
        SceneObject& object = make();
        EXPECT_EQ(object.FindChild("Final")->IsActive(), isDeveloper);
        // Here the parent switches a single component of the child, named by "behaviour", while
        // "Final" is switched off as a whole object.
        EXPECT_EQ(object.FindChild("Tools")->Components()[0]->IsEnabled(), isDeveloper);
    }
}

TEST_F(BuildSwitches, ObjectsLeaveBuildsThatTheyAreNotMeantFor)
{
    const char* notForUs = R"({ "DestroyForEnvironment": { "destroyForEnvironments": ["Staging", "Production"] } })";
    // In this folder the settings aren't found, so the environment is unknown: the object stays
    // and variables give their fallback.
    Content::SetFolder(testing::TempDir());
    SceneObject& early = MakeObject(notForUs);
    EXPECT_TRUE(log.Has(Severity::Error, "[EnvironmentSettings] Failed to find the build resource file"));
    EXPECT_EQ(EnvironmentSettings::GetVariable("Host", "none"), "none");

    Content::ResetFolder();
    Ref<SceneObject> late = &MakeObject(notForUs);
    Ref<SceneObject> other = &MakeObject(R"({ "DestroyForEnvironment": { "destroyForEnvironments": ["Staging"] } })");
    loop.Step(0.1);
    EXPECT_EQ(EnvironmentSettings::Name(), "Production");
    // The environment is known by now, but an object that was made before isn't judged again.
    EXPECT_FALSE(early.IsDestroyed());
    EXPECT_FALSE(late);
    EXPECT_TRUE(other);

    // The platform of the test has to match one of these two and not "Desktop". The names may come
    // as a list or as a single text.
    EXPECT_FALSE(
        MakeObject(R"({ "DestroyForPlatforms": { "destroyOnPlatforms": ["Android", "IPhone"] } })").IsActive());
    EXPECT_TRUE(MakeObject(R"({ "DestroyForPlatforms": { "destroyOnPlatforms": "Desktop" } })").IsActive());
}
