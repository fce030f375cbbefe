/*
 * Counts planned reminders down by the device's clock and shows those that are due as desktop
 * notifications while the program has no focus. Update drives this: it takes off the time passed,
 * lets ShowDue hand over what is due, and calls Listen, in which the bus callbacks run. A tap
 * comes back through two statics: Update returns wantsWindow once, and TakeTapped fetches the id.
 * Desktop calls that may throw go through AskDesktop, so a failure costs the notifications and not
 * the program.
 */
#include "engine/outside/reminders.h"

#include "engine/core/date_time.h"
#include "engine/core/errors.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/app_focus.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <list>
#include <memory>
#include <system_error>
#include <systemd/sd-bus.h>
#include <thread>

static std::string tapped;       // the id of the last one
static bool wantsWindow = false; // and the program hasn't heard of it yet

// The desktop as its message bus knows it. Nobody waits for it: what it has to say is heard when somebody calls Listen.
class Desktop
{
public:
    Desktop()
    {
        sd_bus* opened = nullptr;
        Check(sd_bus_open_user(&opened));
        // Owned before the matches are requested, so that the connection is closed if one of them
        // throws.
        bus.reset(opened);
        // Both matches are given this object's address, so it must not move.
        Check(sd_bus_match_signal_async(opened, nullptr, nullptr, path, name, "ActionInvoked", OnTap, nullptr, this));
        Check(sd_bus_match_signal_async(opened, nullptr, nullptr, path, name, "NotificationClosed", OnClosed, nullptr,
                                        this));
    }

    void Show(const Reminders::Reminder& reminder)
    {
        static constexpr int newOne = 0;
        static constexpr int hints = 0;
        static constexpr int asLongAsUsual = -1;
        // OnShown gets the address of this entry, which must therefore stay in the list until the
        // answer has come.
        Notification& notification = notifications.emplace_back(this, reminder.id);
        // Arrays take their length first: 2 counts the strings of "as", and hints is the 0 entries
        // of "a{sv}". The call doesn't wait; OnShown hears the answer during a later Listen.
        Check(sd_bus_call_method_async(bus.get(), nullptr, name, path, name, "Notify", OnShown, &notification,
                                       "susssasa{sv}i", reminder.title.c_str(), newOne, Reminders::icon.c_str(),
                                       reminder.title.c_str(), reminder.text.c_str(), 2, "default", "", hints,
                                       asLongAsUsual)); // "default" is a tap anywhere on it
    }

    void CloseAll()
    {
        for (Notification& notification : notifications)
            notification.isWanted = false;
        CloseUnwanted();
    }

    void Listen()
    {
        while (Check(sd_bus_process(bus.get(), nullptr)) > 0)
            ;
        // OnShown runs inside sd_bus_process, a C function that no exception should cross, so it
        // leaves its error here to be thrown afterwards.
        if (!failure.empty())
            throw InvalidOperationError(failure);
        CloseUnwanted(); // he may have come back before they were shown
    }

    bool OwesAnswer() const { return std::ranges::count(notifications, 0u, &Notification::number) > 0; }

private:
    struct Notification
    {
        Desktop* desktop;
        std::string id;
        std::uint32_t number = 0; // the desktop's own, once it has answered
        bool isWanted = true;
    };

    static int Check(int result)
    {
        if (result < 0)
            throw std::system_error(-result, std::generic_category());
        return result;
    }

    static int OnShown(sd_bus_message* answer, void* notification, sd_bus_error*)
    {
        auto& [desktop, id, number, isWanted] = *static_cast<Notification*>(notification);
        if (const sd_bus_error* error = sd_bus_message_get_error(answer))
            desktop->failure = error->name;
        else
            sd_bus_message_read(answer, "u", &number);
        return 0;
    }

    static int OnTap(sd_bus_message* signal, void* desktop, sd_bus_error*)
    {
        Desktop& self = *static_cast<Desktop*>(desktop);
        if (const auto found = self.Find(signal); found != self.notifications.end())
        {
            wantsWindow = true;
            tapped = found->id;
        }
        return 0;
    }

    static int OnClosed(sd_bus_message* signal, void* desktop, sd_bus_error*)
    {
        Desktop& self = *static_cast<Desktop*>(desktop);
        if (const auto found = self.Find(signal); found != self.notifications.end())
            self.notifications.erase(found);
        return 0;
    }

    std::list<Notification>::iterator Find(sd_bus_message* signal) // other programs have theirs
    {
        std::uint32_t number = 0;
        sd_bus_message_read(signal, "u", &number);
        // Entries without an answer have the number 0, so a signal whose number couldn't be read
        // would match one of them.
        return number ? std::ranges::find(notifications, number, &Notification::number) : notifications.end();
    }

    void CloseUnwanted()
    {
        notifications.remove_if(
            [this](const Notification& notification)
            {
                // Without a number there is nothing to name to the desktop, and OnShown still
                // needs the entry: it waits for a later Listen.
                if (notification.isWanted || !notification.number)
                    return false;
                Check(sd_bus_call_method_async(bus.get(), nullptr, name, path, name, "CloseNotification", nullptr,
                                               nullptr, "u", notification.number));
                return true;
            });
    }

    static constexpr const char* name = "org.freedesktop.Notifications";
    static constexpr const char* path = "/org/freedesktop/Notifications";

    std::list<Notification> notifications; // which the bus knows by their addresses
    std::string failure;
    // Declared last and so destroyed first, while the entries that its pending calls point to
    // still exist.
    std::unique_ptr<sd_bus, decltype(&sd_bus_close_unref)> bus{nullptr, sd_bus_close_unref};
};

static std::unique_ptr<Desktop> desktop; // from the first reminder on
static bool showsNone = false;           // it has failed once, and is done without
static std::vector<Reminders::Reminder> planned;
static std::int64_t lastLook = 0;

// A failure resets desktop, so callers must test it again before they use it further.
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
        showsNone = true;
    }
}

static void ShowDue()
{
    // Those still waiting move to the front in their order, and due is the rest at the end.
    const auto due = std::ranges::stable_partition(planned, [](const auto& reminder) { return reminder.seconds > 0; });
    if (due.empty())
        return;
    if (!desktop && !showsNone)
        AskDesktop([] { desktop = std::make_unique<Desktop>(); });
    if (desktop)
        AskDesktop([&due] { std::ranges::for_each(due, [](const auto& reminder) { desktop->Show(reminder); }); });
    // Erased even when nothing could show them: a due reminder left here would keep counted at 0
    // in Update and hold up the others.
    planned.erase(due.begin(), due.end());
}

namespace Reminders
{
void Plan(Reminder reminder)
{
    // Otherwise the next Update would also take off time that passed before this reminder was
    // planned, at worst everything since tick 0.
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
    // After 28800 seconds of sleep, reminders at 600 and 900 are left with 0 and 300. The inner
    // max keeps a negative one from adding time to the others.
    for (const Reminder& reminder : planned)
        counted = std::min(counted, std::max(reminder.seconds, 0.0));
    for (Reminder& reminder : planned)
        reminder.seconds -= counted;
    if (!AppFocus::HasFocus())
        ShowDue();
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
    // Waits for about a second in steps of 10 milliseconds: a notification can be closed only once
    // its number is known, and Listen does that as soon as the answer is there.
    for (int wait = 0; wait < 100 && desktop && desktop->OwesAnswer(); ++wait)
    {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        AskDesktop([] { desktop->Listen(); });
    }
    desktop.reset();
    showsNone = false;
}
} // namespace Reminders
