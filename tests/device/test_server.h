#pragma once

#include <functional>
#include <string>
#include <thread>

// A web server on this machine that answers each request by a function, which runs on a thread of the server's.
class TestServer
{
public:
    // Takes the whole request and gives the whole answer. An empty answer keeps the caller waiting.
    using Answer = std::function<std::string(const std::string& request)>;

    explicit TestServer(Answer answer);
    ~TestServer();
    TestServer(const TestServer&) = delete;

    std::string Url(const std::string& path = "/") const { return "http://127.0.0.1:" + std::to_string(port) + path; }

    static std::string Ok(const std::string& text, const std::string& status = "200 OK");

private:
    void Run();

    Answer answer;
    int listener;
    int port;
    std::thread thread;
};
