/*
 * Sends web requests and hands each answer back as a task. Get, Post and Put build a message; Send
 * gives it to a matching local answer if there is one, else to a worker thread that drives the
 * transfers through one libcurl multi handle. The main thread queues a transfer under a lock and
 * wakes the worker, which fills in the response and then sets done; a coroutine polls that flag.
 * When the coroutine ends, it marks the transfer unwanted, and the worker lets go of it.
 */
#include "engine/device/http.h"

#include "engine/core/text.h"
#include "engine/loop/time.h"

#include <atomic>
#include <curl/curl.h>
#include <mutex>
#include <thread>
#include <unordered_map>

// One exchange. The worker has it until it is done, the main thread after that.
class HttpTransfer
{
public:
    // libcurl keeps pointers to body, error, headers and this object, so they must live as long as
    // the handle. It copies the address and the method, which may go with the message.
    HttpTransfer(Http::Message message, const HttpOptions& options)
        : handle(curl_easy_init()), body(std::move(message.text))
    {
        auto set = [this](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
        set(CURLOPT_URL, message.url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        set(CURLOPT_FOLLOWLOCATION, long(options.followsRedirects));
        set(CURLOPT_MAXREDIRS, 5L);
        set(CURLOPT_TIMEOUT_MS, long(options.timeout * 1000));
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L); // a name that is still looked up does not hold up the end of the program
        set(CURLOPT_ERRORBUFFER, error);
        set(CURLOPT_WRITEDATA, this);
        set(CURLOPT_WRITEFUNCTION, &HttpTransfer::Receive);
        set(CURLOPT_NOPROGRESS, 0L);
        set(CURLOPT_XFERINFODATA, this);
        set(CURLOPT_XFERINFOFUNCTION, &HttpTransfer::ShowProgress);
        for (const std::string& header : message.headers)
            headers = curl_slist_append(headers, header.c_str());
        // POSTFIELDS alone would make this a POST; CUSTOMREQUEST then changes only the word that
        // is sent, so a PUT carries its text the same way.
        if (message.method != "GET")
        {
            set(CURLOPT_POSTFIELDS, this->body.c_str());
            set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(this->body.size()));
            set(CURLOPT_CUSTOMREQUEST, message.method.c_str());
            headers = curl_slist_append(headers, ("Content-Type: " + options.contentType).c_str());
            headers = curl_slist_append(headers, "Expect:"); // no server has to agree to a long text first
        }
        set(CURLOPT_HTTPHEADER, headers);
    }
    ~HttpTransfer()
    {
        // The handle goes first, because it still points to the header list.
        curl_easy_cleanup(handle);
        curl_slist_free_all(headers);
    }
    HttpTransfer(const HttpTransfer&) = delete;

    // Called by the worker for a transfer that has ended, or by Send for one that was never
    // queued. libcurl's detailed message wins over the general one of its code. A status of 404 is
    // an error too, but the text that came with it is kept.
    void Finish(CURLcode result)
    {
        long status = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        response.status = int(status);
        if (result != CURLE_OK)
            response.error = *error ? error : curl_easy_strerror(result);
        else if (status >= 300)
            response.error = Format("The server answered with status {0}", status);
        progress = 1;
        // Has to come last: once this is set, the main thread may move the response away.
        done = true;
    }

    CURL* const handle;
    HttpResponse response;
    std::atomic<float> progress = 0;
    std::atomic<bool> done = false;
    std::atomic<bool> unwanted = false; // nobody waits for it any more

private:
    static size_t Receive(const char* bytes, size_t, size_t count, HttpTransfer* transfer)
    {
        transfer->response.text.append(bytes, count);
        return count;
    }
    // With 250 of 1000 bytes this gives 0.25. While the length is unknown, total is 0 and progress
    // stays at 0 until Finish sets it to 1. Returning 0 lets the transfer go on.
    static int ShowProgress(HttpTransfer* transfer, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t)
    {
        transfer->progress = total > 0 ? float(received) / float(total) : 0;
        return 0;
    }

    std::string body;
    curl_slist* headers = nullptr;
    char error[CURL_ERROR_SIZE] = "";
};

// Runs all exchanges on a thread of its own.
class HttpWorker
{
public:
    static HttpWorker& Instance()
    {
        static HttpWorker worker;
        return worker;
    }

    // Without a network the transfer is finished here and never queued, so the worker can't touch
    // it meanwhile. The caller waits for it in the same way.
    HttpRequest Send(Http::Message message, const HttpOptions& options)
    {
        HttpRequest request;
        request.transfer = std::make_shared<HttpTransfer>(std::move(message), options);
        if (Http::IsNetworkReachable())
        {
            std::lock_guard lock(addedLock);
            added.push_back(request.transfer);
        }
        else
            request.transfer->Finish(CURLE_COULDNT_CONNECT);
        // Comes after the push. libcurl remembers a wake-up between two polls, so the worker can't
        // sleep through a new transfer.
        curl_multi_wakeup(multi);
        request.response = WaitFor(request.transfer, options.token);
        return request;
    }

private:
    using Transfers = std::vector<std::shared_ptr<HttpTransfer>>;

    // The global init has to come before any handle is made, and Send makes its transfers after
    // this. The thread starts last because Run uses multi at once.
    HttpWorker()
    {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi = curl_multi_init();
        thread = std::thread(&HttpWorker::Run, this);
    }
    // The flag is set before the wake-up, so that the woken loop sees it. The multi handle may go
    // only when its thread has ended.
    ~HttpWorker()
    {
        stopping = true;
        curl_multi_wakeup(multi);
        thread.join();
        curl_multi_cleanup(multi);
    }

    static Task<HttpResponse> WaitFor(std::shared_ptr<HttpTransfer> transfer, CancelToken token)
    {
        // However the wait ends, the exchange ends with it.
        struct End
        {
            ~End()
            {
                // No more than a flag, because the handle may be in use on the worker's thread,
                // which takes it out itself.
                transfer.unwanted = true;
                curl_multi_wakeup(Instance().multi);
            }
            HttpTransfer& transfer;
        } end{*transfer};
        // With g++ 12 a lambda inside of the co_await expression would have its captures destroyed twice.
        std::function<bool()> isDone = [transfer] { return transfer->done.load(); };
        co_await WaitUntil(isDone, token);
        co_return std::move(transfer->response);
    }

    void Run()
    {
        Transfers running;
        while (!stopping)
        {
            for (auto& transfer : TakeAdded())
            {
                curl_multi_add_handle(multi, transfer->handle);
                running.push_back(std::move(transfer));
            }
            int count = 0;
            curl_multi_perform(multi, &count);
            while (CURLMsg* message = curl_multi_info_read(multi, &count))
                for (auto& transfer : running)
                    if (transfer->handle == message->easy_handle)
                        transfer->Finish(message->data.result);
            Remove(running, [](const HttpTransfer& transfer) { return transfer.done || transfer.unwanted; });
            // Sleeps until there is traffic, a timeout of libcurl's, a wake-up, or a minute has
            // passed.
            curl_multi_poll(multi, nullptr, 0, 60'000, nullptr);
        }
        Remove(running, [](const HttpTransfer&) { return true; });
    }

    Transfers TakeAdded()
    {
        std::lock_guard lock(addedLock);
        return std::exchange(added, {});
    }

    // The handle leaves multi before the pointer is dropped: that pointer may be the last one, and
    // then the destructor cleans up the handle.
    template <class Condition>
    void Remove(Transfers& running, Condition condition)
    {
        std::erase_if(running,
                      [&](const auto& transfer)
                      {
                          if (!condition(*transfer))
                              return false;
                          curl_multi_remove_handle(multi, transfer->handle);
                          return true;
                      });
    }

    CURLM* multi;
    std::mutex addedLock;
    Transfers added;
    std::atomic<bool> stopping = false;
    std::thread thread;
};

float HttpRequest::Progress() const
{
    if (isLocal)
        return response.IsDone() ? 1 : 0;
    return transfer ? transfer->progress.load() : 0;
}

namespace Http
{
static bool networkReachable = true;

static std::unordered_map<std::string, LocalAnswer>& LocalAnswers()
{
    static std::unordered_map<std::string, LocalAnswer> answers;
    return answers;
}

// The address's own, or that of the nearest range that it lies in.
static LocalAnswer FindLocalAnswer(std::string url)
{
    // For x/a/b this looks up x/a/b, x/a/ and x/, then ends with the empty text. Cutting off one
    // character first is what gets it past a slash at the end; otherwise it would find the same
    // text forever. An entry with an empty function is passed over in favour of a wider range.
    while (!url.empty())
    {
        if (auto found = LocalAnswers().find(url); found != LocalAnswers().end() && found->second)
            return found->second;
        url.resize(url.size() - 1);
        url.resize(url.rfind('/') + 1); // 0 without a slash
    }
    return {};
}

// The first call for an address returns an empty function. Passing the returned answer in again
// restores what was there before.
LocalAnswer AnswerHere(const std::string& url, LocalAnswer answer)
{
    return std::exchange(LocalAnswers()[url], std::move(answer));
}

static HttpResponse Failure(CURLcode reason)
{
    HttpResponse response;
    response.error = curl_easy_strerror(reason);
    return response;
}

// As from far away: in a later frame, not without a network, and not after the time is over.
static Task<HttpResponse> WaitFor(LocalAnswer answer, Message message, HttpOptions options)
{
    // Read once, so that a network that comes or goes during the wait doesn't change the outcome.
    bool sent = networkReachable;
    Task<HttpResponse> response;
    if (sent)
        response = answer(std::move(message));
    double end = Time::Unscaled() + options.timeout;
    std::function<bool()> isOver = [response, end] { return response.IsDone() || Time::Unscaled() >= end; };
    co_await WaitUntil(isOver, options.token);
    if (!sent)
        co_return Failure(CURLE_COULDNT_CONNECT);
    // The wait ends for either reason, so this asks again; an answer that is there counts even
    // when the time is over too.
    if (!response.IsDone())
        co_return Failure(CURLE_OPERATION_TIMEDOUT);
    co_return response.Result();
}

static HttpRequest Send(Message message, const HttpOptions& options)
{
    if (LocalAnswer local = FindLocalAnswer(message.url))
        return HttpRequest(WaitFor(std::move(local), std::move(message), options));
    return HttpWorker::Instance().Send(std::move(message), options);
}

HttpRequest Get(const std::string& url, const HttpOptions& options)
{
    return Send({"GET", url, "", options.headers}, options);
}

HttpRequest Post(const std::string& url, std::string text, const HttpOptions& options)
{
    return Send({"POST", url, std::move(text), options.headers}, options);
}

HttpRequest Put(const std::string& url, std::string text, const HttpOptions& options)
{
    return Send({"PUT", url, std::move(text), options.headers}, options);
}

bool IsNetworkReachable()
{
    return networkReachable;
}
void SetNetworkReachable(bool reachable)
{
    networkReachable = reachable;
}
} // namespace Http
