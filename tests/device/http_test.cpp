/*
 * Sends real requests to a TestServer on this machine, and others to functions registered through
 * Http::AnswerHere, then checks text, status, error and progress. The fixture's FrameLoop drives
 * it all: a test starts a request and steps frames through Wait, Frame or loop.Run until the
 * answer shows. The server's function runs on another thread meanwhile. Registered answers and the
 * reachability of the network don't belong to one request, so a test that changes them puts them
 * back before it ends.
 */
#include "engine/core/text.h"
#include "engine/device/http.h"

#include "engine/loop/frame_loop.h"
#include "tests/device/test_server.h"

#include <chrono>
#include <gtest/gtest.h>

using Clock = std::chrono::steady_clock;

class HttpTest : public testing::Test
{
protected:
    // Runs frames until the answer is there.
    HttpResponse Wait(const HttpRequest& request)
    {
        // The limit of 20 seconds keeps a request that never completes from hanging the test run.
        for (auto end = Clock::now() + std::chrono::seconds(20); !request.Response().IsDone() && Clock::now() < end;)
            Frame();
        return request.Response().Result();
    }
    void Frame()
    {
        // The loop's clock and the real one advance by about a millisecond each. Without the sleep
        // the frames would race ahead of the server's thread.
        loop.Step(0.001);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }

    FrameLoop loop;
};

TEST_F(HttpTest, TextsGoThereAndBack)
{
    // The server echoes: the body of its answer is the raw request, headers included, so the
    // answer's text shows what was sent.
    TestServer server([](const std::string& request) { return TestServer::Ok(request); });
    // Far more than the server's block of 4096 bytes, so it travels in many pieces in both
    // directions.
    std::string text(1'500'000, 'x');

    std::string get = Wait(Http::Get(server.Url("/time"))).text;
    EXPECT_TRUE(get.starts_with("GET /time HTTP/1.1\r\n")) << get;
    std::string post = Wait(Http::Post(server.Url(), "Käse")).text;
    // "Käse" has four letters but five bytes in UTF-8. The announced length has to count bytes, or
    // the server would take the request as whole one byte early.
    EXPECT_TRUE(post.starts_with("POST / ") && post.ends_with("\r\n\r\nKäse")) << post;
    EXPECT_NE(post.find("Content-Type: application/json\r\n"), std::string::npos);
    HttpOptions options;
    options.contentType = "text/csv";
    options.headers = {"api: 1234"};
    std::string put = Wait(Http::Put(server.Url(), text, options)).text;
    EXPECT_TRUE(put.starts_with("PUT / ") && put.ends_with(text)) << put.substr(0, 300);
    EXPECT_NE(put.find("Content-Type: text/csv\r\n"), std::string::npos);
    EXPECT_NE(put.find("\r\napi: 1234\r\n"), std::string::npos);
    // The server sends nothing before it has the whole body, so a client that asked first would
    // stall.
    EXPECT_EQ(put.find("Expect:"), std::string::npos) << "would wait for a permission to send";
}

TEST_F(HttpTest, FailuresAreAnswersThatSayWhy)
{
    // Lives outside the server because its function reads it by reference. The port is known only
    // once the server exists, and the value is set before the first request, so the server's
    // thread doesn't read it too early.
    std::string url;
    TestServer server(
        [&](const std::string& request)
        {
            if (request.starts_with("GET /missing"))
                return TestServer::Ok("no such page", "404 Not Found");
            // "/round" leads back to itself until the client gives up, and "/file" leads from the
            // web to a local file.
            std::string target = request.starts_with("GET /file") ? "file:///etc/hostname" : url;
            return "HTTP/1.1 302 Found\r\nLocation: " + target + "\r\nContent-Length: 0\r\nConnection: close\r\n\r\n";
        });
    url = server.Url("/round");

    struct
    {
        std::string url;
        int status;
        // Only a part of the message. "rotocol" leaves out the first letter, so that a capital or
        // a small one fits.
        const char* error;
    } cases[] = {
        {server.Url("/missing"), 404, "The server answered with status 404"},
        {server.Url("/round"), 302, "redirects"},
        {server.Url("/file"), 302, "rotocol"},
        {"file:///etc/hostname", 0, "rotocol"},
        {"", 0, "URL"},
        {"http://127.0.0.1:1/", 0, "connect"},
    };
    for (const auto& c : cases)
    {
        HttpResponse response = Wait(Http::Get(c.url));
        EXPECT_FALSE(response.Succeeded()) << c.url;
        // The status is 0 where no server has answered. A redirect that can't be followed keeps
        // its own 302.
        EXPECT_EQ(response.status, c.status) << c.url;
        EXPECT_NE(response.error.find(c.error), std::string::npos) << c.url << ": " << response.error;
        EXPECT_EQ(response.text, c.status == 404 ? "no such page" : "") << c.url;
    }
}

TEST_F(HttpTest, AnswersArriveInALaterFrameAndSilenceEndsInTime)
{
    // Everything but "/quick" gets an empty answer, which leaves the connection open without a
    // byte.
    TestServer server([](const std::string& request)
                      { return request.starts_with("GET /quick") ? TestServer::Ok("now") : std::string(); });
    HttpOptions options;
    options.timeout = 100;
    HttpRequest silent = Http::Get(server.Url(), options);
    HttpRequest quick = Http::Get(server.Url("/quick"));
    // The answer has time to arrive, but no frame runs, so the request must still look unfinished.
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    EXPECT_FALSE(quick.Response().IsDone());
    EXPECT_EQ(Wait(quick).text, "now");
    // The silent request began first and is still open, so it didn't hold up the quick one.
    EXPECT_FALSE(silent.Response().IsDone());
    options.timeout = 0.2;
    EXPECT_NE(Wait(Http::Get(server.Url(), options)).error.find("timed out"), std::string::npos);
}

TEST_F(HttpTest, HalfADownloadIsHalfTheProgressAndCanBeCancelled)
{
    // Four of the eight announced bytes make a progress of 0.5. The text lacks "Connection:
    // close", so the server leaves the connection open and the download neither ends nor fails.
    TestServer server([](const std::string&)
                      { return std::string("HTTP/1.1 200 OK\r\nContent-Length: 8\r\n\r\nhalf"); });
    CancelSource cancel;
    HttpOptions options;
    options.token = cancel.Token();
    HttpRequest request = Http::Get(server.Url(), options);
    for (auto end = Clock::now() + std::chrono::seconds(20); request.Progress() == 0 && Clock::now() < end;)
        Frame();
    // An exact comparison will do, as a float holds 0.5 without rounding.
    EXPECT_EQ(request.Progress(), 0.5f);
    EXPECT_FALSE(request.Response().IsDone());
    cancel.Cancel();
    // Cancelling has to take effect within a single frame.
    Frame();
    EXPECT_EQ(request.Response().Status(), TaskStatus::Cancelled);
}

TEST_F(HttpTest, AnAddressCanBeAnsweredOnThisMachine)
{
    const std::string url = "https://api.localhost/hour";
    // The test holds the source and so decides when the answer comes. Both requests below get the
    // same task from it.
    CompletionSource<HttpResponse> hour;
    int asked = 0;
    auto before = Http::AnswerHere(url,
                                   [&](Http::Message)
                                   {
                                       ++asked;
                                       return hour.GetTask();
                                   });
    // AnswerHere returns what answered the address before: nothing here, and the function above
    // when it is removed at the end.
    EXPECT_FALSE(before);
    HttpRequest request = Http::Get(url);
    HttpOptions options;
    options.timeout = 2;
    HttpRequest impatient = Http::Get(url, options);
    // Passes the impatient request's timeout of 2, while the one with default options goes on
    // waiting.
    loop.Run(3);
    EXPECT_EQ(impatient.Response().Result().error, "Timeout was reached");
    EXPECT_FALSE(request.Response().IsDone());
    EXPECT_EQ(request.Progress(), 0);
    HttpResponse noon;
    noon.text = "12";
    hour.TrySet(noon);
    // Setting the result completes nothing on the spot; the request takes it up when the loop
    // runs.
    EXPECT_FALSE(request.Response().IsDone());
    loop.Run(0.1);
    EXPECT_EQ(request.Response().Result().text, "12");
    EXPECT_EQ(request.Progress(), 1);

    // The network is back before a frame runs, yet the request fails: what counts is the moment it
    // was made. The function isn't asked either, so the count stays at the two requests above.
    Http::SetNetworkReachable(false);
    request = Http::Get(url);
    Http::SetNetworkReachable(true);
    loop.Run(0.1);
    EXPECT_FALSE(request.Response().Result().Succeeded());
    EXPECT_EQ(asked, 2);
    EXPECT_TRUE(Http::AnswerHere(url, nullptr));
}

TEST_F(HttpTest, ARangeOfAddressesIsAnsweredByWhoeverIsNearest)
{
    // The answer names who gave it and repeats the message, which shows both the choice and what
    // was handed over. Its task is complete before it is returned.
    auto answerAs = [](const char* who)
    {
        return [who](Http::Message message) -> Task<HttpResponse>
        {
            HttpResponse response;
            response.text = Format("{0}: {1} {2} {3}", who, message.method, message.url, message.text);
            CompletionSource<HttpResponse> source;
            source.TrySet(response);
            return source.GetTask();
        };
    };
    const std::string files = "https://api.localhost/files/";
    // An address that ends in a slash also covers what lies below it. "files/mine/c" fits both
    // entries, and the longer one wins.
    Http::AnswerHere(files, answerAs("all"));
    Http::AnswerHere(files + "mine/", answerAs("mine"));
    HttpRequest far = Http::Put(files + "a/b", "text");
    HttpRequest near = Http::Get(files + "mine/c");
    loop.Run(0.1);
    EXPECT_EQ(far.Response().Result().text, "all: PUT https://api.localhost/files/a/b text");
    EXPECT_EQ(near.Response().Result().text, "mine: GET https://api.localhost/files/mine/c ");
    Http::AnswerHere(files, nullptr);
    Http::AnswerHere(files + "mine/", nullptr);
}

TEST_F(HttpTest, WithoutANetworkNothingIsAsked)
{
    // Declared before the server, whose destructor joins the thread, so the flag outlives every
    // use there.
    bool asked = false;
    TestServer server(
        [&](const std::string&)
        {
            asked = true;
            return TestServer::Ok("");
        });
    Http::SetNetworkReachable(false);
    EXPECT_FALSE(Wait(Http::Get(server.Url())).Succeeded());
    Http::SetNetworkReachable(true);
    // Has to be checked before the last request, which does reach the server and sets the flag.
    EXPECT_FALSE(asked);
    EXPECT_TRUE(Wait(Http::Get(server.Url())).Succeeded());
}

TEST(HttpDeathTest, ARequestWithoutAnswerDoesNotHoldUpTheEnd)
{
    // This style starts the test program anew for the child instead of going on in a bare fork,
    // which matters where threads are running.
    testing::FLAGS_gtest_death_test_style = "threadsafe";
    auto begin = Clock::now();
    EXPECT_EXIT(
        {
            static TestServer* server = new TestServer([](const std::string&) { return std::string(); });
            {
                FrameLoop loop;
                HttpOptions options;
                options.timeout = 100;
                HttpRequest request = Http::Get(server->Url(), options);
                for (int i = 0; i < 50; ++i)
                {
                    // Fifty short frames let the request get under way before it and its loop go
                    // out of scope unanswered.
                    loop.Step(0.001);
                    std::this_thread::sleep_for(std::chrono::milliseconds(1));
                }
            }
            std::exit(0);
        },
        testing::ExitedWithCode(0), "");
    // The request's timeout is 100 seconds, so an exit that waited for it would break this limit
    // of 50.
    EXPECT_LT(Clock::now() - begin, std::chrono::seconds(50));
}
