#pragma once

#include "engine/outside/reminders.h"

#include <csignal>
#include <fstream>
#include <gtest/gtest.h>
#include <systemd/sd-bus.h>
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
        sd_bus_open_user(&bus);
        for (int wait = 0; wait < 500 && Call(service, "GetServerInformation", nullptr, "") < 0; ++wait)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    ~FakeDesktop() { sd_bus_close_unref(bus); }

    std::vector<std::string> Shown() { return Calls("Notify"); }
    void Tap(std::uint32_t number) // of the notification, from 1
    {
        Call(mock, "EmitSignal", nullptr, "sssav", service, "ActionInvoked", "us", 2, "u", number, "s", "default");
    }

    // The last text that each call of this method had.
    std::vector<std::string> Calls(const char* method)
    {
        std::vector<std::string> texts;
        sd_bus_message* calls = nullptr;
        EXPECT_GE(Call(mock, "GetMethodCalls", &calls, "s", method), 0);
        sd_bus_message_enter_container(calls, 'a', "(tav)");
        while (sd_bus_message_enter_container(calls, 'r', "tav") > 0)
        {
            texts.emplace_back();
            sd_bus_message_skip(calls, "t"); // when it was
            sd_bus_message_enter_container(calls, 'a', "v");
            while (sd_bus_message_at_end(calls, false) == 0)
            {
                const char* text = nullptr;
                if (sd_bus_message_verify_type(calls, 'v', "s") > 0 && sd_bus_message_read(calls, "v", "s", &text) > 0)
                    texts.back() = text;
                else
                    sd_bus_message_skip(calls, "v");
            }
            sd_bus_message_exit_container(calls);
            sd_bus_message_exit_container(calls);
        }
        sd_bus_message_unref(calls);
        return texts;
    }

private:
    template <class... Ts>
    int Call(const char* interface, const char* method, sd_bus_message** answer, const char* types, Ts... values)
    {
        return sd_bus_call_method(bus, service, "/org/freedesktop/Notifications", interface, method, nullptr, answer,
                                  types, values...);
    }

    static constexpr const char* service = "org.freedesktop.Notifications";
    static constexpr const char* mock = "org.freedesktop.DBus.Mock";
    sd_bus* bus = nullptr;
};
