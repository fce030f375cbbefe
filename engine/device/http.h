#pragma once

#include "engine/loop/waits.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

struct HttpResponse
{
    int status = 0; // 0 when no server answered
    std::string text;
    std::string error; // why it failed, empty after a success

    bool Succeeded() const { return error.empty(); }
};

struct HttpOptions
{
    HttpOptions() = default; // no aggregate: g++ 12 destroys those twice inside of a co_await expression

    double timeout = 15; // seconds for the whole exchange
    std::string contentType = "application/json";
    std::vector<std::string> headers; // further ones: "api: 1234"
    bool followsRedirects = true;     // also to other servers
    CancelToken token;
};

// A request on its way, and its answer. It ends when nobody holds it or its response any more.
class [[nodiscard]] HttpRequest
{
public:
    HttpRequest() = default; // none yet
    explicit HttpRequest(Task<HttpResponse> answeredHere) : response(std::move(answeredHere)), isLocal(true) {}

    // Finishes on the main thread, on a later frame. A failure is an answer too; only a cancelled request throws.
    Task<HttpResponse> Response() const { return response; }
    float Progress() const; // of the download, from 0 to 1

private:
    friend class HttpWorker;
    std::shared_ptr<class HttpTransfer> transfer;
    Task<HttpResponse> response;
    bool isLocal = false;
};

// Talks to web servers, over http and https only.
namespace Http
{
HttpRequest Get(const std::string& url, const HttpOptions& options = {});
HttpRequest Post(const std::string& url, std::string text, const HttpOptions& options = {});
HttpRequest Put(const std::string& url, std::string text, const HttpOptions& options = {});

// What a server gets to see.
struct Message
{
    std::string method; // GET, POST or PUT
    std::string url;
    std::string text;
    std::vector<std::string> headers = {}; // of the options
};

// Answers this address in place of a server on the net: for the services that this machine stands in for, and for
// tests. One that ends in a slash stands for all below it. Returns what answered before; none leaves it to the net.
using LocalAnswer = std::function<Task<HttpResponse>(Message message)>;
LocalAnswer AnswerHere(const std::string& url, LocalAnswer answer);

// Whether the device has a network. It is taken to have one until told otherwise; without it all requests fail.
bool IsNetworkReachable();
void SetNetworkReachable(bool reachable);
} // namespace Http
