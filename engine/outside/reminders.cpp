#include "engine/outside/reminders.h"

#include "engine/core/date_time.h"
#include "engine/core/errors.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/app_focus.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <future>
#include <map>
#include <memory>
#include <sdbus-c++/sdbus-c++.h>
#include <thread>

static std::string tapped;       // the id of the last one
static bool wantsWindow = false; // and the program hasn't heard of it yet

// The desktop as its message bus knows it. All that it has to say waits until somebody calls Listen.
class Desktop
{
public:
    Desktop()
    {
        proxy->uponSignal("ActionInvoked")
            .onInterface(interfaceName)
            .call(
                [this](std::uint32_t number, const std::string&)
                {
                    const auto found = shown.find(number); // other programs have theirs
                    wantsWindow |= found != shown.end();
                    tapped = found != shown.end() ? found->second : tapped;
                });
        proxy->uponSignal("NotificationClosed")
            .onInterface(interfaceName)
            .call([this](std::uint32_t number, std::uint32_t) { shown.erase(number); });
        proxy->finishRegistration();
    }

    void Show(const Reminders::Reminder& reminder)
    {
        static const std::vector<std::string> actions{"default", ""}; // a tap anywhere on it
        static const std::map<std::string, sdbus::Variant> hints;
        static constexpr std::uint32_t newOne = 0;
        static constexpr std::int32_t asLongAsUsual = -1;
        auto answer = [this, id = reminder.id, asked = round](const sdbus::Error* error, std::uint32_t number)
        {
            --unanswered;
            if (error)
                failure = error->what();
            else if (asked == round)
                shown[number] = id;
            else
                Close(number); // he has come back meanwhile
        };
        ++unanswered;
        proxy->callMethodAsync("Notify")
            .onInterface(interfaceName)
            .withTimeout(std::chrono::seconds(10))
            .withArguments(reminder.title, newOne, Reminders::icon, reminder.title, reminder.text, actions, hints,
                           asLongAsUsual)
            .uponReplyInvoke(answer);
    }

    void CloseAll()
    {
        ++round;
        for (const auto& [number, id] : std::exchange(shown, {}))
            Close(number);
    }

    void Listen()
    {
        while (connection->processPendingRequest())
            ;
        if (!failure.empty())
            throw InvalidOperationError(failure);
    }

    bool OwesAnswer() const { return unanswered > 0; }

private:
    void Close(std::uint32_t number)
    {
        proxy->callMethod("CloseNotification").onInterface(interfaceName).withArguments(number).dontExpectReply();
    }

    static constexpr const char* interfaceName = "org.freedesktop.Notifications";

    std::unique_ptr<sdbus::IConnection> connection = sdbus::createSessionBusConnection();
    std::unique_ptr<sdbus::IProxy> proxy =
        sdbus::createProxy(*connection, interfaceName, "/org/freedesktop/Notifications");
    std::map<std::uint32_t, std::string> shown; // the reminders' ids by the desktop's numbers
    int round = 0;                              // those of earlier ones are to be closed
    int unanswered = 0;
    std::string failure;
};

static std::unique_ptr<Desktop> desktop;              // from the first reminder on
static std::future<std::unique_ptr<Desktop>> opening; // beside the frames: a bus may be there and keep silent
static double secondsOpening = 0;
static bool showsNone = false; // it has failed once, and is done without
static std::vector<Reminders::Reminder> planned;
static std::int64_t lastLook = 0;

template <class F>
static void AskDesktop(F ask)
{
    try
    {
        ask();
    }
    catch (const std::exception& error)
    {
        Log::Info(Format("The desktop shows no notifications: {0}", error.what()));
        desktop.reset();
        opening = {};
        showsNone = true;
    }
}

static void OpenDesktop(double passed)
{
    if (!opening.valid())
    {
        std::packaged_task<std::unique_ptr<Desktop>()> open([] { return std::make_unique<Desktop>(); });
        opening = open.get_future();
        secondsOpening = 0;
        std::thread(std::move(open)).detach();
    }
    else
        secondsOpening += passed;
    if (opening.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
        desktop = opening.get();
    else if (secondsOpening > 10)
        throw InvalidOperationError("it doesn't answer");
}

static void ShowDue(double passed)
{
    const auto due = std::ranges::stable_partition(planned, [](const auto& reminder) { return reminder.seconds > 0; });
    if (due.empty())
        return;
    if (!desktop && !showsNone)
        AskDesktop([passed] { OpenDesktop(passed); });
    if (desktop)
        AskDesktop([&due] { std::ranges::for_each(due, [](const auto& reminder) { desktop->Show(reminder); }); });
    if (desktop || showsNone)
        planned.erase(due.begin(), due.end());
}

namespace Reminders
{
void Plan(Reminder reminder)
{
    if (planned.empty())
        lastLook = Time::DeviceUtc();
    planned.push_back(std::move(reminder));
}

const std::vector<Reminder>& Planned()
{
    return planned;
}

void Clear()
{
    planned.clear();
    if (desktop)
        AskDesktop([] { desktop->CloseAll(); });
}

bool Update()
{
    // A clock that is set back takes nothing off, and the next look goes on from there.
    const std::int64_t now = Time::DeviceUtc();
    const double passed = std::max(0.0, TimeSpan{now - std::exchange(lastLook, now)}.TotalSeconds());
    // After a night's sleep all would be due at once: the first one is, and the others keep their distance to it.
    double counted = passed;
    for (const Reminder& reminder : planned)
        counted = std::min(counted, std::max(reminder.seconds, 0.0));
    for (Reminder& reminder : planned)
        reminder.seconds -= counted;
    if (!AppFocus::HasFocus())
        ShowDue(passed);
    if (desktop)
        AskDesktop([] { desktop->Listen(); });
    return std::exchange(wantsWindow, false);
}

std::string TakeTapped()
{
    return std::exchange(tapped, {});
}

void Close()
{
    Clear();
    for (int wait = 0; wait < 100 && desktop && desktop->OwesAnswer(); ++wait)
    {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        AskDesktop([] { desktop->Listen(); });
    }
    desktop.reset();
    opening = {};
    showsNone = false;
}
} // namespace Reminders
