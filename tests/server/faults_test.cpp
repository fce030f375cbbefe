/*
 * Breaks the back end on purpose and checks what a game then sees: codes, delays, garbled texts,
 * lost answers, a hanging drive and a cut line. Break arms a fault for one operation by name, the
 * next calls of it use the fault up, and Mend clears what is left. Most checks compare OutcomeOf,
 * which joins the answer or refusal with the seconds it took.
 */
#include "engine/loop/background.h"
#include "tests/server/back_end_test.h"

#include <future>

class FaultsTest : public BackEndTest
{
protected:
    // "503 ServiceUnavailable after 5.0 s"
    std::string OutcomeOf(const std::string& operation)
    {
        const double start = Time::Unscaled();
        std::string outcome;
        try
        {
            outcome = Call(operation, {}, ticket).Dump();
        }
        catch (const BackEndError& error)
        {
            outcome = Format("{0} {1}", error.httpCode, error.code);
        }
        // The 0.1 makes up for frames that add up to slightly less than a whole second: 2.95
        // becomes 3.05 and is cut to 3.
        return Format("{0} after {1} s", outcome, std::int64_t(Time::Unscaled() - start + 0.1));
    }

    // The base has set up the back end by now, so signing in works here. It is also the first
    // entry in the list of calls.
    const std::string ticket = TicketOf("desk");
};

TEST_F(FaultsTest, AnOperationFailsInEveryWayAndIsMended)
{
    // An answer 3 s late still counts, but one that takes 60 s or never comes (-1) ends as status
    // 0 after 5 s, when the call gives up. Text that parses as JSON passes for an answer; "<html>"
    // doesn't and becomes a 500.
    struct
    {
        BackEnd::Fault fault;
        std::string outcome;
    } cases[] = {
        {{.code = "TitleDisabled"}, "400 TitleDisabled after 0 s"},
        {{.seconds = 3, .code = "TitleDisabled"}, "400 TitleDisabled after 3 s"},
        {{.seconds = 3}, "{} after 3 s"},
        {{.seconds = -1}, "0 ServiceUnavailable after 5 s"},
        {{.seconds = 60}, "0 ServiceUnavailable after 5 s"},
        {{.text = "[\"garbage\"]"}, "[\"garbage\"] after 0 s"},
        {{.text = "<html>"}, "500 InternalServerError after 0 s"},
        {{.losesAnswer = true}, "0 ServiceUnavailable after 5 s"},
    };
    for (auto& [fault, outcome] : cases)
    {
        fault.times = 2;
        BackEnd::Break("GetValues", fault);
        EXPECT_EQ(OutcomeOf("GetValues"), outcome);
        EXPECT_NE(OutcomeOf("Time").find("{\"Time\":"), std::string::npos) << "only the one that was named";
        EXPECT_EQ(OutcomeOf("GetValues"), outcome);
        EXPECT_EQ(OutcomeOf("GetValues"), "{} after 0 s") << "two failures, and no more";
    }
    // The star stands for every operation, and 1000 failures are far more than are used, so only
    // Mend can be what ends them.
    BackEnd::Break("*", {.times = 1000, .code = "TitleDisabled"});
    EXPECT_EQ(CodeOf("GetValues", {}, ticket), "TitleDisabled");
    BackEnd::Mend();
    EXPECT_EQ(CodeOf("GetValues", {}, ticket), "OK");
}

// The game goes on meanwhile: it never touches the drive itself.
TEST_F(FaultsTest, ADriveThatHangsAnswersNobodyUntilItIsBack)
{
    Time::FollowSystemClock();
    auto callQuickly = [&]() -> std::string
    {
        const Task<Json> call = BackEnd::Call("GetValues", Json::NewObject(), ticket);
        // This loop has no limit: it ends only when the call does, with an answer or with a
        // refusal.
        for (; !call.IsDone(); loop.Step(0.1))
            usleep(10'000);
        try
        {
            return call.Result().Dump();
        }
        catch (const BackEndError& error)
        {
            return error.code;
        }
    };
    std::promise<void> server;
    // The work blocks until the promise is kept, which holds up the drive for everyone behind it.
    // Sharing the future lets the lambda be copied.
    auto touch = [answer = server.get_future().share()] { answer.wait(); };
    Background::Add(touch, Background::Drive::Others);
    EXPECT_EQ(callQuickly(), "DriveHangs");
    server.set_value();
    EXPECT_EQ(callQuickly(), "{}");
}

TEST_F(FaultsTest, WhatWasDoneStaysDoneThoughTheAnswerIsLost)
{
    BackEnd::Break("SetValues", {.losesAnswer = true});
    EXPECT_EQ(CodeOf("SetValues", {{"hat", "grey"}}, ticket), "ServiceUnavailable");
    EXPECT_EQ(Call("GetValues", {}, ticket).Dump(), R"({"hat":"grey"})");
}

TEST_F(FaultsTest, FilesFailOnTheirWayToo)
{
    Upload(ticket, "save", "old");
    BackEnd::Break("PutFile", {.code = "Forbidden"});
    const std::string upload = Call("StartUpload", {{"FileName", "save"}}, ticket)["UploadUrl"].AsText();
    EXPECT_FALSE(Put(upload, "new").Succeeded());
    // A fault without a number of times strikes once. The address outlives the failed Put, and
    // since no FinishUpload follows, the file still reads "old" below.
    EXPECT_EQ(Put(upload, "new").status, 201);

    const std::string download = Call("ListFiles", {}, ticket).Elements()[0]["DownloadUrl"].AsText();
    auto fetch = [&](BackEnd::Fault fault)
    {
        BackEnd::Break("GetFile", std::move(fault));
        return Await(Http::Get(download).Response());
    };
    EXPECT_EQ(fetch({.text = "garbage"}).text, "garbage");
    EXPECT_EQ(fetch({.seconds = -1}).status, 0);
    EXPECT_EQ(fetch({.times = 0}).text, "old");
    EXPECT_EQ(BackEnd::Calls().back(), "GetFile");
}

TEST_F(FaultsTest, AnswersComeOnALaterFrameAndNotThroughACutLine)
{
    Task<Json> call = BackEnd::Call("GetValues", Json::NewObject(), ticket);
    EXPECT_FALSE(call.IsDone());
    // The call is already under way when the line is cut, unlike the next one, which starts
    // without a line and gets "NoConnection".
    Http::SetNetworkReachable(false);
    EXPECT_THROW(Await(call), BackEndError) << "the answer found no way back";
    EXPECT_EQ(CodeOf("GetValues", {}, ticket), "NoConnection");
    Http::SetNetworkReachable(true);
    EXPECT_EQ(CodeOf("GetValues", {}, ticket), "OK");
    // The call refused for want of a connection is listed too, which makes three of GetValues.
    EXPECT_EQ(BackEnd::Calls(),
              (std::vector<std::string>{"SignInWithCustomId", "GetValues", "GetValues", "GetValues"}));
}
