/*
 * Sets the game's clock by a time server and counts on from its last answer in real time; once
 * time has been skipped, the engine's game clock takes over. The first poll runs while the game
 * loads, and after that UpdateScript drives slow motion, the watch for standstills, the next poll
 * and the check for a new day. An answer's correction goes to OnClockMoved, which may count it as
 * time away. Pauses, fights and slow motion set their speed through SetTimeScale, which puts the
 * developers' multiplier on top.
 */
#include "game/state/time_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/ui/input.h"
#include "game/backend/server_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/time_units.h"
#include "game/framework/services/quillton_behaviour_service.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/records/play_session.h"
#include "game/server/web_servers.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(TimeService)
{
    c.Extends<QuilltonBehaviour, IServiceAsync, ILoadingScreenService>();
    FIELDS(timePollDuration_Seconds, offlineSettings);
}

// The device's clock has to do until the first answer comes. lastDeviceTime is filled from
// cachedTimeUTC, so it must stay declared after it in the class.
TimeService::TimeService()
    : cachedTimeUTC{Time::DeviceUtc()}, cachedAt(Time::Unscaled()), lastDeviceTime(cachedTimeUTC.ticks)
{
}

Task<> TimeService::InitEssentials()
{
    co_await PollServerTime_UTC();
}

Task<> TimeService::InitFinal()
{
    if (auto* behaviours = Service::TryGet<QuilltonBehaviourService>())
        behaviours->AddUpdate(*this);
    EventManager::Listen<PauseRequest>({this, &TimeService::HandlePauseRequest});
    EventManager::Listen("CityTransitionCompleteEvent", {this, &TimeService::OnCityTransitionComplete});
    ListenForReturns();
    co_return;
}

void TimeService::UpdateScript()
{
    AdvanceSlowMotion();
    // Comes before the countdown, so that a standstill noticed in this frame can start a poll in
    // the same frame.
    WatchDeviceClock();
    AdvancePollCountdown();
    if (PlaySession::IsRunning() && !Input::IsLeftAlone())
        SaveGameService::SaveData().TotalPlayTimeTicks += UvUtils::SecondsToTicks(Time::UnscaledDelta());
    CheckForNewDay();
}

// The clock

DateTime TimeService::TimeUTC() const
{
    return Time::FollowsGame() ? DateTime{Time::DeviceUtc()}
                               : cachedTimeUTC + TimeSpan::FromSeconds(Time::Unscaled() - cachedAt);
}

TimeSpan TimeService::TimeSinceEpoch() const
{
    return TimeUTC() - DateTime::From(1970, 1, 1);
}

TimeSpan TimeService::TimeUntilMidnight() const
{
    return TimeSpan{TimeSpan::ticksPerDay} - TimeUTC().TimeOfDay();
}

void TimeService::AdvancePollCountdown()
{
    // Keeps a second poll from starting while one is under way. A standstill noticed meanwhile
    // stays in hasStoodStill and starts another poll once this one is done.
    if (!timePollTask.IsDone())
        return;
    timePollTimer -= Time::UnscaledDelta();
    if (std::exchange(hasStoodStill, false) || timePollTimer <= 0)
        timePollTask = PollServerTime_UTC();
}

// Without the focus, or while the computer sleeps, no frames pass, and this clock stands still. Only the server knows
// for how long; an answer that was on its way before doesn't.
void TimeService::WatchDeviceClock()
{
    constexpr double longestFrame = 10;
    const std::int64_t now = Time::DeviceUtc();
    const TimeSpan passed{now - std::exchange(lastDeviceTime, now)};
    // If the device's clock jumps by 45 seconds in a frame of 0.02, the game stood still. A clock
    // that is set back by as much counts, too.
    if (!Time::FollowsGame() && std::abs(passed.TotalSeconds() - Time::UnscaledDelta()) > longestFrame)
        hasStoodStill = true;
}

Task<> TimeService::PollServerTime_UTC()
{
    Log::Info("[TimeService] Polling server time");
    lastTimeRequest = Http::Get(TimeServer::address);
    Task<HttpResponse> answer = lastTimeRequest.Response();
    HttpResponse response = co_await answer;
    timePollTimer = timePollDuration_Seconds;
    // Read after the wait and right before the new time goes in, so the difference is what the
    // answer corrects, not how long the request took.
    const DateTime before = TimeUTC();
    TakeServerTime(response);
    OnClockMoved(before);
    Log::Info(Format("[TimeService] Server time: {0} | Time Since Epoch (Seconds): {1} | Time Since Epoch (Ticks): {2}",
                     TimeUTC(), TimeSinceEpoch_Seconds(), TimeSinceEpoch_Ticks()));
}

// The time is the last text in the answer, between the last two quotes.
static bool ReadServerTime(std::string_view answer, DateTime& time)
{
    std::vector<std::string_view> pieces = Split(answer, '"');
    // The answer {"t":"X"} gives five pieces, of which the fourth, X, is read. An answer without
    // quotes is a single piece and fails.
    return pieces.size() > 1 && TryParseDateTime(pieces[pieces.size() - 2], time);
}

void TimeService::TakeServerTime(const HttpResponse& response)
{
    if (response.Succeeded() && ReadServerTime(response.text, cachedTimeUTC))
    {
        cachedAt = Time::Unscaled();
        return;
    }
    Log::Error(Format("Failed to poll the time!\nError: {0}: {1}",
                      response.Succeeded() ? "There is no time in the answer" : response.error, response.text));
    if (ServerService::UserLoggedIn() && !Http::IsNetworkReachable())
        EventManager::FireGuarded(ConnectionInteruptEvent{}, this);
}

void TimeService::SkipTime(TimeSpan timeToSkip, bool showOfflineEarnings)
{
    if (CitySceneState::SceneActive && CitySceneState::IsCityTransitionInProgress)
    {
        waitingSkips.push_back(timeToSkip);
        return;
    }
    // The clock moves first, because OnOfflineTime counts back from the new time to find when the
    // absence began.
    ApplySkip(timeToSkip);
    if (showOfflineEarnings)
        EventManager::FireGuarded(OfflineTimeEvent{timeToSkip, offlineSettings}, this);
}

void TimeService::ApplySkip(TimeSpan timeToSkip)
{
    Time::FollowGame((TimeUTC() + timeToSkip).ticks);
    EventManager::FireGuarded(TimeSkipEvent{timeToSkip}, this);
}

void TimeService::OnCityTransitionComplete()
{
    // The list is emptied before the first skip is applied, so one that a listener queues
    // meanwhile waits in a fresh list.
    for (TimeSpan timeToSkip : std::exchange(waitingSkips, {}))
        ApplySkip(timeToSkip);
}

// The time scale

void TimeService::SetTimeScale(float timeScale)
{
    // Kept without the multiplier, so that a change of the debug speed can apply it afresh instead
    // of multiplying twice.
    unscaledTime = timeScale;
    Time::SetScale(DebugTimeActive ? timeScale * DebugTimeMultiplier : timeScale);
}

void TimeService::SetShootoutTimeScale(float timeScale)
{
    shootoutTimeScale = timeScale;
    SetTimeScale(timeScale);
}

void TimeService::StartSloMoEffect(Curve curve, float duration)
{
    if (BalanceBot::IsBalanceBotRunning)
        return;
    slowMoCurve = std::move(curve);
    slowMoDuration = duration;
    slowMoTimer = 0;
}

void TimeService::AdvanceSlowMotion()
{
    if (isPaused || !slowMoActive())
        return;
    // Runs in real time, or the effect would slow itself down. A curve value of 0.5 at a fight
    // speed of 2 gives a scale of 1.
    slowMoTimer += Time::UnscaledDelta();
    SetTimeScale(slowMoCurve.Evaluate(slowMoTimer) * shootoutTimeScale);
}

void TimeService::HandlePauseRequest(const PauseRequest& request)
{
    // The flag keeps AdvanceSlowMotion from overwriting the pause. Its timer rests as well, so the
    // effect goes on where it stopped.
    isPaused = request.ShouldPause;
    if (isPaused)
        SetTimeScale(TIMESCALE_PAUSED);
    else
        SetTimeScale(slowMoActive() ? slowMoCurve.Evaluate(slowMoTimer) : TIMESCALE_UNPAUSED);
}

void TimeService::ToggleDebugTime()
{
    DebugTimeActive = !DebugTimeActive;
    SetTimeScale(unscaledTime);
}

void TimeService::SetDebugTimeMultiplier(float multiplier, bool forceActivate)
{
    DebugTimeMultiplier = std::clamp(multiplier, 1 / 64.0f, 64.0f); // else a frame would last for ever
    // Passing false doesn't switch the debug speed off; it leaves it as it was.
    DebugTimeActive |= forceActivate;
    SetTimeScale(unscaledTime);
}

DESCRIBE(OfflineEarningsSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(minutesAwayForReset, adMultiplier, premiumMultiplier, premiumMultiplierCost, minutesPerCapo);
}
