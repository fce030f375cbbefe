/*
 * Plans reminders on the device when the player turns away from the game, and clears them when he
 * comes back. A table names the kinds, each with a function that tells how long it is until it is
 * due; those with time left are sorted by importance, cut to the allowed number and spread out.
 * Planning needs a running session and a device token. Besides, the first login registers that
 * token with the server, and a tapped reminder is passed on as an event.
 */
#include "game/hud/push_notification_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/device/app_focus.h"
#include "engine/device/preferences.h"
#include "engine/outside/reminders.h"
#include "engine/scene/settings_assets.h"
#include "game/backend/messaging_service.h"
#include "game/backend/server_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/random_picks.h"
#include "game/framework/services/service.h"
#include "game/mansion/operation_service.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/records/play_session.h"
#include "game/state/openings.h"
#include "game/state/save_game_service.h"
#include "game/state/time_away.h"
#include "game/state/time_service.h"
#include "game/store/free_case.h"
#include "game/store/login_calendar.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/loc_manager.h"

DESCRIBE(PushNotificationSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(notificationsPerDay, minutesBetweenNotifications);
}

DESCRIBE(PushNotificationService)
{
    c.Extends<IServiceAsync>();
    c.Namespace("Dunmarrow.Notifications");
}

// What the player is reminded of: how long from now until it is so. None, or no time at all: he isn't.

static const UserCoreData& Save()
{
    return SaveGameService::SaveData();
}

static TimeSpan Until(std::int64_t ticks)
{
    // Less than 0 once the moment has passed, which the callers treat like nothing to wait for.
    return DateTime{ticks} - Service::Get<TimeService>().TimeUTC();
}

static TimeSpan UntilPresent()
{
    return Openings::IsOpen(Feature::DailyPresents) ? Service::Get<TimeService>().TimeUntilMidnight() : TimeSpan();
}

static TimeSpan UntilEnvelope()
{
    const LoginCalendar& week = LoginCalendar::FirstWeek();
    // While an envelope can be claimed already, there is nothing to wait for. Otherwise the next
    // one comes at midnight, like the daily present.
    return week.HasRewardsLeftToAttain() && !week.IsRewardNowClaimable() ? UntilPresent() : TimeSpan();
}

static TimeSpan UntilLedgerIsFull()
{
    const auto& clock = Service::Get<TimeService>();
    return EarnsAlone() ? WatchedTimeAway(*clock.offlineSettings, clock.TimeUTC()) : TimeSpan();
}

static TimeSpan UntilRoom()
{
    TimeSpan next;
    // The room that is ready first counts: with 40 and 15 minutes left it is 15. A next of 0 means
    // that none has been found yet, and finished rooms are passed over.
    for (const auto& [type, room] : Save().mansionRooms)
        if (const TimeSpan time = Until(room.upgradeEndTicks); time.ticks > 0 && (next.ticks == 0 || time < next))
            next = time;
    return next;
}

static TimeSpan UntilAllAreBack()
{
    const auto& operations = Service::Get<OperationService>();
    double minutes = 0;
    // Here the longest wait counts, as all have to be back. With none in progress it stays 0, and
    // no reminder comes.
    for (int i = 0; i < int(operations.Operations().size()); ++i)
        if (operations.GetState(i) == OperationState::InProgress)
            minutes = std::max(minutes, operations.GetMinutesLeft(i));
    return TimeSpan::FromMinutes(minutes);
}

static TimeSpan UntilAllAreWell()
{
    TimeSpan time;
    // The slowest to heal decides. Without capos it stays 0.
    for (const auto& capo : Save().hiredCapos)
        time = std::max(time, TimeSpan{capo->GetTicksUntilHealed()});
    return time;
}

struct ReminderKind
{
    const char* id;
    int priority;      // the least is the most important
    const char* texts; // their keys go on with "_0", "_1" and so on
    TimeSpan (*untilDue)();
};

// The id goes out with the reminder and comes back in PushNotificationOpenedEvent when it is
// tapped, so a changed id reaches the listeners too.
static constexpr ReminderKind kinds[] = {
    {"firstweek_loginreward_push_notif", 1, "Reminder_FirstWeek", &UntilEnvelope},
    {"silver_briefcase_push_notif", 2, "Reminder_Case", &FreeCase::TimeLeft},
    {"offline_earnings_pushnotif", 2, "Reminder_Ledger", &UntilLedgerIsFull},
    {"mansion_room_construction_pushnotif", 2, "Reminder_Room", &UntilRoom},
    {"mansion_operation_complete_pushnotif", 1, "Reminder_Operation", &UntilAllAreBack},
    {"daily_rewards_pushnotif", 3, "Reminder_Day", &UntilPresent},
    {"capos_full_healed_pushnotif", 2, "Reminder_Healed", &UntilAllAreWell},
};

static LocID AnyTextOf(const ReminderKind& kind)
{
    std::vector<LocID> texts;
    // Counts up to the first key that isn't known, so a gap hides what follows: of _0, _1 and _3
    // only the first two are used. The step runs after push_back, when the size is already the
    // next number. At least _0 should exist, to have something to pick from.
    for (LocID next = kind.texts + std::string("_0"); LocManager::Knows(next);
         next = Format("{0}_{1}", kind.texts, texts.size()))
        texts.push_back(next);
    return UvUtils::GetRandom(texts);
}

// Planning

static constexpr std::string_view areOffKey = "PlayerPrefKey_RemindersOff";

bool PushNotificationService::NotificationsEnabled()
{
    // Stored as being off, so 0 means that reminders are on. While the balance bot runs they are
    // off whatever is stored.
    return !BalanceBot::IsBalanceBotRunning && Preferences::GetInt(areOffKey) == 0;
}

bool PushNotificationService::TogglePushNotificationsEnabled()
{
    // Being on now is stored as 1 under the key for off, and that is the flip. The answer is read
    // back and not assumed, so it also takes the balance bot into account.
    Preferences::SetInt(areOffKey, NotificationsEnabled());
    return NotificationsEnabled();
}

Task<> PushNotificationService::InitEssentials()
{
    if (BalanceBot::IsBalanceBotRunning)
        co_return;
    EventManager::Listen<UserLoggedInEvent>({this, &PushNotificationService::OnUserLoggedIn});
    AppFocus::Changed().Add(this, &PushNotificationService::OnFocus);
    // Losing the focus before the session runs plans nothing in OnFocus. This makes up for it once
    // the city is there.
    auto onCityChanged = [this]
    {
        if (!AppFocus::HasFocus()) // he has turned away before he was let in, or on his way
            OnFocus(false);
    };
    EventManager::Listen("OnCityChanged", {this, onCityChanged});
}

void PushNotificationService::OnFocus(bool hasFocus)
{
    if (hasFocus)
    {
        CheckOnOpenNotification();
        // Whatever was planned held for his absence only. It is worked out afresh when he leaves
        // again.
        Reminders::Clear();
    }
    else if (PlaySession::IsRunning() && !Service::Get<MessagingService>().DeviceToken().empty())
        UpdateScheduledNotifications();
}

// Each comes a while after its moment, and the next one a while later still: so they never come all at once.
void PushNotificationService::UpdateScheduledNotifications()
{
    struct Candidate
    {
        const ReminderKind* kind;
        TimeSpan untilDue;
    };
    // Comes before the test, so that switching reminders off also takes back those planned
    // earlier. It also keeps a second planning from doubling them.
    Reminders::Clear();
    if (!NotificationsEnabled())
        return;
    std::vector<Candidate> candidates;
    // A time of 0 or less means that it is so already or doesn't apply, and either way there is
    // nothing to announce.
    for (const ReminderKind& kind : kinds)
        if (const TimeSpan time = kind.untilDue(); time.ticks > 0)
            candidates.push_back({&kind, time});
    // Priority goes first and the shorter wait second, so operations back in 5 hours, with
    // priority 1, stand before a case due in 1 hour, with priority 2. Equal pairs keep the order
    // of the table.
    std::ranges::stable_sort(candidates, {},
                             [](const Candidate& c) { return std::pair(c.kind->priority, c.untilDue); });

    const auto settings = SettingsAssets::Get<PushNotificationSettings>();
    // Cut after sorting, so the least important ones fall away.
    for (int i = 0; i < std::min(int(candidates.size()), settings->notificationsPerDay); ++i)
    {
        const auto& [kind, untilDue] = candidates[size_t(i)];
        // The delay grows with the place in the list. With 30 minutes between them, waits of 60,
        // 50 and 200 minutes become 90, 110 and 290.
        const TimeSpan wait = untilDue + TimeSpan::FromMinutes((i + 1) * double(settings->minutesBetweenNotifications));
        const std::string text = LocManager::GetTextViaLocHashID(AnyTextOf(*kind));
        Log::Info(
            Format("Scheduling push notification for {0}: {1}", Service::Get<TimeService>().TimeUTC() + wait, text));
        Reminders::Plan({kind->id, "Dunmarrow", text, wait.TotalSeconds()});
    }
}

void PushNotificationService::CheckOnOpenNotification()
{
    const std::string id = Reminders::TakeTapped();
    if (id.empty())
        return;
    Log::Info("PushNotificationService: Firing Push notification opened event with id: " + id);
    EventManager::FireGuarded(PushNotificationOpenedEvent{id}, this);
}

// The device

void PushNotificationService::OnUserLoggedIn()
{
    // The first login sets the flag whether there is a token or not, so registering is tried once
    // at most. The task isn't awaited, and the login doesn't wait for the server.
    if (!std::exchange(hasRegistered, true) && !Service::Get<MessagingService>().DeviceToken().empty())
        RegisterDevice().Forget();
}

Task<> PushNotificationService::RegisterDevice()
{
    // As nobody awaits this task, a failure has to be caught and logged here.
    try
    {
        const std::string token = Service::Get<MessagingService>().DeviceToken();
        co_await ServerService::Server().Authentication->RegisterPushNotifications(token);
    }
    catch (const std::exception& error)
    {
        Log::Error(Format("Failed to initialise push notifications: {0}", error.what()));
    }
}
