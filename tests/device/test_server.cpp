/*
 * Accepts connections on the loopback address and answers them one after another on a thread of
 * its own. Run collects a request until IsWhole is satisfied, passes it to the answer function and
 * sends back what that returns. Connections without a complete answer stay open until the server
 * ends.
 */
#include "tests/device/test_server.h"

#include <arpa/inet.h>
#include <stdexcept>
#include <sys/socket.h>
#include <unistd.h>
#include <vector>

TestServer::TestServer(Answer answer) : answer(std::move(answer)), listener(socket(AF_INET, SOCK_STREAM, 0))
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto place = reinterpret_cast<sockaddr*>(&address);
    // The port is still 0 when binding, so the system picks a free one, and getsockname reads it
    // back.
    if (bind(listener, place, size) < 0 || listen(listener, 16) < 0 || getsockname(listener, place, &size) < 0)
        throw std::runtime_error("The test server can't start");
    port = ntohs(address.sin_port);
    // Keeps a proxy set in the environment from getting these requests.
    setenv("no_proxy", "127.0.0.1", 1);
    thread = std::thread(&TestServer::Run, this);
}

TestServer::~TestServer()
{
    // Wakes the thread from accept, which then fails and ends the loop. Only after the join is the
    // listener closed.
    shutdown(listener, SHUT_RDWR);
    thread.join();
    close(listener);
}

static bool IsWhole(const std::string& request)
{
    size_t headers = request.find("\r\n\r\n");
    if (headers == request.npos)
        return false;
    size_t length = request.find("Content-Length: ");
    // With headers ending at 100 and a length of 5, the request is whole from 109 bytes on.
    // Without a length the blank line ends it.
    return length == request.npos || request.size() >= headers + 4 + std::stoul(request.substr(length + 16));
}

void TestServer::Run()
{
    std::vector<int> waiting;
    for (int caller; (caller = accept(listener, nullptr, nullptr)) >= 0;)
    {
        std::string request;
        char block[4096];
        while (!IsWhole(request))
        {
            ssize_t count = recv(caller, block, sizeof block, 0);
            if (count <= 0)
                break;
            request.append(block, size_t(count));
        }
        std::string text = answer(request);
        // A caller who has hung up causes an error here instead of a signal that ends the program.
        send(caller, text.data(), text.size(), MSG_NOSIGNAL);
        // Who got no whole answer keeps hoping.
        if (text.find("Connection: close") != text.npos)
            close(caller);
        else
            waiting.push_back(caller);
    }
    for (int caller : waiting)
        close(caller);
}

std::string TestServer::Ok(const std::string& text, const std::string& status)
{
    return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(text.size()) +
           "\r\nConnection: close\r\n\r\n" + text;
}
