#pragma once

#include "engine/outside/reminders.h"

#include <csignal>
#include <fstream>
#include <gtest/gtest.h>
#include <sdbus-c++/sdbus-c++.h>
#include <thread>

// Frames until it is so: a busy machine may take its time. True when the player has tapped a reminder meanwhile.
inline bool UpdateUntil(const std::function<bool()>& isSo, int frames = 2000)
{
    bool hasTapped = false;
    for (int frame = 0; frame < frames && !isSo(); ++frame)
    {
        hasTapped |= Reminders::Update();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return hasTapped;
}

// A message bus of the test's own. Nobody's real desktop hears of anything while it lives.
class FakeBus
{
public:
    explicit FakeBus(bool answers = true)
    {
        const std::string config = testing::TempDir() + "bus.conf"; // one that starts nobody else's services
        std::ofstream(config) << R"(<busconfig><type>session</type><listen>unix:tmpdir=/tmp</listen>
            <policy context="default"><allow send_destination="*"/><allow own="*"/>)"
                              << (answers ? "<allow receive_sender=\"*\"/>" : "") << "</policy></busconfig>";
        const std::string address = StartProcess("dbus-daemon --config-file=" + config +
                                                 " --fork --print-address=1 --print-pid=1 | tr '\\n' ' '; echo");
        setenv("DBUS_SESSION_BUS_ADDRESS", address.c_str(), 1);
    }
    ~FakeBus()
    {
        for (const int process : processes)
            kill(process, SIGTERM);
        unsetenv("DBUS_SESSION_BUS_ADDRESS");
    }

protected:
    // Writes a line whose last word is its process. Returns what stands before it.
    std::string StartProcess(const std::string& command)
    {
        FILE* output = popen(command.c_str(), "r");
        char line[500] = "";
        EXPECT_TRUE(output && std::fgets(line, sizeof line, output)) << command;
        pclose(output);
        std::string text = line;
        text.erase(text.find_last_not_of(" \n") + 1);
        processes.push_back(std::stoi(text.substr(text.find_last_of(' ') + 1)));
        return text.substr(0, text.find_last_of(' '));
    }

private:
    std::vector<int> processes;
};

// And python3-dbusmock in the place of whoever shows notifications there.
class FakeDesktop : public FakeBus
{
public:
    FakeDesktop()
    {
        StartProcess("/usr/bin/python3 -m dbusmock --template notification_daemon >/dev/null 2>&1 & echo started $!");
        for (int wait = 0; wait < 500 && !IsThere(); ++wait)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }

    using Call = sdbus::Struct<std::uint64_t, std::vector<sdbus::Variant>>;
    std::vector<Call> Calls(const std::string& method)
    {
        std::vector<Call> calls;
        proxy->callMethod("GetMethodCalls").onInterface(mock).withArguments(method).storeResultsTo(calls);
        return calls;
    }
    std::vector<std::string> Shown()
    {
        std::vector<std::string> texts;
        for (const Call& call : Calls("Notify"))
            texts.push_back(std::get<1>(call).at(4).get<std::string>());
        return texts;
    }
    void Tap(std::uint32_t number) // of the notification, from 1
    {
        proxy->callMethod("EmitSignal")
            .onInterface(mock)
            .withArguments(std::string(service), std::string("ActionInvoked"), std::string("us"),
                           std::vector<sdbus::Variant>{number, std::string("default")});
    }

private:
    bool IsThere()
    {
        try
        {
            proxy->callMethod("GetServerInformation").onInterface(service);
            return true;
        }
        catch (const sdbus::Error&)
        {
            return false;
        }
    }

    static constexpr const char* service = "org.freedesktop.Notifications";
    static constexpr const char* mock = "org.freedesktop.DBus.Mock";
    std::unique_ptr<sdbus::IProxy> proxy =
        sdbus::createProxy(sdbus::createSessionBusConnection(), service, "/org/freedesktop/Notifications");
};
